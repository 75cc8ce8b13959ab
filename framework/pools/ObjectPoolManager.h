#pragma once

#include "framework/core/IModule.h"
#include "framework/pools/FxPool.h"
#include "framework/pools/PrefabPool.h"
#include "framework/util/TextMap.h"

namespace LumoFramework {

/// The module that hands out instances of templates, and takes them back for reuse. Each asset name has its pool;
/// effects (names that begin "prefab_FX_", "prefab_Fx_" or "FX_") share one. Instances and templates are named by their
/// root's transform. An instance's life ends when it comes back (`Engine::LifeHandle`). Main thread only.
class ObjectPoolManager : public IModule {
public:
    static void Describe(Engine::TypeBuilder<ObjectPoolManager>& type);

    ObjectPoolManager();

    void SetResourceManager(ResourcesManager* resourcesManager);

    /// An active instance of scale 1 at that local place under `parent`, or under "SpawnRoot". Null when one must be
    /// made and there is no template. With `refCountIncrease`, one that is made adds a reference to its bundle.
    Engine::Transform* Spawn(std::string_view assetName, Engine::Transform* prefab, Engine::Vec3 position = {},
                             Engine::Quat rotation = {}, Engine::Transform* parent = nullptr,
                             bool refCountIncrease = false);
    /// Spawns from one of `ObjectPools`, for who spawns so many that the search by name counts.
    Engine::Transform* SpawnFrom(PrefabPool& pool, Engine::Transform* prefab, Engine::Vec3 position,
                                 Engine::Transform* parent, bool refCountIncrease);
    /// As `Spawn`; null also when the instance's transform is no `T`.
    template <class T>
    T* SpawnT(std::string_view assetName, Engine::Transform* prefab, Engine::Vec3 position = {},
              Engine::Quat rotation = {}, Engine::Transform* parent = nullptr, bool refCountIncrease = false) {
        return dynamic_cast<T*>(Spawn(assetName, prefab, position, rotation, parent, refCountIncrease));
    }

    /// Takes it back; one that no pool knows is destroyed. True only for a template pool's: false also for an effect.
    bool Despawn(Engine::Transform* instance);
    template <class T>
    bool DespawnT(T* instance) {
        return Despawn(instance);
    }
    /// Destroys an instance that a pool knows, and releases its bundle reference.
    bool Destroy(Engine::Transform* instance);

    /// Makes a pool with `count` idle instances: always a new one, behind any other of that name.
    void PreloadInstances(std::string_view assetName, Engine::Transform* prefab, int count);
    /// Destroys every idle instance.
    void UnloadAllAssets();
    /// Forgets every instance, and destroys none.
    void Shut() override;

    /// "ObjectPools:[A(1,2),B(0,3)],FxPool:[E,]"
    std::string GetDesInfo() const;
    /// In order of creation.
    const std::vector<std::unique_ptr<PrefabPool>>& ObjectPools() const { return m_ObjectPools; }

private:
    struct Home {
        Engine::Handle<Engine::Transform> Instance;
        PrefabPool* Pool;
    };

    Engine::Transform* SpawnFromTemplatePools(std::string_view assetName, Engine::Transform* prefab,
                                              bool refCountIncrease);
    Engine::Transform* HandOut(Engine::Transform* instance, Engine::Vec3 position, Engine::Quat rotation,
                               Engine::Transform* parent);
    PrefabPool& AddPool(std::string_view assetName, Engine::Transform* prefab);
    /// The template pool that has it, handed out or idle; else null.
    PrefabPool* PoolOf(Engine::Transform& instance);

    ResourcesManager* m_ResMgr = nullptr;
    Engine::Handle<Engine::Transform> m_PoolParentTrans;
    Engine::Handle<Engine::Transform> m_SpawnTrans;
    std::unique_ptr<FxPool> m_FxPool;
    std::vector<std::unique_ptr<PrefabPool>> m_ObjectPools;
    TextMap<std::vector<PrefabPool*>> m_PoolsByName;
    /// What `PoolOf` has found, by handle id.
    std::unordered_map<std::uint64_t, Home> m_Homes;
};

} // namespace LumoFramework
