// The tutorial and the chapters, from their entry to the home screen.

#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/state/GuideSteps.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "combat/damage/EntityHealth.h"
#include "combat/roguelike/SkillManager.h"
#include "engine/core/Loop.h"
#include "engine/core/System.h"
#include "engine/core/Time.h"
#include "engine/ui/UIProbe.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "protocol/ErrorConstants.h"
#include "protocol/NetDownError.pb.h"
#include "tables/Tables.h"
#include "tables/lookups/StageLookups.h"
#include "tests/support/game/PlayedGame.h"

#include <csignal>

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;

namespace {

struct Playthrough : PlayedGame {
    /// Closes what the home screen opens after a chapter, and starts the next.
    void StartChapter(Tanks tanks) {
        // Closing one of the two panels may bring up the other, so both are asked for again after
        // each key press. Only then is the Battle button free for the tap.
        while (IsOpen("UIChapterMap") || IsOpen("UIWorldPass")) {
            UIProbe::PressKey(Key::Escape);
            Wait(0.5f);
        }
        Equip(tanks);
        Tap("UIHome/Battle");
        WaitForTheField();
    }

    // The level's number may change before its field is ready, so the second wait lets callers
    // begin on the new field.
    void DriveIntoLevel(int level) {
        DriveUntil([level] { return Battle().CurrentLevel() == level; }, "the level");
        WaitForTheField();
    }

    /// Starts a chapter and loses the team, up to the report's sending.
    void LoseAChapter() {
        // The revive dialog ignores its Close button at first, hence the pause before the click.
        // What happens to the report afterwards is left to the caller, which has set up the
        // server's fault beforehand.
        StartChapter(Tanks::Frail);
        DriveToTheEnd();
        Wait(3);
        UIProbe::Click("UIReBornPlayerDialog/Window/Close");
    }

