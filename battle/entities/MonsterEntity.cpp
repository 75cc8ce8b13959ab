/*
 * Finds a monster's row for the running chapter, then gives it the behaviour tree that the row
 * names and starts it, at once or after a delay. FindRows has to succeed before InitBehaviourTree,
 * which reads the row without a null check.
 */
#include "battle/entities/MonsterEntity.h"

#include "battle/state/BattleCommandEvent.h"
#include "battle/state/BattleManager.h"
#include "engine/core/Describe.h"
#include "framework/commands/CommandChannel.h"
#include "framework/timers/TimersManager.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr int TreeStartDelayRow = 208;

} // namespace

bool MonsterEntity::FindRows(const ActorBusinessData& actor) {
    const auto* row = Tables::Get<MonsterBusinessDataList>().GetByActorId(Battle().CurrentChapter(), actor.ID);
    // A miss leaves m_MonsterData as it was; the caller learns of it from the result.
    if (row)
        m_MonsterData = row;
    else
        Tables::LogMissingRow(MonsterBusinessData::Record::TableName, actor.ID);
    return row != nullptr;
}

void MonsterEntity::InitBehaviourTree(TIME clock) {
    AddTreeVariables();
    if (GiveTree(m_MonsterData->Beahvior) == TreeLoad::Missing)
        return;
    if (const float delay = Tables::GlobalFloat(TreeStartDelayRow); delay > 0)
        TimersManager::Delay(*this, delay, {this, &MonsterEntity::StartTree}, clock);
    else
        StartTree();
}

void MonsterEntity::StartTree() {
    // After a delay the monster may have died or left play, and its tree must stay off then.
    if (Dead || !IsInPlay())
        return;
    EnableBT(true);
    if (IsStunning)
        OnEnterStun();
}

void MonsterEntity::LeaveHeroSearch() {
    Events().Dispatch(BattleCommandEvent::HeroRemoveSearchEntity, this);
}

void MonsterEntity::Describe(TypeBuilder<MonsterEntity>& type) {
    type.Base<WalkingEntity>();
}
