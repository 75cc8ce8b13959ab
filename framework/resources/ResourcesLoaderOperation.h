#pragma once

#include "engine/core/Asset.h"
#include "engine/core/Event.h"
#include "framework/core/IReference.h"

namespace Engine {
class AssetBundle;
class AudioClip;
class Sprite;
class Transform;
} // namespace Engine

namespace LumoFramework {

/// What a typed load calls back: with the asset, or for `Transform` with that of a template's root.
template <class T>
using LoadedCallback =
    Engine::Callback<void(std::conditional_t<std::same_as<T, Engine::Transform>, T*, std::shared_ptr<T>>)>;

/// One pending asynchronous request of the resource module; pooled.
class ResourcesLoaderOperation final : public Engine::Object, public IReference {
public:
    using AssetCallback = LoadedCallback<Engine::Asset>;

    void AddListener(Engine::Action callback) { BundleCompleted.Add(std::move(callback)); }
    void AddListener(const Engine::Type& type, AssetCallback callback);
    template <class T>
    void AddListener(LoadedCallback<T> callback) {
        AddListener(Engine::TypeOf<T>(), Convert<T>(std::move(callback)));
    }

    /// The untyped form of a typed callback. What happens when the asset isn't a `T` depends on `T`:
    ///
    ///     Transform   wants a template; else, also for none, an exception and no call
    ///     Sprite      wants a texture, and gets a new sprite over all of it; else, also for none, no call
    ///     AudioClip   gets null
    ///     others      get null for none; an asset of another class is an exception and no call
    template <class T>
    static AssetCallback Convert(LoadedCallback<T> callback);

    /// Calls the callbacks of this kind, and forgets them.
    void Dispatch(const std::shared_ptr<Engine::Asset>& asset);
    void Dispatch();

    /// For an owner that steps the operation by itself: asks `Bundle` for the asset of `ResType`.
    void LoadAssetAsync();
    /// False until that has ended; then dispatches the asset and answers true.
    bool UpdateProgress();

    void Clear() override;

    /// Empty for a request of the bundle alone.
    std::string AssetName;
    std::string BundleName;
    bool Resident = false;
    const Engine::Type* ResType = nullptr;
    /// Set when the request completes.
    std::shared_ptr<Engine::AssetBundle> Bundle;
    Engine::Event<std::shared_ptr<Engine::Asset>> Completed;
    Engine::Event<> BundleCompleted;

private:
    static Engine::Transform* RootOf(const std::shared_ptr<Engine::Asset>& asset);
    static std::shared_ptr<Engine::Sprite> SpriteOver(const std::shared_ptr<Engine::Asset>& asset);
    [[noreturn]] static void ThrowWrongClass(const Engine::Asset* asset, const Engine::Type& wanted);

    /// The frame in which `LoadAssetAsync` was called; negative without such a call.
    std::int64_t m_RequestFrame = -1;
};

template <class T>
ResourcesLoaderOperation::AssetCallback ResourcesLoaderOperation::Convert(LoadedCallback<T> callback) {
    if constexpr (std::same_as<T, Engine::Asset>) {
        return callback;
    } else {
        if (!callback)
            return nullptr;
        return [callback = std::move(callback)](const std::shared_ptr<Engine::Asset>& asset) {
            if constexpr (std::same_as<T, Engine::Transform>) {
                callback(RootOf(asset));
            } else if constexpr (std::same_as<T, Engine::Sprite>) {
                if (auto sprite = SpriteOver(asset))
                    callback(std::move(sprite));
            } else {
                auto typed = std::dynamic_pointer_cast<T>(asset);
                if (asset && !typed && !std::same_as<T, Engine::AudioClip>)
                    ThrowWrongClass(asset.get(), Engine::TypeOf<T>());
                callback(std::move(typed));
            }
        };
    }
}

} // namespace LumoFramework
