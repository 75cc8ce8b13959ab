/*
 * Starts the application in a fixed order, then leads the loading from one callback to the next.
 * The derived class supplies the channel and the centres, the modules are registered and
 * connected, and the launch passes from the resource manager through the script bundle and the
 * maps to `HotUpdate`. The modules are initialised only by a manifest signal that arrives after
 * `ListenToManifest`.
 */
#include "framework/context/MVCSContext.h"

#include "framework/network/NetworkManager.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/resources/ResourceSignals.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/resources/SceneLoadManager.h"
#include "framework/resources/download/DownloadManager.h"
#include "framework/sound/SoundManager.h"
#include "framework/threads/LoomManager.h"
#include "framework/timers/TimersManager.h"
#include "framework/ui/GuideController.h"
#include "framework/ui/LanguageManager.h"
#include "framework/util/GameConst.h"
#include "framework/util/ViewConst.h"

namespace LumoFramework {

void MVCSContext::Start() {
    InitMVC(m_RootDisplay.Get());
    // Checked before `RegisterManagers`, which uses the controller centre and the channel at once.
    if (!m_Channel || !m_ModelCenter || !m_ViewCenter || !m_ControllerCenter)
        throw std::logic_error("InitMVC must set the channel and the three centres");
    RegisterManagers(m_RootDisplay.Get());
    // Covers the modules that the rest of `Start` and the launch dereference; a null among the
    // others doesn't stop it here.
    if (!m_ResourceMgr || !m_SceneLoadMgr || !m_ObjectPoolMgr || !m_SoundMgr)
        throw std::runtime_error("A module that the launch needs couldn't be created");
    MapToCommand();
    m_SceneLoadMgr->SetResourceManager(m_ResourceMgr);
    m_ObjectPoolMgr->SetResourceManager(m_ResourceMgr);
    m_SoundMgr->SetResourceManager(m_ResourceMgr);
    // Has to precede the launch, whose last step, `HotUpdate`, is to call `ListenToManifest`.
    m_ManifestSignal = &InjectorFactory::Get<ResourceManifestSignal>();
    LaunchApp();
}

void MVCSContext::Release() {
    // Needs a `Start` that has run through, since that sets both pointers used here.
    m_ControllerCenter->Release();
    m_ManifestSignal->RemoveListener({this, &MVCSContext::OnManifestLoadSuccess});
}

void MVCSContext::RegisterManagers(Engine::SceneObject*) {
    // The order matters, as the centre drives the modules in the order of registration. Modules
    // that an override adds after calling this come behind these.
    m_DownloadMgr = m_ControllerCenter->Registered<DownloadManager>();
    m_TimersMgr = m_ControllerCenter->Registered<TimersManager>();
    m_ObjectPoolMgr = m_ControllerCenter->Registered<ObjectPoolManager>();
    m_SoundMgr = m_ControllerCenter->Registered<SoundManager>();
    m_SceneLoadMgr = m_ControllerCenter->Registered<SceneLoadManager>();
    m_ResourceMgr = m_ControllerCenter->Registered<ResourcesManager>(SignalMapper());
    m_NetMgr = m_ControllerCenter->Registered<NetworkManager>();
    m_guideMgr = m_ControllerCenter->Registered<GuideController>();
    m_LoomMgr = m_ControllerCenter->Registered<LoomManager>();
    m_ControllerCenter->Registered<LanguageManager>();
}

void MVCSContext::OnManifestLoadSuccess() {
    // Comes first so that `PostCommand` finds the modules initialised. Another dispatch of the
    // signal runs both again.
    m_ControllerCenter->Init();
    PostCommand();
    LoggerHelper::Log("Manifest load success.");
}

void MVCSContext::ListenToManifest() {
    m_ManifestSignal->AddListener({this, &MVCSContext::OnManifestLoadSuccess});
}

void MVCSContext::LaunchApp() {
    // `Initilize` enters here too, so it repeats the loading without registering or connecting the
    // modules again.
    m_ResourceMgr->Initialize({this, &MVCSContext::LoadScriptBundle});
}

void MVCSContext::LoadScriptBundle() {
    m_ResourceMgr->LoadAssetBundleAsync(GameConst::LuaBundleName, /*bResident=*/false, {this, &MVCSContext::LoadMaps});
}

void MVCSContext::LoadMaps() {
    // Both maps are looked up in the script bundle, which is why this step waits as the callback
    // of its load.
    m_ResourceMgr->InitializeBundleMap(ViewConst::bytes_BundleMap, GameConst::LuaBundleName);
    m_ResourceMgr->InitializeAtlasMap(ViewConst::bytes_AtlasMap, GameConst::LuaBundleName);
    HotUpdate();
}

} // namespace LumoFramework
