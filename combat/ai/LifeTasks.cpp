// The actions round an entity's end: its death, what it leaves behind, its return to the pool; and the buff. All end in
// the tick that starts them.

#include "battle/state/BattleManager.h"
#include "battle/state/StageType.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameDropItemManager.h"
#include "battle/world/GameNode.h"
#include "combat/ai/TaskBase.h"
#include "combat/ai/TaskTypes.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/skills/Summons.h"
#include "engine/core/Random.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/util/ViewConst.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"

#include <numeric>

using namespace Engine;
using namespace LumoFramework;

/// Gives "Target" a buff, with the owner as its caster. Succeeds also when the buff's rules refuse it.
class Action_AddBuff final : public ActionBase {
public:
    static void Describe(TypeBuilder<Action_AddBuff>& type) {
        type.Base<ActionBase>().Field("m_BuffID", &Action_AddBuff::m_BuffID);
    }
    std::string info() const override { return "给目标添加buff"; } // give the target a buff

private:
    void OnExecute() override {
        const Entity* target = TargetEntity();
        BuffSystem* buffs = target ? target->GetBuffSystem() : nullptr;
        if (!buffs)
            return Fail();
        buffs->AttachBuff(Read(m_BuffID), m_Entity.Get());
        Succeed();
    }

    TaskParameter<int> m_BuffID;
};

/// The owner's reaction to death, without its being marked dead or its death being announced.
class Action_Dead final : public OwnerAction {
    std::string info() const override { return "进行死亡"; } // die
    void Act(Entity& owner) override { owner.OnDead(); }
};

class Action_SelfDestruction final : public OwnerAction {
    std::string info() const override { return "自爆"; } // self-destruct
    void Act(Entity& owner) override { owner.Die(&owner); }
};

/// The end of every monster's dead branch: nothing else takes a dead one off the field.
class Action_Despawn final : public OwnerAction {
    std::string info() const override { return "死亡回收"; } // recycle the dead
    void Act(Entity& owner) override { owner.Despawn(); }
};

/// For an opened box: counts it as done, and drops what the run's record pays for it.
class Action_Drop final : public OwnerAction {
    std::string info() const override { return "开宝箱副本开完宝箱掉落金币"; } // an opened box drops its coins

    void Act(Entity& owner) override {
        Battle().KilledTrapList.push_back(owner.EntityId);
        InjectorFactory::Get<GameDropItemManager>().DropGateRewards(owner.EntityId, Position());
    }
};

/// For a destroyed barrier: counts it as done. On a special level it may leave a skill box, an enemy, or both.
class Action_DeadCallEnemy final : public OwnerAction {
    /// Draws nothing for a chance of 0.
    static bool Roll(float percent) { return percent > 0 && percent > static_cast<float>(Random::Range(0, 100)); }

    void Act(Entity& owner) override {
        auto& battle = Battle();
        battle.KilledTrapList.push_back(owner.EntityId);
        if (!battle.m_StageGateRecord || battle.CurrentLevelType() != StageLevelType::eSpecialLevel)
            return;
        if (Roll(battle.DropRLSkillRate)) {
            battle.DropRLSkillRate = 0; // one box a level
            SpawnFromPool(
                {.Name = ViewConst::prefab_DropSkillBoxItem, .Parent = GameNode::EnemyRoot(), .Position = Position()},
                BattleVisit::Current(), [](Transform&) {});
        }
        if (!Roll(battle.DropEnemyRate) || !owner.ActorData)
            return;
        if (const auto* row =
                Tables::Get<MonsterBusinessDataList>().GetByActorId(battle.CurrentChapter(), owner.ActorData->ID))
            SummonFromPool(*row);
    }

    void SummonFromPool(const MonsterBusinessData& barrier) const {
        const std::vector<int>& weights = barrier.BarrierMonsterPer;
        int drawn = Random::Range(0, std::accumulate(weights.begin(), weights.end(), 0));
        for (std::size_t i = 0; i < std::min(weights.size(), barrier.BarrierMonsterPool.size()); ++i) {
            drawn -= weights[i];
            if (drawn < 0)
                return Summons(barrier.BarrierMonsterPool[i], Position()).AnnounceEnemy();
        }
    }
};

void RegisterLifeTasks() {
    Register<Action_AddBuff, Action_Dead, Action_SelfDestruction, Action_Despawn, Action_Drop, Action_DeadCallEnemy>();
}
