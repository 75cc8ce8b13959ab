// Whole frames of a battle on the sample's own map, tanks, bullets and pickups, drawn as a player's window draws them:
// in a real one where there is a screen. Everything is in view, and the camera slides all the while.

#include "battle/entities/EnemyEntity.h"
#include "battle/entities/HeroEntity.h"
#include "battle/world/GameNode.h"
#include "benchmarks/support/Measure.h"
#include "combat/bullets/BulletManager.h"
#include "combat/bullets/SkillBullets.h"
#include "combat/damage/DamageResult.h"
#include "combat/damage/FloatingText.h"
#include "combat/patterns/ZorPatterns.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/window/Screen.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/BleedCritiView.h"
#include "presentation/field/CameraFollow.h"
#include "presentation/field/HealthViewBase.h"
#include "presentation/field/UIDropItemBase.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"
#include "tests/support/game/Battlefield.h"
#include "tests/support/game/SpawnNow.h"

#include <fmt/format.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

// The numbers to keep on the field. Actors includes the hero and must be at least 2, because Stir
// divides by the number of enemies.
struct Crowd {
    int PatternBullets, SkillBullets, Actors, Texts, Pickups, Walls;
};
// Design needs the larger numbers of actors, pickups and walls: the constructor spawns that many
// once, and Gather only shows or hides them. Field keeps a pointer to the crowd in use, so a crowd
// must last as long as the process.
constexpr Crowd Ordinary{200, 20, 15, 10, 20, 30}, Design{2000, 100, 60, 200, 300, 300};

class Field : public Battlefield {
public:
    static Field& Get() {
        // Built at the first call and deliberately never deleted, so it isn't torn down among the
        // other statics when the process exits.
        static Field& field = *new Field;
        return field;
    }

    /// Brings the field to that crowd, and lets the bullets spread.
    void Gather(const Crowd& crowd) {
        // PausedFrame leaves the scale at 0. It has to be restored before the early return, since
        // the next benchmark may ask for the same crowd.
        Time::SetTimeScale(1);
        // Compares addresses, not numbers. Only a change of crowd pays for the frames below.
        if (std::exchange(m_Crowd, &crowd) == &crowd)
            return;
        // Stir only adds bullets. Without this, those of the larger crowd would still be flying in
        // the smaller one.
        Bullets().OnEnterNextLevel();
        ShowFirst(m_Actors, crowd.Actors);
        ShowFirst(m_Bars, crowd.Actors);
        ShowFirst(m_Pickups, crowd.Pickups);
        ShowFirst(m_Walls, crowd.Walls);
        // Stir fires at most 2 rings of 10 in a frame, so 2,000 pattern bullets take at least 100
        // frames; the rest lets them spread.
        for (int frame = 0; frame < 240; ++frame) {
            Stir();
            Loop::Advance();
        }
        Output->NextFrame();
        Frame();
    }

    /// Unlike the game it waits for the picture, so that every frame is drawn.
    void Frame() {
        // A paused field gets no new shots or texts, and its camera rests.
        if (Time::TimeScale() > 0)
            Stir();
        Loop::Advance();
        Output->Finish();
    }

    static BulletManager& Bullets() { return InjectorFactory::Get<BulletManager>(); }
    // Counts the texts in the scene itself, passing over children that are switched off.
    static int TextCount() {
        return static_cast<int>(std::ranges::count_if(GameNode::UI3DRoot()->Children(), [](Transform* child) {
            return child->GetObject().ActiveSelf() && child->GetComponent<BleedCritiView>();
        }));
    }
    // ShowFirst keeps the front of the list, so this wall is visible in either crowd.
    Transform& SomeWall() const { return *m_Walls.front(); }

    // Empty until Open, the last step of the constructor, fills it.
    std::optional<Display> Output;

private:
    // SkillBulletId and Ring are equal but name rows of different tables, SkillBulletCommon and
    // SkillBulletHole. The monsters take the ids from FirstActorId on, in the order of their list.
    static constexpr int SkillBulletId = 900001, Ring = 900001, RingSize = 10, FirstActorId = 900010;
    static constexpr const char* Monsters[] = {"2001", "2002", "2003", "2004", "2005", "2006"};

