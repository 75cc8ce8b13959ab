/*
 * Checks what becomes of a damage result once it reaches an entity: the change of health, the
 * signals, the count of hits and the floating text. The fixture records the signals as letters, so
 * one short string shows which steps ran and in which order. Further tests cover the protection of
 * heroes, the preference that holds their health, listeners that end the victim in the middle of a
 * hit, and the allocations of a whole exchange of blows.
 */
#include "battle/world/CommonUtility.h"
#include "battle/world/GameNode.h"
#include "combat/damage/FloatingText.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/util/AppConst.h"
#include "presentation/field/BleedCritiView.h"
#include "tests/support/Allocations.h"
#include "tests/support/game/CombatArena.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

DamageResult With(std::int64_t damage, bool DamageResult::* flag) {
    DamageResult result(damage);
    result.*flag = true;
    return result;
}

class Health : public CombatArena {
protected:
    /// From now on `m_Heard` gets "h" for each hit that begins, "a" for each that is applied and "d" for each death.
    void Overhear() {
        // Call Overhear once per test, since a second set of listeners would write every letter
        // twice.
        SignalOf<EntityBeHitSignal>().AddListener([this](Entity*, Entity*, const DamageResult&) { m_Heard += 'h'; });
        SignalOf<EntityApplyDamageSignal>().AddListener(
            [this](Entity*, Entity*, const DamageResult&) { m_Heard += 'a'; });
        SignalOf<EntityDeadSignal>().AddListener([this](Entity*, Entity*) { m_Heard += 'd'; });
    }

    /// The templates of the floating texts that have come by now; waits until they are gone.
    static std::string Texts() {
        Steps(3);
        std::vector<BleedCritiView*> views;
        // Inactive views are left out, so a text that has had its time and was switched off
        // doesn't count again.
        GameNode::UI3DRoot()->GetObject().GetComponentsInChildren(views, /*includeInactive=*/false);
        std::string names;
        for (const BleedCritiView* view : views)
            names += view->GetObject().Name();
        Run(3);
        return names;
    }

    std::string m_Heard;
};

TEST_F(Health, EachSortOfResultTakesItsOwnWay) {
    Start();
    Overhear();
    const struct {
        DamageResult Result;
        // The victim starts at 600 of 1000. Healing stops at the full 1000 and damage at 0, even
        // for the extreme values, where a plain subtraction or negation would overflow.
        std::int64_t Left;
        // A miss and a result of 0 end after "h" because there is nothing to apply. The miss still
        // shows a text and counts as a hit, the 0 does neither.
        const char *Heard, *Text;
        int Counted;
    } cases[] = {
        {DamageResult(100), 500, "ha", "Fnt_Hit_Standard", 1},
        {With(100, &DamageResult::Crit), 500, "ha", "Fnt_CriticalStrike", 1},
        {With(100, &DamageResult::Parry), 500, "ha", "Fnt_Hit_Miss", 1},
        {With(0, &DamageResult::Miss), 600, "h", "Fnt_Hit_Miss", 1},
        {DamageResult(0), 600, "h", nullptr, 0},
        {DamageResult(-100), 700, "ha", "Fnt_Recovery", 0},
        {DamageResult(INT64_MIN), 1000, "ha", "Fnt_Recovery", 0},
        {DamageResult(INT64_MAX), 0, "had", "Fnt_Hit_Standard", 1},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(&test - cases);
        Entity& victim = Enemy();
        SetHp(victim, 600);
        // It stays 0 for results that change no health. Healing is reported as a negative loss:
        // from 600 to 700 gives -100.
        std::int64_t lost = 0;
        victim.GetEntityHealth()->lostHPListener = [&](int actorId, std::int64_t points) {
            EXPECT_EQ(actorId, EnemyId);
            lost = points;
        };
        const int countedBefore = victim.BeHitCount;
        Hit(victim, test.Result);
        EXPECT_EQ(Hp(victim), test.Left);
        EXPECT_EQ(lost, 600 - test.Left);
        EXPECT_EQ(victim.BeHitCount - countedBefore, test.Counted);
        // Healing must not reach the dead: a further signal would turn the expected "had" into
        // something longer.
        if (victim.Dead)
            Hit(victim, -100);
        // Taking the letters out leaves the string empty for the next case.
        EXPECT_EQ(std::exchange(m_Heard, ""), test.Heard);
        if (test.Text)
            EXPECT_THAT(Texts(), testing::HasSubstr(test.Text));
        else
            EXPECT_EQ(Texts(), "");
    }

    UPlayerPrefs::SetBool(FloatingText::ShowNumbersKey, false);
    Hit(Enemy(), 100);
    EXPECT_EQ(Texts(), "");
    EXPECT_EQ(m_Heard, "ha");
}

