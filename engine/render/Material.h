#pragma once

#include "engine/render/Parameters.h"
#include "engine/render/Texture.h"

namespace Engine {

/// Every shader multiplies by the colour "_Color". Those for meshes also multiply by "_ToonColor", and "_Power" turns
/// them towards white: 0 not at all, 2 in a flash. Their texture coordinates are multiplied by "_Tiling" and
/// moved by "_Offset".
enum class Shader {
    /// A mesh under the light, with shadows.
    Lit,
    /// A mesh or flat geometry in its plain colours.
    Unlit,
    /// A mesh that is clear where it faces the camera and glows at its rim: a shield.
    Rim,
    /// Text, with "_FaceDilate" (bolder), "_OutlineWidth" and "_OutlineColor", "_ShadowOffset" and "_ShadowColor".
    /// Lengths are shares of the font size; dilation and outline reach 0.14 together.
    Text,
    /// Flat geometry in its plain colour, with a hole at "_Center" whose half sides are "_SliderX" and "_SliderY", all
    /// in the geometry's own space.
    RectMask,
};

/// Flat geometry is never opaque: there, `Opaque` means `Alpha`.
enum class Blend { Opaque, Alpha, Additive };

/// How something is drawn. Stored as JSON; every member is optional:
///
///     { "Shader": "Lit", "Blend": "Opaque", "Texture": {"asset": "png_Grass"},
///       "Parameters": { "_Color": "#80C060", "_Power": 0, "_Center": [0, 0, 0, 0] } }
class Material : public Asset, public Parameters {
public:
    static void Describe(TypeBuilder<Material>& type);
    static std::shared_ptr<Material> Decode(const AssetSource& source);

    explicit Material(Shader shader = Shader::Lit, Blend blend = Blend::Opaque) : m_Shader(shader), m_Blend(blend) {}

    /// A copy of its own for one user, named with " (Instance)" appended.
    std::shared_ptr<Material> Instantiate() const;

    Shader GetShader() const { return m_Shader; }
    Blend GetBlend() const { return m_Blend; }
    /// What meshes, lines, trails and particles are covered with; may be null.
    const std::shared_ptr<Texture>& GetTexture() const { return m_Texture; }
    void SetTexture(std::shared_ptr<Texture> texture) { m_Texture = std::move(texture); }

private:
    Shader m_Shader;
    Blend m_Blend;
    std::shared_ptr<Texture> m_Texture;
};

} // namespace Engine
