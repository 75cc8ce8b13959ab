// The last boss's death clears the field of bullets from inside whatever has killed it.

#include "battle/entities/HeroEntity.h"
#include "battle/state/EntitySignals.h"
#include "battle/world/GameNode.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/bullets/BulletManager.h"
#include "combat/skills/SkillTimeLineSystem.h"
#include "framework/commands/CommandChannel.h"
#include "tests/support/game/StagePlay.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

// Time lines, each with the rows of its id.
constexpr int Weapon = 900001, Bystanders = 900002;
// Further rows.
constexpr int Blast = 900003, Burn = 900001, Thorns = 900002;

// A filled Common makes the case a skill bullet with two rows, an empty one a pattern with a
// single row.
struct Killer {
    // Becomes the last part of the test's name, so it may hold only letters and digits and may not
    // occur twice.
    const char* Name;
    /// The time line's step, and the table and cells of the row that it names.
    int Step;
    // Table lacks the prefix `SkillBullet`, which the Add functions put in front. Cells follow the
    // default ones, so a case may name a cell again: ReboundOfAPattern gives BulletNum=4 after the
    // default 6.
    const char *Table, *Cells;
    /// Of a skill bullet's common row.
    const char* Common = "";
    /// The boss fires it, and dies of the hero's rebound.
    bool IsRebounded = false;
};

// The hero stands 3 units south of the boss. Kinds that hurt nobody kill by a child.
const Killer Killers[] = {
    {"Carrier", 0, "Type0", "MoveID=900001", "Type=0 NewBulletType=4 NewBulletInterval=300 NewBullet=900003&0"},
    {"Area", 0, "Type1", "MoveID=900001 HitTargetKind=3 RangeType=1 SectorNum=1 OrDetectTarget=1", "Type=1"},
    {"Projectile", 0, "Type2", "MoveID=900001 CatapultNum=2|9 ClearHitTimes=3",
     "Type=2 NewBulletType=1 NewBulletRate=1000 NewBullet=900002&100"},
    {"Strike", 0, "Type3", "MoveID=900002 AlertResource=prefab_TestMarker AlertScale=1",
     "Type=3 NewBulletType=5 NewBulletRate=1000 NewBullet=900003&0"},
    {"Ring", 0, "Type4", "Rad=360 Radius=3", "Type=4 CreateTarget=5 CreateBone=Center"},
    {"Lightning", 0, "Type5", "MaxLength=9 CatapultNum=2|9|100 Width=1 OrChange=0.1", "Type=5"},
    {"PiercingLightning", 0, "Type5", "MaxLength=30 HitEnemyResult=1 ReboundNum=2", "Type=5"},
    {"Beam", 9, "Type6", "LinkTarget=1 HitTargetKind=3 Length=9 CatapultNum=1|4", "Type=6 OrBreak=1"},
    {"Boomerang", 0, "Type7", "MoveID=900001 ReboundTime=900", "Type=7"},
    {"SightLine", 0, "Type8", "MaxLength=9", "Type=8 NewBulletType=4 NewBulletInterval=300 NewBullet=900003&0"},
    {"DamageOverTime", 0, "Type9", "HitInterval=100 ClearHitTimes=1", "Type=9"},
    {"Eraser", 0, "Type10", "ClearHitTimes=0", "Type=10 NewBulletType=4 NewBulletInterval=300 NewBullet=900003&0"},
    {"Linear", 2, "Linear", "BetweenDelay=0.05"},
    {"HoleCircle", 3, "Hole", "HoleCenterAngle=180"},
    {"Nway", 4, "Nways", "WayNum=3 BetweenAngle=2"},
    {"Random", 5, "Random", "RandomRangeSize=4 RandomSpeedMin=1 RandomSpeedMax=1"},
    {"SinWave", 6, "Sin", "WayNum=3 WaveSpeed=10 WaveRangeSize=4"},
    {"Spiral", 7, "Spiral", "ShiftAngle=2"},
    {"Parabola", 8, "Parabola", "WayNum=3 FallSpeed=2 AlertResource=prefab_TestMarker AlertScale=1"},
    {"SpiralMultiNway", 14, "SpiralNway", "SpiralWayNum=2 WayNum=3"},
    {"BuffTick", 0, "Type9", "ClearHitTimes=1 DmgID=900002", "Type=9"},
    {"ReboundOfAPattern", 3, "Hole", "BulletNum=4 HoleCenterAngle=90", "", /*IsRebounded=*/true},
    {"ReboundOfAProjectile", 0, "Type2", "MoveID=900001", "Type=2 RotOffset=0|180|0", /*IsRebounded=*/true},
    {"ReboundOfARing", 0, "Type4", "Rad=360 Radius=3", "Type=4 CreateTarget=5 CreateBone=Center", /*IsRebounded=*/true},
};

