/*
 * Holds a run in two stores: the server's plan as one encoded message in a file, and the progress
 * as separate preferences. SetCurStageReocrd replaces the plan and brings the file in line,
 * ReadConfig loads it back, and SelectGate picks the level in it that FindGateMonster then
 * searches. The plain progress accessors come from the STORED macros and remember their value
 * until a preference changes, while gold, waiting NPCs and the report flag are read directly.
 * Questions about a stage join a stored stage id with its table row, which may be missing.
 */
#include "battle/state/SavedRun.h"

#include "battle/state/BattleCommandEvent.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "engine/core/Describe.h"
#include "engine/core/Files.h"
#include "engine/core/System.h"
#include "framework/commands/CommandChannel.h"
#include "framework/network/RewardInfoList.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "protocol/Stage.pb.h"
#include "tables/Tables.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// Does `work` on the run file. Its failure is logged under that heading, and goes no further.
template <class Work>
void WithRunFile(std::string_view failure, Work work) {
    // Everything that touches the file runs inside this block, so a full disk or a damaged file
    // costs the saved plan but doesn't stop the caller. Callers get no result and can't tell that
    // it failed.
    try {
        work(System::PersistentFolder() / "Batting");
    } catch (const std::exception& error) {
        LoggerHelper::Exception(std::runtime_error(fmt::format("{0}:{1}", failure, error.what())));
    }
}

/// What `read` answers, asked again only after a preference has changed: entities ask in every step. Each closure has a
/// memory of its own.
template <class Read>
auto Stored(Read read) {
    // The statics belong to the template instance, and each lambda expression has its own type, so
    // two accessors never share a value. For the same reason a closure passed here must not
    // capture anything that varies: the remembered answer would be returned for the next captured
    // value too.
    static decltype(read()) value;
    static std::uint64_t revision = 0;
    if (revision != UPlayerPrefs::Revision()) {
        value = read();
        revision = UPlayerPrefs::Revision();
    }
    // Handed out as a copy, so a caller's text stays intact when a later call refreshes the
    // static.
    return value;
}

const StageData* FindStage(int stageId) {
    const StageWorldData* stages = Tables::Find<StageWorldData>();
    // Null both when the table isn't there and when it has no such row, so callers need a single
    // check.
    return stages ? stages->GetStageData(stageId) : nullptr;
}

} // namespace

bool SavedRun::HasRevNormalBattleReport() const {
    return UPlayerPrefs::GetBool(PrefsConst::Send_BattleReport, false);
}

void SavedRun::SetHasRevNormalBattleReport(bool answered) {
    UPlayerPrefs::SetBool(PrefsConst::Send_BattleReport, answered);
    // Only a true answer is flushed at once. Resetting the flag to false leaves the writing to a
    // later save.
    if (answered) // players end the program on the result screen
        UPlayerPrefs::Save();
}

void SavedRun::SetCurStageReocrd(std::shared_ptr<Protocol::StageRecord> record) {
    // The record is replaced before the save, because SaveConfig decides by the new value whether
    // to write the file or to delete it. m_StageGateRecord isn't touched and still points into the
    // old record until SelectGate is called again.
    _CurStageReocrd = std::move(record);
    SaveConfig();
}

void SavedRun::SaveConfig() {
    // Removing a file that doesn't exist is no error for the standard library, so clearing the
    // record twice logs nothing.
    if (!_CurStageReocrd)
        return WithRunFile("delete battling data failed", [](const auto& file) { std::filesystem::remove(file); });
    UPlayerPrefs::Save(); // or a kill could leave this plan beside the level and the skills of the run before
    WithRunFile("save battling data failed",
                [&](const auto& file) { WriteFile(file, Protocol::Encode(*_CurStageReocrd)); });
}

void SavedRun::ReadConfig() {
    WithRunFile("read battling data failed", [&](const auto& file) {
        // No file is the normal case without a saved run: it isn't logged, and a record already in
        // memory stays.
        if (!std::filesystem::exists(file))
            return;
        // Decoded into a new record that is taken over only after success, so a file that can't be
        // read leaves the current one as it was.
        auto record = std::make_shared<Protocol::StageRecord>();
        if (!Protocol::Decode(*record, ReadFile(file)))
            throw std::runtime_error("the file holds no stage record");
        _CurStageReocrd = std::move(record);
    });
}

bool SavedRun::SelectGate(int level) {
    if (!_CurStageReocrd || level < 0 || level >= _CurStageReocrd->gatelist_size())
        return false;
    // This shares ownership of the whole record while pointing at one entry inside it. The entry
    // therefore stays valid even after _CurStageReocrd is replaced or cleared. With three gates,
    // levels 0 to 2 get here.
    m_StageGateRecord = {_CurStageReocrd, &_CurStageReocrd->gatelist(level)};
    return true;
}

