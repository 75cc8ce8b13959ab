#pragma once

#include "engine/render/plan/Stock.h"

namespace Engine {

/// Adds flat geometry to one view's plan, in one call for as long as the texture and the clip stay.
///
/// It works out for each quad how large a texel is on the screen, and from that which reduced copy of the texture to
/// take and how steep a glyph's edge is. That leaves a single plain sample to be done for each pixel.
class FlatPlanner {
public:
    /// `size` is that of the view, in pixels.
    FlatPlanner(Stock& stock, ViewPlan& view, glm::ivec2 size) : m_Stock(stock), m_View(view), m_Size(size) {}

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
    /// Gives the vertices their coordinates and ramp for that texture; answers what they are covered with.
    SupplyId Cover(const Texture& texture, float edge, std::span<FlatVertex> vertices, float texelsPerPixel);
    FlatCall& CallFor(const FlatLook& look);

    Stock& m_Stock;
    ViewPlan& m_View;
    glm::ivec2 m_Size;
};

} // namespace Engine
