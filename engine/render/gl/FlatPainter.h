#pragma once

#include "engine/render/DrawList.h"
#include "engine/render/gl/TextureStore.h"

namespace Engine {

/// Draws flat geometry. It gathers what it is given into one call for as long as the texture and the clip stay.
class FlatPainter {
public:
    /// Counts its calls in `drawCalls`.
    FlatPainter(TextureStore& textures, int& drawCalls);

    /// For the target in use, which has that size.
    void Add(const DrawList::Item& item, const Mat4& viewProjection, glm::ivec2 targetSize);
    /// Draws what was gathered.
    void Flush();

private:
    struct ClipVertex {
        Vec4 Position;
        Vec2 Uv;
        /// Multiplied by alpha. An alpha of 0 makes it additive.
        Pixel Tint;
        float Edge;
    };
    /// What all triangles of one call share.
    struct State {
        GLuint Texture = 0;
        const Material* Mask = nullptr;
        /// Left, bottom, right and top, in pixels.
        std::optional<glm::ivec4> Scissor;

        friend bool operator==(const State&, const State&) = default;
    };

    /// Sets the texture of `state`; answers the part of it that the run's own texture coordinates span.
    Rect ChooseTexture(const Geometry::Run& run, std::span<const Geometry::PackedVertex> vertices, State& state);
    void Gather(const Geometry::Run& run, std::span<const Geometry::PackedVertex> vertices, Rect uv, const Mat4& toClip,
                Color tint);

    TextureStore& m_Textures;
    int& m_DrawCalls;
    Gl::Program m_Plain;
    Gl::Program m_Masked;
    Gl::VertexArray m_Layout;
    Gl::Buffer m_VertexBuffer;
    Gl::Buffer m_IndexBuffer;
    State m_State;
    std::vector<ClipVertex> m_Vertices;
    std::vector<std::uint32_t> m_Indices;
};

} // namespace Engine
