/*
 * While it is on, casts a beam from the bullet's transform in each fixed step, draws it and hurts
 * those it meets. The order within a step matters: the cast fills `m_LinePosition` and
 * `m_HitEntitys`, then the drawing reads the points and the damage reads the victims.
 * `CheckTrigger` and `HitTarget` call each other to lengthen the chain. Damage comes last but for
 * the countdown, because it can end the flight, after which the step must leave the bullet's state
 * alone.
 */
#include "combat/bullets/SkillBulletType6View.h"

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/world/GameNode.h"
#include "combat/bullets/BulletPhysics.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "combat/skills/AbilitySystem.h"
#include "engine/core/Time.h"
#include "engine/effects/LineRenderer.h"
#include "framework/pools/SpawnFromPool.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"

using namespace Engine;

bool SkillBulletType6View::OnInit() {
    m_BulletData = Tables::Row<SkillBulletType6BusinessDataList>(m_CommonData->ID);
    if (!m_BulletData)
        return false;
    m_DamageInterval = 0;
    // A pooled bullet still has its line and the copies from earlier flights, so the search is
    // made only while the list is empty.
    if (m_Lines.empty())
        if (auto* line = GetObject().GetComponentInChildren<LineRenderer>())
            m_Lines.emplace_back(line);
    HideLines();
    ReadChain(m_BulletData->CatapultNum, /*expectedSize=*/2);
    m_HitMask = BulletPhysics::HitMask(/*passesEdges=*/false, m_BulletData->HitBarrierResult == 1);
    return true;
}

void SkillBulletType6View::SwitchOff() {
    m_HitWallEffect.Despawn();
    HideLines();
}

void SkillBulletType6View::OnFixedUpdate(float deltaTime) {
    // A hero's beam is switched off while `AttackingEnemy` denies: such a step has no cast, no
    // damage and no countdown. Other sides skip this test.
    if (Entity* owner = Owner(); owner && Side() == EntityType::Hero && !owner->AttackingEnemy()) {
        SwitchOff();
        if (AbilitySystem* abilities = owner->GetAbilitySystem())
            abilities->StopNormalAbility(owner->NormalSkillLevel);
        return;
    }
    TriggerTestInternal();
    UpdateLinePoints();
    if (IsTimeUp(m_DamageInterval)) {
        const Flight flight = ThisFlight();
        DamageChain();
        if (flight.IsOver())
            return;
        // The attack speed serves as the seconds between two hits. This step's time comes off at
        // once: 0.5 with a step of 0.02 leaves 0.48.
        m_DamageInterval = m_Origin.Attributes.TotalAttackSpeed();
    }
    if (m_DamageInterval > 0)
        m_DamageInterval -= deltaTime;
}

void SkillBulletType6View::TriggerTestInternal() {
    m_HitEntitys.clear();
    m_CatapultIndex = 0;
    // The chain starts at the bullet itself, so two segments make three points.
    m_LinePosition.assign(1, GetTransform().Position());
    CheckTrigger(GetTransform().Position(), GetTargetDir());
}

Vec3 SkillBulletType6View::GetTargetDir() const {
    const Entity* target = Target();
    if (!target || m_BulletData->LinkTarget != 1)
        return GetTransform().Forward();
    return ZorTransformExtention::DirectionXZ(GetTransform().Position(), target->GetTransform().Position());
}

void SkillBulletType6View::CheckTrigger(Vec3 startPos, Vec3 direction) {
    CastWithBackStep(startPos, direction, m_BulletData->Length, /*isFirstSegment=*/m_CatapultIndex == 0);
    // Those already hit are passed over. A chained segment starts on its last victim and would
    // otherwise end there at once.
    const auto hit =
        BulletPhysics::Nearest(m_RaycastHit, [this](const Collider& other) { return WasHit(Entity::Of(&other)); });
    const bool touchesWall = hit && BulletPhysics::IsTerrain(*hit->Collider);
    // Later segments come through here too, so the last one cast decides: sparks hidden by a
    // segment that met a victim are shown again by `TouchWall` if the next one ends at a wall.
    if (Transform* sparks = m_HitWallEffect.Get(); sparks && !touchesWall)
        sparks->GetObject().SetActive(false);
    if (!hit)
        return m_LinePosition.push_back(PointAhead(m_BulletData->Length));
    if (Entity* entity = Entity::Of(hit->Collider.Get())) {
        if (IsTargetKind(*entity))
            HitTarget(*entity, hit->Point);
    } else if (touchesWall) {
        TouchWall(hit->Point);
    }
}

