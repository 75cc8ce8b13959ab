/*
 * Takes heroes through a battle: attributes, choice of target, shooting, skills, driving,
 * formation and death. The fixture's constructor writes the skill and hero rows before a test
 * calls Start; Steer and LetGo then act as the joystick for the heroes under the hero root. The
 * first hero added leads and later ones follow in slots beside or behind it. Places are compared
 * after a fixed number of steps, so the expected values follow from distance per step.
 */
#include "engine/paths/PathAgent.h"
#include "engine/script/ScriptState.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "presentation/field/UIToEntityUseSkillSignal.h"
#include "shell/script/LuaManager.h"
#include "shell/session/PlayerData.h"
#include "shell/session/SessionSupport.h"
#include "tests/battle/entities/EntityArena.h"
#include "tests/support/Allocations.h"

class HeroTest : public EntityArena {
protected:
    HeroTest() {
        AddRow("Skill", "ID=900001 Kind=1 Weight=1 ActDuration=100");
        AddRow("Skill", "ID=900002 Kind=4 Weight=5 ActDuration=100 CD=3000");
        AddHeroRows(HeroId, "CommonAtk=900001 TankSkill=900002");
    }

    /// What the joystick tells every hero.
    static void Steer(Vec2 direction) {
        for (HeroEntity* hero : Heroes()) {
            hero->OnMoveStart();
            // One call is enough: the heroes keep driving in this direction through the steps that
            // follow.
            hero->OnMove(direction);
        }
    }
    static void LetGo() {
        for (HeroEntity* hero : Heroes())
            hero->OnMoveEnd();
    }
    static Vec3 Place(const Entity& entity) { return entity.GetTransform().Position(); }

private:
    static std::vector<HeroEntity*> Heroes() {
        std::vector<HeroEntity*> heroes;
        GameNode::HeroRoot()->GetObject().GetComponentsInChildren(heroes);
        return heroes;
    }
};

TEST_F(HeroTest, TakesItsOwnAttributesAndTheTeamsBonuses) {
    Start();
    ScriptState& scripts = InjectorFactory::Get<LuaManager>().State();
    scripts.DoString("own = {attrInfo = {Hp = 500, Atk = 7, TeamHpRate = 100}};"
                     "mate = {attrInfo = {Hp = 900, TeamHpRate = 150}}");
    Session::Player().TankDatas = {{5, scripts.GetTable("mate")}, {HeroId, scripts.GetTable("own")}};
    HeroEntity& hero = AddHero(Middle);
    EXPECT_EQ(hero.AttributeData.Atk, 7);
    // 500 * (1 + (100 + 150) / 1000) = 625: the team rates add up in thousandths, including that
    // of tank 5, which isn't on the field. Its own 900 Hp is not taken over.
    EXPECT_EQ(hero.GetEntityHealth()->CurHP(), 625);
    EXPECT_TRUE(Battle().HeroCombatDatas.contains(HeroId));
    Session::Player().TankDatas.clear();
}

TEST_F(HeroTest, PrefersTheNearestInItsLineOfFire) {
    Start();
    HeroEntity& hero = AddHero(Middle);
    EnemyEntity& hidden = AddEnemy(At(0, 3));
    AddWall(At(0, 2), {1, 0.2f});
    Steps();
    // Hidden behind the wall, it is still taken while there is no other enemy.
    EXPECT_EQ(hero.AttackingEnemy(), &hidden);

    // Newcomers are looked at in the next step; of two as near, the first wins.
    EnemyEntity& left = AddEnemy(At(-4, 0));
    EnemyEntity& right = AddEnemy(At(4, 0));
    Steps();
    EXPECT_EQ(hero.AttackingEnemy(), &left);
    EXPECT_THAT(hero.RotateTransform()->Forward(), IsNear(Vec3(-1, 0, 0)));

    // A move is noticed only at the next regular choice.
    right.GetTransform().SetPosition(At(3.5f, 0));
    Run(0.56f);
    EXPECT_EQ(hero.AttackingEnemy(), &left);
    Run(0.08f);
    EXPECT_EQ(hero.AttackingEnemy(), &right);
    right.Die(nullptr);
    Steps();
    // A lost target is replaced in the next step. The left one at 4 wins over the hidden one at 3,
    // since a clear line of fire counts before distance.
    EXPECT_EQ(hero.AttackingEnemy(), &left);
}

TEST_F(HeroTest, ShootsUpOnlyIntoItsBand) {
    AddStage(StageType::DungeonJeDiShoots);
    AddRow("Global", "ID=1102 ValueFloat=2");
    Start();
    EnemyEntity& enemy = AddEnemy(At(1.05f, 3));
    Battle().SetCurrentChapter(StageOf(StageType::DungeonJeDiShoots));
    HeroEntity& hero = AddHero(Middle);
    Steps();
    EXPECT_EQ(hero.AttackingEnemy(), nullptr);
    // The band of 2 reaches 1 to each side of the hero: 1.05 is out, 1 is in. The hero keeps
    // facing straight up, even though this enemy stands to the side.
    enemy.GetTransform().SetPosition(At(1, 3));
    Run(0.7f);
    EXPECT_EQ(hero.AttackingEnemy(), &enemy);
    EXPECT_THAT(hero.RotateTransform()->Forward(), IsNear(Vec3(0, 0, 1)));
}