class BossLevel : public StagePlay, public testing::WithParamInterface<Killer> {
protected:
    BossLevel() {
        SetStage("MaxLevel=0");
        SetLevel(0, "LevelType=4 BossSlowMotion=2");
        SetPlacements(R"({"Id": 0, "EntityList": [[@, 11, 12]]})");
        AddRow("Actor", "ID=900002 ActorType=4 BaseAttri=1&100");
        AddAsset("TestMarker.prefab", "{}");
        AddAsset("TestBullet.prefab", R"({"tag": "Bullet", "components": {"BoxCollider": {"Size": [0.2, 0.2, 0.2]}},
            "children": [{"name": "Line", "components": {"LineRenderer": {}}}, {"name": "shadow"}]})");
        AddRow("SkillDamage", "ID=900001 DmgType=2 FixedDmg=200 isMustHit=1");
        // Names no damage number and works through the buff with the id of `Burn`. BuffTick uses
        // it, so the boss dies of a tick and not of the hit.
        AddRow("SkillDamage", "ID=900002 DmgType=2 isMustHit=1 BuffRate=1000 Buff=900001");
        AddRow("Buff",
               fmt::format("ID={0} KindID={0} Language=-1 OrWorkForBoss=1 AttriID=6 AttriNum=900001|0|50", Burn));
        AddRow("Buff", fmt::format("ID={0} KindID={0} Language=-1 AttriID=11 AttriNum=3|900|0", Thorns));
        AddRow("SkillMove", "ID=900001 Direction=1 OrHorizontal=1 EndType=2 StartSpeed=10");
        AddRow("SkillMove", "ID=900002 Direction=1 EndType=2 StartSpeed=2 AYspeed=-4 YSpeedLimit=-100");
        // The child that Carrier, Strike, SightLine and Eraser name in NewBullet, as their own
        // kinds get no damage row.
        AddSkillBullet(Blast, "Type1", "HitTargetKind=3 RangeType=1 SectorNum=9", "Type=1");
        // These hang in the air, out of everybody's way.
        AddSkillBullet(Bystanders, "Type0", "", "Type=0 PosOffset=0|5|0");
        AddPattern(Bystanders, "Hole", "FirePointDeviation=0|5|0 BulletSpeed=1 UseMaxSpeed=0.01");
        // One step for each list of the bullet manager, so a single cast puts both skill and
        // pattern bullets in the air.
        AddStep(Bystanders, 0);
        AddStep(Bystanders, 3);
    }

    // Num gets the same number as the time line, which is how a step finds its weapon's row. The
    // step's own id is counted up: the two bystander steps take 900001 and 900002, the weapon's
    // takes 900003.
    void AddStep(int id, int type) {
        AddRow("SkillTimeLine", fmt::format("ID={0} SkillTimeLineID={1} Type={2} Num={1} Duration=3000 Rate=1000",
                                            ++m_LastStep, id, type));
    }
    void AddSkillBullet(int id, const std::string& table, std::string_view cells, std::string_view common) {
        AddRow("SkillBulletCommon",
               fmt::format("ID={0} BulletRes=prefab_TestBullet OrRemoved=1 PosOffset=0|0.5|0 {1}", id, common));
        // These four kinds get no DmgID. For the others the default stands before the cells, which
        // lets BuffTick name 900002 after it.
        const bool hurts = table != "Type0" && table != "Type3" && table != "Type8" && table != "Type10";
        AddRow("SkillBullet" + table,
               fmt::format("ID={0} {1} {2}", id, hurts ? "DmgID=900001 HitMoveID=-1" : "", cells));
    }
    // The two spiral tables spell their damage column with a capital D, the other patterns don't;
    // hence the look at the name's beginning.
    void AddPattern(int id, const std::string& table, std::string_view cells) {
        AddRow("SkillBullet" + table,
               fmt::format("ID={0} Bullet=prefab_TestBullet HitWall=prefab_TestMarker FirePoint=Center {1}=900001 "
                           "BulletSize=1 BulletSpeed=8 BulletNum=6 {2}",
                           id, table.starts_with("Spiral") ? "BulletDamage" : "Bulletdamage", cells));
    }

    static void Cast(Entity& caster, int timeLine, Entity& target) {
        caster.GetSkillTimeLineSystem()->TriggerTimeLine(timeLine, caster.AttributeData, &target);
    }
    // Pattern bullets first, skill bullets second.
    static std::pair<int, int> Flying() {
        const auto& bullets = InjectorFactory::Get<BulletManager>();
        return {bullets.ZorBulletCount(), bullets.SkillBulletCount()};
    }

