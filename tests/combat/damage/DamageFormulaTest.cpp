/*
 * Checks the damage calculation against numbers worked out by hand, and then what surrounds that
 * number. The table test writes one damage row per case, starts the arena and calculates each case
 * on a fresh victim, while Random hands out scripted draws. The other tests show when the buffs of
 * a row reach the victim, and what follows when the announcement of a hit changes the attacker or
 * removes the victim.
 */
#include "battle/world/CommonUtility.h"
#include "engine/core/Random.h"
#include "tests/support/game/CombatArena.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

using A = AttributeConst;
using Values = std::vector<std::pair<int, std::int64_t>>;
using DamageFormula = CombatArena;

// Damage rows count up from FirstRow through the same numbers as the enemy and buff rows, so the
// second case has damage row 900001, which is also Burn. This needs the ids to be looked up in
// separate tables.
constexpr int FirstRow = 900000, Boss = 900010, Flier = 900011, Burn = 900001, Slow = 900002;
/// A roll that only a certain thing passes, and the draw for the buffs.
constexpr double No = 0.999, BuffDraw = 999;

/// The attacker has 100 attack and 400 of 1,000 health. The victim has 550 of 1,000, and shoots from the ground.
struct Case {
    // Rates are thousandths: Dmg=1500 and FixedDmg=7 give 1.5 x 100 + 7 = 157. With DmgType=5, Dmg
    // is a plain factor instead, so -1000 times 50 attack is -50000.
    const char* Row;
    // Halves go to the even neighbour: 0.5 x 5 = 2.5 becomes 2, but 0.5 x 7 = 3.5 becomes 4. A
    // negative result is healing, and one beyond the range stops at INT64_MIN.
    std::int64_t Damage;
    Values Attack, Defence;
    /// Dodge, parry, critical, health part; as far as they are drawn.
    std::vector<double> Rolls{No, No, No, No};
    // Parry is looked for at the start and crit at the end, so a case with both has to name parry
    // first.
    std::string Flags;
    // Against Boss the health part and its roll are left out unless the row has DmgBoss=1, which
    // is why such cases list three rolls.
    int Victim = Battlefield::EnemyId;
    std::vector<int> Buffs;
    // Without an attacker, DmgOwnHP=100 adds nothing to the 100, where it would add 0.1 x 400 =
    // 40, but its roll is still drawn.
    bool HasAttacker = true;
};

// Each value is twice the one before, so the sum tells which bonuses were counted. The plain enemy
// gets ground, long and monster, 10 + 40 + 160 = 210 thousandths, hence 121.
const Values Bonuses{{A::GroundDmgRate, 10},   {A::AirDmgRate, 20},       {A::LongDmgRate, 40},
                     {A::ShortDmgRate, 80},    {A::MonsterDmgRate, 160},  {A::BossDmgRate, 320},
                     {A::BurningDmgRate, 640}, {A::SlowDownDmgRate, 1280}};
const Values ByType{{A::GeneralDmgRate, 100}, {A::SkillDmgRate, 300}};
const Values Elements{{A::EleFireRate, 100}, {A::EleIceRate, 200}, {A::EleThunderRate, 400}, {A::EleCorrodeRate, 600}};
// Bonus and resistance are separate factors: thunder gives 100 x 1.4 x 0.9 = 126, and a fire
// resistance of 1000 leaves 0 whatever the bonus.
const Values Resistances{{A::EleFireRes, 1000}, {A::EleIceRes, 500}, {A::EleThunderRes, 100}, {A::EleCorrodeRes, 250}};

