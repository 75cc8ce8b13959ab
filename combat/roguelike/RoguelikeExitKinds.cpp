/*
 * Holds the kinds of exit and the table that makes them from a code. Each kind subscribes in
 * `OnInit`, filters what it hears down to its own case, and then calls `Exit` at once or
 * `CountEvent` to wait for the parameter's count. Kinds that hear of a hit store its `FromBuff`
 * first, because `Exit` hands that flag to the skill. No kind remembers whether it has acted: the
 * skill's `Triggered` flag decides that.
 */
#include "battle/state/BattleCommandEvent.h"
#include "combat/damage/HealthBound.h"
#include "combat/roguelike/RoguelikeExit.h"
#include "combat/roguelike/RoguelikeExtension.h"
#include "combat/roguelike/TargetWatch.h"
#include "combat/skills/AbilityType.h"

using namespace LumoFramework;

namespace {

template <const char* Name>
class OnOwnEvent final : public RoguelikeExit {
    void OnInit() override {
        // Goes through the virtual `Trigger`, so a caller from outside and the event take the same
        // path.
        ListenToOwner(Name, [this] { Trigger(); });
    }
    void Trigger() override { Exit(); }
};

using RoguelikeExit_MoveStart = OnOwnEvent<BattleCommandEvent::HeroMoveStart>;
using RoguelikeExit_RemoveShield = OnOwnEvent<BattleCommandEvent::RemoveShield>;

class RoguelikeExit_EnterNextLevel final : public RoguelikeExit {
    void OnInit() override {
        // A new level concerns all heroes, so no owner is asked for. After a release `Exit` itself
        // refuses, as the skill is null.
        Listen(BattleCommandEvent::EnterNewLevel, {this, [this](IEvent&) { Exit(); }});
    }
};

/// Counts the hits that hurt the owner, as `S` tells of them.
template <class S>
class AfterHitsTaken final : public RoguelikeExit {
    void OnInit() override {
        Listen<S>([this](Entity* victim, Entity*, const DamageResult& hit) {
            // Heals have negative damage and count as little as hits of zero.
            if (!IsOwner(victim) || hit.Damage <= 0)
                return;
            // Must precede the count, since the hit that completes it runs the skill's exit with
            // this flag.
            m_FromBuff = hit.FromBuff;
            CountEvent();
        });
    }
};

using RoguelikeExit_ApplyDamageTimes = AfterHitsTaken<EntityApplyDamageSignal>;
using RoguelikeExit_BeHitTimes = AfterHitsTaken<EntityBeHitSignal>;

/// Acts when a hit or a heal leaves the owner on that side of the parameter, per mille of its full health.
template <HealthBound Bound>
class AtHealth final : public RoguelikeExit {
    void OnInit() override {
        Listen<EntityApplyDamageSignal>([this](Entity* victim, Entity*, const DamageResult& hit) {
            // Asks for the state after the hit, not for a crossing of the bound. A skill that
            // fires while the owner is already on that side is taken back at the next hit.
            if (!IsOwner(victim) || !IsHealth(victim, Bound, m_Param))
                return;
            m_FromBuff = hit.FromBuff;
            Exit();
        });
    }
};

using RoguelikeExit_HpLess = AtHealth<HealthBound::AtMost>;
using RoguelikeExit_HpMore = AtHealth<HealthBound::AtLeast>;

class RoguelikeExit_Miss final : public RoguelikeExit {
    void OnInit() override {
        Listen<EntityBeHitSignal>([this](Entity* victim, Entity*, const DamageResult& hit) {
            // Needs no damage, so a miss is enough.
            if (!IsOwner(victim) || !hit.Miss)
                return;
            m_FromBuff = hit.FromBuff;
            Exit();
        });
    }
};

/// Acts at any hit that the owner deals.
class RoguelikeExit_ApplyDamage final : public RoguelikeExit {
    void OnInit() override {
        Listen<EntityApplyDamageSignal>([this](Entity*, Entity* attacker, const DamageResult& hit) {
            // The sign of the damage isn't asked, so a heal that the signal reports with the owner
            // as attacker acts too.
            if (!IsOwner(attacker))
                return;
            m_FromBuff = hit.FromBuff;
            Exit();
        });
    }
};

class RoguelikeExit_TargetChange final : public RoguelikeExit {
    void OnInit() override {
        Listen<HeroAttackSignal>([this](Entity* hero, Entity* target) {
            // The owner is asked first, so that attacks of other heroes never reach the watch.
            if (IsOwner(hero) && m_Watch.Attack(target))
                Exit();
        });
    }

    TargetWatch m_Watch;
};

class RoguelikeExit_AttackTimes final : public RoguelikeExit {
    void OnInit() override {
        Listen<HeroAttackSignal>([this](Entity* hero, Entity*) {
            // The target plays no part: attacks on different enemies add up.
            if (IsOwner(hero))
                Trigger();
        });
    }
    void Trigger() override { CountEvent(); }
};

class RoguelikeExit_SkillFinishedTimes final : public RoguelikeExit {
    void OnInit() override {
        Listen<EntityAttackFinishSignal>([this](Entity* entity, AbilityType kind) {
            // Finished attacks of another ability type don't count.
            if (IsOwner(entity) && kind == AbilityType::Initiative)
                Trigger();
        });
    }
    void Trigger() override { CountEvent(); }
};

} // namespace

// Gives an object for any number, so the skill can call `Init` without a null check. The codes
// come from the first number of a row's `RemoveCondition`, so changing one changes what existing
// rows mean.
std::unique_ptr<RoguelikeExit> RoguelikeExtension::GetRoguelikeExit(int exitType) {
    // clang-format off
    switch (exitType) {
    case 1: return std::make_unique<RoguelikeExit_MoveStart>();
    case 2: return std::make_unique<RoguelikeExit_TargetChange>();
    case 3: return std::make_unique<RoguelikeExit_ApplyDamageTimes>();
    case 4: return std::make_unique<RoguelikeExit_Miss>();
    case 5: return std::make_unique<RoguelikeExit_HpLess>();
    case 6: return std::make_unique<RoguelikeExit_HpMore>();
    case 7: return std::make_unique<RoguelikeExit_AttackTimes>();
    case 8: return std::make_unique<RoguelikeExit_EnterNextLevel>();
    case 9: return std::make_unique<RoguelikeExit_BeHitTimes>();
    case 10: return std::make_unique<RoguelikeExit_ApplyDamage>();
    case 11: return std::make_unique<RoguelikeExit_RemoveShield>();
    case 12: return std::make_unique<RoguelikeExit_SkillFinishedTimes>();
    // The base subscribes to nothing and its `Trigger` is empty, so what the skill did stays.
    default: return std::make_unique<RoguelikeExit>();
    }
    // clang-format on
}
