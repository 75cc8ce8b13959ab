#pragma once

#include "engine/render/Light.h"
#include "engine/render/Quality.h"
#include "engine/render/gl/ShadowFit.h"
#include "engine/render/gl/TextureStore.h"

namespace Engine {

/// Draws meshes and their shadows, all instances of a mesh and material in one call.
class MeshPainter {
public:
    using Items = std::span<const DrawList::Item* const>;

    /// Counts its calls in `drawCalls`.
    MeshPainter(TextureStore& textures, int& drawCalls);

    /// Takes the list's camera and the light, and draws the shadow map, which leaves no target in use.
    void Begin(const DrawList& list, const RenderSettings& settings);
    /// Draws the first of `items` and all right after it that can share its call; answers the rest.
    Items DrawSome(Items items);
    /// Lets go of meshes that are gone.
    void Tidy();

private:
    /// The bits of a shader's variant.
    enum Feature { Lit = 1, Rim = 2, Covered = 4, Shadowed = 8, Soft = 16, DepthOnly = 32, VariantCount = 64 };

    struct StoredMesh {
        Handle<Mesh> Source;
        std::uint32_t Version = 0;
        Gl::VertexArray Layout;
        Gl::Buffer Vertices;
        Gl::Buffer Indices;
    };
    struct Variant {
        std::optional<Gl::Program> Program;
        /// The `m_View` whose values its uniforms have.
        std::uint64_t View = 0;
    };

    void DrawShadowMap(Items casters, int resolution);
    const Gl::Program& Use(int features);
    void Bind(Mesh& mesh);
    Items DrawInstances(Items items, bool anyMaterial);

    TextureStore& m_Textures;
    int& m_DrawCalls;
    std::array<Variant, VariantCount> m_Variants;
    /// By the ids of the meshes' handles.
    std::unordered_map<std::uint64_t, StoredMesh> m_Meshes;
    Gl::Buffer m_InstanceBuffer;
    std::vector<DrawList::Instance> m_Instances;

    Gl::Framebuffer m_ShadowTarget;
    Gl::Texture m_ShadowMap;
    int m_ShadowResolution = 0;

    /// Counts the calls of `Begin`, which sets all below.
    std::uint64_t m_View = 0;
    Mat4 m_ViewProjection;
    /// The camera's place, or with w = 0 the direction towards an orthographic one.
    Vec4 m_Eye;
    Lighting m_Lighting;
    std::optional<ShadowFit> m_Shadows;
    bool m_SoftShadows = false;
};

} // namespace Engine
