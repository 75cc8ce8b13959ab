/*
 * Holds the pending pool request and the instance that it brings. Both spawns go through `Request`
 * and differ only in how they prepare the arrival; `Despawn` gives up what is on its way and
 * returns what has come.
 */
#include "combat/effects/HeldEffect.h"

#include "combat/effects/AutoDespawnView.h"
#include "framework/pools/SpawnFromPool.h"

using namespace Engine;
using namespace LumoFramework;

void HeldEffect::Spawn(const PoolSpawn& effect) {
    Request(effect, [](Transform&) {});
}

void HeldEffect::SpawnMarker(std::string_view name, Vec3 position, float scale) {
    constexpr float MarkerSeconds = 5;
    Request({.Name = name, .Position = position}, [scale](Transform& marker) {
        marker.SetLocalScale(marker.LocalScale() * scale);
        AutoDespawnView::AttachIfMissing(marker, MarkerSeconds);
    });
}

Transform* HeldEffect::Get() const {
    return m_Instance.Get();
}

void HeldEffect::Despawn() {
    // Ending the epoch keeps a template that loads later from setting `m_Instance`, and clearing
    // the flag lets the next spawn ask again.
    m_Request.End();
    m_IsPending = false;
    ReturnToPool(m_Instance);
}

template <class Prepare>
void HeldEffect::Request(const PoolSpawn& effect, Prepare prepare) {
    if (effect.Name.empty() || std::exchange(m_IsPending, true))
        return;
    // Without its template it stays pending, which is asked for once.
    SpawnFromPool(effect, Ticket(&m_Request), [this, prepare](Transform& instance) {
        m_IsPending = false;
        m_Instance = &instance;
        prepare(instance);
    });
}
