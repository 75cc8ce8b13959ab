#pragma once

#include "battle/entities/WalkingEntity.h"

struct ActorCallBusinessData;

/// An ally that a tree drives, placed by a level or summoned by a skill. In a defence stage it is what the player
/// guards. A dead one stays on the field until it is despawned.
class SubHeroEntity : public WalkingEntity {
public:
    static void Describe(Engine::TypeBuilder<SubHeroEntity>& type);

    void OnDead() override;

    /// The seconds after which it leaves; 0 or less for never. A new life begins with 0: set it before `Init`.
    float LifeTime = 0;

protected:
    void InitAttributeData() override;
    void OnInit() override;
    void OnFixedUpdate() override;
    void OnBeHit(float hittedAngle, bool playHitAni) override;
    void OnDespawn() override;

private:
    /// Null without the row: then it has no tree, inherits nothing and can't be attacked.
    const ActorCallBusinessData* m_ActorCallData = nullptr;
    /// In seconds.
    float m_LifeTimer = 0;
};
