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
    (int, Type), ///< a `StageType`, and so the mode
    (int, WorldId),
    (std::string, OrderShow),
    (std::vector<int>, Preview1),
    (std::vector<int>, Preview2),
    (int, NextStageID), ///< what a win opens, or -1
    (std::vector<float>, Coordinate),
    (int, CardResource),
    /// the chapter's asset, without its prefix "asset_"
    (std::string, BattleResource),
    (int, MaxLevel), ///< index of the last level
    (std::vector<int>, Power),
    (int, ReviveNum), ///< the most revives of a run
    (std::vector<int>, LowReviveItem), ///< gems for the cheaper kind of revive, by how many came before
    (std::vector<int>, HighReviveItem), ///< gems for the dearer kind
    (int, ActivityPoint),
    (int, FirstAward),
    (int, Award),
    (int, ADAward),
    (int, SkillPoolStore), ///< skill picks draw from this `Store` row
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
    (int, StageCountdown), ///< seconds on the clock, in modes that have one
    (int, UnlockLevel),
    (int, PowerMax));

/// One level of a stage.
TABLE_RECORD(StageLevel,
    (int, ID),
    (int, Chapter), ///< the stage
    (int, Level), ///< from 0
    (int, LevelType), ///< a `StageLevelType`
    (int, SpecialTime), ///< seconds that a special level lasts
    (std::vector<int>, WaveCD), ///< its length says how many waves come
    (int, MonsterRepeat),
    (std::string, MapResource), ///< its tile map without the "asset_"
    (float, AtkRatio), ///< scales its enemies' attack
    (float, HpRatio), ///< scales their health
    (int, Experience), ///< base gain for clearing it
    (std::vector<int>, NpcAppear),
    (std::vector<int>, NpcAppearPer),
    (std::vector<int>, NpcAppear2),
    (std::vector<int>, NpcAppearPer2),
    (int, GoldPackage),
    (int, DropPackage),
    (int, BossSlowMotion),
    (std::string, BossBgm), ///< boss music, without the prefix "ogg_"
    (std::vector<int>, RuneNum),
    (std::vector<int>, RunePool),
    (std::vector<int>, RunePer),
    (int, BloodBagNum), ///< how many health packs it has
    (std::string, TankBornPos));

/// The experience curve within a run.
TABLE_RECORD(StageLevelUp,
    (int, ID), ///< the level
    (int, StageExp)); ///< what it takes to leave it

// clang-format on
} // namespace main
