#pragma once

#include <cstdint>

enum class DamageType { Normal = 1, Skill = 2, Collision = 3, Initiative = 4, Cure = 5 };

enum class EleType { None = 0, Flame = 1, Frost = 2, Thunder = 3, Corrosion = 4 };

/// One hit or heal, on its way from the formula to the victim's health.
struct DamageResult {
    DamageResult() = default;
    /// A plain hit that code makes without a row.
    explicit DamageResult(std::int64_t damage) : Damage(damage) {}
    /// `other` with another amount.
    DamageResult(const DamageResult& other, std::int64_t damage) : DamageResult(other) { Damage = damage; }

    /// The `SkillDamage` row behind it; -1 for none.
    int SkillDamageId = -1;
    /// Below 0 it heals.
    std::int64_t Damage = 0;
    /// The victim has dodged.
    bool Miss = false;
    bool Crit = false;
    bool Parry = false;
    /// The victim flinches.
    bool PlayHitAni = false;
    /// A buff has dealt it, so the buffs that follow from it wait for their bearer's next step.
    bool FromBuff = false;
    ::DamageType DamageType = ::DamageType::Normal;
    ::EleType EleType = ::EleType::None;
};
