/*
 * Takes one pooled bullet from its listing to its return. `Enlist` puts it on the manager's list,
 * `Shot` copies its motion and turns it, `UpdateBullet` moves it and then lets the subclass act,
 * and `Release` or `OnDisable` ends the flight. Headings run against the engine's yaw, which is
 * why angles are subtracted or negated here.
 */
#include "combat/patterns/ZorBullet.h"

#include "battle/entities/Entity.h"
#include "combat/bullets/BulletManager.h"
#include "combat/patterns/ZorBaseShot.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "combat/patterns/ZorUtil.h"
#include "engine/core/Assert.h"
#include "engine/core/Time.h"
#include "framework/commands/CommandChannel.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/sound/SoundSignals.h"
#include "framework/timers/TimersManager.h"

using namespace Engine;
using namespace LumoFramework;

void ZorBullet::Enlist(Entity* owner, EntityType side) {
    TARN_ASSERT(!m_IsEnlisted && !m_shooting, this);
    m_Owner = owner;
    m_Side = side;
    m_IsEnlisted = true;
    InjectorFactory::Get<BulletManager>().AddZorBullet(*this);
}

void ZorBullet::Shot(const ZorBaseShot& parentBaseShot, const ZorMotion& motion, float baseAngle,
                     const ZorAlert& alert) {
    if (m_shooting)
        return;
    TARN_ASSERT(m_IsEnlisted, this); // or nobody would step it
    TARN_ASSERT(IsFinite({motion.Speed, motion.FallSpeed, motion.AccelYSpeed}), motion.Speed, motion.FallSpeed,
                motion.AccelYSpeed, this);
    m_shooting = true;
    // The number changes at the start and at the end of a flight, so a `Flight` taken earlier can
    // tell that it is over even if the object is flying again.
    ++m_Flight;
    m_Data = parentBaseShot.Data();
    m_Motion = motion;
    m_baseAngle = baseAngle;
    m_homingTimer = m_selfFrameCnt = m_selfTimeCount = 0;
    // A base of 90 and a heading of 30 give a yaw of 60.
    ZorTransformExtention::SetEulerAnglesY(GetTransform(), baseAngle - motion.Angle);
    OnShot(parentBaseShot, alert);
}

void ZorBullet::UpdateBullet(float deltaTime) {
    UpdateMove(deltaTime);
    if (m_shooting)
        OnUpdate(deltaTime);
}

void ZorBullet::PrefetchParts() const {
    Prefetch(&GetTransform(), sizeof(Transform));
    Prefetch(&GetObject(), sizeof(SceneObject));
}

void ZorBullet::UpdateMove(float deltaTime) {
    if (!m_shooting)
        return;
    ZorMotion& motion = m_Motion;
    m_selfTimeCount += deltaTime;
    if (motion.AutoReleaseTime > 0 && IsTimeUp(motion.AutoReleaseTime - m_selfTimeCount))
        return Release();
    // Between the two times nothing moves or turns, and the speeds, the homing time and the wave
    // stand still too; only the time since the shot runs on.
    if (motion.PauseTime >= 0 && IsTimeUp(motion.PauseTime - m_selfTimeCount) &&
        !IsTimeUp(motion.ResumeTime - m_selfTimeCount))
        return;

    const std::optional<float> yaw = NextYaw(deltaTime);
    motion.Speed = std::max(std::min(motion.Speed + motion.AccelSpeed * deltaTime, motion.MaxSpeed), motion.MinSpeed);
    motion.FallSpeed += motion.AccelYSpeed * deltaTime;

    // It moves along the heading that it had before this step.
    Transform& self = GetTransform();
    const Quat rotation = self.Rotation();
    self.SetPosition(self.Position() + rotation * Vec3(0, motion.FallSpeed * deltaTime, motion.Speed * deltaTime));
    if (yaw)
        self.SetRotation(ZorTransformExtention::WithYaw(rotation, *yaw));
}

std::optional<float> ZorBullet::NextYaw(float deltaTime) {
    ZorMotion& motion = m_Motion;
    const auto yaw = [this] { return ZorTransformExtention::Yaw(GetTransform().Rotation()); };

    // While the homing time lasts, a lost target leaves the bullet flying straight on instead of
    // handing over to the other turning.
    if (!IsTimeUp(motion.HomingTime - m_homingTimer)) {
        m_homingTimer += deltaTime;
        const Transform* target = motion.HomingTarget.Get();
        if (!target || motion.HomingAngleSpeed <= 0)
            return std::nullopt;
        const float towards = ZorUtil::GetAngleFromTwoPosition(&GetTransform(), target);
        // At yaw -80 the heading is 80; towards 90 at 60 degrees a second, a step of 0.05 allows
        // 3, which gives heading 83 and yaw -83.
        return -MoveTowardsAngle(-yaw(), towards, motion.HomingAngleSpeed * deltaTime);
    }

    if (motion.SinWave) {
        motion.Angle += motion.AccelTurn * deltaTime;
        const float phase = motion.SinWaveSpeed * m_selfFrameCnt / 100;
        m_selfFrameCnt += InjectorFactory::Get<TimersManager>().deltaFrameCount();
        if (motion.SinWaveSpeed <= 0 || motion.SinWaveRangeSize <= 0)
            return std::nullopt;
        // With a range of 40, a speed of 5 and a count of 30 the phase is 1.5, so the swing is
        // about 20, close to its widest.
        const float swing = motion.SinWaveRangeSize * 0.5f * std::sin(phase);
        return m_baseAngle - (motion.Angle + (motion.SinWaveInverse ? -swing : swing));
    }

    if (motion.AccelTurn == 0)
        return std::nullopt;
    return yaw() - motion.AccelTurn * deltaTime;
}

void ZorBullet::Release() {
    if (!m_IsEnlisted && !m_shooting)
        return;
    // The flags are cleared before the despawn, so `OnDisable` doesn't end the flight a second
    // time.
    EndFlight();
    InjectorFactory::Get<ObjectPoolManager>().Despawn(&GetTransform());
}

void ZorBullet::OnDisable() {
    // Somebody else gave it to its pool, or destroyed it.
    if (m_IsEnlisted || m_shooting)
        EndFlight();
}

void ZorBullet::EndFlight() {
    m_shooting = m_IsEnlisted = false;
    ++m_Flight;
    OnRelease();
    // `Find` may give null, so a bullet disabled without a manager still ends its flight.
    if (auto* manager = InjectorFactory::Find<BulletManager>())
        manager->RemoveZorBullet(*this);
}

void ZorBullet::PlaySound(std::string_view sound) {
    if (!sound.empty())
        Post<PlaySFXSignal>(sound);
}

Entity* ZorBullet::Owner() const {
    return m_Owner.Get();
}
