#pragma once

#include "combat/patterns/ZorBullet.h"
#include "engine/core/Event.h"

class BulletTemplate;
class ZorShotCtrl;

/// One shot of a pattern: once started it emits its row's bullets, volley by volley, in the rendered frames. A kind
/// (ZorShots.h) says where the bullets of a volley go. The public fields are the template's.
class ZorBaseShot : public LumoFramework::View {
public:
    static void Describe(Engine::TypeBuilder<ZorBaseShot>& type);

    /// `data` must be a row of the kind's own table. Has the row's templates loaded in the background.
    void InitConfig(const SkillBulletBaseBusinessData& data, Entity* owner);
    /// Starts it, unless it is shooting. Warns when the row lacks a number that the kind needs.
    void Shot();
    void FiredShot() { m_shotFiredCallbackEvents(); }
    void FinishedShot();

    void SetShotCtrl(ZorShotCtrl* shotCtrl);
    /// The one that was set, else the nearest above it.
    ZorShotCtrl* shotCtrl();
    void SetTarget(Entity* target);
    bool shooting() const { return m_shooting; }
    /// Null before `InitConfig`.
    const SkillBulletBaseBusinessData* Data() const { return m_Data; }
    /// Null when the row names none.
    const std::shared_ptr<const BulletTemplate>& HitEffectTemplate() const { return m_HitResTemplate; }

    /// Degrees a second, counted like headings.
    float m_accelerationTurn = 0;
    /// The pattern's bullets stand still between these two times, in seconds since each was fired.
    bool m_usePauseAndResume = false;
    float m_pauseTime = 0;
    float m_resumeTime = 0;
    /// After each volley, and after the last or when it is stopped.
    Engine::Event<> m_shotFiredCallbackEvents, m_shotFinishedCallbackEvents;

protected:
    void OnDisable() override { m_shooting = false; }

    /// The end of the warning when the row won't do; else null.
    virtual const char* Refusal() const;
    virtual void OnShotStarted() {}
    /// False when it doesn't count as a volley; nothing more happens in this frame then.
    virtual bool EmitVolley() = 0;
    /// Seconds until the next volley.
    virtual float NextDelay() const = 0;
    /// One rendered frame while it is shooting.
    virtual void Emit();

    /// A listed bullet at the shot's place; null, with a warning, until the template has loaded.
    ZorBullet* GetBullet();
    /// What the row and the template say, at that heading.
    ZorMotion MotionAt(float angle) const;
    /// A motion at that angle that homes on the target if there is one.
    ZorMotion HomingMotionAt(float angle, float angleSpeed, float time) const;
    /// Fires it, and counts it in `m_nowIndex`.
    void ShotBullet(ZorBullet& bullet, const ZorMotion& motion, const ZorAlert& alert = {});
    /// `GetBullet` and `ShotBullet`; false when there was no bullet.
    bool Fire(const ZorMotion& motion, const ZorAlert& alert = {});
    bool HasBulletsLeft() const;
    Entity* Target() const;

    /// The bullets fired since the start.
    int m_nowIndex = 0;

private:
    void OnFrame(float deltaTime) final;
    /// The yaw that headings count from.
    float BaseAngle();

    const SkillBulletBaseBusinessData* m_Data = nullptr;
    std::shared_ptr<const BulletTemplate> m_bulletTemplate, m_HitResTemplate;
    Engine::LifeHandle<Entity> m_Owner, m_Target;
    EntityType m_Side = EntityType::Unknown;
    Engine::Handle<ZorShotCtrl> m_shotCtrl;
    bool m_shooting = false;
    /// Seconds until the next volley.
    float m_delayTimer = 0;
};