// clang-format off
const Case Cases[] = {
    {"Dmg=1500 FixedDmg=7", 157},
    {"Dmg=500", 2, {{A::Atk, -95}}},
    {"Dmg=500", 4, {{A::Atk, -93}}},

    {"DmgAddPer=1|600|500", 150}, {"DmgAddPer=1|500|500", 100},
    {"DmgAddPer=2|500|500", 150}, {"DmgAddPer=2|600|500", 100},
    {"DmgAddPer=3|100|200", 180}, {"DmgAddPer=3|150|200", 160}, {"DmgAddPer=3|0|200", 100},
    {"DmgAddPer=4|600|500", 100}, {"DmgAddPer=1|600", 100},

    {"", 0, {}, {{A::Dodge, 250}}, {0.25}, "miss"},
    {"", 100, {}, {{A::Dodge, 250}}, {0.26, No, No, No}},
    {"isMustHit=1", 100, {}, {{A::Dodge, 1000}}, {No, No, No}},
    {"", 70, {}, {{A::Parry, 500}, {A::ParryDmg, 300}}, {No, 0.5, No, No}, "parry"},
    {"DmgRate=1000 DmgHP=100", 55, {}, {{A::Parry, 1000}, {A::ParryDmg, 1000}}, {No, No, No, No}, "parry"},
    {"", 250, {{A::Crit, 500}, {A::CritDmg, 2500}}, {{A::CritRes, 250}}, {No, No, 0.25, No}, "crit"},
    {"", 100, {{A::Crit, 500}, {A::CritDmg, 2500}}, {{A::CritRes, 250}}, {No, No, 0.26, No}},
    {"CritAdd=1", 100, {}, {}, {No, No, 1, No}, "crit"},

    {"DmgType=1", 110, ByType}, {"DmgType=2", 100, ByType}, {"DmgType=3", 100, ByType}, {"DmgType=4", 130, ByType},
    {"", 121, Bonuses},
    {"", 126, Bonuses, {}, {No, No, No, No}, "", Flier},
    {"", 137, Bonuses, {}, {No, No, No}, "", Boss},
    {"", 185, Bonuses, {}, {No, No, No, No}, "", Battlefield::EnemyId, {Burn}},
    {"", 313, Bonuses, {}, {No, No, No, No}, "", Battlefield::EnemyId, {Burn, Slow}},
    {"EleType=0", 100, Elements, Resistances}, {"EleType=1", 0, Elements, Resistances}, {"EleType=1", 110, Elements},
    {"EleType=2", 60, Elements, Resistances}, {"EleType=3", 126, Elements, Resistances},
    {"EleType=4", 120, Elements, Resistances},
    {"", -50, {}, {{A::DmgReduce, 1500}}},
    // (2 x 1.5 x 100 + 20) x 2 x 0.5 x 1.25 x (0.25 + 0.25 + 1) x (1.5 x 0.5) x 0.8 + 55
    {"Dmg=2000 DmgAddPer=1|600|500 FixedDmg=20 CritAdd=1 EleType=2 DmgRate=1000 DmgHP=100", 415,
     {{A::CritDmg, 2000}, {A::GeneralDmgRate, 250}, {A::GroundDmgRate, 250}, {A::TeamDmgRate, 250}, {A::EleIceRate, 500}},
     {{A::Parry, 1000}, {A::ParryDmg, 500}, {A::EleIceRes, 500}, {A::DmgReduce, 200}}, {No, No, No, No}, "parry crit"},

    {"DmgRate=1000 DmgHP=100 DmgMaxHP=500", 155}, {"DmgRate=1000 DmgHP=-100 DmgMaxHP=100", 200},
    {"DmgRate=1000 DmgLostHP=100 DmgOwnHP=500", 145}, {"DmgRate=1000 DmgOwnHP=100", 140},
    {"DmgRate=1000 DmgOwnMaxHP=100", 200}, {"DmgRate=1000 DmgOwnLostHP=100", 160}, {"DmgRate=900 DmgHP=100", 100},
    {"DmgRate=1000 DmgOwnHP=100", 100, {}, {}, {No, No, No, No}, "", Battlefield::EnemyId, {}, false},
    {"DmgRate=1000 DmgHP=100", 100, {}, {}, {No, No, No}, "", Boss},
    {"DmgRate=1000 DmgHP=100 DmgBoss=1", 155, {}, {}, {No, No, No, No}, "", Boss},

    {"DmgType=5 Dmg=-1000", -50000, {{A::Atk, -50}}, {{A::Dodge, 1000}}, {No}},
    // 1.5 x (2 x -100 - 20), and 2 x 45 x 1.5 more
    {"DmgType=5 Dmg=-1 FixedDmg=-20", -330, {{A::CureHpRate, 1000}}, {{A::RestoreHp, 500}}, {No}},
    {"DmgType=5 Dmg=-1 FixedDmg=-20 DmgRate=1000 DmgHP=100 DmgLostHP=-100", -465, {{A::CureHpRate, 1000}},
     {{A::RestoreHp, 500}}, {No}, "", Boss},
    {"DmgType=5 Dmg=0 DmgRate=1000 DmgOwnLostHP=-100", -60, {}, {}, {No}},
    {"DmgType=5 Dmg=-2000000000", INT64_MIN, {{A::Atk, 1'000'000'000'000}}, {}, {No}},
};
// clang-format on

