#pragma once

#include "engine/core/Object.h"

#include <vector>

struct AttributeBaseData;
class Entity;
class SkillTimingLine;
enum class SkillTimeLineTriggerType;

/// Runs the time lines of one entity: each row of a triggered time line becomes a step, which lives until its time is
/// up or it is stopped. A step may trigger, stop or release from inside any of these calls.
class SkillTimeLineSystem : public Engine::Object {
public:
    explicit SkillTimeLineSystem(Entity& owner);
    SkillTimeLineSystem(const SkillTimeLineSystem&) = delete;
    ~SkillTimeLineSystem() override;

    /// A step of that kind's class from its pool, not yet started; null for a number that is no kind.
    static std::shared_ptr<SkillTimingLine> AcquireStep(SkillTimeLineTriggerType kind);

    Entity& Owner() const { return m_Owner; }
    /// The steps that haven't gone back to their pools yet.
    int StepCount() const;

    /// The steps copy the attributes. The target may be null.
    void TriggerTimeLine(int id, const AttributeBaseData& attributeData, Entity* target);
    /// One fixed step.
    void UpdateTimeLine();
    void StopTimeLine(int id);
    void UpdateTimeLineData(int id, const AttributeBaseData& attributeBaseData, Entity* target);
    /// Stops every step and returns it to its pool; nothing starts afterwards.
    void Release();

private:
    /// Visits the steps, and up to `mostAdded` of those that are added meanwhile.
    template <class Visit>
    void ForEachStep(std::size_t mostAdded, Visit visit);
    void EndWalk();
    SkillTimingLine* FindRunningBeam(int id) const;

    /// In the order of their start. During a walk, a step that has gone leaves a null.
    std::vector<std::shared_ptr<SkillTimingLine>> m_TimingLineList;
    Entity& m_Owner;
    /// How many walks over the list are under way, one inside the other.
    int m_Walks = 0;
    bool m_Released = false;
};
