/*
 * Checks counting, neighbours, subdividing, uniting and covering with rectangles on boolean grids,
 * which Drawn builds from rows of text so that the expected shapes can be read off the page.
 */
#include "engine/tilemap/BoolMap.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

/// North is up.
BoolMap Drawn(const std::vector<std::string>& rows) {
    BoolMap map(static_cast<int>(rows[0].size()), static_cast<int>(rows.size()));
    // The first row is the top one but y grows northward, so in a map of height 3 it fills y = 2.
    for (int x = 0; x < map.Width(); ++x)
        for (int y = 0; y < map.Height(); ++y)
            map[x][y] = rows[map.Height() - 1 - y][x] == '#';
    return map;
}

TEST(BoolMap, CountsBlocksAndTellsNeighbours) {
    const BoolMap map = Drawn({"##.", ".##", "..#"});
    EXPECT_EQ(map.CountBlock(1, 1), 5);
    EXPECT_EQ(map.CountBlock(2, 0), 3);
    // Cells outside the map count as unset: of x -2 to 0 and y 1 to 3 only (0, 2) is set.
    EXPECT_EQ(map.CountBlock(-1, 2), 1);
    const Neighbours round = map.NeighboursOf(1, 1);
    EXPECT_TRUE(round.North && round.NorthWest && round.East && round.SouthEast);
    EXPECT_FALSE(round.South || round.SouthWest || round.West || round.NorthEast);
    EXPECT_TRUE(map.NeighboursOf(1, 0).NorthEast);
}

TEST(BoolMap, SubdividesAndUnites) {
    EXPECT_EQ(Drawn({"#.#", "..#"}).Subdivided(), Drawn({"##..##", "##..##", "....##", "....##"}));
    EXPECT_EQ(Drawn({"##.."}).UnitedWith(Drawn({".##."})), Drawn({"###."}));
    EXPECT_THROW(BoolMap(2, 3).UnitedWith(BoolMap(3, 2)), std::invalid_argument);
}

TEST(BoolMap, RectanglesCoverEachCellOnce) {
    const std::vector<CellRect> expected{{0, 0, 2, 3}, {2, 1, 2, 1}};
    EXPECT_EQ(Drawn({"##..", "####", "##.."}).Rectangles(), expected);
}

} // namespace
