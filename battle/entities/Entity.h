#pragma once

#include "battle/entities/EntityType.h"
#include "combat/attributes/AttributeBaseData.h"
#include "framework/ui/View.h"

namespace Engine {
class ActionTask;
class CapsuleCollider;
class Collider;
class PathAgent;
class PathSeeker;
class PathSmoother;
} // namespace Engine

class AbilitySystem;
class AnimatorControl;
class BuffSystem;
class EncircleRings;
class EntityHealth;
class EntityManager;
class HealthViewBase;
class SkillBulletType4View;
class SkillMoveSystem;
class SkillTimeLineSystem;
class ZorShotCtrl;
struct ActorBusinessData;
struct EntityLooks;

/// An actor of the battle, on a pooled scene object. `Init` begins a life and makes the combat systems; `Despawn` ends
/// it. Any hit or signal may despawn an entity: keep one by `LifeHandle`, and test `IsInPlay` after either. What walks
/// is a `WalkingEntity`.
///
/// What an actor's template holds (its root goes on the layer "Entity"):
/// - No entity component, unless it is a trap, rune, skill box or NPC. Path components and tree owners are added here.
/// - A `CapsuleCollider` on the root, for whatever is hit or touches. Tanks and attackable allies get the radius 0.39.
/// - Descendants, all optional: "Body" (the hull, turned along the way), "Rotate" (the turret: beside the hull, not in
///   it, since both get local rotations), "FirePoint" (where the line of fire begins), "MainBone" (squashed by hits),
///   "R" (scaled by skills), "TrackRoot" (carries the wheel trail, at scale 8).
/// - The anchors "Top" (health bar), "Center" (hits, death effect, rings) and "Bottom" (ground effects). They must be
///   empty: every child of theirs is given to the pool when the entity leaves.
/// - Mesh renderers that share one material, whose shader reads "_Power" and "_ToonColor"; tell parts apart by the
///   renderers' colours, because the end of a shield gives all of them the first one's material.
/// - An animator with the flags "move" and "dizzy" and the triggers "hit" (enemies), "die" and "idle" (tanks); a dead
///   tank lies as long as its clip "die" lasts.
/// - A rune's own `TreeOwner` starts when enabled and stops when disabled.
class Entity : public LumoFramework::View {
public:
    /// In units of "share of the way per second".
    static constexpr float DefaultRotateSpeed = 60;

    static void Describe(Engine::TypeBuilder<Entity>& type);

    Entity();
    ~Entity() override;

    /// The entity on that collider's object, or null. Costs no search.
    static Entity* Of(const Engine::Collider* collider);
    /// The component of exactly this kind on a spawned template, added when it is missing. An object has one entity
    /// component: adding one removes that of an earlier life, with the tree that it was given.
    template <std::derived_from<Entity> Kind>
    static Kind& TakeOrAdd(Engine::Transform& spawned) {
        return static_cast<Kind&>(TakeOrAdd(spawned, Engine::TypeOf<Kind>()));
    }

    /// False when a table row that it needs is missing. That is logged, and the object is back in its pool.
    bool Init(int entityId, int actorId, EntityType entityType);
    /// Once in a life; `attacker` may be null. The systems run on until the despawn.
    void Die(Entity* attacker);
    /// Releases the systems, whose memory outlasts the frame, and returns the object to its pool. A second call does
    /// nothing.
    void Despawn();
    /// Plays the teleport effect, then lets the kind leave (enemies and traps do).
    void AutoDespawn();
    /// `Despawn` for a field that is cleared away: it surely leaves the registry, and no level ends by it.
    void Withdraw();

    /// From `Init` until `Despawn` has released the systems. A dead entity is in play too.
    bool IsInPlay() const { return m_IsInPlay; }
    /// `AutoDespawn` or `Despawn` was called in this life.
    bool IsLeaving() const { return m_IsLeaving; }

    EntityType GetEntityType() const { return m_EntityType; }
    /// Whether searches and hit tests may pick it.
    bool CanBeAttack() const { return m_CanBeAttack; }
    void SetCanBeAttack(bool canBeAttack) { m_CanBeAttack = canBeAttack; }
    Entity* AttackingEnemy() const { return m_AttackingEnemy.Get(); }
    void SetAttackingEnemy(Entity* enemy) { m_AttackingEnemy = enemy; }

    // The systems; null while it isn't in play.
    BuffSystem* GetBuffSystem() const { return m_BuffSystem.get(); }
    SkillTimeLineSystem* GetSkillTimeLineSystem() const { return m_SkillTimeLineSystem.get(); }
    AbilitySystem* GetAbilitySystem() const { return m_AbilitySystem.get(); }
    SkillMoveSystem* GetSkillMoveSystem() const { return m_SkillMoveSystem.get(); }
    EntityHealth* GetEntityHealth() const { return m_EntityHealth.get(); }
    AnimatorControl* GetAnimatorControl() const { return m_AnimatorControl.get(); }
    EntityManager& EntityMgr() const;

