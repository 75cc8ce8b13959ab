#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Animator;
class Text;
} // namespace Engine

/// The scene "animation": buttons set the flags and triggers of a tank's animator, and a caption tells its state.
class AnimationDemo : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<AnimationDemo>& type);

    void SwitchFlag(std::string_view name);

private:
    void OnLateFrame(float deltaTime) override;

    Engine::Handle<Engine::Animator> m_Tank;
    Engine::Handle<Engine::Text> m_Caption;
};
