/*
 * Turns the three asset signals into calls on `ResourcesManager`. Loading and unloading pass the
 * signal's arguments straight on, while preloading waits for the template and then has
 * `ObjectPoolManager` make the instances.
 */
#include "framework/resources/AssetCommands.h"

#include "engine/scene/Template.h"
#include "framework/mvc/InjectorFactory.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/resources/ResourcesManager.h"

namespace LumoFramework {

using namespace Engine;

void LoadAssetCommand::Execute() {
    const auto& [viewName, resident, callback] = Arguments<LoadAssetSignal>();
    InjectorFactory::Get<ResourcesManager>().LoadAssetAsync<Asset>(viewName, resident, callback);
}

void PreloadAssetCommand::Execute() {
    // The callback takes a copy of the arguments: this command serves other firings meanwhile.
    const auto& arguments = Arguments<PreloadSignal>();
    // Asks for a resident bundle. An asset that is no template throws in the conversion, and this
    // callback doesn't run.
    InjectorFactory::Get<ResourcesManager>().LoadAssetAsync<Template>(
        std::get<0>(arguments), true, [arguments](const std::shared_ptr<Template>& loaded) {
            const auto& [viewName, count, callback] = arguments;
            if (loaded)
                InjectorFactory::Get<ObjectPoolManager>().PreloadInstances(viewName, &loaded->Root().GetTransform(),
                                                                           count);
            else
                LoggerHelper::ErrorFormat("Can't preload {0}: its template wasn't loaded", viewName);
            // Runs also after a failed load, so that whoever waits for the preload goes on.
            callback();
        });
}

void UnloadAssetCommand::Execute() {
    const auto& [viewName, isUnloadResident] = Arguments<UnloadAssetSignal>();
    // The last argument gives back the dependencies too, matching the references that a load took
    // on them.
    InjectorFactory::Get<ResourcesManager>().UnloadViewConstBundle(viewName, isUnloadResident, true);
}

} // namespace LumoFramework
