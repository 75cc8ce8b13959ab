// The two operations of `CommonUtility` that turn a `SkillDamage` row into a hit. Single precision rounds at every
// operation and all rolls share one generator, so the order of factors and of rolls is part of the rules.

#include "battle/entities/Entity.h"
#include "battle/state/EntitySignals.h"
#include "battle/world/CommonUtility.h"
#include "combat/attributes/AttributeConst.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/damage/EntityHealth.h"
#include "combat/damage/HealthBound.h"
#include "combat/damage/Saturating.h"
#include "engine/core/Assert.h"
#include "engine/core/Random.h"
#include "framework/commands/CommandChannel.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/SkillLookups.h"

#include <cmath>

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr float Milli = GameConst::MilliValue;

// Each call draws one number, even if the outcome is certain. A chance of 1 or more always
// succeeds and a negative one never does, so sums of rates need no clamping.
bool Roll(float chance) {
    return Random::Range(0.0f, 1.0f) <= chance;
}

// Rows give shares in thousandths: 250 becomes 0.25.
float Fraction(int perMille) {
    return Milli * static_cast<float>(perMille);
}

/// One working of the formula.
class Formula {
public:
    // Keeps references and copies nothing, so a `Formula` must not outlive its arguments. The
    // attacker may be null, the victim's `ActorData` may not.
    Formula(const SkillDamageBusinessData& row, Entity* attacker, const AttributeBaseData& attack, Entity& victim)
        : m_Row(row), m_Attacker(attacker), m_Attack(attack), m_Victim(victim), m_Defence(victim.AttributeData) {}

    DamageResult Calculate(bool fromBuff) const {
        DamageResult result;
        result.SkillDamageId = m_Row.ID;
        result.PlayHitAni = m_Row.OrHitAction == 1;
        result.FromBuff = fromBuff;
        result.DamageType = static_cast<DamageType>(m_Row.DmgType);
        result.EleType = static_cast<EleType>(m_Row.EleType);
        result.Damage = RoundToInt64(result.DamageType == DamageType::Cure ? Heal() : Harm(result));
        // Buffs come after the amount is fixed, so they cannot change this hit. They are rolled
        // for heals and misses too.
        RollBuffs(fromBuff);
        return result;
    }

private:
    enum class Sign { Negative = -1, Positive = 1 };

    float Heal() const {
        const float given = 1 + m_Attack.TotalCureHpRate();
        const float taken = 1 + m_Defence.TotalRestoreHp();
        // Here `Dmg` is a plain factor.
        const auto attack = static_cast<float>(SaturatingProduct(m_Attack.TotalAtk(), m_Row.Dmg));
        // The fixed part is scaled by `taken` alone, the attack part by both: with `given` 1.1 and
        // `taken` 1.2 they are multiplied by 1.2 and 1.32.
        float amount = taken * (given * attack + static_cast<float>(m_Row.FixedDmg));
        // The share keeps the minus sign of its column: 1000 full health with `DmgMaxHP` -100 adds
        // -100 points, before `given` and `taken`.
        if (Roll(Fraction(m_Row.DmgRate)))
            amount += given * HealthPart(Sign::Negative) * taken * Milli;
        return amount;
    }

    /// Sets the flags of `result` too.
    float Harm(DamageResult& result) const {
        // A row that must hit draws no dodge roll. A miss returns before the parry and crit rolls,
        // so their flags keep their defaults.
        result.Miss = m_Row.isMustHit != 1 && Roll(m_Defence.TotalDodgeRate());
        if (result.Miss)
            return 0;
        result.Parry = Roll(m_Defence.TotalParry());
        result.Crit = Roll(m_Attack.TotalCritRate() - m_Defence.TotalCritResRate() + static_cast<float>(m_Row.CritAdd));

        const float multiplier = Fraction(m_Row.Dmg) * ConditionalFactor();
        // `Dmg` 1500, attack 200 and `FixedDmg` 30 give 330. A crit damage of 2 makes that 660, as
        // it is the whole factor and not an extra, and a parry of 0.25 then leaves 495.
        float amount = multiplier * static_cast<float>(m_Attack.TotalAtk()) + static_cast<float>(m_Row.FixedDmg);
        amount *= result.Crit ? m_Attack.TotalCritDamage() : 1;
        amount *= result.Parry ? 1 - m_Defence.TotalParryDmg() : 1;
        amount *= TypeFactor(result.DamageType);
        // These bonuses are summed into one factor: 0.2 against the victim and 0.1 in general give
        // 1.3, not 1.32.
        amount *= BonusAgainstVictim() + m_Attack.TotalDmgRate() + 1;
        amount *= ElementFactor(result.EleType);
        amount *= 1 - m_Defence.TotalDmgReduce();

        // Bosses take the health share only if the row says so; for a spared boss the roll is not
        // drawn either.
        const bool isSpared = m_Row.DmgBoss != 1 && IsBoss(m_Victim.ActorData);
        // Added after all the factors, so crit, parry and reduction leave it alone: 1000 full
        // health with `DmgMaxHP` 50 adds 50 points.
        if (!isSpared && Roll(Fraction(m_Row.DmgRate)))
            amount += Milli * HealthPart(Sign::Positive);
        return amount;
    }

