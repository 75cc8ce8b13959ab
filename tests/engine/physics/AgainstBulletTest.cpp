// Random queries in a random world, each checked against the Bullet library's distance between convex shapes and its
// own sweep.

#include "engine/core/Random.h"
#include "engine/physics/Physics.h"
#include "tests/engine/physics/Solids.h"

#include <BulletCollision/NarrowPhaseCollision/btGjkPairDetector.h>
#include <BulletCollision/NarrowPhaseCollision/btPointCollector.h>
#include <btBulletCollisionCommon.h>

#include <algorithm>

using namespace Engine;

namespace {

/// How far the two may disagree about a surface. The library's sweep stops within 0.001 of one.
constexpr float Slack = 3e-3f;

btVector3 ToBullet(Vec3 v) {
    return {v.x, v.y, v.z};
}

/// A shape as the library sees it, with its surface moved out by `grown`.
struct Twin {
    explicit Twin(const Convex& shape, float grown = 0) {
        if (shape.HalfExtents.x > 0) {
            Solid = std::make_unique<btBoxShape>(ToBullet(shape.HalfExtents + grown));
            Solid->setMargin(0);
        } else {
            Solid = std::make_unique<btCapsuleShape>(std::max(shape.Radius + grown, 0.0f), 2 * shape.HalfExtents.y);
        }
        const Quat turn = glm::quat_cast(shape.Axes);
        Place = btTransform({turn.x, turn.y, turn.z, turn.w}, ToBullet(shape.Center));
    }

    std::unique_ptr<btConvexShape> Solid;
    btTransform Place;
};

/// Between the surfaces; 0 or less when they overlap.
float Gap(const Convex& a, const Convex& b) {
    const Twin first(a), second(b);
    btVoronoiSimplexSolver simplex;
    btGjkPairDetector detector(first.Solid.get(), second.Solid.get(), &simplex, nullptr);
    btGjkPairDetector::ClosestPointInput input;
    input.m_transformA = first.Place;
    input.m_transformB = second.Place;
    btPointCollector result;
    detector.getClosestPoints(input, result, nullptr);
    return result.m_hasResult ? static_cast<float>(result.m_distance) : 0;
}

/// How far the library lets `mover` go; infinity when it hits nothing.
float BulletSweep(const Convex& mover, Vec3 direction, float length, const Twin& target) {
    const Twin twin(mover);
    btTransform end = twin.Place;
    end.getOrigin() += ToBullet(direction * length);
    btCollisionObject object;
    btCollisionWorld::ClosestConvexResultCallback result(twin.Place.getOrigin(), end.getOrigin());
    btCollisionWorld::objectQuerySingle(twin.Solid.get(), twin.Place, end, &object, target.Solid.get(), target.Place,
                                        result, 0);
    return result.hasHit() ? result.m_closestHitFraction * length : Physics::Infinity;
}

Vec3 RandomVector(float min, float max) {
    return {Random::Range(min, max), Random::Range(min, max), Random::Range(min, max)};
}

Vec3 RandomPlace() {
    return RandomVector(-1, 1) * Vec3(8, 1.5f, 8);
}

/// Upright as often as not: parallel faces and edges are the game's usual case, and geometry's hardest.
Quat RandomTurn() {
    switch (Random::Range(0, 3)) {
    case 0: return {};
    case 1: return FromEuler({0, Random::Range(0.0f, 360.0f), 0});
    default: return FromEuler(RandomVector(0, 360));
    }
}

enum class Kind { Ray, Sphere, Capsule, Box };

class AgainstBullet : public testing::TestWithParam<Kind> {
protected:
    AgainstBullet() {
        Random::Seed(7 + static_cast<int>(GetParam()));
        for (int i = 0; i < 90; ++i) {
            if (i % 3 == 0) {
                auto& capsule = PlaceCollider<CapsuleCollider>({});
                capsule.SetRadius(Random::Range(0.2f, 0.8f));
                capsule.SetHeight(Random::Range(0.5f, 3.0f));
                m_Colliders.push_back(&capsule);
            } else {
                m_Colliders.push_back(&PlaceBox({}, RandomVector(0.2f, 2.5f)));
            }
            Scatter(*m_Colliders.back());
        }
    }

