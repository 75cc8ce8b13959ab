/*
 * Fires each bullet pattern from a table row and checks where its bullets head, how they move,
 * what they hit and when they end. The fixture writes the rows before the battle begins; Fire then
 * loads the template, prepares the shot on the hero and lets one frame pass. The tests go on in
 * fixed steps of 0.02 seconds, so the expected places and counts can be worked out from speed and
 * time. Many of them fire again with the same shot or bullet, because what is reused must carry
 * nothing over from its last flight.
 */
#include "battle/entities/SubHeroEntity.h"
#include "combat/bullets/BulletTemplates.h"
#include "combat/patterns/EntityBullet.h"
#include "combat/patterns/ZorPatterns.h"
#include "combat/patterns/ZorShotCtrl.h"
#include "combat/patterns/ZorShots.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "combat/patterns/ZorUtil.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/MeshRenderer.h"
#include "framework/commands/CommandChannel.h"
#include "framework/sound/SoundSignals.h"
#include "tests/combat/bullets/BulletRange.h"

#include <gmock/gmock.h>

#include <cmath>

using namespace Engine;
using namespace LumoFramework;

namespace {

class Patterns : public BulletRange {
protected:
    /// A row whose bullets leave the hero's centre at 5 units a second.
    void AddPattern(const std::string& table, int id, std::string_view cells) {
        // The two spiral tables spell this column with a capital D, the others don't.
        const char* damage = table.starts_with("Spiral") ? "BulletDamage" : "Bulletdamage";
        // The first call sets the defaults and the second one, with the same id, changes only the
        // cells that a test names.
        AddRow("SkillBullet" + table, fmt::format("ID={0} Bullet=prefab_TestBullet FirePoint=Center {1}=900001 "
                                                  "BulletSize=1 BulletSpeed=5 BulletNum=1",
                                                  id, damage));
        AddRow("SkillBullet" + table, fmt::format("ID={0} {1}", id, cells));
    }

    /// Returns after the frame of the first volley; its bullets haven't moved yet.
    void Fire(ZorPattern pattern, int id, Entity* target = nullptr) {
        // The template has to be there before the shot fires; a shot without it generates no
        // bullet.
        Bullets().Templates().Load("prefab_TestBullet");
        ZorPatterns::Prepare(pattern, id, *m_Hero);
        m_Hero->ShotCtrlFire(id, target);
        Steps();
    }

