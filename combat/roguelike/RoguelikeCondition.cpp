/*
 * Keeps the skill and the target that a condition is tested against: until `Init`, and again after
 * `Release`, there is no owner to be had.
 */
#include "combat/roguelike/RoguelikeCondition.h"

#include "battle/entities/Entity.h"
#include "combat/roguelike/RoguelikeSkill.h"

void RoguelikeCondition::Init(RoguelikeSkill& skill, int param) {
    m_Skill = &skill;
    m_Param = param;
}

void RoguelikeCondition::SetTarget(Entity* target) {
    m_Target = target;
}

void RoguelikeCondition::Release() {
    m_Skill = nullptr;
    m_Target = nullptr;
}

Entity* RoguelikeCondition::Owner() const {
    return m_Skill ? m_Skill->Owner : nullptr;
}

Entity* RoguelikeCondition::Target() const {
    return m_Target.Get();
}
