#pragma once

#include "framework/pools/ScenePool.h"

namespace LumoFramework {

/// The instances of one template. `ObjectPoolManager` owns it.
class PrefabPool final : public ScenePool {
public:
    static void Describe(Engine::TypeBuilder<PrefabPool>& type);

    /// The pool's holder, named after the asset, goes under `parent`.
    PrefabPool(ResourcesManager* resources, std::string_view assetName, Engine::Transform* prefab,
               Engine::Transform* parent);

    /// The template that it was made with; null once that is unloaded.
    Engine::Transform* Prefab() const { return m_Prefab.Get(); }
    const std::string& PrefabName() const { return m_PrefabName; }

    /// The idle instance that came back last, or else a copy of `prefab`; null without either.
    Engine::Transform* Spawn(Engine::Transform* prefab, bool refCountIncrease);
    Engine::Transform* SpawnNew(Engine::Transform* prefab, bool refCountIncrease);
    Engine::Transform& Instantiate(Engine::Transform& prefab, bool refCountIncrease) {
        return ScenePool::Instantiate(m_PrefabName, prefab, refCountIncrease);
    }
    /// Makes `PreloadAmount` idle copies, which add no bundle references.
    void Preload(Engine::Transform* prefab);
    /// False for one that isn't this pool's.
    bool Destroy(Engine::Object* target) override;
    void UnloadPoolAssets() override;
    void Shut() { ForgetAll(); }

    /// The name with the numbers handed out and idle: "prefab_HPbar(3,5)".
    std::string GetDesInfo() const;

private:
    using ScenePool::Instantiate;

    Engine::Handle<Engine::Transform> m_Prefab;
    std::string m_PrefabName;
};

} // namespace LumoFramework