TEST_F(HeroTest, FiresAtItsRateOnceAimed) {
    Start();
    Heard<HeroAttackSignal> shots;
    HeroEntity& hero = AddHero(Middle);
    AddEnemy(At(4, 0));
    hero.SetRotateSpeed(5); // a tenth of 90 degrees a step: 20 are left after 15 steps
    Steps(14);
    EXPECT_EQ(shots.Take(), 0);
    Steps();
    EXPECT_EQ(shots.Take(), 1);
    Steps(500);
    // One shot every 50 steps: 500 / 50 = 10.
    EXPECT_EQ(shots.Take(), 10);

    hero.EnterStun(StunType::Frozen);
    Run(1.5f);
    hero.ExitStun(StunType::Frozen);
    UPlayerPrefs::SetBool("Newbie_Battle_1", false);
    Battle().SetCurrentChapter(10100);
    Battle().SetCurrentLevel(2);
    Run(1.5f);
    // This one Take covers both waits: neither a stunned hero nor one in level 2 of this chapter,
    // with the flag off, may fire. Level 3 allows it again, and the shot comes in the very next
    // step.
    EXPECT_EQ(shots.Take(), 0);
    Battle().SetCurrentLevel(3);
    Steps();
    EXPECT_EQ(shots.Take(), 1);
}

TEST_F(HeroTest, UsesItsSkillWithFullEnergy) {
    Start();
    HeroEntity& hero = AddHero(Middle);
    const auto isUsed = [&](float energy, int id, bool isForce) {
        // Energy spent to 0 is the sign of use. The successful call comes last because it also
        // starts the cool-down that all heroes share: CD=3000 reads as 3.
        hero.CurEnergy = energy;
        Post<UIToEntityUseSkillSignal>(id, isForce);
        return hero.CurEnergy == 0;
    };
    EXPECT_FALSE(isUsed(99.9f, hero.EntityId, true));
    EXPECT_FALSE(isUsed(100, hero.EntityId + 1, true));
    EXPECT_FALSE(isUsed(100, hero.EntityId, false));
    EXPECT_TRUE(isUsed(100, hero.EntityId, true));
    EXPECT_FLOAT_EQ(EntityManager::GetSkillCDTimer(EntityType::Hero), 3);
}

TEST_F(HeroTest, DrivesAtFullSpeedAndSlidesAlongWalls) {
    Start();
    HeroEntity& hero = AddHero(Middle);
    Steer({-0.2f, 0});
    Steps(10);
    // The length of the stick's direction doesn't matter: -0.2 still gives the full 0.08 a step.
    EXPECT_THAT(Place(hero), IsNear(At(-0.8f, 0)));
    Steer({0, 1});
    Steps(10);
    // Driving along z is stretched by 1.23: 10 * 0.08 * 1.23 = 0.984.
    EXPECT_THAT(Place(hero), IsNear(At(-0.8f, 0.984f)));
    EXPECT_EQ(Battle().ControlTimes, 2);

    hero.GetTransform().SetPosition(Middle);
    AddWall(At(0.9f, 0), {1, 8}); // 0.01 beside the capsule
    Steer({0.6f, 0.8f});
    Steps(10);
    // The wall takes the sideways part and leaves the other whole: 0.8 * 0.8 * 1.23 = 0.7872.
    EXPECT_THAT(Place(hero), IsNear(At(0, 0.7872f)));

    hero.EnterStun(StunType::Dizzy);
    Steer({0, 1});
    Steps(10);
    EXPECT_THAT(Place(hero), IsNear(At(0, 0.7872f)));
}

TEST_F(HeroTest, LeavesAnObstacleThatItHasSlidInto) {
    Start();
    HeroEntity& hero = AddHero(Middle);
    AddWall(At(0.8f, 0), {1, 8}); // 0.09 within the capsule
    Steer({1, 0});
    Steps(10);
    // An overlap blocks the way further in but must not block the way out, or the hero would be
    // stuck.
    EXPECT_THAT(Place(hero), IsNear(Middle));
    Steer({-1, 0});
    Steps(10);
    EXPECT_THAT(Place(hero), IsNear(At(-0.8f, 0)));
}

