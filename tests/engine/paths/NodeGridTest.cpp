/*
 * Compares the grid's fast searches with plain ones that are slow but easy to follow, over
 * hundreds of random grids. RandomGrid builds a grid, and WayLengths finds the shortest
 * step-by-step distance from one node to all others. The tests then hold the areas, the ways and
 * the nearest open node of the grid against those results. Fixed seeds make a failing round come
 * back in the next run.
 */
#include "engine/paths/NodeGrid.h"

#include "engine/core/Random.h"

#include <gtest/gtest.h>

#include <queue>

using namespace Engine;
using Node = NodeGrid::Node;

namespace {

constexpr int Width = 31, Depth = 24;

Node RandomNode() {
    return {Random::Range(0, Width), Random::Range(0, Depth)};
}

NodeGrid RandomGrid(int round) {
    NodeGrid grid;
    grid.Reset(Width, Depth);
    // Odd rounds are eroded, which closes further nodes around the closed ones, so they start with
    // fewer than 9 percent closed instead of up to 40.
    const bool erode = round % 2;
    const int closedPerMille = Random::Range(0, erode ? 90 : 400);
    for (int i = 0; i < Width * Depth; ++i)
        if (Random::Range(0, 1000) >= closedPerMille)
            grid.Open({i % Width, i / Width});
    if (erode)
        grid.Erode();
    // Comes after the last change to the nodes and before the first question put to the grid.
    grid.Prepare();
    return grid;
}

float Distance(Node a, Node b) {
    return glm::distance(Vec2(a), Vec2(b));
}

/// The lengths of the shortest ways from one node, step by step; infinite where there is none.
std::vector<float> WayLengths(const NodeGrid& grid, Node from) {
    std::vector<float> lengths(Width * Depth, INFINITY);
    const auto at = [&](Node node) -> float& { return lengths[node.y * Width + node.x]; };
    at(from) = 0;
    // A node enters the queue again whenever a shorter way to it turns up, so the lengths are
    // final only once the queue is empty.
    for (std::queue<Node> pending({from}); !pending.empty(); pending.pop()) {
        const Node here = pending.front();
        for (int i = 0; i < 9; ++i) {
            const Node next = here + Node(i % 3 - 1, i / 3 - 1);
            // A diagonal step needs both nodes beside it open, so no way cuts a corner. Nodes
            // outside the grid must count as closed, since the next lines use the node as an
            // index.
            if (!grid.IsOpen(next) || !grid.IsOpen({next.x, here.y}) || !grid.IsOpen({here.x, next.y}))
                continue;
            // Without the small margin, rounding differences between equally long ways would send
            // nodes round the queue again for nothing.
            if (const float length = at(here) + Distance(here, next); length < at(next) - 1e-4f)
                at(next) = length, pending.push(next);
        }
    }
    return lengths;
}

TEST(NodeGrid, WaysAreClearAndNoLongerThanThePlainSearchFinds) {
    Random::Seed(3);
    std::vector<Node> way;
    for (int round = 0; round < 200; ++round) {
        SCOPED_TRACE(round);
        NodeGrid grid = RandomGrid(round);
        const Node from = grid.NearestOpen(RandomNode());
        const std::vector<float> lengths = WayLengths(grid, from);
        for (int i = 0; i < 30; ++i) {
            const Node to = RandomNode();
            const float shortest = lengths[to.y * Width + to.x];
            // Two nodes share an area exactly when a way joins them. A closed target has no way
            // and so must not share the area of the start.
            ASSERT_EQ(grid.AreaOf(to) == grid.AreaOf(from), shortest < INFINITY);
            if (shortest == INFINITY)
                continue;

            grid.FindWay(from, to, way);
            ASSERT_TRUE(way.front() == from && way.back() == to);
            float length = 0;
            for (std::size_t corner = 1; corner < way.size(); ++corner) {
                length += Distance(way[corner - 1], way[corner]);
                // Samples each leg at every fiftieth of its length. Adding 0.5 makes the
                // conversion to whole numbers pick the nearest node.
                for (float t = 0; t < 1; t += 0.02f)
                    ASSERT_TRUE(grid.IsOpen(glm::mix(Vec2(way[corner - 1]), Vec2(way[corner]), t) + 0.5f));
            }
            // The way may be shorter than the plain one, because its legs can run at any angle and
            // not only in steps of 45 degrees.
            ASSERT_LE(length, shortest + 0.01f);
        }
    }
}

TEST(NodeGrid, TheNearestOpenNodeIsTheNearest) {
    Random::Seed(4);
    for (int round = 0; round < 300; ++round) {
        const NodeGrid grid = RandomGrid(round);
        const Node node = RandomNode();
        float best = INFINITY;
        for (int i = 0; i < Width * Depth; ++i)
            if (const Node other{i % Width, i / Width}; grid.IsOpen(other))
                best = std::min(best, Distance(other, node));
        ASSERT_TRUE(grid.IsOpen(grid.NearestOpen(node)));
        // Compares distances and not nodes, as several open nodes can be equally near.
        ASSERT_EQ(Distance(grid.NearestOpen(node), node), best) << round;
    }
}

} // namespace
