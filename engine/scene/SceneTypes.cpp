/*
 * Registers the scene's classes with the type system in one call.
 */
#include "engine/scene/SceneTypes.h"

#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

namespace Engine {

void RegisterSceneTypes() {
    Register<Component, Transform, SceneObject, Scene, Template>();
}

} // namespace Engine
