/*
 * Casts abilities through an enemy's AbilitySystem and checks which cast may replace another, when
 * a cast ends and how long it cools down. SetUp() gives the skills one shared time line, puts all
 * but Revive on the caster and records the kind of each finished cast in m_Ends through
 * EntityAttackFinishSignal. The tests then call Cast(), let fixed steps of 0.02 s pass and compare
 * statuses and m_Ends. A replaced cast reports its end only in the next step, so a test has to
 * step before it looks.
 */
#include "combat/skills/Ability.h"

#include "battle/state/EntitySignals.h"
#include "combat/skills/AbilitySystem.h"
#include "combat/skills/Cooldown.h"
#include "engine/animation/Animator.h"
#include "tests/combat/skills/SkillArena.h"
#include "tests/support/Allocations.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

class Abilities : public SkillArena {
protected:
    static constexpr int Caster = 900010, TimeLine = 900000;
    // The values run on from 900001, and the number lists in SetUp() name the same skills by these
    // ids, so a new entry belongs at the end.
    enum { Yielding = 900001, Stubborn, Heavy, OpenEnded, Hasty, Big, Revive, Quick, Swift };

    void SetUp() override {
        AddStep(TimeLine, Kind::ResetRotateSpeed, 0, "Duration=100");
        const std::pair<int, const char*> skills[] = {
            {Yielding, "Kind=1 Weight=5 ActDuration=1000 OrInterrupted=1"},
            {Stubborn, "Kind=2 Weight=5 ActDuration=1000"},
            {Heavy, "Kind=2 Weight=6 ActDuration=1000"},
            {OpenEnded, "Kind=1 Weight=10 ActDuration=-1 Distance=5"},
            {Hasty, "Kind=2 ActDuration=1000 CD=2000 OrAffectedBySpeed=1"},
            {Big, "Kind=4 CD=8000 OrAffectedBySpeed=1"},
            {Revive, "Kind=3 ActDuration=100"},
            {Quick, "Kind=2 CastActID=attack1"},
            {Swift, "Kind=2 CastActID=attack1 ActDuration=1000 OrAffectedBySpeed=1"},
        };
        for (const auto& [id, cells] : skills)
            AddRow("Skill", fmt::format("ID={} TimeLineID={} {}", id, TimeLine, cells));
        // 1234567 has no Skill row and must be passed over, which leaves seven common skills and
        // one initiative skill.
        AddEnemyRows(Caster, "CommonAtk=900001|900002|1234567|900003|900004|900005|900008|900009 TankSkill=900006");
        AddEnemyRows(Caster + 1, "CommonAtk=900006 TankSkill=900006|900006");
        Start();
        m_Caster = &AddEnemy(Middle, Caster);
        m_System = m_Caster->GetAbilitySystem();
        SignalOf<EntityAttackFinishSignal>().AddListener([this](Entity*, AbilityType kind) { m_Ends.push_back(kind); });
    }

    bool Cast(int id, Entity* target = nullptr) const { return m_System->ExecuteAbility(id, target); }
    AbilityStatus StatusOf(int id) const { return m_System->GetAbility(id)->Status(); }
    // Each ability of the caster owns one Cooldown component on its object, so this count shows
    // abilities that were added twice or left something behind.
    std::size_t Cooldowns() const {
        std::vector<Cooldown*> found;
        m_Caster->GetObject().GetComponents(found);
        return found.size();
    }

    Entity* m_Caster = nullptr;
    AbilitySystem* m_System = nullptr;
    std::vector<AbilityType> m_Ends;
};

// Levels start at 1 and follow the order of the lists within one kind: Yielding and OpenEnded are
// the normal levels 1 and 2, so 0 and 3 are refused. GetInitiativeSkillCD() gives the row's 8 s
// whatever the attack speed is, and 0 for a level that doesn't exist.
TEST_F(Abilities, LevelsCountWithinAKind) {
    EXPECT_EQ(m_System->GetNormalAbility(2), m_System->GetAbility(OpenEnded));
    EXPECT_EQ(m_System->GetAbility(AbilityType::Skill), m_System->GetAbility(Stubborn));
    EXPECT_FALSE(m_System->ExecuteNormalAbility(nullptr, 0));
    EXPECT_FALSE(m_System->ExecuteNormalAbility(nullptr, 3));
    m_Caster->AttributeData.AtkSpeedRate = 1000;
    EXPECT_FLOAT_EQ(m_System->GetInitiativeSkillCD(1), 8);
    EXPECT_EQ(m_System->GetInitiativeSkillCD(2), 0);
}

