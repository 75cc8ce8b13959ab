#pragma once

#include "combat/bullets/SkillBulletBaseView.h"

struct SkillBulletType10BusinessData;

/// Kind 10, the eraser: ends the hostile bullets that touch it.
/// Template: a `BoxCollider`, or a capsule that is a trigger, on the root, as high as bullets fly.
class SkillBulletType10View final : public SkillBulletBaseView {
    void OnAwake() override;
    bool OnInit() override;
    void OnTriggerEnter(Engine::Collider& other);
    /// Erases without sound or effect.
    void OnTriggerStay(Engine::Collider& other);

    const SkillBulletType10BusinessData* m_BulletData = nullptr;
    Engine::Handle<Engine::Collider> m_Collider;
};
