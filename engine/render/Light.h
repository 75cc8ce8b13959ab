#pragma once

#include "engine/scene/Component.h"

namespace Engine {

/// What lit meshes are shaded with. The defaults are a mild sun from the upper left, behind the viewer.
struct Lighting {
    /// The way the light travels.
    Vec3 Direction{0.42f, -0.78f, 0.46f};
    Color Sun{0.46f, 0.42f, 0.33f};
    /// The light from above that reaches the shade too.
    Color Sky{0.66f, 0.69f, 0.76f};
    /// From 0 (none) to 1 (no sun at all in a shadow).
    float ShadowStrength = 0.85f;

    friend bool operator==(const Lighting&, const Lighting&) = default;
};

/// The sun: it shines along its object's forward axis. Fields: "Color", "SkyColor", "Intensity", "ShadowStrength".
class Light : public Component {
public:
    static void Describe(TypeBuilder<Light>& type);

    /// What the light enabled last gives; the defaults when there is none.
    static Lighting Current();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Color m_Color = Lighting().Sun;
    Color m_SkyColor = Lighting().Sky;
    float m_Intensity = 1;
    float m_ShadowStrength = Lighting().ShadowStrength;
};

} // namespace Engine
