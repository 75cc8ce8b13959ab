/*
 * Drops a bullet to the floor and marks the landing spot before the fall begins. OnInit takes the
 * spot from the target or from how far the bullet flies while falling, and gives the distance to
 * StartMove. Each step then sweeps for the floor and moves only if it wasn't met.
 */
#include "combat/bullets/SkillBulletType3View.h"

#include "battle/entities/Entity.h"
#include "battle/world/LayerManager.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "engine/core/Random.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"
#include "tables/lookups/SkillLookups.h"

using namespace Engine;

bool SkillBulletType3View::OnInit() {
    m_BulletData = Tables::Row<SkillBulletType3BusinessDataList>(m_CommonData->ID);
    if (!m_BulletData)
        return false;
    m_HitMask = LayerManager::FloorLayerMask;
    // Without a move there is no landing spot to work out, so no marker appears, yet the bullet
    // starts. Code below this line may rely on m_MoveData.
    if (!PrepareMove(m_BulletData->MoveID))
        return true;
    if (m_Origin.Target.IsKnown() && m_BulletData->FindTarget == 1) {
        StartMove(AimAtTarget());
    } else {
        CreateWarnningEffect(GroundAhead(FallingTime() * m_MoveData->StartSpeed));
        StartMove(0);
    }
    return true;
}

float SkillBulletType3View::AimAtTarget() {
    if (m_BulletData->TargetOffset <= 0) {
        const float distance = m_MoveData->StartSpeed > 0 ? DistanceToTarget() : 0;
        CreateWarnningEffect(GroundAhead(distance));
        return distance;
    }
    Transform& self = GetTransform();
    const Vec2 scatter = Random::InsideUnitCircle() * m_BulletData->TargetOffset;
    const Vec3 aim = m_Origin.Target.Position() + Vec3(scatter.x, BulletPhysics::GroundHeight, scatter.y);
    // When the spot lies straight below there is no direction to look in, so the bullet keeps its
    // rotation.
    if (const Vec3 direction = ZorTransformExtention::DirectionXZ(self.Position(), aim); direction != Vec3())
        self.SetLocalRotation(LookRotation(direction));
    CreateWarnningEffect(aim);
    return ZorTransformExtention::DistanceXZ(self, aim);
}

float SkillBulletType3View::FallingTime() const {
    const float height = GetTransform().Position().y;
    const float speed = m_MoveData->StartYspeed, acceleration = m_MoveData->AYspeed;
    float time = 0;
    if (acceleration != 0) {
        // Solves height + speed * t + acceleration * t² / 2 = 0. From height 10 with speed 0 and
        // acceleration -20 the root is 20; the first solution is -1, so the second is taken, 1
        // second. If the ground is never reached the root is NaN, which fails the last comparison
        // and gives 0.
        const float root = std::sqrt(speed * speed - 2 * acceleration * height);
        time = (root - speed) / acceleration;
        if (time < 0)
            time = (-root - speed) / acceleration;
    } else if (speed != 0) {
        time = -height / speed;
    }
    return time > 0 ? time : 0;
}

Vec3 SkillBulletType3View::GroundAhead(float distance) const {
    const Vec3 ahead = GetTransform().Position() + GetTransform().Forward() * distance;
    return {ahead.x, BulletPhysics::GroundHeight, ahead.z};
}

void SkillBulletType3View::CreateWarnningEffect(Vec3 point) {
    m_WarnningEffect.SpawnMarker(m_BulletData->AlertResource, point, m_BulletData->AlertScale);
}

void SkillBulletType3View::OnFixedUpdate(float deltaTime) {
    // Nothing needs to be passed over, as m_HitMask holds the floor's layer alone.
    const auto hit = SweepAhead(deltaTime, [](const Collider&) { return false; });
    if (hit && BulletPhysics::IsTerrain(*hit->Collider))
        return Despawn(/*interrupt=*/false);
    AdvanceMove();
}
