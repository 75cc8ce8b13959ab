#pragma once

#include "shell/game/LevelConst.h"

/// The mode that a stage is played in: `StageData::Type`.
enum class StageType {
    Guide = 0,
    Normal = 1,
    DungeonCoin = 2,
    DungeonEquipment = 3,
    DungeonTank = 4,
    DungeonOpenBox = 5,
    DungeonJeDiShoots = 6, ///< up-shoot
    DungeonDefense = 7,
    DungeonPVP = 8,
    DemoPlay = 9,
    TalentChapter = 10,
};

/// Levels follow each other through doors.
constexpr bool IsChapter(StageType type) {
    return type == StageType::Guide || type == StageType::Normal;
}

/// The timed modes that are played with the dungeon team: the trials, open box, up-shoot and defence.
constexpr bool IsDungeon(StageType type) {
    return type >= StageType::DungeonCoin && type <= StageType::DungeonDefense;
}

constexpr bool IsTrial(StageType type) {
    return type == StageType::DungeonCoin || type == StageType::DungeonEquipment || type == StageType::DungeonTank;
}

/// The rules of one level: `SceneLevelData::LevelType`.
enum class StageLevelType {
    eNewbieLevel = 0,
    eNormalLevel = 1,
    eFirstLevel = 2,
    eNPCLevel = 3,
    eBossLevel = 4,
    eXperimentLevel = 6,             ///< waves
    eSpecialLevel = 9,               ///< barriers against the clock
    eSkillSelectXperimentLevel = 10, ///< a skill choice, then waves
};

constexpr bool HasWaves(StageLevelType type) {
    return type == StageLevelType::eXperimentLevel || type == StageLevelType::eSkillSelectXperimentLevel;
}

/// The stages that compiled code knows by id.
struct StageIds {
    static constexpr int Tutorial = LevelConst::NewbieChapterID;
    static constexpr int TutorialBossLevel = 5;
    /// Never resumed.
    static constexpr int TestDrive = LevelConst::DemonChapter;
};
