/*
 * Hands out instances for asset names and takes them back for reuse. Spawning splits by name:
 * effects go to the shared FxPool, other names to template pools that are added on demand. What
 * comes from either side passes through HandOut, which places the instance and switches it on.
 * Despawn and Destroy get no name, so they ask the effect pool first and then look for the owner
 * with PoolOf, which remembers what it finds. Pools are only ever added here, so plain pointers to
 * them may be kept.
 */
#include "framework/pools/ObjectPoolManager.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "engine/scene/Scene.h"
#include "framework/resources/ResourcesManager.h"

#include <fmt/core.h>

namespace LumoFramework {

using namespace Engine;

namespace {

// The match respects case: "FX_hit" and "prefab_Fx_hit" are effects, while "Fx_hit" goes to the
// template pools.
bool IsEffect(std::string_view assetName) {
    return assetName.starts_with("prefab_FX_") || assetName.starts_with("FX_") || assetName.starts_with("prefab_Fx_");
}

// Looked up by name first, so a second manager shares the root of the first. Only a root made here
// is marked to outlive its scene.
Transform& FindOrMakeRoot() {
    SceneObject* root = Scene::Find("ObjectPoolManager");
    if (!root) {
        root = &SceneObject::Create("ObjectPoolManager");
        root->KeepAcrossScenes();
    }
    return root->GetTransform();
}

Transform* FindOrMakeChild(Transform& parent, const char* name) {
    Transform* child = parent.Find(name);
    return child ? child : &SceneObject::Create(name, &parent).GetTransform();
}

} // namespace

void ObjectPoolManager::Describe(TypeBuilder<ObjectPoolManager>& type) {
    using Self = ObjectPoolManager;
    using std::optional;
    // A pointer to a method carries no default arguments, so Spawn goes through a closure that
    // fills in what the caller omits.
    type.Base<IModule>()
        .Method("SetResourceManager", &Self::SetResourceManager)
        .Method("Spawn",
                [](Self& self, std::string_view assetName, Transform* prefab, optional<Vec3> position,
                   optional<Quat> rotation, Transform* parent, optional<bool> refCountIncrease) {
                    return self.Spawn(assetName, prefab, position.value_or(Vec3()), rotation.value_or(Quat()), parent,
                                      refCountIncrease.value_or(false));
                })
        .Method("Despawn", &Self::Despawn)
        .Method("Destroy", &Self::Destroy)
        .Method("PreloadInstances", &Self::PreloadInstances)
        .Method("UnloadAllAssets", &Self::UnloadAllAssets)
        .Method("GetDesInfo", &Self::GetDesInfo)
        .Property("m_ObjectPools", [](const Self& self) {
            // A fresh list at each read; the pools themselves stay owned by the manager.
            ValueList pools;
            for (const auto& pool : self.m_ObjectPools)
                pools.emplace_back(pool.get());
            return pools;
        });
}

ObjectPoolManager::ObjectPoolManager() {
    Transform& root = FindOrMakeRoot();
    m_PoolParentTrans = FindOrMakeChild(root, "DespawnRoot");
    m_SpawnTrans = FindOrMakeChild(root, "SpawnRoot");
    // The roots come first, because the effect pool takes its parent when it is made.
    m_FxPool = std::make_unique<FxPool>(m_PoolParentTrans.Get());
}

// Belongs before the first template pool: AddPool gives each one the pointer that is current when
// it is made, and only the effect pool is told here.
void ObjectPoolManager::SetResourceManager(ResourcesManager* resourcesManager) {
    m_ResMgr = resourcesManager;
    m_FxPool->SetResouresManager(resourcesManager);
}

Transform* ObjectPoolManager::Spawn(std::string_view assetName, Transform* prefab, Vec3 position, Quat rotation,
                                    Transform* parent, bool refCountIncrease) {
    Transform* instance = IsEffect(assetName) ? m_FxPool->Spawn(assetName, prefab, refCountIncrease)
                                              : SpawnFromTemplatePools(assetName, prefab, refCountIncrease);
    return HandOut(instance, position, rotation, parent);
}

// Looks up no name and makes no choice between effect and template: the caller has settled that by
// passing the pool.
Transform* ObjectPoolManager::SpawnFrom(PrefabPool& pool, Transform* prefab, Vec3 position, Transform* parent,
                                        bool refCountIncrease) {
    return HandOut(pool.Spawn(prefab, refCountIncrease), position, Quat(), parent);
}

Transform* ObjectPoolManager::HandOut(Transform* instance, Vec3 position, Quat rotation, Transform* parent) {
    // Activation and creation can run hooks, so a new copy may already be destroyed here; the
    // caller then gets null, as if nothing had been made.
    if (!instance || instance->IsDestroyed()) // by its own creation hook
        return nullptr;
    // A reused instance must have begun its new life before anyone gets it, or handles taken now
    // would count as ended.
    TARN_ASSERT((instance->Life() & Object::BetweenLives) == 0, instance);
    instance->SetParent(parent ? parent : m_SpawnTrans.Get(), false);
    instance->SetLocalPosition(position);
    instance->SetLocalRotation(rotation);
    // Replaces whatever scale the template's root or the last user left.
    instance->SetLocalScale(Vec3(1));
    // Comes last, so that hooks which run on activation find the instance already in its place.
    instance->GetObject().SetActive(true);
    return instance;
}

// With a template the first pool of the name answers, for it makes a copy when it has nothing
// idle. Later pools get their turn only without a template, when just an idle instance can serve.
Transform* ObjectPoolManager::SpawnFromTemplatePools(std::string_view assetName, Transform* prefab,
                                                     bool refCountIncrease) {
    if (const auto named = m_PoolsByName.find(assetName); named != m_PoolsByName.end())
        for (PrefabPool* pool : named->second)
            if (Transform* instance = pool->Spawn(prefab, refCountIncrease))
                return instance;
    return AddPool(assetName, prefab).Spawn(prefab, refCountIncrease);
}

bool ObjectPoolManager::Despawn(Transform* instance) {
    // True here means that the instance was an effect, which the caller is told as false.
    if (m_FxPool->Despawn(instance))
        return false;
    if (PrefabPool* pool = PoolOf(*instance))
        return pool->Despawn(instance);
    instance->GetObject().Destroy();
    return false;
}

// Unlike Despawn, this leaves an instance that no pool knows alone and answers false.
bool ObjectPoolManager::Destroy(Transform* instance) {
    if (m_FxPool->Destroy(instance))
        return true;
    PrefabPool* pool = instance ? PoolOf(*instance) : nullptr;
    return pool && pool->Destroy(instance);
}

void ObjectPoolManager::PreloadInstances(std::string_view assetName, Transform* prefab, int count) {
    PrefabPool& pool = AddPool(assetName, prefab);
    // The amount must be set first, since Preload reads it from the pool.
    pool.SetPreloadAmount(count);
    pool.Preload(prefab);
}

void ObjectPoolManager::UnloadAllAssets() {
    for (const auto& pool : m_ObjectPools)
        pool->UnloadPoolAssets();
    m_FxPool->UnloadPoolAssets();
    // Keeps only the entries whose pool still contains the instance. PoolOf checks an entry before
    // it trusts it, so this is about size: otherwise ids of destroyed instances would pile up.
    std::erase_if(m_Homes,
                  [](const auto& entry) { return !entry.second.Pool->IsContains(entry.second.Instance.Get()); });
}

// The pools stay, emptied, so pointers from ObjectPools remain valid and later spawns use the same
// pools.
void ObjectPoolManager::Shut() {
    for (const auto& pool : m_ObjectPools)
        pool->Shut();
    m_FxPool->Shut();
    m_Homes.clear();
}

std::string ObjectPoolManager::GetDesInfo() const {
    std::string pools;
    // The comma goes before each pool but the first, whereas the effect pool ends each of its
    // names with one.
    for (const auto& pool : m_ObjectPools)
        pools += (pools.empty() ? "" : ",") + pool->GetDesInfo();
    return fmt::format("ObjectPools:[{0}],FxPool:[{1}]", pools, m_FxPool->GetDesInfo());
}

// Each pool is allocated on its own, so its address holds when the vector grows; the name index
// and m_Homes rely on that.
PrefabPool& ObjectPoolManager::AddPool(std::string_view assetName, Transform* prefab) {
    PrefabPool& pool =
        *m_ObjectPools.emplace_back(std::make_unique<PrefabPool>(m_ResMgr, assetName, prefab, m_PoolParentTrans.Get()));
    ValueAt(m_PoolsByName, assetName).push_back(&pool);
    return pool;
}

PrefabPool* ObjectPoolManager::PoolOf(Transform& instance) {
    const Handle<Transform> handle = &instance;
    const auto has = [&](const PrefabPool& pool) { return pool.IsContains(&instance) || pool.IsDespawned(&instance); };
    // A remembered home counts only while that pool still has the instance, handed out or idle.
    // Otherwise the search below runs and overwrites the entry.
    if (const auto home = m_Homes.find(handle.Id()); home != m_Homes.end() && has(*home->second.Pool))
        return home->second.Pool;
    // Asks the pools in order of creation. A miss isn't remembered, so an unknown instance costs
    // the whole search each time.
    for (const auto& pool : m_ObjectPools)
        if (has(*pool))
            return (m_Homes[handle.Id()] = {handle, pool.get()}).Pool;
    return nullptr;
}

} // namespace LumoFramework
