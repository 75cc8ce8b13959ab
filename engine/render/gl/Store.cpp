/*
 * Carries out supplies in the order they come, turning them into textures, buffers and vertex
 * layouts that the painters look up by id. The order matters: a sheet must be taken before its
 * pieces, and taking a sheet again drops what it held. All solids' layouts share one instance
 * buffer, which is filled anew for each mesh call.
 */
#include "engine/render/gl/Store.h"

namespace Engine {

void Store::Take(const Supplies& supplies) {
    for (const auto& item : supplies.Items)
        std::visit([this](const auto& supply) { Take(supply); }, item);
}

void Store::Take(const Supplies::Sheet& sheet) {
    Gl::Bind(Gl::Unit::Flat, m_Sheet);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, sheet.Side, sheet.Side, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
}

void Store::Take(const Supplies::SheetPiece& piece) {
    Gl::Bind(Gl::Unit::Flat, m_Sheet);
    glTexSubImage2D(GL_TEXTURE_2D, 0, piece.Corner.x, piece.Corner.y, piece.Pixels.Width, piece.Pixels.Height, GL_RGBA,
                    GL_UNSIGNED_BYTE, piece.Pixels.Pixels.data());
}

void Store::Take(const Supplies::SingleTexture& texture) {
    const Picture& picture = texture.Pixels;
    Gl::Bind(Gl::Unit::Flat, m_Textures[texture.Id]);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, picture.Width, picture.Height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 picture.Pixels.data());
    // The `Cover` unit's sampler reads mipmaps, and a texture without them would be incomplete
    // there.
    glGenerateMipmap(GL_TEXTURE_2D); // for a mesh that it may cover
}

void Store::Take(const Supplies::Solid& mesh) {
    Solid& solid = m_Solids[mesh.Id];
    solid.IndexCount = static_cast<GLsizei>(mesh.Indices.size());
    // Must be bound first, since the layout records the index buffer, and for each attribute the
    // array buffer bound at that moment. Hence the vertices' attributes are set before the
    // instance buffer is bound.
    glBindVertexArray(solid.Layout);
    Gl::Fill<std::uint32_t>(GL_ELEMENT_ARRAY_BUFFER, solid.Indices, mesh.Indices, GL_STATIC_DRAW);
    Gl::Fill<MeshVertex>(GL_ARRAY_BUFFER, solid.Vertices, mesh.Vertices, GL_STATIC_DRAW);
    Gl::Attribute(0, 3, GL_FLOAT, sizeof(MeshVertex), offsetof(MeshVertex, Position));
    Gl::Attribute(1, 3, GL_FLOAT, sizeof(MeshVertex), offsetof(MeshVertex, Normal));
    Gl::Attribute(2, 2, GL_FLOAT, sizeof(MeshVertex), offsetof(MeshVertex, Uv));
    Gl::Attribute(3, 4, GL_UNSIGNED_BYTE, sizeof(MeshVertex), offsetof(MeshVertex, Tint));

    using Instance = DrawList::Instance;
    glBindBuffer(GL_ARRAY_BUFFER, m_InstanceBuffer);
    // A matrix takes one input for each column, here 4 to 7, which have to match the locations in
    // the mesh shader.
    for (GLuint column = 0; column < 4; ++column)
        Gl::Attribute(4 + column, 4, GL_FLOAT, sizeof(Instance), offsetof(Instance, ToWorld) + column * sizeof(Vec4),
                      true);
    Gl::Attribute(8, 4, GL_FLOAT, sizeof(Instance), offsetof(Instance, Tint), true);
    Gl::Attribute(9, 1, GL_FLOAT, sizeof(Instance), offsetof(Instance, Power), true);
    Gl::Attribute(10, 4, GL_FLOAT, sizeof(Instance), offsetof(Instance, Tiling), true);
}

void Store::Take(const Supplies::Gone& gone) {
    // The id doesn't tell its kind, and erasing one that isn't there does nothing. Looking it up
    // afterwards throws.
    m_Solids.erase(gone.Id);
    m_Textures.erase(gone.Id);
}

} // namespace Engine
