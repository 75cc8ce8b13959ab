/*
 * Checks casts, rays and overlap queries in small worlds whose distances, points and normals can
 * be worked out by hand. Colliders are placed or changed and then queried at once, with no step in
 * between, so a query has to pick up the changes itself. A cast's distance is how far the shape
 * travels until it touches, not how far its centre is from the surface.
 */
#include "engine/physics/Physics.h"

#include "engine/physics/PhysicsTypes.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Template.h"
#include "tests/engine/physics/Solids.h"
#include "tests/support/Allocations.h"

using namespace Engine;

namespace {

// The probe is a sphere of radius 0.01, so expected hits and misses must keep further than that
// from a surface.
bool IsAnythingAt(Vec3 point, LayerMask layers = Layers::All) {
    return Physics::OverlapsAny(Convex::Sphere(point, 0.01f), layers);
}

TEST(Physics, CastsReportDistancePointAndNormal) {
    PlaceBox({0, 0, 5}, {4, 4, 2});
    PlaceCollider<CapsuleCollider>({10, 0, 5});
    // The box's near face is at z = 4, so a sphere of radius 0.5 travels 3.5. The cube turned by
    // 45 degrees leads with an edge, half a diagonal or 0.707 ahead of its centre, and travels
    // 3.293. The capsule's front is at z = 4.5, which leaves 4 for the same sphere.
    const struct {
        const char* Name;
        Convex Mover;
        float Distance;
        Vec3 Point;
    } cases[] = {
        {"sphere on box", Convex::Sphere({1, 0, 0}, 0.5f), 3.5f, {1, 0, 4}},
        {"capsule on box", Convex::Capsule({1, -1, 0}, {1, 1, 0}, 0.25f), 3.75f, {1, 0, 4}},
        {"face on box", Convex::Box({1, 1, 0}, Vec3(0.5f)), 3.5f, {1, 1, 4}},
        {"edge on box", Convex::Box({1, 0, 0}, Vec3(0.5f), FromEuler({0, 45, 0})), 4 - std::sqrt(0.5f), {1, 0, 4}},
        {"sphere on capsule", Convex::Sphere({10, 0.3f, 0}, 0.5f), 4, {10, 0.3f, 4.5f}},
        {"box on capsule", Convex::Box({10.1f, 0.2f, 0}, Vec3(0.25f)), 4.25f, {10, 0.2f, 4.5f}},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.Name);
        std::vector<RaycastHit> hits;
        // A cast that ends 0.01 short must miss. The next one passes a direction of length 7 and
        // expects the same distance, so only the heading may matter.
        EXPECT_EQ(Physics::CastAll(test.Mover, AxisForward, hits, test.Distance - 0.01f), 0);
        ASSERT_EQ(Physics::CastAll(test.Mover, {0, 0, 7}, hits), 1);
        EXPECT_NEAR(hits[0].Distance, test.Distance, 1e-4f);
        EXPECT_TRUE(IsNear(hits[0].Point, test.Point));
        EXPECT_TRUE(IsNear(hits[0].Normal, -AxisForward));
    }
}

TEST(Physics, ASweepReportsWhatItStartsInAndARayDoesNot) {
    PlaceBox({3, 0, 0});
    PlaceCollider<CapsuleCollider>({3, 0, 0});
    std::vector<RaycastHit> hits;
    EXPECT_EQ(Physics::RaycastAll({{3, 0, 0}, AxisRight}, hits), 0);
    // Both solids end at x = 3.5 and the mover reaches back to 3.45, so it starts inside the two.
    // Such hits have distance 0, no point, and the reversed unit direction as their normal.
    EXPECT_EQ(Physics::CastAll(Convex::Sphere({3.55f, 0, 0}, 0.1f), {2, 0, 0}, hits), 2);
    EXPECT_EQ(Physics::CastAll(Convex::Box({3.55f, 0, 0}, Vec3(0.1f)), {2, 0, 0}, hits), 2);
    for (const RaycastHit& hit : hits) {
        EXPECT_EQ(hit.Distance, 0);
        EXPECT_EQ(hit.Point, Vec3());
        EXPECT_EQ(hit.Normal, -AxisRight);
    }
}

