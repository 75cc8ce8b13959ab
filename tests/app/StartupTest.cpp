#include "engine/core/Files.h"
#include "engine/core/Loop.h"
#include "engine/core/System.h"
#include "engine/platform/SignIn.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UIProbe.h"
#include "framework/commands/CommandChannel.h"
#include "framework/core/IModule.h"
#include "framework/mvc/BaseControllerCenter.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/signals/ContextSignals.h"
#include "framework/ui/LanguageManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/AppConst.h"
#include "protocol/CharacterInfoDetail.pb.h"
#include "protocol/Messages.h"
#include "protocol/Stage.pb.h"
#include "shell/game/IGameRooms.h"
#include "shell/script/LuaManager.h"
#include "shell/session/GameClient.h"
#include "shell/session/PlayerData.h"
#include "shell/session/SessionSupport.h"
#include "tests/support/Allocations.h"
#include "tests/support/NoBattle.h"
#include "tests/support/game/RunningGame.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;
using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

using Startup = RunningGame;

TEST_F(Startup, AFirstStartUpdatesLogsInAsksForConsentAndShowsTheHomeScreen) {
    std::vector<float> progress;
    // Added before the start, so that no report is missed. The callback writes into the local
    // vector.
    CommandChannel::GetInstance().GetEventDispatcher().AddListener(
        "GameLoadingEvent", EventCallback([&](IEvent& event) { progress.push_back(event.DataAs<float>()); }));
    Start();
    Await([] { return UIProbe::Shows("%"); }, "the loading screen");
    AwaitPanel("prefab_UIPrivacyPolicy");
    EXPECT_EQ(Scene::Name(), "start");
    // The update must have replaced the stored list with the one served as version 2.
    EXPECT_EQ(ReadFile(System::PersistentFolder() / "AssetbundleInfo"),
              ReadFile(System::DataFolder() / "served/2/AssetbundleInfo"));
    ASSERT_EQ(progress.size(), 10u);
    EXPECT_FLOAT_EQ(progress[0], 0.3f);
    EXPECT_FLOAT_EQ(progress[1], 0.5f);
    // The last eight reports climb from 0.5 in steps of one fourteenth: the fourth is 0.5 + 3/14,
    // about 0.714, and the eighth is 0.5 + 7/14, which is 1.
    for (int i = 0; i < 8; ++i)
        EXPECT_FLOAT_EQ(progress[2 + i], 0.5f + static_cast<float>(i) / 14) << i;

    Click("Window/Ok");
    AwaitPanel("prefab_UIHome");
    EXPECT_TRUE(UPlayerPrefs::GetBool("PrivacyPolicy"));
    EXPECT_EQ(Scene::Name(), "Game");
    Await([] { return UIProbe::Shows(Session::Player().NickName()); }, "the player's name");
    EXPECT_TRUE(UIProbe::Shows(std::to_string(Session::Player().Ingot)));

    // A second start signal must add no progress, so the count stays at 10.
    CommandChannel::GetInstance().PostCommand<GameStartSignal>(); // the chain runs once
    EXPECT_EQ(progress.size(), 10u);
    EXPECT_THAT(m_Log.Errors(), IsEmpty());
}

TEST_F(Startup, AFailedLoginEndsTheChainAtTheErrorPanel) {
    m_Prepare = [this] { m_Server->Misbehave(200, *Fault::Parse("error:600001")); };
    Start();
    AwaitPanel("prefab_UIServerError");
    EXPECT_THAT(UIProbe::Texts(), Contains(HasSubstr("600001")));
    EXPECT_EQ(GameClient::ServerErrorCode, -1);
    // Runs on for a while after the panel has appeared, to show that the chain has really stopped
    // and doesn't change the scene late.
    Loop::Frames(30);
    EXPECT_EQ(Scene::Name(), "start");
}

TEST_F(Startup, WithoutAServerTheBuiltInContentStillReachesTheErrorPanel) {
    m_Prepare = [this] { m_Server->Stop(); };
    Start();
    AwaitPanel("prefab_UIServerError");
    EXPECT_THAT(UIProbe::Texts(), Contains(HasSubstr("620001")));
}

TEST_F(Startup, TheSessionSurvivesARestartOfTheServer) {
    StartAtHome();
    m_Server->Stop();
    AwaitPanel("prefab_UIReloginTip"); // outside a battle the client tries once; then this panel goes on trying
    m_Server->Start();
    // The first login came from the start at home, so the second request is the one made after the
    // restart.
    Await([this] { return m_Server->Requests("1100").size() == 2; }, "the second login");
    Click("Settings");
    AwaitPanel("prefab_UISettings");
}

TEST_F(Startup, AnIdleHomeScreenAllocatesNothing) {
    StartAtHome();
    const auto idle = [] {
        for (int frame = 0; frame < 300; ++frame)
            Loop::Advance();
    };
    // Runs once uncounted, so that what is allocated on first use and kept doesn't count. The same
    // 300 frames must then allocate nothing.
    idle();
    EXPECT_EQ(AllocationsOf(idle), 0u);
}

