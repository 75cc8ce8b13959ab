#pragma once

#include "engine/render/DrawList.h"
#include "engine/render/Light.h"
#include "engine/render/plan/ShadowFit.h"

#include <variant>

// All that the painter needs for one picture, as plain values that point nowhere. So another thread can draw it while
// the game goes on, and two equal plans are the same picture, whatever they were made from.
//
// Pictures are drawn upside down, their top row first. A window holds its pixels that way, so a software renderer can
// show one by copying memory; turning it over would cost as much as an ordinary fight. "Lower" means the first rows.

namespace Engine {

/// Names a mesh or a texture that the painter was supplied with. A changed mesh gets a new one.
using SupplyId = std::uint32_t;

/// Instances of one mesh in one look.
struct MeshCall {
    SupplyId Solid = 0;
    /// 0 for no texture.
    SupplyId Cover = 0;
    Shader Shading = Shader::Lit;
    bool Additive = false;
    bool Mirrored = false;
    std::uint32_t FirstInstance = 0, InstanceCount = 0;

    friend bool operator==(const MeshCall&, const MeshCall&) = default;
};

struct MeshBatch {
    void Clear() {
        Calls.clear();
        Instances.clear();
    }

    std::vector<MeshCall> Calls;
    std::vector<DrawList::Instance> Instances;

    friend bool operator==(const MeshBatch&, const MeshBatch&) = default;
};

struct FlatVertex {
    /// In clip space.
    Vec4 Position;
    Vec2 Uv;
    /// A factor on the texel and what is added then. It leaves a picture as it is, and cuts a glyph out of its
    /// distances.
    Vec2 Ramp;
    /// Multiplied by alpha. An alpha of 0 makes it additive.
    Pixel Tint;

    friend bool operator==(const FlatVertex&, const FlatVertex&) = default;
};

/// What the flat triangles of one call share.
struct FlatLook {
    /// 0 for the sheet.
    SupplyId Cover = 0;
    /// For quads of one tint each, without perspective or ramp, whose texture is smooth enough to need no filter.
    bool Unfiltered = false;
    /// For a mask: its centre and half its sides, in the space that `Uv` then is in.
    std::optional<Vec4> Hole;
    /// Left, bottom, right and top, in pixels.
    std::optional<glm::ivec4> Scissor;

    friend bool operator==(const FlatLook&, const FlatLook&) = default;
};

struct FlatCall {
    FlatLook Look;
    std::uint32_t FirstIndex = 0, IndexCount = 0;
    /// So many of the view's blended mesh calls come before it.
    std::uint32_t MeshCallsBefore = 0;

    friend bool operator==(const FlatCall&, const FlatCall&) = default;
};

struct FlatBatch {
    void Clear() {
        Calls.clear();
        Vertices.clear();
        Indices.clear();
    }

    std::vector<FlatCall> Calls;
    std::vector<FlatVertex> Vertices;
    std::vector<std::uint32_t> Indices;

    friend bool operator==(const FlatBatch&, const FlatBatch&) = default;
};

struct ShadowPlan {
    /// Empty for no shadows.
    std::optional<ShadowFit> Fit;
    int Resolution = 0;
    bool Soft = false;
    MeshBatch Casters;

    friend bool operator==(const ShadowPlan&, const ShadowPlan&) = default;
};

/// From where meshes are seen, and in what light.
struct Outlook {
    Mat4 ViewProjection;
    /// The camera's place, or with w = 0 the direction towards an orthographic one.
    Vec4 Eye;
    Lighting Light;

    friend bool operator==(const Outlook&, const Outlook&) = default;
};

/// What one camera draws, or the screen itself.
struct ViewPlan {
    bool IsEmpty() const { return Opaque.Calls.empty() && Blended.Calls.empty() && Flats.Calls.empty(); }

    Outlook Seen;
    ShadowPlan Shadows;
    MeshBatch Opaque, Blended;
    FlatBatch Flats;
    ScreenEffect Effect;

    friend bool operator==(const ViewPlan&, const ViewPlan&) = default;
};

/// The main camera's scenery, on a picture larger than the view. It stays the same while the camera slides a little,
/// so the painter keeps that picture and copies from it. Its shadows are the main view's.
struct GroundPlan {
    /// Zero when no ground is kept; the scenery is then part of the view.
    glm::ivec2 Size{0};
    Outlook Seen;
    MeshBatch Scenery;

    friend bool operator==(const GroundPlan&, const GroundPlan&) = default;
};

struct FramePlan {
    glm::ivec2 Size{1};
    /// The part of the window that shows it.
    Rect Viewport;

    // Of the main view:
    glm::ivec2 MainSize{1};
    int Samples = 1;
    Color Background;
    GroundPlan Ground;
    /// Where its lower left corner lies on the ground's picture.
    glm::ivec2 PlaceOnGround{0};

    /// The main camera's, even without one; then the overlays'; then the screen's own.
    std::vector<ViewPlan> Views;

    friend bool operator==(const FramePlan&, const FramePlan&) = default;
};

/// What the painter must take in before it draws a plan. A plan may be passed over; its supplies never are.
struct Supplies {
    /// The side of the sheet from here on, which loses its content when that changes.
    struct Sheet {
        int Side;
    };
    struct SheetPiece {
        glm::ivec2 Corner;
        Picture Pixels;
    };
    struct SingleTexture {
        SupplyId Id;
        Picture Pixels;
    };
    struct Solid {
        SupplyId Id;
        std::vector<MeshVertex> Vertices;
        std::vector<std::uint32_t> Indices;
    };
    /// A mesh or a single texture that no later plan names.
    struct Gone {
        SupplyId Id;
    };

    /// In their order. Pictures are multiplied by their alpha.
    std::vector<std::variant<Sheet, SheetPiece, SingleTexture, Solid, Gone>> Items;
};

} // namespace Engine
