/*
 * Checks the entity registry: how it relates entity types, lists and forgets entities, and reports
 * a level or wave as cleared. The camp and cool-down tests call it directly, the others run it in
 * an arena. There, Heard puts a counter in place of a signal's commands, so a posted clear is
 * counted without moving the battle on.
 */
#include "battle/entities/NPCEntity.h"
#include "battle/flow/Teardown.h"
#include "tests/battle/entities/EntityArena.h"

using enum EntityType;
using testing::ElementsAre;
using EntityManagerTest = EntityArena;

TEST(Camps, TheTwoTablesDifferOnlyAboutRivalsAndEnemies) {
    const auto types = {Hero, SubHero, Enemy, NPC, Trap, Rune, OppositeHero};
    for (const EntityType a : types) {
        EXPECT_EQ(EntityManager::GetRelation(a, Box), RelationType::Unknown);
        for (const EntityType b : types) {
            const RelationType relation = EntityManager::GetRelation(a, b);
            EXPECT_EQ(relation, EntityManager::GetRelation(b, a));
            // The one difference: the list counts enemies as friends of OppositeHero, while the
            // relation is Neutral. It holds in this direction only; the list for Enemy still has
            // OppositeHero under Neutral.
            const RelationType listed = a == OppositeHero && b == Enemy ? RelationType::Friendly : relation;
            EXPECT_EQ(std::ranges::count(EntityManager::GetEntityCamps(a, listed), b), 1)
                << static_cast<int>(a) << " and " << static_cast<int>(b);
        }
    }
    EXPECT_EQ(EntityManager::GetRelation(Enemy, OppositeHero), RelationType::Neutral);
    EXPECT_TRUE(EntityManager::GetEntityCamps(NPC, RelationType::Hostile).empty());
}

TEST(Camps, TheSharedCoolDownRunsOutAndStays) {
    EntityManager registry;
    EntityManager::SetSkillCDTime(0.05f, Hero);
    EntityManager::SetSkillCDTime(1, OppositeHero);
    EntityManager::SetSkillCDTime(9, Enemy);
    for (int i = 0; i < 49; ++i)
        registry.FixedUpdate(0.02f);
    // 0.05 runs down by 0.02 to 0.03, 0.01 and -0.01 and then stops, so 49 steps leave just that
    // overshoot. The timer of 1 still has about 0.02 left and needs the 50th step. The 9 set for
    // Enemy has no effect.
    EXPECT_NEAR(EntityManager::GetSkillCDTimer(Hero), -0.01f, 1e-6);
    EXPECT_EQ(EntityManager::GetSkillCDTimer(Enemy), 0);
    EXPECT_GT(EntityManager::GetSkillCDTimer(OppositeHero), 0);
    registry.FixedUpdate(0.02f);
    EXPECT_EQ(EntityManager::GetSkillCDTimer(OppositeHero), 0);
}

TEST_F(EntityManagerTest, ListsByCampAndClears) {
    Start();
    Entity* passing = &AddAlly(At(1, 0));
    Entity* staying = &AddAlly(At(2, 0));
    Entity* enemy = &AddEnemy(At(0, 5));
    Entity* hero = &AddHero(Middle);
    // The groups come by type, so the hero precedes the allies though it was added last;
    // GetAllEntity below keeps the order of adding.
    EXPECT_THAT(Registry().GetOppositeEntityGroup(Enemy), ElementsAre(hero, passing, staying));
    EXPECT_EQ(Registry().GetEntityByID<HeroEntity>(HeroId), hero);
    EXPECT_EQ(Registry().GetEntityByID<HeroEntity>(AllyId), nullptr);

    passing->RemoveEnterNextLevel = enemy->RemoveEnterNextLevel = true;
    // Both carry the flag, but only the ally goes: it doesn't remove an enemy.
    Registry().OnEnterNextLevel();
    EXPECT_THAT(Registry().GetAllEntity(), ElementsAre(staying, enemy, hero));
    Registry().ClearEntity();
    EXPECT_EQ(Registry().GetEntityGroupCount(), 0);
    EXPECT_FALSE(hero->IsInPlay());
}

TEST_F(EntityManagerTest, TheLastEnemyClearsTheLevelOnce) {
    Start();
    Heard<BattleClearEnemySignal> cleared;
    Battle().BeginLevel();
    EnemyEntity& first = AddEnemy(Middle);
    EnemyEntity& last = AddEnemy(At(2, 0));
    first.Despawn();
    EXPECT_EQ(cleared.Count, 0);
    last.Die(nullptr);
    Steps(2);
    EXPECT_EQ(cleared.Count, 1);
    // An enemy that comes and goes after the clear, in the same level, must not post it again.
    AddEnemy(Middle).Despawn();
    EXPECT_EQ(cleared.Count, 1);
}

