/*
 * Tests how tasks find a target, choose a skill and cast it. The tasks pass their results on
 * through the board: the search writes Target, the selection writes SkillId, and the range,
 * cooldown and cast tasks read them. Cooldowns and energy stay with the owner from one task to the
 * next, so the order of steps within a test matters.
 */
#include "combat/damage/EntityHealth.h"
#include "combat/skills/Ability.h"
#include "combat/skills/AbilitySystem.h"
#include "engine/core/Random.h"
#include "tests/combat/ai/TaskArena.h"

using namespace Engine;

namespace {

class SkillTasks : public TaskArena {
protected:
    void SetUp() override {
        StartWithSkills();
        NewOwner();
    }
    // The owner must have this ability, as the result of the lookup is used unchecked.
    AbilityStatus StatusOf(int id) const { return m_Owner->GetAbilitySystem()->GetAbility(id)->Status(); }
};

TEST_F(SkillTasks, TheSearchChoosesByItsRule) {
    const std::pair<float, int> placesAndHealth[] = {{-2, 900}, {2, 300}, {5, 950}, {-5, 300}};
    std::vector<Entity*> found;
    for (const auto& [x, health] : placesAndHealth) {
        found.push_back(&AddEnemy(Middle + Vec3(x, 0, 0)));
        found.back()->GetEntityHealth()->SetCurHP(health);
    }
    // The dead and the unattackable enemy stand right beside the owner, so they would win
    // "Nearest" if the search didn't leave them out.
    AddEnemy(Middle).Dead = true;
    AddEnemy(Middle).SetCanBeAttack(false);
    // An enemy exactly at the radius is both in and out of range: 5 finds found[2] either way. On
    // a tie the first one added wins, so "Nearest" takes x -2 before x 2. "LeastHp" beyond 3
    // leaves only the two at a distance of 5, and of these found[3] has 300.
    const struct {
        const char *Rule, *Range;
        float Radius;
        const char* Outcome;
        Entity* Target;
    } cases[] = {
        {"Sequence", "OutRange", 5, "success", found[2]}, {"Nearest", "InRange", 9, "success", found[0]},
        {"Farthest", "InRange", 5, "success", found[2]},  {"LeastRatioHp", "InRange", 9, "success", found[1]},
        {"LeastHp", "OutRange", 3, "success", found[3]},  {"MaximumRatioHp", "InRange", 9, "success", found[2]},
        {"MaximumHp", "InRange", 2, "success", found[0]}, {"Random", "InRange", 9, "success", found[3]},
        {"None", "InRange", 9, "success", m_Hero},        {"Nearest", "None", 9, "failure", m_Hero},
        {"Nearest", "InRange", 1.9f, "failure", m_Hero},
    };
    Random::Script({3});
    for (const auto& each : cases) {
        const std::string fields = fmt::format(
            R"("m_ConditionType": "{}", "m_RangeType": "{}", "m_Radius": {}, "m_EntityTypeList": ["Enemy"])", each.Rule,
            each.Range, each.Radius);
        // Starting from the hero shows that a failed search leaves the old target in place.
        Board().Set("Target", &m_Hero->GetTransform());
        EXPECT_EQ(Do("Action_SearchTarget", fields), each.Outcome) << fields;
        EXPECT_EQ(Board().Get<Transform*>("Target"), &each.Target->GetTransform()) << fields;
    }
    EXPECT_EQ(Do("Action_SearchTarget", R"("m_Self": true)"), "success");
    EXPECT_EQ(m_Owner->AttackingEnemy(), m_Owner);
}

TEST_F(SkillTasks, ASkillIsChosenTestedAndCast) {
    // The lines build on each other. Casting Special starts its cooldown, so the second cast fails
    // and the next selection moves on to Big. The owner has no skill 7, yet the id stays on the
    // board until another selection replaces it.
    const struct {
        const char *Name, *Fields, *Outcome;
        int SkillId;
    } script[] = {
        {"Action_SelectSkill", "", "success", Special},
        {"Action_SkillIsCooldown", "", "success", Special},
        {"Action_CastSkill", "", "success", Special},
        {"Action_SkillIsCooldown", "", "failure", Special},
        {"Action_CastSkill", "", "failure", Special},
        {"Action_SelectSkill", "", "success", Big},
        {"Action_SetSkillId", R"("m_SkillId": 7)", "success", 7},
        {"Action_CastSkill", "", "failure", 7},
        {"Action_InSkillRange", "", "failure", 7},
        {"Action_SelectNormalSkill", "", "success", Shot},
        {"Action_InSkillRange", "", "success", Shot},
        {"Action_NormalSkill", "", "success", Shot},
        {"Action_NormalSkill", "", "failure", Shot}, // within the attack interval
        {"Action_InitiativeSkill", "", "success", Shot},
    };
    PlaceHero({5, 0, 0});
    m_Owner->CurEnergy = 50;
    for (const auto& line : script) {
        EXPECT_EQ(Do(line.Name, line.Fields), line.Outcome) << &line - script;
        EXPECT_EQ(Board().Get<int>("SkillId"), line.SkillId) << &line - script;
    }
    EXPECT_EQ(m_Owner->CurEnergy, 0);
    // Shot is still selected; its range includes 5 but not 5.01.
    PlaceHero({5.01f, 0, 0});
    EXPECT_EQ(Do("Action_InSkillRange"), "failure");
}

TEST_F(SkillTasks, ACastStopsWithItsTaskOrItsTargetsDeath) {
    Board().Set("SkillId", int{Special});
    EXPECT_EQ(Do("Action_CastSkill", "", 0.1f), "running");
    m_Tree->Stop();
    EXPECT_EQ(StatusOf(Special), AbilityStatus::Stopped);
    Steps();
    EXPECT_EQ(Do("Action_NormalSkill", "", 0.1f), "running");
    m_Hero->Dead = true;
    // The target's death ends the cast as a success within one tick, unlike the replaced cast in
    // the next test.
    EXPECT_EQ(Finish(0.02f), "success");
    EXPECT_EQ(StatusOf(Shot), AbilityStatus::Stopped);
}

TEST_F(SkillTasks, ACastThatWasReplacedOrNeverBeganFails) {
    AbilitySystem& abilities = *m_Owner->GetAbilitySystem();
    ASSERT_TRUE(abilities.ExecuteAbility(OpenEnded, m_Hero));
    Board().Set("SkillId", int{Shot});
    // OpenEnded is already under way, so the task waits instead of failing at once.
    EXPECT_EQ(Do("Action_CastSkill", "", 0.5f), "running");
    abilities.InterruptAbility();
    EXPECT_EQ(Finish(), "failure");

    EXPECT_EQ(Do("Action_CastSkill", "", 0.1f), "running");
    // Another skill takes the place of Shot, and the task must not count the end of its own cast
    // as a success.
    ASSERT_TRUE(abilities.ExecuteAbility(Special, m_Hero));
    EXPECT_EQ(Finish(), "failure");
}

TEST_F(SkillTasks, HeroesShareTheirInitiativeCooldown) {
    m_Hero->GetAbilitySystem()->AddAbility(Big);
    // One second left on the shared cooldown blocks the hero; at zero the cast goes through and
    // sets it to 2.
    for (const auto& [shared, outcome] : {std::pair{1.0f, "failure"}, {0.0f, "success"}}) {
        EntityManager::SetSkillCDTime(shared, EntityType::Hero);
        Begin(Task("Action_InitiativeSkill"), /*repeat=*/false, &m_Hero->GetObject());
        m_Tree->Board().Set("Target", &m_Owner->GetTransform());
        EXPECT_EQ(Finish(), outcome);
    }
    EXPECT_FLOAT_EQ(EntityManager::HeroSkillCDTime, 2);
}

TEST_F(SkillTasks, WithoutAWeightTheFirstReadySkillIsChosenAndWithoutOneNone) {
    AbilitySystem& abilities = *m_Owner->GetAbilitySystem();
    // Executing both directly puts them on cooldown, which leaves Shot as the only ready skill
    // once OpenEnded is gone.
    for (const int id : {Special, Big})
        ASSERT_TRUE(abilities.GetAbility(id)->Execute(m_Hero));
    abilities.RemoveAbility(OpenEnded); // it has no cool-down
    EXPECT_EQ(Do("Action_SelectSkill"), "success");
    EXPECT_EQ(Board().Get<int>("SkillId"), Shot);
    abilities.RemoveAbility(Shot);
    EXPECT_EQ(Do("Action_SelectSkill"), "failure");
}

} // namespace
