/*
 * Makes the collider, body and contact components known to the engine's type registry.
 */
#include "engine/physics/PhysicsTypes.h"

#include "engine/physics/ContactListener.h"
#include "engine/physics/RigidBody.h"

namespace Engine {

void RegisterPhysicsTypes() {
    Register<Collider, BoxCollider, CapsuleCollider, RigidBody, ContactListener>();
}

} // namespace Engine