    static std::string Gems() { return UIProbe::Texts("UIHome/Ingots").at(0); }
};

TEST_F(Playthrough, TheTutorialEndsAtHomeWithATeamAndItsStepsLeadIntoTheFirstChapter) {
    UPlayerPrefs::SetBool("PrivacyPolicy", true);
    Start(/*tutorial=*/true);
    AwaitPanel("prefab_Guide_Variable_Joystick");
    // The tank is the one that every new player gets: the tutorial must be won without any skill.
    DriveToTheEnd();
    // The guide's step is followed over three points: 14 when the fight ends, 25 back at home, and
    // 26 once the first chapter runs.
    EXPECT_EQ(GuideSteps::Current(), 14);
    EXPECT_EQ(LeaveAsWinner().result(), 1);
    EXPECT_EQ(GuideSteps::Current(), 25);

    Tap("UIHome/Battle");
    WaitForTheField();
    EXPECT_EQ(Battle().CurrentChapter(), 10101);
    EXPECT_EQ(InjectorFactory::Get<EntityManager>().GetSelfGroupCount(EntityType::Hero), 3);
    EXPECT_EQ(GuideSteps::Current(), 26);
    LeaveByThePause();
}

/// Answers to the request for a stage that can't be played: empty, cut short, and of a stage that the tables lack.
std::vector<std::string> UselessRecords() {
    Protocol::StageRecord unknown;
    unknown.set_stageid(424242);
    // Message 1111 is the answer to request 1110. The same frames serve two tests: once in place
    // of that answer, and once pushed unasked into a running battle.
    std::vector<std::string> frames;
    for (const std::string& body : {std::string(), std::string("\x08"), Protocol::Encode(unknown)})
        frames.push_back(Protocol::Frame{1111, 0, body}.ToBytes());
    return frames;
}

// Two faults of the server and the three useless records make five cases of WithoutTutorial.
std::vector<Fault> WaysToMissTheTutorial() {
    std::vector<Fault> faults = {{.What = Fault::Withhold}, {.What = Fault::ErrorNotice, .ErrorId = 600012}};
    for (const std::string& frame : UselessRecords())
        faults.push_back({.What = Fault::Replace, .Bytes = frame});
    return faults;
}

struct WithoutTutorial : Playthrough, testing::WithParamInterface<Fault> {};

TEST_P(WithoutTutorial, ANewPlayerStartsItFromTheHomeScreen) {
    UPlayerPrefs::SetBool("PrivacyPolicy", true);
    // A copy, since GetParam() is const. With Times at 1 only the request during the start goes
    // wrong, and the later tap on Battle gets its stage.
    Fault fault = GetParam();
    fault.Times = 1;
    // Must be set before Start, during which the tutorial is asked for. The lambda holds fault by
    // reference, which is fine as long as it runs within this test.
    m_Prepare = [&] { m_Server->Misbehave(1110, fault); };
    Start(/*tutorial=*/true);
    AwaitPanel("prefab_UIHome");
    m_Log.Clear();
    Tap("UIHome/Battle");
    WaitForTheField();
    // 10100 is the tutorial; the first chapter would be 10101.
    EXPECT_EQ(Battle().CurrentChapter(), 10100);
}

INSTANTIATE_TEST_SUITE_P(Playthrough, WithoutTutorial, testing::ValuesIn(WaysToMissTheTutorial()));

TEST_F(Playthrough, ARecordThatCannotBePlayedLeavesTheBattleAlone) {
    StartAtHome();
    StartChapter(Tanks::Harmless);
    // The pointer itself is compared later, so even a new record with the same contents would be
    // noticed.
    const Protocol::StageRecord* run = Battle().CurStageReocrd();
    for (const std::string& frame : UselessRecords()) {
        m_Server->Push(frame);
        // The logged error shows that the record has been handled; the frames after it give late
        // effects time to appear. Clearing the log then keeps the next round from being satisfied
        // by this round's error.
        Await([this] { return !m_Log.Errors().empty(); }, "the record");
        Loop::Frames(30);
        m_Log.Clear();
        EXPECT_EQ(Battle().CurStageReocrd(), run);
        EXPECT_FALSE(IsOpen("UIHome") || Battle().IsBattleOver() || Battle().BattleFinish());
    }
    LeaveByThePause();
}

TEST_F(Playthrough, EachChapterOpensTheNext) {
    StartAtHome();
    const auto& stages = Tables::Get<StageWorldData>();
    // Null after the last chapter, which ends the loop. The walk begins with the successor of the
    // tutorial, 10100.
    const auto after = [&](const StageData& stage) { return stages.GetStageData(stage.NextStageID); };
    const StageData* stage = after(*stages.GetStageData(10100));
    while (stage) {
        StartChapter(Tanks::Overwhelming);
        EXPECT_EQ(Battle().CurrentChapter(), stage->ID);
        DriveToTheEnd();
        LeaveAsWinner();
        const StageData* next = after(*stage);
        // The world panel is due only when the next chapter lies in another world. After the very
        // last chapter next is null, so the chapter map is expected.
        EXPECT_TRUE(IsOpen(next && next->WorldId != stage->WorldId ? "UIWorldPass" : "UIChapterMap")) << stage->ID;
        EXPECT_THAT(UIProbe::Texts("UIHome"), testing::Contains(next ? "Chapter " + next->OrderShow
                                                                     : "All chapters cleared! Now try the modes."));
        stage = next;
    }
}

TEST_F(Playthrough, ThePauseLeadsToItsDialogsAndHomeWithoutAReport) {
    StartAtHome();
    Equip(Tanks::Harmless);
    Tap("UIHome/Battle");
    WaitUntil([] { return IsOpen("UIGameTop"); }, "the top bar, under the cover");
    // Pressed while the cover still lies over the field: the battle must come up all the same,
    // with its top bar.
    UIProbe::PressKey(Key::Escape);
    WaitForTheField();
    EXPECT_TRUE(IsOpen("UIGameTop"));
    Wait(2);
    // Gives the pause dialog a skill to list, which the wait for its name then finds.
    InjectorFactory::Get<SkillManager>().LearnSkill(101);
    UIProbe::PressKey(Key::Escape);
    WaitFor("Heavy shells I");
    for (const char* button :
         {"Window/Info", "UIAttribute/Window/Close", "Window/Joystick", "Window/SizeLess", "Window/Sure"})
        Tap(button);
    // The division drops the last digit, so 80 to 89 pass. A size that was never saved reads as 0
    // and fails.
    EXPECT_EQ(UPlayerPrefs::GetInt("User_Setting_JS_Size", 0) / 10, 8);
    Tap("Window/Home");
    Tap("Window/Ok");
    ExpectHome(/*reports=*/0);
}

TEST_F(Playthrough, ALoginThatIsRefusedDuringAPauseIsTriedAgain) {
    StartAtHome();
    StartChapter(Tanks::Harmless);
    UIProbe::PressKey(Key::Escape);
    AwaitPanel("prefab_UIGamePauseDialog");
    // Set before the restart, so that it meets the login which the lost connection brings on.
    // Times = 1 lets the next attempt through.
    m_Server->Misbehave(200, {.What = Fault::ErrorNotice, .Times = 1, .ErrorId = 600001});
    m_Server->Stop();
    m_Server->Start();
    Await([this] { return m_Server->Requests("1100").size() == 2; }, "the second login");
    EXPECT_FALSE(IsOpen("UIReloginTip"));
}

TEST_F(Playthrough, ALoginElsewhereHoldsTheFightUntilItIsAnswered) {
    StartAtHome();
    StartChapter(Tanks::Harmless);
    DriveIntoLevel(1);
    // A level begins paused. Without this wait, the pause found below could be the level's own and
    // not the notice's.
    DriveUntil([] { return !GameLogic::Paused(); }, "the level's start");
    Protocol::NetDownError notice;
    notice.set_errorid(Protocol::ErrorConstants::ACCOUNT_DEVICE_LOGIN);
    m_Server->Push(Protocol::Frame{1000, 0, Protocol::Encode(notice)}.ToBytes());
    AwaitPanel("prefab_UILogOutTip");
    Wait(0.3f);
    EXPECT_TRUE(GameLogic::Paused());
    Tap("UILogOutTip/Window/Ok");
    EXPECT_FALSE(GameLogic::Paused());
}

TEST_F(Playthrough, AChapterIsLostRevivedInLeftAndWonTwiceInOneProcess) {
    StartAtHome();
    // The first revive of all costs the player's coin, the later ones 30 gems less a fifth. The win brings 30.
    for (const auto& [price, gemsLeft] : {std::pair("1", "120"), std::pair("24", "126")}) {
        SCOPED_TRACE(price);
        StartChapter(Tanks::Frail);
        DriveToTheEnd();
        // Kept before the battle is left, because the report must name the level in which the team
        // fell.
        const int level = Battle().CurrentLevel();
        Tap("UIReBornPlayerDialog/Window/Close"); // too early
        EXPECT_FALSE(Battle().IsBattleOver());
        DeclineTheRevive();
        DriveToTheEnd();
        Protocol::BattleReport report = LeaveAsLoser();
        EXPECT_EQ(report.result(), 0);
        EXPECT_EQ(report.failceil(), level);
        EXPECT_THAT(report.revivelist(), ElementsAre());

        StartChapter(Tanks::Frail);
        DriveToTheEnd();
        EXPECT_THAT(UIProbe::Texts("Window/Left"), ElementsAre(price));
        Tap("Window/Left");
        WaitUntil([] { return InjectorFactory::Get<EntityManager>().GetSelfGroupCount(EntityType::Hero) == 3; },
                  "the revived team");
        // The revived team falls as well and is offered another revive, so the dialog has to be
        // declined before the result comes.
        DriveToTheEnd();
        DeclineTheRevive();
        DriveToTheEnd();
        EXPECT_THAT(LeaveAsLoser().revivelist(), ElementsAre(1));
        // Read before this round's win. The first revive leaves the gems at 120; the win makes
        // them 150, and the second revive takes 24, which leaves 126.
        EXPECT_EQ(Gems(), gemsLeft);

        StartChapter(Tanks::Harmless); // or a level-up might open over the pause dialog
        DriveIntoLevel(1);
        DriveUntil([] { return !GameLogic::Paused(); }, "the level's start");
        LeaveByThePause();

        StartChapter(Tanks::Overwhelming);
        // The run just left had reached level 1, and nothing of it may carry over into the new
        // one.
        EXPECT_EQ(Battle().CurrentLevel(), 0);
        EXPECT_EQ(Battle().ExpLevel(), 1);
        DriveToTheEnd();
        Tap("UIGameResultDialog/Window/Record");
        WaitFor("Your team");
        EXPECT_THAT(UIProbe::Texts("UIDamageRecord"), testing::IsSupersetOf({"Badger", "Swift", "Tortoise"}));
        Tap("UIDamageRecord/Window/Ok");
        report = LeaveAsWinner();
        EXPECT_EQ(report.result(), 1);
        EXPECT_THAT(report.revivelist(), ElementsAre());
        EXPECT_EQ(report.damagelist_size(), 3);
    }
}

TEST_F(Playthrough, ARefusedReportLeadsHome) {
    StartAtHome();
    m_Server->Misbehave(1112, {.What = Fault::ErrorNotice, .ErrorId = Protocol::ErrorConstants::BATTLE_REPORT_ERROR});
    LoseAChapter();
    DriveToTheEnd();
    LeaveAsLoser("No result");
}

TEST_F(Playthrough, AnUnansweredReportLeadsHomeAndItsLateAnswerOpensNothing) {
    StartAtHome();
    m_Server->Misbehave(1112, {.What = Fault::Withhold});
    LoseAChapter();
    Await([this] { return !m_Server->Requests("1112").empty(); }, "the report");
    // Frames run on for 31 seconds of real time, until the game stops waiting for the answer and
    // shows "No result".
    for (const float end = Time::RealTime() + 31; Time::RealTime() < end;)
        Loop::Advance();
    LeaveAsLoser("No result");

    Protocol::BattleReportResult verdict;
    verdict.set_result(1);
    verdict.set_stageid(10102);
    m_Server->Push(Protocol::Frame{1113, 0, Protocol::Encode(verdict)}.ToBytes());
    // The late verdict still counts, and the new chapter on the home screen proves that it has
    // been handled. Only then does it mean something that no panel has opened.
    Await([] { return UIProbe::Shows("Chapter 1-2"); }, "the answer");
    ExpectHome(/*reports=*/0);
}

/// The game's earlier lives run in child processes, which share the player's folder and the server's file.
struct Resume : Playthrough {
    // Keeps the server's players in a file, because whatever a child process holds in memory is
    // lost with it.
    Resume() { m_PlayersFile = System::PersistentFolder() / "players.json"; }