TEST_F(DamageFormula, GivesTheValuesWorkedOutByHand) {
    // Both loops go through the table in the same order, so that each case meets its own row
    // again.
    for (int id = FirstRow; const Case& test : Cases)
        DamageRow(id++, test.Row);
    AddEnemyRows(Boss, "ActorType=4");
    AddEnemyRows(Flier, "ActorType=8 PosType=1 AtkType=1");
    BuffRow(Burn, "StatusMark=1");
    BuffRow(Slow, "StatusMark=2");
    Start();
    Entity& attacker = Hero();
    SetHp(attacker, 400);

    for (int id = FirstRow; const Case& test : Cases) {
        SCOPED_TRACE(fmt::format("case {0}: {1}", id - FirstRow, test.Row));
        AttributeBaseData attack{{A::Atk, 100}};
        attack.AddAttributeValue(test.Attack);
        // A new victim for each case keeps the defence and the buffs of one case out of the next.
        Entity& victim = Enemy(test.Victim);
        victim.AttributeData.AddAttributeValue(test.Defence);
        SetHp(victim, 550);
        for (const int buff : test.Buffs)
            Attach(victim, buff);

        constexpr int Unused = 123456;
        std::vector<double> draws = test.Rolls;
        // The buff draw comes last, also after a miss. Unused behind it is a marker that Range has
        // to hand out next: with a roll too few an earlier draw is still waiting, and with a roll
        // too many the marker is already gone.
        draws.insert(draws.end(), {BuffDraw, Unused});
        Random::Script(draws);
        const DamageResult result = CommonUtility::CalculationsDamageResult(test.HasAttacker ? &attacker : nullptr,
                                                                            attack, victim, id++, false);
        EXPECT_EQ(Random::Range(0, 1), Unused) << "another number of rolls";
        EXPECT_EQ(result.Damage, test.Damage);
        EXPECT_EQ(result.Miss, test.Flags == "miss");
        EXPECT_EQ(result.Parry, test.Flags.starts_with("parry"));
        EXPECT_EQ(result.Crit, test.Flags.ends_with("crit"));
        victim.Despawn();
    }
}

TEST_F(DamageFormula, BuffsAreRolledAlsoForADodgeAndWaitWhenABuffHasHit) {
    DamageRow(FirstRow, "BuffRate=300 Buff=900001|900002 OrHitAction=1 DmgType=4 EleType=3");
    BuffRow(Burn);
    BuffRow(Slow);
    Start();
    Entity& victim = Enemy();
    victim.AttributeData.Dodge = 1000;
    const auto strike = [&](double draw, bool fromBuff) {
        // A dodge of 1000 turns the roll of 0.5 into a miss, so the second value is the buff draw.
        // It has to be below BuffRate: 300 fails against 300 and 299 passes.
        Random::Script({0.5, draw});
        return CommonUtility::CalculationsDamageResult(nullptr, {}, victim, FirstRow, fromBuff);
    };

    strike(300, false);
    EXPECT_FALSE(Has(victim, Burn));
    const DamageResult result = strike(299, true);
    EXPECT_EQ(std::tuple(result.SkillDamageId, result.PlayHitAni, result.FromBuff, result.DamageType, result.EleType),
              std::tuple(FirstRow, true, true, DamageType::Initiative, EleType::Thunder));
    EXPECT_FALSE(Has(victim, Burn));
    StepBuffs(victim);
    EXPECT_TRUE(Has(victim, Burn) && Has(victim, Slow));

    // Slow has to go first, or finding it after the next strike would prove nothing.
    victim.GetBuffSystem()->RemoveBuff(Slow);
    strike(299, false);
    EXPECT_TRUE(Has(victim, Slow));
}

TEST_F(DamageFormula, AHitIsAnnouncedFirstAndKeepsTheAttributesOfThatMoment) {
    DamageRow(FirstRow);
    Start();
    Entity& attacker = Hero();
    Entity& victim = Enemy();
    int announced = 0;
    SignalOf<EntityPerformDamageSignal>().AddListener([&](Entity*, Entity*) {
        // A hit that read the attack after its announcement would cost far more than the 100
        // expected of it.
        attacker.AttributeData.Atk += 1000;
        if (++announced == 3)
            victim.Despawn();
    });

    // This is announced once in spite of its multiple, and takes 3 x 100 from 1000. The call
    // without a row is announced too, so the last call is the third, and its victim is gone before
    // the damage.
    CommonUtility::PerformDamage(&attacker, attacker.AttributeData, victim, FirstRow, 0, false, /*multiple=*/3);
    EXPECT_EQ(Hp(victim), 700);
    CommonUtility::PerformDamage(&attacker, attacker.AttributeData, victim, FirstRow + 1, 0);
    EXPECT_EQ(Hp(victim), 700) << "there is no such row";
    CommonUtility::PerformDamage(&attacker, attacker.AttributeData, victim, FirstRow, 0);
    EXPECT_EQ(announced, 3);
    EXPECT_FALSE(victim.Dead);
}

} // namespace