    // Spawns everything once, for the largest crowd. The order matters: the table rows come before
    // the actors that are made from them, and the health bars are fetched after the field has run.
    Field() {
        AddContent();
        Start();
        // A fixed seed, so that the places drawn below repeat from one run to the next.
        Random::Seed(1);
        UIManager::ShowUI(ViewConst::prefab_UIGameTop, UIOpenType::OverLay);
        m_Hero = &AddHero(Middle);
        m_Actors.push_back(&m_Hero->GetTransform());
        // Starts at 1, as the hero is actor 0. The six monsters take turns: enemy 1 gets id
        // 900011, enemy 5 gets 900015 and enemy 6 gets 900010.
        for (int i = 1; i < Design.Actors; ++i) {
            Entity& enemy = AddEnemy(Anywhere(), FirstActorId + i % static_cast<int>(std::size(Monsters)));
            // Has to be done for each enemy, since Stir may have any visible one fire this ring.
            ZorPatterns::Prepare(ZorPattern::HoleCircle, Ring, enemy);
            m_Actors.push_back(&enemy.GetTransform());
        }
        for (int i = 0; i < Design.Pickups; ++i) {
            auto& pickup = *SpawnNow(i % 2 ? ViewConst::prefab_DropGoldItem : ViewConst::prefab_DropEnergyItem)
                                .GetComponent<UIDropItemBase>();
            pickup.m_TargetPos = Anywhere();
            pickup.SetData({Middle, 1, 1, RewardType::Normal}, nullptr, 0, false);
            m_Pickups.push_back(&pickup.GetTransform());
        }
        // Small and without colliders: 300 whole cells would be more than the field has.
        for (int i = 0; i < Design.Walls; ++i) {
            m_Walls.push_back(&SpawnNow("prefab_Stone"));
            m_Walls.back()->SetPosition(Anywhere());
            // The 30 walls of the ordinary crowd keep their full size; the design crowd adds 270
            // at 0.4 of it.
            m_Walls.back()->SetLocalScale(Vec3(i < Ordinary.Walls ? 1 : 0.4f));
        }
        // The next loop follows each actor's healthView, which must be there by then.
        Run(2);
        // Bar i belongs to actor i, so Gather can cut both lists at the same number.
        for (Transform* actor : m_Actors)
            m_Bars.push_back(&actor->GetComponent<Entity>()->healthView->GetTransform());
        // Stir places the camera's parent itself; a CameraFollow left on could move it as well.
        m_Rig = Camera::Main()->GetTransform().Parent();
        m_Rig->GetComponent<CameraFollow>()->SetEnabled(false);
        Open();
    }

    void AddContent() {
        AddRow("StageLevel", "ID=900000 MapResource=Meadow");
        // Shared by the hero and all monsters. They have to survive every hit, because Field holds
        // plain pointers to them throughout.
        const std::string_view sturdy = "BaseAttri=1&1000000000|2&100|4&1000|5&40";
        AddRow("Actor", fmt::format("ID={0} ModelPath=prefab_Tank_1001 {1}", HeroId, sturdy));
        int id = FirstActorId;
        for (const char* monster : Monsters)
            AddEnemyRows(id++, fmt::format("ModelPath=prefab_Monster_{0} {1}", monster, sturdy));
        AddRow("SkillDamage", "ID=900001 DmgType=1 Dmg=1000");
        AddRow("SkillMove", "ID=900001 Direction=1 OrHorizontal=1 EndType=2 StartSpeed=6");
        AddRow("SkillBulletCommon", "ID=900001 BulletRes=prefab_Bullet_Ricochet Type=2 OrRemoved=1 Duration=2000 "
                                    "PosOffset=0|0.5|0 RotOffset=360");
        AddRow("SkillBulletType2",
               "ID=900001 HitRes=prefab_FX_Hit MoveID=900001 ReboundNum=9 ClearHitTimes=1 DmgID=900001 HitMoveID=-1");
        // RingSize goes into the row as BulletNum, which is why Stir can count one shot as ten
        // bullets.
        AddRow("SkillBulletHole",
               fmt::format("ID={0} Bullet=prefab_Bullet_Orb HitWall=prefab_FX_HitHostile FirePoint=Center "
                           "Bulletdamage=900001 Time=6000 EjectionTimes=99 BulletSize=1 BulletNum={1} BulletSpeed=2 "
                           "HoleSize=-1",
                           Ring, RingSize));
    }

    static Vec3 Anywhere() { return {Random::Range(5.6f, 15.4f), 0, Random::Range(7.0f, 26.0f)}; }

    // With a count of 2, the comparison sees 2, 1, 0, -1 and so on: the first two are shown and
    // the rest hidden. A smaller crowd is thus always the front part of a larger one.
    static void ShowFirst(const std::vector<Transform*>& things, int count) {
        for (Transform* thing : things)
            thing->GetObject().SetActive(count-- > 0);
    }

    void Open() {
        try {
            // Without a usable screen this throws std::runtime_error, and the frames are then
            // drawn unseen. Exceptions of other types pass through.
            Output.emplace(Display::Kind::Window, "Tarn's benchmark");
        } catch (const std::runtime_error&) {
            Output.emplace(Display::Kind::Unseen);
        }
        // A low desktop gives a smaller window.
        fmt::print("{0} × {1} pixels, {2}\n", Screen::Width(), Screen::Height(),
                   Display::HasWindow() ? "in a window" : "without a screen");
    }