    static std::vector<Transform*> Flying() { return Spawned("TestBullet"); }
    static std::vector<int> Headings() {
        std::vector<int> headings;
        // Headings run against the yaw, so a yaw of 270 is 450 % 360 = 90. Starting from 720 keeps
        // the number positive, and rounding removes the noise of the rotation.
        for (const Transform* bullet : Flying())
            headings.push_back((720 - RoundToInt(ZorTransformExtention::Yaw(bullet->Rotation()))) % 360);
        return headings;
    }
};

TEST(ZorUtil, CountsHeadingsAgainstTheYaw) {
    // Odd places go up from the centre and even ones down: 0, 10, -10, 20, -20.
    EXPECT_EQ(ZorUtil::GetShiftedAngle(3, 0, 10), 20);
    EXPECT_EQ(ZorUtil::GetShiftedAngle(4, 0, 10), -20);
    // A full turn stays 360 and doesn't become 0.
    EXPECT_EQ(ZorUtil::GetNormalizedAngle(720), 360);
    EXPECT_EQ(ZorUtil::GetNormalizedAngle(-90), 270);
    const Transform& origin = SceneObject::Create("Origin").GetTransform();
    EXPECT_NEAR(ZorUtil::GetAngleFromTwoPosition(&origin, Vec3(0, 0, 1)), 0, 1e-4);
    // To the right is a yaw of 90, hence a heading of 270.
    EXPECT_NEAR(ZorUtil::GetAngleFromTwoPosition(&origin, Vec3(1, 0, 0)), 270, 1e-4);
}

TEST_F(Patterns, FireAtTheirHeadings) {
    const struct {
        ZorPattern Pattern;
        const char *Table, *Cells;
        // The headings stand in the order of firing. With an even number of ways none lies on the
        // centre: four ways around 180 start at 180 - 5 = 175 and go on with 185, 165 and 195. The
        // double spiral has its arms 180 apart and turns by 10 with every bullet, so the second
        // one is at 180 + 10 = 190. The edges belong to the hole: 60 around 90 takes out 60, 90
        // and 120.
        std::vector<int> Expected;
    } cases[] = {
        {ZorPattern::Linear, "Linear", "BulletNum=2 Angle=90", {0, 0}},
        {ZorPattern::Nway, "Nways", "BulletNum=3 WayNum=3 CenterAngle=180 BetweenAngle=10", {180, 190, 170}},
        {ZorPattern::Nway, "Nways", "BulletNum=4 WayNum=4 CenterAngle=180 BetweenAngle=10", {175, 185, 165, 195}},
        {ZorPattern::SinWave, "Sin", "BulletNum=3 WayNum=2 CenterAngle=90 BetweenAngle=20", {80, 100, 80}},
        {ZorPattern::Parabola, "Parabola", "BulletNum=2 WayNum=2 CenterAngle=90 BetweenAngle=20", {80, 100}},
        {ZorPattern::Spiral, "Spiral", "BulletNum=3 ShiftAngle=5", {0, 5, 10}},
        {ZorPattern::SpiralMultiNway,
         "SpiralNway",
         "BulletNum=4 SpiralWayNum=2 WayNum=1 ShiftAngle=10",
         {0, 190, 20, 210}},
        {ZorPattern::HoleCircle,
         "Hole",
         "BulletNum=12 HoleCenterAngle=90 HoleSize=60",
         {0, 30, 150, 180, 210, 240, 270, 300, 330}},
        {ZorPattern::HoleCircle, "Hole", "BulletNum=4 HoleSize=200", {180, 270}},
    };
    int id = 900000;
    for (const auto& each : cases)
        AddPattern(each.Table, ++id, each.Cells);
    Begin();
    id = 900000;
    for (const auto& each : cases) {
        Fire(each.Pattern, ++id);
        EXPECT_EQ(Headings(), each.Expected) << each.Table << ' ' << each.Cells;
        // Bullets left from one case would be counted among the headings of the next.
        Bullets().RemoveAllBullets();
    }
}

TEST_F(Patterns, RandomBulletsFallEvenlyIntoTheQuarters) {
    AddPattern("Random", 900001,
               "BulletNum=8 RandomCenterAngle=180 RandomRangeSize=360 RandomSpeedMin=1 RandomSpeedMax=2");
    Begin();
    Random::Seed(1);
    Fire(ZorPattern::Random, 900001);
    std::vector<int> quarters(4);
    for (const Transform* bullet : Flying()) {
        // The range of 360 around 180 is the whole circle, so each quarter of the yaw should get
        // two of the eight bullets.
        ++quarters.at(static_cast<std::size_t>(bullet->EulerAngles().y / 90));
        // The speed is that of BulletSpeed, in spite of the random range from 1 to 2 in the row.
        EXPECT_EQ(bullet->GetComponent<EntityBullet>()->Speed(), 5);
    }
    EXPECT_EQ(quarters, std::vector({2, 2, 2, 2}));
}

TEST_F(Patterns, VolleysKeepTheirDelayAndWaitThroughAPause) {
    AddPattern("Nways", 900001, "BulletNum=7 WayNum=5 NextLineDelay=0.09");
    Begin();
    Fire(ZorPattern::Nway, 900001);
    // Steps at a time scale of 0 must not use up the delay. Afterwards 0.09 / 0.02 = 4.5, so the
    // second volley comes with the fifth step, and it has just the two bullets that are left of
    // seven.
    Time::SetTimeScale(0);
    Steps(20);
    Time::SetTimeScale(1);
    Steps(4);
    EXPECT_EQ(Bullets().ZorBulletCount(), 5);
    Steps();
    EXPECT_EQ(Bullets().ZorBulletCount(), 7);
    Steps(10);
    EXPECT_EQ(Bullets().ZorBulletCount(), 7);
}

TEST_F(Patterns, AReusedShotWithoutItsTemplateWaitsAndFiresNothingOld) {
    AddPattern("Nways", 900001, "WayNum=1");
    AddPattern("Nways", 900002, "WayNum=1 Bullet=prefab_Missing");
    Begin();
    Fire(ZorPattern::Nway, 900001);
    m_Hero->Withdraw();
    m_Hero = &AddHero(Middle);
    Fire(ZorPattern::Nway, 900002);
    // The one bullet is from the first hero. A second one would mean that the new shot had fired
    // the template of its earlier use.
    EXPECT_EQ(Bullets().ZorBulletCount(), 1);
    EXPECT_TRUE(m_Log.Has("Cannot generate a bullet because BulletPrefab is not set."));
}

TEST_F(Patterns, AParabolaComesDownOnItsMarker) {
    AddPattern("Parabola", 900001,
               "WayNum=1 CenterAngle=90 FallSpeed=2 AccelYSpeed=-1 AlertResource=prefab_TestMarker AlertScale=2");
    Begin();
    Fire(ZorPattern::Parabola, 900001, &EnemyAt(0, 5));
    Steps(25); // half of its second, at an acceleration of -5
    // It starts at a height of 0.5 and rises at 2. After 25 steps that is 0.5 + 1 - 5 x 0.0004 x
    // 325 = 0.85, as the fall speeds up before each move. After a whole second 0.5 + 2 - 2.5
    // brings it to the ground.
    EXPECT_TRUE(IsAt(Flying().at(0)->Position(), {-2.5f, 0.85f, 0}));
    ASSERT_TRUE(RunUntil([] { return !Spawned("TestMarker").empty(); }, 0.3f));
    // The target gives the distance of 5 but not the direction, which comes from CenterAngle=90
    // and so points to negative x.
    EXPECT_TRUE(IsAt(Spawned("TestMarker")[0]->Position(), {-5, 0.1f, 0}));
    EXPECT_EQ(Spawned("TestMarker")[0]->LocalScale(), Vec3(2));
    Bullets().OnEnterNextLevel();
    EXPECT_TRUE(Spawned("TestMarker").empty());

    for (Entity* target : std::initializer_list<Entity*>{nullptr, m_Hero}) { // none, and at distance 0
        Fire(ZorPattern::Parabola, 900001, target);
        Steps(25);
        // Without a distance to cover, the -1 of the row is used as it stands: 0.5 + 1 - 0.13 =
        // 1.37.
        EXPECT_TRUE(IsAt(Flying().at(0)->Position(), {-2.5f, 1.37f, 0}));
        EXPECT_EQ(Spawned("TestMarker").size(), target ? 1u : 0u);
        Bullets().OnEnterNextLevel();
    }
}

TEST_F(Patterns, BulletsHomeSpeedUpAndExpire) {
    AddPattern("Linear", 900001, "TrackingAngle=100 TrackingTime=0.2 AccelerationSpeed=10 UseMaxSpeed=6 Time=500");
    Begin();
    Entity& target = EnemyAt(-5, 0);
    // The target is at heading 90, but 100 degrees a second for 0.2 seconds turn the bullet by
    // only 20. The round without a target shows that neither the turn nor the aim of the earlier
    // flights is kept.
    for (const auto& [aimed, heading] : {std::pair(&target, 20), {&target, 20}, {nullptr, 0}}) { // one bullet, reused
        Fire(ZorPattern::Linear, 900001, aimed);
        // Time=500 is half a second or 25 steps, so the bullet is still there after 24. By then
        // its speed has long reached the limit of 6.
        Steps(24);
        EXPECT_EQ(Headings(), std::vector({heading}));
        EXPECT_EQ(Flying().at(0)->GetComponent<EntityBullet>()->Speed(), 6);
        Steps();
        EXPECT_TRUE(Flying().empty());
    }
}

TEST_F(Patterns, ABulletPiercesAsOftenAsItsRowSaysAndOutlivesItsCaster) {
    AddPattern("Linear", 900001, "ClearHitTimes=2");
    Begin();
    const std::array enemies = {&EnemyAt(0, 2), &EnemyAt(0, 4), &EnemyAt(0, 6)};
    Fire(ZorPattern::Linear, 900001);
    m_Hero->Withdraw();
    Run(2);
    // The second hit uses up ClearHitTimes=2, so the third enemy in the line isn't reached.
    EXPECT_EQ((std::array{HitsOn(*enemies[0]), HitsOn(*enemies[1]), HitsOn(*enemies[2])}), (std::array{1, 1, 0}));
    EXPECT_EQ(Bullets().ZorBulletCount(), 0);
}

TEST_F(Patterns, ABulletReboundsTwiceAndStopsOnTheThirdWall) {
    AddPattern("Linear", 900001, "EjectionTimes=2");
    Begin();
    AddWall(Middle + Vec3(0, 0, 4), {2, 1});
    AddWall(Middle + Vec3(0, 0, -2), {2, 1});
    const Entity& between = EnemyAt(0, 2);
    Fire(ZorPattern::Linear, 900001);
    Run(4);
    // The bullet passes the enemy on the way out, after the far wall and after the near one. It
    // ends when it meets the far wall again, so a rebound has to make the same enemy hittable once
    // more.
    EXPECT_EQ(HitsOn(between), 3);
    EXPECT_EQ(Bullets().ZorBulletCount(), 0);
}

TEST_F(Patterns, ABulletMeetsAWallAgainWhenItTurnsBack) {
    AddPattern("Linear", 900001, "EjectionTimes=1 TrackingAngle=200 TrackingTime=9");
    Begin();
    AddWall(Middle + Vec3(0, 0, 4), {9, 1});
    Entity& behind = EnemyAt(0.5f, 6);
    Fire(ZorPattern::Linear, 900001, &behind);
    Run(4);
    // After its one rebound the bullet is turned back to the enemy by its tracking and meets the
    // same wall a second time. If a wall counted only once, the bullet would fly through and hit.
    EXPECT_EQ(HitsOn(behind), 0);
    EXPECT_EQ(Bullets().ZorBulletCount(), 0);
}

TEST_F(Patterns, ALobbedBulletLandsAlsoWhenItMayRebound) {
    AddPattern("Parabola", 900001, "WayNum=1 FallSpeed=2 EjectionTimes=2");
    Begin();
    Fire(ZorPattern::Parabola, 900001, &EnemyAt(0, 5));
    Run(0.9f);
    // It covers 5 units at 5 a second and so lands after one second. The ground must end it and
    // not use up a rebound.
    EXPECT_EQ(Bullets().ZorBulletCount(), 1);
    Run(0.2f);
    EXPECT_EQ(Bullets().ZorBulletCount(), 0);
}

TEST_F(Patterns, FireTheSameBulletsWhenThePictureIsLate) {
    constexpr int Frames = 24;
    AddPattern("Spiral", 900001, "BulletNum=99 ShiftAngle=7 BetweenDelay=0.001 BulletSpeed=1"); // a volley each frame
    Begin();
    const auto play = [&] {
        Bullets().OnEnterNextLevel();
        Fire(ZorPattern::Spiral, 900001);
        for (int frame = 0; frame < Frames; ++frame)
            Loop::Advance();
        const std::vector<int> headings = Headings();
        // One bullet a frame makes 99 x 0.02 = 1.98 seconds, so the shot has finished before it is
        // fired again.
        Run(3);
        return headings;
    };
    const std::vector<int> unwatched = play();
    // This run has no display and gives the headings that the run with slow pictures has to match.
    EXPECT_GE(unwatched.size(), Frames);

    // Veils over the whole screen, until one picture takes longer than all those frames.
    for (int i = 0; i < 100; ++i) {
        auto& veil = SceneObject::Create("Veil", &Camera::Main()->GetTransform()).AddComponent<MeshRenderer>();
        veil.SetShape(Primitive::Quad, Vec3(99));
        veil.SetColor({1, 1, 1, 0.01f});
        veil.GetTransform().SetLocalPosition({0, 0, 2});
    }
    Display display(Display::Kind::Unseen);
    EXPECT_THAT(play(), testing::UnorderedElementsAreArray(unwatched));
    // Finish comes before the count, so that the picture under way is included.
    display.Finish();
    EXPECT_GE(display.PicturesDrawn(), 1);
    // At most 6 pictures for 24 frames; more would mean that frames and pictures had gone in step.
    EXPECT_LE(display.PicturesDrawn() * 4, Frames) << "the game has waited for the picture";
}

TEST_F(Patterns, AHitMayClearAllBullets) {
    AddPattern("Hole", 900001, "BulletNum=8 HoleCenterAngle=180");
    Begin();
    Entity& enemy = EnemyAt(0, 2);
    // This clears the bullets while one of them is still dealing with its hit, so that bullet must
    // cope with being removed under way.
    enemy.GetEntityHealth()->lostHPListener = [](int, std::int64_t) { Bullets().RemoveAllBullets(); };
    Fire(ZorPattern::HoleCircle, 900001);
    Run(0.5f);
    EXPECT_EQ(HitsOn(enemy), 1);
    EXPECT_TRUE(Flying().empty());
    EXPECT_EQ(m_Log.Errors(), std::vector<std::string>());
}

TEST_F(Patterns, EachBulletHasItsSoundItsSizeAndItsMuzzle) {
    // HoleSize=-1 leaves no hole at all; as the edges belong to it, a size of 0 could still
    // swallow a bullet exactly on the centre. A deviation with two parts instead of three is
    // ignored, so the bullets start at the plain muzzle.
    AddPattern("Hole", 900001, "BulletNum=40 HoleSize=-1 FireSound=ogg_sfx_Hit BulletSize=1.5 FirePointDeviation=1|2");
    AddPattern("Linear", 900002, "FirePointDeviation=1|2|3");
    Begin();
    int sounds = 0;
    SignalOf<PlaySFXSignal>().AddListener([&](const std::string& name) { sounds += name == "ogg_sfx_Hit"; });
    for (int use = 1; use <= 2; ++use) {
        Fire(ZorPattern::HoleCircle, 900001);
        // The second use has to sound for all 40 bullets again, though they are reused.
        EXPECT_EQ(sounds, 40 * use);
        EXPECT_EQ(Flying().at(0)->LocalScale(), Vec3(1.5f));
        EXPECT_TRUE(IsAt(Flying().at(0)->Position(), {0, 0.5f, 0}));
        Bullets().RemoveAllBullets();
    }
    Fire(ZorPattern::Linear, 900002);
    EXPECT_TRUE(IsAt(Flying().at(0)->Position(), {1, 2.5f, 3}));
}

TEST_F(Patterns, ABulletPassesFriendsAndTheWallsThatItsRowSaysAndHurtsOnceWhereItRests) {
    // IsBlocked=1 lets the bullet through the wall. It slows down from 6 and comes to rest within
    // the enemy, where it stays for over ten seconds and must not hit again.
    AddPattern("Linear", 900001, "IsBlocked=1 BulletSpeed=6 AccelerationSpeed=-4.5 UseMinSpeed=0.001");
    Begin();
    const Entity& mate = AddAlly(Middle + Vec3(0, 0, 1));
    AddWall(Middle + Vec3(0, 0, 2), {2, 0.5f});
    const Entity& enemy = EnemyAt(0, 4); // 6 × 6 / (2 × 4.5)
    Fire(ZorPattern::Linear, 900001);
    Run(12);
    EXPECT_EQ(HitsOn(enemy), 1);
    EXPECT_EQ(mate.BeHitCount, 0);
    ASSERT_EQ(Flying().size(), 1u) << "its time is 0";
    EXPECT_TRUE(IsAt(Flying()[0]->Position(), {0, 0.5f, 4}, 0.5f));
}

TEST_F(Patterns, ABulletMovesAsItsShotSays) {
    AddPattern("Linear", 900001, "TrackingAngle=100 TrackingTime=9");
    AddPattern("Sin", 900002, "WayNum=1 WaveSpeed=10 WaveRangeSize=40");
    Begin();
    Entity& target = EnemyAt(-5, 0);
    Fire(ZorPattern::Linear, 900001, &target);
    Steps(5);
    target.Withdraw();
    Steps(5);
    // Five steps of tracking at 100 degrees a second make 10 degrees; after that the bullet keeps
    // its heading.
    EXPECT_EQ(Headings(), std::vector({10})) << "its target has gone";
    Bullets().RemoveAllBullets();

    // A frame of 0.02 s is 1.2 sixtieths, so the 14th step has 20 × sin(10 × 13 × 1.2 / 100).
    Fire(ZorPattern::SinWave, 900002);
    Steps(14);
    EXPECT_EQ(Headings(), std::vector({20}));
    Steps(26);
    // The 40th step has 20 x sin(10 x 39 x 1.2 / 100), which is nearly -20, or 340.
    EXPECT_EQ(Headings(), std::vector({340}));
    Bullets().RemoveAllBullets();

    // This takes the first shot below the hero, the linear one, and the fields set here have to
    // survive the Prepare in Fire.
    ZorBaseShot& shot = *m_Hero->GetObject().GetComponentInChildren<ZorBaseShot>();
    shot.m_usePauseAndResume = true;
    // In 0.6 seconds the bullet would go 3 units. A pause from 0.2 to 0.4 costs one of them, and a
    // resume time equal to the pause time gives no pause.
    for (const auto& [resume, way] : {std::pair(0.4f, 2.0f), {0.2f, 3.0f}}) {
        shot.m_pauseTime = 0.2f, shot.m_resumeTime = resume;
        Fire(ZorPattern::Linear, 900001);
        Steps(30);
        EXPECT_TRUE(IsAt(Flying().at(0)->Position(), {0, 0.5f, way}));
        Bullets().RemoveAllBullets();
    }
}

TEST_F(Patterns, AControllerPlaysItsListAtOnceOrInRandomRounds) {
    AddPattern("Linear", 900001, "");
    Begin();
    auto& controller = SceneObject::Create("List").AddComponent<ZorShotCtrl>();
    controller.m_startOnAwake = false;
    std::string fired;
    for (const char name : {'a', 'b', 'c'}) {
        auto& shot = SceneObject::Create("Shot", &controller.GetTransform()).AddComponent<ZorLinearShot>();
        shot.InitConfig(*ZorPatterns::FindRow(ZorPattern::Linear, 900001), m_Hero);
        shot.m_shotFiredCallbackEvents.Add([&fired, name] { fired += name; });
        controller.m_shotList.push_back({.m_shotObj = &shot, .m_afterDelay = 0.0001f}); // no step is that short
    }
    Steps(3);
    // Looping over delays that are practically 0 would never leave a frame, so the controller
    // refuses to start.
    controller.StartShotRoutine(nullptr);
    EXPECT_TRUE(m_Log.Has("[ZOR] List Cannot shot because loop is true and all AfterDelay of ShotList is zero."));

    controller.m_loop = false;
    controller.StartShotRoutine(nullptr);
    Steps();
    // Without the loop the same delays are allowed, and all three shots go off in one frame in the
    // order of the list.
    EXPECT_EQ(std::exchange(fired, ""), "abc");

    controller.m_loop = controller.m_atRandom = true;
    for (auto& entry : controller.m_shotList)
        entry.m_afterDelay = 0.03f;
    controller.StartShotRoutine(nullptr);
    Steps(60);
    ASSERT_EQ(fired.size(), 30u);
    for (std::size_t round = 0; round < fired.size(); round += 3)
        EXPECT_TRUE(std::ranges::is_permutation(fired.substr(round, 3), std::string_view("abc"))) << fired;
}

} // namespace
