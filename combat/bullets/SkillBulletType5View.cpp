/*
 * Casts a whole line at once instead of flying. Strike casts from m_StartPosition, again from each
 * wall that turns the line, and then draws a segment between neighbouring points of
 * m_LinePosition. TriggerTestInternal deals the hits of one cast and adds the point where it
 * stops. In the Jumps mode a hit also starts a timer, after which CatapultBullet strikes anew from
 * the hit point. Hits can end the bullet during a cast, so nothing is drawn or scheduled before
 * the Flight has been asked.
 */
#include "combat/bullets/SkillBulletType5View.h"

#include "battle/entities/Entity.h"
#include "combat/bullets/BulletPhysics.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "engine/animation/Animation.h"
#include "engine/effects/LineRenderer.h"
#include "framework/timers/TimersManager.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// The values of the column `HitEnemyResult`; with any other the line stops at its first victim for good.
enum EnemyResult { Jumps = 0, Pierces = 1 };
constexpr std::size_t ChainNumbers = 3;

} // namespace

SkillBulletType5View::Segment::Segment(SceneObject& object)
    : Object(&object), Animation(object.GetComponent<Engine::Animation>()) {
    std::vector<LineRenderer*> renderers;
    object.GetComponentsInChildren(renderers);
    for (LineRenderer* renderer : renderers)
        Lines.push_back({renderer, {}});
}

void SkillBulletType5View::Segment::Draw(Vec3 from, Vec3 to, const SkillBulletType5BusinessData& row) {
    for (Line& line : Lines) {
        LineRenderer& renderer = *line.Renderer;
        renderer.SetPoints(std::array{from, to});
        if (row.OrChange <= 0)
            continue;
        const auto widthTo = [&](float width) {
            return Tween::Property(renderer, &LineRenderer::WidthMultiplier, &LineRenderer::SetWidthMultiplier, width,
                                   row.OrChange);
        };
        // An older pulse would go on driving the same width, so it is ended first. The new one
        // takes OrChange to reach Width and as long again to return to 0: 0.1 makes a flash of 0.2
        // seconds.
        line.Pulse.Kill();
        line.Pulse = Tween::Sequence().Append(widthTo(row.Width)).Append(widthTo(0));
    }
    if (Animation) {
        Animation->Rewind();
        Animation->Play();
    }
}

void SkillBulletType5View::Segment::Hide() {
    for (const Line& line : Lines) {
        line.Pulse.Kill();
        line.Renderer->SetPointCount(0);
    }
    if (Animation)
        Animation->Rewind();
}

bool SkillBulletType5View::OnInit() {
    m_BulletData = Tables::Row<SkillBulletType5BusinessDataList>(m_CommonData->ID);
    if (!m_BulletData)
        return false;
    m_StartPosition = GetTransform().Position();
    m_WallBounceIndex = 0;
    m_HitWall = false;
    ReadChain(m_BulletData->CatapultNum, ChainNumbers);
    m_HitMask = BulletPhysics::HitMask(m_BulletData->HitWallResult == 1, m_BulletData->HitBarrierResult == 1);
    // The bullet's own object becomes the first segment once and stays so for later uses. Strike
    // and DrawSegments rely on the list not being empty.
    if (m_Segments.empty())
        m_Segments.emplace_back(GetObject());
    Strike(GetTransform().Forward());
    return true;
}

void SkillBulletType5View::OnDespawn() {
    // A jump that is still waiting would otherwise strike after the bullet has ended.
    m_NextJump.Cancel();
    for (Segment& segment : m_Segments)
        segment.Hide();
}

void SkillBulletType5View::Strike(Vec3 direction) {
    const Flight flight = ThisFlight();
    // A new strike may need fewer segments than the last one, and the copies left over would still
    // show the old line.
    for (Segment& copy : std::span(m_Segments).subspan(1))
        copy.Hide();
    m_LinePosition.assign(1, m_StartPosition);
    // Each rebound uses up one of ReboundNum, so 2 allows up to three casts. The count goes back
    // to 0 only in OnInit, which makes all jumps of the bullet share it.
    while (const auto wall = TriggerTestInternal(direction)) {
        m_StartPosition = wall->Point;
        direction = BulletPhysics::ReflectLevel(direction, wall->Normal);
        ++m_WallBounceIndex;
    }
    if (flight.IsOver())
        return;
    // Only a line that hasn't stopped on anything since the start gets a free end.
    if (!m_HitWall)
        m_LinePosition.push_back(PointAhead(static_cast<float>(m_BulletData->MaxLength)));
    DrawSegments();
}

