#include "combat/buffs/PeriodicBuffs.h"

#include "battle/entities/Entity.h"
#include "battle/world/CommonUtility.h"

using namespace LumoFramework;

void Buff_ChangeHp::FollowCaster() {
    if (const Entity* caster = m_Spellcaster.Get())
        m_CasterAttributes = caster->AttributeData;
}

void Buff_ChangeHp::OnTrigger() {
    FollowCaster();
    CommonUtility::PerformDamage(m_Spellcaster.Get(), m_CasterAttributes, *m_Owner, /*damageId=*/m_Value1,
                                 /*hittedAngle=*/0, /*fromBuff=*/true, /*multiple=*/OverlayNum());
}

void Buff_ChangeMp::OnStart() {
    m_Mp = 0;
    OnOverlay();
}

void Buff_ChangeMp::OnOverlay() {
    enum { OfFullEnergy, Points };
    if (m_Value1 == Points)
        m_Mp += static_cast<float>(m_Value2);
    else if (m_Value1 == OfFullEnergy)
        m_Mp += m_Owner->FullEnergy() * static_cast<float>(m_Value2) * GameConst::MilliValue;
}

void Buff_ChangeMp::OnTrigger() {
    m_Owner->AddSkillEnergy(m_Mp, /*forceAdd=*/true, /*isBuff=*/true);
}
