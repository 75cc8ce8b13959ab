/*
 * These steps attach or remove the buff `Num` when they trigger, and do nothing for an entity
 * without a buff system. The team variants walk a copy of the owner's group and ask `Receives`
 * about each member.
 */
#include "combat/skills/BuffSteps.h"

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "combat/buffs/BuffSystem.h"

using namespace Engine;

void SkillTimingLineAddBuff::OnTrigger() {
    if (BuffSystem* buffs = Owner().GetBuffSystem())
        buffs->AttachBuff(Num(), &Owner());
}

void SkillTimingLineRemoveBuff::OnTrigger() {
    if (BuffSystem* buffs = Owner().GetBuffSystem())
        buffs->RemoveBuff(Num());
}

void SkillTimingTeamAddBuff::OnTrigger() {
    const auto& group = Owner().EntityMgr().GetEntityGroup(Owner().GetEntityType());
    m_Team.assign(group.begin(), group.end());
    // Attaching a buff may take entities out of play, so caster and members are held by handles
    // that are looked at again on each turn.
    const LifeHandle<Entity> caster = &Owner();
    for (const LifeHandle<Entity>& member : m_Team)
        if (BuffSystem* buffs = member && Receives(*member) ? member->GetBuffSystem() : nullptr)
            buffs->AttachBuff(Num(), caster.Get());
}

bool SkillTimingTeammateAddBuff::Receives(const Entity& member) const {
    return member.EntityId != Owner().EntityId;
}
