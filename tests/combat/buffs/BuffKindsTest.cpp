/*
 * Checks what each kind of buff does, with AttriID choosing the kind and AttriNum holding its
 * numbers. A test writes its rows before Start, spawns entities, attaches buffs, and then compares
 * health, attributes or held buffs after hits and buff steps. Steps last 20 ms, so an interval of
 * 60 is three of them. Entity objects are used again after Despawn, which some tests rely on.
 */
#include "battle/state/BattleCommandEvent.h"
#include "battle/world/CommonUtility.h"
#include "combat/buffs/Buff_EncircleBulletSpeed.h"
#include "combat/buffs/ShieldBuffs.h"
#include "engine/render/MeshRenderer.h"
#include "engine/trees/TreeOwner.h"
#include "tests/support/game/CombatArena.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

class BuffKinds : public CombatArena {
protected:
    static constexpr int A = 900001, B = 900002, C = 900003;
    using Points = std::vector<std::int64_t>;

    // Repeated attaching adds layers, up to nine, unless the cells say otherwise.
    void KindRow(int id, std::string_view cells) { BuffRow(id, fmt::format("AddMethod=1 AddMaxLayer=9 {0}", cells)); }
    /// One row for each case, from `A` on.
    void KindRows(const auto& cases) {
        // Callers walk the same array with a counter that also starts at `A`, so the two loops
        // must stay in step.
        for (int id = A; const auto& test : cases)
            KindRow(id++, test.Row);
    }
};

// For AttriID=4 the last number is the hits blocked per layer, where 0 still blocks one and -1 has
// no end. A shield, AttriID=5, holds thousandths of the caster's attack (0) or health (1), or a
// plain amount (2): 0|105 gives 31.5, so 69 of 100 get through. AttriID=8 leaves 1 health once:
// after 100, a hit of 5000 takes 899.
TEST_F(BuffKinds, ThoseInTheWayOfAHitChangeWhatItTakes) {
    // The owner has 1,000 health and 100 attack, the caster 2,000 and 300.
    const struct {
        const char* Row;
        // Layers add up for shields, 2 * 300 = 600, which a hit of 500 and 100 of the next use up.
        // They do not for a rebound of mode 3, which returns 5 of 11 with two layers.
        int Layers;
        // For AttriID=11, mode 1 returns thousandths of the caster's attack, 300 * 0.1 * 2 layers
        // = 60, and mode 2 of the holder's, 100 * 0.1 = 10. A last number of 1000 is a pause in
        // ms: no time passes between the hits, so one is answered.
        Points Hits, Lost, AttackerLost{};
    } cases[] = {
        {"AttriID=4 AttriNum=0|2", 1, {10, 10, 10}, {0, 0, 10}},
        {"AttriID=4 AttriNum=0|1", 2, {10, 10, 10}, {0, 0, 10}},
        {"AttriID=4 AttriNum=0|0", 1, {10, 10}, {0, 10}},
        {"AttriID=4 AttriNum=0|-1", 1, {10, 10, 10}, {0, 0, 0}},
        {"AttriID=5 AttriNum=2|30|0", 1, {100, 10}, {70, 10}},
        {"AttriID=5 AttriNum=2|30|0", 1, {30, 10}, {0, 10}},
        {"AttriID=5 AttriNum=2|300|0", 2, {500, 101}, {0, 1}},
        {"AttriID=5 AttriNum=1|100|0", 1, {300}, {100}},
        {"AttriID=5 AttriNum=0|105|0", 1, {100}, {69}},
        {"AttriID=5 AttriNum=2|30", 1, {100}, {100}},
        {"AttriID=8 AttriNum=0", 1, {100, 5000, 1}, {100, 899, 1}},
        {"AttriID=10 AttriNum=2|2|9", 2, {900, 900, 900}, {0, 0, 900}},
        {"AttriID=11 AttriNum=1|100|0", 2, {10, 10}, {10, 10}, {60, 60}},
        {"AttriID=11 AttriNum=2|100|1000", 1, {10, 10, 10}, {10, 10, 10}, {10, 0, 0}},
        {"AttriID=11 AttriNum=3|500|0", 2, {11, 40}, {11, 40}, {5, 20}},
        {"AttriID=12 AttriNum=500", 1, {100}, {100}},
        {"AttriID=12 AttriNum=1000", 3, {100}, {100}},
    };
    KindRows(cases);
    Start();
    for (int id = A; const auto& test : cases) {
        SCOPED_TRACE(test.Row);
        Entity& caster = Hero();
        caster.AttributeData.Hp = 2000, caster.AttributeData.Atk = 300;
        Entity& owner = Enemy();
        for (int layer = 0; layer < test.Layers; ++layer)
            Attach(owner, id, &caster);
        Points lost, attackerLost;
        for (const std::int64_t damage : test.Hits) {
            const std::int64_t before = Hp(owner), attackerBefore = Hp(caster);
            Hit(owner, damage, &caster);
            lost.push_back(before - Hp(owner));
            attackerLost.push_back(attackerBefore - Hp(caster));
        }
        EXPECT_EQ(lost, test.Lost);
        // An empty list stands for an attacker that loses nothing, so it becomes one zero for each
        // hit.
        EXPECT_EQ(attackerLost, test.AttackerLost.empty() ? Points(lost.size()) : test.AttackerLost);
        // Both must leave, or a holder of AttriID=12 would still be there to share the hits of the
        // next case.
        owner.Despawn(), caster.Despawn();
        ++id;
    }
}

