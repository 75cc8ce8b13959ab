/*
 * Builds a crowded fight on the battlefield and keeps its number of bullets up. The constructor
 * first adds field, weapons, actors and learned skills as rows and assets, then starts the game,
 * and only after that places walls, heroes, enemies and pickups from a seeded random sequence. The
 * actor list holds the heroes first and the enemies behind them, which the later methods count on.
 * Warming up refills the bullets after each step, while a frame alone refills nothing.
 */
#include "tests/support/game/DesignLoad.h"

#include "battle/entities/EnemyEntity.h"
#include "battle/entities/HeroEntity.h"
#include "battle/state/EntitySignals.h"
#include "battle/world/GameDropItemManager.h"
#include "battle/world/PathFindingManager.h"
#include "combat/bullets/BulletManager.h"
#include "combat/bullets/SkillBullets.h"
#include "combat/damage/EntityHealth.h"
#include "combat/patterns/ZorPatterns.h"
#include "combat/roguelike/RoguelikeSkillSystem.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "framework/commands/CommandChannel.h"
#include "framework/core/InjectorFactory.h"
#include "presentation/field/UIDropItemData.h"
#include "shell/game/ItemConst.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"

#include <fmt/format.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr int Heroes = 5, Enemies = 60, LearnedSkills = 40, Walls = 300, Pickups = 300;
constexpr int Columns = 40, Rows = 33;
constexpr int SmallRingSize = 10;
// Ids of rows.
constexpr int FirstHero = 900010, Roamer = 900020, Chaser = 900021, FirstLearned = 900100;
constexpr int Shell = 900001, SmallRing = 900001, Volley = 900002;

Vec3 Anywhere() {
    return {Random::Range(6.0f, 43.0f), 0, Random::Range(8.0f, 44.0f)};
}

/// Looks for a hero, does `move`, and casts.
std::string TreeThat(std::string_view move) {
    // The move is spliced in ahead of a comma, so it must be exactly one task object in JSON.
    return R"({"class": "BehaviourTree", "root": {"node": "Selector", "dynamic": true, "children": [
        {"task": "Condition_CheckDead"},
        {"node": "Sequence", "children": [
            {"task": "Action_SearchTarget", "fields": {"m_Radius": 99, "m_RangeType": "InRange",
                                                       "m_EntityTypeList": ["Hero"], "m_ConditionType": "Nearest"}},
            {"node": "Parallel", "until": "End", "children": [)" +
           std::string(move) + R"(, {"task": "Action_WaitTime", "fields": {"Min": 1, "Max": 2}}]},
            {"task": "Action_LookAtTarget"}, {"task": "Action_SelectSkill"}, {"task": "Action_CastSkill"}]}]}})";
}

} // namespace

DesignLoad::DesignLoad() {
    AddField();
    AddWeapons();
    AddActors();
    AddLearnedSkills();
    Start();
    // Each call of Anywhere draws from this sequence, so one more draw in between shifts the
    // places of all that follow.
    Random::Seed(1);
    for (int i = 0; i < Walls; ++i)
        AddWall(Anywhere(), {1, 1.23f});
    // AddWall doesn't scan, so the graphs from Start know nothing of the walls until here.
    PathFindingManager::ScanGraphs();
    for (int i = 0; i < Heroes; ++i) {
        HeroEntity& hero = AddHero(Anywhere(), FirstHero + i);
        for (int skill = 0; skill < LearnedSkills; ++skill)
            hero.RoguelikeSystem->AddSkill(FirstLearned + skill);
        m_Actors.push_back(&hero);
    }
    for (int i = 0; i < Enemies; ++i)
        m_Actors.push_back(&AddEnemy(Anywhere(), i % 2 ? Roamer : Chaser));
    for (Entity* actor : m_Actors) {
        // Counts the health losses of heroes and enemies alike. The listener holds this object,
        // which must outlive the last hit.
        actor->GetEntityHealth()->lostHPListener = [this](int, std::int64_t) { ++Hits; };
        ZorPatterns::Prepare(ZorPattern::HoleCircle, SmallRing, *actor);
    }
    // Only the last enemy is prepared for the volley, so StartVolley must fire from the same
    // actor.
    ZorPatterns::Prepare(ZorPattern::HoleCircle, Volley, *m_Actors.back());
    for (int i = 0; i < Pickups; ++i) // one by one, which starts no collection
        InjectorFactory::Get<GameDropItemManager>().CreateDropItem({Anywhere(), ItemConst::InGameGold, 1});
    Steps(2);
}

