/*
 * Holds the kinds of trigger and the table that makes them from a code. A kind subscribes in
 * `OnInit`; its handler filters the event, stores target and buff flag, and calls the virtual
 * `Trigger`, which ends in `OnTrigger` and so in the skill. Target and flag must be stored before
 * that call, because condition and skill read the stored values. A direct firing enters at
 * `Trigger` with a null payload and skips the handler's filters, so whatever must hold for it too
 * is checked in `Trigger` itself.
 */
#include "battle/state/BattleCommandEvent.h"
#include "combat/damage/DamageResult.h"
#include "combat/roguelike/RoguelikeExtension.h"
#include "combat/roguelike/RoguelikeTrigger.h"
#include "combat/roguelike/TargetWatch.h"
#include "combat/skills/Ability.h"

using namespace LumoFramework;

namespace {

// The kinds that listen to nothing.

class RoguelikeTrigger_Immediate final : public RoguelikeTrigger {
    // With no subscription, this kind depends on the direct firing in `Init` and on calls of
    // `LevelUp`.
    void OnLevelUp() override { Trigger(nullptr); }
};
class RoguelikeTrigger_LevelUp final : public RoguelikeTrigger {};

// The kinds that listen to hits.

/// What a hit must be; they combine with `|`.
enum HitMark {
    // Damage of exactly zero gets neither this mark nor `Heals`.
    Hurts = 1 << 0,
    Heals = 1 << 1,
    // Says only that the hit didn't miss. A heal or a hit of zero damage can have it, so `Wound`
    // asks for `Hurts` as well.
    Landed = 1 << 2,
    Missed = 1 << 3,
    Critical = 1 << 4,
    NotCritical = 1 << 5,
    Parried = 1 << 6,
    OfNormal = 1 << 7,
    OfInitiative = 1 << 8,
    // Needs a bit of its own, because all wanted marks must be present: `OfNormal | OfInitiative`
    // would ask for a hit of both types, which none can be.
    OfNormalOrInitiative = 1 << 9,
    Wound = Hurts | Landed,
};

// Gathers all that is true of the hit and asks whether every wanted mark is among it. A critical
// normal hit of 30 has 1 + 4 + 16 + 128 + 512 = 661. `Wound | OfNormal | Critical` is 149 and
// fully contained in it, so it passes; with `NotCritical`, 32, it would fail.
bool HasMarks(const DamageResult& hit, int wanted) {
    const int marks = (hit.Damage > 0 ? Hurts : 0) | (hit.Damage < 0 ? Heals : 0) | (hit.Miss ? Missed : Landed) |
                      (hit.Crit ? Critical : NotCritical) | (hit.Parry ? Parried : 0) |
                      (hit.DamageType == DamageType::Normal ? OfNormal | OfNormalOrInitiative : 0) |
                      (hit.DamageType == DamageType::Initiative ? OfInitiative | OfNormalOrInitiative : 0);
    return (marks & wanted) == wanted;
}

// With `Unchanged` the hit supplies no target, so a row whose `Target` means the trigger's finds
// none.
enum class Target { Unchanged, Attacker };

/// Reports each such hit on the owner that `S` tells of.
template <class S, int Marks, Target Supplied = Target::Unchanged>
class HitTaken final : public RoguelikeTrigger {
    void OnInit() override {
        Listen<S>([this](Entity* victim, Entity* attacker, const DamageResult& hit) {
            // The hit is judged after the owner, as hits on all heroes arrive here.
            if (!IsOwner(victim) || !HasMarks(hit, Marks))
                return;
            // Also hands the attacker to the condition, which `Trigger` is about to ask.
            if (Supplied == Target::Attacker)
                SetTarget(attacker);
            m_FromBuff = hit.FromBuff;
            Trigger(nullptr);
        });
    }
};

enum class Every { One, Nth };

/// Reports such hits of the owner's once they are applied, with the victim as target. When a condition refuses the
/// n-th, the next one asks again.
template <Every Which, int Marks>
class HitDealt final : public RoguelikeTrigger {
    void OnInit() override {
        Listen<EntityApplyDamageSignal>([this](Entity* victim, Entity* attacker, const DamageResult& hit) {
            // Adds `Wound` to whatever the kind asks for, so misses, heals and hits of zero damage
            // never count.
            if (!IsOwner(attacker) || !HasMarks(hit, Wound | Marks))
                return;
            m_FromBuff = hit.FromBuff;
            // With a parameter of 3 the first two hits stop here and the third goes on. For `One`
            // the left side is false, so the index isn't touched and the parameter has no effect.
            if (Which == Every::Nth && ++m_Index < m_Param)
                return;
            // Reached only by a hit that reports, so the victims of the hits counted before it are
            // not stored.
            SetTarget(victim);
            Trigger(nullptr);
        });
    }
    // The count starts again only if the condition held. It does so even if the skill then refuses
    // by chance or cool-down. A direct firing comes in here without being counted.
    void Trigger(const IEvent*) override {
        if (OnTrigger())
            m_Index = 0;
    }

