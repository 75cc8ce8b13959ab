#pragma once

#include "combat/bullets/RayBulletView.h"
#include "combat/effects/HeldEffect.h"

struct SkillBulletType6BusinessData;
namespace Engine {
class LineRenderer;
}

/// Kind 6, the beam: cast anew in every step, and chained from victim to victim, all of whom it hurts at the caster's
/// attack interval.
/// Template: a line renderer in world space, best on a child of its own, which is copied for each further segment. It
/// follows its caster when its row has `CreateTarget` 5 and a bone such as "FirePoint". `BarrierHitRes` should loop.
class SkillBulletType6View final : public RayBulletView {
    bool OnInit() override;
    void OnFixedUpdate(float deltaTime) override;
    void OnDespawn() override { SwitchOff(); }
    /// Until it is cast anew.
    void SwitchOff();
    void TriggerTestInternal();
    Engine::Vec3 GetTargetDir() const;
    /// Casts one segment, and those that are chained to it.
    void CheckTrigger(Engine::Vec3 startPos, Engine::Vec3 direction);
    bool IsTargetKind(const Entity& entity) const;
    void HitTarget(Entity& victim, Engine::Vec3 point);
    void TouchWall(Engine::Vec3 point);
    void UpdateLinePoints();
    Engine::LineRenderer& CopyLine();
    void HideLines();
    void DamageChain();

    const SkillBulletType6BusinessData* m_BulletData = nullptr;
    /// Seconds until it hurts again.
    float m_DamageInterval = 0;
    /// One for each segment: the template's own, then copies, which stay with it in the pool.
    std::vector<Engine::Handle<Engine::LineRenderer>> m_Lines;
    HeldEffect m_HitWallEffect;
};
