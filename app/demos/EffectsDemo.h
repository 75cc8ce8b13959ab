#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Volume;
}

/// The scene "effects": particles, trails, a beam and a shield, with buttons for a blast, a hit flash and a darkening.
class EffectsDemo : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<EffectsDemo>& type);

    void Blast();
    void Flash();
    void SwitchDarkness();

private:
    void OnFrame(float deltaTime) override;

    Engine::Handle<Engine::SceneObject> m_Blast;
    Engine::Handle<Engine::SceneObject> m_Tank;
    Engine::Handle<Engine::Volume> m_Darkness;
    bool m_Dark = false;
    /// The tank's "_Power".
    float m_Flash = 0;
};
