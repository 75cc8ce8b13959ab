/*
 * Runs PhysicsUtil's casts and overlaps against a row of cubes along the x axis, where distances
 * can be worked out by hand. Row builds the scene and hands back the colliders nearest first, and
 * each test then narrows a query by container size, length, mask, trigger rule or collider set.
 * BuffersAreClear looks at the two buffers the queries share, which must hold no collider once a
 * call is over.
 */
#include "framework/util/PhysicsUtil.h"

#include "tests/support/Allocations.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace Engine;
using LumoFramework::PhysicsUtil;

namespace {

const Ray AlongRow{{}, AxisRight};

/// Unit cubes at x = 2, 4, 6 and so on, made farthest first, so that the engine doesn't find them nearest first.
std::vector<Handle<Collider>> Row(int count) {
    std::vector<Handle<Collider>> row(count);
    // Counting down makes the farthest cube first, yet row[i] still belongs to the cube centred at
    // 2 + 2i, whose near face lies at 1.5 + 2i.
    for (int i = count; i-- > 0;) {
        SceneObject& object = SceneObject::Create("Cube");
        object.GetTransform().SetPosition({2 + 2 * i, 0, 0});
        row[i] = &object.AddComponent<BoxCollider>();
    }
    return row;
}

bool BuffersAreClear() {
    return std::ranges::none_of(PhysicsUtil::NonAllocRaycastBuffer(),
                                [](auto& hit) { return hit.Collider.WasSet(); }) &&
           std::ranges::none_of(PhysicsUtil::NonAllocColliderBuffer(), &Handle<Collider>::WasSet);
}

TEST(PhysicsUtil, AddsToListsAndFillsArrays) {
    Row(5);
    // The two empty hits must survive: the five found are added behind them, which gives 7.
    std::vector<RaycastHit> list(2);
    EXPECT_EQ(PhysicsUtil::RaycastAll(AlongRow, list), 5);
    EXPECT_EQ(list.size(), 7u);
    EXPECT_FALSE(list[1].Collider);
    EXPECT_TRUE(BuffersAreClear());

    std::array<RaycastHit, 4> array;
    EXPECT_EQ(PhysicsUtil::RaycastAll({}, AxisRight, array), 4);
    EXPECT_TRUE(array[3].Collider);

    std::array<Handle<Collider>, 3> crossed;
    // The line to x = 20 crosses five cubes but the array takes three. The line to x = 4 ends
    // inside the second cube, so the answer is 2 although there is room for more.
    EXPECT_EQ(PhysicsUtil::OverlapLine({}, {20, 0, 0}, crossed), 3);
    EXPECT_EQ(PhysicsUtil::OverlapLine({}, {4, 0, 0}, crossed), 2);
    EXPECT_THROW(PhysicsUtil::RaycastAll(AlongRow, nullptr), std::invalid_argument);

    // Clearing keeps the capacity, so five hits fit without growth and an allocation could only
    // come from the query.
    list.clear();
    EXPECT_EQ(AllocationsOf([&] { PhysicsUtil::BoxCastAll({}, Vec3(0.1f), AxisRight, list); }), 0u);
}

TEST(PhysicsUtil, AListGetsAtMostOneBufferful) {
    Row(PhysicsUtil::MAX_BUFFER + 5);
    std::vector<RaycastHit> list;
    EXPECT_EQ(PhysicsUtil::RaycastAll(AlongRow, list), 1024);
}

TEST(PhysicsUtil, EveryQueryPassesLengthMaskAndTriggerRuleOn) {
    const auto row = Row(4);
    // Each limit removes one cube: the trigger rule row[0], the mask row[1], and the length of 6
    // row[3], whose near face is at 7.5. Only row[2], starting at 5.5, is left, so a query that
    // dropped one of these arguments would find more.
    row[0]->SetIsTrigger(true);
    row[1]->GetObject().SetLayer(3);
    const LayerMask mask = Layers::Bit(0);
    const auto solid = TriggerQuery::Ignore;

    std::vector<RaycastHit> hits;
    EXPECT_EQ(PhysicsUtil::RaycastAll(AlongRow, hits, 6, mask, solid), 1);
    EXPECT_EQ(PhysicsUtil::SphereCastAll({}, 0.2f, AxisRight, hits, 6, mask, solid), 1);
    EXPECT_EQ(PhysicsUtil::CapsuleCastAll({}, AxisUp, 0.2f, AxisRight, hits, 6, mask, solid), 1);
    EXPECT_EQ(PhysicsUtil::BoxCastAll({}, Vec3(0.2f), AxisRight, hits, {}, 6, mask, solid), 1);
    EXPECT_TRUE(std::ranges::all_of(hits, [&](auto& hit) { return hit.Collider == row[2]; }));

    std::vector<Handle<Collider>> found;
    PhysicsUtil::OverlapSphere({}, 6, found, mask, solid);
    // The sizes are half extents. Turned by 90 degrees about y, the long side reaches x = 6;
    // unturned, the box would end at x = 1 and find nothing.
    PhysicsUtil::OverlapBox({}, {1, 1, 6}, found, FromEuler({0, 90, 0}), mask, solid);
    PhysicsUtil::OverlapLine({}, {6, 0, 0}, found, mask, solid);
    EXPECT_EQ(found, std::vector(3, row[2]));
    EXPECT_TRUE(BuffersAreClear());
}

TEST(PhysicsUtil, FilteredCastsAnswerTheNearestHitThatPasses) {
    const auto row = Row(4);
    const std::span all(row);
    row[2]->SetIsTrigger(true);
    RaycastHit hit;

    // Two nearer cubes stand in the way and row[2] is a trigger, yet it is hit at 6 - 0.5 = 5.5. A
    // length of 5 stops short of it.
    EXPECT_TRUE(PhysicsUtil::RaycastAgainst(AlongRow, hit, *row[2]));
    EXPECT_EQ(hit.Distance, 5.5f);
    EXPECT_FALSE(PhysicsUtil::RaycastAgainst(AlongRow, *row[2], 5));
    EXPECT_TRUE(PhysicsUtil::RaycastAgainst({}, AxisRight, hit, all.subspan(1)));
    EXPECT_EQ(hit.Collider, row[1]);
    // An empty set lets nothing pass, and the miss also wipes the hit left by the call before.
    EXPECT_FALSE(PhysicsUtil::RaycastAgainst(AlongRow, hit, PhysicsUtil::ColliderSet{}));
    EXPECT_FALSE(hit.Collider);

    // The set removes row[0] and row[1] and the trigger rule removes row[2], so row[3] is the
    // nearest left.
    EXPECT_TRUE(PhysicsUtil::RaycastIgnoring(AlongRow, hit, all.first(2), 100, -1, TriggerQuery::Ignore));
    EXPECT_EQ(hit.Collider, row[3]);
    EXPECT_FALSE(PhysicsUtil::RaycastIgnoring(AlongRow, hit, all));
    EXPECT_EQ(hit.Distance, 0);
    EXPECT_TRUE(BuffersAreClear());
}

TEST(PhysicsUtil, CollectingFilteredCastsCountBeforeFiltering) {
    const auto row = Row(4);
    std::vector<RaycastHit> list;
    // The result counts the 4 hits on the ray, not the one that was added, so it can't serve as
    // the number of entries to read.
    EXPECT_EQ(PhysicsUtil::RaycastAllAgainst(AlongRow, list, std::span(row).first(1)), 4);
    ASSERT_EQ(list.size(), 1u);
    EXPECT_EQ(list[0].Collider, row[0]);

    std::array<RaycastHit, 2> array;
    // Without row[3] three hits remain for two places. They come in the order the cubes were made,
    // not by distance.
    EXPECT_EQ(PhysicsUtil::RaycastAllIgnoring({}, AxisRight, array, std::span(row).last(1)), 4);
    EXPECT_EQ(array[0].Collider, row[2]);
    EXPECT_EQ(array[1].Collider, row[1]);
}

TEST(PhysicsUtil, LayerMasksAreWorkedOutOnce) {
    EXPECT_EQ(PhysicsUtil::CalculateLayerMaskAgainst(32), -1);
    EXPECT_EQ(PhysicsUtil::CalculateLayerMaskAgainst(-1), -1);
    // Layer 3 loses bit 2, hence ~4. The answer is kept from the first request, so switching the
    // pair back on doesn't change it, and that first request has to come after the pair is
    // switched off.
    Layers::SetCollide(2, 3, false);
    EXPECT_EQ(PhysicsUtil::CalculateLayerMaskAgainst(3), ~4);
    Layers::SetCollide(2, 3, true);
    EXPECT_EQ(PhysicsUtil::CalculateLayerMaskAgainst(3), ~4);
}

TEST(PhysicsUtil, RepairsASlantedNormal) {
    Row(1);
    // The point lies on the cube's near face, whose true normal is -x, whatever slant the hit
    // reports.
    const RaycastHit hit{.Point = {1.5f, 0, 0}, .Normal = {-0.8f, 0.6f, 0}};
    EXPECT_EQ(PhysicsUtil::RepairHitSurfaceNormal(hit, -1), -AxisRight);
}

} // namespace
