/*
 * Carries out the signals for loading, pooling and views. Each `Execute` reads its firing's
 * arguments; the view, unload and despawn commands act at once, while preloading, loading and
 * spawning go through `PendingLoad`. Those pass the whole payload along with a plain function,
 * which unpacks the same signal's tuple again when the asset arrives. Nothing is kept in the
 * command itself, so the payload is the only link between the two halves, and both must name the
 * same signal type.
 */
#include "framework/mvc/CommonCommands.h"

#include "engine/scene/Template.h"
#include "framework/commands/CommonSignals.h"
#include "framework/core/InjectorFactory.h"
#include "framework/mvc/BaseViewCenter.h"
#include "framework/mvc/PendingLoad.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/resources/ResourcesManager.h"

namespace LumoFramework {

using namespace Engine;

namespace {

ObjectPoolManager& Pools() {
    return InjectorFactory::Get<ObjectPoolManager>();
}

/// The root of the template that arrived; null, and logged, when none did.
Transform* PrefabIn(const std::shared_ptr<Asset>& asset, std::string_view assetName) {
    // The cast gives null for a null asset as well as for an asset of another type, so both end in
    // the log line below.
    if (const auto* prefab = dynamic_cast<const Template*>(asset.get()))
        return &prefab->Root().GetTransform();
    LoggerHelper::ErrorFormat("There is no asset with name \"{0}", assetName);
    return nullptr;
}

/// Always goes on, because a battle's sequence may be waiting for it. A failure is told a frame later, or a caller that
/// tries again would never leave the resource module's walk.
template <PendingLoad::Continuation Spawn>
void LoadToSpawn(std::string_view assetName, const Payload& data) {
    // The lambda captures nothing, so it converts to the plain function pointer that
    // `Continuation` is. `Spawn` can be used inside because it is a template argument and not a
    // variable.
    const auto onLoaded = [](const Payload& kept, const std::shared_ptr<Asset>& asset) {
        dynamic_cast<const Template*>(asset.get()) ? Spawn(kept, asset) : PendingLoad::FailLater(kept, Spawn);
    };
    // False means that the name is unknown and `onLoaded` won't run. The failure is queued here
    // instead, so that `Spawn` still gets its call, with a null asset.
    if (!PendingLoad::Request(assetName, TypeOf<Template>(), /*resident=*/false, data, onLoaded))
        PendingLoad::FailLater(data, Spawn);
}

// The callback runs only after the instances have been made, so its caller may count on a filled
// pool.
void Preload(const Payload& data, const std::shared_ptr<Asset>& asset) {
    const auto& [assetName, count, callback] = data.As<PreloadSignal::Tuple>();
    if (Transform* prefab = PrefabIn(asset, assetName)) {
        Pools().PreloadInstances(assetName, prefab, count);
        callback();
    }
}

// Passes a null asset on as it is; the receiver of the callback has to check for it.
void HandOver(const Payload& data, const std::shared_ptr<Asset>& asset) {
    std::get<AssetCallback>(data.As<LoadAssetSignal::Tuple>())(asset);
}

void SpawnOne(const Payload& data, const std::shared_ptr<Asset>& asset) {
    const auto& [assetName, parent, position, rotation, callback] = data.As<SpawnFromPoolSignal::Tuple>();
    Transform* prefab = PrefabIn(asset, assetName);
    // A pooled parent may be somebody else by now.
    const bool isOrphan = parent.WasSet() && !parent;
    // The callback is called in every case, with null when there is no template or when a parent
    // was given but has gone since the request. A parent that was never set is no obstacle: the
    // instance is then spawned with a null parent.
    callback(prefab && !isOrphan ? Pools().Spawn(assetName, prefab, position, rotation, parent.Get()) : nullptr);
}

void SpawnList(const Payload& data, const std::shared_ptr<Asset>& asset) {
    const auto& [assetName, parent, positions, rotations, callback] = data.As<SpawnListFromPoolSignal::Tuple>();
    // Starts as nulls, one for each position. Without a template the callback therefore still gets
    // a list of the expected length: three positions give three nulls.
    std::vector<Transform*> instances(positions.size());
    if (Transform* prefab = PrefabIn(asset, assetName))
        for (std::size_t i = 0; i < instances.size(); ++i)
            instances[i] = Pools().Spawn(assetName, prefab, positions[i], rotations[i], parent.Get());
    callback(instances);
}

} // namespace

void PreloadAssetCommand::Execute() {
    // Asks for a resident load, unlike `LoadToSpawn`, which passes false.
    PendingLoad::Request(std::get<0>(Arguments<PreloadSignal>()), TypeOf<Template>(), /*resident=*/true, Data(),
                         Preload);
}

void LoadAssetCommand::Execute() {
    const auto& [assetName, resident, callback] = Arguments<LoadAssetSignal>();
    // `TypeOf<Asset>` leaves the kind of asset open, where the pool commands insist on a
    // `Template`.
    PendingLoad::Request(assetName, TypeOf<Asset>(), resident, Data(), HandOver);
}

void UnloadAssetCommand::Execute() {
    const auto& [assetName, unloadResident] = Arguments<UnloadAssetSignal>();
    InjectorFactory::Get<ResourcesManager>().UnloadViewConstBundle(assetName, unloadResident, /*bDependencies=*/true);
}

void SpawnTransformCommand::Execute() {
    LoadToSpawn<SpawnOne>(std::get<0>(Arguments<SpawnFromPoolSignal>()), Data());
}

void SpawnMultiTransformCommand::Execute() {
    const auto& [assetName, parent, positions, rotations, callback] = Arguments<SpawnListFromPoolSignal>();
    // `SpawnList` indexes both lists by position, so two rotations for three positions would be
    // read past their end. Surplus rotations do no harm and are ignored. The check comes before
    // the request, so that the exception reaches the firing and not a later load.
    if (rotations.size() < positions.size())
        throw std::invalid_argument(fmt::format("Spawning {0} needs a rotation for each position", assetName));
    LoadToSpawn<SpawnList>(assetName, Data());
}

void DespwanTransformCommand::Execute() {
    const auto& [instance] = Arguments<DespawnToPoolSignal>();
    Pools().DespawnT(instance.Get());
}

void AddViewCommand::Execute() {
    const auto& [view] = Arguments<AddViewSignal>();
    InjectorFactory::Get<BaseViewCenter>().AddView(view);
}

void RemoveViewCommand::Execute() {
    const auto& [view] = Arguments<RemoveViewSignal>();
    InjectorFactory::Get<BaseViewCenter>().RemoveView(view);
}

} // namespace LumoFramework
