/*
 * Gives scripts one flat set of static functions over the engine and the framework. `Describe`
 * publishes them by name; most of the rest hand their arguments on, either as a command on the
 * channel, for sounds, pools and hooks, or by a direct call of a manager. Scripts bring dates as
 * tables and large integers as text, and these are converted here before use. The class holds no
 * state of its own: timers, tweens and panels keep the actions they are given. Where a battle or a
 * camera may be absent, some functions do nothing and others throw, so check which before relying
 * on a call.
 */
#include "shell/script/LuaHelper.h"

#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/core/System.h"
#include "engine/core/Time.h"
#include "engine/core/Utf8.h"
#include "engine/physics/Layers.h"
#include "engine/render/Camera.h"
#include "engine/scene/Template.h"
#include "engine/tween/Tween.h"
#include "engine/ui/PhysicsRaycaster.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "framework/commands/CommandChannel.h"
#include "framework/network/NetworkManager.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/resources/AtlasManager.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/resources/SceneLoadManager.h"
#include "framework/sound/SoundManager.h"
#include "framework/sound/SoundSignals.h"
#include "framework/timers/TimersManager.h"
#include "framework/ui/LanguageManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/Split.h"
#include "framework/util/ViewConst.h"
#include "shell/game/IGameBattle.h"
#include "shell/game/IItemTips.h"
#include "shell/game/ShellSignals.h"
#include "shell/script/LuaManager.h"
#include "shell/script/Util.h"

#include <fmt/core.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr char StoreHost[] = "apps.apple.com";

BaseCommandChannel& Channel() {
    return CommandChannel::GetInstance();
}

ResourcesManager& Resources() {
    return InjectorFactory::Get<ResourcesManager>();
}

// A template, so that each module type yields a plain function whose address `Describe` can
// publish.
template <class Module>
std::shared_ptr<Module> ModuleOf() {
    return InjectorFactory::GetInstance<Module>();
}

// Only year, month and day are needed; the smaller parts count as 0 when absent. The day is
// checked against the calendar, so 30 February throws. The smaller parts are simply added: hour 25
// on 1 March becomes 01:00 on 2 March.
LuaHelper::LocalTime LocalTimeOf(const ScriptTablePtr& date) {
    using namespace std::chrono;
    if (!date)
        throw BadCast("a date is needed");
    const auto part = [&](const char* name) { return date->Get<std::optional<int>>(name).value_or(0); };
    const year_month_day calendar = year(date->Get<std::int16_t>("year")) / month(date->Get<std::uint8_t>("month")) /
                                    day(date->Get<std::uint8_t>("day"));
    if (!calendar.ok())
        throw BadCast("there is no such day");
    return local_days(calendar) + hours(part("hour")) + minutes(part("min")) + seconds(part("sec")) +
           milliseconds(part("millisecond"));
}

// Both numbers become floats before the division, so 7 and 2 give 3.5 and not 3. A float holds
// whole numbers exactly only up to 2^24: 16777217 turns into 16777216. A zero divisor gives
// infinity or NaN under the usual float arithmetic, where an integer division would fail.
float Quotient(std::int64_t a, std::int64_t b) {
    return static_cast<float>(a) / static_cast<float>(b);
}

} // namespace

