/*
 * Answers lookups of shipped resources from the built-in bundle, at once or from the loading
 * queue.
 */
#include "engine/assets/BuiltIn.h"

#include "engine/assets/AssetBundle.h"
#include "engine/assets/LoadingQueue.h"
#include "engine/core/Describe.h"

namespace Engine {

void BuiltIn::Describe(TypeBuilder<BuiltIn>& type) {
    type.Static("Load", [](std::string_view path, const Type& wanted) { return Load(path, wanted); });
}

std::shared_ptr<Asset> BuiltIn::Load(std::string_view path, const Type& type) {
    return AssetBundle::BuiltInBundle().Load(path, type);
}

std::shared_ptr<Asset> BuiltIn::LoadByViewName(std::string_view viewName) {
    return AssetBundle::BuiltInBundle().LoadByViewName(viewName);
}

void BuiltIn::LoadAsync(std::string path, const Type& type, Callback<void(std::shared_ptr<Asset>)> callback) {
    // `type` is captured by reference and must outlive the wait. The lookup itself runs in the
    // loading phase, not at the time of the call.
    QueueLoading([path = std::move(path), &type, callback = std::move(callback)] { callback(Load(path, type)); });
}

} // namespace Engine
