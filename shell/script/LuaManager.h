#pragma once

#include "engine/script/ScriptFunction.h"
#include "engine/script/ScriptTable.h"
#include "framework/core/IModule.h"

namespace Engine {
class RenderSettings;
class SceneObject;
class ScriptLooper;
class ScriptState;
} // namespace Engine

class LuaLoader;

/// The script bridge: owns the one script state, and hands compiled code the scripts' functions and models. A script's
/// error reaches the compiled caller as `Engine::ScriptError`.
class LuaManager final : public LumoFramework::IModule {
public:
    static void Describe(Engine::TypeBuilder<LuaManager>& type);

    LuaManager();
    ~LuaManager() override;

    using IModule::Init;
    /// Makes the state with its libraries and classes. No script runs yet.
    void Init(Engine::SceneObject& gameRoot);
    /// From here on scripts come from bundles: runs "Main" and starts the ticks.
    void InitStart();
    void InitLuaPath();
    void OpenLuaSocket();
    void OpenCJson();

    /// Throws when there is no such script.
    void DoFile(std::string_view filename);
    /// Looks a function up among the globals; "A.b" means field b of table A. Null if absent.
    Engine::ScriptFunctionPtr GetFunction(std::string_view funcName) const;
    /// The global table of that name; null when there is none.
    Engine::ScriptTablePtr GetLuaModelTable(std::string_view modelName) const;
    /// Calls the function of that name and answers its result; none, silently, when there is no such function.
    template <class... Arguments>
    Engine::Value CallFunction(std::string_view funcName, const Arguments&... arguments) const {
        const Engine::ScriptFunctionPtr function = GetFunction(funcName);
        return function ? function->Call(arguments...) : Engine::Value();
    }

    /// A schema text by its view name; empty when it is missing.
    std::string GetProtoBytes(const std::string& name) const;
    std::shared_ptr<Engine::RenderSettings> GetRenderAsset(const std::string& assetName) const;
    /// 1 is high, 2 medium, 3 low; any other value selects nothing.
    void ChangeQuality(int quality) const;
    void RefreshHookScene() const;

    void LuaGC();
    /// Functions and tables that are still held do nothing from here on.
    void Close();

    /// Throws before `Init` and after `Close`.
    Engine::ScriptState& State() const;

private:
    void OpenLibs();
    void StartMain();
    void StartLooper();

    std::unique_ptr<Engine::ScriptState> lua;
    std::shared_ptr<LuaLoader> loader;
    Engine::Handle<Engine::ScriptLooper> loop;
    Engine::Handle<Engine::SceneObject> root;
};
