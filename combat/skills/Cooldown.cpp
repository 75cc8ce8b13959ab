/*
 * Counts up while the flag is set, and clears flag and timer once the cool-down time is reached.
 * That time is worked out anew in each step, so a new attribute snapshot also changes a cool-down
 * that is already running.
 */
#include "combat/skills/Cooldown.h"

#include "combat/skills/Ability.h"
#include "combat/skills/SkillSeconds.h"
#include "engine/core/Time.h"
#include "tables/lookups/SkillLookups.h"

void Cooldown::InitData(Ability* ability) {
    m_Ability = ability;
}

float Cooldown::CooldownTime() const {
    const Ability* ability = m_Ability.Get();
    return ability ? SkillSeconds(ability->SkillData->CD, *ability->SkillData, ability->AttributeData()) : 0;
}

void Cooldown::OnFixedStep(float deltaTime) {
    if (IsCooldown && !Engine::IsTimeUp(CooldownTime() - m_CooldownTimer)) {
        m_CooldownTimer += deltaTime;
        return;
    }
    IsCooldown = false;
    m_CooldownTimer = 0; // at once, because the next cast may come before the next step
}
