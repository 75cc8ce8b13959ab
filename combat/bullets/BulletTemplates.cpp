/*
 * Keeps one shared entry per template name and spawns pooled instances from it. Request returns
 * the entry at once and fills it when the background load arrives, so its Root can still be null;
 * Load fills it before returning. Spawn goes through the pool manager by name until it has found
 * the pool, and then straight to that pool. Clear gives back the bundle references that background
 * loads took.
 */
#include "combat/bullets/BulletTemplates.h"

#include "engine/scene/Template.h"
#include "framework/core/InjectorFactory.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/resources/LoadIfKnown.h"

using namespace Engine;
using namespace LumoFramework;

Transform* BulletTemplate::Root() const {
    return m_Asset ? &m_Asset->Root().GetTransform() : nullptr;
}

Transform* BulletTemplate::Spawn(Vec3 localPosition, Transform* parent) const {
    if (!m_Asset)
        return nullptr;
    auto& pools = InjectorFactory::Get<ObjectPoolManager>();
    if (m_Pool)
        return pools.SpawnFrom(*m_Pool, Root(), localPosition, parent, /*refCountIncrease=*/true);
    Transform* instance = pools.Spawn(m_Name, Root(), localPosition, {}, parent, /*refCountIncrease=*/true);
    // The search runs once, after the first spawn by name. If it finds no pool, m_Pool stays null
    // and later spawns keep going by name.
    if (std::exchange(m_HasSoughtPool, true))
        return instance;
    const auto& all = pools.ObjectPools();
    if (const auto pool = std::ranges::find(all, m_Name, &PrefabPool::PrefabName); pool != all.end()) {
        m_Pool = pool->get();
        // A pool destroys what comes back beyond its limit, and a cleared field gives back more than the usual one.
        constexpr int MaxIdleBullets = 10000;
        m_Pool->SetLimitAmount(MaxIdleBullets);
    }
    return instance;
}

std::shared_ptr<const BulletTemplate> BulletTemplates::Request(std::string_view name) {
    if (name.empty())
        return nullptr;
    const std::shared_ptr<BulletTemplate>& entry = EntryOf(name);
    auto& resources = InjectorFactory::Get<ResourcesManager>();
    // A name without a bundle still gets its entry, whose Root stays null.
    if (entry->m_Asset || entry->m_IsLoading || !resources.GetBundleName(name))
        return entry;
    entry->m_IsLoading = true;
    // The callback shares ownership of the entry, so it can be written to whenever the load ends.
    // The loading flag is set before the call, or a callback that ran within it would be
    // overruled.
    resources.LoadAssetAsync(name, TypeOf<Template>(), /*bResident=*/false, [entry](std::shared_ptr<Asset> asset) {
        entry->m_IsLoading = false;
        if (auto loaded = std::dynamic_pointer_cast<Template>(asset)) {
            entry->m_Asset = std::move(loaded);
            entry->m_HoldsBundle = true;
        }
    });
    return entry;
}

std::shared_ptr<const BulletTemplate> BulletTemplates::Load(std::string_view name) {
    if (name.empty())
        return nullptr;
    const std::shared_ptr<BulletTemplate>& entry = EntryOf(name);
    // A failed load leaves the asset null, so the next call tries again.
    if (!entry->m_Asset)
        entry->m_Asset = LoadIfKnown<Template>(name);
    return entry->m_Asset ? entry : nullptr;
}

void BulletTemplates::Clear() {
    std::erase_if(m_ByName, [](const auto& named) {
        const BulletTemplate& entry = *named.second;
        // An entry that is still loading stays listed. Its callback may yet take a bundle
        // reference, which a later Clear must find to give back.
        if (entry.m_IsLoading)
            return false;
        if (entry.m_HoldsBundle)
            InjectorFactory::Get<ResourcesManager>().UnloadViewConstBundle(entry.m_Name, /*isUnloadResident=*/false,
                                                                           /*bDependencies=*/true);
        return true;
    });
}

const std::shared_ptr<BulletTemplate>& BulletTemplates::EntryOf(std::string_view name) {
    std::shared_ptr<BulletTemplate>& entry = ValueAt(m_ByName, name);
    if (!entry)
        entry = std::make_shared<BulletTemplate>(name);
    return entry;
}
