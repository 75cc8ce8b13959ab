/*
 * Emits particles, moves them and draws each as a textured square. Play switches the animation on;
 * from then on Animate ages and moves the particles, lets the emitter add new ones, and switches
 * itself off when nothing is emitting or alive. Draw builds the quads anew from m_Particles.
 * Positions and velocities are in world or local space depending on m_WorldSpace, and Move, Emit
 * and Draw must agree on that.
 */
#include "engine/effects/ParticleSystem.h"

#include "engine/core/Describe.h"
#include "engine/effects/Gradient.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"

#include <glm/ext/matrix_transform.hpp>

namespace Engine {

namespace {

constexpr float FullTurn = glm::two_pi<float>();

} // namespace

void ParticleSystem::Describe(TypeBuilder<ParticleSystem>& type) {
    using P = ParticleSystem;
    type.Base<Renderer>()
        .Field("Sprite", &P::m_Sprite)
        .Field("Duration", &P::m_Duration)
        .Field("Loop", &P::m_Loop)
        .Field("PlayOnEnable", &P::m_PlayOnEnable)
        .Field("Burst", &P::m_Burst)
        .Field("Rate", &P::m_Rate)
        .Field("MaxParticles", &P::m_MaxParticles)
        .Field("Lifetime", &P::m_Lifetime)
        .Field("Speed", &P::m_Speed)
        .Field("Size", &P::m_Size)
        .Field("EndSize", &P::m_EndSize)
        .Field("Colors", &P::m_Colors)
        .Field("Spread", &P::m_Spread)
        .Field("Radius", &P::m_Radius)
        .Field("Gravity", &P::m_Gravity)
        .Field("Drag", &P::m_Drag)
        .Field("Spin", &P::m_Spin)
        .Field("WorldSpace", &P::m_WorldSpace)
        .Field("Flat", &P::m_Flat)
        .Property("Time", &P::GetTime, &P::SetTime)
        .Property("IsPlaying", &P::IsPlaying)
        .Property("ParticleCount", &P::ParticleCount)
        .Method("Play", &P::Play)
        .Method("Stop", &P::Stop)
        .Method("Clear", &P::Clear);
}

void ParticleSystem::Play() {
    if (!IsActiveAndEnabled())
        return;
    m_Emitting = true;
    SetAnimated(true);
}

void ParticleSystem::Stop() {
    m_Emitting = false;
    // Back to the beginning, with the burst due, so that the next Play starts a full round.
    SetTime(0);
}

void ParticleSystem::SetTime(float seconds) {
    m_Time = seconds > 0 ? seconds : 0;
    m_BurstDue = m_Time == 0;
    m_Owed = 0;
}

void ParticleSystem::OnAwake() {
    // Spread out, since neighbouring seeds would begin with neighbouring numbers.
    static std::uint32_t made = 0;
    m_Chance.seed(++made * 2654435761u);
}

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    if (m_PlayOnEnable)
        Play();
}

void ParticleSystem::OnDisable() {
    Renderer::OnDisable();
    SetAnimated(false);
    Stop();
    Clear();
}

void ParticleSystem::Animate(float deltaTime) {
    // Moving comes before emitting, so new particles are first drawn at age 0 in the place where
    // they began.
    Move(deltaTime);
    if (m_Emitting)
        RunEmitter(deltaTime);
    SetAnimated(IsPlaying());
}

void ParticleSystem::Move(float deltaTime) {
    const Vec3 down = m_WorldSpace ? -AxisUp : GetTransform().InverseTransformDirection(-AxisUp);
    const Vec3 fall = down * m_Gravity * deltaTime;
    // An exponential makes the loss independent of the frame rate: two steps of 0.1 seconds keep
    // as much speed as one of 0.2.
    const float kept = std::exp(-m_Drag * deltaTime);
    for (Particle& particle : m_Particles) {
        particle.Age += deltaTime;
        particle.Velocity = particle.Velocity * kept + fall;
        particle.Position += particle.Velocity * deltaTime;
    }
    std::erase_if(m_Particles, [](const Particle& particle) { return particle.Age >= particle.Life; });
}

