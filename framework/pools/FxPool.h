#pragma once

#include "framework/pools/ScenePool.h"
#include "framework/util/TextMap.h"

#include <list>

namespace LumoFramework {

/// The one pool of all effects, which `ObjectPoolManager` owns. It keeps at most 200 idle ones, of whatever names, and
/// makes room by destroying the one that has been idle longest. It keeps lists of its own.
class FxPool final : public ScenePool {
public:
    explicit FxPool(Engine::Transform* despawnRoot);

    /// The idle effect of that name that came back last, or else a copy of `prefab`. Null without a template, even when
    /// one is idle.
    Engine::Transform* Spawn(std::string_view assetName, Engine::Transform* prefab, bool refCountIncrease);
    Engine::Transform* SpawnNew(std::string_view assetName, Engine::Transform* prefab, bool refCountIncrease);
    /// The idle effect of that name that came back last, or null.
    Engine::Transform* FindFX(std::string_view assetName) const;
    /// The instance when it is idle here, else null.
    Engine::Transform* FindFX(const Engine::Object* instance) const;
    /// Destroys it; one of its own also leaves the pool and releases its bundle reference.
    void DelTarget(Engine::Transform* instance);
    /// False only for an instance that this pool didn't make.
    bool Despawn(Engine::Object* target) override;
    /// Destroys one of its own, but answers true only for one that was handed out.
    bool Destroy(Engine::Object* target) override;
    void UnloadPoolAssets() override;
    void Shut();

    int SpawnedCount() const override { return static_cast<int>(m_SpawnedFXList.size()); }
    int DespawnedCount() const override { return static_cast<int>(m_DespawnedFXList.size()); }
    bool IsContains(const Engine::Object* instance) const override;
    bool IsDespawned(const Engine::Object* instance) const override { return FindFX(instance); }

    /// The asset name of every instance, oldest first, each followed by ",".
    std::string GetDesInfo() const;

private:
    struct FXEntity;
    using Entities = std::list<FXEntity>;
    /// The idle effects of one name; the last came back last.
    using IdleOfName = std::vector<Entities::iterator>;

    struct FXEntity {
        TextMap<IdleOfName>::value_type* Kind;
        Engine::Handle<Engine::Transform> FXTrans;
        std::uint64_t Serial;
        bool IsIdle = false;
    };

    std::optional<Entities::iterator> EntityOf(const Engine::Object* instance) const;
    /// Forgets it; when it still exists, also destroys it and releases its bundle reference.
    void Delete(Entities::iterator entity);

    /// An entry moves between these two without allocating. The front of the idle list came back last.
    Entities m_SpawnedFXList;
    Entities m_DespawnedFXList;
    TextMap<IdleOfName> m_IdleByName;
    /// By handle id.
    std::unordered_map<std::uint64_t, Entities::iterator> m_FxDic;
    std::uint64_t m_Serial = 0;
};

} // namespace LumoFramework
