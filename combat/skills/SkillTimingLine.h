#pragma once

#include "combat/attributes/AttributeBaseData.h"
#include "engine/core/Object.h"
#include "framework/core/IReference.h"

class Entity;
struct SkillTimeLineBusinessData;

/// Column `Type` of a time line's row. `SkillTimeLineSystem::AcquireStep` gives each its class.
enum class SkillTimeLineTriggerType {
    CreateBullet = 0,
    ForceMove = 1,
    BulletLinear = 2,
    BulletHole = 3,
    BulletNways = 4,
    BulletRandom = 5,
    BulletSin = 6,
    BulletSpiral = 7,
    BulletParabola = 8,
    CreateLinkBullet = 9,
    AddBuff = 10,
    RemoveBuff = 11,
    FacingTarget = 12,
    Call = 13,
    BulletSpiralNway = 14,
    LimitRotateSpeed = 15,
    ResetRotateSpeed = 16,
    AllTeamAddBuff = 17,
    TeammateAddBuff = 18,
    CameraBlack = 19,
    UnlockRotateTarget = 20,
    TankScale = 21,
};

/// One step of a time line: it waits for its row's `Time`, triggers once, and ends after the row's `Duration`, or
/// without one when it is stopped. Pooled by class; this base only counts its time.
class SkillTimingLine : public Engine::Object, public LumoFramework::IReference {
public:
    void StartTimeLine(const SkillTimeLineBusinessData& data, const AttributeBaseData& attributeBaseData,
                       Entity& entity, Entity* target);
    /// One fixed step.
    void Update();
    /// Ends it from outside; a second call does nothing.
    void Stop();

    /// An open-ended ability was cast again.
    virtual void UpdateData(Entity* /*target*/, const AttributeBaseData& /*attributes*/) {}
    void Clear() override {}

    bool Finished() const { return m_Finished; }
    const SkillTimeLineBusinessData* SkillTimelineData() const { return m_SkillTimeLineData; }
    /// 0 before its first start.
    int TimeLineID() const;
    /// In play whenever a hook begins, except for `OnStop`; whatever hits or signals may despawn it.
    Entity& Owner() const { return *m_Owner; }

protected:
    virtual void OnStartTimer() {}
    /// In every fixed step, before the test for the trigger.
    virtual void OnUpdate() {}
    /// Not when its own time ends it.
    virtual void OnStop() {}
    virtual void OnTrigger() {}

    /// The row's parameter, whose meaning depends on the kind.
    int Num() const;
    bool Triggered() const { return m_Triggered; }
    /// Null when the cast had none, or it has left.
    Entity* Target() const;
    const AttributeBaseData& AttributeData() const { return m_AttributeData; }

private:
    bool m_Finished = false;
    bool m_Triggered = false;
    // In seconds.
    float m_SkillTimer = 0;
    float m_TriggerTime = 0;
    float m_SkillTotalTime = 0;
    const SkillTimeLineBusinessData* m_SkillTimeLineData = nullptr;
    Entity* m_Owner = nullptr;
    Engine::LifeHandle<Entity> m_Target;
    AttributeBaseData m_AttributeData;
};
