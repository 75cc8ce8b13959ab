/*
 * Counts down in game time and then hands the object back to its pool. Enabling, a new duration
 * and `RestartDespawn` each set the due time afresh, disabling clears it, and `OnFrame` compares
 * it with the clock and calls `Despawn`.
 */
#include "combat/effects/AutoDespawnView.h"

#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "engine/effects/ParticleSystem.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"

using namespace Engine;
using namespace LumoFramework;

void AutoDespawnView::Describe(TypeBuilder<AutoDespawnView>& type) {
    type.Base<View>()
        .Field("m_Duration", &AutoDespawnView::m_Duration)
        .Method("SetDuration", &AutoDespawnView::SetDuration)
        .Method("SetOnDespawnCallback", &AutoDespawnView::SetOnDespawnCallback)
        .Method("RestartDespawn", &AutoDespawnView::RestartDespawn)
        .Method("InitParticles", &AutoDespawnView::InitParticles)
        .Method("Despawn", &AutoDespawnView::Despawn);
}

void AutoDespawnView::Attach(Transform& instance, float seconds) {
    // `SetDuration` starts the count itself, so this also works on an instance that is enabled
    // already.
    instance.GetObject().GetOrAddComponent<AutoDespawnView>().SetDuration(seconds);
}

void AutoDespawnView::AttachIfMissing(Transform& instance, float seconds) {
    if (!instance.GetComponent<AutoDespawnView>())
        Attach(instance, seconds);
}

void AutoDespawnView::OnEnable() {
    Schedule();
}

void AutoDespawnView::OnDisable() {
    m_DespawnTime.reset();
}

void AutoDespawnView::Schedule() {
    m_DespawnTime = Time::GameTime() + m_Duration;
}

void AutoDespawnView::SetDuration(float duration) {
    m_Duration = duration;
    Schedule();
}

void AutoDespawnView::RestartDespawn() {
    InitParticles();
    for (const Handle<ParticleSystem>& particles : m_Particles) {
        if (!particles)
            continue;
        particles->SetTime(0);
        particles->Play();
    }
    Schedule();
}

void AutoDespawnView::InitParticles() {
    // Gathers the particle systems once per component; children added later are not replayed.
    if (std::exchange(m_Init, true))
        return;
    std::vector<ParticleSystem*> found;
    GetObject().GetComponentsInChildren(found);
    m_Particles.assign(found.begin(), found.end());
}

void AutoDespawnView::OnFrame(float) {
    if (m_DespawnTime && IsTimeUp(*m_DespawnTime - Time::GameTime()))
        Despawn();
}

void AutoDespawnView::Despawn() {
    // Cleared first, so that later frames do not despawn the object again.
    m_DespawnTime.reset();
    // The callback is taken out before it runs, so one that it sets itself is kept for the next
    // despawn.
    std::exchange(m_OnDespawn, {})();
    Post<DespawnToPoolSignal>(&GetTransform());
}
