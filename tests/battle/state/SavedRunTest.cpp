/*
 * Covers what is kept between sessions: the run's record in a file, its numbers in the
 * preferences, the revive list and the guide step. BattleManager writes the file when a record is
 * set and deletes it when null is set; a fresh BattleManager reads it back, which is how a restart
 * is played. Clear drops the run but keeps the progress. CommonUtility::HasArchive decides whether
 * a run can be resumed, and a run it refuses is gone afterwards.
 */
#include "battle/state/BattleManager.h"
#include "battle/state/GuideSteps.h"
#include "battle/state/ReviveHistory.h"
#include "battle/world/CommonUtility.h"
#include "engine/core/Files.h"
#include "engine/core/System.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "protocol/Stage.pb.h"
#include "tests/support/game/Arena.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::filesystem::path RunFile() {
    return System::PersistentFolder() / "Batting";
}

// Gate ids count from 1 and indexes from 0, so SelectGate(0) finds the gate with id 1.
std::shared_ptr<Protocol::StageRecord> RecordOf(int stageId, int gates) {
    auto record = std::make_shared<Protocol::StageRecord>();
    record->set_stageid(stageId);
    for (int gate = 0; gate < gates; ++gate)
        record->add_gatelist()->set_gateid(gate + 1);
    return record;
}

TEST(SavedRun, TheFileHoldsTheLastRecordAndGoesWithIt) {
    const LogCapture log;
    BattleManager battle;
    battle.SetCurStageReocrd(nullptr);
    battle.SetCurStageReocrd(RecordOf(1, 30));
    // This record has 29 gates fewer than the one before, so bytes left over from the longer file
    // would show in the comparison.
    battle.SetCurStageReocrd(RecordOf(2, 1));
    EXPECT_EQ(ReadFile(RunFile()), Protocol::Encode(*RecordOf(2, 1)));
    EXPECT_TRUE(Protocol::Equals(*BattleManager().CurStageReocrd(), *RecordOf(2, 1)));

    battle.SelectGate(0);
    battle.SetCurStageReocrd(nullptr);
    EXPECT_FALSE(exists(RunFile()));
    EXPECT_EQ(battle.m_StageGateRecord->gateid(), 1) << "the gate outlives its record";
    EXPECT_THAT(log.Errors(), IsEmpty());
}

TEST(SavedRun, AnEmptyFileIsARecordAndFailuresAreOnlyLogged) {
    const LogCapture log;
    // A protobuf message with no field set encodes to zero bytes, so an empty file is a valid
    // record and not a failed read.
    WriteFile(RunFile(), "");
    EXPECT_NE(BattleManager().CurStageReocrd(), nullptr);

    // Each of these bytes announces a further one, so the first varint has no end and decoding
    // fails.
    WriteFile(RunFile(), "\xFF\xFF\xFF");
    BattleManager battle;
    EXPECT_EQ(battle.CurStageReocrd(), nullptr);
    EXPECT_TRUE(log.Has("read battling data failed:"));
    // True only if the failed read left the file in place.
    EXPECT_TRUE(remove(RunFile()));

    // A folder with something in it can't be opened for writing as a file, nor removed without its
    // contents, so saving and deleting both fail. The record in memory must survive the failed
    // save.
    create_directories(RunFile() / "in the way");
    battle.SetCurStageReocrd(RecordOf(1, 1));
    EXPECT_NE(battle.CurStageReocrd(), nullptr);
    EXPECT_TRUE(log.Has("save battling data failed:"));
    battle.SetCurStageReocrd(nullptr);
    EXPECT_TRUE(log.Has("delete battling data failed:"));
}

TEST(SavedRun, ClearingForgetsTheRunAndKeepsTheProgress) {
    BattleManager battle;
    EXPECT_EQ(battle.CurrentChapter(), 10100);
    // Written past the manager, so the 10102 expected below shows that the chapter is read from
    // the preferences and not from a value kept since the call above.
    UPlayerPrefs::SetInt("Current_Chapter_1", 10102);
    UPlayerPrefs::SetBool("Hero_Dead", true);
    battle.SetCurStageReocrd(RecordOf(10102, 3));
    battle.SetUnlockLevel(4);
    battle.SetCurGold(70);
    battle.SetCurrentLevel(2);
    battle.SetExpLevel(5);
    battle.SetSkillPoolLevel(3);
    battle.SetSkillPicksOwed(2);
    battle.SetBattleFinish(false);
    battle.SetStageMark("7a1");
    battle.SetSkillPicksOwed(2);
    battle.SetWaitingNpcs({1, 4});
    // Experience adds up over the calls, so 10 and then 5 return 15.
    battle.CalculateExp(10);
    EXPECT_EQ(battle.CalculateExp(5), 15);

    battle.Clear();
    EXPECT_THAT((std::vector{battle.CurrentChapter(), battle.UnlockLevel(), battle.CurGold()}),
                ElementsAre(10102, 4, 70));
    EXPECT_THAT((std::vector{battle.CurrentLevel(), battle.ExpLevel(), battle.SkillPoolLevel(), battle.CurExperience(),
                             battle.SkillPicksOwed()}),
                ElementsAre(0, 1, 1, 0, 0));
    EXPECT_TRUE(battle.BattleFinish());
    EXPECT_EQ(battle.StageMark(), "");
    EXPECT_EQ(battle.SkillPicksOwed(), 0);
    EXPECT_THAT(battle.WaitingNpcs(), IsEmpty());
    EXPECT_FALSE(UPlayerPrefs::GetBool("Hero_Dead"));
    EXPECT_FALSE(exists(RunFile()));
}

