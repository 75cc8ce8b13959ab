#pragma once

#include "battle/entities/EntityType.h"
#include "framework/core/IModule.h"

#include <array>
#include <span>
#include <vector>

class BattleManager;
class Entity;

/// The module that lists the entities of the battle, knows who is whose foe, and decides what follows the last enemy.
/// Its lists are in the order of registration. They change whenever an entity comes, dies or leaves: who hits or
/// despawns during a walk goes by index, from the back, and tests the size in every turn.
class EntityManager : public LumoFramework::IModule {
public:
    using Entities = std::vector<Entity*>;

    static void Describe(Engine::TypeBuilder<EntityManager>& type);

    EntityManager();

    /// Adding and removing post "AddEntity" and "RemoveEntity", also when nothing changes.
    void AddEntity(Entity* entity);
    void RemoveEntity(Entity* entity);
    bool HasEntity(const Entity* entity) const;
    const Entities& GetAllEntity() const { return m_EntityList; }
    int EntityCount() const { return static_cast<int>(m_EntityList.size()); }

    /// A group exists from its first entity until `ClearEntity`, also while it is empty.
    bool HasEntityGroup(EntityType entityType) const { return GroupOf(entityType).Exists; }
    int GetEntityGroupCount() const;
    int GetSelfGroupCount(EntityType entityType) const { return static_cast<int>(GetEntityGroup(entityType).size()); }
    /// -1 when it isn't registered.
    int GetEntityIndexInGroup(const Entity* entity) const;
    /// The registry's own list.
    const Entities& GetEntityGroup(EntityType entityType) const { return GroupOf(entityType).Members; }
    /// The groups of `GetEntityCamps`, one after the other.
    Entities GetEntityGroup(EntityType entityType, RelationType relationType) const;
    /// The group in place of what `result` held, which saves the allocation.
    void GetEntityGroup(EntityType entityType, RelationType relationType, Entities& result) const;
    Entities GetOppositeEntityGroup(EntityType entityType) const {
        return GetEntityGroup(entityType, RelationType::Hostile);
    }
    /// The first entity of that kind with that *actor* id, or null.
    template <class Kind>
    Kind* GetEntityByID(int actorId) const {
        return static_cast<Kind*>(GetEntityByID(actorId, Engine::TypeOf<Kind>()));
    }
    Entity* GetEntityByID(int actorId, const Engine::Type& kind) const;

    /// Despawns all, and forgets the groups.
    void ClearEntity();
    /// Despawns the allies that are marked `RemoveEnterNextLevel`.
    void OnEnterNextLevel();
    /// An enemy has left. If it was the last: calls the next wave, clears the level or ends the mode.
    void CheckEnemyType();
    /// Nobody is left to fight, and no wave to come, but the dead still lie there. Not while a boss that splits is one
    /// of them.
    bool IsLastEnemyFalling() const;

    /// What hit tests ask; the order of the two doesn't matter.
    static RelationType GetRelation(EntityType first, EntityType second);
    /// What searches ask; empty when there is no such list. Unlike `GetRelation`, it counts the enemies among the
    /// friends of an opposite hero.
    static std::span<const EntityType> GetEntityCamps(EntityType entityType, RelationType relation);

    static int GenerateSerialId() { return ++m_SerialId; }

    /// Starts the cool-down that all heroes, or all opposite heroes, share for their initiative skills.
    static void SetSkillCDTime(float cdTime, EntityType type);
    /// Ends up to one step below 0.
    static float GetSkillCDTimer(EntityType type);
    // In seconds: the length of the last cool-down, and what is left of it.
    static inline float HeroSkillCDTime = 0, HeroSkillCDTimer = 0;
    static inline float OppositeHeroSkillCDTime = 0, OppositeHeroSkillCDTimer = 0;

    void FixedUpdate(float fixedDeltaTime) override;
    void Shut() override;
    BattleManager& MBattleManager() const;

private:
    struct Group {
        Entities Members;
        bool Exists = false;
    };
    static constexpr std::size_t TypeCount = static_cast<std::size_t>(EntityType::Box) + 1;

    /// A number that is no type counts as `Unknown`.
    static std::size_t IndexOf(EntityType type) {
        const auto index = static_cast<std::size_t>(type);
        return index < TypeCount ? index : 0;
    }
    const Group& GroupOf(EntityType type) const { return m_EntityGroup[IndexOf(type)]; }
    void CallNextWave();

    static inline int m_SerialId = 0;
    Entities m_EntityList;
    std::array<Group, TypeCount> m_EntityGroup;
};
