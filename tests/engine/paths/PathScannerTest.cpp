/*
 * Tests walkability, nearest-point search, connectivity and the refusal of bad settings on a small
 * default map. Obstacles are placed before a scan, because the graphs answer from the last scan
 * and later obstacles count only after another one. Graph 0 is for land and graph 1 for fliers, an
 * order that the nearest-point tests rely on.
 */
#include "tests/engine/paths/Field.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

TEST(PathScanner, ObstaclesOfTheMaskAndTheBorderCloseNodesAndErosionWidensThem) {
    AddObstacle({10.5f, 15}, {1, 4});
    AddObstacle({14.5f, 15}, {1, 4}, Layers::Entity);
    // The first obstacle spans x from 10 to 11. Land is closed at 9.7 and 11.3 but open at 9.5 and
    // 11.5, so erosion adds between 0.3 and 0.5 on each side. The Entity obstacle must close
    // nothing, hence the open nodes at 14.5.
    auto& graphs = ScanDefaultMap().Graphs();
    const struct {
        float X;
        bool Land, Fly;
    } cases[] = {{4, false, false},   {5.3f, false, false}, {5.5f, true, true},    {9.5f, true, true},
                 {9.7f, false, true}, {10.5f, false, true}, {11.3f, false, true},  {11.5f, true, true},
                 {14.5f, true, true}, {17.5f, true, true},  {17.7f, false, false}, {NAN, false, false}};
    for (const auto& test : cases) {
        EXPECT_EQ(graphs[0].IsWalkable({test.X, 0, 15}), test.Land) << test.X;
        EXPECT_EQ(graphs[1].IsWalkable({test.X, 0, 15}), test.Fly) << test.X;
    }
}

TEST(PathScanner, NearestLooksAtAllGraphsAndPrefersTheFirst) {
    EXPECT_FALSE(PathScanner::Active());
    AddObstacle({10.5f, 15}, {1, 4});
    PathScanner& scanner = ScanDefaultMap();
    EXPECT_EQ(PathScanner::Active(), &scanner);

    const NearestNode free = scanner.Nearest({7.33f, 2, 9}).value();
    EXPECT_EQ(free.Graph, 0u);
    EXPECT_EQ(free.Point, Vec3(7.33f, 0, 9));
    // Land is closed at 10.2, so the flying graph answers; asking for "Land" alone moves the point
    // to the eroded edge at 9.6.
    EXPECT_EQ(scanner.Nearest({10.2f, 0, 15}).value().Graph, 1u);
    EXPECT_NEAR(scanner.Nearest({10.2f, 0, 15}, std::vector<std::string>{"Land"}).value().Point.x, 9.6f, 1e-3f);
    EXPECT_LT(glm::distance(scanner.Nearest({-1e20f, 0, 15}).value().Point, Vec3(5.4f, 0, 15)), 1e-3f);
    EXPECT_FALSE(scanner.Nearest({NAN, 0, 15}));
}

TEST(PathScanner, NearestNeverAnswersTheOriginAndNothingWhereAllIsClosed) {
    PathScanner& scanner = ScanDefaultMap();
    // With the map centred on the origin, the origin itself is open ground, and the answer must
    // still differ from it slightly.
    scanner.Graphs()[0].Center = {};
    scanner.Scan();
    const Vec3 point = scanner.Nearest({}).value().Point;
    EXPECT_NE(point, Vec3());
    EXPECT_LT(glm::length(point), 1e-3f);

    AddObstacle({}, {100, 100}, Layers::Edge);
    scanner.Scan();
    EXPECT_FALSE(scanner.Nearest({}));
}

TEST(PathScanner, ARiverPartsTheLandAndAPathEndsAtItsBank) {
    AddObstacle({11.5f, 15}, {13, 1}, Layers::Water);
    PathScanner& scanner = ScanDefaultMap();
    const auto at = [&](float x, float z) { return scanner.Nearest({x, 0, z}).value(); };
    EXPECT_TRUE(scanner.Connected(at(7, 8), at(16, 13)));
    EXPECT_FALSE(scanner.Connected(at(7, 8), at(7, 20)));
    EXPECT_TRUE(scanner.Connected(at(7, 8), at(7, 15))); // a flier over the river

    // The target lies beyond the river, whose near side is at z = 14.5, so the path stops 0.5
    // before it.
    std::vector<Vec3> path;
    scanner.Graphs()[0].FindPath({7, 0, 8}, {12.1f, 0, 20}, path);
    EXPECT_LT(glm::distance(path.back(), Vec3(12.1f, 0, 14)), 0.05f);
}

TEST(PathScanner, BadSettingsAreRefusedAndTheLastScanStays) {
    GridGraph& graph = ScanDefaultMap().Graphs()[0];
    graph.SetDimensions(10, -1, 0.2f);
    EXPECT_THROW(graph.Scan(), std::invalid_argument);
    graph.SetDimensions(10, 10, INFINITY);
    EXPECT_THROW(graph.Scan(), std::invalid_argument);
    graph.SetDimensions(10, 10, 0.2f);
    graph.Obstacles = {"Lava"};
    EXPECT_THROW(graph.Scan(), std::invalid_argument);
    // Scan() must throw before it touches the old nodes, so the first scan still answers here.
    EXPECT_TRUE(graph.IsWalkable({7, 0, 8}));
}

} // namespace
