/*
 * Keeps the clock of one step and calls the hooks that its subclasses fill in. A start must come
 * before the first update, since it sets the owner, the row and both times.
 */
#include "combat/skills/SkillTimingLine.h"

#include "battle/entities/Entity.h"
#include "combat/skills/SkillSeconds.h"
#include "engine/core/Assert.h"
#include "engine/core/Time.h"
#include "tables/lookups/SkillLookups.h"

using namespace Engine;

void SkillTimingLine::StartTimeLine(const SkillTimeLineBusinessData& data, const AttributeBaseData& attributeBaseData,
                                    Entity& entity, Entity* target) {
    TARN_ASSERT(entity.IsInPlay(), data.SkillTimeLineID, &entity);
    m_Owner = &entity;
    m_Target = target;
    m_AttributeData = attributeBaseData;
    m_SkillTimeLineData = &data;
    // A pooled step still carries the flags and the clock of its last run.
    m_Finished = m_Triggered = false;
    m_SkillTimer = 0;
    m_TriggerTime = SkillSeconds(data.Time, data, m_AttributeData);
    m_SkillTotalTime = SkillSeconds(data.Duration, data, m_AttributeData);
    OnStartTimer();
}

void SkillTimingLine::Update() {
    if (m_Finished)
        return;
    TARN_ASSERT(m_Owner->IsInPlay(), TimeLineID(), m_Owner);
    OnUpdate();
    // The clock moves at the end of an update, so the first one tests at 0. `Triggered` is still
    // false inside the hook.
    if (!m_Triggered && IsTimeUp(m_TriggerTime - m_SkillTimer)) {
        TARN_ASSERT(m_Owner->IsInPlay(), TimeLineID(), m_Owner);
        OnTrigger();
        m_Triggered = true;
    }
    // Without a positive duration only `Stop` ends the step.
    if (m_SkillTotalTime > 0 && IsTimeUp(m_SkillTotalTime - m_SkillTimer))
        m_Finished = true;
    m_SkillTimer += Time::FixedDeltaTime;
}

void SkillTimingLine::Stop() {
    // The flag is set before the hook runs, so a `Stop` from inside `OnStop` does nothing.
    if (!std::exchange(m_Finished, true))
        OnStop();
}

int SkillTimingLine::TimeLineID() const {
    return m_SkillTimeLineData ? m_SkillTimeLineData->SkillTimeLineID : 0;
}

int SkillTimingLine::Num() const {
    return m_SkillTimeLineData->Num;
}

Entity* SkillTimingLine::Target() const {
    return m_Target.Get();
}