TEST_F(Health, ANewTextLiesBehindAllThatIsThere) {
    const auto backToFront = [] {
        std::string order;
        // The order of the children is the order of drawing, the first one being the furthest
        // back. The expected order is thus the newest text, the older one and then the health bar,
        // though the bar was attached first.
        for (const Transform* child : GameNode::UI3DRoot()->Children())
            if (child->GetObject().ActiveSelf())
                order += child->GetObject().Name() + " ";
        return order;
    };
    Start();
    Entity& victim = Enemy();
    victim.AttachHealthBar();
    Hit(victim, 100);
    Steps(3);
    Hit(victim, -50);
    Steps(3);
    EXPECT_THAT(backToFront(), testing::MatchesRegex("[^ ]*Recovery[^ ]* [^ ]*Standard[^ ]* [^ ]*HPbar_Enemy.*"));
}

TEST_F(Health, AHeroIsProtectedAfterAHitAndAfterItsRebirth) {
    // The protection lasts these 0.5 seconds: the volley after 0.4 is refused and the one after
    // 0.5 counts again, so refused hits don't prolong it.
    AddRow("Global", "ID=209 ValueFloat=0.5");
    Start();
    Entity& hero = Hero();
    DamageResult bump(10);
    bump.DamageType = DamageType::Collision;
    const auto volley = [&] {
        const std::int64_t before = Hp(hero);
        // Plain hits and collisions are protected separately and healing passes, so an unprotected
        // volley costs 100 + 10 - 1 = 109 and a protected one gives back 1.
        Hit(hero, 100), Hit(hero, 100), Hit(hero, bump), Hit(hero, bump), Hit(hero, -1);
        return before - Hp(hero);
    };
    EXPECT_EQ(volley(), 109);
    Run(0.4f);
    EXPECT_EQ(volley(), -1);
    Run(0.1f);
    EXPECT_EQ(volley(), 109);

    // The protection from the last volley has to run out first, or it would hide the one that
    // comes from the rebirth.
    Run(1);
    hero.GetEntityHealth()->Reborn();
    EXPECT_EQ(Hp(hero), 1);
    EXPECT_EQ(volley(), -1);
    Run(0.3f);
    // With the health of 2 that is left after the rebirth, the volley would kill the hero instead
    // of costing 109.
    SetHp(hero, 500);
    EXPECT_EQ(volley(), 109);
}

TEST_F(Health, HeroesCanBeInvincible) {
    Start();
    Entity& hero = Hero();
    Entity& enemy = Enemy();
    // DebugMode and HeroInvincible protect only together, while IsHooking is enough alone. The
    // last two rounds cost 10 each with no time between them, so protection after a hit must not
    // be at work here; this test adds no row 209.
    for (const auto& [hooking, debug, invincible, lost] : {std::tuple(true, false, false, 0),
                                                           {false, true, true, 0},
                                                           {false, false, true, 10},
                                                           {false, true, false, 10}}) {
        std::tie(AppConst::IsHooking, AppConst::DebugMode, AppConst::HeroInvincible) =
            std::tuple(hooking, debug, invincible);
        SetHp(hero, 1000), SetHp(enemy, 1000);
        Hit(hero, 10), Hit(enemy, 10);
        EXPECT_EQ(std::pair(Hp(hero), Hp(enemy)), (std::pair<std::int64_t, std::int64_t>(1000 - lost, 990)));
    }
}

