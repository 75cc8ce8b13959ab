/*
 * Runs one shot from its data row. `InitConfig` must come first, since it sets the row and asks
 * for the templates; `Shot` then resets the counters, and in each rendered frame `Emit` counts
 * down a delay and fires volleys until the row's number of bullets is out. A kind supplies
 * `EmitVolley` and `NextDelay`, and can build on `GetBullet`, `MotionAt` and `ShotBullet`, where
 * the count goes up.
 */
#include "combat/patterns/ZorBaseShot.h"

#include "battle/entities/Entity.h"
#include "combat/bullets/BulletManager.h"
#include "combat/bullets/BulletTemplates.h"
#include "combat/patterns/EntityBullet.h"
#include "combat/patterns/ZorShotCtrl.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "framework/core/InjectorFactory.h"
#include "framework/timers/TimersManager.h"
#include "tables/lookups/ShotLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// Keeps what it holds when that has arrived and the name is the same.
void Hold(std::shared_ptr<const BulletTemplate>& held, std::string_view name) {
    if (!held || !held->Root() || held->Name() != name)
        held = InjectorFactory::Get<BulletManager>().Templates().Request(name);
}

} // namespace

void ZorBaseShot::Describe(TypeBuilder<ZorBaseShot>& type) {
    type.Base<View>()
        .Field("m_accelerationTurn", &ZorBaseShot::m_accelerationTurn)
        .Field("m_usePauseAndResume", &ZorBaseShot::m_usePauseAndResume)
        .Field("m_pauseTime", &ZorBaseShot::m_pauseTime)
        .Field("m_resumeTime", &ZorBaseShot::m_resumeTime);
}

void ZorBaseShot::InitConfig(const SkillBulletBaseBusinessData& data, Entity* owner) {
    m_Data = &data;
    m_Owner = owner;
    // Kept apart from the owner, so bullets fired after it is gone still have a side.
    m_Side = owner ? owner->GetEntityType() : EntityType::Unknown;
    Hold(m_bulletTemplate, data.Bullet);
    Hold(m_HitResTemplate, data.HitWall);
}

void ZorBaseShot::Shot() {
    // Without a row the base check is called directly, because a kind's override may read
    // `m_Data`, which is still null.
    if (const char* refusal = m_Data ? Refusal() : ZorBaseShot::Refusal())
        return ZorDebugLog::LogWarning(GetObject().Name() + refusal, this);
    if (m_shooting)
        return;
    m_shooting = true;
    m_nowIndex = 0;
    m_delayTimer = 0;
    OnShotStarted();
}

const char* ZorBaseShot::Refusal() const {
    const bool isSet = m_Data && m_Data->BulletNum >= 1 && m_Data->BulletSpeed > 0;
    return isSet ? nullptr : " Cannot shot because BulletNum or BulletSpeed is not set.";
}

void ZorBaseShot::FinishedShot() {
    // Cleared before the event, so a listener can start the shot again at once.
    m_shooting = false;
    m_shotFinishedCallbackEvents();
}

void ZorBaseShot::SetShotCtrl(ZorShotCtrl* shotCtrl) {
    m_shotCtrl = shotCtrl;
}

ZorShotCtrl* ZorBaseShot::shotCtrl() {
    if (!m_shotCtrl)
        m_shotCtrl = GetObject().GetComponentInParent<ZorShotCtrl>();
    return m_shotCtrl.Get();
}

void ZorBaseShot::SetTarget(Entity* target) {
    m_Target = target;
}

Entity* ZorBaseShot::Target() const {
    return m_Target.Get();
}

bool ZorBaseShot::HasBulletsLeft() const {
    return m_nowIndex < m_Data->BulletNum;
}

void ZorBaseShot::OnFrame(float) {
    if (m_shooting)
        Emit();
}

