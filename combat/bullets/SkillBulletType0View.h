#pragma once

#include "combat/bullets/MovingBulletView.h"

struct SkillBulletType0BusinessData;
namespace Engine {
class LineRenderer;
}

/// Kind 0, the carrier: it only flies, and works through its children and its looks.
/// Template: anything; for `OrLink` a line renderer, which is drawn level from the bullet to its target.
class SkillBulletType0View final : public MovingBulletView {
    bool OnInit() override;
    void OnFixedUpdate(float deltaTime) override;

    const SkillBulletType0BusinessData* m_BulletData = nullptr;
    Engine::Handle<Engine::LineRenderer> m_lineRenderer;
};
