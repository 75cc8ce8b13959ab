/*
 * Fires shots from a turning gun, lets them rebound from walls and lights lamps that they touch.
 * ContactsDemo makes the shots from a template, each BouncingShot then steers itself, and
 * ContactLamp hears of touches through a ContactListener. Gun and shots move in fixed steps; the
 * lamps fade by frames.
 */
#include "app/demos/ContactsDemo.h"

#include "engine/core/Describe.h"
#include "engine/physics/ContactListener.h"

using namespace Engine;

void ContactsDemo::Describe(TypeBuilder<ContactsDemo>& type) {
    type.Base<Component>().Field("Shot", &ContactsDemo::m_Shot).Field("Count", &ContactsDemo::m_Count);
}

void ContactsDemo::OnFixedStep(float deltaTime) {
    constexpr float DegreesPerSecond = 410;
    // One shot leaves at each step until the count is used up, and then the gun stops turning too.
    if (m_Count <= 0)
        return;
    --m_Count;
    Transform& gun = GetTransform();
    gun.SetRotation(AngleAxis(DegreesPerSecond * deltaTime, AxisUp) * gun.Rotation());
    m_Shot->Instantiate(gun.TransformPoint({0, 0.25f, 0.8f}), gun.Rotation());
}

void BouncingShot::Describe(TypeBuilder<BouncingShot>& type) {
    type.Base<Component>().Field("Speed", &BouncingShot::m_Speed);
}

void BouncingShot::OnFixedStep(float deltaTime) {
    constexpr LayerMask Walls = Layers::Bit(Layers::Wall) | Layers::Bit(Layers::Edge);
    Transform& transform = GetTransform();
    const Vec3 forward = transform.Forward();
    const float way = m_Speed * deltaTime;
    // Not turned with the shot, so that a rebound can't swing a corner of it into the wall.
    const Convex box = Convex::Box(transform.Position(), Vec3(0.12f));

    std::array<RaycastHit, 8> hits;
    // Looks two steps ahead but moves one: at speed 10 and a step of 0.02 seconds it moves 0.2 and
    // looks 0.4 ahead.
    const int count = Physics::CastAll(box, forward, hits, 2 * way, Walls);
    if (count == 0)
        return transform.SetPosition(transform.Position() + forward * way);
    // The order of the hits is not relied on. The shot only turns in this step and moves on in a
    // later one.
    const RaycastHit nearest = std::ranges::min(std::span(hits).first(count), {}, &RaycastHit::Distance);
    transform.SetForward(glm::reflect(forward, nearest.Normal));
}

void ContactLamp::Describe(TypeBuilder<ContactLamp>& type) {
    type.Base<Component>()
        .Field("Glass", &ContactLamp::m_Glass)
        .Field("Dark", &ContactLamp::m_Dark)
        .Field("Lit", &ContactLamp::m_Lit);
}

void ContactLamp::OnAwake() {
    auto& contacts = GetObject().GetOrAddComponent<ContactListener>();
    contacts.Began.Add({this, &ContactLamp::OnTouch});
    contacts.Stayed.Add({this, &ContactLamp::OnTouch});
}

void ContactLamp::OnTouch(Collider& other) {
    if (other.GetObject().Layer() == Layers::Bullet)
        m_Brightness = 1;
}

void ContactLamp::OnFrame(float deltaTime) {
    constexpr float FadeSeconds = 0.25f;
    m_Glass->SetColor(Lerp(m_Dark, m_Lit, m_Brightness));
    // Lowered after the colour is set, so a touch shows at full brightness first.
    m_Brightness = std::max(m_Brightness - deltaTime / FadeSeconds, 0.0f);
}
