#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Type.h"

namespace Engine {

/// Replaces the scene (`Scene::Replace`) by one of those that ship with the program. They need no open bundle.
class SceneLoader {
public:
    static void Describe(TypeBuilder<SceneLoader>& type);

    /// At once. An unknown or damaged scene gives an error line and false, and leaves the present one.
    static bool Load(const std::string& name);
    /// In the next frame's loading phase; then `completed` runs, also when the scene couldn't be loaded, so that
    /// nothing waits for ever. `Scene::Name` tells which one stands.
    static void LoadAsync(std::string name, Action completed = {});
};

} // namespace Engine
