#pragma once

/// How a battle ends in each mode: a row of the table in Outcome.cpp. What happens calls its column, for example
/// `Outcome::OfMode().TimeUp()`; in a battle that is over nothing follows. The box mode has two further ends of its
/// own, in `OpenBoxCopyManager`.
struct Outcome {
    using End = void (*)();

    /// No enemy and no further wave is left.
    End LastWaveGone;
    /// The stage's count-down has run out.
    End TimeUp;
    /// The last hero has fallen, and no revive is left.
    End TeamLost;
    End ReviveRefused;
    End AllyLost;

    static Outcome OfMode();

    /// No enemy is left: the level ends, and its drops and experience are due.
    static void ClearLevel();
    /// What follows a cleared level, whether the hero drove through its door or its clear leads on by itself. Only
    /// chapters have one.
    static void GotoNextLevel();
    /// Announces the win of a chapter that `BattleManager::EndBattle` has just ended, and moves the player's frontier
    /// on.
    static void ChapterFinish();
    /// For a player who leaves a chapter after its last enemy, and before the win is announced. False if there is none.
    static bool FinishWonChapter();
    /// Whether whoever wants to leave had better stay, as the result of any other battle is about to show by itself.
    /// Before the report is sent, leaving would lose it. After that this is true once at most: should the result fail
    /// to show, the next try must lead out.
    static bool IsWorthWaiting();
};
