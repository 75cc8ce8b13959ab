/*
 * Moves a bullet by its skill move row, turns it after its target and bounces it off walls.
 * PrepareMove must come first: it creates the move system and resets bounces, touched colliders
 * and tracking. TrackingTarget and CastAhead take the time of one step; the first turns the
 * bullet, the second returns what lies ahead. OnWallContact then either rebounds from such a hit
 * or ends the bullet. Turns made here are passed on to the move system by FollowForward.
 */
#include "combat/bullets/MovingBulletView.h"

#include "battle/entities/Entity.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "engine/core/Assert.h"
#include "engine/core/Time.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"
#include "tables/lookups/SkillLookups.h"

using namespace Engine;

bool MovingBulletView::PrepareMove(int moveId) {
    m_SkillMoveSystem.emplace(GetTransform(), SkillMoveOwnerType::Bullet);
    m_MoveData = Tables::Get<SkillMoveBusinessDataList>().Get(moveId);
    m_WallBounceIndex = 0;
    m_LastWallColliders = m_LastEnemyColliders = nullptr;
    m_TrackTime = 0;
    return m_MoveData != nullptr;
}

void MovingBulletView::StartMove(float targetDistance) {
    TARN_ASSERT(m_SkillMoveSystem, this); // by `PrepareMove`
    if (m_MoveData)
        m_SkillMoveSystem->TriggerSkillMove(m_MoveData->ID, /*passer=*/nullptr, targetDistance);
}

float MovingBulletView::DistanceToTarget() const {
    const Remembered<Entity>& target = m_Origin.Target;
    // An unknown target gives 0, the same as standing on it.
    return target.IsKnown() ? ZorTransformExtention::DistanceXZ(GetTransform(), target.Position()) : 0;
}

void MovingBulletView::TurnTo(Vec3 direction) {
    // A zero direction has no heading, so the bullet keeps its own.
    if (Normalized(direction) == Vec3())
        return;
    GetTransform().SetForward(direction);
    FollowForward();
}

void MovingBulletView::FollowForward() {
    if (m_MoveData)
        m_SkillMoveSystem->UpdateMoveDirection(m_MoveData->ID, GetTransform().Forward());
}

void MovingBulletView::StartTracking(const std::vector<float>& tracking) {
    // The four numbers are turning speed, its acceleration, its limit and the seconds of tracking.
    // Any other count leaves tracking off, as the time is 0 since PrepareMove; so this must come
    // after it.
    if (tracking.size() != 4)
        return;
    m_TrackRotateSpeed = tracking[0];
    m_TrackRotateASpeed = tracking[1];
    m_TrackRotateMaxSpeed = tracking[2];
    m_TrackTime = tracking[3];
}

void MovingBulletView::TrackingTarget(float deltaTime) {
    if (IsTimeUp(m_TrackTime))
        return;
    // The time runs on even while there is no target.
    m_TrackTime -= deltaTime;
    const Entity* target = Target();
    if (!target)
        return;
    // With speed 90, acceleration 60 and limit 100, steps of 0.1 seconds give 96 and then 100.
    m_TrackRotateSpeed = std::min(m_TrackRotateSpeed + m_TrackRotateASpeed * deltaTime, m_TrackRotateMaxSpeed);
    const Vec3 forward = GetTransform().Forward();
    // A dead target gives the present heading, so the bullet flies straight on.
    const Vec3 to = target->Dead ? forward : Normalized(target->CenterOrSelf().Position() - GetTransform().Position());
    if (m_TrackRotateSpeed == 0 || to == Vec3())
        return;
    // An angle of 90 at speed 180 takes 0.5 seconds, so a step of 0.02 covers 0.04 of the arc.
    // When almost nothing is left it snaps to the target, which also avoids dividing by zero.
    const float secondsToFace = AngleBetween(forward, to) / m_TrackRotateSpeed;
    TurnTo(secondsToFace < 0.001f ? to : Slerp(forward, to, deltaTime / secondsToFace));
}

std::span<const RaycastHit> MovingBulletView::CastAhead(float deltaTime) {
    const BoxCollider* box = m_BoxCollider.Get();
    if (!box || !box->Enabled())
        return {};
    const Transform& self = GetTransform();
    const float speed = m_MoveData ? m_MoveData->StartSpeed : 0;
    const Vec3 halfExtents = box->Size() * self.LocalScale().x * 0.5f;
    // The sweep reaches twice as far as the start speed goes in this step: 10 at 0.02 seconds
    // gives 0.4. Without move data its length is 0.
    const auto hits =
        BulletPhysics::Sweep(Convex::Box(self.TransformPoint(box->Center()), halfExtents, self.Rotation()),
                             self.Forward(), speed * 2 * deltaTime, m_HitMask);
    BulletPhysics::ForgetOncePast(m_LastWallColliders, hits);
    return hits;
}

void MovingBulletView::OnWallContact(const RaycastHit& hit, int reboundNum) {
    if (ReboundOff(*hit.Collider, reboundNum))
        return;
    HitEffect(m_CommonData->WallHitRes, BulletPhysics::ContactPoint(hit, GetTransform()));
    Despawn(/*interrupt=*/false);
}

bool MovingBulletView::ReboundOff(Collider& terrain, int reboundNum) {
    // With a reboundNum of 2 the bullet turns at counts 0 and 1, and the next wall ends it. The
    // floor never rebounds it.
    if (m_WallBounceIndex >= reboundNum || !BulletPhysics::IsWall(terrain))
        return false;
    m_LastWallColliders = &terrain;
    ExcuteReboundWall(terrain);
    return true;
}

void MovingBulletView::ExcuteReboundWall(const Collider& wall) {
    // When the forward ray misses the wall, the bullet flies on unturned and no bounce is used up.
    if (!BulletPhysics::Rebound(GetTransform(), wall))
        return;
    FollowForward();
    m_LastEnemyColliders = nullptr;
    ++m_WallBounceIndex;
}