void ZorBaseShot::Emit() {
    // With a delay of 0.1 and frames of 0.03 the timer runs 0.07, 0.04, 0.01, -0.02, so the volley
    // leaves in the fourth frame. The 0.02 over isn't carried on, as `NextDelay` sets the timer
    // afresh.
    if (m_delayTimer >= 0) {
        if (Time::TimeScale() > 0) // the framework's clock runs on while the game is paused
            m_delayTimer -= InjectorFactory::Get<TimersManager>().deltaTime();
        if (m_delayTimer >= 0)
            return;
    }
    int before = 0;
    do {
        before = m_nowIndex;
        // The timer stays at or below zero here, so the next frame tries again without a new
        // delay.
        if (!EmitVolley())
            return;
        FiredShot();
        if (!m_shooting)
            return;
        if (!HasBulletsLeft())
            return FinishedShot();
        // A delay of zero keeps the loop going, which lets several volleys out in one frame.
        m_delayTimer = NextDelay();
    } while (m_delayTimer <= 0 && m_nowIndex > before); // a volley that got no bullet waits for the next frame
}

ZorBullet* ZorBaseShot::GetBullet() {
    Transform* instance = m_bulletTemplate ? m_bulletTemplate->Spawn(GetTransform().Position()) : nullptr;
    if (!instance) {
        Log::Warning("Cannot generate a bullet because BulletPrefab is not set.", this);
        return nullptr;
    }
    if (m_Data->BulletSize != 1)
        instance->SetLocalScale(instance->LocalScale() * m_Data->BulletSize);
    ZorBullet* bullet = instance->GetComponent<ZorBullet>();
    if (!bullet)
        bullet = &instance->GetObject().AddComponent<EntityBullet>();
    // Has to come before `ZorBullet::Shot`, which asserts that the bullet is listed.
    bullet->Enlist(m_Owner.Get(), m_Side);
    return bullet;
}

ZorMotion ZorBaseShot::MotionAt(float angle) const {
    ZorMotion motion;
    motion.Speed = static_cast<float>(m_Data->BulletSpeed);
    motion.Angle = angle;
    motion.AccelSpeed = m_Data->AccelerationSpeed;
    motion.AccelTurn = m_accelerationTurn;
    motion.AutoReleaseTime = m_Data->Time * GameConst::MilliValue;
    // Zero or less means no upper limit. The lower one takes any value but zero, so -3 lets a
    // braking bullet run backwards at up to 3.
    if (m_Data->UseMaxSpeed > 0)
        motion.MaxSpeed = m_Data->UseMaxSpeed;
    if (m_Data->UseMinSpeed != 0)
        motion.MinSpeed = m_Data->UseMinSpeed;
    if (m_usePauseAndResume) {
        motion.PauseTime = m_pauseTime;
        motion.ResumeTime = m_resumeTime;
    }
    return motion;
}

ZorMotion ZorBaseShot::HomingMotionAt(float angle, float angleSpeed, float time) const {
    ZorMotion motion = MotionAt(angle);
    // Without a target `HomingTime` stays 0, so the bullet turns as its motion otherwise says.
    if (const Entity* target = Target()) {
        motion.HomingTarget = &target->GetTransform();
        motion.HomingAngleSpeed = angleSpeed;
        motion.HomingTime = time;
    }
    return motion;
}

void ZorBaseShot::ShotBullet(ZorBullet& bullet, const ZorMotion& motion, const ZorAlert& alert) {
    ++m_nowIndex;
    // The base yaw is read for each bullet, so when `m_inheritAngle` is set, turning the
    // controller during the shot also turns the bullets still to come.
    bullet.Shot(*this, motion, BaseAngle(), alert);
    ZorBullet::PlaySound(m_Data->FireSound);
}

bool ZorBaseShot::Fire(const ZorMotion& motion, const ZorAlert& alert) {
    ZorBullet* bullet = GetBullet();
    if (bullet)
        ShotBullet(*bullet, motion, alert);
    return bullet != nullptr;
}

float ZorBaseShot::BaseAngle() {
    const ZorShotCtrl* controller = shotCtrl();
    if (!controller || !controller->m_inheritAngle)
        return 0;
    return ZorTransformExtention::Yaw(controller->GetTransform().Rotation());
}
