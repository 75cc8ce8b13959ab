// Each end of each mode, from the mode list to the home screen.

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/modes/HookManager.h"
#include "engine/core/Loop.h"
#include "engine/script/ScriptState.h"
#include "engine/ui/UIProbe.h"
#include "shell/script/LuaManager.h"
#include "tests/support/game/PlayedGame.h"

using namespace Engine;
using namespace LumoFramework;
using enum PlayedGame::Tanks;
using enum StageType;

namespace {

/// What the player does after the skill choice.
enum class Hands { Drive, Rest, LoseTheTeam };

// Team and Player together bring the outcome about; Result and Title are what must come of it. The
// same Harmless team wins among the boxes when it drives, runs out of time when it rests, and is
// defeated when it is destroyed.
struct ModeEnd {
    const char* Name;
    /// Its number in the mode list.
    int Entry;
    StageType Type;
    PlayedGame::Tanks Team;
    /// The report's, and the title of the dialog.
    int Result;
    const char* Title;
    Hands Player = Hands::Drive;
};

// GoogleTest finds this by argument-dependent lookup, and PrintToStringParamName makes its output
// part of the test's name. Name must therefore be unique and hold only letters, digits and
// underscores: the first row becomes Modes/Mode.EndsAsItShould/CoinTrialWon.
void PrintTo(const ModeEnd& end, std::ostream* out) {
    *out << end.Name;
}

// Result isn't simply whether the team lived: the talent chapter reports 1 under "Battle over"
// both for a time-out and for a lost team, and DefenceAllyLost reports 0 although its tanks
// survive.
const ModeEnd Ends[] = {
    {"CoinTrialWon", 1, DungeonCoin, Overwhelming, 1, "Victory!"},
    {"CoinTrialTimedOut", 1, DungeonCoin, Harmless, 0, "Time's up!"},
    {"GearTrialWon", 2, DungeonEquipment, Overwhelming, 1, "Victory!"},
    {"GearTrialTimedOut", 2, DungeonEquipment, Harmless, 0, "Time's up!"},
    {"TankTrialWon", 3, DungeonTank, Overwhelming, 1, "Victory!"},
    {"TankTrialTimedOut", 3, DungeonTank, Harmless, 0, "Time's up!"},
    {"TankTrialLost", 3, DungeonTank, Frail, 0, "Defeated"},
    {"BoxesOpened", 4, DungeonOpenBox, Harmless, 1, "Victory!"},
    {"BoxesTimedOut", 4, DungeonOpenBox, Harmless, 0, "Time's up!", Hands::Rest},
    {"BoxesLost", 4, DungeonOpenBox, Harmless, 0, "Defeated", Hands::LoseTheTeam},
    {"UpShootWon", 5, DungeonJeDiShoots, Overwhelming, 1, "Victory!"},
    {"UpShootTimedOut", 5, DungeonJeDiShoots, Harmless, 0, "Time's up!"},
    {"DefenceCleared", 6, DungeonDefense, Overwhelming, 1, "Victory!"},
    {"DefenceHeld", 6, DungeonDefense, Harmless, 1, "Victory!"},
    {"DefenceAllyLost", 6, DungeonDefense, HarmlessAndSelfish, 0, "Defeated"},
    {"TalentBossTimedOut", 7, TalentChapter, Harmless, 1, "Battle over"},
    {"TalentBossLost", 7, TalentChapter, Frail, 1, "Battle over"},
};

struct Modes : PlayedGame {
    static void Script(std::string_view source) { InjectorFactory::Get<LuaManager>().State().DoString(source); }

    /// For the modes in which nothing hits hard enough.
    void DestroyTheTeam() {
        Wait(3);
        const auto& heroes = InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Hero);
        for (Entity* hero : EntityManager::Entities(heroes))
            hero->Die(nullptr);
    }
};

struct Mode : Modes, testing::WithParamInterface<ModeEnd> {};

