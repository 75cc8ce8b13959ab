/*
 * Connects a UI panel to a script module: the panel's life cycle, data, network answers and clicks
 * become calls of functions in the script's table. Everything goes through `CallModule`, which
 * looks the function up by name at each call, so a module may gain or replace functions while the
 * panel lives. `OnAwake` must have run first, as it sets the manager and the module name. Click
 * listeners are remembered together with their buttons, so that `ClearClick` can take them off
 * before the panel goes.
 */
#include "shell/script/LuaBehaviour.h"

#include "engine/core/Describe.h"
#include "framework/core/InjectorFactory.h"
#include "framework/util/LoggerHelper.h"
#include "framework/util/ViewConst.h"
#include "shell/script/LuaHelper.h"
#include "shell/script/LuaLoader.h"
#include "shell/script/Util.h"

using namespace Engine;
using namespace LumoFramework;

void LuaBehaviour::Describe(TypeBuilder<LuaBehaviour>& type) {
    type.Base<UIBase>()
        .Field("LuaPath", &LuaBehaviour::LuaPath)
        .Method("OnClick", &LuaBehaviour::OnClick)
        .Method("OnClickEvent", &LuaBehaviour::OnClickEvent)
        .Method("AddClick", &LuaBehaviour::AddClick)
        .Method("RemoveClick", &LuaBehaviour::RemoveClick)
        .Method("ClearClick", &LuaBehaviour::ClearClick)
        .Method("AddButtonClick", &LuaBehaviour::AddButtonClick)
        .Method("RemoveButtonClick", &LuaBehaviour::RemoveButtonClick);
}

// The order matters: `CallModule` needs the manager and the module name, and the file must have
// run before its "Awake" function can be found. An error while the file runs leaves "Awake"
// uncalled.
void LuaBehaviour::OnAwake() {
    UIBase::OnAwake();
    m_LuaMgr = &InjectorFactory::Get<LuaManager>();
    m_ModuleName = LuaLoader::ModuleOf(LuaPath);
    m_LuaMgr->DoFile(LuaPath);
    CallModule(".Awake", GetTransform(), *this);
}

// Clicks go first, so no button calls into a script that has been told of its end. The guard keeps
// a script error from skipping the clean-up after it.
void LuaBehaviour::OnDestroy() {
    ClearClick();
    LoggerHelper::Guard([this] { CallModule(".OnDestroy"); }, this);
    Util::ClearMemory();
    UIBase::OnDestroy();
}

// Null before `OnAwake` too, so an early hook is skipped without an error.
ScriptFunctionPtr LuaBehaviour::ModuleFunction(std::string_view name) const {
    return m_LuaMgr ? m_LuaMgr->GetFunction(m_ModuleName + std::string(name)) : nullptr;
}

void LuaBehaviour::SetData(const ValueList& objs) {
    UIBase::SetData(objs);
    CallModule(".SetData", m_Data);
}

void LuaBehaviour::OnOpen() {
    LuaHelper::PlaySFX(OpenSound.empty() ? ViewConst::ogg_sfx_UIMessagebox : OpenSound);
    CallModule(".OnOpen");
}

void LuaBehaviour::OnOpenAgain() {
    CallModule(".OnOpenAgain");
}

void LuaBehaviour::OnClose() {
    LuaHelper::PlaySFX(ViewConst::ogg_sfx_close);
    CallModule(".OnClose");
}

// The script receives the code as a 16-bit number; those from -32768 to 32767 arrive unchanged.
void LuaBehaviour::NetResponseHandler(int opCode, std::string_view bytes) {
    CallModule(".NetResponseHandler", static_cast<std::int16_t>(opCode), bytes);
}

void LuaBehaviour::OnClick() {
    CallModule(".OnClick");
}

void LuaBehaviour::OnClickEvent(SceneObject* go) {
    CallModule(".OnClick", go);
}

void LuaBehaviour::Click::Remove() const {
    if (Button)
        Button->OnClick.Remove(Listener);
}

// The same `Action` goes to the button and into the record, since `Remove` has to name the
// listener it takes off.
LuaBehaviour::Click LuaBehaviour::Listen(Button& button, ScriptFunctionPtr function) {
    const Action listener(this, [go = Handle<SceneObject>(&button.GetObject()), function = std::move(function)] {
        if (function)
            function->Call(go);
    });
    button.OnClick.Add(listener);
    return {&button, listener};
}

void LuaBehaviour::AddClick(SceneObject* go, ScriptFunctionPtr luafunc) {
    if (!go || !luafunc || !luafunc->IsValid())
        return;
    if (buttons)
        throw std::invalid_argument("AddClick: duplicate key " + m_ModuleName +
                                    "; use AddButtonClick for more buttons");
    auto* button = go->GetComponent<Button>();
    if (!button)
        throw std::invalid_argument("AddClick: " + go->Path() + " has no button");
    buttons = Listen(*button, std::move(luafunc));
}

// Empties the record before removing the listener, so `AddClick` may be used again.
void LuaBehaviour::RemoveClick(SceneObject* go) {
    if (go && buttons)
        std::exchange(buttons, std::nullopt)->Remove();
}

LuaBehaviour::Click* LuaBehaviour::ButtonClickOf(const Button& button) {
    const auto found = std::ranges::find(m_ButtonDic, &button, [](const Click& click) { return click.Button.Get(); });
    return found == m_ButtonDic.end() ? nullptr : &*found;
}

void LuaBehaviour::AddButtonClick(SceneObject* go, ScriptFunctionPtr luaFunc) {
    auto* button = go ? go->GetComponent<Button>() : nullptr;
    if (!button)
        return;
    // The right side of the assignment runs first, so the listener is on the button before an
    // entry is added or overwritten. The pointer from `ButtonClickOf` is used before the vector
    // can grow.
    Click* entry = ButtonClickOf(*button);
    (entry ? *entry : m_ButtonDic.emplace_back()) = Listen(*button, std::move(luaFunc));
}

void LuaBehaviour::RemoveButtonClick(SceneObject* go) {
    const auto* button = go ? go->GetComponent<Button>() : nullptr;
    if (const Click* click = button ? ButtonClickOf(*button) : nullptr)
        click->Remove();
}

// `RemoveClick` only wants some existing object, so the panel passes its own.
void LuaBehaviour::ClearClick() {
    RemoveClick(&GetObject());
    for (const Click& click : std::exchange(m_ButtonDic, {}))
        click.Remove();
}