bool SkillBulletType6View::IsTargetKind(const Entity& entity) const {
    switch (m_BulletData->HitTargetKind) {
    case MainHero: return &entity == GameNode::HeroEntityScript();
    case Caster: return &entity == Owner();
    case Friends: return EntityManager::GetRelation(Side(), entity.GetEntityType()) == RelationType::Friendly;
    case Foes: return IsHostile(entity.GetEntityType());
    default: return false;
    }
}

void SkillBulletType6View::HitTarget(Entity& victim, Vec3 point) {
    const Vec3 center = victim.CenterOrSelf().Position();
    // The line is drawn to the victim's center, but the next segment is cast from the point that
    // was hit.
    m_LinePosition.push_back(center);
    m_HitEntitys.push_back({&victim, point, center});
    // The index starts at 0, so a count of 2 allows three victims: the first at index 0, the
    // second at 1, the third at 2, where the chain stops.
    if (m_CatapultIndex >= m_CatapultCount)
        return;
    const SkillBulletType6BusinessData& row = *m_BulletData;
    if (const Entity* next = FindNextEnemy(point, row.HitTargetKind, /*wallsHide=*/row.HitBarrierResult == 0)) {
        // Raised before the cast, which takes index 0 to mean the first segment.
        ++m_CatapultIndex;
        CheckTrigger(point, ZorTransformExtention::DirectionXZ(point, next->GetTransform().Position()));
    }
}

void SkillBulletType6View::TouchWall(Vec3 point) {
    m_LinePosition.push_back(point);
    Transform* sparks = m_HitWallEffect.Get();
    if (!sparks)
        return m_HitWallEffect.Spawn({.Name = m_BulletData->BarrierHitRes, .Position = point});
    // `CheckTrigger` switches the sparks off but keeps them, so a later touch must switch them on
    // again as well as move them.
    sparks->GetObject().SetActive(true);
    sparks->SetPosition(point);
}

void SkillBulletType6View::UpdateLinePoints() {
    if (m_Lines.empty())
        return;
    // Lines beyond this step's segments would otherwise go on showing older points.
    HideLines();
    // Segment i joins points i and i + 1. As i grows by one, a single copy per pass is enough to
    // keep `m_Lines` long enough.
    for (std::size_t i = 0; i + 1 < m_LinePosition.size(); ++i) {
        if (i == m_Lines.size())
            m_Lines.emplace_back(&CopyLine());
        LineRenderer& line = *m_Lines[i];
        line.SetStartWidth(m_BulletData->Width);
        line.SetEndWidth(m_BulletData->Width);
        line.SetPoints(std::span(m_LinePosition).subspan(i, 2));
    }
}

LineRenderer& SkillBulletType6View::CopyLine() {
    const SceneObject& original = m_Lines[0]->GetObject();
    if (&original != &GetObject())
        return *original.Instantiate(original.GetTransform().Parent()).GetComponent<LineRenderer>();
    // The line is on the root, whose copy would be a second bullet: keep only the line, below the root.
    SceneObject& copy = original.Instantiate();
    // The children must go at once: the loop tests their count, and with a delayed removal it
    // would not end.
    while (copy.GetTransform().ChildCount() > 0)
        copy.GetTransform().GetChild(0).GetObject().DestroyNow();
    StripToLooks(copy);
    return *copy.GetComponent<LineRenderer>();
}

void SkillBulletType6View::HideLines() {
    for (const Handle<LineRenderer>& line : m_Lines)
        line->SetPointCount(0);
}

void SkillBulletType6View::DamageChain() {
    const Flight flight = ThisFlight();
    const SkillBulletType6BusinessData& row = *m_BulletData;
    for (const Victim& link : m_HitEntitys) {
        Entity* victim = link.Who.Get();
        // A hit on an earlier link can have removed this victim since the cast.
        if (!victim)
            continue;
        HitEffect(row.HitRes, link.Point);
        HitEffect(row.CenterHitRes, victim->CenterOrSelf().Position());
        DamageTarget(*victim, {.Sound = row.HitSound, .MoveId = row.HitMoveID, .DamageId = row.DmgID});
        // The list belongs to the bullet, so the walk must not go on once the hit has ended this
        // flight.
        if (flight.IsOver())
            return;
    }
}
