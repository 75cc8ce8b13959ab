#pragma once

#include "engine/render/plan/FramePlan.h"

#include <unordered_map>

namespace Engine {

/// Knows which meshes and textures the painter has, and notes the supplies for those that it lacks. Small textures are
/// gathered on one sheet as they are first drawn, so that sprites and glyphs share their draw calls.
class Stock {
public:
    /// A texture is halved at most so often.
    static constexpr int MostHalvings = 4;

    struct Place {
        /// 0 for the sheet.
        SupplyId Cover = 0;
        /// What the texture's own coordinates span there.
        Rect Uv;
        /// The part of it that isn't clear, in its own coordinates. Only `Filtered` looks; for the others it is all.
        Rect Inked{0, 0, 1, 1};
    };

    Stock();

    SupplyId Of(Mesh& mesh);
    /// A copy of the texture, halved so often; on the sheet if it is small enough. When the sheet has no room, the
    /// answer is of no use and `MakeRoom` will say so.
    Place Gathered(const Texture& texture, int halvings);
    /// Like `Gathered`, but enlarged smoothly to twice its size again: its nearest texel is what a filter would make of
    /// that copy. None when it can't be on the sheet.
    std::optional<Place> Filtered(const Texture& texture, int halvings);
    /// A halved copy by itself, so that coordinates may reach beyond its edges.
    Place Single(const Texture& texture, int halvings);
    /// A white spot.
    Place White() const { return m_White; }

    /// Begins a frame: lets go of what is gone.
    void Tidy();
    /// True when the sheet has run full. It is then empty, and larger while it can grow, and the frame must be planned
    /// again; what doesn't fit that time becomes a single texture.
    bool MakeRoom();

    /// What has come up since they were last taken away.
    Supplies& Needed() { return m_Needed; }

private:
    /// A row of the sheet for pictures of about one height.
    struct Shelf {
        int Bottom, Height, Used;
    };
    struct StockedMesh {
        Handle<Mesh> Source;
        std::uint32_t Version = 0;
        SupplyId Id = 0;
    };
    struct StockedTexture {
        Handle<const Texture> Source;
        /// By the number of halvings.
        std::array<std::optional<Place>, MostHalvings + 1> OnSheet, Filtered, Singles;
    };

    StockedTexture& EntryOf(const Texture& texture);
    void RenewSheet();
    std::optional<glm::ivec2> Reserve(glm::ivec2 size);
    std::optional<Place> AddToSheet(const Picture& picture, int halvings, bool doubled = false);

    Supplies m_Needed;
    SupplyId m_LastId = 0;
    // By the ids of their handles.
    std::unordered_map<std::uint64_t, StockedMesh> m_Meshes;
    std::unordered_map<std::uint64_t, StockedTexture> m_Textures;

    int m_SheetSide = 0;
    std::vector<Shelf> m_Shelves;
    Place m_White;
    bool m_IsFull = false;
    bool m_MadeRoom = false;
};

} // namespace Engine