// Health gained through AttriID=3 stays after the buff, up to the maximum, while AttriID=7 takes
// it back. In the last case 1700 is first cut to the maximum of 1000, then loses 1200 and stops at
// 1. Attack that sank from 100 to 0 returns as 1000, since both layers give back their full 500.
TEST_F(BuffKinds, AttributesComeAndGo) {
    // The owner has 500 of 1,000 health, 100 attack, 5,000 gold and three learned skills. Each buff gets two layers.
    const struct {
        const char *Row, *During, *After;
    } cases[] = {
        {"AttriID=3 AttriNum=2|30", "500/1000 160", "500/1000 100"},
        {"AttriID=3 AttriNum=2|-500", "500/1000 0", "500/1000 1000"},
        {"AttriID=3 AttriNum=1|100", "700/1200 100", "700/1000 100"},
        {"AttriID=3 AttriNum=14|250", "1000/1500 100", "1000/1000 100"},
        {"AttriID=3 AttriNum=14|-100", "500/800 100", "500/1000 100"},
        {"AttriID=3 AttriNum=2|30|0", "500/1000 100", "500/1000 100"},
        {"AttriID=7 AttriNum=2|1|20|999", "500/1000 140", "500/1000 100"},
        {"AttriID=7 AttriNum=2|2|500|999", "500/1000 200", "500/1000 100"},
        {"AttriID=7 AttriNum=2|3|60000|999", "500/1000 160", "500/1000 100"},
        {"AttriID=7 AttriNum=2|4|100|300", "500/1000 700", "500/1000 100"},
        {"AttriID=7 AttriNum=2|5|2000|999", "500/1000 112", "500/1000 100"},
        {"AttriID=7 AttriNum=2|6|2000|999", "500/1000 100", "500/1000 100"},
        {"AttriID=7 AttriNum=1|2|1000|999", "700/1200 100", "500/1000 100"},
        {"AttriID=7 AttriNum=14|2|2000|999", "900/1400 100", "500/1000 100"},
        {"AttriID=7 AttriNum=1|1|600|999", "1700/2200 100", "1/1000 100"},
    };
    KindRows(cases);
    PassiveRow(A, "OrRLSkill=1");
    Start();
    // Mode 4 of AttriID=7 takes thousandths of the gold: 5000 * 0.1 = 500, held to 300 by the last
    // number, so two layers add 600.
    Battle().SetCurGold(5000);
    for (int id = A; const auto& test : cases) {
        HeroEntity& owner = Hero();
        const auto state = [&] {
            return fmt::format("{0}/{1} {2}", Hp(owner), owner.AttributeData.TotalHp(), owner.AttributeData.TotalAtk());
        };
        SetHp(owner, 500);
        // Mode 5 counts these: 3 skills * 2 = 6 for each layer, hence 112.
        for (int i = 0; i < 3; ++i)
            owner.RoguelikeSystem->AddSkill(A);
        Attach(owner, id), Attach(owner, id);
        EXPECT_EQ(state(), test.During) << test.Row;
        // Takes both layers at once, and moves on to the row of the next case.
        owner.GetBuffSystem()->RemoveBuff(id++);
        EXPECT_EQ(state(), test.After) << test.Row;
        owner.Despawn();
    }
}

