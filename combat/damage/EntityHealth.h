#pragma once

#include "combat/damage/DamageResult.h"
#include "engine/core/Callback.h"

#include <string>

class Entity;

/// The health of one entity, which owns it, and the way of every hit through protection, buffs and statistics to the
/// bar and to death. A hero's health is a preference, and so outlasts the process.
///
/// Any hit may run further hits, and kill or despawn its victim on the way; the outer one then stops where it is.
class EntityHealth : public Engine::Object {
public:
    static void Describe(Engine::TypeBuilder<EntityHealth>& type);

    /// The owner's type, actor row and attributes must be set. It starts full, but for a hero of a resumed run.
    explicit EntityHealth(Entity& owner);
    EntityHealth(const EntityHealth&) = delete;

    /// 0 once the owner is destroyed.
    std::int64_t FullHP() const;
    /// Between 0 and `FullHP`.
    std::int64_t CurHP() const;
    void SetCurHP(std::int64_t value);
    /// From 0 to 1; 0 when `FullHP` is.
    float HPRatio() const;
    float LuaFullHP() const { return static_cast<float>(FullHP()); }
    float LuaCurHP() const { return static_cast<float>(CurHP()); }

    /// `attacker` may be null. Shields, sharing and a saved life change `result`.
    void ApplyDamage(Entity* attacker, DamageResult& result, float hittedAngle);
    /// Floats the number over the owner, unless the player has switched that off.
    void BleedText(const DamageResult& result);

    /// Back to 1 point.
    virtual void Reborn();
    /// Whether a hit of that type is ignored now. Answering no may open a window of protection.
    virtual bool InProtectTime(DamageType /*damageType*/) { return false; }
    virtual void Die(Entity* attacker);

    /// Hears every applied hit: the owner's actor id, and the health that it has really lost.
    Engine::Callback<void(int actorId, std::int64_t lostHP)> lostHPListener;

private:
    class Hit;

    Engine::Handle<Entity> m_Owner;
    mutable std::int64_t m_CurHP = 0;
    /// The key of a hero's preference; empty for all others.
    std::string m_PrefsKey;
    /// What that preference held at `m_PrefsRevision`, which spares reading it by name at every hit.
    mutable std::int64_t m_StoredHP = 0;
    mutable std::uint64_t m_PrefsRevision = 0;
};
