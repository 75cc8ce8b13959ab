/*
 * Keeps instances for reuse by asset name. An instance of the pool has an entity in either the
 * spawned or the despawned list, and `m_FxDic` finds it by id; an idle one is also in the idle
 * list of its name. `Spawn` and `Despawn` move entities between the lists by splicing, which keeps
 * the stored iterators valid. Instances can be destroyed from outside, so their handles are
 * checked and `Delete` clears away what is left.
 */
#include "framework/pools/FxPool.h"

#include "engine/core/Assert.h"

#include <algorithm>
#include <map>

namespace LumoFramework {

using namespace Engine;

FxPool::FxPool(Transform* despawnRoot) : ScenePool("FxRoot", despawnRoot) {
    SetLimitAmount(200);
    m_FxDic.reserve(200);
}

Transform* FxPool::Spawn(std::string_view assetName, Transform* prefab, bool refCountIncrease) {
    Transform* reused = prefab ? FindFX(assetName) : nullptr;
    if (!reused)
        return SpawnNew(assetName, prefab, refCountIncrease);
    const auto entity = *EntityOf(reused);
    IdleOfName& idle = entity->Kind->second;
    // `FindFX` took the newest living one, so all behind it are dead. With A, B and a destroyed C
    // idle, C is deleted, B is handed out and A stays.
    while (idle.back() != entity) // those that were destroyed while idle
        Delete(idle.back());
    TARN_ASSERT(!idle.empty() && entity->IsIdle, reused);
    idle.pop_back();
    entity->IsIdle = false;
    m_SpawnedFXList.splice(m_SpawnedFXList.end(), m_DespawnedFXList, entity);
    OnBecameVisible(*reused);
    return reused;
}

Transform* FxPool::SpawnNew(std::string_view assetName, Transform* prefab, bool refCountIncrease) {
    if (!prefab)
        return nullptr;
    Transform& instance = Instantiate(assetName, *prefab, refCountIncrease);
    // Entities point to this map entry, so it stays until `Shut`, even when its idle list is
    // empty.
    auto& kind = *m_IdleByName.try_emplace(std::string(assetName)).first;
    const auto entity = m_SpawnedFXList.insert(m_SpawnedFXList.end(), {&kind, &instance, ++m_Serial});
    m_FxDic.emplace(entity->FXTrans.Id(), entity);
    return &instance;
}

// Searches from the back, so the instance put away last is reused first.
Transform* FxPool::FindFX(std::string_view assetName) const {
    if (const auto kind = m_IdleByName.find(assetName); kind != m_IdleByName.end())
        for (auto idle = kind->second.rbegin(); idle != kind->second.rend(); ++idle)
            if (Transform* instance = (*idle)->FXTrans.Get())
                return instance;
    return nullptr;
}

Transform* FxPool::FindFX(const Object* instance) const {
    const auto entity = EntityOf(instance);
    return entity && (*entity)->IsIdle ? (*entity)->FXTrans.Get() : nullptr;
}

void FxPool::DelTarget(Transform* instance) {
    if (const auto entity = EntityOf(instance))
        Delete(*entity);
    else if (Handle<Transform>(instance))
        DestroyInstance("FX", *instance);
}

bool FxPool::Despawn(Object* target) {
    if (!Handle<Object>(target))
        return true;
    const auto found = EntityOf(target);
    if (!found)
        return false;
    const auto entity = *found;
    // Putting it in the idle list twice would hand one instance to two users.
    if (entity->IsIdle)
        return true;

    // Makes room before adding: new ones go to the front, so the last has been idle longest. A
    // limit of 0 counts as 1, or an empty list would be asked for its last entity.
    if (DespawnedCount() >= std::max(LimitAmount(), 1))
        Delete(std::prev(m_DespawnedFXList.end()));
    entity->IsIdle = true;
    entity->Kind->second.push_back(entity);
    m_DespawnedFXList.splice(m_DespawnedFXList.begin(), m_SpawnedFXList, entity);
    OnBecameInvisible(*target);
    return true;
}

bool FxPool::Destroy(Object* target) {
    // Asked first, because `Delete` removes the entity. An idle instance is destroyed too, but the
    // answer is false.
    const bool wasHandedOut = IsContains(target);
    if (const auto entity = EntityOf(target))
        Delete(*entity);
    return wasHandedOut;
}

void FxPool::UnloadPoolAssets() {
    while (!m_DespawnedFXList.empty())
        Delete(m_DespawnedFXList.begin());
    for (auto next = m_SpawnedFXList.begin(); next != m_SpawnedFXList.end();)
        if (const auto entity = next++; !entity->FXTrans)
            Delete(entity);
}

// Clears the records; it destroys no instance itself.
void FxPool::Shut() {
    m_FxDic.clear();
    m_IdleByName.clear();
    m_SpawnedFXList.clear();
    m_DespawnedFXList.clear();
}

bool FxPool::IsContains(const Object* instance) const {
    const auto entity = EntityOf(instance);
    return entity && !(*entity)->IsIdle;
}

std::string FxPool::GetDesInfo() const {
    std::map<std::uint64_t, std::string> names;
    // Sorts by serial, so the names come out in the order of creation, like "a,b,a,".
    for (const auto& [id, entity] : m_FxDic)
        names[entity->Serial] = entity->Kind->first;
    std::string text;
    for (const auto& [serial, name] : names)
        text += name + ',';
    return text;
}

std::optional<FxPool::Entities::iterator> FxPool::EntityOf(const Object* instance) const {
    const auto entry = m_FxDic.find(Handle<const Object>(instance).Id());
    return entry == m_FxDic.end() ? std::nullopt : std::optional(entry->second);
}

// `IsIdle` chooses the list to erase from, so it must match the list that holds the entity. That
// erasure comes last because it frees the entity.
void FxPool::Delete(Entities::iterator entity) {
    if (Transform* instance = entity->FXTrans.Get()) {
        DestroyInstance("FX", *instance);
        ReleaseBundle(entity->Kind->first);
    }
    // The handle has to yield its id even when the instance is gone.
    m_FxDic.erase(entity->FXTrans.Id());
    std::erase(entity->Kind->second, entity);
    (entity->IsIdle ? m_DespawnedFXList : m_SpawnedFXList).erase(entity);
}

} // namespace LumoFramework