    /// Replaces the bullets and texts that have ended, and moves the camera.
    void Stir() {
        // Takes the visible enemies in turn and leaves out the hero at 0. With 15 actors, turn 0
        // gives index 1, turn 13 gives 14, and turn 14 gives 1 again.
        const auto someEnemy = [&]() -> Entity& {
            return *m_Actors[1 + m_Turn++ % static_cast<std::size_t>(m_Crowd->Actors - 1)]->GetComponent<Entity>();
        };
        // Adds the ring just fired by hand, in case the manager doesn't count it yet: at 195 of
        // 200 the first ring is fired, and the second stops at 195 + 10 = 205.
        for (int ring = 0; ring < 2 && Bullets().ZorBulletCount() + ring * RingSize < m_Crowd->PatternBullets; ++ring)
            someEnemy().ShotCtrlFire(Ring, nullptr);
        const auto& row = *Tables::Get<SkillBulletCommonBusinessDataList>().Get(SkillBulletId);
        // The limits per frame spread the new bullets and texts over time, so that they don't all
        // end together.
        for (int shot = 0; shot < 4 && Bullets().SkillBulletCount() < m_Crowd->SkillBullets; ++shot)
            SkillBullets::Fire(1, row, m_Hero, m_Hero->AttributeData, nullptr);
        for (int text = 0; text < 4 && TextCount() < m_Crowd->Texts; ++text)
            FloatingText::ShowHit(someEnemy(), DamageResult(Random::Range(100, 999)));
        // Only z changes, between 3 and 5, and one full slide takes π seconds of game time.
        m_Rig->SetPosition({10.5f, m_Rig->Position().y, 4 + std::sin(static_cast<float>(Time::GameTime()) * 2)});
    }

    // Null until the first Gather, which therefore has to come before any Frame or Stir.
    const Crowd* m_Crowd = nullptr;
    HeroEntity* m_Hero = nullptr;
    Transform* m_Rig = nullptr;
    /// The hero first.
    std::vector<Transform*> m_Actors, m_Bars, m_Pickups, m_Walls;
    std::size_t m_Turn = 0;
};

/// The time is that of all threads, for a frame that is played and drawn. "triangles" is the most of any frame.
void Frame(benchmark::State& state, const Crowd& crowd) {
    Field& field = Field::Get();
    field.Gather(crowd);
    int triangles = 0, bullets = 0;
    // Read after Gather, so neither building nor warming up the field is included.
    const double start = ThreadSeconds();
    for (auto _ : state) {
        field.Frame();
        triangles = std::max(triangles, field.Output->LastCount().Triangles);
        bullets += Field::Bullets().ZorBulletCount() + Field::Bullets().SkillBulletCount();
    }
    // The bullets are an average over the frames, but the calls and texts are those of the last
    // one.
    state.counters = {{"main thread ms", Each((ThreadSeconds() - start) * 1000)},
                      {"triangles", triangles},
                      {"calls", field.Output->LastCount().Calls},
                      {"bullets", Each(bullets)},
                      {"texts", Field::TextCount()}};
    // Saves the last frame as 200.png or 2000.png, after the number of pattern bullets; a repeated
    // run overwrites it.
    if (const char* folder = std::getenv("TARN_BENCH_PICTURES"))
        field.Output->SavePng(std::filesystem::path(folder) / fmt::format("{0}.png", crowd.PatternBullets));
}
BENCHMARK_CAPTURE(Frame, OrdinaryFight, Ordinary)->Iterations(30)->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(Frame, DesignLoad, Design)->Iterations(30)->MeasureProcessCPUTime();

/// The dearest kind of frame, as in a zoom or a level's first: the ground and its shadows are drawn too.
void FrameWithNewGround(benchmark::State& state, const Crowd& crowd) {
    Field& field = Field::Get();
    field.Gather(crowd);
    Transform& wall = field.SomeWall();
    for (auto _ : state) {
        // This tiny step is enough to have the ground drawn anew, while ten iterations move the
        // wall by only 0.01 in all.
        wall.SetPosition(wall.Position() + Vec3(0.001f, 0, 0));
        field.Frame();
    }
    state.counters["triangles"] = field.Output->LastCount().Triangles;
}
BENCHMARK_CAPTURE(FrameWithNewGround, OrdinaryFight, Ordinary)->Iterations(10)->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(FrameWithNewGround, DesignLoad, Design)->Iterations(10)->MeasureProcessCPUTime();

/// "cores" is what sixty such frames a second keep busy.
void PausedFrame(benchmark::State& state, const Crowd& crowd) {
    Field& field = Field::Get();
    field.Gather(crowd);
    // Must follow Gather, which sets the scale back to 1.
    Time::SetTimeScale(0);
    // Lets whatever still changes after the pause settle before the counts are taken.
    for (int frame = 0; frame < 120; ++frame)
        field.Frame();
    const int pictures = field.Output->PicturesDrawn();
    const double start = ProcessSeconds();
    for (auto _ : state)
        field.Frame();
    // A frame that takes 0.005 seconds of processor time gives 0.005 × 60 = 0.3 cores. The
    // pictures are those drawn during the timed frames alone.
    state.counters = {{"cores", Each((ProcessSeconds() - start) * 60)},
                      {"pictures", field.Output->PicturesDrawn() - pictures}};
}
BENCHMARK_CAPTURE(PausedFrame, OrdinaryFight, Ordinary)->Iterations(120)->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(PausedFrame, DesignLoad, Design)->Iterations(120)->MeasureProcessCPUTime();

} // namespace
