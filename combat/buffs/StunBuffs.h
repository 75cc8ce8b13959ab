#pragma once

#include "battle/entities/EntityType.h"
#include "combat/buffs/BuffBase.h"

/// Holds its owner still. Of several on one entity, the last to end frees it.
class StunBuff : public BuffBase {
protected:
    explicit StunBuff(StunType type) : m_StunType(type) {}

private:
    void OnStart() final;
    void OnClear() final;

    const StunType m_StunType;
};

class Buff_Frozen final : public StunBuff {
public:
    static constexpr BuffEffectKind Kind = BuffEffectKind::Frozen;
    Buff_Frozen() : StunBuff(StunType::Frozen) {}
};

class Buff_Paralysis final : public StunBuff {
public:
    static constexpr BuffEffectKind Kind = BuffEffectKind::Paralysis;
    Buff_Paralysis() : StunBuff(StunType::Dizzy) {}
};