// Stubborn has the same weight 5 as Yielding and is refused; Heavy with 6 gets through.
TEST_F(Abilities, OnlyAGreaterWeightReplacesAndOnlyAnInterruptibleOneEnds) {
    ASSERT_TRUE(Cast(Yielding));
    EXPECT_FALSE(Cast(Stubborn));
    EXPECT_TRUE(Cast(Heavy));
    EXPECT_EQ(StatusOf(Yielding), AbilityStatus::Stopped);
    EXPECT_TRUE(m_Ends.empty());
    Steps();
    EXPECT_EQ(m_Ends, std::vector{AbilityType::Normal});

    Run(1.1f);
    m_Ends.clear();
    ASSERT_TRUE(Cast(Stubborn));
    ASSERT_TRUE(Cast(Heavy));
    Run(1.1f);
    // Stubborn has no OrInterrupted, so being replaced doesn't stop it: it keeps the status
    // Running past its 1 s, and the one reported end is Heavy's.
    EXPECT_EQ(StatusOf(Stubborn), AbilityStatus::Running);
    EXPECT_EQ(m_Ends.size(), 1u);
}

TEST_F(Abilities, AnOpenEndedCastTakesNewTargetsAndStopsWithoutOne) {
    Entity& near = AddEnemy(Middle + Vec3(5, 0, 0));
    Entity& other = AddEnemy(Middle + Vec3(0, 0, 3));
    EXPECT_FALSE(Cast(OpenEnded));
    ASSERT_TRUE(Cast(OpenEnded, &near));
    // While an open-ended cast runs, a cast with a target is accepted but only hands that target
    // over, so Heavy itself never starts. That is why the despawn of the first target changes
    // nothing afterwards.
    EXPECT_TRUE(Cast(Heavy, &other));
    EXPECT_EQ(StatusOf(Heavy), AbilityStatus::Ready);
    near.Despawn();
    Steps(3);
    EXPECT_EQ(StatusOf(OpenEnded), AbilityStatus::Running);

    other.Despawn();
    AddEnemy(Middle + Vec3(0, 0, 3)); // the same object, as a stranger
    // The cast must notice that its target's life is over even though the reused object is alive
    // again at the same place.
    Steps();
    EXPECT_EQ(m_System->CurAbility(), nullptr);
    EXPECT_EQ(m_Ends, std::vector{AbilityType::Normal});
}

// A rate of 250 divides times by 1.25, so 1 s becomes 0.8 s and the cooldown of 2 s becomes 1.6 s.
// Both are fixed when the cast starts, as setting the rate back to 0 shows.
TEST_F(Abilities, TheAttackSpeedAtTheCastShortensCastAndCooldown) {
    m_Caster->AttributeData.AtkSpeedRate = 250;
    ASSERT_TRUE(Cast(Hasty));
    m_Caster->AttributeData.AtkSpeedRate = 0;
    // 0.8 s are 40 steps and 1.6 s are 80; each end is seen in the step after.
    EXPECT_EQ(StepsUntil([&] { return !m_System->CurAbility(); }), 41);
    EXPECT_FALSE(Cast(Hasty));
    // The cooldown counts from the cast and not from its end: 41 steps have passed already, and 40
    // more make the 81. The next cast starts at rate 0, so its 2 s take 100 steps and one more.
    EXPECT_EQ(StepsUntil([&] { return Cast(Hasty); }), 40);
    EXPECT_EQ(StepsUntil([&] { return Cast(Hasty); }), 101) << "cast at the first chance, it cools down as long again";
}

// Adding Revive twice makes one ability, the ninth. Removing it takes its cooldown away at once,
// while the running cast still finishes and reports Reborn.
TEST_F(Abilities, ARemovedOneRunsToItsEndAndNoCooldownStaysBehind) {
    m_System->AddAbility(Revive);
    m_System->AddAbility(Revive);
    EXPECT_EQ(Cooldowns(), 9u);
    ASSERT_TRUE(Cast(Revive));
    m_System->RemoveAbility(Revive);
    EXPECT_EQ(Cooldowns(), 8u);
    Run(0.2f);
    EXPECT_EQ(m_Ends, std::vector{AbilityType::Reborn});
    m_Caster->Despawn();
    EXPECT_EQ(Cooldowns(), 0u);
}

