#pragma once

#include "combat/buffs/BuffBase.h"

struct DamageResult;

/// Swallows damage until its points are gone. Values: mode (0 per mille of the caster's attack, 1 of its full health,
/// 2 plain points), amount, and 1 when it ends with the level.
class Buff_Shield final : public BuffBase {
public:
    static constexpr BuffEffectKind Kind = BuffEffectKind::Shield;
    std::size_t ValueCount() const override { return 3; }

    /// Answers the damage that gets through.
    std::int64_t Resist(std::int64_t damage);
    /// The points left; below 0 after the hit that broke it.
    std::int64_t MResistDamage() const { return m_ResistDamage; }

private:
    void OnStart() override;
    void OnOverlay() override;
    void OnClear() override;
    void OnEnterNewLevel();

    std::int64_t m_ResistDamage = 0;
    bool m_RemoveOnEnterNextLevel = false;
    /// The level in which it started.
    int m_Level = 0;
};

/// Swallows whole hits, each at a fixed price. Values: points, the price of a hit, the price of a flame hit.
class Buff_LimitShield final : public BuffBase {
public:
    static constexpr BuffEffectKind Kind = BuffEffectKind::LimitShield;
    std::size_t ValueCount() const override { return 3; }

    /// Whether it takes the hit, whose damage then becomes the price.
    bool Resist(DamageResult& result);
    int CurResistValue() const { return m_ResistValue; }

    /// The points of all layers.
    int FullResistValue = 0;

private:
    void OnStart() override;
    void OnOverlay() override;
    void OnClear() override;
    void ShowPoints() const;

    int m_ResistValue = 0;
};
