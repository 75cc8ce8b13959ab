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
    if (m_Entries.empty())
        return CurrentLevel::OpenWayOut();

    const auto& battle = Battle();
    const auto mayAppear = std::make_shared<std::size_t>(m_Entries.size());
    for (const Entry& entry : m_Entries) {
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
