/*
 * Casts the segments of a chaining line and picks the victim that it jumps to next. `ReadChain`
 * has to come first in each use, as it empties `m_HitEntitys`, the victims so far. That list ties
 * the other steps together: it keeps the chain from returning to a victim, and its last entry is
 * where the sight test for the next jump begins.
 */
#include "combat/bullets/RayBulletView.h"

#include "battle/entities/Entity.h"
#include "battle/world/LayerManager.h"
#include "framework/util/PhysicsUtil.h"

#include <algorithm>

using namespace Engine;
using namespace LumoFramework;

void RayBulletView::ReadChain(const std::vector<float>& catapultNum, std::size_t expectedSize) {
    const bool chains = catapultNum.size() == expectedSize;
    m_CatapultCount = chains ? static_cast<int>(catapultNum[0]) : 0;
    m_CatapultRadius = chains ? catapultNum[1] : 0;
    m_CatapultIndex = 0;
    m_HitEntitys.clear();
}

// `length` includes the step back, so the reach beyond `start` is `length` - 3. A first segment
// ignores hits up to 1.6 from the ray's begin and a later one up to 3.1: a foe met at 2.5 can
// count only for the first.
void RayBulletView::CastWithBackStep(Vec3 start, Vec3 direction, float length, bool isFirstSegment) {
    // The first segment also finds a foe that stands round the muzzle; a later one mustn't find what it starts on.
    const float blindUpTo = (isFirstSegment ? BackDistance - 1.5f : BackDistance) + 0.1f;
    m_RaycastHit.clear();
    Physics::RaycastAll({start - direction * BackDistance, direction}, m_RaycastHit, length, m_HitMask);
    std::erase_if(m_RaycastHit, [&](const RaycastHit& hit) {
        const Collider& other = *hit.Collider;
        const Entity* entity = Entity::Of(&other);
        return IsOnOwner(other) || hit.Distance <= blindUpTo || (entity && !IsFairGame(*entity)) ||
               IsBehind(hit, start, direction);
    });
    std::ranges::sort(m_RaycastHit, RaycastHitDistanceComparer());
}

bool RayBulletView::IsBehind(const RaycastHit& hit, Vec3 start, Vec3 direction) {
    const Collider& other = *hit.Collider;
    if (Entity::Of(&other))
        return glm::dot(direction, other.GetTransform().Position() - start) < 0;
    // Walls are long, so their middle tells nothing. One also stops a muzzle that has been pushed into it.
    constexpr float Touching = 1e-3f;
    return hit.Distance < BackDistance && glm::distance(other.ClosestPoint(start), start) > Touching;
}

bool RayBulletView::WasHit(const Entity* entity) const {
    // The null check matters: a victim that is gone reads as null too, and would match.
    return entity && std::ranges::any_of(m_HitEntitys, [&](const Victim& each) { return each.Who.Get() == entity; });
}

Entity* RayBulletView::FindNextEnemy(Vec3 point, int hitTargetKind, bool wallsHide) {
    FindCandidates(hitTargetKind, m_Candidates);
    std::erase_if(m_Candidates, [&](const Entity* entity) {
        return !IsWithinJump(*entity, point, m_CatapultRadius) || WasHit(entity) ||
               (hitTargetKind == Foes && !entity->CanBeAttack()) || (wallsHide && IsHiddenFromLastVictim(*entity));
    });
    return NearestOf(m_Candidates);
}

bool RayBulletView::IsHiddenFromLastVictim(const Entity& entity) const {
    if (m_HitEntitys.empty())
        return false;
    const Victim& last = m_HitEntitys.back();
    const Vec3 center = last.Who.Get() ? last.Who.Get()->CenterOrSelf().Position() : last.Center;
    // Taken between the two positions but cast from the centre, so the ray runs beside that line,
    // at the height of the centre.
    const Vec3 way = entity.GetTransform().Position() - last.Who.Position();
    return Physics::Raycast({center, way}, glm::length(way), LayerManager::WallLayerMask).has_value();
}

Vec3 RayBulletView::PointAhead(float length) const {
    return GetTransform().Position() + GetTransform().Forward() * length;
}

void RayBulletView::StripToLooks(SceneObject& copy) const {
    // Both loops rely on `DestroyNow` taking the component off at once; otherwise they would find
    // the same one forever.
    while (auto* view = copy.GetComponent<SkillBulletBaseView>())
        view->DestroyNow();
    while (auto* collider = copy.GetComponent<Collider>())
        collider->DestroyNow();
    Transform& placed = copy.GetTransform();
    placed.SetParent(&GetTransform(), /*keepWorldPlacement=*/false);
    placed.SetLocalPosition({});
    placed.SetLocalRotation({});
    placed.SetLocalScale(Vec3(1));
}
