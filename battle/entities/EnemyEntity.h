#pragma once

#include "battle/entities/MonsterEntity.h"

namespace Engine {
class Template;
}

/// A hostile unit. It hurts whoever touches it, shows a ring while a hero aims at it, and pays out its drops when it
/// dies. Its tree plays the death and despawns it, which may end the level.
class EnemyEntity : public MonsterEntity {
public:
    static void Describe(Engine::TypeBuilder<EnemyEntity>& type);

    EnemyEntity();
    ~EnemyEntity() override;

    /// What an enemy is born with in the current level.
    static AttributeBaseData AttributesAtBirth(const ActorBusinessData& actor, int level);
    /// Attaches the monster row's buff. The creator calls it after `Init`.
    void AddBornBuff();
    /// A hero now aims at `aEntity`, which may be null.
    virtual void OnBeAimed(Entity* aEntity);
    /// Moves it a little away from that point.
    virtual void PushByPlayer(Engine::Vec3 pos);
    /// The part of a move that stays short of the first obstacle.
    Engine::Vec3 GetMovePosition(Engine::Vec3 move);
    void OnDead() override;

    // The arrow at the screen's edge that shows the way to a target out of sight (EnemyTips.cpp).
    bool IsVisible() const;
    void ShowTips();
    void HideTips();
    void UpdateTips();
    /// Where the lines a-b and c-d cross. 1: on both segments; -1: beyond one; 0: nowhere, `intersection` is as it was.
    static int CheckGetIntersection(Engine::Vec2 a, Engine::Vec2 b, Engine::Vec2 c, Engine::Vec2 d,
                                    Engine::Vec2& intersection);

protected:
    bool FindRows(const ActorBusinessData& actor) override;
    void InitAttributeData() override;
    void OnInit() override;
    void OnFixedUpdate() override;
    void OnAutoDespawn() override;
    void OnDespawn() override;
    void OnEnterStun() override;
    void OnExitStun() override;
    void OnBeHit(float hittedAngle, bool playHitAni) override;

    /// How every death begins: the tree runs, the heroes let go of it, the health bar goes.
    void BeginDeath();

private:
    void StopBeingTarget();
    void StopListeningToAim();
    void ShowRing(Engine::Transform& ring);
    void PrepareWalking();
    void MakeGoldThresholds();
    /// Bosses never do, nor does one whose cast mustn't be disturbed.
    bool CanFlinch() const;
    void DealContactDamage(EntityType victims);
    void PlayDeathExtras();
    /// The drops, rune and blood bag that the level has bound to its id.
    void OnCreateItem();
    void DropRune(int runeId);

    /// A ring was asked for.
    bool m_BeAimed = false;
    Engine::LifeHandle<Engine::Transform> m_BeAimedTrans;
    Engine::LifeHandle<Engine::Transform> m_Tips;
    std::shared_ptr<Engine::Template> m_TipsTemplate;
    /// The percentages of health, falling, at which a gold monster still pays out.
    std::vector<int> m_GoldProportions;
    /// The seconds until a new enemy hurts by touch.
    float m_ColliderDamageProtectTime = 0;
    /// The heroes whom the running contact test looks at.
    std::vector<Engine::LifeHandle<Entity>> m_Heros;
    std::vector<Engine::RaycastHit> m_Hits;
};
