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
    (int, WorldId), ///< the `World` that it is in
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
    (std::vector<int>, StarThreshold), ///< seconds left that earn a trial's second and third star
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
    /// an entry for each wave, on levels with waves: so many seconds after the one before it comes, or earlier, once
    /// the field is clear; 0 or less: only then. The first comes at once for 0, and never by itself below
    (std::vector<int>, WaveCD),
    (int, MonsterRepeat), ///< not 0: the first wave comes again and again
    (std::string, MapResource), ///< its tile map without the "asset_"
    (float, AtkRatio), ///< scales its enemies' attack
    (float, HpRatio), ///< scales their health
    (int, Experience), ///< base gain for clearing it
    // What the server makes its record of the level from. The stand-in takes all of `NpcAppear`, and no chances.
    (std::vector<int>, NpcAppear), ///< the travellers who may stand in the cleared level, in `Npc`
    (std::vector<int>, NpcAppearPer),
    (std::vector<int>, NpcAppear2),
    (std::vector<int>, NpcAppearPer2),
    (int, GoldPackage), ///< the coins that each enemy drops
    (int, DropPackage), ///< the `Item` that each drops beside them; for coins, as many again; 0: none
    (int, BossSlowMotion), ///< who dies in slow motion: 1 each boss, 2 a boss that dies last, 3 whoever dies last
    (std::string, BossBgm), ///< boss music, without the prefix "ogg_"
    (std::vector<int>, RuneNum), ///< how many enemies leave a rune behind: one of these numbers, by chance
    (std::vector<int>, RunePool), ///< the runes, in `Actor`; each has a template "prefab_Rune_<id>"
    (std::vector<int>, RunePer), ///< their weights in the draw
    (int, BloodBagNum), ///< how many enemies leave a health pack behind
    (std::string, TankBornPos));

/// The experience curve within a run.
TABLE_RECORD(StageLevelUp,
    (int, ID), ///< the level
    (int, StageExp)); ///< what it takes to leave it

// clang-format on
} // namespace main