void ParticleSystem::RunEmitter(float deltaTime) {
    if (std::exchange(m_BurstDue, false))
        Emit(m_Burst);
    // The stream carries its fraction over: a rate of 10 and a frame of 0.25 seconds owe 2.5, so 2
    // are emitted and 0.5 stays, and the next such frame emits 3. Without a loop, only the time
    // left in the round counts.
    m_Owed += m_Rate * (m_Loop ? deltaTime : std::min(deltaTime, m_Duration - m_Time));
    const float due = std::floor(m_Owed);
    m_Owed -= due;
    // The upper bound keeps the conversion to int in range after a very long frame.
    Emit(static_cast<int>(std::clamp(due, 0.0f, 1e6f)));

    m_Time += deltaTime;
    if (m_Time < m_Duration)
        return;
    if (!m_Loop)
        return Stop();
    // The overshoot goes into the next round: 1.125 seconds of a round of 1 leave 0.125.
    m_Time = m_Duration > 0 ? std::fmod(m_Time, m_Duration) : 0;
    // With a duration of 0 a frame without time ends a round too, and would otherwise bring a new
    // burst each time.
    m_BurstDue = deltaTime > 0;
}

void ParticleSystem::Emit(int count) {
    const Mat4 space = m_WorldSpace ? GetTransform().LocalToWorld() : Mat4(1);
    // Heights drawn evenly between the cosine of the spread and 1 cover the sphere evenly, without
    // crowding at the pole. A spread of 180 gives -1 to 1, and 90 gives 0 to 1, the upper half.
    const float lowest = std::cos(glm::radians(m_Spread)), spin = glm::radians(m_Spin);
    for (; count > 0 && ParticleCount() < m_MaxParticles; --count) {
        const float height = Between({lowest, 1}), around = Between({0, FullTurn});
        const float out = std::sqrt(std::max(1 - height * height, 0.0f));
        // The 0 as fourth component leaves out the object's position but keeps its rotation and
        // scale, so speed and radius grow with it.
        const Vec3 way = space * Vec4(out * std::cos(around), height, out * std::sin(around), 0);
        m_Particles.push_back({.Position = Vec3(space[3]) + way * Between({0, m_Radius}),
                               .Velocity = way * Between(m_Speed),
                               .Age = 0,
                               .Life = Between(m_Lifetime),
                               .Size = Between(m_Size),
                               .Angle = spin != 0 ? Between({0, FullTurn}) : 0,
                               .Spin = Between({-spin, spin})});
    }
}

float ParticleSystem::Between(Vec2 range) {
    return range.x +
           (range.y - range.x) * (static_cast<float>(m_Chance()) / static_cast<float>(std::minstd_rand::max()));
}

void ParticleSystem::Draw(DrawList& list) {
    if (m_Particles.empty())
        return;
    const Transform &own = GetTransform(), &eye = list.GetCamera()->GetTransform();
    const float halfScale = glm::length(own.LocalToWorld()[0]) / 2;
    const Vec3 origin = own.Position(), right = m_Flat ? AxisRight : eye.Right(), up = m_Flat ? AxisForward : eye.Up();
    Texture* texture = m_Sprite || !GetMaterial() ? m_Sprite.get() : GetMaterial()->GetTexture().get();

    m_Geometry.Clear();
    for (const Particle& particle : m_Particles) {
        // A particle with a life of 0 is still drawn once, as at its end, before Move removes it.
        const float share = particle.Life > 0 ? particle.Age / particle.Life : 1;
        const float half = particle.Size * glm::mix(1.0f, m_EndSize, share) * halfScale;
        const Vec3 center = m_WorldSpace ? particle.Position : own.TransformPoint(particle.Position);
        // A corner lies about 1.41 halves from the center, so a radius of 2 covers the square at
        // any angle. Sizes may be negative, hence std::abs.
        if (!list.Sees(center, 2 * std::abs(half)))
            continue;
        const float angle = particle.Angle + particle.Spin * particle.Age, cos = std::cos(angle) * half,
                    sin = std::sin(angle) * half;
        // Both axes of the square, turned by the angle; half its width is already in cos and sin.
        const Vec3 at = center - origin, x = right * cos + up * sin, y = up * cos - right * sin;
        const Color color = GradientAt(m_Colors, share);
        const Vertex corners[] = {{at - x - y, color, {0, 0}},
                                  {at - x + y, color, {0, 1}},
                                  {at + x + y, color, {1, 1}},
                                  {at + x - y, color, {1, 0}}};
        m_Geometry.AddQuad(corners, texture, GetMaterial());
    }
    DrawFlat(list, m_Geometry, glm::translate(Mat4(1), origin));
}

} // namespace Engine
