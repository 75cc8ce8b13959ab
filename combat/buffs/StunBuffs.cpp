#include "combat/buffs/StunBuffs.h"

#include "battle/entities/Entity.h"
#include "combat/buffs/BuffSystem.h"

#include <ranges>

void StunBuff::OnStart() {
    m_Owner->EnterStun(m_StunType);
}

void StunBuff::OnClear() {
    m_Owner->ExitStun(m_StunType);

    const BuffSystem* buffs = m_Owner->GetBuffSystem();
    if (!buffs || !buffs->Owner())
        return;
    // The newest, because that is the stun which the entity was showing.
    for (const auto& buff : std::views::reverse(buffs->Buffs()))
        if (const auto* other = dynamic_cast<const StunBuff*>(buff.get()); other && !other->NeedRemove)
            return m_Owner->EnterStun(other->m_StunType);
}
