#pragma once

#include "engine/core/Type.h"

#include <unordered_map>

namespace LumoFramework {

/// The base of every pool: it knows which of its objects are handed out and which are idle, and reuses the idle ones
/// last in, first out. It keeps shared objects alive in both states; scene objects belong to the scene.
class ObjectPool : public Engine::Object {
public:
    static void Describe(Engine::TypeBuilder<ObjectPool>& type);

    ObjectPool() = default;
    ObjectPool(const ObjectPool&) = delete;

    /// How many objects a preload makes.
    int PreloadAmount() const { return m_PreloadAmount; }
    void SetPreloadAmount(int amount) { m_PreloadAmount = amount; }
    /// The most idle objects that are kept.
    int LimitAmount() const { return m_LimitAmount; }
    void SetLimitAmount(int amount) { m_LimitAmount = amount; }
    virtual int SpawnedCount() const { return static_cast<int>(m_Members.size() - m_Despawned.size()); }
    virtual int DespawnedCount() const { return static_cast<int>(m_Despawned.size()); }
    int TotalCount() const { return SpawnedCount() + DespawnedCount(); }

    /// Whether it is handed out.
    virtual bool IsContains(const Engine::Object* instance) const;
    /// Whether it is idle.
    virtual bool IsDespawned(const Engine::Object* instance) const;

    /// The idle object that came back last, in a new life, or else a new one; null when none can be made.
    Engine::Object* Spawn(const Engine::Type& type);
    Engine::Object* SpawnNew(const Engine::Type& type);
    template <class T>
    T* Spawn() {
        return dynamic_cast<T*>(Spawn(Engine::TypeOf<T>()));
    }
    template <class T>
    T* SpawnNew() {
        return dynamic_cast<T*>(SpawnNew(Engine::TypeOf<T>()));
    }
    /// Takes back any object, also one that is idle already or wasn't handed out here. A full pool destroys it. False
    /// only for null.
    virtual bool Despawn(Engine::Object* target);
    /// Destroys the idle objects.
    virtual void UnloadPoolAssets();
    virtual bool Destroy(Engine::Object* /*target*/) { return true; }

protected:
    virtual std::shared_ptr<Engine::Object> Instantiate(const Engine::Type& type);
    /// An idle object is handed out again.
    virtual void OnBecameVisible(Engine::Object& /*target*/) {}
    /// An object has become idle.
    virtual void OnBecameInvisible(Engine::Object& /*target*/) {}

    /// Hands out the idle object that came back last; null when there is none, or that one is gone.
    Engine::Object* Reuse();
    void AddSpawned(Engine::Object& instance) { Join(instance); }
    void AddDespawned(Engine::Object& instance);
    /// False when it wasn't in this pool.
    bool Forget(const Engine::Object* instance);
    /// Forgets the objects that were destroyed while they were handed out.
    void ForgetGone();
    void ForgetAll();

private:
    struct Member {
        Engine::Handle<Engine::Object> Instance;
        std::shared_ptr<Engine::Object> Keep;
        bool IsIdle = false;
    };

    Member& Join(Engine::Object& instance);
    const Member* MemberOf(const Engine::Object* instance) const;

    /// By handle id. An entry stays while its object goes out and comes back, so that neither allocates.
    std::unordered_map<std::uint64_t, Member> m_Members;
    /// In the order in which they came back.
    std::vector<Member*> m_Despawned;
    int m_PreloadAmount = 0;
    int m_LimitAmount = 1000;
};

} // namespace LumoFramework
