/*
 * Makes the rendering types known to the engine's type descriptions, in one call. Classes with a
 * `Describe` of their own are registered as they are, while enums are described here by pairs of
 * text and value. An enumerator without a pair has no text, so a new one needs its line here too.
 */
#include "engine/render/RenderTypes.h"

#include "engine/core/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Quality.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/WorldText.h"

namespace Engine {

void RegisterRenderTypes() {
    Register<Texture, Sprite, SpriteAtlas, Material, Font, Mesh, RenderSettings>();
    Register<Camera, Light, Renderer, MeshRenderer, SpriteRenderer, WorldText>();
    DescribeEnum<Shader>({{"Lit", Shader::Lit},
                          {"Unlit", Shader::Unlit},
                          {"Rim", Shader::Rim},
                          {"Text", Shader::Text},
                          {"RectMask", Shader::RectMask}});
    DescribeEnum<Blend>({{"Opaque", Blend::Opaque}, {"Alpha", Blend::Alpha}, {"Additive", Blend::Additive}});
    // These are the texts that a field such as a mesh renderer's "Shape" holds: "RoundedBox"
    // stands for `Primitive::RoundedBox`.
    DescribeEnum<Primitive>({{"Box", Primitive::Box},
                             {"RoundedBox", Primitive::RoundedBox},
                             {"Sphere", Primitive::Sphere},
                             {"Cylinder", Primitive::Cylinder},
                             {"Cone", Primitive::Cone},
                             {"Capsule", Primitive::Capsule},
                             {"Torus", Primitive::Torus},
                             {"Quad", Primitive::Quad},
                             {"Plane", Primitive::Plane},
                             {"Disc", Primitive::Disc}});
    using enum TextAlignment;
    // The enumerators can go without their prefix because of the `using enum`, which holds only to
    // the end of this function.
    DescribeEnum<TextAlignment>({{"TopLeft", TopLeft},
                                 {"Top", Top},
                                 {"TopRight", TopRight},
                                 {"Left", Left},
                                 {"Center", Center},
                                 {"Right", Right},
                                 {"BottomLeft", BottomLeft},
                                 {"Bottom", Bottom},
                                 {"BottomRight", BottomRight}});
    // `Quality` has only static members and no `Describe`, so it is described in place. Writing
    // "Level" goes through `SetLevel`, which throws for a level out of range.
    Describe<Quality>(
        [](TypeBuilder<Quality>& type) { type.StaticProperty("Level", &Quality::Level, &Quality::SetLevel); });
}

} // namespace Engine
