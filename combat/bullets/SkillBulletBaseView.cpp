/*
 * Runs a pooled bullet from `Init` to `Despawn` and gives the kinds their shared tools for
 * targets, hits and children. `Init` places and registers the bullet and hands over to `OnInit`;
 * each fixed step then counts down the life time, orders children that are due and calls
 * `OnFixedUpdate`. Calls to a kind or to listeners can end the bullet and even start its next use.
 * So `m_Flight` goes up at both ends of a use, and code that goes on after such a call first asks
 * its `Flight`.
 */
#include "combat/bullets/SkillBulletBaseView.h"

#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/GameNode.h"
#include "battle/world/LayerManager.h"
#include "combat/bullets/BulletManager.h"
#include "combat/bullets/BulletPhysics.h"
#include "combat/bullets/BulletPlacement.h"
#include "combat/bullets/ChildBullets.h"
#include "combat/effects/TimedEffect.h"
#include "combat/patterns/EntityBullet.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "combat/skills/SkillMoveSystem.h"
#include "combat/skills/SkillSeconds.h"
#include "engine/core/Assert.h"
#include "engine/core/Numbers.h"
#include "engine/core/Time.h"
#include "engine/effects/TrailRenderer.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/sound/SoundSignals.h"
#include "framework/timers/TimersManager.h"
#include "framework/util/TagConst.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/BulletLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// The values of the column `NewBulletType`.
enum ChildRule { OnHit = 1, AtEndAimed = 2, AtOnceAndEveryInterval = 3, EveryInterval = 4, AtEndUnaimed = 5 };
/// The values of the column `ShakeType`.
enum ShakeRule { ShakeAtStart = 1, ShakeOnHit = 2 };

} // namespace

SkillBulletBaseView* SkillBulletBaseView::InUseOn(const SceneObject& object) {
    if (!object.GetComponent<SkillBulletBaseView>())
        return nullptr;
    for (const auto& component : object.Components())
        if (auto* view = dynamic_cast<SkillBulletBaseView*>(component.get()); view && view->m_HasInit)
            return view;
    return nullptr;
}

BulletOrigin SkillBulletBaseView::OriginOf(int timeLineID, Entity* owner, const AttributeBaseData& attributes,
                                           Entity* target) {
    BulletOrigin origin;
    origin.TimeLineId = timeLineID;
    origin.Owner = owner;
    // Kept beside the owner, so hostility can still be judged after the caster is gone.
    origin.Side = owner ? owner->GetEntityType() : EntityType::Unknown;
    origin.Target = target;
    origin.Attributes = attributes;
    return origin;
}

void SkillBulletBaseView::OnAwake() {
    View::OnAwake();
    SceneObject& object = GetObject();
    object.SetLayerWithDescendants(LayerManager::BulletLayerId);
    object.SetTag(TagConst::BulletTag);
    m_BoxCollider = GetComponent<BoxCollider>();
    if (m_BoxCollider)
        m_BoxCollider->SetIsTrigger(true);
    m_Shadow = ZorTransformExtention::FindInChildrenContains(GetTransform(), "shadow");

    std::vector<TrailRenderer*> trails;
    object.GetComponentsInChildren(trails);
    m_TrailRenderer.assign(trails.begin(), trails.end());
    SetTrailsEnabled(false);
}

void SkillBulletBaseView::Init(const SkillBulletCommonBusinessData& data, const BulletOrigin& origin) {
    TARN_ASSERT(!m_HasInit, data.ID, this);
    // In use from here on, because a kind's first hit may clear the field.
    m_HasInit = true;
    ++m_Flight;
    const Flight flight = ThisFlight();
    m_CommonData = &data;
    m_Origin = origin;
    m_LifeTime = SkillSeconds(data.Duration);
    m_NewBulletTimer = 0;
    m_DamageCount = 0;

    const BulletPlacement placement(data, m_Origin);
    if (data.ShakeType == ShakeAtStart)
        ShakeCamera();
    placement.Place(GetTransform());
    TARN_ASSERT(IsFinite(GetTransform().Position()), data.ID, GetTransform().Position());
    PlaySound(data.BulletSound);
    // Before `OnInit`: a bullet that ends in there is taken off the manager's list by `Despawn`,
    // and adding it afterwards would leave an ended one listed.
    BulletMgr().AddSkillBulletView(*this);

    const bool runs = OnInit();
    // Asked before `runs`, because that answer belongs to a use that may be over, and `Despawn`
    // could then end the next one.
    if (flight.IsOver())
        return;
    if (!runs)
        return Despawn(/*interrupt=*/true);
    // Not at once, or a trail would lead here from where the pool had it. While the game is paused, a frame has no
    // length.
    if (!m_TrailRenderer.empty())
        TimersManager::Delay(*this, std::max(Time::DeltaTime(), std::numeric_limits<float>::min()),
                             {this, &SkillBulletBaseView::EnableTrails});
}

