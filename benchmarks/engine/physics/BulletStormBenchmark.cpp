// One fixed step of a full battle: 2,000 bullets move and sweep their boxes against 60 moving capsules and 300 walls,
// and so do 100 longer sweeps. Its twin does the same in a plain world of the Bullet library.

#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/ContactListener.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "tests/support/Allocations.h"

#include <benchmark/benchmark.h>
#include <btBulletCollisionCommon.h>

#include <deque>

using namespace Engine;

namespace {

constexpr float FieldSize = 40;
constexpr Vec3 WallSize{1, 1.5f, 1.23f}, BulletSize{0.3f, 0.3f, 0.5f};
constexpr float ActorRadius = 0.39f, ActorHeight = 3;
constexpr LayerMask Targets = Layers::Bit(Layers::Wall) | Layers::Bit(Layers::Entity);

/// Something that goes straight on, and comes back at the other side of the field.
struct Mover {
    void Step() {
        Position += Turn * AxisForward * (Speed * Time::FixedDeltaTime);
        for (const int axis : {0, 2})
            Position[axis] += Position[axis] < 0 ? FieldSize : Position[axis] > FieldSize ? -FieldSize : 0;
    }
    Vec3 Forward() const { return Turn * AxisForward; }
    float SweepLength() const { return 2 * Speed * Time::FixedDeltaTime; }

    Vec3 Position;
    Quat Turn;
    float Speed;
};

struct Battle {
    Battle() {
        Random::Seed(1);
        const auto fill = [](std::vector<Mover>& movers, int count, float height, float speed) {
            for (int i = 0; i < count; ++i)
                movers.push_back({{Random::Range(0.0f, FieldSize), height, Random::Range(0.0f, FieldSize)},
                                  FromEuler({0, speed > 0 ? Random::Range(0.0f, 360.0f) : 0, 0}),
                                  speed});
        };
        fill(Walls, 300, WallSize.y / 2, 0);
        fill(Actors, 60, ActorHeight / 2, 3);
        fill(Bullets, 2000, 0.7f, 10);
        fill(Bullets, 100, 0.7f, 40);
    }

    std::vector<Mover> Walls, Actors, Bullets;
};

class Actor : public Component {
public:
    Mover Motion;

protected:
    void Move() {
        Motion.Step();
        GetTransform().SetPosition(Motion.Position);
    }

private:
    void OnFixedStep(float) override { Move(); }
};

class Shot : public Actor {
public:
    static inline int HitCount = 0;

private:
    void OnFixedStep(float) override {
        static std::array<RaycastHit, 32> hits;
        Move();
        const Transform& transform = GetTransform();
        HitCount += Physics::CastAll(Convex::Box(transform.Position(), BulletSize / 2.0f, transform.Rotation()),
                                     transform.Forward(), hits, Motion.SweepLength(), Targets);
    }
};

SceneObject& Place(const Mover& mover, int layer) {
    SceneObject& object = SceneObject::Create("Thing");
    object.SetLayer(layer);
    object.GetTransform().SetPosition(mover.Position);
    object.GetTransform().SetRotation(mover.Turn);
    return object;
}

/// The first `listeners` bullets also listen for contacts, with everything, other bullets included.
void RunStorm(benchmark::State& state, int listeners) {
    const Battle battle;
    for (const Mover& wall : battle.Walls)
        Place(wall, Layers::Wall).AddComponent<BoxCollider>().SetSize(WallSize);
    for (const Mover& actor : battle.Actors) {
        SceneObject& object = Place(actor, Layers::Entity);
        object.AddComponent<Actor>().Motion = actor;
        auto& capsule = object.AddComponent<CapsuleCollider>();
        capsule.SetRadius(ActorRadius);
        capsule.SetHeight(ActorHeight);
    }
    for (const Mover& bullet : battle.Bullets) {
        SceneObject& object = Place(bullet, Layers::Bullet);
        object.AddComponent<Shot>().Motion = bullet;
        auto& box = object.AddComponent<BoxCollider>();
        box.SetSize(BulletSize);
        box.SetIsTrigger(true);
        if (listeners-- > 0)
            object.AddComponent<ContactListener>();
    }

    Loop::FixedSteps(500);
    Shot::HitCount = 0;
    std::size_t allocations = 0;
    for (auto _ : state)
        allocations += AllocationsOf([] { Loop::FixedSteps(); });
    state.counters["hits"] = Shot::HitCount / state.iterations();
    state.counters["allocations"] = allocations / state.iterations();
    Scene::Clear();
}

void BulletStorm(benchmark::State& state) {
    RunStorm(state, 0);
}
BENCHMARK(BulletStorm);

void BulletStormWith50Listeners(benchmark::State& state) {
    RunStorm(state, 50);
}
BENCHMARK(BulletStormWith50Listeners);

btVector3 ToBullet(Vec3 v) {
    return {v.x, v.y, v.z};
}

btTransform PlaceOf(const Mover& mover) {
    return btTransform({mover.Turn.x, mover.Turn.y, mover.Turn.z, mover.Turn.w}, ToBullet(mover.Position));
}

struct CountHits : btCollisionWorld::ConvexResultCallback {
    btScalar addSingleResult(btCollisionWorld::LocalConvexResult&, bool) override { return ++Count, 1; }
    int Count = 0;
};

// Kind to the library: its bullets aren't even in the world. It counts fewer hits, as it leaves out a sweep that starts
// in something and moves away.
void BulletStorm_Bare(benchmark::State& state) {
    Battle battle;
    btBoxShape wall(ToBullet(WallSize / 2.0f)), bullet(ToBullet(BulletSize / 2.0f));
    btCapsuleShape capsule(ActorRadius, ActorHeight - 2 * ActorRadius);
    std::deque<btCollisionObject> objects;
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher(&configuration);
    btDbvtBroadphase broadPhase;
    btCollisionWorld world(&dispatcher, &broadPhase, &configuration);
    const auto add = [&](const std::vector<Mover>& movers, btCollisionShape& shape) {
        for (const Mover& mover : movers) {
            objects.emplace_back().setCollisionShape(&shape);
            objects.back().setWorldTransform(PlaceOf(mover));
            world.addCollisionObject(&objects.back());
        }
    };
    add(battle.Actors, capsule);
    add(battle.Walls, wall);

    CountHits hits;
    for (auto _ : state) {
        for (std::size_t i = 0; i < battle.Actors.size(); ++i) {
            battle.Actors[i].Step();
            objects[i].setWorldTransform(PlaceOf(battle.Actors[i]));
            world.updateSingleAabb(&objects[i]);
        }
        for (Mover& mover : battle.Bullets) {
            mover.Step();
            btTransform end = PlaceOf(mover);
            end.getOrigin() += ToBullet(mover.Forward() * mover.SweepLength());
            world.convexSweepTest(&bullet, PlaceOf(mover), end, hits);
        }
    }
    state.counters["hits"] = hits.Count / state.iterations();
}
BENCHMARK(BulletStorm_Bare);

} // namespace
