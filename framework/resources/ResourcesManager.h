#pragma once

#include "framework/core/IModule.h"
#include "framework/resources/ResourcesInfo.h"
#include "framework/resources/ResourcesLoaderOperation.h"
#include "framework/threads/TaskPool.h"

#include <optional>

namespace Engine {
class AssetBundleManifest;
}

namespace LumoFramework {

class ResourcesUpdater;
class SignalCommandMapper;

/// The module that finds assets by view name ("prefab_UIHome"), loads their bundles with all that those depend on, and
/// counts references to each bundle. Main thread only.
///
///     auto settings = resources.LoadAssetSync<TankSettings>("asset_TankSettings");
///     resources.LoadAssetAsync<Engine::Template>("prefab_UIHome", false, {this, &Menu::OnLoaded});
///     resources.UnloadViewConstBundle("prefab_UIHome", true, true);
///
/// Every request takes one reference of its bundle and of each dependency, except that a bundle which a synchronous
/// load has to open starts at 0. Assets outlive their bundle for as long as somebody holds them.
class ResourcesManager : public IModule {
public:
    using AssetPtr = std::shared_ptr<Engine::Asset>;
    using ActionMotorObject = ResourcesLoaderOperation::AssetCallback;
    class ResourcesLoaderTask;

    static void Describe(Engine::TypeBuilder<ResourcesManager>& type);

    explicit ResourcesManager(SignalCommandMapper& mapper);
    ~ResourcesManager() override;

    /// Completes the requests whose bundles are in, then starts and polls the file loads.
    void Execute(float deltaTime) override;
    void Shut() override;

    /// Loads the dependency manifest, and calls back, also when it can't be loaded.
    void Initialize(Engine::Action callback);
    /// Loads the dependency manifest and both maps, then dispatches `ResourceManifestSignal`.
    void InitManifest();
    /// Adds the lines "key|value" of a text asset to the map. Only the bundle map throws when it is missing.
    void InitializeBundleMap(std::string_view viewConstName, std::string_view bundleName);
    void InitializeAtlasMap(std::string_view viewConstName, std::string_view bundleName);
    /// Updates the installed bundles from the resource address; however that ends, unloads all and runs `InitManifest`.
    void CheckUpdate(const std::string& url);

    /// Null for an unknown name.
    const std::string* GetBundleName(std::string_view viewconstName) const;
    /// The view name of the sprite's atlas, or null.
    const std::string* GetAtlasName(std::string_view spriteName) const;

    // Synchronous loads answer null for an asset that the bundle lacks. They throw for a view name that isn't in the
    // bundle map, and for a bundle that can't be opened. The untyped ones answer whatever was taken under that name
    // before, of any class.
    /// An empty `lowerBundleName` is looked up in the bundle map.
    AssetPtr LoadAssetSync(std::string_view viewConstName, const Engine::Type& type,
                           std::string_view lowerBundleName = {});
    template <std::derived_from<Engine::Asset> T>
    std::shared_ptr<T> LoadAssetSync(std::string_view viewConstName, std::string_view lowerBundleName = {}) {
        return std::dynamic_pointer_cast<T>(LoadAssetSync(viewConstName, Engine::TypeOf<T>(), lowerBundleName));
    }
    AssetPtr LoadAsset(std::string_view assetName, std::string_view assetBundleName, const Engine::Type& type);
    template <std::derived_from<Engine::Asset> T>
    std::shared_ptr<T> LoadAsset(std::string_view assetName, std::string_view assetBundleName) {
        return std::dynamic_pointer_cast<T>(LoadAsset(assetName, assetBundleName, Engine::TypeOf<T>()));
    }
    /// Of a loaded bundle, which alone gains a reference; none when it isn't loaded.
    template <std::derived_from<Engine::Asset> T>
    std::optional<std::vector<std::shared_ptr<T>>> LoadAllAsset(std::string_view /*viewconstName*/,
                                                                std::string_view assetBundleName) {
        if (!FindLoaded(assetBundleName))
            return std::nullopt;
        std::vector<std::shared_ptr<T>> assets;
        for (const AssetPtr& asset : TakeAll(assetBundleName, Engine::TypeOf<T>()))
            assets.push_back(std::static_pointer_cast<T>(asset));
        return assets;
    }
    /// Null when it can't be opened. No bundle becomes resident by this, whatever `bResident` says.
    std::shared_ptr<Engine::AssetBundle> LoadBundleSync(std::string_view assetBundleName, bool bResident);

