// One fixed step of the `Storm`. Its twin does the same in a plain world of the Bullet library.

#include "benchmarks/support/Measure.h"
#include "benchmarks/support/Storm.h"
#include "tests/support/Allocations.h"

#include <benchmark/benchmark.h>
#include <btBulletCollisionCommon.h>

#include <deque>

using namespace Storm;

namespace {

void RunStorm(benchmark::State& state, int listeners) {
    Build(listeners);
    // The count is static and would carry on from earlier runs. Resetting it after `Build` leaves
    // only the timed steps in it.
    Shot::HitCount = 0;
    std::size_t allocations = 0;
    for (auto _ : state)
        allocations += AllocationsOf([] { Loop::FixedSteps(); });
    state.counters["hits"] = Each(Shot::HitCount);
    state.counters["allocations"] = Each(allocations);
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
    // The library's quaternion takes x, y, z and then w.
    return btTransform({mover.Turn.x, mover.Turn.y, mover.Turn.z, mover.Turn.w}, ToBullet(mover.Position));
}

struct CountHits : btCollisionWorld::ConvexResultCallback {
    // Leaves the callback's closest fraction at its initial 1, so a sweep counts each object it is
    // found to hit, not only ever nearer ones.
    btScalar addSingleResult(btCollisionWorld::LocalConvexResult&, bool) override { return ++Count, 1; }
    int Count = 0;
};

// Kind to the library: its bullets aren't even in the world. It counts fewer hits, as it leaves out a sweep that starts
// in something and moves away.
void BulletStorm_Bare(benchmark::State& state) {
    Battle battle;
    // The library's boxes are given by half their size.
    btBoxShape wall(ToBullet(WallSize / 2.0f)), bullet(ToBullet(BulletSize / 2.0f));
    // A capsule's height here is the distance between the centres of its two round ends. One that
    // is 2 high in all with a radius of 0.5 would take 1.
    btCapsuleShape capsule(ActorRadius, ActorHeight - 2 * ActorRadius);
    // The world keeps pointers to these objects. A deque doesn't move its elements as it grows at
    // the end, and being declared before the world, it outlives it.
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
    // The actors go in first, so that `objects[i]` belongs to `battle.Actors[i]` in the loop
    // below.
    add(battle.Actors, capsule);
    add(battle.Walls, wall);

    CountHits hits;
    for (auto _ : state) {
        for (std::size_t i = 0; i < battle.Actors.size(); ++i) {
            battle.Actors[i].Step();
            objects[i].setWorldTransform(PlaceOf(battle.Actors[i]));
            // The broad phase has a box of its own for each object. Without this, sweeps would
            // look for the actor where it used to be.
            world.updateSingleAabb(&objects[i]);
        }
        for (Mover& mover : battle.Bullets) {
            mover.Step();
            btTransform end = PlaceOf(mover);
            // The bullet has already moved, so the sweep covers the stretch ahead of its new
            // place.
            end.getOrigin() += ToBullet(mover.Forward() * mover.SweepLength());
            world.convexSweepTest(&bullet, PlaceOf(mover), end, hits);
        }
    }
    state.counters["hits"] = Each(hits.Count);
}
BENCHMARK(BulletStorm_Bare);

} // namespace