private:
    int m_LastStep = 900000;
};

TEST_P(BossLevel, IsWonAndClearedOfBullets) {
    const Killer& killer = GetParam();
    // An empty string begins with its terminating zero, which selects the pattern.
    if (*killer.Common)
        AddSkillBullet(Weapon, killer.Table, killer.Cells, killer.Common);
    else
        AddPattern(Weapon, killer.Table, killer.Cells);
    AddStep(Weapon, killer.Step);
    Enter();
    Entity& boss = *Group(EntityType::Enemy).at(0);
    HeroEntity& hero = *GameNode::HeroEntityScript();
    hero.GetTransform().SetPosition(boss.GetTransform().Position() - Vec3(0, 0, 3));
    // Worn in every case, but only those with IsRebounded have the boss fire the weapon at the
    // hero.
    hero.GetBuffSystem()->AttachBuff(Thorns, &hero);
    // Starts as (0, 0), so the checks for more than zero fail if the signal never comes. The
    // listener counts while the death is being announced, when the field must still be full.
    std::pair<int, int> atDeath;
    SignalOf<EntityDeadSignal>().AddListener([&](Entity*, Entity*) { atDeath = Flying(); });

    // Bullets of both lists that are older than the killer, and younger ones where it takes its time.
    for (int round = 0; round < 2; ++round) {
        Cast(boss, Bystanders, hero);
        Run(0.3f);
    }
    if (killer.IsRebounded)
        Cast(boss, Weapon, hero);
    else
        Cast(hero, Weapon, boss);
    // Five steps are a tenth of a second. A slow killer is still at work then and gets younger
    // bullets beside it; a quick one has already won, and nothing more is cast at the dead boss.
    Steps(5);
    if (!boss.Dead)
        Cast(hero, Bystanders, boss);
    // Fatal on failure, since the counts below mean nothing while the boss lives.
    ASSERT_TRUE(RunUntil([&] { return boss.Dead; }, 2));

    // Both lists must have been filled at the death, or the zeros after it would prove nothing.
    EXPECT_GT(atDeath.first, 0);
    EXPECT_GT(atDeath.second, 0);
    EXPECT_EQ(Flying(), std::pair(0, 0));
    EXPECT_EQ(TheReport().result(), 1);
    // The bullets are counted once more at home, so that one which comes in after the victory
    // would show.
    GoHome();
    EXPECT_EQ(Flying(), std::pair(0, 0));
    EXPECT_THAT(m_Log.Errors(), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(EndedBy, BossLevel, testing::ValuesIn(Killers),
                         [](const auto& each) { return each.param.Name; });

} // namespace
