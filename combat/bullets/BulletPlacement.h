#pragma once

#include "combat/bullets/BulletOrigin.h"

struct SkillBulletCommonBusinessData;

/// Where a new skill bullet goes, by its row's `CreateTarget`. What has been despawned since the bullet was asked for
/// counts with its last pose, and without its bones.
class BulletPlacement {
public:
    /// Draws the random yaw, if the row has one. Both arguments must outlive this.
    BulletPlacement(const SkillBulletCommonBusinessData& data, const BulletOrigin& origin);

    /// Leaves it where it is when the rule is unknown, or its entity, parent or bone is missing.
    void Place(Engine::Transform& bullet) const;

private:
    void At(Engine::Transform& bullet, const Remembered<Entity>& entity) const;
    void OnFreeCellNear(Engine::Transform& bullet, const Remembered<Entity>& entity) const;
    template <class T>
    void CarriedBy(Engine::Transform& bullet, const Remembered<T>& carrier) const;
    /// With the offset turned, and the heading of that pose.
    void Following(Engine::Transform& bullet, Engine::Vec3 position, Engine::Quat rotation) const;
    /// With the row's rotation, turned further by `yaw` degrees.
    void Put(Engine::Transform& bullet, Engine::Vec3 position, float yaw = 0) const;

    const SkillBulletCommonBusinessData& m_Data;
    const BulletOrigin& m_Origin;
    Engine::Vec3 m_PosOffset;
    /// Euler angles.
    Engine::Vec3 m_RotateOffset;
};
