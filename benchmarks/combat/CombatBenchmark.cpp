// The fight's own classes at the design load, on a field the size of `BulletStorm`'s: 2,000 pattern bullets, 100 skill
// bullets, 60 actors and 300 walls, with hits, buffs, floating texts and behaviour trees running.

#include "battle/entities/EnemyEntity.h"
#include "battle/entities/HeroEntity.h"
#include "combat/bullets/BulletManager.h"
#include "combat/bullets/SkillBullets.h"
#include "combat/damage/EntityHealth.h"
#include "combat/patterns/ZorPatterns.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "framework/core/InjectorFactory.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"
#include "tests/support/Allocations.h"
#include "tests/support/game/Battlefield.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr int SkillBulletId = 900001, SmallRing = 900001, Volley = 900002;
constexpr int SmallRingSize = 10, VolleySize = 500;

class Load : public Battlefield {
public:
    static Load& Get() {
        static Load& load = *new Load;
        return load;
    }

    static BulletManager& Bullets() { return InjectorFactory::Get<BulletManager>(); }
    static void Frame() { Loop::Frames(1, Time::FixedDeltaTime); }

    /// Has the actors fire, in turn, what is missing; the pattern bullets come with the next step and frame.
    void TopUp(int patternBullets) {
        const int missing = (patternBullets - Bullets().ZorBulletCount()) / SmallRingSize;
        // Only a few at a time, or they would all expire together and the load would come in waves.
        for (int i = 0; i < std::min(missing, patternBullets / 2000); ++i)
            m_Actors[m_Turn++ % m_Actors.size()]->ShotCtrlFire(SmallRing, nullptr);
        const auto& row = *Tables::Get<SkillBulletCommonBusinessDataList>().Get(SkillBulletId);
        while (Bullets().SkillBulletCount() < 100) {
            Entity& hero = *m_Actors[static_cast<std::size_t>(Random::Range(0, Heroes))];
            SkillBullets::Fire(1, row, &hero, hero.AttributeData, nullptr);
        }
    }

    /// Up to the frame in which the volley leaves.
    void StartVolley() {
        m_Actors.back()->ShotCtrlFire(Volley, nullptr);
        Loop::FixedSteps();
    }

    /// Steps without bullets until the texts and effects of earlier runs are gone.
    static void Settle() {
        Bullets().OnEnterNextLevel();
        Run(3);
    }

    int Hits = 0;

private:
    static constexpr int Heroes = 6, Enemies = 54, Columns = 40, Rows = 33;

    Load() {
        AddContent();
        Start();
        Random::Seed(1);
        const auto anywhere = [] { return Vec3(Random::Range(6.0f, 43.0f), 0, Random::Range(8.0f, 44.0f)); };
        for (int i = 0; i < 300; ++i)
            AddWall(anywhere(), {1, 1.23f});
        for (int i = 0; i < Heroes; ++i)
            m_Actors.push_back(&AddHero(anywhere()));
        for (int i = 0; i < Enemies; ++i)
            m_Actors.push_back(&AddEnemy(anywhere()));
        for (Entity* actor : m_Actors) {
            actor->GetEntityHealth()->lostHPListener = [this](int, std::int64_t) { ++Hits; };
            ZorPatterns::Prepare(ZorPattern::HoleCircle, SmallRing, *actor);
        }
        ZorPatterns::Prepare(ZorPattern::HoleCircle, Volley, *m_Actors.back());
        Steps(2);
    }

