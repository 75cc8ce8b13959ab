#pragma once

#include "combat/skills/SkillTimingLine.h"
#include "engine/core/Math.h"

namespace Engine {
class Transform;
}

/// A step that acts for `Num` milliseconds after its trigger, whatever the attack speed. When its row's `Duration` ends
/// it sooner, `OnTimeUp` never comes.
class CountdownStep : public SkillTimingLine {
protected:
    void OnStartTimer() override;
    /// In each fixed step of that time, from the one after the trigger.
    virtual void OnCount() {}
    virtual void OnTimeUp() {}

private:
    void OnUpdate() final;

    /// The seconds that are left.
    float m_DurationTime = 0;
};

/// Keeps its owner turned to the target.
class SkillTimingLineFacingTarget final : public CountdownStep {
    void OnCount() override;
};

/// Frees a hero's turret from its target.
class SkillTimingLineUnlockRotateTarget final : public CountdownStep {
    void OnTrigger() override { Lock(false); }
    void OnTimeUp() override { Lock(true); }
    void OnStop() override { Lock(true); }
    void Lock(bool lockTarget);
};

/// Darkens the scene.
class SkillTimingLineCameraBlack final : public CountdownStep {
    void OnTrigger() override;
    void OnTimeUp() override;
    void OnStop() override;
};

/// Enlarges the owner's part "R".
class SkillTimingLineTankScale final : public CountdownStep {
public:
    void Clear() override;

private:
    void OnStartTimer() override;
    void OnTrigger() override { ScaleTo(m_BaseScale * m_ScaleFold); }
    void OnTimeUp() override { ShrinkBack(); }
    void OnStop() override { ShrinkBack(); }
    void ShrinkBack();
    void ScaleTo(Engine::Vec3 scale);

    Engine::Handle<Engine::Transform> m_RTrans;
    Engine::Vec3 m_BaseScale;
    /// Seconds.
    float m_ScaleTweenTime = 0;
    float m_ScaleFold = 1;
    /// The part is back at its base scale, or on its way there.
    bool m_ScaleFinished = false;
};