TEST(Physics, ACastOfNoLengthOrDirectionFindsNothing) {
    PlaceBox({});
    std::vector<RaycastHit> hits;
    // This sphere already overlaps the box, so a valid cast would report it at distance 0; the
    // empty results come from the bad length, direction or centre alone.
    const Convex inside = Convex::Sphere({}, 1);
    EXPECT_EQ(Physics::CastAll(inside, AxisRight, hits, 0), 0);
    EXPECT_EQ(Physics::CastAll(inside, {}, hits), 0);
    EXPECT_EQ(Physics::CastAll(inside, Vec3(NAN), hits), 0);
    EXPECT_EQ(Physics::CastAll(Convex::Sphere(Vec3(NAN), 1), AxisRight, hits), 0);
}

TEST(Physics, ABoxMayBeEndless) {
    PlaceBox({3, 0, 0});
    // The endless box is centred at y = 50 and still reaches the solid at y = 0. From x = 5 its
    // side is at 4, clear of the solid's side at 3.5.
    EXPECT_TRUE(Physics::OverlapsAny(Convex::Box({3, 50, 0}, {1, INFINITY, 1})));
    EXPECT_FALSE(Physics::OverlapsAny(Convex::Box({5, 50, 0}, {1, INFINITY, 1})));
    PlaceBox({0, 0, 5}, {INFINITY, 1, 1});
    EXPECT_EQ(Physics::Raycast({{700, 0, 0}, AxisForward}).value().Point, Vec3(700, 0, 4.5f));
}

TEST(Physics, ARayFindsTheSeamBetweenTwoWallsAndFarThings) {
    // The boxes meet at x = 0 and their lower edges lie at y = 0, so the ray runs exactly into the
    // shared corner and must not slip through.
    PlaceBox({-0.5f, 0.5f, 5});
    PlaceBox({0.5f, 0.5f, 5});
    auto& far = PlaceCollider<CapsuleCollider>({0, 0, -50000});
    EXPECT_EQ(Physics::Raycast({{}, AxisForward}).value().Distance, 4.5f);
    EXPECT_EQ(Physics::Raycast({{}, -AxisForward}).value().Collider.Get(), &far);
}

TEST(Physics, MaskAndTriggerRuleChooseTheColliders) {
    // The near faces are at 1.5, 3.5 and 5.5, so each distance tells which box was hit. Triggers
    // count unless ignored, and layer 31 tries the highest bit of a 32-bit mask.
    PlaceBox({2, 0, 0}).SetIsTrigger(true);
    PlaceBox({4, 0, 0}).GetObject().SetLayer(31);
    PlaceBox({6, 0, 0});
    const Ray ray{{}, AxisRight};
    EXPECT_EQ(Physics::Raycast(ray).value().Distance, 1.5f);
    EXPECT_EQ(Physics::Raycast(ray, 10, -1, TriggerQuery::Ignore).value().Distance, 3.5f);
    EXPECT_EQ(Physics::Raycast(ray, 10, 1, TriggerQuery::Ignore).value().Distance, 5.5f);
    EXPECT_EQ(Physics::Raycast(ray, 10, Layers::Bit(31), TriggerQuery::Hit).value().Distance, 3.5f);
    EXPECT_FALSE(Physics::Raycast(ray, 10, 0));
}