TEST_P(Mode, EndsAsItShould) {
    const ModeEnd& end = GetParam();
    StartAtHome();
    Equip(end.Team);
    ChooseMode(end.Entry);
    WaitForTheField();
    ASSERT_EQ(Battle().CurrentStageType(), end.Type);

    if (end.Player == Hands::LoseTheTeam)
        DestroyTheTeam();
    // A team that drives would open the boxes, as the row BoxesOpened expects, so this one stands
    // still until the battle is over.
    if (end.Player == Hands::Rest)
        WaitUntil([] { return Battle().IsBattleOver(); }, "the time-out");
    DriveToTheEnd();
    // DriveToTheEnd also stops where a fallen team is offered a revive. Once that is declined, a
    // second drive leads on to the result.
    if (IsOpen("UIReBornPlayerDialog")) {
        DeclineTheRevive();
        DriveToTheEnd();
    }
    // Counted while the battle still stands, as the next step leaves it; the check of the boss's
    // damage needs the answer later.
    const bool hasSurvivors = InjectorFactory::Get<EntityManager>().GetSelfGroupCount(EntityType::Hero) > 0;
    EXPECT_EQ(hasSurvivors, end.Team != Frail && end.Player != Hands::LoseTheTeam);

    // Chosen by Result and not by survivors: TalentBossLost has lost its team and still leaves as
    // a winner.
    const Protocol::BattleReport report = end.Result == 1 ? LeaveAsWinner(end.Title) : LeaveAsLoser(end.Title);
    EXPECT_EQ(report.result(), end.Result);
    EXPECT_EQ(report.star() > 0, IsTrial(end.Type) && end.Result == 1);
    // A Frail team may fall before it has hurt the boss, so of the two talent rows only the
    // time-out must show damage.
    if (end.Type == TalentChapter && hasSurvivors) {
        EXPECT_GT(report.bossstagehurt(), 0);
    }
    if (end.Type == DungeonCoin && end.Result == 1) {
        EXPECT_GT(report.dungeongold(), 0);
    }

    // The request may follow only some time after the battle is left. The talent chapter must send
    // none, so there is nothing to wait for, and the list below has to stay empty.
    if (end.Type != TalentChapter)
        WaitUntil([this] { return !m_Server->Requests("1314").empty(); }, "the request for the stars");
    std::vector<int> askedForStars;
    for (const auto& request : Sent<Protocol::DungeonStarListRequest>(1314))
        askedForStars.push_back(request.dungeontype());
    EXPECT_EQ(askedForStars, end.Type == TalentChapter ? std::vector<int>() : std::vector{static_cast<int>(end.Type)});
    EXPECT_TRUE(IsOpen("UIDungeonTianFu"));
}

INSTANTIATE_TEST_SUITE_P(Modes, Mode, testing::ValuesIn(Ends), testing::PrintToStringParamName());

TEST_F(Modes, ATestDriveFromTheRosterEndsInDefeatAndLeadsBackToIt) {
    StartAtHome();
    Tap("UIHome/Bar/Tanks");
    Tap("Cell 4/Try");
    WaitForTheField();
    DriveUntil([] { return Battle().KilledEnemyList.size() >= 10; }, "the wave to come again");
    EXPECT_THAT(Battle().GetSelfTankList(), testing::ElementsAre(1007));
    DestroyTheTeam();
    DriveToTheEnd();
    EXPECT_EQ(LeaveAsLoser().result(), 0);
    EXPECT_TRUE(IsOpen("UITankEquipment"));
    EXPECT_EQ(Battle().TestTankID, -1);
}

TEST_F(Modes, ATestDriveFromAnOfferIsLeftAtOnceAndLeadsBackToIt) {
    StartAtHome();
    // Only the first element names its type: it fixes what the initializer list holds, and the
    // second pair of braces converts to the same tuple.
    for (const auto& [button, offer, tankId] :
         {std::tuple("UIHome/Package", "UITankPackage", 1007), {"UIHome/FirstPay", "UIFirstPayPackage", 1011}}) {
        Tap(button);
        Tap("Offer/Try");
        WaitForTheField();
        EXPECT_THAT(Battle().GetSelfTankList(), testing::ElementsAre(tankId));
        Tap("Content/But-Pause");
        Tap("UIGamePauseDialog/Window/Home");
        ExpectHome(/*reports=*/0);
        // This tap works only if the offer is open again, and it clears the home screen for the
        // next round's button.
        Tap(fmt::format("{0}/Window/Close", offer));
    }
}

TEST_F(Modes, AnIdleStayFightsByItselfAndIsLeftByItsButtonOrTheBackKey) {
    StartAtHome();
    const EntityManager& entities = InjectorFactory::Get<EntityManager>();
    for (const bool byKey : {false, true}) {
        Tap("UIHome/Bar/Idle");
        WaitUntil([&] { return entities.GetSelfGroupCount(EntityType::Enemy) > 0; }, "a wave");
        EXPECT_EQ(entities.GetSelfGroupCount(EntityType::Hero), 3);
        // A handle can still be asked after the enemy is gone: it turns false when that life ends.
        // As the test only waits and never drives, the fall shows that the team fights by itself.
        const LifeHandle<Entity> enemy = entities.GetEntityGroup(EntityType::Enemy).front();
        WaitUntil([&] { return !enemy; }, "its first enemy to fall");

        if (byKey)
            UIProbe::PressKey(Key::Escape);
        else
            Tap("Content/Back");
        ExpectHome(/*reports=*/0);
    }
    EXPECT_THAT(m_Server->Requests("1110"), testing::IsEmpty());
}

