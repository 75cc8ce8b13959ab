/*
 * Works out counts, neighbours, finer copies, unions and covering rectangles from a grid of set
 * cells. Cells lie column by column, so one column is a contiguous span. Reads that may leave the
 * map go through `IsSet`, which answers false there, while `operator[]` needs an x on the map.
 */
#include "engine/tilemap/BoolMap.h"

#include <algorithm>
#include <stdexcept>

namespace Engine {

BoolMap::BoolMap(int width, int height)
    : m_Width(std::max(width, 0)), m_Height(std::max(height, 0)),
      m_Cells(static_cast<std::size_t>(m_Width) * static_cast<std::size_t>(m_Height)) {}

int BoolMap::CountBlock(int x, int y) const {
    int count = 0;
    for (int dx = -1; dx <= 1; ++dx)
        for (int dy = -1; dy <= 1; ++dy)
            count += IsSet(x + dx, y + dy);
    return count;
}

Neighbours BoolMap::NeighboursOf(int x, int y) const {
    return {.North = IsSet(x, y + 1),
            .South = IsSet(x, y - 1),
            .East = IsSet(x + 1, y),
            .West = IsSet(x - 1, y),
            .NorthEast = IsSet(x + 1, y + 1),
            .NorthWest = IsSet(x - 1, y + 1),
            .SouthEast = IsSet(x + 1, y - 1),
            .SouthWest = IsSet(x - 1, y - 1)};
}

BoolMap BoolMap::Subdivided() const {
    BoolMap fine(2 * m_Width, 2 * m_Height);
    // Halving rounds down, so fine columns 4 and 5 both read column 2.
    for (int x = 0; x < fine.m_Width; ++x)
        for (int y = 0; y < fine.m_Height; ++y)
            fine[x][y] = IsSet(x / 2, y / 2);
    return fine;
}

BoolMap BoolMap::UnitedWith(const BoolMap& other) const {
    if (other.m_Width != m_Width || other.m_Height != m_Height)
        throw std::invalid_argument("Maps of different sizes can't be united");
    BoolMap both = *this;
    other.ForEachSet([&](int x, int y) { both[x][y] = true; });
    return both;
}

// Greedy: each rectangle grows north first, then east by whole columns. Cells (0,0), (0,1) and
// (1,0) give {0,0,1,2} and {1,0,1,1}.
std::vector<CellRect> BoolMap::Rectangles() const {
    std::vector<CellRect> rectangles;
    BoolMap left = *this;
    left.ForEachSet([&](int x, int y) {
        CellRect rect{x, y, 1, 1};
        const auto column = [&](int offset) { return left[x + offset].subspan(y, rect.Height); };
        while (left.IsSet(x, y + rect.Height))
            ++rect.Height;
        // The width is tested first, because `column` needs an x on the map.
        while (x + rect.Width < m_Width && std::ranges::count(column(rect.Width), 0) == 0)
            ++rect.Width;
        // `ForEachSet` reads this copy as it goes, so cells cleared here aren't visited again.
        for (int offset = 0; offset < rect.Width; ++offset)
            std::ranges::fill(column(offset), 0);
        rectangles.push_back(rect);
    });
    return rectangles;
}

} // namespace Engine