void SkillBulletBaseView::UpdateBullet(Entity* target, const AttributeBaseData& attributeBaseData) {
    TARN_ASSERT(m_HasInit, this);
    // Hits that bring no attributes of their own use these from now on, and so do children ordered
    // later.
    m_Origin.Target = target;
    m_Origin.Attributes = attributeBaseData;
}

void SkillBulletBaseView::StopByInterrupt() {
    if (m_CommonData && m_CommonData->OrBreak == 1)
        Despawn(/*interrupt=*/true);
}

// Children come first, while the row, the origin and the placement still stand. Ordering them may
// itself end the bullet, which the check after it catches. Then `m_HasInit` drops before
// `OnDespawn` and the manager are called, so a nested `Despawn` returns at once. The pool is told
// last, when nothing of this use is left to clear.
void SkillBulletBaseView::Despawn(bool interrupt) {
    if (!m_HasInit)
        return;
    const Flight flight = ThisFlight();
    const int rule = m_CommonData->NewBulletType;
    if (!interrupt && (rule == AtEndAimed || rule == AtEndUnaimed) && RollsChildren())
        CreateNewBullet(rule == AtEndAimed ? m_Origin.Target : Remembered<Entity>());
    if (flight.IsOver())
        return;

    m_HasInit = false;
    ++m_Flight;
    OnDespawn();
    SetTrailsEnabled(false);
    BulletManager& manager = BulletMgr();
    manager.RemoveSkillBulletView(*this);
    if (!m_CommonData->NewBullet.empty()) // only its own children can hang on its bones
        manager.RemoveBulletsOn(GetTransform());
    m_CommonData = nullptr;
    m_Origin = {};
    Post<DespawnToPoolSignal>(&GetTransform());
}

void SkillBulletBaseView::OnFixedStep(float deltaTime) {
    if (!m_HasInit)
        return;
    // A bullet that starts with 0 skips this and lives until something else ends it. Running out
    // of time isn't an interrupt, so the children of the end can still appear.
    if (m_LifeTime > 0) {
        m_LifeTime -= deltaTime;
        if (IsTimeUp(m_LifeTime))
            return Despawn(/*interrupt=*/false);
    }
    m_Origin.Owner.Refresh();
    m_Origin.Target.Refresh();
    const Flight flight = ThisFlight();
    // Timed children are not rolled for: `NewBulletRate` counts only on a hit and at the end.
    if (AreChildrenDue(deltaTime))
        CreateNewBullet(m_Origin.Target);
    if (flight.IsOver())
        return;
    OnFixedUpdate(deltaTime);
    if (m_Shadow && !flight.IsOver())
        BulletPhysics::LayShadow(*m_Shadow, GetTransform());
}

// Both rules keep the remainder when they fire, so the rhythm doesn't drift with the step. With an
// interval of 1 s and steps of 0.25 s, `EveryInterval` counts up from 0 and fires on the 5th step,
// then on the 9th; `AtOnceAndEveryInterval` counts down and fires on the 1st, the 5th and the 9th.
// A step gives at most one order, even when the interval is shorter than the step.
bool SkillBulletBaseView::AreChildrenDue(float deltaTime) {
    const float interval = SkillSeconds(m_CommonData->NewBulletInterval);
    bool areDue = false;
    if (m_CommonData->NewBulletType == EveryInterval) {
        areDue = IsTimeUp(interval - m_NewBulletTimer);
        if (areDue)
            m_NewBulletTimer -= interval;
        m_NewBulletTimer += deltaTime;
    } else if (m_CommonData->NewBulletType == AtOnceAndEveryInterval) {
        areDue = IsTimeUp(m_NewBulletTimer);
        if (areDue)
            m_NewBulletTimer += interval;
        m_NewBulletTimer -= deltaTime;
    }
    return areDue;
}

