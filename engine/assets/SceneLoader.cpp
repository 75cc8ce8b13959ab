/*
 * Finds a scene among the built-in resources and puts it in place of the present one, at once or
 * from the loading queue.
 */
#include "engine/assets/SceneLoader.h"

#include "engine/assets/BuiltIn.h"
#include "engine/assets/LoadingQueue.h"
#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

#include <fmt/core.h>

namespace Engine {

void SceneLoader::Describe(TypeBuilder<SceneLoader>& type) {
    type.Static("LoadAsync", &SceneLoader::LoadAsync);
}

bool SceneLoader::Load(const std::string& name) {
    // "Menu" is looked up as "scene_Menu". The cast gives null for an asset that is no `Template`,
    // which then counts as missing.
    const auto content = std::dynamic_pointer_cast<Template>(BuiltIn::LoadByViewName("scene_" + name));
    if (!content) {
        Log::Error(fmt::format("The scene \"{0}\" can't be loaded", name));
        return false;
    }
    Scene::Replace(*content);
    return true;
}

void SceneLoader::LoadAsync(std::string name, Action completed) {
    QueueLoading([name = std::move(name), completed = std::move(completed)] {
        Load(name);
        completed();
    });
}

} // namespace Engine
