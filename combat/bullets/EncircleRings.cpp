/*
 * Keeps the bullets around one entity evenly spaced, with a ring for each radius. Add and Remove
 * change the member list and then call Spread, which places the whole ring anew around the owner's
 * center. Radii are compared exactly, and the one noted in Add decides the ring from then on.
 */
#include "combat/bullets/EncircleRings.h"

#include "battle/entities/Entity.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/buffs/Buff_EncircleBulletSpeed.h"
#include "combat/bullets/SkillBulletType4View.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "tables/lookups/BulletLookups.h"

#include <algorithm>

using namespace Engine;

void EncircleRings::Add(SkillBulletType4View& bullet) {
    const float radius = bullet.BulletData()->Radius;
    m_Members.push_back({&bullet, radius});
    if (const BuffSystem* buffs = m_Owner.GetBuffSystem())
        if (const auto* buff = buffs->GetBuffByType<Buff_EncircleBulletSpeed>(); buff && buff->GetRadius() == radius)
            bullet.AddBulletSpeedRate(buff->GetSpeedRate());
    Spread(radius);
}

void EncircleRings::Remove(SkillBulletType4View& bullet) {
    const auto member = std::ranges::find(m_Members, &bullet, [](const Member& each) { return each.Bullet.Get(); });
    if (member == m_Members.end())
        return;
    // Copied first, because erasing ends the iterator, and Spread must count the ring without this
    // bullet.
    const float radius = member->Radius;
    m_Members.erase(member);
    Spread(radius);
}

void EncircleRings::AddSpeed(float radius, int speedRate) {
    for (const Member& member : m_Members)
        if (member.Radius == radius && member.Bullet)
            member.Bullet->AddBulletSpeedRate(speedRate);
}

void EncircleRings::Clear() {
    // Each member leaves the list before its bullet ends, so a Remove called from Despawn finds
    // nothing and spreads nothing. Looking at the back anew each time also bears changes to the
    // list meanwhile.
    while (!m_Members.empty()) {
        SkillBulletType4View* bullet = m_Members.back().Bullet.Get();
        m_Members.pop_back();
        if (bullet)
            bullet->Despawn(/*interrupt=*/true);
    }
}

void EncircleRings::Spread(float radius) {
    // Destroyed bullets must go first: they would take up a place in the ring, and the loop below
    // uses the handles unchecked.
    std::erase_if(m_Members, [](const Member& member) { return !member.Bullet; });
    const auto count = static_cast<float>(std::ranges::count(m_Members, radius, &Member::Radius));
    const Vec3 center = m_Owner.CenterOrSelf().Position();
    float index = 0;
    for (const Member& member : m_Members) {
        if (member.Radius != radius)
            continue;
        Transform& bullet = member.Bullet->GetTransform();
        // Four bullets stand at 0, 90, 180 and 270 degrees. The turn comes first, as the position
        // is taken from the new forward.
        ZorTransformExtention::SetLocalEulerAnglesY(bullet, 360 / count * index++);
        bullet.SetPosition(center + bullet.Forward() * radius);
    }
}
