/*
 * Builds the battle report for each kind of ending, sends it to the server and logs the result for
 * analytics. MakeReport gathers what all reports share, and MakeFinalReport adds the stars of a
 * trial; the commands then fill in the fields of their own mode. They rely on values that the
 * ending has already left in BattleManager, such as the kill lists, the time-out flag and the
 * coins. Send also marks the battle as reported, which Outcome::IsWorthWaiting reads.
 */
#include "battle/flow/ReportCommands.h"

#include "battle/state/BattleManager.h"
#include "battle/state/ReviveHistory.h"
#include "battle/state/RunAnalytics.h"
#include "battle/world/BattleTopBar.h"
#include "battle/world/GameNode.h"
#include "framework/network/NetworkManager.h"
#include "framework/network/OpCodeConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "protocol/Stage.pb.h"
#include "shell/game/ItemConst.h"
#include "tables/lookups/StageLookups.h"

#include <algorithm>

using namespace LumoFramework;
using Result = RunAnalytics::Result;

namespace {

constexpr int AnswerTimeOutSeconds = 1500;
/// The scripts store the team that the player has chosen under this key.
constexpr char TeamIndexKey[] = "LastStayTeamIndex";

Protocol::BattleReport MakeReport(const BattleManager& battle, int result, const std::vector<int>& killed) {
    Protocol::BattleReport report;
    report.set_result(result);
    for (const int kind : ReviveHistory::GetReborns())
        report.add_revivelist(kind);
    report.set_skillrolladnum(battle.CurGameWatchAdTime());
    report.set_skillrollfreenum(battle.CurRollFreeTime());
    report.set_zsadnum(battle.CurMasterWatchAdTime());
    // Team 1 is reported if no choice has been stored.
    report.set_teamid(UPlayerPrefs::GetInt(TeamIndexKey, 1));
    for (const Protocol::BattleDamageInfo& damage : battle.GetHeroDamageInfos())
        *report.add_damagelist() = damage;
    for (const int id : killed)
        report.add_monsteridlist(id);
    return report;
}

/// One, and another for each of the two thresholds that the seconds left reach. A missing threshold is out of reach.
int Stars(const BattleManager& battle) {
    // Counting stops at the first threshold that is missed, so the list has to ascend: with 30 and
    // 60, 45 seconds left give 2 stars and 60 give 3.
    const std::vector<int>& thresholds = battle.GetCurrentConfigData()->StarThreshold;
    std::size_t reached = 0;
    while (reached < 2 && reached < thresholds.size() && battle.TrialTimeLeft() >= thresholds[reached])
        ++reached;
    return 1 + static_cast<int>(reached);
}

/// The report of a battle that was fought to its end, with a trial's stars.
Protocol::BattleReport MakeFinalReport(const BattleManager& battle, int result) {
    // The count-down is stopped before Stars reads the seconds left.
    if (GameNode::GameTop)
        GameNode::GameTop->StopTimeDown();
    Protocol::BattleReport report = MakeReport(battle, result, battle.KilledEnemyList);
    if (IsTrial(battle.CurrentStageType()))
        report.set_star(Stars(battle));
    return report;
}

// Adds up the gold of the recorded monsters whose id is among the kills. If monsters 7 and 9 carry
// 5 and 8 gold, killing both gives 13; an id that is listed twice among the kills still counts its
// record once. Without a gate record the sum is 0.
int CoinsOfKills(const BattleManager& battle) {
    if (!battle.m_StageGateRecord)
        return 0;
    int coins = 0;
    for (const Protocol::StageGateMonster& monster : battle.m_StageGateRecord->monsterlist())
        if (std::ranges::find(battle.KilledEnemyList, monster.id()) != battle.KilledEnemyList.end())
            for (const Protocol::RewardInfo& reward : monster.rewardlist())
                if (reward.rewardid() == ItemConst::Gold)
                    coins += reward.rewardnum();
    return coins;
}

void Send(const Protocol::BattleReport& report) {
    InjectorFactory::Get<NetworkManager>().SendSocketMessage(OpCodeConst::CS_BATTLE_REPORT_MSG, report,
                                                             AnswerTimeOutSeconds);
    // Set as soon as the message is handed over, not when the server answers. From then on
    // IsWorthWaiting no longer holds the player back for a battle that is over.
    Battle().IsReported = true;
}

// A type that is neither a chapter nor a dungeon logs nothing.
void LogWin(StageType type, int stars) {
    if (IsChapter(type))
        RunAnalytics::LogMainlinePass(Result::Won);
    else if (IsDungeon(type))
        RunAnalytics::LogStagePass(Result::Won, stars);
}

} // namespace

void BattleWinCommand::Act() {
    const StageType type = Battle().CurrentStageType();
    Protocol::BattleReport report = MakeFinalReport(Battle(), /*result=*/1);
    if (type == StageType::TalentChapter)
        report.set_bossstagehurt(Battle().CurBossStageAttackHP);
    if (type == StageType::DungeonCoin)
        report.set_dungeongold(CoinsOfKills(Battle()));
    Send(report);
    LogWin(type, report.star());
}

void BattleFaileCommand::Act() {
    const BattleManager& battle = Battle();
    const StageType type = battle.CurrentStageType();
    if (IsDungeon(type)) {
        RunAnalytics::LogStagePass(battle.IsTrialTimeOut ? Result::TimedOut : Result::Lost);
    } else if (IsChapter(type)) {
        RunAnalytics::LogMainlinePass(Result::Lost);
        RunAnalytics::LogMainlineLevelPass(Result::Lost);
    }

    // This does not go through MakeFinalReport, so a lost battle gets no stars. The box mode lists
    // its destroyed traps in place of enemies.
    Protocol::BattleReport report = MakeReport(
        battle, /*result=*/0, type == StageType::DungeonOpenBox ? battle.KilledTrapList : battle.KilledEnemyList);
    report.set_failceil(battle.CurrentLevel());
    if (type == StageType::TalentChapter)
        report.set_bossstagehurt(battle.CurBossStageAttackHP);
    // DungeonCoins is what EndTrial worked out at the time-out: 13 from kills and 40 from there
    // are reported as 53.
    if (type == StageType::DungeonCoin)
        report.set_dungeongold(CoinsOfKills(battle) + battle.DungeonCoins);
    Send(report);
}

void UpShootBattleWinCommand::Act() {
    // EndUpShoot has set UpShootWinOrFail before posting its signal; it becomes the result, 1 or
    // 0.
    const Protocol::BattleReport report = MakeFinalReport(Battle(), Battle().UpShootWinOrFail);
    Send(report);
    LogWin(Battle().CurrentStageType(), report.star());
}
