#pragma once

#include "combat/bullets/BulletOrigin.h"
#include "combat/bullets/Flight.h"
#include "combat/bullets/LiveList.h"
#include "framework/ui/View.h"

namespace Engine {
class BoxCollider;
class Collider;
class TrailRenderer;
} // namespace Engine

class BulletManager;
struct SkillBulletCommonBusinessData;

/// What all kinds of skill bullet share: placement, life time, children, and the way back to the pool. `SkillBullets`
/// makes them. A new kind derives from this, and gets a line in `BulletTypeCS`.
///
/// A bullet's template needs no view, which is added, and no layer or tag. Of every kind it may have a `BoxCollider` on
/// its root (without a collider no other bullet can remove it), trail renderers, and a descendant with "shadow" in its
/// name, which is laid on the ground with its +z up. It points along +z. The root's scale is set to 1.
class SkillBulletBaseView : public LumoFramework::View, public LiveListMember {
public:
    /// The view class of a row's `Type`; null for an unknown one.
    static const Engine::Type* BulletTypeCS(int kind);
    /// The view that is in use on that object, or null. A template that serves several kinds collects a view of each.
    static SkillBulletBaseView* InUseOn(const Engine::SceneObject& object);
    /// The origin of a bullet without a parent. Caster and target may be null.
    static BulletOrigin OriginOf(int timeLineID, Entity* owner, const AttributeBaseData& attributes, Entity* target);

    /// Places and starts it. It may hit, and end, in here.
    void Init(const SkillBulletCommonBusinessData& data, const BulletOrigin& origin);
    void UpdateBullet(Entity* target, const AttributeBaseData& attributeBaseData);
    /// For when the bullet's time line is stopped: it ends if its row has `OrBreak`.
    void StopByInterrupt();
    /// Ends it; an interrupted one makes no children. A second call does nothing.
    void Despawn(bool interrupt);

    /// Orders every child of the row, for the same caster.
    void CreateNewBullet(const Remembered<Entity>& target);
    void ShakeCamera() const;
    static void PlaySound(std::string_view sound);
    /// For one second; `pos` is local to `parent`.
    static void HitEffect(std::string_view effect, Engine::Vec3 pos, Engine::Quat rotation = {},
                          Engine::Transform* parent = nullptr);
    void HitWallEffect() const;

    /// From `Init` until `Despawn`.
    bool HasInit() const { return m_HasInit; }
    /// Null while it isn't in use.
    const SkillBulletCommonBusinessData* CommonData() const { return m_CommonData; }
    // Null once they are despawned.
    Entity* Owner() const;
    Entity* Target() const;
    EntityType Side() const { return m_Origin.Side; }
    static BulletManager& BulletMgr();
    /// A level change ends it.
    bool OrRemove() const;
    /// Hostile bullets can end it.
    bool OrBeRemove() const;

protected:
    /// The values of the column `HitTargetKind`.
    enum TargetKind { MainHero = 0, Caster = 1, Friends = 2, Foes = 3, FoesButTarget = 4 };

    /// What a kind's row says about a hit.
    struct Hit {
        std::string_view Sound;
        /// Shown on the victim's centre.
        std::string_view CenterEffect{};
        int MoveId;
        int DamageId;
    };

    void OnAwake() override;

    /// False for a bullet that can't run, after logging why; it is then ended.
    virtual bool OnInit() = 0;
    virtual void OnFixedUpdate(float /*deltaTime*/) {}
    /// Also after an `OnInit` that failed.
    virtual void OnDespawn() {}

    Flight ThisFlight() const { return Flight(m_Flight); }
    bool IsHostile(EntityType other) const;
    /// Hostile, and open to attack.
    bool IsFairGame(const Entity& entity) const;
    /// Whether it is on the caster's root object.
    bool IsOnOwner(const Engine::Collider& collider) const;
    /// In place of what `found` held.
    void FindCandidates(int hitTargetKind, std::vector<Entity*>& found) const;
    /// False when it has a capsule that is switched off.
    static bool IsTouchable(const Entity& entity);
    /// Alive, touchable, and at most `radius` from `point` over the ground.
    static bool IsWithinJump(const Entity& entity, Engine::Vec3 point, float radius);
    /// To the bullet, over the ground; the first of equals, and null of none.
    Entity* NearestOf(const std::vector<Entity*>& entities) const;

    /// Sound, knock-back, shake, children and damage. Anything may have ended afterwards: see `Flight`.
    void DamageTarget(Entity& victim, const Hit& hit) { DamageTarget(victim, hit, m_Origin.Attributes); }
    void DamageTarget(Entity& victim, const Hit& hit, AttributeBaseData attributes);
    /// Counts a hit, and ends the bullet when `clearHitTimes` is above 0 and reached.
    void CountHit(int clearHitTimes);
    /// With 0 always, with a negative number never.
    bool HasHitsLeft(int clearHitTimes) const { return clearHitTimes == 0 || m_DamageCount < clearHitTimes; }
    /// Ends the bullet on that collider, if it is hostile and may be removed; false when nothing ended.
    bool RemoveHostileBullet(const Engine::Collider& other, bool showsWallEffect) const;

    const SkillBulletCommonBusinessData* m_CommonData = nullptr;
    BulletOrigin m_Origin;
    Engine::Handle<Engine::BoxCollider> m_BoxCollider;
    /// The hits of this use.
    int m_DamageCount = 0;

private:
    void OnFixedStep(float deltaTime) final;
    /// Counts a step for the two rules that make children by time.
    bool AreChildrenDue(float deltaTime);
    bool RollsChildren() const;
    void EnableTrails() { SetTrailsEnabled(true); }
    void SetTrailsEnabled(bool enabled);

    bool m_HasInit = false;
    std::uint32_t m_Flight = 0;
    /// Seconds left; 0 or less for no limit.
    float m_LifeTime = 0;
    float m_NewBulletTimer = 0;
    Engine::Handle<Engine::Transform> m_Shadow;
    std::vector<Engine::Handle<Engine::TrailRenderer>> m_TrailRenderer;
};
