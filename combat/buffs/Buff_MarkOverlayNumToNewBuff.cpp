#include "combat/buffs/Buff_MarkOverlayNumToNewBuff.h"

#include "battle/entities/Entity.h"
#include "combat/buffs/BuffSystem.h"

void Buff_MarkOverlayNumToNewBuff::OnStart() {
    OnOverlay();
}

void Buff_MarkOverlayNumToNewBuff::OnOverlay() {
    if (NeedRemove || OverlayNum() < m_Value1)
        return;
    NeedRemove = true;
    m_Owner->GetBuffSystem()->AttachBuff(m_Value2, m_Owner);
}
