#pragma once

#include "combat/buffs/BuffBase.h"

#include <optional>

struct DamageResult;

// The buffs beside the shields that a hit meets on its way to the health. A finished one lets it pass.

/// Ignores a number of hits, at least one. Values: a type that nothing reads, hits for each layer (below 0: all).
class Buff_DamageImmune final : public BuffBase {
public:
    static constexpr BuffEffectKind Kind = BuffEffectKind::DamageImmune;
    std::size_t ValueCount() const override { return 2; }

    /// Whether this hit is ignored; asking uses one up.
    bool Immune();
    int ImmuneType() const { return m_Value1; }

private:
    void OnStart() override;
    void OnOverlay() override { m_ImmuneCount += m_Value2; }

    /// Hits ignored so far, and to ignore in all.
    int m_ImmuneIndex = 0;
    int m_ImmuneCount = 0;
};

/// Hurts whoever hits its owner. Values: mode (1 of the caster's attack, 2 of the owner's, 3 of the hit), per mille,
/// cool-down in milliseconds.
class Buff_ReboundDamange final : public BuffBase {
public:
    static constexpr BuffEffectKind Kind = BuffEffectKind::ReboundDamage;
    std::size_t ValueCount() const override { return 3; }

    void Rebound(Entity& attacker, const DamageResult& result);

    /// In mode 3 that of the last rebound.
    std::int64_t ReboundDamage = 0;

private:
    void OnStart() override;
    void OnOverlay() override;

    /// The game time of the last rebound, and the cool-down, in seconds.
    double m_ReboundTimer = 0;
    float m_ReboundTime = 0;
    /// The damage of the rebound that is being applied. Only a smaller one may come inside it, so that two of these
    /// buffs can't answer each other for ever.
    std::optional<std::int64_t> m_UnderWay;
};

/// Lets its owner take over a part of every hit on its camp. Value: per mille for each layer.
class Buff_ShareDamage final : public BuffBase {
public:
    static constexpr BuffEffectKind Kind = BuffEffectKind::ShareDamage;
    std::size_t ValueCount() const override { return 1; }

    /// The owner's part; never more than the whole.
    std::int64_t ShareDamage(const DamageResult& result) const;

private:
    void OnStart() override;
    void OnOverlay() override;

    /// A fraction.
    float m_SharePersent = 0;
};

/// Once, leaves its owner one point of a hit that would kill. Value: the buff that follows.
class Buff_SaveLife final : public BuffBase {
public:
    static constexpr BuffEffectKind Kind = BuffEffectKind::SaveLife;
    std::size_t ValueCount() const override { return 1; }

    /// For a deadly hit only. Answers the damage to take.
    std::int64_t Resist(std::int64_t damage);
};
