#pragma once

#include "combat/bullets/SkillBulletBaseView.h"
#include "engine/physics/Physics.h"

struct SkillBulletType8BusinessData;
namespace Engine {
class LineRenderer;
}

/// Kind 8, the sight line: shows, in every step, where its caster aims, rebounds included. It hurts nobody.
/// Template: one line renderer in world space. To follow the aim, its row has `CreateTarget` 5 and a bone.
class SkillBulletType8View final : public SkillBulletBaseView {
    bool OnInit() override;
    void OnFixedUpdate(float deltaTime) override;
    void OnDespawn() override;
    void TriggerTestInternal();
    /// What ends the segment from there, if anything.
    std::optional<Engine::RaycastHit> CheckTrigger(Engine::Vec3 startPos, Engine::Vec3 direction);

    const SkillBulletType8BusinessData* m_BulletData = nullptr;
    Engine::Handle<Engine::LineRenderer> m_lineRenderer;
    Engine::LayerMask m_HitMask = 0;
    /// The tag of those whom the line is drawn up to; empty for nobody.
    std::string_view m_TargetTag;
    std::vector<Engine::Vec3> m_LinePosition;
    std::vector<Engine::RaycastHit> m_RaycastHit;
};
