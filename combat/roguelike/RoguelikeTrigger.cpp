/*
 * Links an event to its skill: asks the condition, then fires with the stored target and buff
 * flag. The time trigger produces its event itself, by counting fixed steps.
 */
#include "combat/roguelike/RoguelikeTrigger.h"

#include "combat/roguelike/RoguelikeExtension.h"
#include "combat/roguelike/RoguelikeSkill.h"
#include "combat/skills/SkillSeconds.h"
#include "engine/core/Time.h"

using namespace Engine;
using namespace LumoFramework;

void RoguelikeTrigger::Init(RoguelikeSkill& skill, int param, std::span<const int> condition, bool orTriggerDirectly) {
    // Made before `Bind`, so that the kind's first event and the direct firing already meet the
    // condition.
    if (condition.size() == 2) {
        m_Condition = RoguelikeExtension::GetRoguelikeCondition(condition[0]);
        m_Condition->Init(skill, condition[1]);
    }
    Bind(skill, param);
    if (orTriggerDirectly)
        Trigger(nullptr);
}

void RoguelikeTrigger::Release() {
    RoguelikeListener::Release();
    m_Target = nullptr;
    if (m_Condition)
        m_Condition->Release();
}

bool RoguelikeTrigger::OnTrigger() {
    // Handlers that don't ask for the owner rely on this null check after a release.
    if (!m_Skill || (m_Condition && !m_Condition->Check()))
        return false;
    m_Skill->Trigger(m_Target.Get(), m_FromBuff);
    return true;
}

void RoguelikeTrigger::SetTarget(Entity* target) {
    m_Target = target;
    if (m_Condition)
        m_Condition->SetTarget(target);
}

void RoguelikeTimeTrigger::OnUpdate() {
    if (!m_IsCounting)
        return;
    const float period = SkillSeconds(m_Param);
    if (IsTimeUp(period - m_TriggerTimer)) {
        Trigger(nullptr);
        // Takes off one period instead of zeroing, which keeps the rest: with 1000 ms, 1.01 s
        // leaves 0.01 s. The test precedes the addition, so a step reports at most once.
        m_TriggerTimer -= period;
    }
    m_TriggerTimer += Time::FixedDeltaTime;
}

void RoguelikeTimeTrigger::StopCounting() {
    m_IsCounting = false;
    m_TriggerTimer = 0;
}