// The newest stun gives the type, and when it ends the older one shows again. The tree stays
// stopped until the last has gone.
TEST_F(BuffKinds, TheLastStunToEndFreesItsOwner) {
    BuffRow(A, "AttriID=1");
    BuffRow(B, "AttriID=2");
    Start();
    EnemyEntity& owner = Enemy();
    Run(3);
    const auto state = [&] {
        // Each look at the state also checks that the tree runs exactly when the owner is not
        // stunned.
        EXPECT_NE(owner.GetTreeOwner()->IsRunning(), owner.IsStunning);
        return !owner.IsStunning ? "free" : owner.GetStunType() == StunType::Frozen ? "frozen" : "dizzy";
    };
    Attach(owner, A), Attach(owner, B);
    EXPECT_STREQ(state(), "dizzy");
    owner.GetBuffSystem()->RemoveBuff(B);
    EXPECT_STREQ(state(), "frozen");
    owner.GetBuffSystem()->RemoveBuff(A);
    EXPECT_STREQ(state(), "free");

    Attach(owner, A), Attach(owner, B);
    // Leaving play clears the stun flag but must not start the tree again.
    owner.Despawn();
    EXPECT_FALSE(owner.IsStunning);
    EXPECT_FALSE(owner.GetTreeOwner()->IsRunning());
}

TEST_F(BuffKinds, ABurnTicksByLayersWithItsCastersLastAttack) {
    DamageRow(A, "Dmg=100");
    DamageRow(B, "Dmg=0 BuffRate=1000 Buff=900001");
    KindRow(A, "AttriID=6 AttriNum=900001|0|60");
    Start();
    Entity& caster = Enemy();
    const auto losses = [](Entity& owner, int steps) {
        Points lost;
        while (steps-- > 0) {
            const std::int64_t before = Hp(owner);
            StepBuffs(owner);
            lost.push_back(before - Hp(owner));
        }
        return lost;
    };
    Entity& owner = Enemy();
    Attach(owner, A, &caster);
    // The first step ticks at once, and the next tick comes three steps later. Each takes 100 *
    // 0.1 = 10.
    EXPECT_EQ(losses(owner, 4), (Points{10, 0, 0, 10}));
    Attach(owner, A, &caster);
    caster.AttributeData.Atk = 200;
    // A new layer does not shift the rhythm: this is the fifth step, and the next tick is due on
    // the seventh.
    EXPECT_EQ(losses(owner, 1), (Points{0}));
    caster.Despawn();
    Enemy().AttributeData.Atk = 5; // the caster's object, in a new life
    // Two layers * 200 * 0.1 = 40. The 200 outlives the caster, and the 5 of the entity now in its
    // object must not be read.
    EXPECT_EQ(losses(owner, 2), (Points{0, 40}));

    // Lit by a bullet whose caster has left.
    Entity& other = Enemy();
    // Damage row `B` does no harm itself but brings the burn. The attack of 700 comes from the
    // attributes passed in, so the first tick takes 70.
    CommonUtility::PerformDamage(nullptr, {{AttributeConst::Atk, 700}}, other, B, 0);
    EXPECT_EQ(losses(other, 1), (Points{70}));
}

TEST_F(BuffKinds, EnergyComesAtAnInterval) {
    KindRow(A, "AttriID=13 AttriNum=1|3|60");
    KindRow(B, "AttriID=13 AttriNum=0|100|60");
    Start();
    Entity& hero = Hero();
    Attach(hero, A), Attach(hero, A);
    // Ticks fall on steps 1 and 4, and each gives 3 * 2 layers.
    StepBuffs(hero, 4);
    EXPECT_FLOAT_EQ(hero.CurEnergy, 12);
    hero.GetBuffSystem()->RemoveBuff(A);
    Attach(hero, B);
    StepBuffs(hero);
    // Mode 0 gives thousandths of the full energy, here 100, so a tenth.
    EXPECT_FLOAT_EQ(hero.CurEnergy, 12 + hero.FullEnergy() / 10);
}

