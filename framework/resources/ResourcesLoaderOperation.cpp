/*
 * Carries one request from its listeners to their call. `Convert` wraps a typed callback into an
 * untyped one, and `Dispatch` calls it once the asset is there. The owner either dispatches by
 * itself or calls `LoadAssetAsync` and then `UpdateProgress` until that answers true.
 */
#include "framework/resources/ResourcesLoaderOperation.h"

#include "engine/assets/AssetBundle.h"
#include "engine/core/Time.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Template.h"
#include "framework/util/LoggerHelper.h"

namespace LumoFramework {

using namespace Engine;

namespace {

/// The event is empty afterwards, also after an exception, and keeps its room.
template <class Listeners, class... Args>
void CallOnce(Listeners& listeners, const Args&... args) {
    try {
        listeners(args...);
    } catch (...) {
        listeners.Clear();
        throw;
    }
    listeners.Clear();
}

} // namespace

void ResourcesLoaderOperation::AddListener(const Type& type, AssetCallback callback) {
    // With several listeners the last one's class is what `UpdateProgress` asks for.
    ResType = &type;
    Completed.Add(std::move(callback));
}

void ResourcesLoaderOperation::Dispatch(const std::shared_ptr<Asset>& asset) {
    CallOnce(Completed, asset);
}

void ResourcesLoaderOperation::Dispatch() {
    CallOnce(BundleCompleted);
}

void ResourcesLoaderOperation::LoadAssetAsync() {
    m_RequestFrame = Time::FrameCount();
}

bool ResourcesLoaderOperation::UpdateProgress() {
    // The result comes in a later frame than the call, even though the load below is done at once.
    if (m_RequestFrame < 0 || m_RequestFrame == Time::FrameCount())
        return false;
    const auto asset = Bundle ? Bundle->Load(AssetName, ResType ? *ResType : TypeOf<Asset>()) : nullptr;
    // An exception from a callback is logged, and the operation still counts as ended.
    LoggerHelper::Guard([&] { Dispatch(asset); });
    return true;
}

// The object is used again from a pool, so a listener left here would be called with the next
// user's asset.
void ResourcesLoaderOperation::Clear() {
    AssetName.clear();
    BundleName.clear();
    Resident = false;
    ResType = nullptr;
    Bundle.reset();
    Completed.Clear();
    BundleCompleted.Clear();
    m_RequestFrame = -1;
}

Transform* ResourcesLoaderOperation::RootOf(const std::shared_ptr<Asset>& asset) {
    // The cast of a null pointer is null, so a missing asset ends in the exception too. The
    // pointer returned below doesn't keep the template alive.
    const auto* content = dynamic_cast<const Template*>(asset.get());
    if (!content)
        ThrowWrongClass(asset.get(), TypeOf<Template>());
    return &content->Root().GetTransform();
}

std::shared_ptr<Sprite> ResourcesLoaderOperation::SpriteOver(const std::shared_ptr<Asset>& asset) {
    const auto texture = std::dynamic_pointer_cast<Texture>(asset);
    return texture ? Sprite::Over(texture) : nullptr;
}

void ResourcesLoaderOperation::ThrowWrongClass(const Asset* asset, const Type& wanted) {
    throw BadCast(asset ? fmt::format("The asset \"{0}\" is no {1}", asset->Name(), wanted.Name())
                        : fmt::format("No {0} was loaded", wanted.Name()));
}

} // namespace LumoFramework
