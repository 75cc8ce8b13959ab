#pragma once

#include "engine/scene/SceneObject.h"

namespace Engine {

/// The settings of a body. Nothing is simulated: only code moves objects, and contacts need no body.
class RigidBody final : public Component {
public:
    static void Describe(TypeBuilder<RigidBody>& type);

    /// The bits of `Constraints`.
    enum Freeze {
        FreezePositionX = 2,
        FreezePositionY = 4,
        FreezePositionZ = 8,
        FreezeRotationX = 16,
        FreezeRotationY = 32,
        FreezeRotationZ = 64
    };

    /// Nothing can push it, lift it or tip it over.
    void MakeImmovable();

    float Mass = 1;
    float Drag = 0;
    float AngularDrag = 0;
    bool UseGravity = false;
    int Constraints = 0;
};

} // namespace Engine
