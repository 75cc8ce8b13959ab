/*
 * Owns the script state and its loader and runs them from start to end. `Init` builds both and
 * opens the libraries; `InitStart` then switches to script bundles, runs "Main" and puts a looper
 * on the root object; `Close` takes it all down. Calls that need a state go through `State`, which
 * throws without one, while lookups of functions and tables return null. Panels can therefore
 * still ask for their functions after `Close`.
 */
#include "shell/script/LuaManager.h"

#include "engine/core/Describe.h"
#include "engine/render/Quality.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/Modules.h"
#include "engine/script/ScriptLooper.h"
#include "engine/script/ScriptState.h"
#include "framework/commands/CommandChannel.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/util/ViewConst.h"
#include "shell/game/ShellSignals.h"
#include "shell/script/LuaConst.h"
#include "shell/script/LuaLoader.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr char SchemaBundle[] = "lua_protos.motor3d";

/// The first component after the transform; the transform when it is alone.
Component& FirstBehaviourOf(const SceneObject& object) {
    return *object.Components()[object.Components().size() > 1 ? 1 : 0];
}

} // namespace

void LuaManager::Describe(TypeBuilder<LuaManager>& type) {
    type.Base<IModule>()
        .Method("Init", [](LuaManager& self) { self.Init(); })
        .Method("Init", [](LuaManager& self, SceneObject& gameRoot) { self.Init(gameRoot); })
        .Method("InitStart", &LuaManager::InitStart)
        .Method("OpenLuaSocket", &LuaManager::OpenLuaSocket)
        .Method("DoFile", &LuaManager::DoFile)
        .Method("GetLuaModelTable", &LuaManager::GetLuaModelTable)
        .Method("GetProtoBytes", &LuaManager::GetProtoBytes)
        .Method("GetRenderAsset", &LuaManager::GetRenderAsset)
        .Method("ChangeQuality", &LuaManager::ChangeQuality)
        .Method("RefreshHookScene", &LuaManager::RefreshHookScene)
        .Method("GetFunction", &LuaManager::GetFunction)
        .Method("LuaGC", &LuaManager::LuaGC)
        .Method("Close", &LuaManager::Close);
}

LuaManager::LuaManager() = default;
LuaManager::~LuaManager() = default;

// The state is built on the loader, so the loader comes first, and `OpenLibs` already needs the
// state. `root` is kept for the looper, which `StartLooper` adds later.
void LuaManager::Init(SceneObject& gameRoot) {
    root = &gameRoot;
    loader = std::make_shared<LuaLoader>();
    lua = std::make_unique<ScriptState>(loader);
    OpenLibs();
    lua->PublishClasses();
    lua->EnableRoutines(FirstBehaviourOf(gameRoot));
}

void LuaManager::OpenLibs() {
    lua->OpenModule("pb", ScriptModules::OpenPb);
    lua->OpenModule("pb.io", ScriptModules::OpenPbIo);
    lua->OpenModule("pb.conv", ScriptModules::OpenPbConv);
    lua->OpenModule("pb.buffer", ScriptModules::OpenPbBuffer);
    lua->OpenModule("pb.slice", ScriptModules::OpenPbSlice);
    OpenLuaSocket();
}

// These two are only preloaded, to be opened when a script requires them, unlike the "pb" modules,
// which are opened at once. Throws before `Init`.
void LuaManager::OpenLuaSocket() {
    LuaConst::openLuaSocket = true;
    State().PreloadModule("socket.core", ScriptModules::OpenSocketCore);
    State().PreloadModule("mime.core", ScriptModules::OpenMimeCore);
}

void LuaManager::OpenCJson() {
    State().OpenModule("cjson", ScriptModules::OpenJson);
    State().OpenModule("cjson.safe", ScriptModules::OpenSafeJson);
}

void LuaManager::InitLuaPath() {
    if (loader)
        loader->UseBundles();
}

// Bundles are switched on first, so that "Main" itself is read from one. The looper comes last,
// since the main script may close the state while it runs.
void LuaManager::InitStart() {
    InitLuaPath();
    State().Start();
    StartMain();
    StartLooper();
}

// Running the file defines the global function "Main", which the second line then calls.
void LuaManager::StartMain() {
    DoFile("Main");
    CallFunction("Main");
}

void LuaManager::StartLooper() {
    if (!lua) // "Main" has closed it
        return;
    // An existing looper on the root is used again, so starting anew doesn't leave two of them.
    loop = &root->GetOrAddComponent<ScriptLooper>();
    loop->SetState(*lua);
}

void LuaManager::DoFile(std::string_view filename) {
    State().DoFile(filename);
}

ScriptFunctionPtr LuaManager::GetFunction(std::string_view funcName) const {
    return lua ? lua->GetFunction(funcName) : nullptr;
}

ScriptTablePtr LuaManager::GetLuaModelTable(std::string_view modelName) const {
    return lua ? lua->GetTable(modelName) : nullptr;
}

// An empty result means that the schema wasn't found or that it has no bytes.
std::string LuaManager::GetProtoBytes(const std::string& name) const {
    const auto schema = InjectorFactory::Get<ResourcesManager>().LoadAssetSync<TextAsset>(name, SchemaBundle);
    return schema ? schema->Bytes() : std::string();
}

std::shared_ptr<RenderSettings> LuaManager::GetRenderAsset(const std::string& assetName) const {
    return InjectorFactory::Get<ResourcesManager>().LoadAssetSync<RenderSettings>(assetName);
}

// Quality counts down from 1, the best, while the engine's levels count up. With a `LevelCount` of
// 3, quality 1 puts the high settings on level 2, and quality 3 puts the low ones on level 0. The
// settings are assigned before the level is chosen. Numbers outside the range change nothing.
void LuaManager::ChangeQuality(int quality) const {
    const std::array settings{GetRenderAsset(ViewConst::asset_UniversalRP_HighQuality),
                              GetRenderAsset(ViewConst::asset_UniversalRP_MediumQuality),
                              GetRenderAsset(ViewConst::asset_UniversalRP_LowQuality)};
    if (quality < 1 || quality > Quality::LevelCount)
        return;
    const int level = Quality::LevelCount - quality;
    Quality::SetSettings(level, settings[quality - 1]);
    Quality::SetLevel(level);
}

void LuaManager::RefreshHookScene() const {
    CommandChannel::GetInstance().PostCommand<HookRefreshSceneSignal>();
}

void LuaManager::LuaGC() {
    if (lua)
        lua->Collect();
}

// Goes from user to used: the looper works on the state, and the state reads through the loader.
// All three end up null, so a second call does nothing and `State` throws until the next `Init`.
void LuaManager::Close() {
    if (loop)
        loop->Destroy();
    loop = nullptr;
    lua.reset();
    loader.reset();
}

ScriptState& LuaManager::State() const {
    if (!lua)
        throw ScriptError("There is no script state");
    return *lua;
}