    int m_Index = 0;
};

using RoguelikeTrigger_NormalBeHit = HitTaken<EntityBeHitSignal, Wound, Target::Attacker>;
using RoguelikeTrigger_Miss = HitTaken<EntityBeHitSignal, Missed | NotCritical>;
using RoguelikeTrigger_Parry = HitTaken<EntityBeHitSignal, Parried>;
using RoguelikeTrigger_CritBehit = HitTaken<EntityApplyDamageSignal, Wound | Critical, Target::Attacker>;
using RoguelikeTrigger_HpChange = HitTaken<EntityApplyDamageSignal, Landed>;
using RoguelikeTrigger_CureHp = HitTaken<EntityApplyDamageSignal, Heals>;

using RoguelikeTrigger_NormalAttack = HitDealt<Every::One, OfNormal>;
using RoguelikeTrigger_CritAttack = HitDealt<Every::One, OfNormal | Critical>;
using RoguelikeTrigger_NormalAttackTimes = HitDealt<Every::Nth, OfNormal>;
using RoguelikeTrigger_SkillAttackTimes = HitDealt<Every::Nth, OfInitiative>;
using RoguelikeTrigger_SkillCritAttackTimes = HitDealt<Every::Nth, OfInitiative | Critical>;
using RoguelikeTrigger_NormalAndSkillAttackTimes = HitDealt<Every::Nth, OfNormalOrInitiative>;
using RoguelikeTrigger_NormalAndSkillCritAttackTimes = HitDealt<Every::Nth, OfNormalOrInitiative | Critical>;
/// Despite its name, for critical hits only.
using RoguelikeTrigger_AnyAttackTimes = HitDealt<Every::Nth, Critical>;

// The kinds that listen to a named event. Those that ask whom it is about have no direct firing.

enum class About { Anything, Owner, Enemy };

// The name is a template argument, so it must be a constant with static storage, and each event
// gives a type of its own.
template <const char* Name, About Subject>
class OnEvent final : public RoguelikeTrigger {
    void OnInit() override {
        // Passes every payload on unfiltered; the checks are in `Trigger`.
        Listen(Name, {this, [this](IEvent& payload) { Trigger(&payload); }});
    }
    void Trigger(const IEvent* payload) override {
        Entity* entity = EntityOf(payload);
        // A direct firing has no payload and thus a null entity, which `IsOwner` refuses.
        if (Subject == About::Owner && !IsOwner(entity))
            return;
        if (Subject == About::Enemy) {
            // Turns away a direct firing as well as entities of other types.
            if (!entity || entity->GetEntityType() != EntityType::Enemy)
                return;
            // The enemy becomes the target, so a row can act on the one the event tells of.
            SetTarget(entity);
        }
        OnTrigger();
    }
};

using RoguelikeTrigger_EnterLevel = OnEvent<BattleCommandEvent::EnterNewLevel, About::Anything>;
using RoguelikeTrigger_GoldChange = OnEvent<BattleCommandEvent::BattleGoldChange, About::Anything>;
using RoguelikeTrigger_ClearEnemy = OnEvent<BattleCommandEvent::ClearEnemy, About::Anything>;
using RoguelikeTrigger_OnAddEnemy = OnEvent<BattleCommandEvent::AddEntity, About::Enemy>;
using RoguelikeTrigger_RoguelikeSkillCount = OnEvent<BattleCommandEvent::RoguelikeSkillCountChange, About::Owner>;
using RoguelikeTrigger_AddShield = OnEvent<BattleCommandEvent::AddShield, About::Owner>;
using RoguelikeTrigger_GetBackBullet = OnEvent<BattleCommandEvent::GetBackBullet, About::Owner>;

// The kinds that listen to another signal.

/// Reports when the first entity of `S` is the owner.
template <class S>
class OnOwnSignal : public RoguelikeTrigger {
    // Final, so a derived kind can change what the event does but not which event it is.
    void OnInit() final {
        Listen<S>([this](Entity* entity, Entity*) {
            if (IsOwner(entity))
                Trigger(nullptr);
        });
    }
};

using RoguelikeTrigger_Dead = OnOwnSignal<EntityDeadSignal>;
using RoguelikeTrigger_HeroAttack = OnOwnSignal<HeroAttackSignal>;

/// A direct firing counts as an attack.
class RoguelikeTrigger_AttackTimes final : public OnOwnSignal<HeroAttackSignal> {
    void Trigger(const IEvent*) override {
        // With a parameter of 3, a direct firing at the start leaves two attacks to go. If the
        // condition refuses, the index stays at or above the parameter and the next attack asks
        // again.
        if (++m_Index >= m_Param && OnTrigger())
            m_Index = 0;
    }