bool SkillBulletBaseView::RollsChildren() const {
    // The rate counts in thousandths: 250 lets about one roll in four pass, and 0 lets none.
    return Random::Range(0, 1000) < m_CommonData->NewBulletRate;
}

// The children keep the caster, side and attributes of this bullet, but belong to no time line.
// Each entry reads `id&delay`: `1203&500` orders row 1203 with a delay of 500, in the unit that
// `SkillSeconds` takes. An entry without the `&`, with a part that is no number, or with an id
// that has no row is passed over, and the rest still count.
void SkillBulletBaseView::CreateNewBullet(const Remembered<Entity>& target) {
    if (!m_CommonData)
        return;
    BulletOrigin origin = m_Origin;
    origin.TimeLineId = BulletOrigin::NoTimeLine;
    origin.Target = target;
    origin.ParentBullet = &GetTransform();
    // Noted beside the pointer, as the parent may have moved on or ended by the time a delayed
    // child starts.
    origin.ParentBulletPos = GetTransform().Position();
    origin.ParentBulletQua = GetTransform().Rotation();

    for (const std::string_view entry : m_CommonData->NewBullet) {
        const std::size_t joint = entry.find('&');
        if (joint == std::string_view::npos)
            continue;
        const auto id = ParsePaddedNumber<int>(entry.substr(0, joint));
        const auto delay = ParsePaddedNumber<int>(entry.substr(joint + 1));
        if (!id || !delay)
            continue;
        if (const auto* child = Tables::Get<SkillBulletCommonBusinessDataList>().Get(*id))
            BulletMgr().Children().Order(*child, origin, SkillSeconds(*delay));
    }
}

void SkillBulletBaseView::ShakeCamera() const {
    if (m_CommonData)
        Post<PlayCameraShakeSingal>(SkillSeconds(m_CommonData->ShakeTime), m_CommonData->ShakePower);
}

void SkillBulletBaseView::PlaySound(std::string_view sound) {
    if (!sound.empty())
        Post<PlaySFXSignal>(sound);
}

void SkillBulletBaseView::HitEffect(std::string_view effect, Vec3 pos, Quat rotation, Transform* parent) {
    SpawnTimedEffect({.Name = effect, .Parent = parent, .Position = pos, .Rotation = rotation, .Seconds = 1});
}

void SkillBulletBaseView::HitWallEffect() const {
    if (m_CommonData)
        HitEffect(m_CommonData->WallHitRes, GetTransform().Position());
}

Entity* SkillBulletBaseView::Owner() const {
    return m_Origin.Owner.Get();
}

Entity* SkillBulletBaseView::Target() const {
    return m_Origin.Target.Get();
}

BulletManager& SkillBulletBaseView::BulletMgr() {
    return InjectorFactory::Get<BulletManager>();
}

bool SkillBulletBaseView::OrRemove() const {
    return m_CommonData && m_CommonData->OrRemoved == 1;
}

bool SkillBulletBaseView::OrBeRemove() const {
    return m_CommonData && m_CommonData->OrBeRemoved == 1;
}

bool SkillBulletBaseView::IsHostile(EntityType other) const {
    return EntityManager::GetRelation(Side(), other) == RelationType::Hostile;
}

bool SkillBulletBaseView::IsFairGame(const Entity& entity) const {
    return IsHostile(entity.GetEntityType()) && entity.CanBeAttack();
}

bool SkillBulletBaseView::IsOnOwner(const Collider& collider) const {
    const Entity* owner = Owner();
    return owner && &collider.GetObject() == &owner->GetObject();
}

// `Foes` and `FoesButTarget` give the same list, in which the target may still stand; leaving it
// out is up to the caller. An unknown kind leaves `found` empty.
void SkillBulletBaseView::FindCandidates(int hitTargetKind, std::vector<Entity*>& found) const {
    found.clear();
    if (hitTargetKind == MainHero || hitTargetKind == Caster) {
        Entity* one = hitTargetKind == Caster ? Owner() : GameNode::HeroEntityScript();
        if (one && one->IsInPlay())
            found.push_back(one);
    } else if (hitTargetKind == Friends || hitTargetKind == Foes || hitTargetKind == FoesButTarget) {
        const RelationType relation = hitTargetKind == Friends ? RelationType::Friendly : RelationType::Hostile;
        InjectorFactory::Get<EntityManager>().GetEntityGroup(Side(), relation, found);
    }
}