TEST_F(Health, AHerosHealthLivesInItsPreference) {
    Start();
    constexpr char Key[] = "Hero_LastCurHP_900001";
    Entity& hero = Hero();
    Hit(hero, 300);
    EXPECT_EQ(UPlayerPrefs::GetLong(Key), 700);
    // The health is read from the preference each time, so a value written from outside counts at
    // once.
    UPlayerPrefs::SetLong(Key, 450);
    EXPECT_EQ(Hp(hero), 450);
    // A lower maximum caps what is read but not what is stored, so 450 comes back with the old
    // maximum.
    hero.AttributeData.Hp = 200;
    EXPECT_EQ(Hp(hero), 200);
    hero.AttributeData.Hp = 1000;
    EXPECT_EQ(Hp(hero), 450);

    // The stored health is taken over only when orRC is set and the value isn't 0; otherwise the
    // hero starts at the full 1000.
    for (const auto& [isResumed, stored, starts] : {std::tuple(1, 450, 450), {1, 0, 1000}, {0, 450, 1000}}) {
        Battle().orRC = isResumed;
        UPlayerPrefs::SetLong(Key, stored);
        EXPECT_EQ(EntityHealth(hero).CurHP(), starts);
    }
    // A maximum of 0 must give a ratio of 0 and not a division by zero.
    hero.AttributeData.Hp = 0;
    EXPECT_EQ(hero.GetEntityHealth()->HPRatio(), 0);
}

TEST_F(Health, AHitStopsWhenAListenerHasEndedItsVictim) {
    Start();
    Overhear();
    const auto during = [&]<class S>(S& signal, std::function<void(Entity&)> deed) {
        // The deed may itself hit the victim and so call this listener again; without the flag the
        // kill would repeat without end.
        bool isFirst = true;
        const typename S::Handler listener = [&](Entity* victim, Entity*, const DamageResult&) {
            if (std::exchange(isFirst, false))
                deed(*victim);
        };
        signal.AddListener(listener);
        Hit(Enemy(), 100);
        signal.RemoveListener(listener);
        return std::exchange(m_Heard, "");
    };
    const auto kill = [](Entity& victim) { Hit(victim, 5000); };
    // The inner hit gives "had" after the "h" of the outer one, which then stops. When the kill
    // comes with the applying, "ha" is followed by "had", and the death isn't announced a second
    // time.
    EXPECT_EQ(during(SignalOf<EntityBeHitSignal>(), kill), "hhad");
    EXPECT_EQ(during(SignalOf<EntityBeHitSignal>(), &Entity::Despawn), "h");
    EXPECT_EQ(during(SignalOf<EntityApplyDamageSignal>(), kill), "hahad");
    EXPECT_EQ(during(SignalOf<EntityApplyDamageSignal>(), &Entity::Despawn), "ha");
}

TEST_F(Health, AHitWithItsTextBuffAndTriggersAllocatesNothing) {
    DamageRow(900001, "Dmg=10 BuffRate=1000 Buff=900001");
    DamageRow(900002, "Dmg=10");
    BuffRow(900001, "AttriID=6 AttriNum=900002|0|100 AddMethod=2 Duration=300");
    BuffRow(900002, "AttriID=3 AttriNum=15|10 AddMethod=1 AddMaxLayer=3 Duration=100");
    PassiveRow(900001, "Method=26|2 Result=2 ResultNum=900002 Target=6 RemoveCondition=3|1");
    Start();
    HeroEntity& hero = Hero();
    Entity& enemy = Enemy();
    hero.RoguelikeSystem->AddSkill(900001);

    std::size_t allocations = 0;
    for (int round = 0; round < 60; ++round) {
        const std::size_t used = AllocationsOf([&] {
            CommonUtility::PerformDamage(&hero, hero.AttributeData, enemy, 900001, 0);
            CommonUtility::PerformDamage(&enemy, enemy.AttributeData, hero, 900002, 0);
            StepBuffs(enemy), StepBuffs(hero);
        });
        // The first 50 rounds may allocate while pools and buffers grow; the last ten must do
        // without. The steps between the rounds aren't measured.
        allocations += round >= 50 ? used : 0;
        Steps(5);
    }
    // The direct hits take 0.01 x 100 = 1 each, 60 in all, so falling below 900 shows that more
    // than these hits was at work.
    EXPECT_LT(Hp(enemy), 900);
    EXPECT_EQ(allocations, 0u);
}

} // namespace
