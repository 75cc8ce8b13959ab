/*
 * Carries out the start-up steps, from the settings to the first screen. A step that waits for a
 * load, a sign-in or the player calls Retain in Execute and Release in its callback; a path
 * without that Release stops the chain there. The steps share state outside themselves:
 * AppConst::DebugMode, set from the settings and read by the sign-in, GameClient::ServerErrorCode,
 * the stored preferences and the progress event. The language step needs the master table filled,
 * and empties it.
 */
#include "shell/startup/StartupCommands.h"

#include "engine/assets/SceneLoader.h"
#include "engine/platform/SignIn.h"
#include "engine/scene/Scene.h"
#include "framework/commands/CommandChannel.h"
#include "framework/network/NetworkManager.h"
#include "framework/network/OpCodeConst.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/signals/ContextSignals.h"
#include "framework/ui/LanguageManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/AppConst.h"
#include "framework/util/ViewConst.h"
#include "protocol/Stage.pb.h"
#include "shell/game/GameCommandEvent.h"
#include "shell/game/IGameBattle.h"
#include "shell/game/IGameServices.h"
#include "shell/game/LevelConst.h"
#include "shell/game/ShellSignals.h"
#include "shell/game/TankSettings.h"
#include "shell/session/GameClient.h"
#include "shell/session/SessionSupport.h"
#include "tables/ModelConst.h"
#include "tables/TableConfigManager.h"
#include "tables/TankSettingBusinessData.h"

#include <algorithm>

using namespace LumoFramework;

namespace {

/// The texts of both languages outlive the master table here.
std::vector<main::Language_ChineseSimplified> listChinese;
std::vector<main::Language_English> listEnglish;

CommandChannel& Channel() {
    return CommandChannel::GetInstance();
}

void ReportProgress(float progress) {
    Channel().PostEventCommand(GameCommandEvent::GameLoadingEvent, progress);
}

// Calls StartConsole by its name through reflection, so this code needs no header of the console.
// Without the object, or without a component that has the method, nothing happens.
void StartDebugConsole() {
    const Engine::SceneObject* console = Engine::Scene::Find("DebugConsole");
    if (!console)
        return;
    for (const auto& component : console->Components())
        if (component->GetType().FindMethod("StartConsole"))
            Engine::CallMethod(*component, "StartConsole");
}

} // namespace

void GameSettingCommand::Execute() {
    const std::shared_ptr<TankSettings> settings = TankSettings::Load();
    if (!settings)
        return;
    InjectorFactory::Get<ModelCenter>().DataMgr().SetBusinessData<TankSettingBusinessData>(
        ModelConst::SETTING_DATA, settings->Version, settings->BundleVersionCode, settings->ResourceVersion);
    AppConst::DebugMode = settings->DebugMode;
    AppConst::Version = settings->Version;

    // An address in ChosenServerUrl wins over both configured ones; only when it is empty does
    // DebugMode decide between them.
    const std::string& url = settings->DebugMode ? settings->DebugAndroidServerUrl : settings->AndroidServerUrl;
    InjectorFactory::Get<NetworkManager>().SetHttpUrl(
        TankSettings::ChosenServerUrl.empty() ? url : TankSettings::ChosenServerUrl);
    if (settings->DebugMode) {
        LoggerHelper::Init(true);
        StartDebugConsole();
    }
}

void GameInitSdkCommand::Execute() {
    // Progress stands at 0.3 here, at 0.5 once the config load begins, and runs from 0.5 to 1
    // while the resident bundles arrive.
    ReportProgress(0.3f);
    InjectorFactory::Get<IGameServices>().InitSdks();
}

void GameLoadLanguageCommand::Execute() {
    main::Table& table = m_ModelCenter.TableMgr().MainTable;
    // The rows are copied because the table is emptied below. A later run, after a change of
    // language, then finds no rows to append and works from the copies, as long as the table
    // hasn't been filled again in between.
    listChinese.insert(listChinese.end(), table.Language_ChineseSimplified.begin(),
                       table.Language_ChineseSimplified.end());
    listEnglish.insert(listEnglish.end(), table.Language_English.begin(), table.Language_English.end());
    const auto [callback] = Arguments<GameLoadLanguageSignal>(); // empty in the start-up chain

    LanguageManager::ClearData();
    // A language outside the list is replaced by the default before the choice below asks for the
    // type again.
    if (std::ranges::find(m_LanguageList, LanguageManager::LanguageType()) == m_LanguageList.end())
        LanguageManager::SetDefault();
    // Whatever isn't ChineseSimplified takes the English texts.
    if (LanguageManager::LanguageType() == "ChineseSimplified")
        for (const main::Language_ChineseSimplified& row : listChinese)
            LanguageManager::InitData(row.ID, row.ChineseSimplified);
    else
        for (const main::Language_English& row : listEnglish)
            LanguageManager::InitData(row.ID, row.English);
    LanguageManager::SetFirstLanguageType();

    table.ResetData();
    // The callback runs when the new texts are in place, so it can redraw with them at once.
    callback();
    Release();
}

void GameLoadLanguageCommand::UnloadBundle(const std::string& bundleName) {
    InjectorFactory::Get<ResourcesManager>().UnloadAssetBundle(bundleName, /*isUnloadResident=*/false,
                                                               /*bDependencies=*/false);
}

void GameLoginGooglePlayCommand::Execute() {
    Retain();
    Engine::SignIn& service = Engine::SignIn::Get();
    // Debug logging has to be switched on ahead of Activate to cover the activation too.
    if (AppConst::DebugMode)
        service.EnableDebugLog();
    service.Activate();
    service.Authenticate({this, &GameLoginGooglePlayCommand::OnAnswer});
}

