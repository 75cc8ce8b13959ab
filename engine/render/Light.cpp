/*
 * Keeps a list of the enabled lights in the order of their enabling and turns the last one into
 * the `Lighting` for meshes, so disabling it brings back the one enabled before it.
 */
#include "engine/render/Light.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/scene/Transform.h"

namespace Engine {

namespace {

struct EnabledLights : std::vector<Light*> {};

} // namespace

void Light::Describe(TypeBuilder<Light>& type) {
    type.Base<Component>()
        .Field("Color", &Light::m_Color)
        .Field("SkyColor", &Light::m_SkyColor)
        .Field("Intensity", &Light::m_Intensity)
        .Field("ShadowStrength", &Light::m_ShadowStrength);
}

Lighting Light::Current() {
    if (Immortal<EnabledLights>().empty())
        return {};
    const Light& light = *Immortal<EnabledLights>().back();
    const float intensity = light.m_Intensity;
    // Intensity scales the sun's colour alone; the sky's light stays as it is.
    return {light.GetTransform().Forward(), light.m_Color * Color{intensity, intensity, intensity}, light.m_SkyColor,
            light.m_ShadowStrength};
}

void Light::OnEnable() {
    Immortal<EnabledLights>().push_back(this);
}

void Light::OnDisable() {
    std::erase(Immortal<EnabledLights>(), this);
}

} // namespace Engine
