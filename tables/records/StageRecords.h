#pragma once

#include "tables/format/Record.h"

namespace main {
// clang-format off

/// A group of chapters. Only the menus know worlds; no look-up keeps these rows.
TABLE_RECORD(World,
    (int, ID),
    (int, Name),
    (std::string, AniResource),
    (std::string, Resource),
    (int, MaxLv),
    (std::string, UIChooseChapter),
    (std::string, Bgm),
    (std::string, HangUpMap));

/// A chapter, or a run of another game mode.
TABLE_RECORD(Stage,
    (int, ID),
    (int, Type), ///< stage kind, a `StageType` value; it selects the game mode entered
    (int, WorldId), ///< world number of the stage
    (std::string, OrderShow),
    (std::vector<int>, Preview1),
    (std::vector<int>, Preview2),
    (int, NextStageID), ///< `ID` of the stage unlocked after this one; -1 for none
    (std::vector<float>, Coordinate),
    (int, CardResource),
    /// name of the chapter's tile-map asset; the asset loaded is "asset_" followed by this text
    (std::string, BattleResource),
    (int, MaxLevel), ///< index of the last level
    (std::vector<int>, Power),
    (int, ReviveNum), ///< number of revivals allowed in one run
    (std::vector<int>, LowReviveItem), ///< item cost of the first revival offer
    (std::vector<int>, HighReviveItem), ///< item cost of the second revival offer
    (int, ActivityPoint),
    (int, FirstAward),
    (int, Award),
    (int, ADAward),
    (int, SkillPoolStore), ///< `Store` id of the stage's skill store
    (std::vector<int>, SkillPoolUp),
    (std::string, Model),
    (std::string, ModelUpDown),
    (std::string, ModelBIgSmall),
    (int, HardLv),
    (std::vector<int>, LevelDifficulty),
    (std::string, Bgm), ///< battle music without its "ogg_"; empty for none
    (int, WaveUI),
    (int, WaveCDUI), ///< above 0: wave levels show their count-down
    (std::vector<int>, StarThreshold),
    (int, StageCountdown), ///< time limit of a timed stage, in seconds
    (int, UnlockLevel),
    (int, PowerMax));

/// One level of a stage.
TABLE_RECORD(StageLevel,
    (int, ID),
    (int, Chapter), ///< chapter id of the row
    (int, Level), ///< level number within the chapter
    (int, LevelType), ///< level kind, a `StageLevelType` value
    (int, SpecialTime), ///< time limit of a special level, in seconds
    (std::vector<int>, WaveCD), ///< one entry per wave; the number of entries is the number of waves of the level
    (int, MonsterRepeat),
    (std::string, MapResource), ///< name of the level's map resource
    (float, AtkRatio), ///< attack multiplier of the level's enemies
    (float, HpRatio), ///< health multiplier of the level's enemies
    (int, Experience), ///< experience granted for the level, before the run's experience bonus
    (std::vector<int>, NpcAppear),
    (std::vector<int>, NpcAppearPer),
    (std::vector<int>, NpcAppear2),
    (std::vector<int>, NpcAppearPer2),
    (int, GoldPackage),
    (int, DropPackage),
    (int, BossSlowMotion),
    (std::string, BossBgm), ///< music of the boss fight; the asset is "ogg_" followed by this text
    (std::vector<int>, RuneNum),
    (std::vector<int>, RunePool),
    (std::vector<int>, RunePer),
    (int, BloodBagNum), ///< number of health packs placed on the level; 0 for none
    (std::string, TankBornPos));

/// The experience curve within a run.
TABLE_RECORD(StageLevelUp,
    (int, ID), ///< battle experience level
    (int, StageExp)); ///< experience needed at that level

// clang-format on
} // namespace main
