/*
 * Turns the shell's calls into battle state and signals. A stage record is checked, stored in
 * BattleManager and then answered with the one signal that fits the stage's type, so the state of
 * the run is in place before a mode is entered. The other methods prepare the tutorial, report on
 * the run or buff the main hero.
 */
#include "battle/flow/GameBattle.h"

#include "battle/entities/HeroEntity.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "combat/buffs/BuffSystem.h"
#include "framework/commands/CommandChannel.h"
#include "protocol/Stage.pb.h"
#include "tables/Tables.h"
#include "tables/lookups/StageLookups.h"

using namespace LumoFramework;

void GameBattle::SetDesignResolutionSize() {
    GameLogic::SetDesignResolutionSize();
}

void GameBattle::EnterTutorial() {
    auto& battle = Battle();
    // A player who is already in the tutorial chapter keeps the level reached. Only one who comes
    // from another chapter starts again at level 0.
    if (battle.CurrentChapter() != StageIds::Tutorial) {
        battle.SetCurrentChapter(StageIds::Tutorial);
        battle.SetCurrentLevel(0);
        battle.SetUnlockLevel(0);
    }
    battle.SetUnlockChapter(StageIds::Tutorial);
}

bool GameBattle::IsGaming() const {
    using State = GameLogic::EGameState;
    // A paused game still counts as being played.
    return GameLogic::GameState == State::Gaming || GameLogic::GameState == State::Pause;
}

void GameBattle::OnStageRecord(const Protocol::StageRecord& record) {
    const StageData* stage = Tables::Get<StageWorldData>().GetStageData(record.stageid());
    if (!stage)
        return Tables::LogMissingRow(main::Stage::TableName, record.stageid());
    auto& battle = Battle();
    // Has to stand before the first change below, or a repeated record would replace the run in
    // progress and wipe its damage record.
    if (battle.IsFighting(record.stageid()))
        return;

    // The battle keeps its own copy, so the caller's message needn't outlive this call.
    battle.SetCurStageReocrd(std::make_shared<Protocol::StageRecord>(record));
    battle.SetSkillPoolLevel(record.skillpoollevel());
    battle.ClearDamageRecord();

    const auto type = static_cast<StageType>(stage->Type);
    if (IsDungeon(type))
        battle.SetLevelFinish(false);
    // The dungeon modes with an entry signal of their own return from here. The types that break
    // share the chapter's entry signal below, and so does a value that has no case.
    switch (type) {
    case StageType::DungeonCoin:
    case StageType::DungeonEquipment:
    case StageType::DungeonTank: return Post<TrialBattleEnterWorldSignal>();
    case StageType::DungeonOpenBox: return Post<EnterOpenBoxCopySignal>();
    case StageType::DungeonDefense: return Post<DefenseBattleEnterWorldSignal>();
    case StageType::Guide:
    case StageType::Normal:
    case StageType::DungeonJeDiShoots:
    case StageType::DungeonPVP:
    case StageType::DemoPlay:
    case StageType::TalentChapter: break;
    }
    Post<BattleEnterWorldSignal>();
}

std::optional<int> GameBattle::SkillRollAdNum() const {
    const Protocol::StageRecord* record = Battle().CurStageReocrd();
    // No record gives an empty result, which the caller can tell from a count of 0.
    return record ? std::optional(record->skillrolladnum()) : std::nullopt;
}

void GameBattle::BuffMainHero(int buffId) {
    if (HeroEntity* hero = GameNode::HeroEntityScript(); hero && hero->IsInPlay())
        hero->GetBuffSystem()->AttachBuff(buffId, hero);
}