    int m_Index = 0;
};

class RoguelikeTrigger_KillEnemy final : public RoguelikeTrigger {
    void OnInit() override {
        Listen<EntityDeadSignal>([this](Entity* dead, Entity* killer) {
            // `IsOwner` also refuses a null killer, so deaths without one don't count.
            if (!IsOwner(killer) || !dead || dead->GetEntityType() != EntityType::Enemy)
                return;
            // The skill gives buffs, abilities and skills only to targets still in play, whereas a
            // time line is handed the target without that check.
            SetTarget(dead);
            Trigger(nullptr);
        });
    }
};

class RoguelikeTrigger_PerformDamage final : public RoguelikeTrigger {
    void OnInit() override {
        // This signal brings no hit result, so the buff flag stays false and buffs are attached at
        // once.
        Listen<EntityPerformDamageSignal>([this](Entity* victim, Entity* attacker) {
            if (!IsOwner(attacker))
                return;
            SetTarget(victim);
            Trigger(nullptr);
        });
    }
};

class RoguelikeTrigger_AttackFinished final : public RoguelikeTrigger {
    void OnInit() override {
        Listen<EntityAttackFinishSignal>([this](Entity* entity, AbilityType kind) {
            // Finished attacks of other ability types, `Initiative` among them, don't report.
            if (IsOwner(entity) && kind == AbilityType::Normal)
                Trigger(nullptr);
        });
    }
};

class RoguelikeTrigger_TriggerRune final : public RoguelikeTrigger {
    void OnInit() override {
        Listen<EntityUseSkillSignal>([this](Entity* caster, Ability*) {
            // The owner isn't asked: a rune's skill sets off this trigger for every hero that has
            // it. After a release `OnTrigger` stops it, as the skill is null.
            if (caster && caster->GetEntityType() == EntityType::Rune)
                Trigger(nullptr);
        });
    }
};

class RoguelikeTrigger_UseSkill final : public RoguelikeTrigger {
    void OnInit() override {
        Listen<EntityUseSkillSignal>([this](Entity* caster, Ability* ability) {
            // The owner check comes first and also covers a null caster, so the type can be read
            // after it.
            if (!IsOwner(caster) || caster->GetEntityType() != EntityType::Hero || !ability ||
                ability->GetAbilityType() != AbilityType::Initiative)
                return;
            // No buff is involved here. The flag makes the skill queue its buffs with
            // `AddNeedAddBuff` for their bearers' own step instead of attaching them during the
            // signal.
            m_FromBuff = true;
            Trigger(nullptr);
        });
    }
};

// The kinds that count time.

class RoguelikeTrigger_IntervalTime final : public RoguelikeTimeTrigger {
    // The first period runs from the start of the skill.
    void OnInit() override { StartCounting(); }
};

/// Counts from one event of the owner's to another.
template <const char* From, const char* Until>
class TimeBetween final : public RoguelikeTimeTrigger {
    // Nothing is counted until the first `From` event. A second one in a row changes nothing,
    // while `Until` also zeroes the timer, so time from separate stretches doesn't add up.
    void OnInit() override {
        ListenToOwner(From, [this] { StartCounting(); });
        ListenToOwner(Until, [this] { StopCounting(); });
    }
};

using RoguelikeTrigger_IdleTime = TimeBetween<BattleCommandEvent::HeroMoveStop, BattleCommandEvent::HeroMoveStart>;
using RoguelikeTrigger_MoveTime = TimeBetween<BattleCommandEvent::HeroMoveStart, BattleCommandEvent::HeroMoveStop>;

/// Counts from the first attack on, also when the shooting stops.
class RoguelikeTrigger_SameTargetTime final : public RoguelikeTimeTrigger {
    // Resetting only zeroes the timer and leaves counting on or off as it was; it is the other
    // branch that switches counting on, and repeating that does no harm.
    void OnInit() override {
        Listen<HeroAttackSignal>([this](Entity* hero, Entity* target) {
            if (!IsOwner(hero))
                return;
            if (m_Watch.Attack(target))
                ResetCounting();
            else
                StartCounting();
        });
    }