    // Asynchronous loads call back in a later `Execute`, with no asset when a bundle can't be loaded; for the typed
    // ones see `ResourcesLoaderOperation::Convert`. `bResident` counts only for the request that starts the file's
    // load.
    /// A view name that isn't in the bundle map is logged, and never called back.
    void LoadAssetAsync(std::string_view viewConstName, const Engine::Type& type, bool bResident,
                        ActionMotorObject callback);
    /// Silent about an unknown view name.
    template <class T>
    void LoadAssetAsync(std::string_view viewConstName, bool bResident, LoadedCallback<T> callback) {
        if (GetBundleName(viewConstName))
            LoadAssetAsync(viewConstName, Engine::TypeOf<T>(), bResident,
                           ResourcesLoaderOperation::Convert<T>(std::move(callback)));
    }
    void LoadAssetAsync(std::string_view assetName, std::string_view assetBundleName, const Engine::Type& type,
                        bool bResident, ActionMotorObject callback);
    template <class T>
    void LoadAssetAsync(std::string_view assetName, std::string_view assetBundleName, bool bResident,
                        LoadedCallback<T> callback) {
        Request(assetName, assetBundleName, bResident).AddListener<T>(std::move(callback));
    }
    /// Calls back also when it can't be loaded.
    void LoadAssetBundleAsync(std::string_view assetBundleName, bool bResident, Engine::Action callback);

    /// One more reference of a loaded bundle and of its loaded dependencies. Throws for an unknown view name.
    void IncreaseRefCount(std::string_view viewConstName);
    /// Gives one reference back; a bundle is unloaded at 0 or below. Nothing happens for a resident bundle unless
    /// `isUnloadResident`, but as a dependency it is released like any other.
    void UnloadViewConstBundle(std::string_view viewConstName, bool isUnloadResident, bool bDependencies);
    void UnloadAssetBundle(std::string_view assetBundleName, bool isUnloadResident, bool bDependencies,
                           std::string_view viewConstName = {});
    /// Unloads the bundles at exactly 0 references that aren't resident.
    void UnloadUnusedAssetBundle();
    void UnloadAllAssetBundle();

    /// Null when the bundle isn't loaded; valid until it is unloaded.
    const ResourcesInfo* FindLoaded(std::string_view assetBundleName) const;
    bool IsResident(std::string_view assetBundleName) const { return m_ResidentAssetBundles.contains(assetBundleName); }

private:
    using OperationPtr = std::shared_ptr<ResourcesLoaderOperation>;

    void LoadManifest(Engine::Action then);
    void OnLoadManifsetSuccess();
    void OnUpdateEnded();
    const std::string& RequireBundleName(std::string_view viewConstName) const;

    ResourcesInfo* Loaded(std::string_view bundleName);
    /// The dependencies that are known so far.
    std::span<const std::string> DependenciesOf(std::string_view bundleName) const;
    std::span<const std::string> LoadDependencies(std::string_view bundleName);
    /// Whether `test` holds for the bundle or one of its dependencies.
    template <class Test>
    bool AnyNeededBy(const std::string& bundleName, Test test) const;

    /// Null when the file can't be opened.
    ResourcesInfo* AcquireSync(std::string_view bundleName, bool resident);
    ResourcesInfo* AcquireSyncWithDependencies(std::string_view bundleName, bool residentDependencies);
    std::vector<AssetPtr> TakeAll(std::string_view bundleName, const Engine::Type& type);
    void AcquireAsync(std::string_view bundleName, bool resident);
    ResourcesLoaderOperation& Request(std::string_view assetName, std::string_view bundleName, bool resident);
    void Release(std::string_view bundleName);
    /// Unloads it whatever its count, and destroys the record.
    void Forget(ResourcesInfo& info);

    void OnFileLoaded(ResourcesLoaderTask& task, std::shared_ptr<Engine::AssetBundle> bundle);
    bool FallBackToBuiltIn();
    void OnBundleLoaderSuccess();
    void OnBundleLoaderError();
    void ReloadWhatWasLost(const ResourcesLoaderOperation& operation);
    AssetPtr TakeAsset(ResourcesLoaderOperation& operation);

    TextMap<ResourcesInfo> m_LoadedAssetBundles;
    TextMap<ResourcesInfo*> m_ResidentAssetBundles;
    /// The references that wait for each bundle whose file is being loaded.
    TextMap<std::int32_t> m_DownloadingBundles;
    /// Direct and indirect ones; only bundles that have some are entered.
    TextMap<std::vector<std::string>> m_Dependencies;
    TextMap<std::string> m_LowerBundleNameMap;
    TextMap<std::string> m_AtlasMap;
    /// Oldest first. A completed one leaves a gap until the end of the next walk, because callbacks add to the list.
    std::vector<OperationPtr> m_OperationList;
    /// The failed file loads whose requests haven't been told yet.
    std::vector<std::string> m_LoadedErrorBundles;
    std::shared_ptr<Engine::AssetBundleManifest> m_AssetBundleManifest;
    TaskPool<ResourcesLoaderTask> m_ResourceloaderTasks;
    std::unique_ptr<ResourcesUpdater> m_ResourcesHotUpdater;
    /// From `Initialize` until `ResourceManifestSignal`.
    bool m_Launching = false;
    bool m_Executing = false;
};

} // namespace LumoFramework