TEST(Physics, AQuerySeesEveryChangeMadeBeforeIt) {
    Transform& parent = SceneObject::Create("Parent").GetTransform();
    BoxCollider& box = PlaceBox({0, 0, 10});
    box.GetTransform().SetParent(&parent);
    EXPECT_TRUE(IsAnythingAt({0, 0, 10}));
    EXPECT_FALSE(IsAnythingAt({64, 0, 10}));

    // Doubling the parent's z moves the box from 10 to 20 and stretches it over 19 to 21, which
    // puts 20.9 inside.
    parent.SetLocalScale({1, 1, 2});
    EXPECT_FALSE(IsAnythingAt({0, 0, 10}));
    EXPECT_TRUE(IsAnythingAt({0, 0, 20.9f}));
    box.SetCenter({-5, 0, 0});
    EXPECT_TRUE(IsAnythingAt({-5, 0, 20}));
    // Around the centre at -5 the box now covers x from -105 to 95.
    box.SetSize({200, 1, 1});
    EXPECT_TRUE(IsAnythingAt({90, 0, 20}));

    parent.SetPosition({0, 3, 0});
    box.GetObject().SetLayer(Layers::Wall);
    EXPECT_TRUE(IsAnythingAt({0, 3, 20}, Layers::Bit(Layers::Wall)));
    EXPECT_FALSE(IsAnythingAt({0, 3, 20}, ~Layers::Bit(Layers::Wall)));

    box.SetEnabled(false);
    EXPECT_FALSE(IsAnythingAt({0, 3, 20}));
    // The move happens while the box is disabled, so enabling must place it by its present
    // transform.
    parent.SetPosition({});
    box.SetEnabled(true);
    EXPECT_TRUE(IsAnythingAt({0, 0, 20}));
    parent.GetObject().DestroyNow();
    EXPECT_FALSE(IsAnythingAt({0, 0, 20}));
}

TEST(Physics, TemplatesFillCollidersAndClosestPointsFollowTheScale) {
    RegisterPhysicsTypes();
    const auto tank = Template::FromText("Tank", R"({"scale": [2, 1, 1], "components": {
        "CapsuleCollider": {"Center": [0, 2, 0], "Radius": 0.5, "Height": 4},
        "BoxCollider": {"Size": [1, 1, 3], "IsTrigger": true},
        "RigidBody": {"Mass": 3.4028235e38, "Constraints": 84}}})");
    // Parsing a template must put no collider into the world; only Instantiate() does.
    EXPECT_FALSE(IsAnythingAt({}));
    const SceneObject& object = tank->Instantiate();
    const auto& capsule = *object.GetComponent<CapsuleCollider>();
    // The x scale of 2 widens the capsule's radius from 0.5 to 1, while its height stays 4 and
    // covers y from 0 to 4. A point inside is its own closest point.
    EXPECT_TRUE(IsNear(capsule.ClosestPoint({5, 2, 0}), {1, 2, 0}));
    EXPECT_TRUE(IsNear(capsule.ClosestPoint({0, 9, 0}), {0, 4, 0}));
    EXPECT_EQ(capsule.ClosestPoint({0.3f, 2, 0}), Vec3(0.3f, 2, 0));
    EXPECT_TRUE(IsNear(object.GetComponent<BoxCollider>()->ClosestPoint({5, 0.2f, 5}), {1, 0.2f, 1.5f}));
    EXPECT_EQ(object.GetComponent<RigidBody>()->Mass, std::numeric_limits<float>::max());
}

TEST(Physics, MovingPoolingAndCastingAllocateNothing) {
    BoxCollider& box = PlaceBox({});
    std::array<RaycastHit, 4> hits;
    int found = 0;
    const auto step = [&](float x) {
        box.GetObject().SetActive(false);
        box.GetTransform().SetPosition({x, 0, 0});
        box.GetObject().SetActive(true);
        found += Physics::CastAll(Convex::Box({x, 0, -2}, Vec3(0.1f)), AxisForward, hits, 2);
    };
    // The first step lets buffers grow before allocations are counted. With 200 more steps, each
    // hitting the box just moved in front of the caster, the total is 201.
    step(0);
    EXPECT_EQ(AllocationsOf([&] {
                  for (float x = -100; x < 100; ++x)
                      step(x);
              }),
              0u);
    EXPECT_EQ(found, 201);
}

} // namespace