// The session gets the status whatever it is; judging it is not this step's task.
void GameLoginGooglePlayCommand::OnAnswer(Engine::SignInStatus status) {
    Session::TakeGooglePlaySignIn(status);
    Release();
}

void GameLoginGameCenterCommand::Execute() {
    Retain();
    Engine::SignIn::Get().AuthenticateLocalUser({this, &GameLoginGameCenterCommand::OnAnswer});
}

void GameLoginGameCenterCommand::OnAnswer(bool success) {
    Session::TakeGameCenterSignIn(success);
    Release();
}

// One command serves all the requests: each completed load calls OnLoadSuccess once, in whatever
// order they finish, and the last one releases it.
void GameLoadBundleCommand::Execute() {
    Retain();
    auto& resources = InjectorFactory::Get<ResourcesManager>();
    for (const char* name : bundleNames)
        resources.LoadAssetBundleAsync(name, /*bResident=*/true, {this, &GameLoadBundleCommand::OnLoadSuccess});
}

void GameLoadBundleCommand::OnLoadSuccess() {
    constexpr int Count = bundleNames.size();
    // The index is still the number of loads completed before this one. With 8 bundles the first
    // gives 0 / 7 * 0.5 + 0.5 = 0.5, the third about 0.64 and the eighth 1. The cast keeps the
    // division from being done in integers.
    ReportProgress(static_cast<float>(m_LoadIndex) / (Count - 1) * 0.5f + 0.5f);
    if (++m_LoadIndex == Count)
        Release();
}

void GameShowTipsCommand::Execute() {
    UIManager::Init();
    UIManager::InitCameraStack();
    // The battle module is optional here: Find may answer null, and the step goes on without it.
    if (auto* battle = InjectorFactory::Find<IGameBattle>())
        battle->SetDesignResolutionSize();

    Retain();
    // The value -1 stands for no error. Any other code is shown and then set back to -1, so that a
    // later run doesn't show it again; this branch has no Release.
    if (GameClient::ServerErrorCode != -1) {
        UIManager::ShowUI(ViewConst::prefab_UIServerError, UIOpenType::OverLay, {}, {GameClient::ServerErrorCode});
        GameClient::ServerErrorCode = -1;
    } else if (UPlayerPrefs::GetBool(PrefsConst::PrivacyPolicy)) {
        Release();
    } else {
        // Listening starts before the screen is shown, so an early acceptance can't be missed.
        Channel().GetEventDispatcher().AddListener(GameCommandEvent::GameAcceptPrivacyEvent,
                                                   EmptyCallback{this, &GameShowTipsCommand::OnAccept});
        UIManager::ShowUI(ViewConst::prefab_UIPrivacyPolicy, UIOpenType::OverLay);
    }
}

void GameShowTipsCommand::OnAccept() {
    // With the consent stored, the next start takes the branch that releases at once.
    UPlayerPrefs::SetBool(PrefsConst::PrivacyPolicy, true);
    // Removal needs a callback equal to the one added, so it is built from the same object and
    // method.
    Channel().GetEventDispatcher().RemoveListener(GameCommandEvent::GameAcceptPrivacyEvent,
                                                  EmptyCallback{this, &GameShowTipsCommand::OnAccept});
    Release();
}

void GameLoadSceneCommand::Execute() {
    LogInDebugMode("GameLoadSceneCommand Execute");
    Retain();
    Engine::SceneLoader::LoadAsync("Game", {this, &GameLoadSceneCommand::OnComplete});
}

void GameLoadSceneCommand::OnComplete() {
    // GameShowTipsCommand has already done this once; it is repeated now that the scene "Game" is
    // loaded.
    UIManager::InitCameraStack();
    InjectorFactory::Get<IGameServices>().InitStoreAndAds();
    if (ShouldEnterNewbie())
        OnFirstEnterGame();
    else
        OnEnterMainView();
}

// True as long as Newbie_Battle reads false. Nothing in this command sets it, so asking for the
// battle doesn't by itself end the newbie path.
bool GameLoadSceneCommand::ShouldEnterNewbie() {
    return !UPlayerPrefs::GetBool(PrefsConst::Newbie_Battle);
}

void GameLoadSceneCommand::OnFirstEnterGame() {
    // The clearing is posted ahead of EnterTutorial, so that it doesn't wipe what the tutorial
    // sets up.
    Channel().PostCommand<BattleClearInGameDataSignal>();
    if (auto* battle = InjectorFactory::Find<IGameBattle>())
        battle->EnterTutorial();
    UIManager::CloseUI(ViewConst::prefab_UIHome, /*recoveryLast=*/true);

    Protocol::ChallengeStage request;
    request.set_stageid(LevelConst::NewbieChapterID);
    InjectorFactory::Get<NetworkManager>().SendSocketMessage(OpCodeConst::CS_CHALLENGE_MSG, request,
                                                             IMsgDispatcher::UsualTimeoutSecs);
    // The step ends once the request is sent; the server's answer isn't awaited.
    Release();
}

void GameLoadSceneCommand::OnEnterMainView() {
    UIManager::ShowUI(ViewConst::prefab_UIHome, UIOpenType::Replace);
    Release();
}

void GameLoadHomeSceneCommand::Execute() {
    LogInDebugMode("GameLoadHomeSceneCommand Execute");
    Retain();
    // Nothing is left to do after the load, so Release itself is the callback.
    Engine::SceneLoader::LoadAsync("Home", {this, &GameLoadHomeSceneCommand::Release});
}

void GameTestCommand::Execute() {
    Engine::Log::Info("GameTestCommand excute.************************************************");
    Engine::Log::Info("------------------->" + (LuaPath().IsNone() ? "" : LuaPath().ToString()));
}