TEST_F(BuffKinds, AShieldMayEndWithItsLevelAndALimitShieldChargesMoreForFlames) {
    KindRow(A, "AttriID=5 AttriNum=2|30|1");
    KindRow(B, "AttriID=5 AttriNum=2|30|0");
    KindRow(C, "AttriID=10 AttriNum=5|1|3");
    Start();
    Entity& owner = Enemy();
    Attach(owner, A), Attach(owner, B);
    // The event alone does not end shield `A`: at level 0 it stays, and it goes once the level has
    // changed. `B`, with a last number of 0, outlasts both.
    for (const int level : {0, 1}) {
        Battle().SetCurrentLevel(level);
        Events().Dispatch(BattleCommandEvent::EnterNewLevel);
        StepBuffs(owner);
        EXPECT_EQ(Has(owner, A), level == 0);
        EXPECT_TRUE(Has(owner, B));
    }

    Entity& other = Enemy();
    Attach(other, C);
    DamageResult flame(500);
    flame.EleType = EleType::Flame;
    // Of the 5 the shield holds, a flame takes 3 and another hit 1, whatever their damage, so 1 is
    // left and no health is lost.
    EXPECT_EQ(Hit(other, flame), 3);
    EXPECT_EQ(Hit(other, 500), 1);
    EXPECT_EQ(other.GetBuffSystem()->GetBuffByType<Buff_LimitShield>()->CurResistValue(), 1);
    EXPECT_EQ(Hp(other), 1000);
}

TEST_F(BuffKinds, ASavedLifeAndAFullMarkBringAnotherBuff) {
    KindRow(A, "AttriID=8 AttriNum=900003");
    KindRow(B, "AttriID=14 AttriNum=3|900003");
    BuffRow(C);
    Start();
    Entity& saved = Enemy();
    Attach(saved, A);
    Hit(saved, 1000);
    // The saving buff does not bring its successor during the hit. The next step does, and drops
    // the old buff too.
    EXPECT_FALSE(Has(saved, C));
    StepBuffs(saved);
    EXPECT_TRUE(Has(saved, C) && !Has(saved, A));

    Entity& marked = Enemy();
    for (const int layers : {1, 2, 3}) {
        Attach(marked, B);
        // The third layer brings the other buff within Attach itself. The full mark is gone after
        // the next step.
        EXPECT_EQ(Has(marked, C), layers == 3);
    }
    StepBuffs(marked);
    EXPECT_FALSE(Has(marked, B));
}

TEST_F(BuffKinds, ARingsSpeedAddsUpAndItsRadiusHasOneDecimal) {
    KindRow(A, "AttriID=9 AttriNum=1250|100");
    Start();
    Entity& owner = Hero();
    // The second round, with one layer, shows that a removed buff leaves no speed behind.
    for (const int layers : {3, 1}) {
        for (int i = 0; i < layers; ++i)
            Attach(owner, A);
        const auto* buff = owner.GetBuffSystem()->GetBuffByType<Buff_EncircleBulletSpeed>();
        EXPECT_EQ(std::pair(buff->GetRadius(), buff->GetSpeedRate()), std::pair(1.2f, 100 * layers));
        owner.GetBuffSystem()->RemoveBuff(A);
        StepBuffs(owner);
    }
}

TEST_F(BuffKinds, OnlyTheFirstHolderSharesAndNeverMoreThanTheHit) {
    KindRow(A, "AttriID=12 AttriNum=500");
    Start();
    // Both numbers need more than 32 bits, so a narrowed sum would show. `Full` is far above
    // `Blow`, so nobody dies of a hit.
    constexpr std::int64_t Full = 1LL << 40, Blow = 1LL << 33;
    Entity* camp[] = {&Enemy(), &Enemy(), &Enemy()};
    const auto losses = [&] {
        for (Entity* mate : camp) {
            mate->AttributeData.Hp = Full;
            SetHp(*mate, Full);
        }
        Hit(*camp[0], Blow);
        return Points{Full - Hp(*camp[0]), Full - Hp(*camp[1]), Full - Hp(*camp[2])};
    };
    // The last of the camp gets its buff first, yet the one in the middle shares: the place in the
    // camp decides, not the order of attaching.
    Attach(*camp[2], A), Attach(*camp[1], A);
    EXPECT_EQ(losses(), (Points{Blow / 2, Blow / 2, 0}));
    // Three layers ask for 1500 thousandths, but the share stops at the whole hit.
    Attach(*camp[1], A), Attach(*camp[1], A);
    EXPECT_EQ(losses(), (Points{0, Blow, 0}));
    // A dead holder is passed over even with its health set back to full, and the next one takes
    // its half.
    camp[1]->Die(nullptr);
    EXPECT_EQ(losses(), (Points{Blow / 2, 0, Blow / 2}));
}