// In the loop each lambda keeps its own copy of the name, because the loop variable is gone when a
// script calls it. The lookup happens at that call, so a module registered after `Describe` is
// found as well.
void LuaHelper::Describe(TypeBuilder<LuaHelper>& type) {
    type.Static("GetNetworkManager", &ModuleOf<NetworkManager>)
        .Static("GetResManager", &ModuleOf<ResourcesManager>)
        .Static("GetNetManager", &ModuleOf<SceneLoadManager>) // scripts rely on that
        .Static("GetSoundManager", &ModuleOf<SoundManager>)
        .Static("GetAtlasManager", &ModuleOf<AtlasManager>)
        .Static("GetLanguageManager", &ModuleOf<LanguageManager>)
        .Static("GetLuaManager", &ModuleOf<LuaManager>)
        .Static("GetTimersManager", &ModuleOf<TimersManager>)
        .Static("GetPoolManager", &ModuleOf<ObjectPoolManager>);
    // The modules of the rooms after the shell, by name; none while the program doesn't have them.
    for (const std::string module : {"BattleManager", "EntityManager", "BulletManager"})
        type.Static("Get" + module, [module] { return InjectorFactory::GetInstance(module); });

    // `ConvertDateTime` is wrapped because scripts pass a table, which `LocalTimeOf` checks and
    // turns into a time. `LuaInt64Division` is published twice under one name, once for numbers
    // and once for texts.
    type.Static("GetType", &GetType)
        .Static("GetCurTimeStamp", &GetCurTimeStamp)
        .Static("ConvertDateTime", [](const ScriptTablePtr& time) { return ConvertDateTime(LocalTimeOf(time)); })
        .Static("OnCallLuaFunc", &OnCallLuaFunc)
        .Static("OnJsonCallFunc", &OnJsonCallFunc)
        .Static("SetTimer", &SetTimer)
        .Static("LoadPrefabSync", &LoadPrefabSync)
        .Static("LoadObjectSync", &LoadObjectSync)
        .Static("LoadPrefab", &LoadPrefab)
        .Static("UnLoadPrefab", &UnLoadPrefab)
        .Static("SpawnFromPool", &SpawnFromPool)
        .Static("DeSpawnToPool", &DeSpawnToPool)
        .Static("PlaySFX", &PlaySFX)
        .Static("PlaySound", &PlaySound)
        .Static("PlayBGM", &PlayBGM)
        .Static("AddBuffSelf", &AddBuffSelf)
        .Static("GetBattleLeftAdTime", &GetBattleLeftAdTime)
        .Static("EnterHook", &EnterHook)
        .Static("GetWorldRect", &GetWorldRect)
        .Static("ShowGetItemTips", &ShowGetItemTips)
        .Static("OpenShop", &OpenShop)
        .Static("SetCameraColor", &SetCameraColor)
        .Static("SliderDoTo", &SliderDoTo)
        .Static("ScrollDoTo", &ScrollDoTo)
        .Static("AddComponent", &AddComponent)
        .Static("AddPhysicsRaycaster", &AddPhysicsRaycaster)
        .Static("RemovePhysicsRaycaster", &RemovePhysicsRaycaster)
        .Static("IsNull", &IsNull)
        .Static("LuaInt64Division", &Quotient) // integers below 2^53 reach scripts as numbers
        .Static("LuaInt64Division", &LuaInt64Division);
}

const Type* LuaHelper::GetType(std::string_view classname) {
    return Type::FindByName(classname);
}

std::int64_t LuaHelper::GetCurTimeStamp() {
    return Util::GetTime();
}

// With an offset of +8 hours in 1970, the local time 1970-01-01 08:00 gives 0. That one offset
// serves all dates, so summer time or a later change of the zone doesn't alter the result.
std::int64_t LuaHelper::ConvertDateTime(LocalTime time) {
    return (time.time_since_epoch() - Time::UtcOffset(std::chrono::milliseconds(0))).count();
}

// The line is logged after the call, and so is missing when the function throws. It is logged
// without a function too. The length is in bytes.
void LuaHelper::OnCallLuaFunc(std::string_view data, const ScriptFunctionPtr& func) {
    if (func)
        func->Call(data);
    Log::Warning(fmt::format("OnCallLuaFunc length:>>{0}", data.size()));
}

// Unlike `OnCallLuaFunc`, this logs before the call, so the data is in the log even when the
// function fails on it.
void LuaHelper::OnJsonCallFunc(std::string_view data, const ScriptFunctionPtr& func) {
    Log::Warning(fmt::format("OnJsonCallback data:>>{0} lenght:>>{1}", data, Utf8::Length(data)));
    if (func)
        func->Call(data);
}