const Protocol::StageGateMonster* SavedRun::FindGateMonster(int entityId) const {
    // The result points into the gate's record, so it must not be kept beyond the life of that
    // record.
    if (m_StageGateRecord)
        for (const Protocol::StageGateMonster& monster : m_StageGateRecord->monsterlist())
            if (monster.id() == entityId)
                return &monster;
    return nullptr;
}

int SavedRun::MaxRollFreeTime() const {
    return _CurStageReocrd ? _CurStageReocrd->skillrollfreenum() : 0;
}

int SavedRun::GetVideoRewardCount() const {
    return _CurStageReocrd ? _CurStageReocrd->accountvideorewardlist_size() : 0;
}

std::shared_ptr<RewardInfoList> SavedRun::GetVideoReward() const {
    // Each reward is copied into a message of its own, so changes made to the list don't reach the
    // record. Without a record the list is empty, not null.
    auto rewards = std::make_shared<RewardInfoList>();
    if (_CurStageReocrd)
        for (const Protocol::RewardInfo& reward : _CurStageReocrd->accountvideorewardlist())
            rewards->Items.push_back(std::make_shared<Protocol::RewardInfo>(reward));
    return rewards;
}

StageWorldData& SavedRun::GetStageWorldData() const {
    return Tables::Get<StageWorldData>();
}

const StageData* SavedRun::GetCurrentConfigData() const {
    return FindStage(CurrentChapter());
}

StageType SavedRun::CurrentStageType() const {
    if (const StageData* stage = GetCurrentConfigData())
        return static_cast<StageType>(stage->Type);
    Tables::LogMissingRow(StageData::Record::TableName, CurrentChapter());
    return StageType::Normal;
}

int SavedRun::GetCurrentWorld() const {
    // Goes by the frontier stage, not by the one being played, so replaying an early stage doesn't
    // change the answer. A WorldId of 0 is raised to 1.
    const StageData* stage = FindStage(UnlockChapter());
    return stage ? std::max(stage->WorldId, 1) : 1;
}

int SavedRun::CurrentChapter() const {
    return Stored([] { return UPlayerPrefs::GetInt(PrefsConst::Current_Chapter, StageIds::Tutorial); });
}

void SavedRun::SetCurrentChapter(int stageId) {
    UPlayerPrefs::SetInt(PrefsConst::Current_Chapter, stageId);
    // Other stage types leave CurrentNormalChapter alone, so it still names the last normal stage
    // after a dungeon. A stage without a row counts as not normal here, unlike in
    // CurrentStageType.
    if (const StageData* stage = FindStage(stageId); stage && static_cast<StageType>(stage->Type) == StageType::Normal)
        SetCurrentNormalChapter(stageId);
}

int SavedRun::CurGold() const {
    return UPlayerPrefs::GetInt(PrefsConst::Game_Stage_Current_Gold);
}

void SavedRun::SetCurGold(int gold) {
    // Stored before the two notifications go out, so a listener that asks CurGold gets the new
    // amount.
    UPlayerPrefs::SetInt(PrefsConst::Game_Stage_Current_Gold, gold);
    Events().Dispatch(BattleCommandEvent::BattleGoldChange);
    Post<PlayerUpdateDropCoinSignal>();
}

std::vector<int> SavedRun::WaitingNpcs() const {
    return UPlayerPrefs::GetIntArray(PrefsConst::Game_Stage_Waiting_Npcs);
}

void SavedRun::SetWaitingNpcs(const std::vector<int>& npcIds) {
    UPlayerPrefs::SetIntArray(PrefsConst::Game_Stage_Waiting_Npcs, npcIds);
}

int SavedRun::CalculateExp(int exp) {
    // With 40 stored, adding 25 stores and answers 65. The sum isn't compared with what the level
    // needs and ExpLevel isn't raised, so the caller has to handle a level-up.
    SetCurExperience(CurExperience() + exp);
    return CurExperience();
}

