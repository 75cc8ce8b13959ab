/*
 * Puts allies, scripted arena tanks, a trap, a skill box, an NPC and the level's exit into a bare
 * arena and checks them at the edges of their rules. A test adds its table rows and assets first,
 * then calls Start, then moves time on with Steps or Run. Several tests take an object back from
 * the pool and compare addresses, because state left over from its former life is what they look
 * for.
 */
#include "battle/entities/AIHeroEntity.h"
#include "battle/entities/BoxEntity.h"
#include "battle/entities/NPCEntity.h"
#include "battle/entities/Teleport.h"
#include "battle/entities/TrapEntity.h"
#include "battle/world/GameLogic.h"
#include "combat/roguelike/RoguelikeSkillSystem.h"
#include "engine/physics/Collider.h"
#include "engine/script/ScriptState.h"
#include "engine/trees/TreeOwner.h"
#include "shell/script/LuaManager.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tests/battle/entities/EntityArena.h"

using OtherKindsTest = EntityArena;

TEST_F(OtherKindsTest, AnAllyInheritsFromTheMainHeroAndLivesItsTime) {
    AddRow("ActorCall", "ID=900003 InheritTankHp=500 InheritTankAtk=25");
    Start();
    AddHero(Middle);
    SubHeroEntity& ally = AddAlly(At(2, 0));
    EXPECT_EQ(ally.GetEntityHealth()->CurHP(), 1500);
    EXPECT_EQ(ally.AttributeData.Atk, 102); // 2.5 goes to the even side
    ally.LifeTime = 5;
    // A step is a fiftieth of a second, so 250 of them make exactly the 5 seconds of LifeTime. The
    // ally still stands at the limit and goes in the step after it.
    Steps(250);
    EXPECT_TRUE(ally.IsInPlay());
    Steps();
    EXPECT_FALSE(Registry().HasEntity(&ally));

    // The pool hands out the same object again. A further second in play shows that the time
    // already lived does not count in the new life.
    ASSERT_EQ(&AddAlly(At(2, 0)), &ally);
    Run(1);
    EXPECT_TRUE(ally.IsInPlay());
}

TEST_F(OtherKindsTest, TheGuardedAllysDeathLosesTheDefenceOnce) {
    AddStage(StageType::DungeonDefense);
    Start();
    Heard<DefenseNPCDeadSignal> lost;
    AddAlly(Middle).Die(nullptr);
    EXPECT_EQ(lost.Count, 0);
    Battle().SetCurrentChapter(StageOf(StageType::DungeonDefense));
    AddAlly(Middle).Die(nullptr);
    AddAlly(Middle).Die(nullptr);
    EXPECT_EQ(lost.Count, 1);
    // Dying does not take an ally off the register at once, so all three dead still count in their
    // group.
    EXPECT_EQ(Registry().GetSelfGroupCount(EntityType::SubHero), 3);
}

TEST_F(OtherKindsTest, ScriptsMakeTheArenasTanksAndHearOfTheLastDeath) {
    AddHeroRows(HeroId, "PVPBT=asset_TestStand PassiveSkill1=900003|900004");
    for (const int id : {900001, 900002, 900003, 900004})
        AddRow("PassiveSkill", fmt::format("ID={0} TankSkillLevel=-1", id));
    Start();
    ScriptState& scripts = InjectorFactory::Get<LuaManager>().State();
    scripts.DoString(R"(function MakeTank(tank, isOwn)
        tank:InitAttributeData({Hp = 200, TeamHpRate = 500}, 1, 2)
        tank:Init(EntityManager.GenerateSerialId(), 900001, isOwn and EntityType.Hero or EntityType.OppositeHero)
        tank:InitTalentData(1, 1, 2, 1, {900001, "none", "900002"})
    end)");
    const auto make = [&](bool isOwn) -> AIHeroEntity& {
        auto& tank = Entity::TakeOrAdd<AIHeroEntity>(Spawn("prefab_TestTank", Middle));
        scripts.GetFunction("MakeTank")->Call(&tank, isOwn);
        return tank;
    };
    std::vector<int> results;
    Battle().PvpBattleEvent.Add([&results](int result) { results.push_back(result); });

    AIHeroEntity& benched = make(/*isOwn=*/true);
    EXPECT_EQ(benched.GetEntityHealth()->CurHP(), 600);
    // Of the talent list, the number 900001 and the quoted 900002 are taken and "none" is passed
    // over. Of the two skills in the hero's own row only 900004 joins them.
    EXPECT_THAT(benched.RoguelikeSystem->SkillIds(), testing::ElementsAre(900001, 900002, 900004));
    EXPECT_FALSE(benched.GetTreeOwner()->IsRunning());
    // The object comes back as the rival, so the tank made at the end is the only one on the own
    // side when it falls.
    benched.Despawn();

    AIHeroEntity& rival = make(/*isOwn=*/false);
    ASSERT_EQ(&rival, &benched);
    EXPECT_EQ(rival.GetTreeOwner()->Board().Get<EntityType>("TargetType"), EntityType::Hero);
    // One of two rivals falls, which decides nothing. The death of the second gives 1, and that of
    // the last own tank gives 0.
    make(/*isOwn=*/false).Die(nullptr);
    EXPECT_TRUE(results.empty());
    rival.Die(nullptr);
    make(/*isOwn=*/true).Die(nullptr);
    EXPECT_THAT(results, testing::ElementsAre(1, 0));
}

