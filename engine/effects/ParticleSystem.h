#pragma once

#include "engine/animation/Animated.h"
#include "engine/render/Renderer.h"

#include <random>

namespace Engine {

/// Throws out small sprites, in a burst or a stream, round its object's up axis. It runs on scaled time and has chance
/// of its own, so that no effect changes a battle's course. Disabled, it stops and loses its particles.
///
/// Its stored fields are its settings below, named without "m_". A pair is the range that each particle draws from.
class ParticleSystem : public Renderer, private Animated {
public:
    static void Describe(TypeBuilder<ParticleSystem>& type);

    /// Emits from the next frame on; one that had played through begins again. Does nothing while disabled.
    void Play();
    /// Emits no more; the particles live on.
    void Stop();
    void Clear() { m_Particles.clear(); }
    /// Seconds into its round. Setting 0 brings the burst again.
    float GetTime() const { return m_Time; }
    void SetTime(float seconds);

    /// Whether it emits, or has particles left.
    bool IsPlaying() const { return m_Emitting || !m_Particles.empty(); }
    int ParticleCount() const { return static_cast<int>(m_Particles.size()); }

protected:
    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Particle {
        Vec3 Position;
        Vec3 Velocity;
        float Age, Life, Size;
        /// In radians, and radians a second.
        float Angle, Spin;
    };

    void Animate(float deltaTime) override;
    void Move(float deltaTime);
    void RunEmitter(float deltaTime);
    void Emit(int count);
    float Between(Vec2 range);
    void Draw(DrawList& list) override;

    /// Null for plain squares.
    std::shared_ptr<Sprite> m_Sprite;
    /// The seconds of one round.
    float m_Duration = 1;
    bool m_Loop = false;
    bool m_PlayOnEnable = true;
    /// Particles at the beginning of each round.
    int m_Burst = 0;
    /// Particles a second.
    float m_Rate = 0;
    int m_MaxParticles = 256;
    /// In seconds.
    Vec2 m_Lifetime{0.5f, 0.8f};
    /// In units a second. Like the size and the radius, it grows with the object's scale.
    Vec2 m_Speed{1, 2};
    Vec2 m_Size{0.3f, 0.3f};
    /// The factor on the size at the end of a life.
    float m_EndSize = 1;
    /// Over a life.
    std::vector<Color> m_Colors;
    /// Degrees from the up axis within which they fly: 180 is all round.
    float m_Spread = 180;
    /// How far along its way a particle may begin.
    float m_Radius = 0;
    /// Downwards in the world, in units a second squared.
    float m_Gravity = 0;
    /// The speed falls to about a third in 1 / drag seconds.
    float m_Drag = 0;
    /// The fastest turning, in degrees a second. With any, they begin at a chance angle.
    float m_Spin = 0;
    /// Whether particles stay behind when the object moves, or go along.
    bool m_WorldSpace = true;
    /// Whether they lie level instead of facing the camera.
    bool m_Flat = false;

    bool m_Emitting = false;
    bool m_BurstDue = true;
    float m_Time = 0;
    /// The part of a particle that the stream owes.
    float m_Owed = 0;
    std::minstd_rand m_Chance;
    std::vector<Particle> m_Particles;
    Geometry m_Geometry;
};

} // namespace Engine
