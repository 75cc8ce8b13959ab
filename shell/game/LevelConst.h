#pragma once

/// Chapters (ids of the `Stage` table) and levels with a meaning of their own.
struct LevelConst {
    static constexpr char PlayScene[] = "Play";

    static constexpr int DemonChapter = 90102;
    /// The tutorial of the first run, and the chapters that teach runes, traps and NPCs.
    static constexpr int NewbieChapterID = 10100;
    static constexpr int NewbieChapter_Rune_ID = 10101;
    static constexpr int NewbieChapter_Trap_ID = 10102;
    static constexpr int NewbieChapter_NPC_ID = 10201;
    static constexpr int HardModeStartChapterID = 2560001;

    /// The index of the level, in its chapter, that shows each tip.
    static constexpr int NewbieLevel_Move = 0;
    static constexpr int NewbieLevel_AutoSkill = 1;
    static constexpr int NewbieLevel_Team = 2;
    static constexpr int NewbieLevel_Rune = 1;
    static constexpr int NewbieLevel_NPC = 4;
    static constexpr int NewbieLevel_Trap = 1;

    static constexpr int Max_Battale_Exp = 11;
};
