#pragma once

#include "framework/commands/CommandChannel.h"
#include "framework/mvc/BaseControllerCenter.h"
#include "framework/mvc/BaseModelCenter.h"
#include "framework/mvc/BaseViewCenter.h"
#include "framework/signals/ContextSignals.h"

class GuideController;

namespace LumoFramework {

class DownloadManager;
class LoomManager;
class NetworkManager;
class ObjectPoolManager;
class ResourcesManager;
class SceneLoadManager;
class SoundManager;
class TimersManager;

/// The composition root. The application derives its context from it, constructs one, calls `Start`, and from then on
/// hands it the frames and fixed steps, also while the resources are still loading.
class MVCSContext : public Engine::Object, public IStartable {
public:
    explicit MVCSContext(Engine::SceneObject* rootDisplay) : m_RootDisplay(rootDisplay) {}

    /// `InitMVC`, `RegisterManagers`, `MapToCommand`; then loads the manifest, the script bundle and the two maps, one
    /// after the other, and goes on with `HotUpdate`.
    void Start() final;

    virtual void Update(float deltaTime) { m_ControllerCenter->Execute(deltaTime); }
    virtual void FixedUpdate(float fixedDeltaTime) { m_ControllerCenter->FixedUpdate(fixedDeltaTime); }
    virtual void Pause(bool pause) { m_ControllerCenter->Pause(pause); }
    /// Shuts the modules, and stops reacting to the manifest signal.
    virtual void Release();

    SignalCommandMapper& SignalMapper() const { return m_Channel->SignalMapper(); }
    EventCommandMapper& EventMapper() const { return m_Channel->EventMapper(); }
    EventDispatcher& GetEventDispatcher() const { return m_Channel->GetEventDispatcher(); }

protected:
    /// Must set the channel and the three centres.
    virtual void InitMVC(Engine::SceneObject* /*rootDisplay*/) {}
    /// Registers the framework's ten modules. An override calls this first.
    virtual void RegisterManagers(Engine::SceneObject* rootDisplay);
    virtual void MapToCommand() {}
    /// Must call `ListenToManifest` and start the update check, or no module is ever initialised.
    virtual void HotUpdate() {}
    /// Initialises the modules, then calls `PostCommand`.
    virtual void OnManifestLoadSuccess();
    /// The application's first work.
    virtual void PostCommand() {}

    /// Has every dispatch of the manifest signal call `OnManifestLoadSuccess`, until `Release`.
    void ListenToManifest();
    /// Launches once more.
    void Initilize() { LaunchApp(); }

    BaseCommandChannel* m_Channel = nullptr;
    BaseModelCenter* m_ModelCenter = nullptr;
    BaseViewCenter* m_ViewCenter = nullptr;
    BaseControllerCenter* m_ControllerCenter = nullptr;
    Signal<>* m_ManifestSignal = nullptr;

    DownloadManager* m_DownloadMgr = nullptr;
    TimersManager* m_TimersMgr = nullptr;
    ObjectPoolManager* m_ObjectPoolMgr = nullptr;
    SoundManager* m_SoundMgr = nullptr;
    SceneLoadManager* m_SceneLoadMgr = nullptr;
    ResourcesManager* m_ResourceMgr = nullptr;
    LoomManager* m_LoomMgr = nullptr;
    NetworkManager* m_NetMgr = nullptr;
    GuideController* m_guideMgr = nullptr;

private:
    void LaunchApp();
    void LoadScriptBundle();
    void LoadMaps();

    Engine::Handle<Engine::SceneObject> m_RootDisplay;
};

} // namespace LumoFramework
