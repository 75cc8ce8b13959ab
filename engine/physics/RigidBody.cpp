/*
 * Lists a body's settings as named fields, and offers a preset for bodies that must stay put.
 */
#include "engine/physics/RigidBody.h"

#include "engine/core/Describe.h"

#include <limits>

namespace Engine {

void RigidBody::Describe(TypeBuilder<RigidBody>& type) {
    type.Base<Component>()
        .Field("Mass", &RigidBody::Mass)
        .Field("Drag", &RigidBody::Drag)
        .Field("AngularDrag", &RigidBody::AngularDrag)
        .Field("UseGravity", &RigidBody::UseGravity)
        .Field("Constraints", &RigidBody::Constraints);
}

void RigidBody::MakeImmovable() {
    Mass = Drag = AngularDrag = std::numeric_limits<float>::max();
    UseGravity = false;
    // Moving along x and z and turning about y stay unfrozen; only the huge mass and drag speak
    // against them.
    Constraints = FreezePositionY | FreezeRotationX | FreezeRotationZ;
}

} // namespace Engine
