#pragma once

#include "engine/render/PaintCount.h"
#include "engine/render/gl/Store.h"

namespace Engine {

/// Draws meshes and their shadows.
class MeshPainter {
public:
    MeshPainter(const Store& store, PaintCount& count) : m_Store(store), m_Count(count) {}

    /// Sets what the next calls are seen from and shaded by; both must outlast them. Draws the shadow map unless it
    /// shows those shadows already, and may so leave no target in use.
    void Begin(const Outlook& outlook, const ShadowPlan& shadows);
    /// Into the target in use.
    void Draw(const MeshBatch& batch);
    void Draw(const MeshBatch& batch, const MeshCall& call);

private:
    /// The bits of a shader's variant.
    enum Feature { Lit = 1, Rim = 2, Covered = 4, Shadowed = 8, Soft = 16, DepthOnly = 32, VariantCount = 64 };

    struct Variant {
        std::optional<Gl::Program> Program;
        /// The `m_View` whose values its uniforms have.
        std::uint64_t View = 0;
    };

    void DrawShadowMap();
    const Gl::Program& Use(int features);
    void DrawInstances(const MeshBatch& batch, const MeshCall& call);

    const Store& m_Store;
    PaintCount& m_Count;
    std::array<Variant, VariantCount> m_Variants;

    Gl::Framebuffer m_ShadowTarget;
    Gl::Texture m_ShadowMap;
    /// What the map shows.
    ShadowPlan m_Mapped;

    /// Counts the calls of `Begin`, which sets the two below.
    std::uint64_t m_View = 0;
    const Outlook* m_Outlook = nullptr;
    const ShadowPlan* m_Shadows = nullptr;
};

} // namespace Engine