bool SkillBulletBaseView::IsTouchable(const Entity& entity) {
    const CapsuleCollider* capsule = entity.GetCapsuleCollider();
    return !capsule || capsule->Enabled();
}

bool SkillBulletBaseView::IsWithinJump(const Entity& entity, Vec3 point, float radius) {
    return !entity.Dead && IsTouchable(entity) &&
           ZorTransformExtention::DistanceXZ(entity.GetTransform(), point) <= radius;
}

Entity* SkillBulletBaseView::NearestOf(const std::vector<Entity*>& entities) const {
    const auto nearest = std::ranges::min_element(entities, {}, [this](const Entity* entity) {
        return ZorTransformExtention::DistanceXZ(GetTransform(), entity->GetTransform());
    });
    return nearest == entities.end() ? nullptr : *nearest;
}

// `attributes` is a copy, because a `Despawn` on the way clears `m_Origin`, which the short form
// passes from. Only the steps that read `m_CommonData` depend on the bullet still being in use;
// the damage comes last and is dealt either way.
void SkillBulletBaseView::DamageTarget(Entity& victim, const Hit& hit, AttributeBaseData attributes) {
    constexpr int NoMove = -1;
    TARN_ASSERT(m_HasInit, this);
    // Whoever listens to the sound, the effect or a child's order may end the bullet; its hit still counts.
    const Flight flight = ThisFlight();
    // Held from the start for the same reason: after a `Despawn`, `Owner()` would be null and the
    // damage would have no source.
    const LifeHandle<Entity> owner = Owner();
    PlaySound(hit.Sound);
    HitEffect(hit.CenterEffect, {}, {}, &victim.CenterOrSelf());
    if (SkillMoveSystem* moves = victim.GetSkillMoveSystem(); moves && hit.MoveId != NoMove)
        moves->TriggerSkillMove(hit.MoveId, &GetTransform(), /*targetDis=*/0, victim.ActorData->Repel);
    if (!flight.IsOver() && m_CommonData->ShakeType == ShakeOnHit)
        ShakeCamera();
    if (!flight.IsOver() && m_CommonData->NewBulletType == OnHit && RollsChildren())
        CreateNewBullet(&victim);
    CommonUtility::PerformDamage(owner.Get(), attributes, victim, hit.DamageId,
                                 ZorTransformExtention::Yaw(GetTransform().Rotation()));
}

void SkillBulletBaseView::CountHit(int clearHitTimes) {
    TARN_ASSERT(m_HasInit, this); // or it would count for the next use
    // The hit is counted before the test: with `clearHitTimes` 3 the third hit ends the bullet.
    // That is no interrupt, so children of the end may follow. With 0 or less, hits are counted
    // but end nothing.
    if (++m_DamageCount >= clearHitTimes && clearHitTimes > 0)
        Despawn(/*interrupt=*/false);
}

bool SkillBulletBaseView::RemoveHostileBullet(const Collider& other, bool showsWallEffect) const {
    const SceneObject& object = other.GetObject();
    if (object.Tag() != TagConst::BulletTag)
        return false;
    // A view in use decides alone; only an object without one is tried as an `EntityBullet`.
    if (SkillBulletBaseView* bullet = InUseOn(object)) {
        if (!bullet->OrBeRemove() || !IsHostile(bullet->Side()))
            return false;
        // Before `Despawn`, which clears the row that names the effect.
        if (showsWallEffect)
            bullet->HitWallEffect();
        bullet->Despawn(/*interrupt=*/true);
        return true;
    }
    auto* bullet = object.GetComponent<EntityBullet>();
    if (!bullet || !bullet->shooting() || !IsHostile(bullet->Side()))
        return false;
    bullet->Release();
    return true;
}

void SkillBulletBaseView::SetTrailsEnabled(bool enabled) {
    for (const Handle<TrailRenderer>& trail : m_TrailRenderer)
        if (trail)
            trail->SetEnabled(enabled);
}
