/*
 * Holds orders for child bullets in reusable slots until their delay is over and their pooled
 * instance has arrived. Order fills a slot, Spawn asks the pool for the instance, and Start frees
 * the slot and sets the bullet going. Dropping an order clears its Data but leaves its slot taken,
 * because a callback that still names the slot would otherwise start whatever order took it next.
 */
#include "combat/bullets/ChildBullets.h"

#include "battle/entities/Entity.h"
#include "combat/bullets/BulletManager.h"
#include "combat/bullets/SkillBullets.h"
#include "engine/core/Assert.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/timers/TimersManager.h"
#include "framework/util/LoggerHelper.h"
#include "framework/util/ScopeExit.h"
#include "tables/lookups/BulletLookups.h"

using namespace Engine;
using namespace LumoFramework;

void ChildBullets::Order(const SkillBulletCommonBusinessData& data, const BulletOrigin& origin, float delay) {
    if (IsFieldFull(data))
        return;
    if (m_FreeSlots.empty()) {
        m_FreeSlots.push_back(m_Slots.size());
        m_Slots.emplace_back();
    }
    const std::size_t slot = m_FreeSlots.back();
    m_FreeSlots.pop_back();
    m_Slots[slot] = {&data, origin};
    const Action spawn(&m_Manager, [this, slot] { Spawn(slot); });
    // While another child is starting, an order without delay waits for the smallest positive time
    // instead of running here, so a row that is its own child can't recurse without end.
    if (delay > 0)
        TimersManager::Delay(delay, spawn);
    else if (m_IsStarting)
        TimersManager::Delay(std::numeric_limits<float>::min(), spawn, TIME::DELTA_TIME);
    else
        Spawn(slot);
}

bool ChildBullets::IsFieldFull(const SkillBulletCommonBusinessData& data) {
    constexpr std::size_t MostBullets = 1000;
    // Taken slots count as bullets to come: 12 slots with 4 free are 8 waiting, and with 992
    // bullets about the field is full.
    const std::size_t waiting = m_Slots.size() - m_FreeSlots.size();
    if (waiting + static_cast<std::size_t>(m_Manager.SkillBulletCount()) < MostBullets)
        return false;
    if (!std::exchange(m_WasFull, true))
        LoggerHelper::ErrorFormat("{0} skill bullets are about: child bullets such as {1} don't come", MostBullets,
                                  data.ID);
    return true;
}

void ChildBullets::OnEnterNextLevel() {
    for (Pending& order : m_Slots)
        if (order.Data && order.Data->OrRemoved == 1)
            order.Data = nullptr;
}

void ChildBullets::DropAll() {
    for (Pending& order : m_Slots)
        order.Data = nullptr;
    m_WasFull = false;
}

void ChildBullets::Spawn(std::size_t slot) {
    // Dropped during its delay: no instance was asked for, so Start won't run and the slot is
    // freed here.
    if (!m_Slots[slot].Data)
        return m_FreeSlots.push_back(slot);
    SpawnFromPool({.Name = m_Slots[slot].Data->BulletRes},
                  {&m_Manager, [this, slot](Transform* instance) { Start(slot, instance); }});
}

void ChildBullets::Start(std::size_t slot, Transform* instance) {
    TARN_ASSERT(std::ranges::find(m_FreeSlots, slot) == m_FreeSlots.end(), slot); // an order arrives once
    m_FreeSlots.push_back(slot);
    if (!instance)
        return;
    const Pending order = m_Slots[slot]; // a copy: the child may order children as it starts
    // Dropped while its instance was on the way, which therefore goes back to the pool.
    if (!order.Data)
        return Post<DespawnToPoolSignal>(instance);
    const ScopeExit started([this, outer = std::exchange(m_IsStarting, true)] { m_IsStarting = outer; });
    SkillBullets::Start(*instance, order.Data->Type, *order.Data, order.Origin);
}
