#pragma once

#include "engine/render/plan/Stock.h"

namespace Engine {

/// Adds flat geometry to one view's plan, in one call for as long as the texture and the clip stay.
///
/// It works out for each quad how large a texel is on the screen, and from that which reduced copy of the texture to
/// take and how steep a glyph's edge is. That leaves a single plain sample to be done for each pixel.
///
/// For a software renderer even that is most of a crowded frame, so a `frugal` one has swarms of small sprites
/// (bullets, pickups, sparks) drawn without a filter, from copies that were filtered beforehand.
class FlatPlanner {
public:
    /// `size` is that of the view, in pixels.
    FlatPlanner(Stock& stock, ViewPlan& view, glm::ivec2 size, bool frugal)
        : m_Stock(stock), m_View(view), m_Size(size), m_Frugal(frugal) {}

    void Add(const DrawList::Item& item);

private:
    using Vertices = std::span<const Geometry::PackedVertex>;
    using Indices = std::span<const std::uint32_t>;

    /// Part of a run, with what its item gives it.
    struct Piece {
        const Geometry::Run& Run;
        const Mat4& ToClip;
        Vec4 Tint;
        bool Additive;
        FlatLook Look;
    };

    void AddRun(Piece piece, Vertices vertices, Indices indices);
    /// `first` is what `indices` call the first of `vertices`.
    void AddPiece(const Piece& piece, Vertices vertices, Indices indices, std::uint32_t first);
    /// Gives the vertices their coordinates and ramp for that texture, and the look what goes with them.
    void Cover(const Texture& texture, float edge, std::span<FlatVertex> vertices, float texelsPerPixel,
               FlatLook& look);
    FlatCall& CallFor(const FlatLook& look);

    Stock& m_Stock;
    ViewPlan& m_View;
    glm::ivec2 m_Size;
    bool m_Frugal;
    /// How many of the last pieces in a row could have been drawn without a filter.
    int m_Swarm = 0;
};

} // namespace Engine
