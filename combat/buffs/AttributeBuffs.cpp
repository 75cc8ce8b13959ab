/*
 * Holds the two buffs that change an attribute of their bearer and undo the change when they end.
 * Both keep a running total over their layers, so that the end can subtract all of it at once.
 * Where the attribute is full health or its rate, current health is moved too, as damage without
 * an attacker whose negative amount heals. The plain buff adds a fixed amount, the conditional one
 * an amount worked out once at its start.
 */
#include "combat/buffs/AttributeBuffs.h"

#include "battle/entities/HeroEntity.h"
#include "battle/state/BattleManager.h"
#include "combat/attributes/AttributeConst.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/buffs/ShieldBuffs.h"
#include "combat/damage/EntityHealth.h"
#include "combat/damage/Saturating.h"
#include "combat/roguelike/RoguelikeSkillSystem.h"
#include "presentation/field/HealthViewBase.h"

#include <algorithm>

using namespace Engine;
using namespace LumoFramework;

namespace {

bool RaisesHealth(int attribute) {
    return attribute == AttributeConst::Hp || attribute == AttributeConst::HpRate;
}

void ApplyOwnDamage(Entity& owner, std::int64_t damage) {
    DamageResult result(damage);
    result.FromBuff = true;
    if (EntityHealth* health = owner.GetEntityHealth())
        health->ApplyDamage(/*attacker=*/nullptr, result, /*hittedAngle=*/0);
}

// A shield already marked for removal counts as gone, so the bar then shows plain health.
void RefreshBar(const Entity& owner) {
    HealthViewBase* bar = owner.healthView.Get();
    if (!bar)
        return;
    if (const auto* shield = owner.GetBuffSystem()->GetBuffByType<Buff_Shield>(); shield && !shield->NeedRemove)
        bar->UpdateShieldUI(shield->MResistDamage());
    else
        bar->UpdateUI();
}

} // namespace

void Buff_Attribute::OnStart() {
    m_TotalValue = 0;
    OnOverlay();
}

void Buff_Attribute::OnOverlay() {
    const int attribute = m_Value1;
    const int value = m_Value2;
    AttributeBaseData& attributes = m_Owner->AttributeData;
    // Taken before the change, because a rate bonus heals by the growth of the total: from 1000 to
    // 1100 the damage is -100.
    const std::int64_t fullBefore = attributes.TotalHp();
    attributes.AddAttributeValue(attribute, value);
    // The books are complete before any damage is dealt, since that call may end this buff.
    m_TotalValue += value;

    if (!RaisesHealth(attribute))
        return;
    if (value <= 0)
        RefreshBar(*m_Owner);
    else
        ApplyOwnDamage(*m_Owner, attribute == AttributeConst::Hp ? -value : fullBefore - attributes.TotalHp());
}

void Buff_Attribute::OnClear() {
    m_Owner->AttributeData.AddAttributeValue(m_Value1, -m_TotalValue);
    if (RaisesHealth(m_Value1) && m_Owner->healthView)
        m_Owner->healthView->UpdateUI();
}

void Buff_ConditionAttribute::OnStart() {
    m_TotalValue = 0;
    // With base attack 2000 and a factor of 150 the amount is 2000 x 0.001 x 150 = 300; a most of
    // 200 cuts it to 200. Later layers add this same amount, even if the source has changed.
    const std::int64_t value = RoundToInt64(Source() * GameConst::MilliValue * static_cast<float>(m_Value3));
    m_AddValue = std::min<std::int64_t>(value, m_Value4);
    OnOverlay();
}

float Buff_ConditionAttribute::Source() const {
    enum { BaseHp = 1, BaseAtk, HealthLost, Gold, LearnedSkills };
    switch (m_Value2) {
    case BaseHp: return static_cast<float>(m_Owner->AttributeData.Hp);
    case BaseAtk: return static_cast<float>(m_Owner->AttributeData.Atk);
    case HealthLost: return m_Owner->GetEntityHealth() ? 1 - m_Owner->GetEntityHealth()->HPRatio() : 0;
    case Gold: return static_cast<float>(Battle().CurGold());
    case LearnedSkills: {
        const auto* hero = dynamic_cast<const HeroEntity*>(m_Owner);
        return hero && hero->RoguelikeSystem ? static_cast<float>(hero->RoguelikeSystem->LearnedRLCount()) : 0;
    }
    // An unknown source counts as 0.
    default: return 0;
    }
}

std::int64_t Buff_ConditionAttribute::HealthFor(std::int64_t value) const {
    if (m_Value1 == AttributeConst::Hp)
        return value;
    // A rate counts against base health alone: 100 per mille of 5000 are 500 points. The product
    // saturates instead of overflowing.
    const std::int64_t product = SaturatingProduct(m_Owner->AttributeData.Hp, value);
    return RoundToInt64(GameConst::MilliValue * static_cast<float>(product));
}

void Buff_ConditionAttribute::OnOverlay() {
    m_Owner->AttributeData.AddAttributeValue(m_Value1, m_AddValue);
    m_TotalValue += m_AddValue;
    if (RaisesHealth(m_Value1))
        ApplyOwnDamage(*m_Owner, -HealthFor(m_AddValue));
}

void Buff_ConditionAttribute::OnClear() {
    m_Owner->AttributeData.AddAttributeValue(m_Value1, -m_TotalValue);
    const EntityHealth* health = m_Owner->GetEntityHealth();
    if (!health || !RaisesHealth(m_Value1))
        return;
    // Taking the healing back leaves at least 1 point: with 300 left and 500 to take, the damage
    // is 299. The lower bound of 0 keeps a negative total from healing.
    const std::int64_t survivable = health->CurHP() - 1;
    ApplyOwnDamage(*m_Owner, std::max<std::int64_t>(0, std::min(HealthFor(m_TotalValue), survivable)));
}
