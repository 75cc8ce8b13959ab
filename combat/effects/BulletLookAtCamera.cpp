#include "combat/effects/BulletLookAtCamera.h"

#include "engine/core/Describe.h"
#include "engine/render/Camera.h"

using namespace Engine;
using namespace LumoFramework;

void BulletLookAtCamera::Describe(TypeBuilder<BulletLookAtCamera>& type) {
    type.Base<View>().Field("Z", &BulletLookAtCamera::Z);
}

void BulletLookAtCamera::OnFixedStep(float) {
    // Facing anew undoes the spin, so the rounding of the spin must not count as a difference.
    constexpr float SameDirection = 1e-3f;
    Transform& transform = GetTransform();
    if (const Camera* camera = Camera::Main()) {
        const Vec3 towardsCamera = -camera->GetTransform().Forward();
        if (glm::distance(transform.Forward(), towardsCamera) > SameDirection)
            transform.SetForward(towardsCamera);
    }
    if (Z != 0)
        transform.SetLocalRotation(glm::normalize(transform.LocalRotation() * AngleAxis(Z, AxisForward)));
}
