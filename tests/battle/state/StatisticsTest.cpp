/*
 * Feeds attacks, hits and damage results into the battle's statistics and checks the texts, maxima
 * and records made from them. One set of results is booked for a hero who deals it, for a second
 * hero who takes it and for an enemy, so the expected sums can be followed from one short list.
 * Clearing the level's data drops the hits but keeps the tanks. A second test checks when the
 * frame rate is sampled.
 */
#include "battle/entities/EnemyEntity.h"
#include "battle/entities/HeroEntity.h"
#include "battle/state/BattleManager.h"
#include "combat/damage/EntityHealth.h"
#include "combat/skills/AbilityType.h"
#include "protocol/Stage.pb.h"
#include "tests/support/Allocations.h"
#include "tests/support/game/Arena.h"

#include <gmock/gmock.h>

using namespace Engine;
using testing::ElementsAre;

namespace {

// Builds a result of the given type; the row is what later appears as the attack's skill damage
// id, and 0 is used where a test doesn't look at it.
DamageResult Hit(DamageType type, std::int64_t damage, int row = 0) {
    DamageResult result(damage);
    result.DamageType = type;
    result.SkillDamageId = row;
    return result;
}

using Statistics = Arena;

// The hero with the higher id is added first, so the expected order 900009, 900001 can come from
// arrival and not from sorting by id.
TEST_F(Statistics, CountWhatEachTankDealsAndTakesInTheOrderOfArrival) {
    AddHeroRows(900009);
    Start();
    HeroEntity& first = AddHero(Middle, 900009);
    HeroEntity& second = AddHero(Middle);
    EnemyEntity& enemy = AddEnemy(Middle);
    BattleManager& battle = Battle();

    for (const AbilityType type :
         {AbilityType::Normal, AbilityType::Normal, AbilityType::Initiative, AbilityType::Skill}) {
        battle.OnAttack(first, type);
        battle.OnAttack(enemy, type);
    }
    for (const DamageResult& dealt :
         {Hit(DamageType::Normal, 30, 7), Hit(DamageType::Skill, 40, 8), Hit(DamageType::Initiative, 40, 9),
          Hit(DamageType::Collision, 5), Hit(DamageType::Cure, -50)}) {
        battle.AddCombatData(first, dealt, /*isAttacker=*/true);
        battle.AddCombatData(second, dealt, /*isAttacker=*/false);
        battle.AddCombatData(enemy, dealt, /*isAttacker=*/false);
        battle.OnBeHit(second, &enemy, dealt);
        // A hit may come without an attacker, so the null pointer has to be accepted.
        battle.OnBeHit(second, nullptr, dealt);
        battle.OnBeHit(enemy, &first, dealt);
    }
    second.GetEntityHealth()->SetCurHP(250);

    // For the dealer, 30 is the normal damage and 80 the sum of Skill and Initiative, 40 + 40; the
    // collision's 5 is in neither. For the taker, 115 is 30 + 40 + 40 + 5 and 50 is the cure,
    // whose damage was given as -50.
    EXPECT_EQ(battle.GetHeroCombatData(), "900009&2&1&0&0&30&80&0&0#900001&0&0&4&2&0&0&115&50");
    EXPECT_EQ(battle.GetBeHitData(), "900002&4&4&1");
    EXPECT_EQ(battle.GetOppositeHeroCombatData(), "");
    EXPECT_EQ(battle.HerosCurHealth(), "900009&1000#900001&250");
    // The best of type 1 is 30 + 80 = 110 without the collision, that of type 2 is the 115 taken,
    // and that of type 3 is the 50 cured.
    for (const auto& [type, best] : {std::pair{1, 110}, {2, 115}, {3, 50}, {4, 0}})
        EXPECT_EQ(battle.GetMaxCombatValue(type, /*isSelf=*/true), best) << type;
    const auto infos = battle.GetHeroDamageInfos();
    ASSERT_EQ(infos.size(), 2u);
    EXPECT_EQ(infos[0].attacktankid(), 900009);
    // Rows 8 and 9 both dealt 40. Only a greater damage replaces the stored maximum, so row 8
    // stays.
    EXPECT_EQ(infos[0].attackskilldamageid(), 8) << "a tie keeps the first";
    EXPECT_EQ(infos[0].maxdamage(), 40);
    // The shares are taken of the 110 dealt: 30 / 110 is 27.3% and 80 / 110 is 72.7%.
    EXPECT_THAT(battle.GetDamangeInfo(),
                testing::StartsWith("900009 : 普通伤害 27.3% 技能伤害 72.7% 治疗量 50 治疗比例 100.0%\n" +
                                    std::string(32, '-') + "\n900001"));
    // This pair has met before, so its entries exist already and a further hit must get by without
    // allocating.
    EXPECT_EQ(AllocationsOf([&] { battle.OnBeHit(second, &enemy, Hit(DamageType::Normal, 1)); }), 0u);

    battle.ClearLevelBattleData();
    EXPECT_EQ(battle.GetBeHitData(), "");
    EXPECT_THAT(battle.GetSelfTankList(), ElementsAre(900009, 900001));
}

TEST_F(Statistics, TheFrameRateIsSampledAtOnceAndThenEachSecond) {
    Start();
    Battle().ClearLevelBattleData();
    // With no samples the average is 0.0 instead of a division by zero.
    EXPECT_EQ(Battle().GetAverageFPS(), "0.0");
    Run(2.5f);
    // Samples fall at 0, 1 and 2 seconds, which makes three in 2.5 seconds.
    EXPECT_EQ(Battle().FPSList.size(), 3u);
    EXPECT_EQ(Battle().GetAverageFPS(), "50.0");

    // Clear also ends the sampling: a further second of running adds nothing to the list.
    Battle().Clear();
    Run(1);
    EXPECT_EQ(Battle().FPSList.size(), 0u);
}

} // namespace
