#pragma once

#include "battle/entities/EntityType.h"
#include "combat/bullets/Flight.h"
#include "combat/bullets/LiveList.h"
#include "framework/ui/View.h"

class Entity;
class ZorBaseShot;
struct SkillBulletBaseBusinessData;

/// How a pattern bullet moves. Angles are headings (`ZorUtil`), rates are per second, times are seconds since the shot.
struct ZorMotion {
    float Speed = 0;
    float Angle = 0;
    float AccelSpeed = 0;
    float AccelTurn = 0;
    float MaxSpeed = std::numeric_limits<float>::infinity();
    float MinSpeed = -std::numeric_limits<float>::infinity();
    /// 0 or less: it flies until something stops it.
    float AutoReleaseTime = 0;
    /// It stands still between these two; never when they aren't in this order.
    float PauseTime = 0, ResumeTime = 0;

    /// For how long it homes, which it does instead of any other turning.
    float HomingTime = 0;
    float HomingAngleSpeed = 0;
    Engine::LifeHandle<Engine::Transform> HomingTarget;

    bool SinWave = false;
    bool SinWaveInverse = false;
    /// In hundredths of a radian for each sixtieth of a second.
    float SinWaveSpeed = 0;
    /// From one side of the swing to the other.
    float SinWaveRangeSize = 0;

    /// Along the bullet's own up.
    float FallSpeed = 0;
    float AccelYSpeed = 0;
};

/// The marker of a bullet that falls.
struct ZorAlert {
    /// Empty for none.
    std::string_view Resource;
    float Scale = 1;
    /// How far along the bullet's heading it lies.
    float Distance = 0;
};

/// A bullet of a pattern, as far as it only moves; `EntityBullet` makes it a weapon. `BulletManager` steps it.
class ZorBullet : public LumoFramework::View, public LiveListMember {
public:
    /// For one that has just come from its pool: lists it, until `Release`.
    void Enlist(Entity* owner, EntityType side);
    /// Sends it off, with headings that count from the yaw `baseAngle`. Does nothing while it flies.
    void Shot(const ZorBaseShot& parentBaseShot, const ZorMotion& motion, float baseAngle, const ZorAlert& alert);
    /// One fixed step.
    void UpdateBullet(float deltaTime);
    void UpdateMove(float deltaTime);
    /// Asks for the memory of what its next step reads.
    virtual void PrefetchParts() const;
    /// Back to its pool; a second call does nothing.
    void Release();
    static void PlaySound(std::string_view sound);

    bool shooting() const { return m_shooting; }
    /// Null once it is despawned.
    Entity* Owner() const;
    /// The caster's camp, which outlasts the caster.
    EntityType Side() const { return m_Side; }
    float Speed() const { return m_Motion.Speed; }

protected:
    void OnDisable() override;

    virtual void OnShot(const ZorBaseShot& /*shot*/, const ZorAlert& /*alert*/) {}
    /// After each step's move, unless that ended it.
    virtual void OnUpdate(float /*deltaTime*/) {}
    virtual void OnRelease() {}

    Flight ThisFlight() const { return Flight(m_Flight); }

    /// The row that it was shot with; the shot itself may serve another by now.
    const SkillBulletBaseBusinessData* m_Data = nullptr;

private:
    /// The bullet's yaw after this step; none when it stays.
    std::optional<float> NextYaw(float deltaTime);
    void EndFlight();

    bool m_shooting = false;
    bool m_IsEnlisted = false;
    EntityType m_Side = EntityType::Unknown;
    std::uint32_t m_Flight = 0;
    float m_selfTimeCount = 0;
    /// The wave's phase, in sixtieths of a second.
    float m_selfFrameCnt = 0;
    float m_homingTimer = 0;
    float m_baseAngle = 0;
    ZorMotion m_Motion;
    Engine::LifeHandle<Entity> m_Owner;
};