    Engine::Transform& CachedTransform() const { return GetTransform(); }
    // Null when the template lacks it.
    Engine::CapsuleCollider* GetCapsuleCollider() const;
    Engine::Transform* TopTransform() const { return m_TopTransform.Get(); }
    Engine::Transform* CenterTransform() const { return m_CenterTransform.Get(); }
    Engine::Transform* BottomTransform() const { return m_BottomTransform.Get(); }
    Engine::Transform* BodyTransform() const { return m_BodyTransform.Get(); }
    Engine::Transform* RotateTransform() const { return m_RotateTransform.Get(); }
    // The anchor, or without one the entity's own transform.
    Engine::Transform& TopOrSelf() const { return OrSelf(m_TopTransform); }
    Engine::Transform& CenterOrSelf() const { return OrSelf(m_CenterTransform); }
    Engine::Transform& BottomOrSelf() const { return OrSelf(m_BottomTransform); }
    /// 0 without a capsule.
    float CapsuleRadius() const;

    float FullEnergy() const { return m_FullEnergy; }
    float EnergyRate() const { return CurEnergy / m_FullEnergy; }
    /// Stops at full, but not at 0. Unless forced, it does nothing on peaceful or finished levels.
    void AddSkillEnergy(float energy, bool forceAdd, bool isBuff);

    void EnterStun(StunType type);
    void ExitStun(StunType type);
    StunType GetStunType() const { return m_StunType; }

    // What it shows (EntityLooks.cpp).
    /// The flash and the kind's reaction. `hittedAngle` is in degrees.
    void BeHit(float hittedAngle, bool playHitAni);
    void StartHittedScale(float hitAngle);
    void SetMeshPower(float power);
    void SetBeHitMeshPower() { SetMeshPower(2); }
    void ResetMeshPower() { SetMeshPower(0); }
    void SetMeshColor(Engine::Color color);
    void ResetMeshColor() { SetMeshColor({1, 1, 1, 1}); }
    void SetShieldMeshMaterials();
    void ResetMeshMaterials();
    void SetTailEffectActive(bool active);
    /// Takes the bar of its kind from the pool and makes it `healthView`. Bosses and unknown actor types get none.
    void AttachHealthBar();
    /// Returns `healthView` to its pool, if there is one.
    void DespawnHealthBar();

    float RotateRotSpeed() const { return m_RotateRotSpeed; }
    void SetRotateSpeed(float speed) { m_RotateRotSpeed = speed; }
    void ResetRotateSpeed() { m_RotateRotSpeed = DefaultRotateSpeed; }

    /// False when the id has a controller already, or the entity isn't in play: then the caller still owns this one.
    bool AddShotCtrl(int id, ZorShotCtrl* shotCtrl);
    bool ShotCtrlIsContainId(int id) const { return FindShotCtrl(id) != nullptr; }
    void ShotCtrlFire(int id, Entity* target);
    void ShotCtrlStop(int id);

    // The bullets that circle it, one evenly spaced ring for each radius.
    void AddEncircleBullet(SkillBulletType4View* bullet);
    void RemoveEncircleBullet(SkillBulletType4View* bullet);
    void AddEncircleBulletSpeed(float radius, int speedRate);
    void ClearEncircleBullet();

    /// The reaction of the kind to `Die`.
    virtual void OnDead() {}

    int EntityId = 0;
    /// For scripts only.
    std::string EntityName;
    bool IsHoldOnNormalSkill = false;
    const ActorBusinessData* ActorData = nullptr;
    AttributeBaseData AttributeData;

    bool Dead = false;
    bool IsStunning = false;
    bool IsJumpping = false;
    /// An ally with this mark doesn't follow into the next level.
    bool RemoveEnterNextLevel = false;
    int BeHitCount = 0;
    /// The game time of its last attack, in seconds.
    double AttackInterval = -1;
    float CurEnergy = 0;
    // Counted from 1; 0 for none.
    int NormalSkillLevel = 0;
    int InitiativeSkillLevel = 0;
    int PassiveSkill1Level = 0;
    int PassiveSkill2Level = 0;

    Engine::LifeHandle<HealthViewBase> healthView;
    /// The descendant "R", and its scale in the template.
    Engine::Handle<Engine::Transform> BaseRTrans;
    Engine::Vec3 BaseRScale{1};

