#include "combat/buffs/GuardBuffs.h"

#include "battle/entities/Entity.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/damage/EntityHealth.h"
#include "combat/damage/Saturating.h"
#include "combat/skills/SkillSeconds.h"
#include "engine/core/Assert.h"
#include "engine/core/Time.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/util/ScopeExit.h"
#include "framework/util/ViewConst.h"

#include <algorithm>
#include <cmath>

using namespace Engine;
using namespace LumoFramework;

namespace {

enum ReboundMode { OfCasterAttack = 1, OfOwnerAttack, OfHit };

/// A game time from which every cool-down is over.
constexpr float LongAgo = -999;

} // namespace

void Buff_DamageImmune::OnStart() {
    m_ImmuneIndex = 0;
    m_ImmuneCount = m_Value2;
}

bool Buff_DamageImmune::Immune() {
    if (NeedRemove)
        return false;
    if (m_ImmuneCount >= 0)
        NeedRemove = ++m_ImmuneIndex >= m_ImmuneCount;
    return true;
}

void Buff_ReboundDamange::OnStart() {
    ReboundDamage = 0;
    m_ReboundTimer = LongAgo;
    m_ReboundTime = SkillSeconds(m_Value3);
    OnOverlay();
}

void Buff_ReboundDamange::OnOverlay() {
    const Entity* source = nullptr;
    if (m_Value1 == OfOwnerAttack)
        source = m_Owner;
    else if (m_Value1 == OfCasterAttack)
        source = m_Spellcaster.Get();
    if (source)
        ReboundDamage = SaturatingSum(ReboundDamage, PerMilleOf(source->AttributeData.TotalAtk(), m_Value2));
}

void Buff_ReboundDamange::Rebound(Entity& attacker, const DamageResult& result) {
    if (NeedRemove || !IsTimeUp(m_ReboundTimer + m_ReboundTime - Time::GameTime()))
        return;
    const std::int64_t damage = m_Value1 == OfHit ? PerMilleOf(result.Damage, m_Value2) : ReboundDamage;
    if (m_UnderWay && damage >= *m_UnderWay)
        return;
    m_ReboundTimer = Time::GameTime();
    ReboundDamage = damage;

    SpawnFromPool({.Name = ViewConst::prefab_Effect_Common_ReboundDamage, .Parent = &attacker.CenterOrSelf()});
    EntityHealth* health = attacker.GetEntityHealth();
    if (!health)
        return;
    const ScopeExit applied([this, outer = std::exchange(m_UnderWay, damage)] { m_UnderWay = outer; });
    DamageResult rebound(damage);
    rebound.FromBuff = true;
    health->ApplyDamage(m_Owner, rebound, /*hittedAngle=*/0);
}

void Buff_ShareDamage::OnStart() {
    m_SharePersent = 0;
    OnOverlay();
}

void Buff_ShareDamage::OnOverlay() {
    m_SharePersent += GameConst::MilliValue * static_cast<float>(m_Value1);
}

std::int64_t Buff_ShareDamage::ShareDamage(const DamageResult& result) const {
    if (NeedRemove)
        return 0;
    return std::min(RoundToInt64(std::floor(m_SharePersent * static_cast<float>(result.Damage))), result.Damage);
}

std::int64_t Buff_SaveLife::Resist(std::int64_t damage) {
    if (NeedRemove)
        return damage;
    TARN_ASSERT(damage >= m_Owner->GetEntityHealth()->CurHP(), damage, m_Owner);
    m_Owner->GetBuffSystem()->AddNeedAddBuff(m_Value1, m_Owner);
    NeedRemove = true;
    return m_Owner->GetEntityHealth()->CurHP() - 1;
}
