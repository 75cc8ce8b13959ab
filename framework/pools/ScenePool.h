#pragma once

#include "engine/scene/SceneObject.h"
#include "framework/core/ObjectPool.h"

namespace LumoFramework {

class ResourcesManager;

/// What the pools of scene objects have in common: idle instances lie switched off under a holder, and instances count
/// as references to their bundles.
class ScenePool : public ObjectPool {
public:
    /// Without one, no references are counted.
    void SetResouresManager(ResourcesManager* resources) { m_ResMgr = resources; }
    /// A copy that bears the template's name, and isn't in the pool.
    Engine::Transform& Instantiate(std::string_view assetName, Engine::Transform& prefab, bool refCountIncrease);

protected:
    using ObjectPool::Instantiate;

    ScenePool(std::string holderName, Engine::Transform* parent);

    /// Destroys its object, which debug mode logs after `logPrefix`.
    static void DestroyInstance(std::string_view logPrefix, Engine::Transform& instance);
    void ReleaseBundle(std::string_view assetName);

    void OnBecameVisible(Engine::Object& target) override;
    void OnBecameInvisible(Engine::Object& target) override;

private:
    ResourcesManager* m_ResMgr = nullptr;
    Engine::Handle<Engine::Transform> m_ParentTrans;
};

} // namespace LumoFramework
