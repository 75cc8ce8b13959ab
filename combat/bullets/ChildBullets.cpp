#include "combat/bullets/ChildBullets.h"

#include "battle/entities/Entity.h"
#include "combat/bullets/BulletManager.h"
#include "combat/bullets/SkillBullets.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/timers/TimersManager.h"
#include "tables/lookups/BulletLookups.h"

using namespace Engine;
using namespace LumoFramework;

void ChildBullets::Order(const SkillBulletCommonBusinessData& data, const BulletOrigin& origin, float delay) {
    if (m_FreeSlots.empty()) {
        m_FreeSlots.push_back(m_Slots.size());
        m_Slots.emplace_back();
    }
    const std::size_t slot = m_FreeSlots.back();
    m_FreeSlots.pop_back();
    m_Slots[slot] = {&data, origin, m_Manager.RemoveAllCount()};
    if (delay > 0)
        TimersManager::Delay(delay, {&m_Manager, [this, slot] { Spawn(slot); }});
    else
        Spawn(slot);
}

void ChildBullets::Spawn(std::size_t slot) {
    if (IsDropped(slot))
        return m_FreeSlots.push_back(slot);
    Post<SpawnFromPoolSignal>(m_Slots[slot].Data->BulletRes, nullptr, Vec3(), Quat(),
                              SpawnCallback(&m_Manager, [this, slot](Transform* instance) { Start(slot, instance); }));
}

void ChildBullets::Start(std::size_t slot, Transform* instance) {
    m_FreeSlots.push_back(slot);
    if (!instance)
        return;
    if (IsDropped(slot))
        return Post<DespawnToPoolSignal>(instance);
    const Pending order = m_Slots[slot]; // a copy: the child may order children as it starts
    SkillBullets::Start(*instance, order.Data->Type, *order.Data, order.Origin);
}

bool ChildBullets::IsDropped(std::size_t slot) const {
    return m_Slots[slot].RemoveAllCount != m_Manager.RemoveAllCount();
}
