#pragma once

#include "engine/core/Object.h"

struct DamageResult;

/// What one tank dealt and took in a run. `BattleManager` keeps one for each; scripts read and change it in place.
struct CombatData : Engine::Object {
    static void Describe(Engine::TypeBuilder<CombatData>& type);

    /// Counts one hit or cure, for the side that gave it or the side that got it.
    void AddData(const DamageResult& result, bool isAttacker);
    float LuaMaxDamage() const { return static_cast<float>(MaxDamage); }

    std::int64_t NormalDamage = 0;
    /// Initiative skills count too.
    std::int64_t SkillDamage = 0;
    /// Healing given and received, both positive.
    std::int64_t CureHealth = 0;
    std::int64_t BeCureHealth = 0;
    std::int64_t TakeDamage = 0;
    /// The largest single hit dealt, and its `SkillDamage` row.
    std::int64_t MaxDamage = 0;
    int MaxSkillDamageId = 0;
    /// Normal attacks and initiative skills started.
    int AttackTimes = 0;
    int InitiativeTimes = 0;
    /// Hits taken: by collision, and all others.
    int BeTouchTimes = 0;
    int BeHitTimes = 0;
};

/// What all attackers of one actor id did to the tanks in a level.
struct EntityHitData {
    /// For scripts to use.
    int EntityId = 0;
    int AttackTimes = 0;
    /// Hits dealt that were no collision.
    int HitTmes = 0;
    int TouchTimes = 0;
};
