/*
 * Loads bundles and the assets in them, counts the references, and unloads a bundle when its count
 * runs out. A request goes through `Request` into `m_OperationList` and takes its references at
 * once; a `ResourcesLoaderTask` fetches a file that isn't loaded, `OnFileLoaded` makes the record,
 * and a later `Execute` hands the asset to the callback. Synchronous loads share
 * `m_LoadedAssetBundles` and take over what waits in `m_DownloadingBundles`. A start runs from
 * `Initialize` over `CheckUpdate` to `InitManifest`, after which the name maps are filled and
 * `ResourceManifestSignal` is dispatched.
 */
#include "framework/resources/ResourcesManager.h"

#include "engine/assets/AssetBundleManifest.h"
#include "engine/core/Describe.h"
#include "framework/core/InjectorFactory.h"
#include "framework/resources/ResourceSignals.h"
#include "framework/resources/ResourcesConfig.h"
#include "framework/resources/ResourcesLoaderTask.h"
#include "framework/resources/download/InstalledBundles.h"
#include "framework/resources/download/ResourcesUpdater.h"
#include "framework/resources/download/TextLines.h"
#include "framework/util/GameConst.h"
#include "framework/util/ViewConst.h"

namespace LumoFramework {

using namespace Engine;

namespace {

template <class Map>
auto* Lookup(Map& map, std::string_view key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

template <class Map>
void Erase(Map& map, std::string_view key) {
    // Erases by iterator: the key may be the name inside the very entry, as in `Forget`, and isn't
    // read after the lookup.
    if (const auto found = map.find(key); found != map.end())
        map.erase(found);
}

// Takes the lines with exactly one bar: "hero|ui" files "ui" under "hero", while "hero" and
// "hero|ui|x" are passed over. Entries that the map holds already stay, and a repeated key gets
// its last value.
void ReadMap(std::string_view text, TextMap<std::string>& map) {
    TextLines lines(text);
    while (const auto line = lines.Next())
        if (const std::size_t bar = line->find('|'); bar != line->npos && bar == line->rfind('|'))
            ValueAt(map, line->substr(0, bar)) = line->substr(bar + 1);
}

void LogUnknownView(std::string_view viewConstName) {
    LoggerHelper::ErrorFormat("BundleNameMap not contains {0}", viewConstName);
}

void LogFailedBundle(std::string_view bundleName) {
    LoggerHelper::ErrorFormat("Failed to load the bundle {0}", bundleName);
}

// `GetAssetBundleFileUrl` answers the persistent path only when a regular file lies there, so
// equal paths mean an installed bundle.
bool IsInstalled(std::string_view bundleName) {
    return ResourcesConfig::GetAssetBundleFileUrl(bundleName) == ResourcesConfig::GetPersistentDataPath(bundleName);
}

// A request has a listener of one of the two kinds, so one of the two calls finds nobody. An
// exception is logged here, so that the operation still returns to its pool and the other requests
// are served.
void Complete(const std::shared_ptr<ResourcesLoaderOperation>& operation, const std::shared_ptr<Asset>& asset) {
    LoggerHelper::Guard([&] {
        operation->Dispatch(asset);
        operation->Dispatch();
    });
    RefPool::Release(operation);
}

} // namespace

void ResourcesManager::Describe(TypeBuilder<ResourcesManager>& type) {
    using Text = std::string_view;
    using Self = ResourcesManager;
    // The casts pick one overload each, as a bare member name would be ambiguous.
    type.Base<IModule>()
        .Method("Initialize", &Self::Initialize)
        .Method("InitializeBundleMap", &Self::InitializeBundleMap)
        .Method("InitializeAtlasMap", &Self::InitializeAtlasMap)
        .Method("CheckUpdate", &Self::CheckUpdate)
        .Method("InitManifest", &Self::InitManifest)
        .Method("GetBundleName", &Self::GetBundleName)
        .Method("GetAtlasName", &Self::GetAtlasName)
        .Method("LoadAssetSync", static_cast<AssetPtr (Self::*)(Text, const Type&, Text)>(&Self::LoadAssetSync))
        .Method("LoadAsset", static_cast<AssetPtr (Self::*)(Text, Text, const Type&)>(&Self::LoadAsset))
        .Method("IncreaseRefCount", &Self::IncreaseRefCount)
        .Method("LoadAssetAsync",
                static_cast<void (Self::*)(Text, const Type&, bool, ActionMotorObject)>(&Self::LoadAssetAsync))
        .Method("LoadAssetAsync",
                static_cast<void (Self::*)(Text, Text, const Type&, bool, ActionMotorObject)>(&Self::LoadAssetAsync))
        .Method("LoadAssetBundleAsync", &Self::LoadAssetBundleAsync)
        .Method("LoadBundleSync", &Self::LoadBundleSync)
        .Method("UnloadAllAssetBundle", &Self::UnloadAllAssetBundle)
        .Method("UnloadUnusedAssetBundle", &Self::UnloadUnusedAssetBundle)
        .Method("UnloadViewConstBundle", &Self::UnloadViewConstBundle)
        .Method("UnloadAssetBundle", &Self::UnloadAssetBundle)
        .Static("ActionMotorObject", [](ActionMotorObject callback) { return callback; });
}

ResourcesManager::ResourcesManager(SignalCommandMapper& mapper)
    : m_LoadedAssetBundles(71), m_ResidentAssetBundles(17), m_Dependencies(71), m_LowerBundleNameMap(3371),
      m_AtlasMap(71), m_ResourcesHotUpdater(std::make_unique<ResourcesUpdater>(mapper)) {
    InjectorFactory::ToSingleton<ResourceManifestSignal>();
    InjectorFactory::ToSingleton<ResBundleLoadSuccessSignal>();
    // This is how failed requests get their answer: `OnFileLoaded` notes the bundle's name and
    // dispatches the signal, and the listener completes the requests that need it.
    InjectorFactory::ToSingleton<ResBundleLoadErrorSignal>()->AddListener(
        {this, &ResourcesManager::OnBundleLoaderError});
}

// Defined here, where `ResourcesUpdater` is a complete type, as its `unique_ptr` needs.
ResourcesManager::~ResourcesManager() = default;

void ResourcesManager::Execute(float deltaTime) {
    // Scripts can reach this from inside a callback.
    if (std::exchange(m_Executing, true))
        return;
    // Requests are served before the tasks are stepped, so a file that arrives in this call is
    // handed out in a later one. The guard also lets the flag be cleared after an exception;
    // otherwise later calls would do nothing.
    LoggerHelper::Guard([&] {
        OnBundleLoaderSuccess();
        m_ResourceloaderTasks.Update(deltaTime);
    });
    m_Executing = false;
}

void ResourcesManager::Shut() {
    UnloadAllAssetBundle();
    m_ResourceloaderTasks.ClearAllTask();
    // Waiting requests end here without a call to their callbacks. The list is emptied before the
    // first is released.
    for (const OperationPtr& operation : std::exchange(m_OperationList, {}))
        RefPool::Release(operation);
    m_DownloadingBundles.clear();
    m_LowerBundleNameMap.clear();
    m_AtlasMap.clear();
    m_AssetBundleManifest.reset();
}

void ResourcesManager::Initialize(Action callback) {
    // From here until the maps are read, `FallBackToBuiltIn` may remove the installed bundles.
    // Crash recovery comes before the first load, since a task chooses between the installed and
    // the built-in file when it starts.
    m_Launching = true;
    LoggerHelper::Guard(InstalledBundles::RecoverFromCrash);
    LoadManifest({this, [this, callback = std::move(callback)] {
                      // Guarded, so that the platform's bundle is given back also when the
                      // callback throws. The manifest itself lives on in `m_AssetBundleManifest`.
                      LoggerHelper::Guard(callback);
                      UnloadAssetBundle(ResourcesConfig::GetPlatformForAssetBundles(), /*isUnloadResident=*/true,
                                        /*bDependencies=*/false);
                  }});
}

void ResourcesManager::InitManifest() {
    LoadManifest({this, &ResourcesManager::OnLoadManifsetSuccess});
}

// Goes on in either case: when the load gives no manifest, `then` runs with the one that was there
// before, or with none, and then no dependencies can be looked up.
void ResourcesManager::LoadManifest(Action then) {
    LoadAssetAsync<AssetBundleManifest>(AssetBundleManifest::AssetName, ResourcesConfig::GetPlatformForAssetBundles(),
                                        /*bResident=*/true,
                                        [this, then = std::move(then)](std::shared_ptr<AssetBundleManifest> manifest) {
                                            if (manifest)
                                                m_AssetBundleManifest = std::move(manifest);
                                            then();
                                        });
}

void ResourcesManager::OnLoadManifsetSuccess() {
    // Gives back the reference that `LoadManifest` took. The bundle was loaded as resident, so
    // without `isUnloadResident` this would do nothing.
    UnloadAssetBundle(ResourcesConfig::GetPlatformForAssetBundles(), /*isUnloadResident=*/true,
                      /*bDependencies=*/false);
    LoadAssetBundleAsync(GameConst::LuaBundleName, /*bResident=*/false, [this] {
        // The signal comes last, so that its listeners can look names up in both maps. A missing
        // bundle map throws, and then neither the atlas map nor the signal follows.
        InitializeBundleMap(ViewConst::bytes_BundleMap, GameConst::LuaBundleName);
        InitializeAtlasMap(ViewConst::bytes_AtlasMap, GameConst::LuaBundleName);
        m_Launching = false;
        InjectorFactory::Get<ResourceManifestSignal>().Dispatch();
    });
}

void ResourcesManager::InitializeBundleMap(std::string_view viewConstName, std::string_view bundleName) {
    const auto text = LoadAsset<TextAsset>(AssetNameOf(viewConstName), bundleName);
    if (!text)
        throw ContentError(fmt::format("There is no bundle map {0} in {1}", viewConstName, bundleName));
    ReadMap(text->Bytes(), m_LowerBundleNameMap);
}

// A missing atlas map is passed over, and `GetAtlasName` answers from the entries it has. A bundle
// that can't be opened still throws.
void ResourcesManager::InitializeAtlasMap(std::string_view viewConstName, std::string_view bundleName) {
    if (const auto text = LoadAsset<TextAsset>(AssetNameOf(viewConstName), bundleName))
        ReadMap(text->Bytes(), m_AtlasMap);
}

void ResourcesManager::CheckUpdate(const std::string& url) {
    m_ResourcesHotUpdater->StartUpdate(url, {this, &ResourcesManager::OnUpdateEnded});
}

void ResourcesManager::OnUpdateEnded() {
    // `ReadMap` only adds and overwrites, so names that the update dropped would stay without
    // this. Until the map is read again, lookups by view name find nothing.
    m_LowerBundleNameMap.clear();
    // Records opened from the old files must go, or the loads that follow would be answered from
    // them instead of choosing their paths anew.
    UnloadAllAssetBundle();
    InitManifest();
}

const std::string* ResourcesManager::GetBundleName(std::string_view viewconstName) const {
    return Lookup(m_LowerBundleNameMap, viewconstName);
}

const std::string* ResourcesManager::GetAtlasName(std::string_view spriteName) const {
    return Lookup(m_AtlasMap, spriteName);
}

const std::string& ResourcesManager::RequireBundleName(std::string_view viewConstName) const {
    // The reference points into the map and holds until the map is cleared.
    if (const std::string* bundleName = GetBundleName(viewConstName))
        return *bundleName;
    LogUnknownView(viewConstName);
    throw ContentError(fmt::format("No bundle holds \"{0}\"", viewConstName));
}

const ResourcesInfo* ResourcesManager::FindLoaded(std::string_view assetBundleName) const {
    return Lookup(m_LoadedAssetBundles, assetBundleName);
}

ResourcesInfo* ResourcesManager::Loaded(std::string_view bundleName) {
    return Lookup(m_LoadedAssetBundles, bundleName);
}

// Answers from the cache alone: a bundle whose list wasn't fetched looks like one without
// dependencies. The span ends with its entry, which `Forget` erases.
std::span<const std::string> ResourcesManager::DependenciesOf(std::string_view bundleName) const {
    const auto* dependencies = Lookup(m_Dependencies, bundleName);
    return dependencies ? *dependencies : std::span<const std::string>();
}

// Fetches the list from the manifest and keeps it in `m_Dependencies`. An empty list isn't kept,
// so such a bundle is asked about again. Without a manifest the answer is empty, which lets the
// manifest's own bundle be loaded first.
std::span<const std::string> ResourcesManager::LoadDependencies(std::string_view bundleName) {
    if (const auto known = DependenciesOf(bundleName); !known.empty() || !m_AssetBundleManifest)
        return known;
    std::vector<std::string> dependencies = m_AssetBundleManifest->GetAllDependencies(bundleName);
    if (dependencies.empty())
        return {};
    return ValueAt(m_Dependencies, bundleName) = std::move(dependencies);
}

// Asks about the bundle itself and then about its cached dependencies, up to the first yes.
template <class Test>
bool ResourcesManager::AnyNeededBy(const std::string& bundleName, Test test) const {
    return test(bundleName) || std::ranges::any_of(DependenciesOf(bundleName), test);
}

ResourcesManager::AssetPtr ResourcesManager::LoadAssetSync(std::string_view viewConstName, const Type& type,
                                                           std::string_view lowerBundleName) {
    // A bundle name from the caller goes before the map; without one, an unknown view name throws.
    if (lowerBundleName.empty())
        lowerBundleName = RequireBundleName(viewConstName);
    return LoadAsset(AssetNameOf(viewConstName), lowerBundleName, type);
}

// Takes a reference, then looks for the name among the assets already taken, whatever their class.
// On a miss it loads everything of the wanted class and files it by name, so later calls for its
// neighbours are answered from `AssetList`.
ResourcesManager::AssetPtr ResourcesManager::LoadAsset(std::string_view assetName, std::string_view assetBundleName,
                                                       const Type& type) {
    ResourcesInfo* info = AcquireSyncWithDependencies(assetBundleName, /*residentDependencies=*/false);
    if (!info)
        throw ContentError(
            fmt::format("Can't load \"{0}\": the bundle {1} can't be opened", assetName, assetBundleName));
    // The entry may be null, left by a request that found no such asset; the answer is then null
    // without another look.
    if (const AssetPtr* taken = Lookup(info->AssetList, assetName))
        return *taken;

    AssetPtr wanted;
    for (const AssetPtr& asset : info->Bundle->LoadAll(type)) {
        info->AssetList[asset->Name()] = asset;
        if (asset->Name() == assetName)
            wanted = asset;
    }
    // The bundle lists the name but yields no such asset of this class. During the launch, when it
    // or a dependency is an installed file, the built-in bundles get a try. The fallback stands
    // last because it deletes files: it must not run unless the other tests hold.
    if (!wanted && info->Bundle->Contains(assetName) && AnyNeededBy(info->BundleName, IsInstalled) &&
        FallBackToBuiltIn()) {
        // Without this the second call would find the old record still open and read the same
        // bundle again.
        Forget(*info);
        return LoadAsset(assetName, assetBundleName, type);
    }
    return wanted;
}

std::vector<ResourcesManager::AssetPtr> ResourcesManager::TakeAll(std::string_view bundleName, const Type& type) {
    return AcquireSync(bundleName, /*resident=*/false)->Bundle->LoadAll(type);
}

std::shared_ptr<AssetBundle> ResourcesManager::LoadBundleSync(std::string_view assetBundleName, bool bResident) {
    const ResourcesInfo* info = AcquireSyncWithDependencies(assetBundleName, bResident);
    return info ? info->Bundle : nullptr;
}

// Dependencies come first, so that they are open when an asset of the bundle is read. One that
// can't be opened is logged and doesn't stop the load; the answer tells about the bundle itself
// alone.
ResourcesInfo* ResourcesManager::AcquireSyncWithDependencies(std::string_view bundleName, bool residentDependencies) {
    for (const std::string& dependency : LoadDependencies(bundleName))
        AcquireSync(dependency, residentDependencies);
    return AcquireSync(bundleName, /*resident=*/false);
}

ResourcesInfo* ResourcesManager::AcquireSync(std::string_view bundleName, bool resident) {
    if (ResourcesInfo* info = Loaded(bundleName)) {
        ++info->RefCount;
        return info;
    }
    auto bundle = AssetBundle::Open(ResourcesConfig::GetAssetBundleFileUrl(bundleName));
    // The path is asked for again after the fallback, because with the installed file gone it
    // leads to the built-in one.
    if (!bundle && IsInstalled(bundleName) && FallBackToBuiltIn())
        bundle = AssetBundle::Open(ResourcesConfig::GetAssetBundleFileUrl(bundleName));
    if (!bundle) {
        LogFailedBundle(bundleName);
        return nullptr;
    }
    // Requests that wait for this file are served from the new record, so their references count from now on.
    std::int32_t* waiting = Lookup(m_DownloadingBundles, bundleName);
    // With three requests waiting, the record starts at 3 and the waiting count becomes 0. The
    // entry stays, as its task still runs, and `OnFileLoaded` then adds 0.
    const std::int32_t count = waiting ? std::exchange(*waiting, 0) : 0;
    return &(ValueAt(m_LoadedAssetBundles, bundleName) = {std::string(bundleName), count, resident, std::move(bundle)});
}

/// The update checks the installed bundles, but the launch needs some of them to get as far as the update: a damaged
/// one among those, or one made for an older program whose classes had other fields, would stop every start.
bool ResourcesManager::FallBackToBuiltIn() {
    // Outside the launch this removes nothing and answers false.
    return m_Launching && LoggerHelper::Guard(InstalledBundles::RemoveAll);
}

void ResourcesManager::LoadAssetAsync(std::string_view viewConstName, const Type& type, bool bResident,
                                      ActionMotorObject callback) {
    const std::string* bundleName = GetBundleName(viewConstName);
    if (!bundleName)
        return LogUnknownView(viewConstName);
    LoadAssetAsync(AssetNameOf(viewConstName), *bundleName, type, bResident, std::move(callback));
}

void ResourcesManager::LoadAssetAsync(std::string_view assetName, std::string_view assetBundleName, const Type& type,
                                      bool bResident, ActionMotorObject callback) {
    Request(assetName, assetBundleName, bResident).AddListener(type, std::move(callback));
}

void ResourcesManager::LoadAssetBundleAsync(std::string_view assetBundleName, bool bResident, Action callback) {
    Request({}, assetBundleName, bResident).AddListener(std::move(callback));
}

// Takes the references before the files are there: one for the bundle and one for each dependency,
// as `UnloadAssetBundle` gives them back with `bDependencies`. The caller must add its listener at
// once. The returned reference stays good while the list grows, since the list holds pointers.
ResourcesLoaderOperation& ResourcesManager::Request(std::string_view assetName, std::string_view bundleName,
                                                    bool resident) {
    for (const std::string& dependency : LoadDependencies(bundleName))
        AcquireAsync(dependency, /*resident=*/false);
    AcquireAsync(bundleName, resident);

    ResourcesLoaderOperation& operation = *m_OperationList.emplace_back(RefPool::Acquire<ResourcesLoaderOperation>());
    operation.AssetName = assetName;
    operation.BundleName = bundleName;
    operation.Resident = resident;
    return operation;
}

// Adds one reference where it fits: to the record, to the count of a file on its way, or as a new
// task with a count of 1. Two requests for the same unloaded bundle thus start one file load, and
// its record begins with 2.
void ResourcesManager::AcquireAsync(std::string_view bundleName, bool resident) {
    if (ResourcesInfo* info = Loaded(bundleName)) {
        ++info->RefCount;
    } else if (std::int32_t* waiting = Lookup(m_DownloadingBundles, bundleName)) {
        ++*waiting;
    } else {
        ValueAt(m_DownloadingBundles, bundleName) = 1;
        // `Start` reads the name, so these fields must be set before the task runs. Only the call
        // that starts the load passes on `resident`.
        ResourcesLoaderTask& task = *m_ResourceloaderTasks.GenerateTask();
        task.Owner = this;
        task.BundleName = bundleName;
        task.BResident = resident;
    }
}

void ResourcesManager::OnFileLoaded(ResourcesLoaderTask& task, std::shared_ptr<AssetBundle> bundle) {
    // There is one already when a synchronous load came in between.
    ResourcesInfo* info = Loaded(task.BundleName);
    // An installed file that can't be opened during the launch: after the fallback the same task
    // starts again with the built-in file, and the waiting count stays as it is.
    if (!info && !bundle && IsInstalled(task.BundleName) && FallBackToBuiltIn())
        return task.Start();

    // Copied, because the task goes back to its pool below and `Clear` empties its fields.
    const std::string name = task.BundleName;
    const bool resident = task.BResident;
    const std::int32_t waiting = m_DownloadingBundles[name];
    // The entry goes before the signals, so that a callback that asks for this bundle again starts
    // a new load instead of waiting for one that has ended.
    m_DownloadingBundles.erase(name);
    m_ResourceloaderTasks.RemoveTask(&task);

    if (!info && !bundle) {
        LogFailedBundle(name);
        m_LoadedErrorBundles.push_back(name);
        return InjectorFactory::Get<ResBundleLoadErrorSignal>().Dispatch();
    }
    if (!info && waiting == 0 && !resident) // served by a synchronous load meanwhile, and given back by all
        return bundle->Unload();
    // When there is a record already, its bundle stays and the one that the task opened is closed.
    if (!info)
        info = &(m_LoadedAssetBundles[name] = {name, 0, resident, bundle});
    else if (bundle && bundle != info->Bundle)
        bundle->Unload();
    // A record that a synchronous load made has taken the waiting count already, so this adds 0; a
    // new one goes from 0 to the number of waiting references.
    info->RefCount += waiting;
    if (resident)
        m_ResidentAssetBundles.emplace(name, info);
    InjectorFactory::Get<ResBundleLoadSuccessSignal>().Dispatch();
}

void ResourcesManager::OnBundleLoaderSuccess() {
    // By index: an operation that a callback adds is visited in this walk too.
    for (std::size_t i = 0; i < m_OperationList.size(); ++i) {
        // `OnBundleLoaderError` leaves such empty slots when it takes failed requests out.
        if (!m_OperationList[i])
            continue;
        // A request is served only when its bundle and all the dependencies are loaded. Until then
        // it stays in the list, and what is neither loaded nor on its way is asked for again.
        if (AnyNeededBy(m_OperationList[i]->BundleName,
                        [this](const std::string& name) { return !FindLoaded(name); })) {
            ReloadWhatWasLost(*m_OperationList[i]);
            continue;
        }
        // Moved out before the callback runs: the callback may lengthen the list, which can move
        // its elements, and the empty slot keeps the request from being served twice.
        const OperationPtr operation = std::move(m_OperationList[i]);
        Complete(operation, TakeAsset(*operation));
    }
    std::erase(m_OperationList, nullptr);
}

/// The holder of a synchronous load gives back a reference that it never got, which can unload a bundle under a request
/// that is still waiting for another. That request would wait for ever.
void ResourcesManager::ReloadWhatWasLost(const ResourcesLoaderOperation& operation) {
    const auto reloadIfLost = [this](const std::string& name, bool resident) {
        // This test also limits the work to once per name. With two waiting requests, the loop
        // below starts a task with a count of 1 and raises it to 2; when the walk comes to the
        // second request, the name is found here.
        if (FindLoaded(name) || m_DownloadingBundles.contains(name))
            return;
        // Each waiting request lost its reference, and its holder will give one back.
        for (const OperationPtr& waiting : m_OperationList)
            if (waiting &&
                (waiting->BundleName == name || std::ranges::count(LoadDependencies(waiting->BundleName), name)))
                AcquireAsync(name, resident);
    };
    for (const std::string& dependency : LoadDependencies(operation.BundleName))
        reloadIfLost(dependency, /*resident=*/false);
    reloadIfLost(operation.BundleName, operation.Resident);
}

ResourcesManager::AssetPtr ResourcesManager::TakeAsset(ResourcesLoaderOperation& operation) {
    // The walk must have found the bundle loaded just before, since the record isn't checked here.
    ResourcesInfo& info = *Loaded(operation.BundleName);
    operation.Bundle = info.Bundle;
    if (operation.AssetName.empty())
        return nullptr;
    if (const AssetPtr* taken = Lookup(info.AssetList, operation.AssetName))
        return *taken;
    // A missing asset is filed as null, so it isn't looked for again. The load names no class; the
    // listener's `Convert` deals with that.
    return info.AssetList[operation.AssetName] = info.Bundle->Load(operation.AssetName);
}

void ResourcesManager::OnBundleLoaderError() {
    // All are picked out before the first is told, so that a callback may ask for the same bundle again.
    const auto hasFailed = [names = std::exchange(m_LoadedErrorBundles, {})](const std::string& name) {
        return std::ranges::find(names, name) != names.end();
    };
    // A request fails also when only a dependency couldn't be loaded.
    std::vector<OperationPtr> failed;
    for (OperationPtr& operation : m_OperationList)
        if (operation && AnyNeededBy(operation->BundleName, hasFailed))
            failed.push_back(std::move(operation));
    // The null reaches an asset callback by the rules of `Convert`. A callback for the bundle
    // alone is called just as after a success.
    for (const OperationPtr& operation : failed)
        Complete(operation, nullptr);
}

// Takes one more reference on the bundle and its loaded dependencies, the counterpart of
// `UnloadViewConstBundle` with `bDependencies`. It loads nothing: a bundle that isn't loaded is
// left alone, but a name outside the map throws.
void ResourcesManager::IncreaseRefCount(std::string_view viewConstName) {
    ResourcesInfo* info = Loaded(RequireBundleName(viewConstName));
    if (!info)
        return;
    ++info->RefCount;
    for (const std::string& name : LoadDependencies(info->BundleName))
        if (ResourcesInfo* dependency = Loaded(name))
            ++dependency->RefCount;
}

void ResourcesManager::UnloadViewConstBundle(std::string_view viewConstName, bool isUnloadResident,
                                             bool bDependencies) {
    const std::string* bundleName = viewConstName.empty() ? nullptr : GetBundleName(viewConstName);
    if (!bundleName)
        return LogUnknownView(viewConstName);
    UnloadAssetBundle(*bundleName, isUnloadResident, bDependencies);
}

void ResourcesManager::UnloadAssetBundle(std::string_view assetBundleName, bool isUnloadResident, bool bDependencies,
                                         std::string_view) {
    // Returns before the dependencies are touched, so those of a resident bundle keep their
    // references too.
    if (!isUnloadResident && IsResident(assetBundleName))
        return;
    // The bundle itself comes after its dependencies, because forgetting it erases the list that
    // this loop walks.
    if (bDependencies)
        for (const std::string& dependency : DependenciesOf(assetBundleName))
            Release(dependency);
    Release(assetBundleName);
}

void ResourcesManager::Release(std::string_view bundleName) {
    // A bundle with one request goes from 1 to 0 and closes; one that a synchronous load opened
    // goes from 0 to -1, hence the `<=`. A name that isn't loaded is passed over.
    if (ResourcesInfo* info = Loaded(bundleName); info && --info->RefCount <= 0)
        Forget(*info);
}

void ResourcesManager::Forget(ResourcesInfo& info) {
    info.Unload();
    // The record goes last: `info` lies in the loaded map and lends its name as the key for the
    // other two.
    Erase(m_Dependencies, info.BundleName);
    Erase(m_ResidentAssetBundles, info.BundleName);
    Erase(m_LoadedAssetBundles, info.BundleName);
}

void ResourcesManager::UnloadUnusedAssetBundle() {
    for (auto at = m_LoadedAssetBundles.begin(); at != m_LoadedAssetBundles.end();) {
        // A count of 0 belongs to a record that a synchronous load opened and nothing has taken
        // since; a release that reaches 0 removes the record at once.
        if (at->second.RefCount == 0 && !IsResident(at->first)) {
            at->second.Unload();
            // The iterator to the erased entry is dead, so the walk goes on from the one that
            // `erase` returns.
            at = m_LoadedAssetBundles.erase(at);
        } else {
            ++at;
        }
    }
}

// Closes the bundles whatever their counts, residents too. Waiting requests stay in their list,
// and the next walk asks again for the bundles they lost. The resident entries point at the
// records, so both maps must be cleared together.
void ResourcesManager::UnloadAllAssetBundle() {
    for (auto& [name, info] : m_LoadedAssetBundles)
        info.Unload();
    m_LoadedAssetBundles.clear();
    m_ResidentAssetBundles.clear();
    m_Dependencies.clear();
}

} // namespace LumoFramework
