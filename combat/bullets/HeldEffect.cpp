/*
 * Asks the pool for an effect by signal and keeps the instance that arrives. A ticket of m_Request
 * travels with each request, and Despawn ends that epoch, so a late arrival is sent back instead
 * of taken.
 */
#include "combat/bullets/HeldEffect.h"

#include "combat/effects/AutoDespawnView.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"

using namespace Engine;
using namespace LumoFramework;

void HeldEffect::Spawn(std::string_view name, Vec3 position) {
    Request(name, position, std::nullopt);
}

void HeldEffect::SpawnMarker(std::string_view name, Vec3 position, float scale) {
    Request(name, position, scale);
}

void HeldEffect::Despawn() {
    m_Request.End();
    // Cleared so that the next use can ask again, even after a template that never came.
    m_IsPending = false;
    if (Transform* instance = std::exchange(m_Instance, nullptr).Get())
        Post<DespawnToPoolSignal>(instance);
}

void HeldEffect::Request(std::string_view name, Vec3 position, std::optional<float> markerScale) {
    if (name.empty() || m_IsPending)
        return;
    // Set before the signal is posted: should the effect arrive within the call, Take clears it,
    // and setting it afterwards would block later requests.
    m_IsPending = true;
    m_MarkerScale = markerScale;
    const auto arrive = [this, request = Ticket(&m_Request)](Transform* instance) {
        if (request)
            Take(instance);
        else if (instance)
            Post<DespawnToPoolSignal>(instance);
    };
    Post<SpawnFromPoolSignal>(name, nullptr, position, Quat(), arrive);
}

void HeldEffect::Take(Transform* instance) {
    constexpr float MarkerSeconds = 5;
    if (!instance) // it stays pending: a missing template is asked for once
        return;
    m_IsPending = false;
    m_Instance = instance;
    if (m_MarkerScale) {
        instance->SetLocalScale(instance->LocalScale() * *m_MarkerScale);
        AutoDespawnView::AttachIfMissing(*instance, MarkerSeconds);
    }
}