TEST_F(Modes, AWinThatADialogHoldsUpIsStillReported) {
    StartAtHome();
    Equip(Overwhelming);
    ChooseMode(1);
    WaitForTheField();
    DriveUntil([] { return Battle().IsBattleOver(); }, "the last enemy");
    Script("Panel.Show('prefab_UILogOutTip')");
    AwaitPanel("prefab_UILogOutTip");
    Wait(40); // longer than one waits for a report's answer
    Tap("UILogOutTip/Window/Ok");
    DriveToTheEnd();
    LeaveAsWinner();

    ChooseMode(6);
    WaitForTheField();
    DriveUntil([] { return Battle().IsBattleOver(); }, "the last enemy");
    Tap("Content/But-Pause");
    Wait(29.3f); // just short of the time that one waits for a report's answer
    Tap("UIGamePauseDialog/Window/Continue");
    DriveToTheEnd();
    LeaveAsWinner();
}

/// The player has given up waiting for it, and is in another battle by now.
TEST_F(Modes, AStageThatComesLateIsPlayedWhereverThePlayerIs) {
    StartAtHome();
    Equip(Overwhelming);
    const EntityManager& entities = InjectorFactory::Get<EntityManager>();
    // Has the server send a stage while something else is on, and waits until that stage has taken
    // over. The doubled braces are fmt's escape: for 20101 the script reads Net.Send('Challenge',
    // { stageId = 20101 }).
    const auto receive = [&](int stageId) {
        SCOPED_TRACE(stageId);
        Script(fmt::format("Net.Send('Challenge', {{ stageId = {0} }})", stageId));
        WaitUntil([stageId] { return Battle().BattlingChapter == stageId; }, "the stage");
        WaitForTheField();
        Wait(1);
        EXPECT_EQ(entities.GetSelfGroupCount(EntityType::Hero), stageId == 50101 ? 1 : 3);
        EXPECT_EQ(entities.GetSelfGroupCount(EntityType::OppositeHero), 0);
    };

    Tap("UIHome/Battle");
    WaitForTheField();
    for (const int stageId : {20101, 70101, 50101, 10101}) {
        // Lessons that only a touch would end: on a button of that battle, and on the lesson itself.
        Script("Panel.Show('prefab_UIInGameGuide') Panel.Show('prefab_UIInGameUpShootGuide')");
        receive(stageId);
        EXPECT_FALSE(IsOpen("UIInGameGuide") || IsOpen("UIInGameUpShootGuide"));
    }
    DriveUntil([] { return Battle().CurrentLevel() == 1; }, "the first door");
    // BattlingChapter is 10101 already, so the wait for the stage ends at once, and the later
    // Wait(1) gives the record its time to arrive. A restarted chapter would show as level 0.
    receive(10101); // once more
    EXPECT_EQ(Battle().CurrentLevel(), 1);
    DriveToTheEnd();
    LeaveAsWinner();
    UIProbe::PressKey(Key::Escape); // closes the list of chapters

    ChooseMode(9);
    WaitFor("You vs Rusty");
    Tap("Card1");
    receive(10102);
    EXPECT_FALSE(IsOpen("UIArena"));
    LeaveByThePause();
    UIProbe::PressKey(Key::Escape);

    // Times is 1, so only the next stage request stays unanswered and leaves its waiting mask up.
    // The request for the same stage further down is answered again.
    m_Server->Misbehave(1110, {.What = Fault::Withhold, .Times = 1});
    Script("Battle.Start(20101)");
    Loop::Frames(10);
    UIProbe::PressKey(Key::Escape); // takes the waiting mask away
    Tap("UIHome/Bar/Idle");
    // The unanswered request still counts as the one that has the mask, so this one shows none.
    HoldTimeWhile([] { return !InjectorFactory::Get<HookManager>().hooking; }, "the idle mode");
    WaitUntil([&] { return entities.GetSelfGroupCount(EntityType::Enemy) > 0; }, "a wave");
    receive(20101);
    DriveToTheEnd();
    EXPECT_EQ(LeaveAsWinner().result(), 1);
}

} // namespace