using Resuming = Arena;

TEST_F(Resuming, OnlyAnUnfinishedChapterWithAGateForItsLevelIsOffered) {
    // MaxLevel=1 admits the level that is saved below, so it is the type that rules this stage
    // out.
    AddRow("Stage", "ID=900010 Type=2 MaxLevel=1");
    StartWithoutField();
    auto& battle = Battle();
    // Hero_Dead is not set back here. The refusal in the round before has to clear it along with
    // the run, or the next round's first check would fail.
    const auto save = [&] {
        battle.SetCurStageReocrd(RecordOf(StageId, 3));
        battle.SetCurrentChapter(StageId);
        battle.SetCurrentLevel(1);
        battle.SetBattleFinish(false);
    };
    // Level 1 needs the gate at index 1, so a record with one gate is too short. At level 2 the
    // three gates would do, and the stage's last level is what stops it.
    const std::pair<const char*, std::function<void()>> spoilers[] = {
        {"no record", [&] { battle.SetCurStageReocrd(nullptr); }},
        {"no gate", [&] { battle.SetCurStageReocrd(RecordOf(StageId, 1)); }},
        {"a test drive", [&] { battle.SetCurrentChapter(90102); }},
        {"a trial", [&] { battle.SetCurrentChapter(900010); }},
        {"no stage row", [&] { battle.SetCurrentChapter(123); }},
        {"dead", [&] { UPlayerPrefs::SetBool("Hero_Dead", true); }},
        {"finished", [&] { battle.SetBattleFinish(true); }},
        {"beyond the last level", [&] { battle.SetCurrentLevel(2); }},
        {"reported", [&] { battle.SetHasRevNormalBattleReport(true); }},
    };
    for (const auto& [name, spoil] : spoilers) {
        save();
        EXPECT_TRUE(CommonUtility::HasArchive()) << name;
        spoil();
        EXPECT_FALSE(CommonUtility::HasArchive()) << name;
        EXPECT_FALSE(exists(RunFile())) << name;
    }
}

TEST(ReviveHistory, IsStoredWithBarsAndSkipsWhatIsNoNumber) {
    for (const int kind : {1, 2, 2})
        ReviveHistory::SetReborns(kind);
    EXPECT_EQ(UPlayerPrefs::GetString("RebornTimesPrefKey1"), "1|2|2");
    EXPECT_EQ(ReviveHistory::getRebornTimesByType(2), 2);

    // Neither the x nor the empty part between two bars is a number; both are skipped and the
    // others keep their order.
    UPlayerPrefs::SetString("RebornTimesPrefKey1", "2|x||1");
    EXPECT_THAT(ReviveHistory::GetReborns(), ElementsAre(2, 1));
    ReviveHistory::ChapterFinish();
    EXPECT_THAT(ReviveHistory::GetReborns(), IsEmpty());
    EXPECT_FALSE(UPlayerPrefs::HasKey("RebornTimesPrefKey1"));
}

using Guide = Arena;

TEST_F(Guide, RecordsOnlyTheNextStep) {
    StartWithoutField();
    std::string recorded;
    // With nothing recorded yet just 1 is accepted. Repeating it and jumping to 3 are refused, and
    // 2 is taken once 1 is in, which gives nynny.
    for (const int step : {2, 1, 1, 3, 2})
        recorded += GuideSteps::Record(step) ? 'y' : 'n';
    EXPECT_EQ(recorded, "nynny");
    EXPECT_EQ(UPlayerPrefs::GetInt("Newbie_Guide_Step_Id"), 2);
    EXPECT_GT(UPlayerPrefs::GetLong("Newbie_Guide_Step_Time"), 0);
}

} // namespace
