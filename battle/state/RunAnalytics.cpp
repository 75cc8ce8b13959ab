/*
 * Turns the state of the current run into analytics events. Each function first builds a
 * RunFields, which reads the common fields from the manager and the revive history as text, then
 * adds what its own event needs and hands everything to GameAnalyze. Nothing is kept between
 * calls, so an event shows the run as it stands at that moment.
 */
#include "battle/state/RunAnalytics.h"

#include "battle/state/BattleManager.h"
#include "battle/state/ReviveHistory.h"
#include "engine/core/Time.h"
#include "protocol/Stage.pb.h"
#include "services/analytics/GameAnalyze.h"

using std::to_string;

namespace {

/// No revive is paid for by an ad.
constexpr char AdRevives[] = "0";

/// The fields that most events of a run have.
struct RunFields {
    // Must stay the first member: members are initialized in the order of their declaration, and
    // the ones below read it. The leading colons reach the global function, which this member's
    // name hides.
    const BattleManager& Battle = ::Battle();
    std::string Tanks = Battle.TankRecordString();
    std::string Equipment = Battle.EquipRecordString();
    std::string Attributes = Battle.TankAttrRecordString();
    std::string Stage = to_string(Battle.CurrentChapter());
    std::string Level = to_string(Battle.CurrentLevel());
    std::string Resumed = to_string(Battle.orRC);
    // Without a stage record the field is sent as empty text, not as 0.
    std::string PoolLevel = Battle.CurStageReocrd() ? to_string(Battle.CurStageReocrd()->skillpoollevel()) : "";
    // Counted from the stored history at the time of the event, so a pass event has to be logged
    // before ClearReborns, or both counts read 0.
    std::string LowRevives = to_string(ReviveHistory::getRebornTimesByType(ReviveHistory::LowRevive));
    std::string HighRevives = to_string(ReviveHistory::getRebornTimesByType(ReviveHistory::HighRevive));
    std::string Mark = Battle.StageMark();
};

std::string SecondsSince(double start) {
    // Whole seconds, rounded down: 12.9 seconds become "12".
    return to_string(static_cast<int>(std::floor(Engine::Time::GameTime() - start)));
}

std::string TextOf(RunAnalytics::Result result) {
    // The enumerator's number is what gets sent, Won as "1", so renumbering the enum changes the
    // meaning of the reported data.
    return to_string(static_cast<int>(result));
}

} // namespace

void RunAnalytics::LogMainlineEnter() {
    const RunFields run;
    GameAnalyze::LogmainlineEnter(run.Tanks, run.Equipment, run.Attributes, run.Stage, run.Resumed, run.PoolLevel,
                                  run.Mark);
}

void RunAnalytics::LogMainlineLevelEnter() {
    const RunFields run;
    GameAnalyze::LogmainlineLevelEnter(run.Tanks, run.Equipment, run.Attributes, run.Stage, run.Level, run.Resumed,
                                       run.PoolLevel, run.Mark);
}

void RunAnalytics::LogStageEnter() {
    const RunFields run;
    GameAnalyze::LogstageEnter(run.Tanks, run.Equipment, run.Attributes, run.Stage, run.PoolLevel, run.Mark);
}

void RunAnalytics::LogMainlinePass(Result result) {
    const RunFields run;
    // The order of the fields differs between events: the level follows the pool level here, but
    // comes right after the stage in LogMainlineLevelPass. Nearly all are strings, so the compiler
    // won't notice a swap.
    GameAnalyze::LogmainlinePass(run.Tanks, run.Equipment, run.Attributes, run.Stage, run.Resumed, run.PoolLevel,
                                 run.Level, TextOf(result), AdRevives, run.LowRevives, run.HighRevives,
                                 SecondsSince(run.Battle.CurWordStartTime), run.Mark);
}

void RunAnalytics::LogMainlineLevelPass(Result result) {
    const RunFields run;
    const BattleManager& battle = run.Battle;
    GameAnalyze::LogmainlineLevelPass(run.Tanks, run.Equipment, run.Attributes, run.Stage, run.Level, run.Resumed,
                                      run.PoolLevel, TextOf(result), AdRevives, run.LowRevives, run.HighRevives,
                                      SecondsSince(battle.CurLevelStartTime), battle.BeginBattleHp,
                                      battle.HerosCurHealth(), to_string(battle.ControlTimes), battle.GetBeHitData(),
                                      battle.GetHeroCombatData(), battle.GetAverageFPS(), run.Mark);
}

void RunAnalytics::LogStagePass(Result result, int stars) {
    const RunFields run;
    const BattleManager& battle = run.Battle;
    // Destroyed traps are reported as boxes only in an open-box dungeon. Other stage types send 0,
    // whatever KilledTrapList holds.
    const std::size_t boxes = battle.CurrentStageType() == StageType::DungeonOpenBox ? battle.KilledTrapList.size() : 0;
    GameAnalyze::LogstagePass(run.Tanks, run.Equipment, run.Attributes, run.Stage, run.Level, run.PoolLevel,
                              TextOf(result), to_string(stars), to_string(boxes),
                              to_string(battle.KilledEnemyList.size()), AdRevives, run.LowRevives, run.HighRevives,
                              SecondsSince(battle.CurWordStartTime), battle.BeginBattleHp, battle.HerosCurHealth(),
                              to_string(battle.ControlTimes), battle.GetBeHitData(), battle.GetHeroCombatData(),
                              battle.GetAverageFPS(), run.Mark);
}