    TargetWatch m_Watch;
};

/// A heal restarts it too.
class RoguelikeTrigger_NoDamageTime final : public RoguelikeTimeTrigger {
    // Counts from the start, so an owner that is never hit reports once a period.
    void OnInit() override {
        StartCounting();
        Listen<EntityApplyDamageSignal>([this](Entity* victim, Entity*, const DamageResult& hit) {
            // Neither damage nor miss is asked, so whatever this signal reports on the owner
            // restarts the count.
            if (!IsOwner(victim))
                return;
            ResetCounting();
            // Read later, by the next timed report: that one passes on the flag of the last hit.
            m_FromBuff = hit.FromBuff;
        });
    }
};

// Any attack of the owner's sets the timer to zero. With 3000 ms, an attack after 2 s puts the
// next report off until 3 s after that attack.
class RoguelikeTrigger_NoShotTime final : public RoguelikeTimeTrigger {
    void OnInit() override {
        StartCounting();
        Listen<HeroAttackSignal>([this](Entity* hero, Entity*) {
            if (IsOwner(hero))
                ResetCounting();
        });
    }
};

} // namespace

// Gives an object for any number, so `Start` uses the result without a null check. The codes come
// from the first number of a row's `Method`; a code that is moved to another kind changes the rows
// that use it.
std::unique_ptr<RoguelikeTrigger> RoguelikeExtension::GetRoguelikeTrigger(int triggerType) {
    // clang-format off
    switch (triggerType) {
    case 2: return std::make_unique<RoguelikeTrigger_KillEnemy>();
    case 3: return std::make_unique<RoguelikeTrigger_HeroAttack>();
    case 4: return std::make_unique<RoguelikeTrigger_NormalBeHit>();
    case 5: return std::make_unique<RoguelikeTrigger_CritBehit>();
    case 6: return std::make_unique<RoguelikeTrigger_NormalAttack>();
    case 7: return std::make_unique<RoguelikeTrigger_CritAttack>();
    case 8: return std::make_unique<RoguelikeTrigger_EnterLevel>();
    case 9: return std::make_unique<RoguelikeTrigger_LevelUp>();
    case 10: return std::make_unique<RoguelikeTrigger_IntervalTime>();
    case 11: return std::make_unique<RoguelikeTrigger_IdleTime>();
    case 12: return std::make_unique<RoguelikeTrigger_SameTargetTime>();
    case 13: return std::make_unique<RoguelikeTrigger_MoveTime>();
    case 14: return std::make_unique<RoguelikeTrigger_NoDamageTime>();
    case 15: return std::make_unique<RoguelikeTrigger_Dead>();
    case 16: return std::make_unique<RoguelikeTrigger_Miss>();
    case 17: return std::make_unique<RoguelikeTrigger_Parry>();
    case 18: return std::make_unique<RoguelikeTrigger_NoShotTime>();
    case 19: return std::make_unique<RoguelikeTrigger_HpChange>();
    case 20: return std::make_unique<RoguelikeTrigger_GoldChange>();
    case 21: return std::make_unique<RoguelikeTrigger_AttackTimes>();
    case 22: return std::make_unique<RoguelikeTrigger_OnAddEnemy>();
    case 23: return std::make_unique<RoguelikeTrigger_RoguelikeSkillCount>();
    case 24: return std::make_unique<RoguelikeTrigger_ClearEnemy>();
    case 25: return std::make_unique<RoguelikeTrigger_PerformDamage>();
    case 26: return std::make_unique<RoguelikeTrigger_NormalAttackTimes>();
    case 27: return std::make_unique<RoguelikeTrigger_AttackFinished>();
    case 28: return std::make_unique<RoguelikeTrigger_CureHp>();
    case 29: return std::make_unique<RoguelikeTrigger_AddShield>();
    case 30: return std::make_unique<RoguelikeTrigger_TriggerRune>();
    case 31: return std::make_unique<RoguelikeTrigger_UseSkill>();
    case 32: return std::make_unique<RoguelikeTrigger_SkillAttackTimes>();
    case 33: return std::make_unique<RoguelikeTrigger_SkillCritAttackTimes>();
    case 34: return std::make_unique<RoguelikeTrigger_NormalAndSkillAttackTimes>();
    case 35: return std::make_unique<RoguelikeTrigger_NormalAndSkillCritAttackTimes>();
    case 36: return std::make_unique<RoguelikeTrigger_AnyAttackTimes>();
    case 37: return std::make_unique<RoguelikeTrigger_GetBackBullet>();
    // Shares the default, so an unknown code can still fire directly if its row says so.
    case 1:
    default: return std::make_unique<RoguelikeTrigger_Immediate>();
    }
    // clang-format on
}
