#pragma once

/// The analytics events of a run, with their many fields taken from `BattleManager` and `ReviveHistory`.
struct RunAnalytics {
    /// The "result" field.
    enum class Result { Left = 0, Won = 1, Lost = 2, TimedOut = 3 };

    static void LogMainlineEnter();
    static void LogMainlineLevelEnter();
    static void LogStageEnter();
    /// The reported duration counts from the start of the battle.
    static void LogMainlinePass(Result result);
    /// The reported duration counts from the start of the level.
    static void LogMainlineLevelPass(Result result);
    static void LogStagePass(Result result, int stars = 0);
};