TEST_F(Startup, TheLanguageChangesAfterTheMasterTableIsEmptiedAndFallsBackToEnglish) {
    StartAtHome();
    const std::string english = LanguageManager::Get(620001);
    // An empty text would make the comparisons below meaningless, so it is ruled out first.
    ASSERT_NE(english, "");
    LanguageManager::SetLanguageType("ChineseSimplified");
    EXPECT_THAT(LanguageManager::Get(620001), testing::Not(testing::AnyOf("", english)));
    // French must lead back to English, in both the reported language and the text itself.
    LanguageManager::SetLanguageType("French");
    EXPECT_EQ(LanguageManager::LanguageType(), "English");
    EXPECT_EQ(LanguageManager::Get(620001), english);
}

/// Plays the rooms that come after the shell.
struct LaterRooms : Object, IGameRooms, NoBattle {
    // A type of its own, so that registering it can't clash with a module of the shell.
    struct Module : IModule {};

    // Each recorded step adds a word to the trace, which the test compares as one string; a step
    // called twice or out of order changes it.
    void CreateSignals() override { Trace += "signals "; }
    void RegisterMainGroups(BaseControllerCenter&, BaseModelCenter&, BaseViewCenter&) override { Trace += "main "; }
    void RegisterModeGroups(BaseControllerCenter&, BaseModelCenter&, BaseViewCenter&) override { Trace += "modes "; }
    void RegisterModules(BaseControllerCenter& center) override {
        // Checks the moment of the call: languages are already registered, the script manager is
        // not.
        EXPECT_NE(center.FindModule<LanguageManager>(), nullptr);
        EXPECT_EQ(center.FindModule<LuaManager>(), nullptr);
        center.Registered<Module>();
    }
    void SetDesignResolutionSize() override { Trace += "resolution "; }
    void EnterTutorial() override { Trace += "tutorial"; }

    std::string Trace;
};

TEST_F(Startup, ANewPlayerIsSentIntoTheTutorialInPlaceOfTheHomeScreen) {
    // Bound before the start, so that the shell finds these rooms when it looks for them.
    const LaterRooms& rooms = *InjectorFactory::ToSingleton<LaterRooms>();
    SignIn::Get().SetDeviceUser({.Id = "player-7"});
    // Consent is given in advance; otherwise the privacy panel would wait for a click.
    UPlayerPrefs::SetBool("PrivacyPolicy", true);
    Start(true);
    Await([this] { return !m_Server->Requests("1110").empty(); }, "the challenge");
    Protocol::ChallengeStage request;
    // The first 8 bytes come before the message's body and are skipped, since the parser must see
    // the body alone.
    ASSERT_TRUE(request.ParseFromString(m_Server->Requests("1110")[0].Bytes.substr(8)));
    EXPECT_EQ(request.stageid(), 10100);
    EXPECT_EQ(rooms.Trace, "signals main modes resolution tutorial");
    // The id of the device user must travel in the login request.
    EXPECT_THAT(m_Server->Requests("200").at(0).Bytes, HasSubstr("player-7"));
    EXPECT_EQ(UIManager::GetUI("prefab_UIHome"), nullptr);
}

TEST_F(Startup, ThePlayerRecordTakesTheLoginAndReadsTheScriptsModels) {
    StartAtHome();
    PlayerData& player = Session::Player();
    player.GetTankTeamData();
    ASSERT_FALSE(player.TankDatas.empty());
    // Each entry pairs an id with a script table, and the two have to agree.
    EXPECT_EQ(player.TankDatas[0].first, player.TankDatas[0].second->Get<int>("tankId"));
    EXPECT_EQ(player.CheckBagItem(-1), nullptr);
    // Takes the function away from the script model. The same lookup must then answer null instead
    // of failing.
    InjectorFactory::Get<LuaManager>().GetLuaModelTable("PlayerModel")->Set("GetBagItem", {});
    EXPECT_EQ(player.CheckBagItem(14003), nullptr);

    Protocol::CharacterInfoDetail info;
    info.set_name("Ada");
    info.set_gold(5);
    info.mutable_leveldetail()->set_level(3);
    info.mutable_strengthdetail()->set_maxstrength(20);
    // State 1 alone sets the preference. Ending with 2 shows that a later login also takes it
    // back.
    for (const int state : {0, 1, 2}) {
        info.set_guidestagestate(state);
        player.Login(info);
        EXPECT_EQ(UPlayerPrefs::GetBool("Newbie_Battle_1"), state == 1) << state;
    }
    // Ingot, current strength and experience were never set in the message, so they read as 0, the
    // protobuf default.
    EXPECT_EQ(player.ToString(), "NickName = Ada, Level = 3, Gold = 5, Ingot = 0, CurStrength = 0, MaxStrength = 20, "
                                 "CurExp = 0, CurMaxExp = 0");
}

} // namespace