// A time of zero, a negative one or NaN sets no timer, and the action is then dropped without
// being run. The test is written as a negation because NaN fails every comparison.
void LuaHelper::SetTimer(float timer, Action toDO) {
    if (!(timer > 0))
        return;
    // A timer that has fired stays for as long as its action's owner lives, so the action lets go of its own owner.
    struct Ticket : Object {
        Action Work;
        void Redeem() {
            // The action moves to a local first, so it no longer depends on the ticket. The ticket
            // expires before the work runs, and therefore also when the work throws; the work may
            // itself call `SetTimer`, which makes a new ticket.
            const Action work = std::exchange(Work, nullptr);
            Expire();
            work();
        }
    };
    const auto ticket = std::make_shared<Ticket>();
    ticket->Work = std::move(toDO);
    // The lambda shares ownership of the ticket, which keeps it alive until the timer fires;
    // `ticket.get()` alone would leave the timer with an owner that dies at the end of this
    // function.
    TimersManager::SetTimer(timer, {ticket.get(), [ticket] { ticket->Redeem(); }}, TIME::UNSCALED_DELTA_TIME);
}

std::shared_ptr<Template> LuaHelper::LoadPrefabSync(std::string_view name) {
    return Resources().LoadAssetSync<Template>(name);
}

std::shared_ptr<Asset> LuaHelper::LoadObjectSync(std::string_view name) {
    return Resources().LoadAssetSync<Asset>(name);
}

void LuaHelper::LoadPrefab(std::string_view prefabName, TransformAction action) {
    Resources().LoadAssetAsync<Transform>(prefabName, /*bResident=*/false, std::move(action));
}

void LuaHelper::UnLoadPrefab(std::string_view prefabName) {
    Resources().UnloadViewConstBundle(prefabName, /*isUnloadResident=*/true, /*bDependencies=*/true);
}

void LuaHelper::SpawnFromPool(std::string_view name, Transform* parent, TransformAction action) {
    // The namespace is needed: without it the name would mean this very method.
    LumoFramework::SpawnFromPool({.Name = name, .Parent = parent}, action);
}

void LuaHelper::DeSpawnToPool(Transform* transform) {
    Channel().PostCommand<DespawnToPoolSignal>(transform);
}

void LuaHelper::PlaySFX(std::string_view name) {
    Channel().PostCommand<PlaySFXSignal>(name);
}

// `name` plays no part when `isOn` is false.
void LuaHelper::PlayBGM(std::string_view name, bool isOn) {
    if (isOn)
        Channel().PostCommand<PlayBGMSignal>(name);
    else
        Channel().PostCommand<StopBGMSignal>();
}

void LuaHelper::AddBuffSelf(int buffId) {
    if (auto* battle = InjectorFactory::Find<IGameBattle>())
        battle->AttachBuffToMainHero(buffId);
}

int LuaHelper::GetBattleLeftAdTime() {
    const auto* battle = InjectorFactory::Find<IGameBattle>();
    // A missing battle and a battle without a record end up as the same empty value, and so in the
    // same error. `AddBuffSelf` in contrast does nothing without a battle.
    const std::optional<int> left = battle ? battle->SkillRollAdNum() : std::nullopt;
    if (!left)
        throw std::runtime_error("There is no run record");
    return *left;
}

void LuaHelper::EnterHook() {
    Channel().PostCommand<EnterHookSignal>();
}

// Two opposite corners are enough: (1, 2) and (4, 6) give x 1, y 2, width 3 and height 4. This
// describes the rectangle properly while its sides lie along the world's axes.
Rect LuaHelper::GetWorldRect(const RectTransform& rectTransform) {
    const auto [bottomLeft, topLeft, topRight, bottomRight] = rectTransform.WorldCorners();
    return {bottomLeft.x, bottomLeft.y, topRight.x - bottomLeft.x, topRight.y - bottomLeft.y};
}

