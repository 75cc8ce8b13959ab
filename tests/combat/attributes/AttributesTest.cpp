/*
 * Pins down the arithmetic of attributes: which field an id reaches, how rates and team twins join
 * into totals, how two sets add up, and how scripts see the same types. Rates count in
 * thousandths, so 200 adds a fifth. The first three tests work on plain data, while the last needs
 * the arena for its script state.
 */
#include "combat/attributes/AttrItemData.h"
#include "combat/attributes/AttributeBaseData.h"
#include "combat/attributes/AttributeField.h"
#include "engine/script/ScriptState.h"
#include "engine/script/ScriptTable.h"
#include "shell/script/LuaManager.h"
#include "shell/session/PlayerData.h"
#include "tests/support/game/Arena.h"

#include <set>

using namespace Engine;
using A = AttributeConst;

TEST(Attributes, EachIdReachesOneFieldAndOnlySomeStopAtZero) {
    // These ids stop at zero: 300 less 500 leaves 0 for them and -200 for the others.
    const std::set<int> floored{1, 2, 4, 5, 6, 8, 9, 10, 11, 31, 32, 33, 34, 35, 36, 37, 38};
    // Each of these ids exists a second time at 100 more, so 106 is valid and 101 is not. The
    // twins are not floored, whatever their base id does.
    const std::set<int> twinned{6, 8, 9, 12, 13, 14, 15, 16, 17, 21, 22, 23, 24, 25, 31, 32, 33, 34, 40, 41, 42, 43};
    for (int id = -1; id <= 200; ++id) {
        const bool exists = (id >= 1 && id <= 26) || (id >= 31 && id <= 38) || (id >= 40 && id <= 45) || id == 51 ||
                            id == 52 || twinned.contains(id - 100);
        AttributeBaseData data{{id, 300}};
        // Adding up the whole table catches a value that lands in a wrong or second field: two
        // fields would give 600. An unknown id must leave the sum at 0.
        const auto sum = [&] {
            std::int64_t all = 0;
            for (const AttributeField& field : AttributeFields)
                all += data.*field.Member;
            return all;
        };
        EXPECT_EQ(sum(), exists ? 300 : 0) << "id " << id;
        data.AddAttributeValue(id, -500);
        EXPECT_EQ(sum(), exists && !floored.contains(id) ? -200 : 0) << "id " << id;
    }
}

TEST(Attributes, TotalsJoinBaseTwinAndExtraRate) {
    AttributeBaseData data{{A::Hp, 1000},           {A::HpRate, 200},    {A::TeamHpRate, 300},   {A::Atk, 5},
                           {A::AtkRate, -500},      {A::AtkSpeed, 900},  {A::AtkSpeedRate, 500}, {A::MoveSpeed, 40},
                           {A::MoveSpeedRate, 250}, {A::Crit, 100},      {A::TeamCrit, 50},      {A::CritDmg, 500},
                           {A::RestoreMp, 8},       {A::TeamMpRate, 500}};
    // Health is 1000 * (1 + 0.2 + 0.3) * 2 = 3000. A speed rate divides the attack time, 900 / 1.5
    // = 600 ms, but multiplies movement, 40 * 1.25 = 50, which counts in tenths.
    data.ExtraHpRate = 2;
    EXPECT_EQ(data.TotalHp(), 3000);
    EXPECT_EQ(data.TotalAtk(), 2) << "2.5 goes to the even side";
    EXPECT_FLOAT_EQ(data.TotalAttackSpeed(), 0.6f);
    EXPECT_FLOAT_EQ(data.TotalMoveSpeed(), 5);
    EXPECT_FLOAT_EQ(data.TotalCritRate(), 0.15f);
    EXPECT_FLOAT_EQ(data.TotalTeamCrit(), 0.05f);
    EXPECT_FLOAT_EQ(data.TotalCritDamage(), 1);
    EXPECT_FLOAT_EQ(data.TotalRestoreMp(), 12);

    // The divisor 1 - 0.995 = 0.005 is still used as it is: 0.9 s / 0.005 = 180 s. A rate of -3000
    // would make it negative, and 0.01 takes its place, which gives 90 s.
    data.AtkSpeedRate = -995;
    EXPECT_NEAR(data.TotalAttackSpeed(), 180, 0.01);
    data.AtkSpeedRate = -3000;
    EXPECT_NEAR(data.TotalAttackSpeed(), 90, 0.01);
}

TEST(Attributes, AHeroTakesItsTwinsFromTheTeamAndASumKeepsTheLeftRates) {
    AttrItemData own, mate;
    own.Atk = 10, own.TeamAtkRate = 100;
    mate.Atk = 99, mate.TeamAtkRate = 400;
    // The base attack comes from the first argument and the team rate from the second: 10 * (1 +
    // 0.1 + 0.4) * 2 = 30. The 99 of the mate must not count.
    const AttributeBaseData hero(own, own + mate, /*extraAtkRate=*/2, /*extraHpRate=*/3);
    EXPECT_EQ(hero.TotalAtk(), 30);

    // Fields add up, 10 + 99 and 500 + 400, but the extra rates of the right side, both 7, are
    // dropped.
    const AttributeBaseData sum = hero + AttributeBaseData(mate, 7, 7);
    EXPECT_EQ(std::tuple(sum.Atk, sum.TeamAtkRate, sum.ExtraAtkRate, sum.ExtraHpRate), std::tuple(109, 900, 2.f, 3.f));
}

TEST_F(Arena, ScriptsBuildAndFillAttributes) {
    StartWithoutField();
    // The fraction 9.6 is rounded to 10, and the two damage rates given to New read back as 0.
    // Health is 200 * 1.5 * 2 = 600, with the last argument of New as the extra health rate.
    LumoFramework::InjectorFactory::Get<LuaManager>().State().DoString(R"(
        local item = AttrItemData.New { Hp = 200, Atk = 9.6, TeamMpRate = 7, MonsterDmgRate = 5, BurningDmgRate = 5 }
        assert(item.Atk == 10 and item.TeamMpRate == 7 and item.Crit == 0)
        assert(item.MonsterDmgRate == 0 and item.BurningDmgRate == 0)
        item.HpRate = 500
        local data = AttributeBaseData.New(item, 1, 2)
        assert(data.TotalHp == 600)
        data:AddAttributeValue(AttributeConst.Crit, 250)
        assert(data.TotalCritRate == 0.25)
        assert(AttributeBaseData.New { [AttributeConst.Atk] = 3 }.TotalAtk == 3))",
                                                                       "test");
    EXPECT_TRUE(std::dynamic_pointer_cast<AttrItemData>(PlayerData().Attr));
}
