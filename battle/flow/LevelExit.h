#pragma once

/// What follows a finished level, whether the hero drove through its door or its clear leads on by itself.
struct LevelExit {
    /// Only chapters have one.
    static void GotoNextLevel();
    /// Announces the win of a battle that `BattleManager::EndBattle` has just ended.
    static void ChapterFinish();

private:
    /// Moves the player's frontier on, if this chapter was it.
    static void UnclocNExtChapter();
};
