/*
 * Collects NPCs with their rows and places, then spawns them together. LineUp or Gather has to
 * fill the entries before Spawn is called. Spawn reports the waiting NPCs to the battle, and its
 * callbacks share one counter by which the way out is opened if none of them arrives.
 */
#include "battle/entities/GateNpcs.h"

#include "battle/entities/NPCEntity.h"
#include "battle/flow/CurrentLevel.h"
#include "battle/state/BattleManager.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameNode.h"
#include "framework/pools/SpawnFromPool.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"

using namespace Engine;
using namespace LumoFramework;

void GateNpcs::LineUp(const std::vector<int>& npcIds) {
    constexpr Vec3 Gap(0, 0, 4);
    const SceneObject* door = GameNode::GetTeleport();
    Vec3 point = door ? door->GetTransform().Position() - Vec3(0, 0, 12) : Vec3(0);
    // The point moves on only after a successful Add, so a missing row leaves no gap. With the
    // door at z 100 the start is 88, and the first two stand at 92 and 96.
    for (const int npcId : npcIds)
        if (Add(npcId, point + Gap))
            point += Gap;
}

void GateNpcs::Gather(const std::vector<int>& npcIds) {
    const SceneObject* door = GameNode::GetTeleport();
    const Vec3 point = (door ? door->GetTransform().Position() : Vec3(0)) - Vec3(0, 0, 5);
    for (const int npcId : npcIds)
        Add(npcId, point);
}

bool GateNpcs::Add(int npcId, Vec3 point) {
    const NpcData* npc = Tables::Get<NPCBusinessData>().GetNpcData(npcId);
    if (!npc) {
        Tables::LogMissingRow(main::Npc::TableName, npcId);
        return false;
    }
    const ActorBusinessData* actor = Tables::Row<ActorBusinessDataList>(npc->ActorId);
    if (actor)
        m_Entries.push_back({npc, actor, point});
    return actor != nullptr;
}

void GateNpcs::Spawn() const {
    BattleManager& battle = Battle();
    std::vector<int> npcIds;
    for (const Entry& entry : m_Entries)
        npcIds.push_back(entry.Npc->NpcId);
    // Reported before the test below, so an empty list is passed on as well.
    battle.SetWaitingNpcs(npcIds);
    if (m_Entries.empty())
        return CurrentLevel::OpenWayOut();

    // Shared by all callbacks and lowered by each spawn that fails. If two of three fail it stops
    // at 1 and the way out isn't opened here; only the third failure would open it.
    const auto mayAppear = std::make_shared<std::size_t>(m_Entries.size());
    for (const Entry& entry : m_Entries) {
        // Captures nothing of this object, so the callbacks don't depend on how long it lives.
        const auto onArrival = [&battle, level = battle.CurrentLevel(), mayAppear,
                                npc = entry.Npc](Transform* instance) {
            if (battle.CurrentLevel() != level) { // a special level doesn't wait for its NPCs
                if (instance)
                    Post<DespawnToPoolSignal>(instance);
            } else if (instance) {
                Entity::TakeOrAdd<NPCEntity>(*instance).InitNpcData(npc);
            } else if (--*mayAppear == 0) {
                CurrentLevel::OpenWayOut();
            }
        };
        SpawnFromPool({.Name = ModelOf(*entry.Actor), .Parent = GameNode::EnemyRoot(), .Position = entry.Point},
                      BattleVisit::Current(), onArrival);
    }
}