    // None on kinds that don't walk.
    Engine::Handle<Engine::PathAgent> EntityAIPath;
    Engine::Handle<Engine::PathSeeker> EntitySeeker;
    Engine::Handle<Engine::PathSmoother> SimpleModifier;
    /// The tasks that last switched on the path agent and the flag "move"; `Init` forgets both. A task that stops
    /// leaves alone what another running task holds.
    Engine::Handle<Engine::ActionTask> AgentHolder;
    Engine::Handle<Engine::ActionTask> MoveFlagHolder;

protected:
    /// An override calls this one first.
    void OnAwake() override;
    void OnDestroy() override;

    /// Looks up the further rows that the kind needs for that actor. With false the entity isn't made.
    virtual bool FindRows(const ActorBusinessData& /*actor*/) { return true; }
    /// Fills `AttributeData`, from which the health is made.
    virtual void InitAttributeData() {}
    virtual void OnInit() {}
    /// After the systems' steps; also while dead, and before any `Init`.
    virtual void OnFixedUpdate() {}
    virtual void OnAutoDespawn() {}
    /// Only for an entity in play, whose systems still stand.
    virtual void OnDespawn() {}
    virtual void OnEnterStun() {}
    virtual void OnExitStun() {}
    virtual void OnBeHit(float /*hittedAngle*/, bool /*playHitAni*/) {}

    /// `Init` that leaves the object where it is when a row is missing.
    bool TryInit(int entityId, int actorId, EntityType entityType);
    /// `Withdraw` for an object that is being switched off or destroyed already.
    void WithdrawInPlace();
    bool IsDespawning() const { return m_IsDespawning; }
    /// Whether the running despawn is a withdrawal.
    bool IsWithdrawing() const { return m_IsWithdrawing; }
    /// Keeps a dropped system's memory beyond this frame.
    void Retire(std::shared_ptr<void> system);
    /// Puts a health with hit protection in the place of the plain one.
    void UseHeroHealth();
    /// `AttributeData` from the actor row's `BaseAttri`.
    void ReadBaseAttributes();
    /// The actor's `BaseAttri`, with the extra rates of that upgrade level, if there is such a row.
    static AttributeBaseData AttributesAtLevel(const ActorBusinessData& actor, int level);
    /// Takes the object's capsule, and lets `Of` know all its colliders.
    void ClaimColliders();
    /// Sets a flag of the animator, if the entity is in play.
    void SetAnimatorBool(std::string_view flag, bool value);

    float m_FullEnergy = 0;
    bool m_CanBeAttack = false;
    /// The components that this kind added for itself, and that go when another kind takes the object over.
    std::vector<Engine::Handle<Engine::Component>> m_OwnComponents;

private:
    struct ShotCtrl {
        int Id;
        Engine::LifeHandle<ZorShotCtrl> Controller;
    };

    static Entity& TakeOrAdd(Engine::Transform& spawned, const Engine::Type& kind);

    void OnFixedStep(float deltaTime) final;
    void RegenerateEnergy(float deltaTime);

    void RemoveOtherKinds();
    void FindAnchors();
    void MakeSystems();
    /// All of a despawn but the return to the pool.
    void Leave();
    /// Shot controllers, carried bullets and the wheel trail.
    void DespawnAttachments();
    void ReleaseSystems();
    ZorShotCtrl* FindShotCtrl(int id) const;
    Engine::Transform& OrSelf(const Engine::Handle<Engine::Transform>& anchor) const {
        return anchor ? *anchor.Get() : GetTransform();
    }

    EntityType m_EntityType = EntityType::Unknown;
    StunType m_StunType = StunType::Frozen;
    bool m_IsInPlay = false;
    bool m_IsLeaving = false;
    bool m_IsDespawning = false;
    bool m_IsWithdrawing = false;
    float m_RotateRotSpeed = DefaultRotateSpeed;
    Engine::LifeHandle<Entity> m_AttackingEnemy;

    std::shared_ptr<AnimatorControl> m_AnimatorControl;
    std::shared_ptr<BuffSystem> m_BuffSystem;
    std::shared_ptr<SkillTimeLineSystem> m_SkillTimeLineSystem;
    std::shared_ptr<AbilitySystem> m_AbilitySystem;
    std::shared_ptr<SkillMoveSystem> m_SkillMoveSystem;
    std::shared_ptr<EntityHealth> m_EntityHealth;
    /// The systems that were dropped in frame `m_RetiredFrame`; those of a later frame take their place.
    std::vector<std::shared_ptr<void>> m_Retired;
    std::int64_t m_RetiredFrame = -1;
    std::vector<ShotCtrl> m_ShotCtrlDict;
    std::unique_ptr<EncircleRings> m_EncircelBullet;

    Engine::Handle<Engine::CapsuleCollider> m_CapsuleCollider;
    Engine::Handle<Engine::Transform> m_TopTransform, m_CenterTransform, m_BottomTransform;
    Engine::Handle<Engine::Transform> m_BodyTransform, m_RotateTransform;
    std::unique_ptr<EntityLooks> m_Looks;
};