TEST_F(OtherKindsTest, ATrapMakesItselfAndLeavesWithItsObject) {
    AddEnemyRows(900010, "IfCollision=1");
    AddEnemyRows(900011, "IfCollision=0");
    AddAsset("TestTrap.prefab", R"({"components": {"BoxCollider": {}, "TrapEntity": {"TrapId": 900010}}})");
    AddAsset("TestNoTrap.prefab", R"({"components": {"TrapEntity": {"TrapId": 900099}}})");
    Start();
    Transform& object = Spawn("prefab_TestTrap", {0, 0, 16});
    TrapEntity& trap = *object.GetComponent<TrapEntity>();
    GameLogic::SetPause(true); // its tree's delay runs in real time
    Run(1);
    EXPECT_TRUE(trap.GetTreeOwner()->IsRunning());
    GameLogic::SetPause(false);
    Steps(2);
    // IfCollision=1 takes the trap to x 5 and turns its collider off. The second Init, with
    // IfCollision=0, leaves it at x 0, so the position has to be set back in between.
    EXPECT_EQ(object.Position().x, 5);
    EXPECT_FALSE(object.GetComponent<BoxCollider>()->Enabled());

    trap.Init(100001, 900011, EntityType::Trap);
    object.SetPosition({0, 0, 16});
    Steps(2);
    EXPECT_EQ(object.Position().x, 0);
    EXPECT_EQ(Registry().EntityCount(), 1);
    Post<DespawnToPoolSignal>(&object);
    EXPECT_EQ(Registry().EntityCount(), 0);
    EXPECT_FALSE(trap.GetTreeOwner()->IsRunning());

    // Row 900099 does not exist, so the object goes away by itself. The handle turns false then,
    // where a plain reference would dangle.
    const LifeHandle<Transform> skipped = &Spawn("prefab_TestNoTrap", Middle);
    Steps(2);
    EXPECT_FALSE(skipped);
}

TEST_F(OtherKindsTest, ASkillBoxOpensOnceInEachLife) {
    AddAsset("TestBox.prefab", R"({"components": {"BoxEntity": {}}})");
    AddPanel("UIInGameRandomSkillDialog");
    Start();
    AddHero(Middle);
    AddAlly(At(0.7f, 0));
    // The box lies on the ally and 0.7 from the hero, and stays shut: allies do not open it, and
    // 0.7 is just out of the hero's reach, while 0.68 is within it.
    Transform& object = Spawn("prefab_TestBox", At(0.7f, 0));
    const BoxEntity& box = *object.GetComponent<BoxEntity>();
    Steps(2);
    EXPECT_FALSE(box.isFinsh);
    object.SetPosition(At(0.68f, 0));
    Steps();
    EXPECT_TRUE(box.isFinsh);
    EXPECT_TRUE(UIManager::IsOpening("prefab_UIInGameRandomSkillDialog") && GameLogic::Paused());
    Run(0.1f);
    UIManager::CloseUI("prefab_UIInGameRandomSkillDialog", /*recoveryLast=*/true);
    EXPECT_FALSE(GameLogic::Paused());

    Post<DespawnToPoolSignal>(&object);
    ASSERT_EQ(&Spawn("prefab_TestBox", At(5, 0)), &object);
    EXPECT_FALSE(box.isFinsh);
}

TEST_F(OtherKindsTest, AnNpcOpensItsPanelAndFinishesTheLevel) {
    AddRow("Npc", "NpcId=900001 InteractParam=7|8 PrefabName=prefab_TestShop");
    AddPanel("TestShop");
    AddAsset("TestNpc.prefab", "{}");
    Start();
    // 2.6 is too far and 2.5 is near enough, so the limit itself counts as reached.
    HeroEntity& hero = AddHero(At(0, -2.6f));
    auto& npc = Entity::TakeOrAdd<NPCEntity>(Spawn("prefab_TestNpc", Middle));
    npc.InitNpcData(Tables::Get<NPCBusinessData>().GetNpcData(900001));
    Steps(10);
    EXPECT_FALSE(Battle().LevelFinish());
    hero.GetTransform().SetPosition(At(0, -2.5f));
    Steps(10);
    EXPECT_TRUE(Battle().LevelFinish());
    EXPECT_TRUE(IsShown("prefab_TestShop"));
    EXPECT_FALSE(npc.GetObject().ActiveSelf());
}

TEST_F(OtherKindsTest, TheExitActsAtTheFirstArrival) {
    Start();
    Heard<BattleEnterNextLevelSignal> next;
    Heard<BattleWinSignal> won;
    AddHero(Middle);
    Teleport& exit = SceneObject::Create("DoorAni").AddComponent<Teleport>();

    struct Case {
        float Ahead = 0.04f;
        int Level = 0;
        bool IsFinished = true, IsOver = false;
        int Next = 0, Won = 0;
    };
    // In order: still 0.06 short of the exit; arrived on an unfinished level; arrived after the
    // battle is over; level 0, which leads on; level 1, passed by a whole unit, which wins. The
    // exit is 4 to the side each time, so only the distance along z counts.
    const Case cases[] = {
        {.Ahead = 0.06f}, {.IsFinished = false}, {.IsOver = true}, {.Next = 1}, {.Ahead = -1, .Level = 1, .Won = 1}};
    for (const Case& test : cases) {
        SCOPED_TRACE(&test - cases);
        Battle().BeginBattle();
        Battle().SetCurrentLevel(test.Level);
        Battle().SetLevelFinish(test.IsFinished);
        if (test.IsOver)
            Battle().EndBattle();
        exit.GetTransform().SetPosition(At(4, test.Ahead));
        exit.Enable = true;
        Steps(20);
        // An arrival uses the exit up even when it leads nowhere.
        EXPECT_EQ(exit.Enable, test.Ahead > 0.05f);
        EXPECT_EQ(next.Take(), test.Next);
        EXPECT_EQ(won.Take(), test.Won);
        EXPECT_EQ(GameLogic::bPause, test.Next + test.Won);
        GameLogic::SetPause(false);
    }
}