    void AddContent() {
        std::string map = "origin 4 4\n[legend]\n# Rim\n. Pa_Inside\n[build]\nfloor Pa_Inside\nedge Rim\n[map]\n";
        const std::string rim = std::string(Columns + 2, '#') + '\n';
        map += rim;
        for (int row = 0; row < Rows; ++row)
            map += '#' + std::string(Columns, '.') + "#\n";
        AddAsset("TestField.tilemap", map + rim);

        AddAsset("Roamer.asset",
                 R"({"class": "BehaviourTree", "root": {"node": "Selector", "dynamic": true, "children": [
            {"task": "Condition_CheckDead"},
            {"node": "Sequence", "children": [
                {"task": "Action_SearchTarget", "fields": {"m_Radius": 99, "m_RangeType": "InRange",
                                                           "m_EntityTypeList": ["Hero"], "m_ConditionType": "Nearest"}},
                {"node": "Parallel", "until": "End", "children": [
                    {"task": "Action_ReboundWallMove", "fields": {"RandomAngle": "45|135|225|315"}},
                    {"task": "Action_WaitTime", "fields": {"Min": 1, "Max": 2}}]}]}]}})");
        AddEnemyRows(EnemyId, {}, "asset_Roamer");
        for (const int actor : {HeroId, EnemyId})
            AddRow("Actor", fmt::format("ID={0} BaseAttri=1&1000000000|2&100|4&1000|5&40", actor));
        AddRow("Buff", "ID=900001 Language=-1 KindID=900001 KindLv=1 AddMethod=2 AttriID=3 AttriNum=2|50 Duration=500");
        AddRow("SkillDamage", "ID=900001 DmgType=1 Dmg=1000 BuffRate=300 Buff=900001 OrHitAction=1");
        AddRow("SkillMove", "ID=900001 Direction=1 OrHorizontal=1 EndType=2 StartSpeed=20");
        AddRow("SkillBulletCommon", "ID=900001 BulletRes=prefab_Bullet_Shell Type=2 OrRemoved=1 Duration=2000 "
                                    "PosOffset=0|0.5|0 RotOffset=360");
        AddRow("SkillBulletType2",
               "ID=900001 HitRes=prefab_FX_Hit MoveID=900001 ReboundNum=9 ClearHitTimes=1 DmgID=900001 HitMoveID=-1");
        for (const auto& [id, count] : {std::pair(SmallRing, SmallRingSize), std::pair(Volley, VolleySize)})
            AddRow("SkillBulletHole",
                   fmt::format("ID={0} Bullet=prefab_Bullet_Orb HitWall=prefab_FX_HitHostile FirePoint=Center "
                               "FireSound=ogg_sfx_EnemyShot Bulletdamage=900001 Time=6000 EjectionTimes=99 "
                               "BulletSize=1 BulletNum={1} BulletSpeed=10 HoleSize=-1",
                               id, count));
    }

    /// The heroes first.
    std::vector<Entity*> m_Actors;
    std::size_t m_Turn = 0;
};

/// Times `work` alone, and answers its allocations.
std::size_t Measure(benchmark::State& state, auto work) {
    const auto start = std::chrono::steady_clock::now();
    const std::size_t allocations = AllocationsOf(work);
    state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    return allocations;
}

benchmark::Counter Each(std::size_t total) {
    return {static_cast<double>(total), benchmark::Counter::kAvgIterations};
}

/// The time is the fixed step's; the allocations are also those of the frame and of the bullets that are replaced.
void CombatStep(benchmark::State& state) {
    Load& load = Load::Get();
    int patternBullets = 0;
    const auto frame = [&] {
        Load::Frame();
        load.TopUp(patternBullets);
    };
    // A greater load first, so that the pools have grown beyond the peaks that chance brings.
    for (int warmUp = 0; warmUp < 1200; ++warmUp) {
        patternBullets = static_cast<int>(state.range(0)) * (warmUp < 800 ? 3 : 2) / 2;
        Loop::FixedSteps();
        frame();
    }
    load.Hits = 0;
    std::size_t allocations = 0, bullets = 0;
    for (auto _ : state) {
        bullets += static_cast<std::size_t>(Load::Bullets().ZorBulletCount());
        allocations += Measure(state, [] { Loop::FixedSteps(); });
        allocations += AllocationsOf(frame);
    }
    state.counters = {{"allocations", Each(allocations)}, {"bullets", Each(bullets)}, {"hits", Each(load.Hits)}};
}
BENCHMARK(CombatStep)->Arg(2000)->Arg(10000)->Iterations(300)->UseManualTime();

/// The whole frame in which the volley leaves.
void VolleyOf500(benchmark::State& state) {
    Load& load = Load::Get();
    Load::Settle();
    load.StartVolley();
    Load::Frame();
    std::size_t allocations = 0, bullets = 0;
    for (auto _ : state) {
        Load::Bullets().OnEnterNextLevel();
        load.StartVolley();
        allocations += Measure(state, Load::Frame);
        bullets += static_cast<std::size_t>(Load::Bullets().ZorBulletCount());
    }
    state.counters = {{"allocations", Each(allocations)}, {"bullets", Each(bullets)}};
}
BENCHMARK(VolleyOf500)->Iterations(100)->UseManualTime();

void Clearing2000(benchmark::State& state) {
    Load& load = Load::Get();
    Load::Settle();
    const auto fill = [&] {
        while (Load::Bullets().ZorBulletCount() < 2000) {
            load.StartVolley();
            Load::Frame();
        }
    };
    fill();
    Load::Bullets().OnEnterNextLevel(); // the first time, the pool's lists grow
    std::size_t allocations = 0;
    for (auto _ : state) {
        fill();
        allocations += Measure(state, [] { Load::Bullets().OnEnterNextLevel(); });
    }
    state.counters["allocations"] = Each(allocations);
}
BENCHMARK(Clearing2000)->Iterations(30)->UseManualTime();

} // namespace