TEST_F(HeroTest, FollowersKeepTheFormation) {
    Start();
    HeroEntity& leader = AddHero(Middle);
    HeroEntity& follower = AddHero(At(1.4f, -3));
    // A zero direction starts the drive but leaves the leader in place, so only the follower
    // moves, towards its slot at (1.4, 0): 5 steps of 0.16 make 0.8.
    Steer({});
    Steps(5);
    EXPECT_THAT(Place(follower), IsNear(At(1.4f, -2.2f))); // at twice its speed

    LetGo();
    Run(2);
    EXPECT_LE(glm::length(Place(follower) - At(1.4f, 0)), 0.15f);
    EXPECT_FALSE(follower.EntityAIPath->Moving);

    const Vec3 gap = Place(follower) - Place(leader);
    Steer({0, 1});
    Steps(20);
    EXPECT_THAT(Place(follower) - Place(leader), IsNear(gap));

    // A third hero turns the one slot beside the leader into two behind it, and the first follower
    // gets the left one. When the leader dies that follower leads, and the third, now the only
    // follower, gets the single slot.
    HeroEntity& third = AddHero(Middle);
    EXPECT_EQ(follower.FollowOffset(), Vec3(-0.693f, 0, -1.2f));
    EXPECT_EQ(third.FollowOffset(), Vec3(0.693f, 0, -1.2f));
    leader.Die(nullptr);
    EXPECT_EQ(GameNode::HeroEntityScript(), &follower);
    EXPECT_EQ(third.FollowOffset(), Vec3(1.4f, 0, 0));
    EXPECT_FALSE(UPlayerPrefs::GetBool("Hero_Dead"));
    EXPECT_TRUE(RunUntil([&] { return !leader.IsInPlay(); }, 3));
}

TEST_F(HeroTest, IsNoTargetAnyMoreWhenItLeavesAlive) {
    Start();
    AddHero(Middle);
    HeroEntity& hero = AddHero(Middle);
    hero.Despawn();
    EXPECT_EQ(hero.EntityMgr().GetSelfGroupCount(EntityType::Hero), 1);
}

TEST_F(HeroTest, TheLastDeathOffersAReviveOrEndsTheBattle) {
    using enum StageType;
    AddStage(Normal, "ReviveNum=0");
    AddStage(TalentChapter, "ReviveNum=0");
    AddStage(DungeonTank, "ReviveNum=1");
    AddRow("Stage", "ID=900200 Type=10 ReviveNum=1");
    Start();
    Heard<BattleFaileSignal> lost;
    Heard<BossStageBattleWinSignal> talentEnd;

    struct Case {
        int Stage;
        bool IsOver = false, IsReported = false;
        int Lost = 0, TalentEnd = 0;
        bool Revives = false, Stays = false;
    };
    // Heard has removed the commands of both signals, so a battle that wasn't over before is ended
    // by the death itself. In one already over nothing is posted, and DungeonTank gives no revive
    // despite ReviveNum=1. Only the 900200 case keeps the dead hero registered and the battle open
    // without a revive.
    const Case cases[] = {
        {.Stage = StageOf(Normal), .Lost = 1},
        {.Stage = StageOf(Normal), .IsOver = true},
        {.Stage = StageOf(TalentChapter), .TalentEnd = 1},
        {.Stage = StageOf(DungeonTank), .IsOver = true},
        {.Stage = 900200, .IsReported = true, .Stays = true},
        {.Stage = StageOf(DungeonTank), .Revives = true},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(&test - cases);
        Registry().ClearEntity();
        UPlayerPrefs::SetBool("Hero_Dead", false);
        Battle().BeginBattle();
        Battle().SetCurrentChapter(test.Stage);
        Battle().SetHasRevNormalBattleReport(test.IsReported);
        if (test.IsOver)
            Battle().EndBattle();
        AddHero(At(1, 2)).Die(nullptr);
        EXPECT_EQ(lost.Take(), test.Lost);
        EXPECT_EQ(talentEnd.Take(), test.TalentEnd);
        EXPECT_EQ(Battle().IsReborn, test.Revives);
        EXPECT_EQ(Battle().IsBattleOver(), !test.Revives && !test.Stays);
        EXPECT_EQ(Registry().EntityCount(), test.Stays ? 1 : 0);
        EXPECT_EQ(GameNode::MainHero(), nullptr);
        EXPECT_TRUE(UPlayerPrefs::GetBool("Hero_Dead"));
    }
    // The reviving case comes last, so the place where its hero died is still stored here.
    EXPECT_EQ(Battle().HeroRebornPos, At(1, 2));
}

TEST_F(HeroTest, DrivingAndAimingAllocateNothing) {
    AddHeroRows(HeroId, "CommonAtk= BaseAttri=1&1000|4&1000|5&5|45&1");
    Start();
    for (const float x : {0.0f, -1.0f, 1.0f})
        AddHero(At(x, -3));
    AddEnemy(At(0, 4));
    Steer({0, 1});
    // Whatever grows on first use can do so in these 3 s, before the allocations are counted.
    Run(3);
    Battle().FPSList.reserve(100); // it grows by one sample a second
    EXPECT_EQ(AllocationsOf([] { Run(2); }), 0u);
}