/// Defines the two accessors of a property that is nothing but a preference.
#define STORED(Result, Given, Kind, name, key, absent)                                                                 \
    Result SavedRun::name() const {                                                                                    \
        return Stored([] { return UPlayerPrefs::Get##Kind(PrefsConst::key, absent); });                                \
    }                                                                                                                  \
    void SavedRun::Set##name(Given value) {                                                                            \
        UPlayerPrefs::Set##Kind(PrefsConst::key, value);                                                               \
    }
#define STORED_INT(name, key, absent) STORED(int, int, Int, name, key, absent)
#define STORED_BOOL(name, key, absent) STORED(bool, bool, Bool, name, key, absent)
// Text needs two types: the getter returns a string of its own, while the setter takes a view.
#define STORED_TEXT(name, key) STORED(std::string, std::string_view, String, name, key, "")

// The last argument is what a getter answers when the preference was never set. BattleFinish
// starts as true, so a new player has no battle to resume. SkillChoiceLevel starts at -1, because
// levels count from 0 and 0 would claim that the first choice was made.
STORED_INT(CurrentNormalChapter, Current_Normal_Chapter, StageIds::Tutorial)
STORED_INT(CurrentLevel, Current_Level, 0)
STORED_INT(UnlockChapter, Unlock_Chapter, StageIds::Tutorial)
STORED_INT(UnlockLevel, Unlock_Level, 0)
STORED_BOOL(LevelFinish, Level_Finished, false)
STORED_BOOL(BattleFinish, Battle_Finish, true)
STORED_TEXT(StageMark, Stage_Mark)
STORED_INT(ExpLevel, Game_Stage_Exp_Level, 1)
STORED_INT(CurExperience, Game_Stage_Current_Exp, 0)
STORED_INT(SkillPicksOwed, Game_Stage_Skill_Picks, 0)
STORED_INT(SkillChoiceLevel, Game_Stage_Skill_Choice, -1)
STORED_INT(SkillPoolLevel, Skill_Pool_Level, 1)
STORED_INT(CurGameWatchAdTime, CurGame_WatchAd_Time, 0)
STORED_INT(CurMasterWatchAdTime, Master_WatchAd_Time, 0)
STORED_INT(CurRollSkillTime, CurGame_RollSkill_Time, 0)
STORED_INT(CurRollFreeTime, CurGame_Rool_Free_Time, 0)
STORED_TEXT(TankRecordString, Tank_Record_String)
STORED_TEXT(EquipRecordString, Equip_Record_String)
STORED_TEXT(TankAttrRecordString, Tank_Attr_Record_String)

void SavedRun::Describe(TypeBuilder<BattleManager>& type) {
    using Self = SavedRun;
    // Assigning the property CurStageReocrd goes through the setter and updates the run file. The
    // field _CurStageReocrd further down is the bare member: a script that assigns it, or changes
    // something inside the record, has to call SaveConfig itself. The quoted names are what
    // scripts use, so they must keep their spelling even if a member is renamed.
    type.Property("CurStageReocrd", &Self::_CurStageReocrd, &Self::SetCurStageReocrd)
        .Property("StageWorldData", &Self::GetStageWorldData)
        .Property("MaxRollFreeTime", &Self::MaxRollFreeTime)
        .Property("CurrentChapter", &Self::CurrentChapter, &Self::SetCurrentChapter)
        .Property("CurrentNormalChapter", &Self::CurrentNormalChapter, &Self::SetCurrentNormalChapter)
        .Property("CurrentLevel", &Self::CurrentLevel, &Self::SetCurrentLevel)
        .Property("UnlockChapter", &Self::UnlockChapter, &Self::SetUnlockChapter)
        .Property("UnlockLevel", &Self::UnlockLevel, &Self::SetUnlockLevel)
        .Property("LevelFinish", &Self::LevelFinish, &Self::SetLevelFinish)
        .Property("BattleFinish", &Self::BattleFinish, &Self::SetBattleFinish)
        .Property("HasRevNormalBattleReport", &Self::HasRevNormalBattleReport, &Self::SetHasRevNormalBattleReport)
        .Property("StageMark", &Self::StageMark, &Self::SetStageMark)
        .Property("ExpLevel", &Self::ExpLevel, &Self::SetExpLevel)
        .Property("CurExperience", &Self::CurExperience, &Self::SetCurExperience)
        .Property("CurGold", &Self::CurGold, &Self::SetCurGold)
        .Property("SkillPoolLevel", &Self::SkillPoolLevel, &Self::SetSkillPoolLevel)
        .Property("CurGameWatchAdTime", &Self::CurGameWatchAdTime, &Self::SetCurGameWatchAdTime)
        .Property("CurMasterWatchAdTime", &Self::CurMasterWatchAdTime, &Self::SetCurMasterWatchAdTime)
        .Property("CurRollSkillTime", &Self::CurRollSkillTime, &Self::SetCurRollSkillTime)
        .Property("CurRollFreeTime", &Self::CurRollFreeTime, &Self::SetCurRollFreeTime)
        .Property("TankRecordString", &Self::TankRecordString, &Self::SetTankRecordString)
        .Property("EquipRecordString", &Self::EquipRecordString, &Self::SetEquipRecordString)
        .Property("TankAttrRecordString", &Self::TankAttrRecordString, &Self::SetTankAttrRecordString)
        .Field("_CurStageReocrd", &Self::_CurStageReocrd)
        .Field("m_StageGateRecord", &Self::m_StageGateRecord)
        .Method("SaveConfig", &Self::SaveConfig)
        .Method("ReadConfig", &Self::ReadConfig)
        .Method("GetCurrentConfigData", &Self::GetCurrentConfigData)
        .Method("GetCurrentWorld", &Self::GetCurrentWorld)
        .Method("CalculateExp", &Self::CalculateExp)
        .Method("GetVideoRewardCount", &Self::GetVideoRewardCount)
        .Method("GetVideoReward", &Self::GetVideoReward);
}
