#pragma once

#include "combat/buffs/BuffBase.h"

/// Adds to an attribute while it lasts, once for each layer. More full health comes with as much healing, which stays
/// afterwards. Values: attribute id, amount.
class Buff_Attribute final : public BuffBase {
public:
    static constexpr BuffEffectKind Kind = BuffEffectKind::Attribute;
    std::size_t ValueCount() const override { return 2; }

private:
    void OnStart() override;
    void OnOverlay() override;
    void OnClear() override;

    std::int64_t m_TotalValue = 0;
};

/// Adds to an attribute an amount that follows from how things stand at its start; its healing is taken back in the
/// end. Values: attribute id, source (1 base health, 2 base attack, 3 share of health lost, 4 gold of the run, 5
/// roguelike skills learned), factor per mille, most.
class Buff_ConditionAttribute final : public BuffBase {
public:
    static constexpr BuffEffectKind Kind = BuffEffectKind::ConditionAttribute;
    std::size_t ValueCount() const override { return 4; }

private:
    void OnStart() override;
    void OnOverlay() override;
    void OnClear() override;
    float Source() const;
    /// The points of health that so much of its attribute stands for.
    std::int64_t HealthFor(std::int64_t value) const;

    std::int64_t m_TotalValue = 0;
    /// For each layer.
    std::int64_t m_AddValue = 0;
};
