#pragma once

#include "engine/core/Callback.h"
#include "framework/ui/View.h"

namespace Engine {
class ParticleSystem;
}

/// Returns its object to the pool some seconds of game time after each enabling.
class AutoDespawnView : public LumoFramework::View {
public:
    static void Describe(Engine::TypeBuilder<AutoDespawnView>& type);

    /// Has `instance` go back `seconds` from now, adding the component when it has none.
    static void Attach(Engine::Transform& instance, float seconds);
    /// Adds the component; an instance that has it already keeps its own duration.
    static void AttachIfMissing(Engine::Transform& instance, float seconds);

    /// Seconds. The count starts again, and later lives keep the value.
    void SetDuration(float duration);
    /// Runs at the next `Despawn` only.
    void SetOnDespawnCallback(const Engine::Action& callback) { m_OnDespawn = callback; }
    /// Plays the particles from their beginning, and starts the count again.
    void RestartDespawn();
    void InitParticles();
    void Despawn();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnFrame(float deltaTime) override;
    void Schedule();

    float m_Duration = 5;
    /// In game time; none while no despawn is pending.
    std::optional<double> m_DespawnTime;
    Engine::Action m_OnDespawn;
    std::vector<Engine::Handle<Engine::ParticleSystem>> m_Particles;
    bool m_Init = false;
};