TEST_F(BuffKinds, TwoReboundsAnswerEachOtherOnlyWhileTheyShrink) {
    KindRow(A, "AttriID=11 AttriNum=2|100|0");
    KindRow(B, "AttriID=11 AttriNum=3|500|0");
    KindRow(C, "AttriID=11 AttriNum=3|999|0");
    Start();
    int hits = 0;
    SignalOf<EntityBeHitSignal>().AddListener([&](Entity*, Entity*, const DamageResult&) { ++hits; });
    const auto duel = [&](int buffId) {
        Entity& victim = Enemy();
        Entity& attacker = Enemy();
        Attach(victim, buffId), Attach(attacker, buffId);
        hits = 0;
        Hit(victim, 40, &attacker);
        return Points{1000 - Hp(victim), 1000 - Hp(attacker), hits};
    };
    // The hit of 40 is answered with 10, and that with 10. A third 10 would not be smaller than
    // the last, so it ends there.
    EXPECT_EQ(duel(A), (Points{40 + 10, 10, 3}));
    // Halves, rounded down, run 40, 20, 10, 5, 2, 1, and the seventh hit takes nothing.
    EXPECT_EQ(duel(B), (Points{40 + 10 + 2, 20 + 5 + 1, 7}));
    // 40, 39, ... 8: the even ones, and the odd ones.
    EXPECT_EQ(duel(C), (Points{408, 384, 33}));
}

TEST_F(BuffKinds, TwoSidesThatReboundAndShareMakeFewHitsOfOne) {
    KindRow(A, "AttriID=11 AttriNum=3|999|0");
    KindRow(B, "AttriID=12 AttriNum=500");
    Start();
    Entity* fighters[] = {&Hero(), &Hero(), &Enemy(), &Enemy()};
    for (Entity* fighter : fighters) {
        fighter->AttributeData.Hp = 1LL << 40;
        SetHp(*fighter, 1LL << 40);
        Attach(*fighter, A), Attach(*fighter, B);
    }
    int hits = 0;
    SignalOf<EntityBeHitSignal>().AddListener([&](Entity*, Entity*, const DamageResult&) { ++hits; });
    Hit(*fighters[0], 1LL << 30, fighters[2]);
    // More than the 33 of a plain duel shows that shared hits are answered too. The upper bound
    // catches growth: a chain that doubled 32 times would reach billions.
    EXPECT_GT(hits, 33);
    EXPECT_LE(hits, 201);
}

TEST_F(BuffKinds, TheEndOfATintOrShieldShowsTheOneThatLasts) {
    BuffRow(A, "ColorChange=255|0|0"), BuffRow(B, "ColorChange=0|255|0");
    Start();
    EnemyEntity& owner = Enemy();
    const auto tint = [&] {
        // The renderer's override is read, not the buff, so this sees what is drawn. A cell of 255
        // arrives as 1, and with no tint left the colour is white.
        const Color color =
            owner.GetObject().GetComponentInChildren<MeshRenderer>()->Overrides().GetColor("_ToonColor");
        return std::tuple(color.r, color.g, color.b);
    };
    Attach(owner, A), Attach(owner, B);
    EXPECT_EQ(tint(), std::tuple(0, 1, 0));
    owner.GetBuffSystem()->RemoveBuff(B);
    EXPECT_EQ(tint(), std::tuple(1, 0, 0));
    owner.GetBuffSystem()->RemoveBuff(A);
    EXPECT_EQ(tint(), std::tuple(1, 1, 1));
}

} // namespace
