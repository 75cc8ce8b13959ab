#pragma once

#include "engine/core/Assert.h"

#include <cstdint>
#include <span>
#include <vector>

namespace Engine {

/// Which of a cell's eight neighbours are set. North is +y, east is +x.
struct Neighbours {
    bool North, South, East, West, NorthEast, NorthWest, SouthEast, SouthWest;
};

/// A rectangle of cells; (X, Y) is its south-western one.
struct CellRect {
    int X, Y, Width, Height;

    friend bool operator==(const CellRect&, const CellRect&) = default;
};

/// A rectangle of cells that are set or not, indexed `map[x][y]`.
class BoolMap {
public:
    BoolMap() = default;
    /// With no cell set; a negative size counts as 0.
    BoolMap(int width, int height);

    int Width() const { return m_Width; }
    int Height() const { return m_Height; }

    /// Both numbers must lie on the map.
    std::span<std::uint8_t> operator[](int x) { return std::span(m_Cells).subspan(StartOf(x), m_Height); }
    std::span<const std::uint8_t> operator[](int x) const { return std::span(m_Cells).subspan(StartOf(x), m_Height); }
    /// False outside the map.
    bool IsSet(int x, int y) const { return x >= 0 && x < m_Width && y >= 0 && y < m_Height && (*this)[x][y]; }

    /// Calls `visit(x, y)` for the set cells, x outer and y inner, both ascending.
    template <class Visit>
    void ForEachSet(Visit visit) const {
        for (int x = 0; x < m_Width; ++x)
            for (int y = 0; y < m_Height; ++y)
                if ((*this)[x][y])
                    visit(x, y);
    }

    /// The set cells of the 3 by 3 block round a cell, itself included.
    int CountBlock(int x, int y) const;
    Neighbours NeighboursOf(int x, int y) const;

    /// Twice as wide and high: each cell becomes four.
    BoolMap Subdivided() const;
    /// Throws `std::invalid_argument` for a map of another size.
    BoolMap UnitedWith(const BoolMap& other) const;
    /// A few large rectangles that cover each set cell once.
    std::vector<CellRect> Rectangles() const;

    friend bool operator==(const BoolMap&, const BoolMap&) = default;

private:
    std::size_t StartOf(int x) const {
        TARN_ASSERT(x >= 0 && x < m_Width, x, m_Width);
        return static_cast<std::size_t>(x * m_Height);
    }

    int m_Width = 0;
    int m_Height = 0;
    std::vector<std::uint8_t> m_Cells;
};

} // namespace Engine
