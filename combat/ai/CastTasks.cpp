// The actions that cast an ability at "Target".

#include "battle/entities/EntityManager.h"
#include "battle/state/BattleSignals.h"
#include "combat/ai/TaskBase.h"
#include "combat/ai/TaskTypes.h"
#include "combat/skills/Ability.h"
#include "combat/skills/AbilitySystem.h"
#include "engine/core/Time.h"
#include "framework/commands/CommandChannel.h"
#include "tables/lookups/SkillLookups.h"

using namespace Engine;
using namespace LumoFramework;

/// Fails when its cast is refused, and otherwise runs as long as the cast, which an interruption stops.
class CastAction : public ActionBase {
protected:
    /// The ability whose cast was accepted, or null.
    virtual Ability* Cast() = 0;

    /// For `Cast`; bears a null ability.
    Ability* TryCast(Ability* ability, Entity* target) const {
        const Handle<Ability> cast = ability; // its listeners may despawn the caster
        return ability && Abilities()->ExecuteAbility(ability->SkillData->ID, target) ? cast.Get() : nullptr;
    }

    void OnUpdate() override {
        const AbilityStatus status = m_Ability ? m_Ability->Status() : AbilityStatus::Ready;
        if (status == AbilityStatus::Completed || status == AbilityStatus::Stopped)
            Succeed();
        else if (!Abilities() || !Abilities()->CurAbility()) // it was replaced, or only refreshed an open-ended one
            Fail();
    }

private:
    void OnExecute() final {
        m_Ability = Abilities() ? Cast() : nullptr;
        if (!m_Ability)
            Fail();
        else if (!IsRunning()) // the cast itself has stopped the tree
            OnStop(/*interrupted=*/true);
    }

    void OnStop(bool) final {
        Ability* ability = std::exchange(m_Ability, {}).Get();
        if (ability && ability->Status() == AbilityStatus::Running)
            ability->StopAbility();
    }

    Handle<Ability> m_Ability;
};

/// Casts the ability "SkillId".
class Action_CastSkill final : public CastAction {
    std::string info() const override { return "释放技能"; } // cast the skill
    Ability* Cast() override { return TryCast(ChosenAbility(), TargetEntity()); }
};

/// Casts the normal ability of the owner's level, at most once in its attack interval. Succeeds early when the target
/// dies.
class Action_NormalSkill final : public CastAction {
    std::string info() const override { return "普通攻击"; } // normal attack

    Ability* Cast() override {
        if (Target())
            m_TargetEntity = TargetEntity();
        if (!IsTimeUp(m_Entity->AttackInterval + m_Entity->AttributeData.TotalAttackSpeed() - Time::GameTime()))
            return nullptr;
        Ability* ability = TryCast(Abilities()->GetNormalAbility(m_Entity->NormalSkillLevel), m_TargetEntity.Get());
        if (ability)
            m_Entity->AttackInterval = Time::GameTime();
        return ability;
    }

    void OnUpdate() override {
        CastAction::OnUpdate();
        if (m_TargetEntity && m_TargetEntity->Dead)
            Succeed();
    }

    /// While "Target" is empty, that of an earlier run.
    LifeHandle<Entity> m_TargetEntity;
};

/// Casts the initiative ability of the owner's level, unless its team's shared cool-down runs. Spends all energy,
/// however little there is.
class Action_InitiativeSkill final : public CastAction {
    std::string info() const override { return "释放大招"; } // cast the big skill

    Ability* Cast() override {
        Entity& owner = *m_Entity;
        if (EntityManager::GetSkillCDTimer(owner.GetEntityType()) > 0)
            return nullptr;
        const float cooldown = Abilities()->GetInitiativeSkillCD(owner.InitiativeSkillLevel);
        const Handle<Ability> ability =
            TryCast(Abilities()->GetInitiativeAbility(owner.InitiativeSkillLevel), TargetEntity());
        if (!ability)
            return nullptr;
        EntityManager::SetSkillCDTime(cooldown, owner.GetEntityType());
        owner.CurEnergy = 0;
        Post<UpdateSkillEnergySignal>(owner.EntityId, /*energyRate=*/0.0f, /*isBuff=*/false);
        return ability.Get();
    }
};

void RegisterCastTasks() {
    Register<Action_CastSkill, Action_NormalSkill, Action_InitiativeSkill>();
}