    float ConditionalFactor() const {
        // The three entries are the kind of condition, its bound and its bonus. A list of another
        // length means no condition.
        if (m_Row.DmgAddPer.size() != 3)
            return 1;
        const EntityHealth* health = m_Victim.GetEntityHealth();
        const float ratio = health ? health->HPRatio() : 0;
        // The small addition keeps a loss that rounding has left just short of a full step from
        // being floored to the step below.
        const float lost = 1 - ratio + HealthRounding;
        const float bound = Fraction(m_Row.DmgAddPer[1]);
        const float bonus = Fraction(m_Row.DmgAddPer[2]);
        switch (m_Row.DmgAddPer[0]) {
        case AttributeConst::DmageFactorType1: return ratio <= bound + HealthRounding ? 1 + bonus : 1;
        case AttributeConst::DmageFactorType2: return ratio >= bound - HealthRounding ? 1 + bonus : 1;
        // One bonus for each full step of lost health: bound 100, bonus 50 and a ratio of 0.65
        // give three steps of 0.1 and a factor of 1.15. A bound of 0 would divide by zero.
        case AttributeConst::DmageFactorType3: return bound != 0 ? 1 + bonus * std::floor(lost / bound) : 1;
        default: return 1;
        }
    }

    float TypeFactor(DamageType type) const {
        if (type == DamageType::Initiative)
            return 1 + m_Attack.TotalSkillDmgRate();
        return type == DamageType::Normal ? 1 + m_Attack.TotalGeneralDmgRate() : 1;
    }

    // Position, attack type and rank add at most one rate each, and burning and slowing add theirs
    // on top: 0.1 for air, 0.2 for long range and 0.05 for burning make 0.35.
    float BonusAgainstVictim() const {
        const ActorBusinessData& actor = *m_Victim.ActorData;
        float bonus = 0;
        if (actor.PosType == AttributeConst::GroundNpc)
            bonus += m_Attack.TotalGroundDmgRate();
        else if (actor.PosType == AttributeConst::AirNpc)
            bonus += m_Attack.TotalAirDmgRate();

        if (actor.AtkType == AttributeConst::LongRangeAttackNpc)
            bonus += m_Attack.TotalLongDmgRate();
        else if (actor.AtkType == AttributeConst::MeleeAttackNpc)
            bonus += m_Attack.TotalShortDmgRate();

        if (IsBoss(&actor))
            bonus += m_Attack.TotalBossDmgRate();
        else if (actor.ActorType == AttributeConst::NormalNpc || actor.ActorType == AttributeConst::EliteNpc ||
                 actor.ActorType == AttributeConst::MinionNpc)
            bonus += m_Attack.TotalMonsterDmgRate();

        const BuffSystem* buffs = m_Victim.GetBuffSystem();
        if (buffs && buffs->HaveBuffStatus(BuffStatus::Burnning))
            bonus += m_Attack.TotalBurningDmgRate();
        if (buffs && buffs->HaveBuffStatus(BuffStatus::SlowDown))
            bonus += m_Attack.TotalSlowDownDmgRate();
        return bonus;
    }

    // Rate and resistance are multiplied, not set off against each other: 0.2 against 0.25 gives
    // 1.2 * 0.75 = 0.9.
    float ElementFactor(EleType element) const {
        switch (element) {
        case EleType::Flame: return (1 + m_Attack.TotalEleFireRate()) * (1 - m_Defence.TotalEleFireRes());
        case EleType::Frost: return (1 + m_Attack.TotalEleIceRate()) * (1 - m_Defence.TotalEleIceRes());
        case EleType::Thunder: return (1 + m_Attack.TotalEleThunderRate()) * (1 - m_Defence.TotalEleThunderRes());
        case EleType::Corrosion: return (1 + m_Attack.TotalEleCorrodeRate()) * (1 - m_Defence.TotalEleCorrodeRes());
        default: return 1;
        }
    }

