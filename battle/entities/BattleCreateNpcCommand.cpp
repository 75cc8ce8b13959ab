/*
 * Chooses the NPCs for a level and has GateNpcs place and spawn them. It acts in camps and in
 * finished levels and does nothing elsewhere. A finished level takes the battle's waiting NPCs as
 * they are; a camp filters the list of the stage's gate record through IsOffered, which looks at
 * the team's health and at whether an ad is available.
 */
#include "battle/entities/BattleCreateNpcCommand.h"

#include "battle/entities/EntityManager.h"
#include "battle/entities/GateNpcs.h"
#include "battle/entities/HeroEntity.h"
#include "battle/state/BattleManager.h"
#include "battle/world/GameNode.h"
#include "combat/damage/EntityHealth.h"
#include "protocol/Stage.pb.h"
#include "services/ads/VantorManager.h"

using namespace LumoFramework;

namespace {

// The NPC for a team in need, the one for a healthy team, and the one who wants an ad to be watched.
constexpr int HealerNpc = 2;
constexpr int BargainNpc = 3;
constexpr int SkillMasterNpc = 5;

// The main hero is looked at on its own and may turn up in the group again, which doesn't change a
// minimum. Without any hero that has health the result is 1, a healthy team.
float LowestHealthRatio() {
    float lowest = 1;
    const auto consider = [&lowest](const Entity* hero) {
        if (hero && hero->GetEntityHealth())
            lowest = std::min(lowest, hero->GetEntityHealth()->HPRatio());
    };
    consider(GameNode::HeroEntityScript());
    for (const Entity* hero : InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Hero))
        consider(hero);
    return lowest;
}

} // namespace

void BattleCreateNpcCommand::Act() {
    LoggerHelper::Log("cmd:BattleCreateNpcCommand");
    const StageLevelType type = Battle().CurrentLevelType();
    const bool isCamp = type == StageLevelType::eNPCLevel || type == StageLevelType::eFirstLevel;
    if (isCamp || Battle().LevelFinish())
        MakeNPC(isCamp);
}

void BattleCreateNpcCommand::MakeNPC(bool isCamp) {
    const std::vector<int> npcIds = Battle().LevelFinish() ? Battle().WaitingNpcs() : OfferedNpcs();
    GateNpcs npcs;
    // The arrangement differs, the spawning doesn't: a camp lines them up, a finished level that
    // is no camp gathers them.
    isCamp ? npcs.LineUp(npcIds) : npcs.Gather(npcIds);
    npcs.Spawn();
}

std::vector<int> BattleCreateNpcCommand::OfferedNpcs() const {
    std::vector<int> npcIds;
    if (const auto& gate = Battle().m_StageGateRecord)
        for (const Protocol::StageGateNpc& npc : gate->npclist())
            if (IsOffered(npc.npcid()))
                npcIds.push_back(npc.npcid());
    return npcIds;
}

bool BattleCreateNpcCommand::IsOffered(int npcId) const {
    if (npcId == SkillMasterNpc)
        return VantorManager::IsSkillMasterAdAvailable(VantorManager::EnterType::SkillMaster);
    // Of these two just one is offered, by the weakest hero: at 0.4 the healer, at 0.5 or more the
    // bargain. This holds for eNPCLevel alone; in eFirstLevel both pass.
    if (Battle().CurrentLevelType() == StageLevelType::eNPCLevel && (npcId == HealerNpc || npcId == BargainNpc))
        return npcId == (LowestHealthRatio() < 0.5f ? HealerNpc : BargainNpc);
    return true;
}
