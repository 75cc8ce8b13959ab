/*
 * Keeps two end times, one for collisions and one for all other hits. A hit that finds its window
 * over is let through and opens the next one.
 */
#include "combat/damage/HeroEntityHealth.h"

#include "engine/core/Time.h"
#include "tables/Tables.h"

#include <algorithm>

using namespace Engine;

namespace {

constexpr int ProtectTimeRow = 209;
constexpr float SecondsSafeAfterReborn = 0.2f;

} // namespace

HeroEntityHealth::HeroEntityHealth(Entity& owner)
    : EntityHealth(owner), m_ProtectTime(Tables::GlobalFloat(ProtectTimeRow)) {}

void HeroEntityHealth::Reborn() {
    EntityHealth::Reborn();
    const double safeUntil = Time::GameTime() + SecondsSafeAfterReborn;
    // Takes the later end, so a window with a second left is not cut to 0.2 s.
    m_NextHitTime = std::max(m_NextHitTime, safeUntil);
    m_NextPengzhuangHitTime = std::max(m_NextPengzhuangHitTime, safeUntil);
}

bool HeroEntityHealth::InProtectTime(DamageType damageType) {
    // A reference, so that the write below moves the very window that was tested.
    double& windowEnd = damageType == DamageType::Collision ? m_NextPengzhuangHitTime : m_NextHitTime;
    if (!IsTimeUp(windowEnd - Time::GameTime()))
        return true;
    windowEnd = Time::GameTime() + m_ProtectTime;
    return false;
}