// There are three cases: an existing panel gets the entries at once, one that is loading gets them
// when it is ready, and otherwise the panel is opened with them as its data. "a|b" stands for two
// entries.
void LuaHelper::ShowGetItemTips(std::string_view str) {
    const std::vector<std::string_view> pieces = Split(str, '|');
    // The pieces only point into `str`, while the callback below may run after the caller's text
    // is gone. Hence the copies.
    const std::vector<std::string> entries(pieces.begin(), pieces.end());
    if (auto* tips = dynamic_cast<IItemTips*>(UIManager::GetUI(ViewConst::prefab_UIGetItemTips)))
        return tips->InsertItemTips(entries);
    // A second request for a panel that is still loading is dropped, and its data with it.
    if (UIManager::IsOpening(ViewConst::prefab_UIGetItemTips))
        return UIManager::ShowUIThen(ViewConst::prefab_UIGetItemTips, UIOpenType::Stack, [entries](UIBase* panel) {
            if (auto* tips = dynamic_cast<IItemTips*>(panel))
                tips->InsertItemTips(entries);
        });
    UIManager::ShowUI(ViewConst::prefab_UIGetItemTips, UIOpenType::Stack, {},
                      ValueList(entries.begin(), entries.end()));
}

void LuaHelper::OpenShop() {
    System::OpenUrl(fmt::format("itms-apps://{0}/cn/app/id{1}?mt=8", StoreHost, System::AppIdentifier));
}

void LuaHelper::SetCameraColor(Transform& trans, Color color) {
    auto* camera = trans.GetComponent<Camera>();
    if (!camera)
        throw std::invalid_argument(trans.GetObject().Path() + " has no camera");
    camera->SetBackground(color);
}

// It starts from the value the slider has now, so a call doesn't jump back to a fixed start.
void LuaHelper::SliderDoTo(Slider& val, float tar, float time, Action toDO) {
    Tween::Float(val.GetValue(), tar, time, {&val, &Slider::SetValue}).OnComplete(std::move(toDO));
}

void LuaHelper::ScrollDoTo(ScrollView& val, float tar, float time, Action toDO) {
    Tween::Float(val.VerticalNormalizedPosition(), tar, time, {&val, &ScrollView::SetVerticalNormalizedPosition})
        .OnComplete(std::move(toDO));
}

Component& LuaHelper::AddComponent(SceneObject& gameObject, std::string_view componentName) {
    const Type* type = GetType(componentName);
    if (!type)
        throw std::invalid_argument(fmt::format("There is no class {0}", componentName));
    Component* present = gameObject.GetComponent(*type);
    return present ? *present : gameObject.AddComponent(*type);
}

// A caster that is there to stay is left as it is, so repeated calls add no second one. Without a
// main camera nothing happens, and the call has to be repeated once there is one.
void LuaHelper::AddPhysicsRaycaster() {
    const Camera* camera = Camera::Main();
    if (!camera)
        return;
    auto* caster = camera->GetComponent<PhysicsRaycaster>();
    if (caster && !caster->IsDestroyRequested())
        return;
    if (caster) // removed in this very frame: it would leave the camera without one
        caster->DestroyNow();
    // The mask holds the entity layer alone; objects on other layers don't get events through this
    // caster.
    camera->GetObject().AddComponent<PhysicsRaycaster>().SetEventMask(Layers::Bit(Layers::Entity));
}

// `Destroy` only requests the removal, so the component can still be found for the rest of the
// frame. `AddPhysicsRaycaster` relies on that mark to tell it from a live one.
void LuaHelper::RemovePhysicsRaycaster() {
    const Camera* camera = Camera::Main();
    if (auto* caster = camera ? camera->GetComponent<PhysicsRaycaster>() : nullptr)
        caster->Destroy();
}

// Text keeps all 64 bits, where a script number would round 9007199254740993, which is 2^53 + 1.
// The precision is lost only in `Quotient`.
float LuaHelper::LuaInt64Division(std::string_view a, std::string_view b) {
    return Quotient(Util::Long(a), Util::Long(b));
}