    static void Scatter(Collider& collider) {
        collider.GetTransform().SetPosition(RandomPlace());
        collider.GetTransform().SetRotation(RandomTurn());
    }

    /// Also moves a collider, so that the broad phase is tried as well.
    Convex NextShape() {
        Scatter(*m_Colliders[Random::Range(0, static_cast<int>(m_Colliders.size()))]);
        const Vec3 center = RandomPlace(), half = RandomTurn() * AxisUp * Random::Range(0.1f, 1.5f);
        switch (GetParam()) {
        case Kind::Ray: return {center};
        case Kind::Sphere: return Convex::Sphere(center, Random::Range(0.05f, 1.0f));
        case Kind::Capsule: return Convex::Capsule(center - half, center + half, Random::Range(0.05f, 0.6f));
        default: return Convex::Box(center, RandomVector(0.05f, 0.9f), RandomTurn());
        }
    }

    static void CheckTouch(Convex mover, Vec3 direction, const Convex& target, const RaycastHit& hit) {
        mover.Center += direction * hit.Distance;
        EXPECT_LT(Gap({hit.Point}, target), Slack);
        EXPECT_LT(Gap({hit.Point}, mover), Slack);
        // Only along a true normal does the gap grow as fast as the shape moves.
        mover.Center += hit.Normal * 0.5f;
        EXPECT_NEAR(Gap(mover, target), 0.5f, Slack);
    }

    std::vector<Collider*> m_Colliders;
};

TEST_P(AgainstBullet, CastsAgree) {
    int compared = 0;
    for (int round = 0; round < 1500 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        const Convex mover = NextShape();
        const Vec3 direction = Normalized(RandomVector(-1, 1) * Vec3(1, round % 2, 1));
        const float length = Random::Range(0.1f, 6.0f);
        const bool isRay = GetParam() == Kind::Ray;
        std::vector<RaycastHit> hits;
        if (isRay)
            Physics::RaycastAll({mover.Center, direction}, hits, length);
        else
            Physics::CastAll(mover, direction, hits, length);

        for (Collider* collider : m_Colliders) {
            const auto hit = std::ranges::find(hits, Handle(collider), &RaycastHit::Collider);
            const float distance = hit == hits.end() ? Physics::Infinity : hit->Distance;
            const Convex target = collider->WorldShape();
            const float gap = Gap(mover, target);
            if (gap <= 0) {
                EXPECT_EQ(distance, isRay ? Physics::Infinity : 0);
            } else if (gap > length + Slack) {
                EXPECT_EQ(distance, Physics::Infinity);
            } else if (gap > 2 * Slack) {
                // A graze may go either way, so the answer must lie between those for a larger and a smaller target.
                EXPECT_GE(distance, BulletSweep(mover, direction, length, Twin(target, Slack)));
                EXPECT_LE(distance, BulletSweep(mover, direction, length, Twin(target, -Slack)));
                if (hit != hits.end())
                    ++compared, CheckTouch(mover, direction, target, *hit);
            }
        }
    }
    EXPECT_GT(compared, 500);
}

TEST_P(AgainstBullet, OverlapsAgree) {
    for (int round = 0; round < 1000; ++round) {
        const Convex shape = NextShape();
        std::vector<Handle<Collider>> found;
        Physics::OverlapAll(shape, found);
        for (Collider* collider : m_Colliders) {
            if (const float gap = Gap(shape, collider->WorldShape()); gap == 0 || std::abs(gap) > Slack) {
                ASSERT_EQ(std::ranges::count(found, Handle(collider)), gap <= 0)
                    << "round " << round << ", gap " << gap;
            }
        }
    }
}

std::string NameOf(const testing::TestParamInfo<Kind>& info) {
    return std::array{"Ray", "Sphere", "Capsule", "Box"}[info.index];
}

INSTANTIATE_TEST_SUITE_P(, AgainstBullet, testing::Values(Kind::Ray, Kind::Sphere, Kind::Capsule, Kind::Box), NameOf);

} // namespace
