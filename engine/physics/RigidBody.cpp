#include "engine/physics/RigidBody.h"

#include "engine/core/Describe.h"

namespace Engine {

void RigidBody::Describe(TypeBuilder<RigidBody>& type) {
    type.Base<Component>()
        .Field("Mass", &RigidBody::Mass)
        .Field("Drag", &RigidBody::Drag)
        .Field("AngularDrag", &RigidBody::AngularDrag)
        .Field("UseGravity", &RigidBody::UseGravity)
        .Field("Constraints", &RigidBody::Constraints);
}

} // namespace Engine