TEST_F(EntityManagerTest, LeftoversLeaveWithoutEndingTheLevel) {
    Start();
    Heard<BattleClearEnemySignal> cleared;
    Battle().BeginLevel();
    AddEnemy(Middle);
    AddEnemy(At(2, 0)).GetObject().DestroyNow();
    Teardown::DespawnChildren(GameNode::EnemyRoot());
    EXPECT_EQ(Registry().EntityCount(), 0);
    EXPECT_EQ(cleared.Count, 0);
    // Neither kind of removal used up the level's one clear, so the next enemy to despawn still
    // posts it.
    AddEnemy(Middle).Despawn();
    EXPECT_EQ(cleared.Count, 1);
}

TEST_F(EntityManagerTest, WhoIsDespawnedAliveIsNoLongerFound) {
    Start();
    AddHero(Middle).Despawn();
    auto& npc = SceneObject::Create("Npc").AddComponent<NPCEntity>();
    ASSERT_TRUE(npc.Init(/*entityId=*/1, EnemyId, EntityType::NPC));
    npc.Despawn();
    EXPECT_EQ(Registry().EntityCount(), 0);
}

TEST_F(EntityManagerTest, AWaveLevelGoesOnOrEndsByItsMode) {
    using enum StageType;
    for (const StageType type : {Normal, DungeonTank, DungeonOpenBox, DungeonJeDiShoots, DungeonDefense})
        AddStage(type);
    Start();
    AddEnemy(Middle).Withdraw();
    SceneLevelData& level = OwnLevelRow();
    level.LevelType = 6;
    level.WaveCD = {0, 5, 5};
    Heard<BattleRoundEnemySignal> wave;
    Heard<BattleClearEnemySignal> clear;
    Heard<TrialBattleClearEnemySignal> trial;
    Heard<BattleUpShotWinSignal> upShoot;
    Heard<DefenseBattleWinSignal> defence;

    struct Case {
        StageType Type;
        // The defaults put a case at the last of the three waves that WaveCD lists; with Waves = 2
        // one is still to come.
        int Waves = 3, NextRoundCD = 0, RoundTime = 0, MsLeft = 1;
        bool IsOver = false;
        /// What two tests in a row post.
        const char* Posted;
    };
    const Case cases[] = {
        {.Type = Normal, .Waves = 2, .NextRoundCD = -1, .Posted = "ww"},
        {.Type = Normal, .Waves = 2, .NextRoundCD = -2, .Posted = ""},
        {.Type = Normal, .Waves = 2, .NextRoundCD = 5, .RoundTime = 0, .Posted = ""},
        {.Type = DungeonDefense, .Waves = 2, .IsOver = true, .Posted = ""},
        {.Type = Normal, .Posted = "c"},
        {.Type = DungeonTank, .Posted = "t"},
        {.Type = DungeonOpenBox, .Posted = ""},
        {.Type = DungeonJeDiShoots, .Posted = "u"},
        {.Type = DungeonJeDiShoots, .MsLeft = 0, .Posted = ""},
        {.Type = DungeonDefense, .Posted = "d"},
        {.Type = DungeonDefense, .IsOver = true, .Posted = ""},
    };
    for (const Case& test : cases) {
        BattleManager& battle = Battle();
        // Starts each case with a battle that isn't over, whatever the case before did.
        battle.BeginBattle();
        battle.SetCurrentChapter(StageOf(test.Type));
        battle.CreateRoundEnemyFinshCont = battle.BattleRound = test.Waves;
        battle.NextRoundCD = test.NextRoundCD;
        battle.RoundTime = test.RoundTime;
        battle.TrialTimeLeftMs = test.MsLeft;
        if (test.IsOver)
            battle.EndBattle();
        // Two calls tell what repeats from what happens once: with NextRoundCD at -1 the wave is
        // called for both times, while a clear or a win is posted only the first time.
        Registry().CheckEnemyType();
        Registry().CheckEnemyType();
        using std::string;
        // Take also zeroes each counter for the next case. The letters are grouped by signal, not
        // by time.
        EXPECT_EQ(string(wave.Take(), 'w') + string(clear.Take(), 'c') + string(trial.Take(), 't') +
                      string(upShoot.Take(), 'u') + string(defence.Take(), 'd'),
                  test.Posted)
            << "case " << &test - cases;
    }

    // A running wave clock is cut short, and doesn't call the wave again.
    Battle().BeginBattle();
    Battle().BattleRound = 1;
    Battle().NextRoundCD = 2;
    Battle().MakeRoundCDTime(2);
    Registry().CheckEnemyType();
    EXPECT_EQ(wave.Count, 1);
    // 3 s outlast the clock of 2, which would have called the wave a second time by then.
    Run(3);
    EXPECT_EQ(wave.Count, 1);
}