void DesignLoad::AddField() {
    // Takes the place of the smaller TestField that Battlefield adds: 33 rows of 40 cells in a rim
    // 42 wide. It has no start cell, as the actors are placed by code.
    std::string map = "origin 4 4\n[legend]\n# Rim\n. Pa_Inside\n[build]\nfloor Pa_Inside\nedge Rim\n[map]\n";
    const std::string rim = std::string(Columns + 2, '#') + '\n';
    map += rim;
    for (int row = 0; row < Rows; ++row)
        map += '#' + std::string(Columns, '.') + "#\n";
    AddAsset("TestField.tilemap", map + rim);
}

void DesignLoad::AddWeapons() {
    // Hundreds of these come and go in a second, more than the 200 that the shared pool of the "FX_" names keeps.
    AddAsset("Effect_TestHit.prefab", R"({"template": "prefab_FX_Hit"})");
    AddAsset("Effect_TestSparks.prefab", R"({"template": "prefab_FX_HitHostile"})");
    AddRow("SkillDamage", "ID=900002 DmgType=2 Dmg=100 EleType=1");
    AddRow("Buff", "ID=900001 Language=-1 KindID=900001 KindLv=1 AddMethod=2 AttriID=3 AttriNum=2|50 Duration=500");
    AddRow("Buff", "ID=900002 Language=-1 KindID=900002 AddMethod=3 AttriID=6 AttriNum=900002|0|500 Duration=900 "
                   "StatusMark=1");
    AddRow("SkillDamage", "ID=900001 DmgType=1 Dmg=1000 BuffRate=200 Buff=900001|900002 OrHitAction=1");
    AddRow("SkillMove", "ID=900001 Direction=1 OrHorizontal=1 EndType=2 StartSpeed=20");
    AddRow("SkillBulletCommon", "ID=900001 BulletRes=prefab_Bullet_Shell BulletSound=ogg_sfx_Cannon Type=2 OrRemoved=1 "
                                "Duration=2000 PosOffset=0|0.5|0 RotOffset=360");
    AddRow("SkillBulletType2", "ID=900001 HitRes=prefab_Effect_TestHit HitSound=ogg_sfx_Hit MoveID=900001 ReboundNum=9 "
                               "ClearHitTimes=1 DmgID=900001 HitMoveID=-1");
    // Ring and volley differ only in id and number of bullets. TopUp counts on the ring's number.
    for (const auto& [id, count] : {std::pair(SmallRing, SmallRingSize), std::pair(Volley, VolleySize)})
        AddRow("SkillBulletHole",
               fmt::format("ID={0} Bullet=prefab_Bullet_Orb HitWall=prefab_Effect_TestSparks FirePoint=Center "
                           "FireSound=ogg_sfx_EnemyShot Bulletdamage=900001 Time=6000 EjectionTimes=99 "
                           "BulletSize=1 BulletNum={1} BulletSpeed=10 HoleSize=-1",
                           id, count));
    AddRow("SkillBulletLinear",
           "ID=900003 Bullet=prefab_Bullet_Orb HitWall=prefab_Effect_TestSparks FirePoint=FirePoint "
           "Bulletdamage=900001 Time=3000 ClearHitTimes=1 BulletSize=1 BulletNum=1 BulletSpeed=8");
    // The heroes' cast makes a shell, the enemies' a line of one bullet.
    AddRow("SkillTimeLine", "ID=900001 SkillTimeLineID=900001 Type=0 Num=900001 Duration=100 Rate=1000");
    AddRow("SkillTimeLine", "ID=900002 SkillTimeLineID=900002 Type=2 Num=900003 Duration=100 Rate=1000");
    // A skill has the id of its timeline, and CommonAtk in AddActors picks it: 900001 for heroes,
    // 900002 for enemies.
    for (const int id : {900001, 900002})
        AddRow("Skill", fmt::format("ID={0} Kind=1 TimeLineID={0} Distance=99 ActDuration=200 CastActID=attack1", id));
}

void DesignLoad::AddActors() {
    AddAsset("Roamer.asset",
             TreeThat(R"({"task": "Action_ReboundWallMove", "fields": {"RandomAngle": "45|135|225|315"}})"));
    AddAsset("Chaser.asset", TreeThat(R"({"task": "Action_Patrol", "fields": {"Min": 3, "Max": 6}})"));
    // BaseAttri is replaced whole, not merged, so entries to keep, such as 2&100, are repeated.
    // The first rises from 1000 to 1000000000.
    const std::string attributes = "BaseAttri=1&1000000000|2&100|4&1000|5&40|6&100";
    AddEnemyRows(Roamer, attributes + " CommonAtk=900002 ModelPath=prefab_Monster_2001", "asset_Roamer");
    AddEnemyRows(Chaser, attributes + " CommonAtk=900002 ModelPath=prefab_Monster_2001", "asset_Chaser");
    for (int i = 0; i < Heroes; ++i)
        AddHeroRows(FirstHero + i, attributes + " CommonAtk=900001 ModelPath=prefab_Tank_1001");
}

