#pragma once

#include "battle/entities/EntityType.h"
#include "battle/world/BattleVisit.h"
#include "engine/core/Math.h"

class Entity;
struct SkillCallBusinessData;

/// The order to bring one actor into the battle. A copy of it waits for the timer and the template, so the actor comes
/// when whoever called it is gone, and during a pause too; but not after the battle, or once all bullets were cleared.
class Summons {
public:
    /// `call` adds the effect at birth, an ally's life time and the mark to stay behind at a level's end.
    Summons(int actorId, Engine::Vec3 position, const SkillCallBusinessData* call = nullptr);

    /// Marks the place with an effect; the enemy follows half a second later.
    void AnnounceEnemy() const;
    /// The enemy appears at `origin`, and slides to its place.
    void SplitEnemyOff(Engine::Vec3 origin) const;
    void CreateAlly() const;

private:
    using Arrival = void (Summons::*)(Engine::Transform& instance) const;

    bool IsVoid() const;
    void CreateEnemy() const;
    void Spawn(Engine::Transform* root, Arrival onArrival) const;
    void OnEnemyArrived(Engine::Transform& instance) const;
    void OnAllyArrived(Engine::Transform& instance) const;
    bool Init(Entity& entity, EntityType type) const;
    void PlayBirthEffect(const Entity& entity) const;

    int m_ActorId;
    Engine::Vec3 m_Position;
    /// Set for a split.
    std::optional<Engine::Vec3> m_Origin;
    const SkillCallBusinessData* m_Call;
    Engine::Ticket m_Visit = BattleVisit::Current();
    Engine::Ticket m_UntilAllRemoved;
};