    /// The first of the six health columns that has that sign, times the health that it names: thousandths of points.
    float HealthPart(Sign sign) const {
        // The victim's columns come before the attacker's. With `DmgMaxHP` 50 and `DmgOwnHP` 30,
        // and nothing in `DmgHP`, only the 50 counts.
        const struct {
            const Entity* Of;
            int Current, Full, Lost;
        } sources[] = {{&m_Victim, m_Row.DmgHP, m_Row.DmgMaxHP, m_Row.DmgLostHP},
                       {m_Attacker, m_Row.DmgOwnHP, m_Row.DmgOwnMaxHP, m_Row.DmgOwnLostHP}};
        const auto applies = [sign](int column) { return sign == Sign::Positive ? column > 0 : column < 0; };
        for (const auto& source : sources) {
            const EntityHealth* health = source.Of ? source.Of->GetEntityHealth() : nullptr;
            const auto part = [](std::int64_t points, int column) {
                return static_cast<float>(SaturatingProduct(points, column));
            };
            // The first column of the right sign settles it: if its entity has no health the share
            // is 0, and later columns are not tried.
            if (applies(source.Current))
                return health ? part(health->CurHP(), source.Current) : 0;
            if (applies(source.Full))
                return health ? part(health->FullHP(), source.Full) : 0;
            if (applies(source.Lost))
                return health ? part(health->FullHP() - health->CurHP(), source.Lost) : 0;
        }
        return 0;
    }

    void RollBuffs(bool fromBuff) const {
        // One roll decides for the whole list: a `BuffRate` of 250 lets 0 to 249 through. It is
        // drawn before the buff system is looked at, so the generator moves on equally without
        // one.
        if (Random::Range(0, 1000) >= m_Row.BuffRate)
            return;
        // Each attach may despawn either of the two; a released system ignores the rest.
        BuffSystem* buffs = m_Victim.GetBuffSystem();
        const LifeHandle<Entity> attacker = m_Attacker;
        if (!buffs)
            return;
        for (const int buffId : m_Row.Buff) {
            if (fromBuff)
                buffs->AddNeedAddBuff(buffId, attacker.Get(), &m_Attack);
            else
                buffs->AttachBuff(buffId, attacker.Get(), &m_Attack);
        }
    }

    const SkillDamageBusinessData& m_Row;
    Entity* const m_Attacker;
    const AttributeBaseData& m_Attack;
    Entity& m_Victim;
    const AttributeBaseData& m_Defence;
};

} // namespace

void CommonUtility::PerformDamage(Entity* attacker, const AttributeBaseData& attributeBaseData, Entity& victim,
                                  int damageId, float hittedAngle, bool fromBuff, int multiple) {
    TARN_ASSERT(std::isfinite(hittedAngle), hittedAngle, damageId, attacker);
    // A listener may change the attributes, or end the bullet or buff that holds them.
    const AttributeBaseData attack = attributeBaseData;
    const LifeHandle<Entity> source = attacker;
    const LifeHandle<Entity> target = &victim;
    if (!target || !victim.ActorData)
        return;

    // Sent before the row is looked up, so listeners hear of an unknown `damageId` too. What they
    // change on the victim counts in this hit, while the attack values are those copied above.
    Post<EntityPerformDamageSignal>(&victim, source.Get());
    const SkillDamageBusinessData* row = Tables::Row<SkillDamageBusinessDataList>(damageId);
    if (!row || !target)
        return;

    // If a listener has removed the attacker, the hit still lands, worked out from the copied
    // attributes with a null attacker.
    DamageResult result = Formula(*row, source.Get(), attack, victim).Calculate(fromBuff);
    // The victim is tested again, since a buff attached by `Calculate` may have despawned it.
    if (EntityHealth* health = target ? victim.GetEntityHealth() : nullptr) {
        // Multiplied after rounding: 10.4 is rounded to 10, and three times that is 30, not 31. An
        // overflow saturates.
        result.Damage = SaturatingProduct(result.Damage, multiple);
        health->ApplyDamage(source.Get(), result, hittedAngle);
    }
}

// Works out a hit without the signal and without touching health. It is no mere preview, though:
// it draws the same rolls and attaches the buffs. An unknown row or a victim without `ActorData`
// gives a default result.
DamageResult CommonUtility::CalculationsDamageResult(Entity* attacker, const AttributeBaseData& attributeBaseData,
                                                     Entity& victim, int damageId, bool fromBuff) {
    const SkillDamageBusinessData* row = Tables::Row<SkillDamageBusinessDataList>(damageId);
    if (!row || !victim.ActorData)
        return {};
    return Formula(*row, attacker, attributeBaseData, victim).Calculate(fromBuff);
}
