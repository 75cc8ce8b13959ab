/*
 * Keeps the members of a pool in one map and lists the idle ones a second time, by pointer, in a
 * vector used as a stack. Spawning pops that stack or joins a new object; despawning pushes onto
 * it or, at the limit, destroys and forgets. Map and vector must change together: the map's
 * elements don't move, so the pointers stay good, but a pointer has to leave the vector before its
 * element is freed.
 */
#include "framework/core/ObjectPool.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "framework/core/InjectorFactory.h"

namespace LumoFramework {

using namespace Engine;

void ObjectPool::Describe(TypeBuilder<ObjectPool>& type) {
    type.Property("PreloadAmount", &ObjectPool::PreloadAmount, &ObjectPool::SetPreloadAmount)
        .Property("LimitAmount", &ObjectPool::LimitAmount, &ObjectPool::SetLimitAmount)
        .Property("TotalCount", &ObjectPool::TotalCount);
}

bool ObjectPool::IsContains(const Object* instance) const {
    const Member* member = MemberOf(instance);
    return member && !member->IsIdle;
}

bool ObjectPool::IsDespawned(const Object* instance) const {
    const Member* member = MemberOf(instance);
    return member && member->IsIdle;
}

Object* ObjectPool::Spawn(const Type& type) {
    Object* reused = Reuse();
    return reused ? reused : SpawnNew(type);
}

Object* ObjectPool::SpawnNew(const Type& type) {
    const std::shared_ptr<Object> instance = Instantiate(type);
    if (instance)
        AddSpawned(*instance);
    // The local pointer ends with this call; from then on only the member's `Keep`, filled by
    // `Join`, holds the object for the pool.
    return instance.get();
}

bool ObjectPool::Despawn(Object* target) {
    if (!target)
        return false;
    if (IsDespawned(target))
        return true;
    // With a limit of 2 and two idle objects, the third is destroyed; a limit of 0 keeps none.
    if (DespawnedCount() < m_LimitAmount) {
        AddDespawned(*target);
    } else {
        Destroy(target);
        // This drops the pool's own reference, which may be the last, so `target` isn't touched
        // afterwards.
        Forget(target);
    }
    return true;
}

void ObjectPool::UnloadPoolAssets() {
    // Oldest first, from a list of their own, because `Destroy` may change the pool.
    std::vector<Handle<Object>> idle;
    for (const Member* member : m_Despawned)
        idle.push_back(member->Instance);
    for (const Handle<Object>& instance : idle)
        if (instance)
            Destroy(instance.Get());
    // The list goes first, since it points into the entries that are erased next.
    m_Despawned.clear();
    std::erase_if(m_Members, [](const auto& entry) { return entry.second.IsIdle; });
}

std::shared_ptr<Object> ObjectPool::Instantiate(const Type& type) {
    return InjectorFactory::GetInstance(type);
}

Object* ObjectPool::Reuse() {
    Object* instance = m_Despawned.empty() ? nullptr : m_Despawned.back()->Instance.Get();
    if (!instance)
        return nullptr;
    TARN_ASSERT(m_Despawned.back()->IsIdle, instance);
    // The member leaves the idle list before the hook runs, so a hook that spawns from this pool
    // gets another object.
    m_Despawned.back()->IsIdle = false;
    m_Despawned.pop_back();
    instance->BeginNewLife();
    OnBecameVisible(*instance);
    return instance;
}

void ObjectPool::AddDespawned(Object& instance) {
    Member& member = Join(instance);
    TARN_ASSERT(!member.IsIdle, &instance); // or two would get it
    member.IsIdle = true;
    m_Despawned.push_back(&member);
    const std::uint32_t life = instance.Life();
    OnBecameInvisible(instance);
    if (instance.Life() == life) // unless one of its hooks has had it handed out again
        instance.EndLife();
}

bool ObjectPool::Forget(const Object* instance) {
    // Taken out first: the object may die with its entry, and its destructor may use the pool.
    const auto entry = m_Members.extract(Handle<const Object>(instance).Id());
    // The extracted node still holds the member at its old address, so its pointer can be looked
    // up in the list.
    if (entry && entry.mapped().IsIdle)
        std::erase(m_Despawned, &entry.mapped());
    return !entry.empty();
}

void ObjectPool::ForgetGone() {
    // Idle members stay even when their object is gone, because `m_Despawned` still points at
    // them.
    std::erase_if(m_Members, [](const auto& entry) { return !entry.second.IsIdle && !entry.second.Instance; });
}

void ObjectPool::ForgetAll() {
    m_Despawned.clear();
    m_Members.clear();
}

ObjectPool::Member& ObjectPool::Join(Object& instance) {
    const Handle<Object> handle = &instance;
    // A known object keeps its entry and its idle flag; a new one starts as handed out, which
    // `AddDespawned` relies on for objects from elsewhere.
    const auto [entry, isNew] = m_Members.try_emplace(handle.Id());
    if (isNew)
        entry->second = {handle, instance.KeepAlive()};
    return entry->second;
}

const ObjectPool::Member* ObjectPool::MemberOf(const Object* instance) const {
    const auto entry = m_Members.find(Handle<const Object>(instance).Id());
    return entry == m_Members.end() ? nullptr : &entry->second;
}

} // namespace LumoFramework