std::optional<RaycastHit> SkillBulletType5View::TriggerTestInternal(Vec3 direction) {
    const Flight flight = ThisFlight();
    const SkillBulletType5BusinessData& row = *m_BulletData;
    const bool pierces = row.HitEnemyResult == Pierces;
    CastWithBackStep(m_StartPosition, direction, BackDistance + static_cast<float>(row.MaxLength),
                     /*isFirstSegment=*/m_WallBounceIndex == 0 && m_CatapultIndex == 0);
    for (const RaycastHit& hit : m_RaycastHit) {
        const Collider* other = hit.Collider.Get();
        if (!other || !other->GetObject().ActiveInHierarchy()) // an earlier hit took it away
            continue;
        Entity* victim = Entity::Of(other);
        const bool isWall = !victim && BulletPhysics::IsTerrain(*other);
        // A wall stops the line in every mode, a victim in every mode but Pierces.
        const bool stops = isWall || !pierces;
        // The point is added before the hit is dealt, as the damage may end the bullet.
        if (stops) {
            m_HitWall = true;
            m_LinePosition.push_back(hit.Point);
        }
        if (victim)
            OnHitEntity(*victim, hit);
        if (isWall && pierces)
            HitEffect(m_CommonData->WallHitRes, hit.Point);
        // Answering the wall makes Strike cast again from there; with no rebounds left the line
        // ends at it.
        if (isWall && m_WallBounceIndex < row.ReboundNum)
            return hit;
        if (stops || flight.IsOver())
            break;
    }
    return std::nullopt;
}

void SkillBulletType5View::OnHitEntity(Entity& victim, const RaycastHit& hit) {
    const Flight flight = ThisFlight();
    const SkillBulletType5BusinessData& row = *m_BulletData;
    HitEffect(row.HitRes, BulletPhysics::ContactPoint(hit, GetTransform()));
    HitEffect(row.CenterHitRes, {}, {}, &victim.CenterOrSelf());
    // Noted before the damage, after which the victim may be gone.
    m_HitEntitys.push_back({&victim, hit.Point, victim.CenterOrSelf().Position()});
    DamageTarget(victim, {.Sound = row.HitSound, .MoveId = row.HitMoveID, .DamageId = row.DmgID});
    if (flight.IsOver() || row.HitEnemyResult != Jumps || m_CatapultIndex >= m_CatapultCount)
        return;
    // In the Jumps mode the cast stops at this victim, so its start is no longer needed and can
    // become the start of the next strike.
    m_StartPosition = hit.Point;
    // A timer of 0 seconds would never fire, and the chain would silently end here.
    const float delay = std::max(row.CatapultNum[2] * GameConst::MilliValue, std::numeric_limits<float>::min());
    // The third number of CatapultNum counts thousandths of a second: 150 waits 0.15 seconds.
    m_NextJump = TimersManager::Delay(*this, delay, {this, &SkillBulletType5View::CatapultBullet});
}

void SkillBulletType5View::CatapultBullet() {
    const Entity* next = FindNextEnemy(m_StartPosition, Foes, /*wallsHide=*/true);
    // With no foe to go to the chain ends here, and no jump is counted.
    if (!next)
        return;
    ++m_CatapultIndex;
    Strike(ZorTransformExtention::DirectionXZ(m_StartPosition, next->GetTransform().Position()));
}

void SkillBulletType5View::DrawSegments() {
    if (m_Segments[0].Lines.empty())
        return;
    // Copies first, so that none inherits a line that is drawn already.
    while (m_Segments.size() + 1 < m_LinePosition.size())
        m_Segments.emplace_back(CopyForSegment());
    // Points are one more than segments: four points need three, so the loop above adds two copies
    // to the bullet's own object. Adding 1 to the index, rather than taking 1 from the size, keeps
    // an empty list from wrapping round.
    for (std::size_t i = 0; i + 1 < m_LinePosition.size(); ++i)
        m_Segments[i].Draw(m_LinePosition[i], m_LinePosition[i + 1], *m_BulletData);
}

SceneObject& SkillBulletType5View::CopyForSegment() {
    // The earlier copies, and bullets on its bones, hang below the object: they step aside so as not to be copied.
    std::vector<Transform*> guests;
    GetObject().GetComponentsInChildren(guests, /*includeInactive=*/true);
    // Keeps as guests the pooled objects and the earlier copies. The bullet's own parts stay in
    // place, because the copy needs them.
    std::erase_if(guests, [this](const Transform* part) {
        const SceneObject* object = &part->GetObject();
        const auto isCopy = [&](const Segment& segment) { return segment.Object.Get() == object; };
        return object == &GetObject() || !(object->IsPoolInstance() || std::ranges::any_of(m_Segments, isCopy));
    });
    std::vector<Transform*> homes;
    // Each parent is noted before its guest moves, and the two lists keep the same order, so
    // everything finds its way back. Without keeping the world placement, local positions stay
    // untouched on both moves.
    for (Transform* guest : guests) {
        homes.push_back(guest->Parent());
        guest->SetParent(nullptr, /*keepWorldPlacement=*/false);
    }
    SceneObject& copy = GetObject().Instantiate();
    for (std::size_t i = 0; i < guests.size(); ++i)
        guests[i]->SetParent(homes[i], /*keepWorldPlacement=*/false);
    // The copy is there to show a segment and must not act as a second bullet.
    StripToLooks(copy);
    return copy;
}
