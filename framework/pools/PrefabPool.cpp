/*
 * Keeps the instances of one template on top of the lists in ObjectPool and the scene handling in
 * ScenePool. Spawning takes an idle instance or copies the template that the caller passes; the
 * one given at construction is only reported, through a handle.
 */
#include "framework/pools/PrefabPool.h"

#include "engine/core/Describe.h"

#include <fmt/core.h>

namespace LumoFramework {

using namespace Engine;

void PrefabPool::Describe(TypeBuilder<PrefabPool>& type) {
    type.Base<ObjectPool>()
        .Property("Prefab", &PrefabPool::Prefab)
        .Property("PrefabName", &PrefabPool::PrefabName)
        .Method("GetDesInfo", &PrefabPool::GetDesInfo);
}

PrefabPool::PrefabPool(ResourcesManager* resources, std::string_view assetName, Transform* prefab, Transform* parent)
    : ScenePool(std::string(assetName), parent), m_Prefab(prefab), m_PrefabName(assetName) {
    SetResouresManager(resources);
}

Transform* PrefabPool::Spawn(Transform* prefab, bool refCountIncrease) {
    Object* reused = Reuse();
    return reused ? static_cast<Transform*>(reused) : SpawnNew(prefab, refCountIncrease);
}

// Instantiate leaves the copy outside the pool; AddSpawned is what lets Despawn and Destroy
// recognise it later.
Transform* PrefabPool::SpawnNew(Transform* prefab, bool refCountIncrease) {
    if (!prefab)
        return nullptr;
    Transform& instance = Instantiate(*prefab, refCountIncrease);
    AddSpawned(instance);
    return &instance;
}

void PrefabPool::Preload(Transform* prefab) {
    // The limit is tested once, before the loop, and not again for each copy.
    if (!prefab || DespawnedCount() > LimitAmount())
        return;
    for (int i = 0; i < PreloadAmount(); ++i)
        AddDespawned(Instantiate(*prefab, false));
}

bool PrefabPool::Destroy(Object* target) {
    // Forgetting comes first: it rejects strangers, and the instance has left the lists before it
    // is destroyed.
    if (!Forget(target))
        return false;
    DestroyInstance("PrefabPool", static_cast<Transform&>(*target));
    ReleaseBundle(m_PrefabName);
    return true;
}

void PrefabPool::UnloadPoolAssets() {
    ObjectPool::UnloadPoolAssets();
    // Runs after the base has unloaded, so that it also covers what that call destroyed.
    ForgetGone();
}

std::string PrefabPool::GetDesInfo() const {
    return fmt::format("{0}({1},{2})", m_PrefabName, SpawnedCount(), DespawnedCount());
}

} // namespace LumoFramework
