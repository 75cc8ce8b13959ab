#pragma once

#include "engine/ui/Button.h"
#include "framework/ui/UIBase.h"
#include "shell/script/LuaManager.h"

/// A panel run by a script. Hooks, data, clicks and server answers go to the module that is called like its file:
/// with the path "UI/Home/UIHome", `OnOpen` calls "UIHome.OnOpen". A function that the module lacks is skipped; a
/// script's error reaches the caller.
class LuaBehaviour : public LumoFramework::UIBase {
public:
    static void Describe(Engine::TypeBuilder<LuaBehaviour>& type);

    /// Run once for each instance, when it wakes.
    std::string LuaPath;

    void SetData(const Engine::ValueList& objs) override;
    void OnOpen() override;
    void OnOpenAgain() override;
    void OnClose() override;
    void NetResponseHandler(int opCode, std::string_view bytes) override;

    /// For the controls of the template; both call ".OnClick".
    void OnClick();
    void OnClickEvent(Engine::SceneObject* go);

    /// Has the button of `go` call the function with `go`. A panel holds one of these: a second throws.
    void AddClick(Engine::SceneObject* go, Engine::ScriptFunctionPtr luafunc);
    /// Takes that one back, whichever existing object is named.
    void RemoveClick(Engine::SceneObject* go);
    /// The same for any number of buttons. Of several on one button only the last can be removed.
    void AddButtonClick(Engine::SceneObject* go, Engine::ScriptFunctionPtr luaFunc);
    void RemoveButtonClick(Engine::SceneObject* go);
    void ClearClick();

protected:
    void OnAwake() override;
    void OnDestroy() override;

    /// `name` begins with its dot. Null when the module has no such function.
    Engine::ScriptFunctionPtr ModuleFunction(std::string_view name) const;
    template <class... Arguments>
    Engine::Value CallModule(std::string_view name, const Arguments&... arguments) const {
        const Engine::ScriptFunctionPtr function = ModuleFunction(name);
        return function ? function->Call(arguments...) : Engine::Value();
    }

private:
    struct Click {
        Engine::Handle<Engine::Button> Button;
        Engine::Action Listener;

        void Remove() const;
    };

    Click Listen(Engine::Button& button, Engine::ScriptFunctionPtr function);
    Click* ButtonClickOf(const Engine::Button& button);

    std::string m_ModuleName;
    LuaManager* m_LuaMgr = nullptr;
    /// That of `AddClick`.
    std::optional<Click> buttons;
    std::vector<Click> m_ButtonDic;
};

/// An empty base for objects that scripts drive.
class LuaBase : public Engine::Component {
public:
    virtual void SetData(const Engine::ValueList& /*objs*/) {}
};