/// Every kind of trigger and exit; each firing stacks a buff.
void DesignLoad::AddLearnedSkills() {
    constexpr int TriggerKinds = 37, ExitKinds = 12;
    for (int i = 0; i < LearnedSkills; ++i) {
        // Triggers run from 1 to 37 and begin again, exits from 1 to 12. Turn 9 gives id 900109
        // with "Method=10|1000", as trigger 10 counts time, and "RemoveCondition=10|5". Turn 37
        // gives 900137 with "Method=1|3" and "RemoveCondition=2|5". With fewer than 37 skills,
        // some triggers would have no row.
        const int id = FirstLearned + i, trigger = i % TriggerKinds + 1;
        const bool countsTime = (trigger >= 10 && trigger <= 14) || trigger == 18;
        AddRow("Buff", fmt::format("ID={0} KindID={0} Language=-1 AddMethod=1 AddMaxLayer=3 AttriID=3 AttriNum=12|1 "
                                   "Duration=1000",
                                   id));
        AddRow("PassiveSkill", fmt::format("ID={0} KindID={0} OrRLSkill=1 Rate=500 Target=1 Method={1}|{2} Result=2 "
                                           "ResultNum={0} RemoveCondition={3}|5",
                                           id, trigger, countsTime ? 1000 : 3, i % ExitKinds + 1));
    }
}

BulletManager& DesignLoad::Bullets() {
    return InjectorFactory::Get<BulletManager>();
}

void DesignLoad::Frame() {
    Loop::Frames(1, Time::FixedDeltaTime);
}

void DesignLoad::TopUp(int patternBullets, int skillBullets) {
    // Whole rings only, so the count can stay up to 9 below the target. The cap in the loop is one
    // ring a call for a target of PatternBullets, two for twice that, and none for a lower target.
    const int missing = (patternBullets - Bullets().ZorBulletCount()) / SmallRingSize;
    // Only a few at a time, or they would all expire together and the load would come in waves.
    for (int i = 0; i < std::min(missing, patternBullets / PatternBullets); ++i)
        m_Actors[m_Turn++ % m_Actors.size()]->ShotCtrlFire(SmallRing, nullptr);
    const auto& row = *Tables::Get<SkillBulletCommonBusinessDataList>().Get(Shell);
    // The heroes are the first entries of m_Actors. Each Fire is counted as one shell, without
    // asking for the count again.
    for (int i = Bullets().SkillBulletCount(); i < skillBullets; ++i) {
        Entity& hero = *m_Actors[static_cast<std::size_t>(Random::Range(0, Heroes))];
        SkillBullets::Fire(1, row, &hero, hero.AttributeData, nullptr);
    }
}

void DesignLoad::WarmUp(int patternBullets) {
    // Enemies start at index 5, and each is posted on two steps running: steps 0 and 1 take index
    // 5, steps 118 and 119 index 64, and later ones none.
    for (int step = 0; step < 1200; ++step) {
        // An enemy's first aiming ring is the first child of its anchor.
        if (const int actor = Heroes + step / 2; actor < std::ssize(m_Actors))
            Post<GameEnemyBeAimedSignal>(m_Actors[static_cast<std::size_t>(actor)]);
        // The first 800 steps, 16 s of play, ask for one and a half times the load, the last 400
        // for the load itself: a target of 200 is first 300. So the peak is past when the steady
        // load begins.
        const int halves = step < 800 ? 3 : 2;
        Steps();
        TopUp(patternBullets * halves / 2, Shells * halves / 2);
    }
}

void DesignLoad::StartVolley() {
    m_Actors.back()->ShotCtrlFire(Volley, nullptr);
    Loop::FixedSteps();
}

// Switches the behaviour trees and the normal skill together. TopUp looks at neither, so it still
// asks for bullets while the actors rest.
void DesignLoad::SetActing(bool areActing) {
    for (WalkingEntity* actor : m_Actors) {
        actor->EnableBT(areActing);
        actor->NormalSkillLevel = areActing ? 1 : 0;
    }
}
