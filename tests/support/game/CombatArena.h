/*
 * Gives tests of hits, buffs and passive skills short calls for rows with working defaults, for
 * actors on spots of their own, and for health and buffs. Rows must be added before Start, actors
 * after it. Hits and buff updates are made straight on the entity, so no frame is stepped between
 * a call and its check.
 */
#pragma once

#include "battle/entities/EnemyEntity.h"
#include "battle/entities/HeroEntity.h"
#include "battle/state/BattleManager.h"
#include "battle/state/EntitySignals.h"
#include "combat/attributes/AttributeConst.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/damage/EntityHealth.h"
#include "combat/roguelike/RoguelikeSkillSystem.h"
#include "framework/commands/CommandChannel.h"
#include "tests/support/game/Arena.h"

#include <fmt/format.h>

/// The arena for tests of hits, buffs and passive skills. Heroes have no protection after a hit.
class CombatArena : public Arena {
protected:
    // Put in by the constructor, as rows count only before Start.
    CombatArena() { AddRow("Global", "ID=209 ValueFloat=0"); }

    // Rows that work unless `cells` say otherwise.
    void BuffRow(int id, std::string_view cells = {}) {
        // The id is also the KindID, so two rows are of different kinds unless told otherwise. The
        // cells stand last and so win over the defaults.
        AddRow("Buff", fmt::format("ID={0} KindID={0} Language=-1 OrWorkForBoss=1 StatusMark=-1 {1}", id, cells));
    }
    void DamageRow(int id, std::string_view cells = {}) {
        AddRow("SkillDamage", fmt::format("ID={0} DmgType=1 Dmg=1000 {1}", id, cells));
    }
    void PassiveRow(int id, std::string_view cells = {}) {
        AddRow("PassiveSkill",
               fmt::format("ID={0} KindID={0} Rate=1000 Target=1 MaxNum=1 TankSkillLevel=-1 {1}", id, cells));
    }

    /// Each on a spot of its own.
    HeroEntity& Hero(int actorId = HeroId) { return AddHero(NextSpot(-4), actorId); }
    EnemyEntity& Enemy(int actorId = EnemyId) { return AddEnemy(NextSpot(4), actorId); }

    static std::int64_t Hp(const Entity& entity) { return entity.GetEntityHealth()->CurHP(); }
    static void SetHp(Entity& entity, std::int64_t points) { entity.GetEntityHealth()->SetCurHP(points); }
    /// Answers the damage that the result holds afterwards.
    static std::int64_t Hit(Entity& victim, DamageResult result, Entity* attacker = nullptr) {
        victim.GetEntityHealth()->ApplyDamage(attacker, result, 0);
        return result.Damage;
    }
    static std::int64_t Hit(Entity& victim, std::int64_t damage, Entity* attacker = nullptr) {
        return Hit(victim, DamageResult(damage), attacker);
    }

    /// The owner is the caster, unless another is given.
    static void Attach(Entity& owner, int buffId, Entity* caster = nullptr) {
        owner.GetBuffSystem()->AttachBuff(buffId, caster ? caster : &owner);
    }
    static bool Has(const Entity& owner, int buffId) { return owner.GetBuffSystem()->GetBuff(buffId); }
    static void StepBuffs(Entity& owner, int steps = 1) {
        for (BuffSystem* buffs = owner.GetBuffSystem(); steps > 0; --steps)
            buffs->Update();
    }

private:
    // Heroes and enemies share the counter. The x offset runs from -4 to 4 and starts over: the
    // first actor stands at x 7.5, the fifth at 11.5, and the tenth at 7.5 again, on the first
    // one's spot if both are of the same side.
    Engine::Vec3 NextSpot(float ahead) {
        return Middle + Engine::Vec3(static_cast<float>(m_Spots++ % 9 - 4), 0, ahead);
    }

    int m_Spots = 0;
};
