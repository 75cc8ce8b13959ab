#pragma once

#include "combat/attributes/AttributeBaseData.h"
#include "combat/buffs/BuffBase.h"

/// Burns, poisons or heals: the caster's hit at an interval, times the layers. Values: the `SkillDamage` id, one that
/// isn't read, the interval in milliseconds.
class Buff_ChangeHp final : public BuffBase {
public:
    static constexpr BuffEffectKind Kind = BuffEffectKind::ChangeHp;
    std::size_t ValueCount() const override { return 3; }

    void KeepCasterAttributes(const AttributeBaseData& attributes) override { m_CasterAttributes = attributes; }

private:
    void OnUpdate() override { FollowCaster(); }
    void OnTrigger() override;
    void OnClear() override { m_CasterAttributes = {}; }
    void FollowCaster();

    /// The caster's attributes as last seen: the buff goes on when its caster has left.
    AttributeBaseData m_CasterAttributes;
};

/// Gives skill energy at an interval. Values: mode (0 per mille of the full energy, 1 points), amount for each layer,
/// the interval in milliseconds.
class Buff_ChangeMp final : public BuffBase {
public:
    static constexpr BuffEffectKind Kind = BuffEffectKind::ChangeMp;
    std::size_t ValueCount() const override { return 3; }

private:
    void OnStart() override;
    void OnOverlay() override;
    void OnTrigger() override;

    /// The energy given at each interval.
    float m_Mp = 0;
};
