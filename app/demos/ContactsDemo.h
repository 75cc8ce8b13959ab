#pragma once

#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Template.h"

/// The scene "contacts": a turning gun that fires until the yard is full of shots.
class ContactsDemo : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<ContactsDemo>& type);

private:
    void OnFixedStep(float deltaTime) override;

    std::shared_ptr<Engine::Template> m_Shot;
    /// The shots still to fire.
    int m_Count = 0;
};

/// Flies straight on, and rebounds from the walls that its box is about to meet.
class BouncingShot : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<BouncingShot>& type);

private:
    void OnFixedStep(float deltaTime) override;

    float m_Speed = 1;
};

/// Shines while a shot touches its trigger, then fades.
class ContactLamp : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<ContactLamp>& type);

private:
    void OnAwake() override;
    void OnFrame(float deltaTime) override;
    void OnTouch(Engine::Collider& other);

    Engine::Handle<Engine::Renderer> m_Glass;
    Engine::Color m_Dark;
    Engine::Color m_Lit;
    float m_Brightness = 0;
};
