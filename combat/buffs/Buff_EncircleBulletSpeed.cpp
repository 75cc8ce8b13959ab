#include "combat/buffs/Buff_EncircleBulletSpeed.h"

#include "battle/entities/Entity.h"

using namespace Engine;
using namespace LumoFramework;

void Buff_EncircleBulletSpeed::OnStart() {
    const float radius = GameConst::MilliValue * static_cast<float>(m_Value1);
    m_Radius = static_cast<float>(RoundToInt(radius * 10.0) / 10.0);
    m_SpeedRate = 0;
    OnOverlay();
}

void Buff_EncircleBulletSpeed::OnOverlay() {
    m_SpeedRate += m_Value2;
    m_Owner->AddEncircleBulletSpeed(m_Radius, m_Value2);
}

void Buff_EncircleBulletSpeed::OnClear() {
    m_Owner->AddEncircleBulletSpeed(m_Radius, -m_SpeedRate);
}