// The signal is sent in the middle of ExecuteAbility(), which must carry on with a caster that has
// just been despawned and leave no current ability or later end.
TEST_F(Abilities, AListenerMayDespawnTheCaster) {
    SignalOf<EntityUseSkillSignal>().AddListener([](Entity* caster, Ability*) { caster->Despawn(); });
    EXPECT_TRUE(Cast(Heavy));
    EXPECT_EQ(m_System->CurAbility(), nullptr);
    Steps(2);
    EXPECT_TRUE(m_Ends.empty());
}

TEST_F(Abilities, SteadyCastingAllocatesNothing) {
    // Three warm-up rounds and the measured one make 4 * 50 = 200 ends. Without the reserve, a
    // growing m_Ends would be counted as an allocation of the cast.
    m_Ends.reserve(200);
    const auto castOnAndOn = [&] {
        for (int i = 0; i < 50; ++i) {
            Cast(Quick);
            Steps();
        }
    };
    for (int warmUp = 0; warmUp < 3; ++warmUp)
        castOnAndOn();
    EXPECT_EQ(AllocationsOf(castOnAndOn), 0u);
    EXPECT_EQ(m_Ends.size(), 200u);
}

// Both stuns end the cast, which gives up its animation speed of 1.25. Under Frozen that must
// leave the stun's 0 in place and not put 1 over it.
TEST_F(Abilities, AFrozenCasterStaysStillWhenItsCastEnds) {
    const Animator& animator = *m_Caster->GetObject().GetComponentInChildren<Animator>();
    m_Caster->AttributeData.AtkSpeedRate = 250;
    for (const auto& [stun, speed] : {std::pair{StunType::Frozen, 0.0f}, {StunType::Dizzy, 1.0f}}) {
        ASSERT_TRUE(Cast(Swift));
        EXPECT_EQ(animator.Speed(), 1.25f);
        m_Caster->EnterStun(stun);
        Steps(2);
        EXPECT_EQ(animator.Speed(), speed);
        m_Caster->ExitStun(stun);
        EXPECT_EQ(animator.Speed(), 1);
    }
}

// Yielding and Heavy use the same time line id. Stopping Yielding must remove only its own step,
// so that Heavy's remains, the single one counted, and still resets the speed from 5.
TEST_F(Abilities, AReplacedCastOfTheSameTimeLineStopsAlone) {
    m_Caster->SetRotateSpeed(5);
    ASSERT_TRUE(Cast(Yielding));
    ASSERT_TRUE(Cast(Heavy));
    Steps();
    EXPECT_EQ(m_Caster->RotateRotSpeed(), Entity::DefaultRotateSpeed);
    EXPECT_EQ(m_Caster->GetSkillTimeLineSystem()->StepCount(), 1);
}

// Big appears once among the common skills and twice among the initiative ones, yet it may fill
// only level 1.
TEST_F(Abilities, AnInitiativeOneThatBothListsNameHasOneLevel) {
    const AbilitySystem& system = *AddEnemy(Middle, Caster + 1).GetAbilitySystem();
    ASSERT_NE(system.GetAbility(Big), nullptr);
    EXPECT_EQ(system.GetInitiativeAbility(1), system.GetAbility(Big));
    EXPECT_EQ(system.GetInitiativeAbility(2), nullptr);
}

// The range includes its limit: at a distance of 5 the cast goes on, at 5.1 it ends in the next
// step.
TEST_F(Abilities, AnOpenEndedCastEndsWhenItsTargetLeavesItsRange) {
    Entity& target = AddEnemy(Middle + Vec3(5, 0, 0));
    ASSERT_TRUE(Cast(OpenEnded, &target));
    Steps(3);
    EXPECT_TRUE(m_Ends.empty());
    target.GetTransform().SetPosition(Middle + Vec3(5.1f, 0, 0));
    Steps();
    EXPECT_EQ(m_Ends, std::vector{AbilityType::Normal});
}

} // namespace
