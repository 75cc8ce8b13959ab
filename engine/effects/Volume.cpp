/*
 * Submits one full-screen effect, scaled by the weight, and only to the camera that the volume
 * belongs to.
 */
#include "engine/effects/Volume.h"

#include "engine/core/Describe.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

void Volume::Describe(TypeBuilder<Volume>& type) {
    type.Base<Component>()
        .Field("Weight", &Volume::m_Weight)
        .Field("Darken", &Volume::m_Darken)
        .Field("Blur", &Volume::m_Blur)
        .Field("Tint", &Volume::m_Tint);
}

void Volume::Submit(DrawList& list) {
    // The negated test also turns away a weight that is not a number.
    if (!(m_Weight > 0) || !list.GetCamera())
        return;
    const Camera* own = GetObject().GetComponentInParent<Camera>();
    if (list.GetCamera() != (own ? own : Camera::Main()))
        return;
    // A weight above 1 counts as 1; at 0.5, a blur of 0.4 is submitted as 0.2.
    const float weight = std::min(m_Weight, 1.0f), light = 1 - m_Darken;
    list.Add(ScreenEffect{Lerp({}, m_Tint * Color{light, light, light}, weight), m_Blur * weight});
}

} // namespace Engine
