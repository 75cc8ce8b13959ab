#pragma once

#include "battle/entities/TankEntity.h"

namespace LumoFramework {
class TmEvent;
}
class VariableJoystick;

/// A tank of the player's team. It chooses its target, aims and fires by itself. Only the first of the group Hero,
/// called the main hero, obeys the joystick; the others keep their places around it (HeroMovement.cpp).
class HeroEntity : public TankEntity {
public:
    using Targets = std::vector<Engine::LifeHandle<Entity>>;

    static void Describe(Engine::TypeBuilder<HeroEntity>& type);

    HeroEntity();
    ~HeroEntity() override;

    /// Attributes from the tables, for a tank that the player doesn't own. The health is made from them in `Init`.
    void InitAttributeData(int actorId, int level, int star);
    /// The ids of its roguelike skills; none while it isn't in play.
    std::optional<std::vector<int>> GetRoguekileSkills() const;

    /// Casts the initiative skill, if `id` is its `EntityId` and the energy is full. It needs a target unless forced.
    void UseSkill(int id, bool isForce);
    /// One try at the normal attack.
    void Shot();
    /// Whether the main hero lives, and the point is at its capsule or at that of another hero.
    static bool AnyTouches(Engine::Vec3 point);
    /// Chooses a target when that is due.
    void UpdateAttackingEnemy();
    /// The nearest enemy in the line of fire, else the nearest of all; null when there is none.
    Entity* CaculateMaxThreatEnemy();
    /// The living enemies that no wall hides. Valid until the next call.
    const Targets& CalculateCanShotingEnemies();
    Entity* CalculateClosetEnemy(const Targets& enemies) const;
    const Targets& SearchAttackList() const { return m_SearchAttackList; }

    void OnReborn();
    void OnDead() override;
    void PlayIdleSound(bool play);
    void PlayMoveSound(bool play);
    /// The health bar reports a loss here; nothing is shown for it.
    void LoseHPEffect() {}

    // The joystick's three events, which every hero hears.
    void OnMoveStart();
    void OnMove(Engine::Vec2 direction);
    void OnMoveEnd();
    /// Stands still, without the events and the sound of a stop.
    void ClearMoving() { m_IsMoving = false; }
    /// Puts it at the level's start point.
    void ResetPos();
    /// In units a second.
    float MoveSpeed() const;
    /// From the main hero to its place in the formation.
    Engine::Vec3 FollowOffset() const;
    static Engine::Vec3 FollowOffset(int teamSize, int index);
    /// The hero's place in the formation, on walkable ground.
    Engine::Vec3 FollowPos() const;
    /// What the walls leave of a move.
    Engine::Vec3 GetMoveDistance(Engine::Vec3 move);

    /// Whether the turret turns to the target, and the shot waits for it.
    bool LockTarget = true;
    /// The rotation with which hull and turret begin a life.
    Engine::Quat initAngle;

protected:
    void OnAwake() override;
    void OnEnable() override { Listen(true); }
    void OnDisable() override { Listen(false); }
    void InitAttributeData() override;
    void OnInit() override;
    void OnFixedUpdate() override;
    void OnDespawn() override;

private:
    /// A time of the last choice that makes the next step choose.
    static constexpr float LongAgo = -100;

    void Listen(bool listen);
    void OnAddEntity(LumoFramework::TmEvent& payload);
    void OnRemoveEntity(LumoFramework::TmEvent& payload);
    void OnHeroDead(int id);
    void OnPlayerUpGrade();
    void OnPlayerLearnSkill(Entity* entity);
    void OnHeroMove(Engine::Vec3 move, Engine::Quat rotation);

    /// Whether it is the first of its group.
    bool IsMainHero() const;
    void AimTurret(const Entity& target, float deltaTime);
    void CreateSelectionRing();
    void AddEffectBelow(std::string_view name);
    /// The team is lost: offers a revive or reports the end. False when the result is on the screen already.
    bool EndTeam();

    void InitJoystick();
    void UnbindJoystick();
    bool CanSteer() const { return !Dead && !IsStunning && !IsJumpping; }
    void Move(float deltaTime);
    void MoveAsMainHero(float deltaTime);
    void MoveAsFollower(float deltaTime);
    void ReturnToFormation();
    void TurnBody(Engine::Quat rotation, float deltaTime);
    void CheckPlayerPos();
    void ShowTailEffect() { SetTailEffectActive(true); }

    Engine::Handle<Engine::Transform> m_FirePoint;
    Engine::Handle<VariableJoystick> m_JoyStick;
    Engine::LifeHandle<Engine::Transform> m_CircleEffectTrans;
    std::string m_IdleSound, m_MoveSound;
    /// The stage is an up-shoot one: the turret faces forward, and only a band ahead is searched.
    bool m_IsUpShoot = false;

    Targets m_SearchAttackList;
    Targets m_Candidates;
    /// The game time of the last choice of a target, in seconds.
    double m_CaclTimer = LongAgo;
    /// The width of the up-shoot band.
    float m_AttackWidth = 0;
    /// The turret points at the target.
    bool m_RotateOver = false;

    /// The joystick is held.
    bool m_IsMoving = false;
    Engine::Vec2 m_JoystickDirection;
    /// The main hero's last step and hull rotation, as a follower heard them.
    Engine::Vec3 m_MainHeroMoveDir;
    Engine::Quat m_MainHeroMoveQua;
    std::vector<Engine::RaycastHit> m_Hits;
};
