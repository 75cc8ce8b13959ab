/*
 * Builds a repeatable scene of walls, actors and bullets and warms it up, ready for a caller to
 * step and time. Battle draws the starting places without touching the scene; Build then turns
 * each Mover into an object with a collider and gives actors and bullets their own copy of it. In
 * a fixed step the Mover advances first and its position goes to the transform, and a Shot then
 * sweeps its box from the new place.
 */
#pragma once

#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/ContactListener.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"

/// The scene of the benchmark `BulletStorm`, which is also the yardstick of the real fight: 2,000 bullets move and
/// sweep their boxes against 60 moving capsules and 300 walls, and so do 100 longer sweeps.
namespace Storm {

using namespace Engine;

inline constexpr int WarmUpSteps = 500;
inline constexpr float FieldSize = 40;
inline constexpr Vec3 WallSize{1, 1.5f, 1.23f}, BulletSize{0.3f, 0.3f, 0.5f};
inline constexpr float ActorRadius = 0.39f, ActorHeight = 3;
// Leaves out the bullets' layer, so a sweep doesn't report other bullets.
inline constexpr LayerMask Targets = Layers::Bit(Layers::Wall) | Layers::Bit(Layers::Entity);

/// Something that goes straight on, and comes back at the other side of the field.
struct Mover {
    // Wraps x and z but not the height: 40.3 becomes 0.3, and -0.2 becomes 39.8. The field's size
    // is added or taken off once, so a step must be shorter than the field.
    void Step() {
        Position += Turn * AxisForward * (Speed * Time::FixedDeltaTime);
        for (const int axis : {0, 2})
            Position[axis] += Position[axis] < 0 ? FieldSize : Position[axis] > FieldSize ? -FieldSize : 0;
    }
    Vec3 Forward() const { return Turn * AxisForward; }
    // Twice the way of one step, so the sweeps of successive steps overlap.
    float SweepLength() const { return 2 * Speed * Time::FixedDeltaTime; }

    Vec3 Position;
    Quat Turn;
    float Speed;
};

struct Battle {
    Battle() {
        // The fixed seed gives the same battle each time. The order of the calls to fill counts
        // too: a change to one shifts the random numbers of those after it.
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
        // Four times as fast, so their sweeps are four times as long. They come last in the list,
        // which matters to Build's listeners.
        fill(Bullets, 100, 0.7f, 40);
    }

    std::vector<Mover> Walls, Actors, Bullets;
};

class Actor : public Component {
public:
    // Must be assigned before the first fixed step, since Mover gives its speed no default.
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
    // A sum over all shots that nothing here resets, the warm-up included; a caller needs the
    // difference of two readings.
    static inline int HitCount = 0;

private:
    void OnFixedStep(float) override {
        // One buffer for all shots, which relies on their stepping one after another. Its contents
        // are never read, only the number of hits, and it has room for 32 a sweep.
        static std::array<RaycastHit, 32> hits;
        Move();
        const Transform& transform = GetTransform();
        HitCount += Physics::CastAll(Convex::Box(transform.Position(), BulletSize / 2.0f, transform.Rotation()),
                                     transform.Forward(), hits, Motion.SweepLength(), Targets);
    }
};

inline SceneObject& Place(const Mover& mover, int layer) {
    SceneObject& object = SceneObject::Create("Thing");
    object.SetLayer(layer);
    object.GetTransform().SetPosition(mover.Position);
    object.GetTransform().SetRotation(mover.Turn);
    return object;
}

/// The first `listeners` bullets also listen for contacts, with everything, other bullets included.
inline void Build(int listeners = 0) {
    const Battle battle;
    for (const Mover& wall : battle.Walls)
        Place(wall, Layers::Wall).AddComponent<BoxCollider>().SetSize(WallSize);
    for (const Mover& actor : battle.Actors) {
        SceneObject& object = Place(actor, Layers::Entity);
        // A copy, because `battle` ends with this function.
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
        // With 3 listeners the test sees 3, 2, 1 and then 0, so the first three bullets get one.
        // The fast bullets listen only if more than 2,000 are asked for.
        if (listeners-- > 0)
            object.AddComponent<ContactListener>();
    }
    Loop::FixedSteps(WarmUpSteps);
}

} // namespace Storm
