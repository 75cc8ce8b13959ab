#include "combat/buffs/ShieldBuffs.h"

#include "battle/entities/Entity.h"
#include "battle/state/BattleCommandEvent.h"
#include "battle/state/BattleManager.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/damage/DamageResult.h"
#include "combat/damage/Saturating.h"
#include "framework/commands/CommandChannel.h"
#include "presentation/field/HealthViewBase.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// The one of its kind that the next hit meets.
template <class Shield>
const Shield* ShieldOn(const Entity& owner) {
    const BuffSystem* buffs = owner.GetBuffSystem();
    if (!buffs)
        return nullptr;
    for (const auto& buff : buffs->Buffs())
        if (buff->EffectKind() == Shield::Kind && !buff->NeedRemove)
            return static_cast<const Shield*>(buff.get());
    return nullptr;
}

/// The end of a shield has just cleared the bar.
void ShowOtherShield(const Entity& owner) {
    HealthViewBase* bar = owner.healthView.Get();
    if (!bar)
        return;
    if (const auto* shield = ShieldOn<Buff_Shield>(owner))
        bar->UpdateShieldUI(shield->MResistDamage());
    else if (const auto* limitShield = ShieldOn<Buff_LimitShield>(owner))
        bar->UpdateLimitShieldUI(limitShield->FullResistValue, limitShield->CurResistValue());
}

} // namespace

void Buff_Shield::OnStart() {
    m_ResistDamage = 0;
    m_RemoveOnEnterNextLevel = m_Value3 == 1;
    if (m_RemoveOnEnterNextLevel) {
        m_Level = Battle().CurrentLevel();
        Events().AddListener(BattleCommandEvent::EnterNewLevel, {this, &Buff_Shield::OnEnterNewLevel});
    }
    OnOverlay();
}

void Buff_Shield::OnOverlay() {
    enum { OfCasterAttack, OfCasterHealth, Points };
    const Entity* caster = m_Spellcaster.Get();
    std::int64_t gain = 0;
    if (m_Value1 == Points)
        gain = m_Value2;
    else if (m_Value1 == OfCasterHealth && caster)
        gain = PerMilleOf(caster->AttributeData.TotalHp(), m_Value2);
    else if (m_Value1 == OfCasterAttack && caster)
        gain = PerMilleOf(caster->AttributeData.TotalAtk(), m_Value2);
    m_ResistDamage = SaturatingSum(m_ResistDamage, gain);

    if (HealthViewBase* bar = m_Owner->healthView.Get()) {
        bar->UpdateShieldUI(m_ResistDamage);
        Events().Dispatch(BattleCommandEvent::AddShield, m_Owner);
    }
}

std::int64_t Buff_Shield::Resist(std::int64_t damage) {
    if (NeedRemove)
        return damage;
    m_ResistDamage = SaturatingSum(m_ResistDamage, -damage);
    if (m_Owner->healthView)
        m_Owner->healthView->UpdateShieldUI(m_ResistDamage);
    if (m_ResistDamage > 0)
        return 0;
    NeedRemove = true;
    return SaturatingProduct(m_ResistDamage, -1);
}

void Buff_Shield::OnEnterNewLevel() {
    if (Battle().CurrentLevel() != m_Level)
        NeedRemove = true;
}

void Buff_Shield::OnClear() {
    if (m_Owner->healthView)
        m_Owner->healthView->UpdateShieldUI(0);
    ShowOtherShield(*m_Owner);
    Events().Dispatch(BattleCommandEvent::RemoveShield, m_Owner);
    if (m_RemoveOnEnterNextLevel)
        Events().RemoveListener(BattleCommandEvent::EnterNewLevel, {this, &Buff_Shield::OnEnterNewLevel});
}

void Buff_LimitShield::OnStart() {
    FullResistValue = m_ResistValue = 0;
    OnOverlay();
    m_Owner->SetShieldMeshMaterials();
}

void Buff_LimitShield::OnOverlay() {
    FullResistValue += m_Value1;
    m_ResistValue += m_Value1;
    ShowPoints();
}

bool Buff_LimitShield::Resist(DamageResult& result) {
    if (NeedRemove)
        return false;
    const int price = result.EleType == EleType::Flame ? m_Value3 : m_Value2;
    m_ResistValue -= price;
    result.Damage = price;
    ShowPoints();
    NeedRemove = m_ResistValue <= 0;
    return true;
}

void Buff_LimitShield::OnClear() {
    if (!ShieldOn<Buff_LimitShield>(*m_Owner))
        m_Owner->ResetMeshMaterials();
    m_ResistValue = 0;
    ShowPoints();
    FullResistValue = 0;
    ShowOtherShield(*m_Owner);
}

void Buff_LimitShield::ShowPoints() const {
    if (m_Owner->healthView)
        m_Owner->healthView->UpdateLimitShieldUI(FullResistValue, m_ResistValue);
}