    // Passes only if the child dies by SIGKILL. That signal can't be caught, so no destructor or
    // late save runs, as in a real kill. If the life had a failure, the signal isn't raised and
    // the check fails in the parent.
    void LiveUntilKilled(const std::function<void()>& life) {
        EXPECT_EXIT(
            {
                StartAtHome();
                life();
                const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
                for (int index = 0; index < result.total_part_count(); ++index)
                    std::cerr << result.GetTestPartResult(index); // a child prints no failures by itself
                if (!HasFailure())
                    std::raise(SIGKILL);
            },
            testing::KilledBySignal(SIGKILL), "");
    }

    /// The preferences reach the disk a few seconds late, and on a thread of their own.
    void PlayIntoLevel(int level) {
        DriveIntoLevel(level);
        UPlayerPrefs::Save();
    }

    // Call it with the last finished level, one below that in which the run was killed: killed in
    // level 2, it goes on in level 1 with LevelFinish() true. The team and the lowered health must
    // be set before the tap on Ok, which resumes the battle.
    void Continue(int level) {
        Equip(Tanks::Overwhelming);
        UPlayerPrefs::SetLong("Hero_LastCurHP_1001", 1'000'000); // a tenth
        Tap("UIContinueGame/Window/Ok");
        WaitForTheField();
        EXPECT_LT(GameNode::HeroEntityScript()->GetEntityHealth()->HPRatio(), 0.5f) << "a restart heals nobody";
        EXPECT_EQ(Battle().CurrentLevel(), level);
        EXPECT_TRUE(Battle().LevelFinish());
        EXPECT_THAT(m_Server->Requests("1110"), testing::IsEmpty());
    }
};

TEST_F(Resume, AChapterThatWasKilledTwiceGoesOnToItsWin) {
    LiveUntilKilled([this] {
        StartChapter(Tanks::Overwhelming);
        PlayIntoLevel(2);
    });
    LiveUntilKilled([this] {
        Continue(/*level=*/1);
        PlayIntoLevel(3);
    });
    StartAtHome();
    EXPECT_TRUE(IsOpen("UIContinueGame")) << "a tap on the home screen would clear the run";
    Continue(/*level=*/2);
    // A fresh run starts at experience level 1, so a higher one must come from the lives before.
    EXPECT_GT(Battle().ExpLevel(), 1);
    DriveToTheEnd();
    EXPECT_EQ(LeaveAsWinner().result(), 1);
    EXPECT_THAT(UIProbe::Texts("UIHome"), testing::Contains("Chapter 1-2"));
}

TEST_F(Resume, ARunIsKeptUntilItIsGivenUpAndThenLeavesNothingToTheNext) {
    const auto playIntoLevelTwo = [this] {
        StartChapter(Tanks::Overwhelming);
        EXPECT_EQ(Battle().CurrentLevel(), 0);
        EXPECT_EQ(Battle().ExpLevel(), 1);
        PlayIntoLevel(2);
    };
    LiveUntilKilled(playIntoLevelTwo);
    LiveUntilKilled([&] {
        WaitFor("Unfinished battle");
        // The back key must not close the offer: the tap on Quit after it needs the dialog to be
        // still open.
        UIProbe::PressKey(Key::Escape);
        Tap("UIContinueGame/Window/Quit");
        playIntoLevelTwo();
    });
    StartAtHome();
    Tap("UIContinueGame/Window/Quit");
    ExpectHome(/*reports=*/0);
}

TEST_F(Resume, AReportedRunIsNotOfferedAgain) {
    LiveUntilKilled([this] {
        StartChapter(Tanks::Overwhelming);
        // Killed with the battle ended but its result not yet left, so the next start must not
        // take the run for an unfinished one.
        DriveToTheEnd();
    });
    StartAtHome();
    ExpectHome(/*reports=*/0);
    EXPECT_FALSE(IsOpen("UIContinueGame"));
}

} // namespace
