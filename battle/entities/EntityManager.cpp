/*
 * Registers the entities of a battle in two places that must stay in step: one list of them all
 * and one group for each type, both free of duplicates. Adding and removing go through both and
 * tell the listeners. Two constant tables answer how types stand to each other, one for a pair of
 * types and one for whole lists of them. On top of the groups it decides what follows when no
 * enemy is left: another wave, a cleared level or the end of the mode. The shared skill cool-downs
 * are static and run down in FixedUpdate.
 */
#include "battle/entities/EntityManager.h"

#include "battle/entities/Entity.h"
#include "battle/flow/Outcome.h"
#include "battle/state/BattleCommandEvent.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "engine/trees/TreeOwner.h"
#include "framework/commands/CommandChannel.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

using enum EntityType;

// Short names for the table below. It is symmetric, so a changed cell, such as Enemy against Rune,
// needs its mirror changed too, or the answer would depend on the order of the arguments.
constexpr RelationType F = RelationType::Friendly, N = RelationType::Neutral, H = RelationType::Hostile;

/// Rows and columns run from `Hero` to `OppositeHero`.
constexpr RelationType Relations[7][7] = {
    {F, F, H, N, H, F, H}, // Hero
    {F, F, H, N, H, F, H}, // SubHero
    {H, H, F, N, H, H, N}, // Enemy
    {N, N, N, N, N, N, N}, // NPC
    {H, H, H, N, F, H, H}, // Trap
    {F, F, H, N, H, F, N}, // Rune
    {H, H, N, N, H, N, F}, // OppositeHero
};

// The order inside a list matters: GetEntityGroup joins the groups in that order. The lists
// needn't mirror each other: an enemy counts an opposite hero as neutral, while an opposite hero
// counts an enemy as friendly.
struct Camps {
    std::vector<EntityType> Friendly, Neutral, Hostile;
};

/// From `Hero` to `OppositeHero`.
const Camps CampLists[7] = {
    {{Hero, SubHero, Rune}, {NPC}, {Enemy, Trap, OppositeHero}},
    {{Hero, SubHero, Rune}, {NPC}, {Enemy, Trap, OppositeHero}},
    {{Enemy}, {NPC, OppositeHero}, {Hero, SubHero, Rune, Trap}},
    {{}, {NPC, Enemy, Hero, SubHero, Trap, Rune, OppositeHero}, {}},
    {{Trap}, {NPC}, {Enemy, Hero, SubHero, Rune, OppositeHero}},
    {{Hero, SubHero, Rune}, {NPC, OppositeHero}, {Enemy, Trap}},
    {{Enemy, OppositeHero}, {NPC, Rune}, {Hero, SubHero, Trap}},
};

// Unknown and Box lie outside the tables. Whoever indexes them has to ask this first.
bool HasCamp(EntityType type) {
    return type >= Hero && type <= OppositeHero;
}

// Hero, which is 1, becomes 0 and OppositeHero, which is 7, becomes 6. Valid only for types that
// pass HasCamp.
int CampIndex(EntityType type) {
    return static_cast<int>(type) - static_cast<int>(Hero);
}

// An entity that is already listed keeps its place, which matters where the index in a group is
// used.
void AddOnce(EntityManager::Entities& list, Entity* entity) {
    if (std::ranges::find(list, entity) == list.end())
        list.push_back(entity);
}

bool IsWaveToCome(const BattleManager& battle) {
    // Tested first, so the level data isn't read in a level without waves.
    if (!HasWaves(battle.CurrentLevelType()))
        return false;
    const int waves = static_cast<int>(battle.SceneLevelData->WaveCD.size());
    // Both counters must have reached the number of waves. With three entries in WaveCD, counters
    // of 3 and 2 still mean that a wave is to come.
    return battle.CreateRoundEnemyFinshCont < waves || battle.BattleRound < waves;
}

/// Whether others come out of it when it dies: its tree names them for the boss bar.
bool SplitsInDeath(const Entity* enemy) {
    // An entity without a tree, or with an empty text there, doesn't split.
    auto* tree = enemy->GetComponent<TreeOwner>();
    return tree && !tree->Board().GetText("SkillCall").empty();
}

/// Bears that a visit takes any number of entities off the list.
void WalkBackwards(const EntityManager::Entities& list, auto visit) {
    // The size is tested again in each turn because a visit may shrink the list by more than one.
    // If the visit to the last of five removes three, indices 3 and 2 are skipped and the walk
    // goes on at 1. The list must be the live one, not a copy, whose pointers could outlast their
    // entities.
    for (std::size_t i = list.size(); i-- > 0;)
        if (i < list.size())
            visit(*list[i]);
}

} // namespace

EntityManager::EntityManager() {
    // The timers are static, so without this a new manager would go on with the cool-downs of the
    // one before it.
    HeroSkillCDTime = HeroSkillCDTimer = OppositeHeroSkillCDTime = OppositeHeroSkillCDTimer = 0;
}

void EntityManager::AddEntity(Entity* entity) {
    if (!entity)
        return;
    AddOnce(m_EntityList, entity);
    Group& group = m_EntityGroup[IndexOf(entity->GetEntityType())];
    // Stays set when the last member leaves. CheckEnemyType needs it to tell a group that was
    // beaten from one that never came.
    group.Exists = true;
    AddOnce(group.Members, entity);
    // Sent after the lists have changed, so listeners already find the entity registered.
    Events().Dispatch(BattleCommandEvent::AddEntity, entity);
}

void EntityManager::RemoveEntity(Entity* entity) {
    if (!entity)
        return;
    // Sent before the lists change, so listeners still find the entity and its index in the group.
    Events().Dispatch(BattleCommandEvent::RemoveEntity, entity);
    std::erase(m_EntityList, entity);
    // The group is found by the type that the entity has now, so the type must not change between
    // adding and removing.
    std::erase(m_EntityGroup[IndexOf(entity->GetEntityType())].Members, entity);
}

bool EntityManager::HasEntity(const Entity* entity) const {
    return std::ranges::find(m_EntityList, entity) != m_EntityList.end();
}

int EntityManager::GetEntityGroupCount() const {
    return static_cast<int>(std::ranges::count(m_EntityGroup, true, &Group::Exists));
}

int EntityManager::GetEntityIndexInGroup(const Entity* entity) const {
    // Null has no type by which to find a group.
    if (!entity)
        return -1;
    const Entities& group = GetEntityGroup(entity->GetEntityType());
    const auto found = std::ranges::find(group, entity);
    return found == group.end() ? -1 : static_cast<int>(found - group.begin());
}

EntityManager::Entities EntityManager::GetEntityGroup(EntityType entityType, RelationType relationType) const {
    Entities result;
    GetEntityGroup(entityType, relationType, result);
    return result;
}

void EntityManager::GetEntityGroup(EntityType entityType, RelationType relationType, Entities& result) const {
    result.clear();
    // For a hero and Hostile the result holds the enemies, then the traps, then the opposite
    // heroes, each group in order of registration.
    for (const EntityType camp : GetEntityCamps(entityType, relationType)) {
        const Entities& group = GetEntityGroup(camp);
        result.insert(result.end(), group.begin(), group.end());
    }
}

Entity* EntityManager::GetEntityByID(int actorId, const Type& kind) const {
    // Several entities can share one actor row, and the one registered first wins. The test of the
    // kind is what makes the cast in the template version valid.
    for (Entity* entity : m_EntityList)
        if (entity->ActorData && entity->ActorData->ID == actorId && kind.IsInstance(entity))
            return entity;
    return nullptr;
}

void EntityManager::ClearEntity() {
    // Withdrawing may take entities off the list during the walk. The clearing below removes those
    // that are still listed.
    WalkBackwards(m_EntityList, [](Entity& entity) { entity.Withdraw(); });
    m_EntityList.clear();
    for (Group& group : m_EntityGroup) {
        group.Members.clear();
        // The one place where a group stops existing, so the next level starts as one in which no
        // enemy has come yet.
        group.Exists = false;
    }
}

void EntityManager::OnEnterNextLevel() {
    WalkBackwards(GetEntityGroup(SubHero), [](Entity& ally) {
        if (ally.RemoveEnterNextLevel)
            ally.Despawn();
    });
}

void EntityManager::CheckEnemyType() {
    BattleManager& battle = Battle();
    // A first wave of which every placement was skipped has made no group.
    const bool hasBegun = HasEntityGroup(Enemy) || battle.CreateRoundEnemyFinshCont > 0;
    // Nothing happens before the first enemies, while one is still registered, or once the level
    // or battle has been decided. The dead count as long as they are registered.
    if (!hasBegun || GetSelfGroupCount(Enemy) > 0 || battle.IsLevelOver() || battle.IsBattleOver())
        return;
    if (!HasWaves(battle.CurrentLevelType()))
        Outcome::ClearLevel();
    else if (IsWaveToCome(battle))
        CallNextWave();
    else
        Outcome::OfMode().LastWaveGone();
}

bool EntityManager::IsLastEnemyFalling() const {
    const Entities& enemies = GetEntityGroup(Enemy);
    // The test for an empty group is needed because all_of is true for an empty list.
    return !enemies.empty() && std::ranges::all_of(enemies, &Entity::Dead) &&
           std::ranges::none_of(enemies, SplitsInDeath) && !IsWaveToCome(Battle());
}

void EntityManager::CallNextWave() {
    BattleManager& battle = Battle();
    // With -1 or 0 no round timer has to be cleared, and the wave is called at once.
    if (battle.NextRoundCD == -1 || battle.NextRoundCD == 0) {
        Post<BattleRoundEnemySignal>();
    } else if (battle.NextRoundCD >= 1 && battle.RoundTime >= 1) {
        // With a NextRoundCD of 10 and a RoundTime of 6 the timer is cleared and the wave called
        // now. With a RoundTime of 0 nothing is done here and the timer stays as it is.
        battle.ClearRoundTimer();
        Post<BattleRoundEnemySignal>();
    }
}

RelationType EntityManager::GetRelation(EntityType first, EntityType second) {
    // Judges types, not single entities: two heroes are Friendly, even if both are the same one,
    // and Self is never returned. A type without a camp gives Unknown.
    return HasCamp(first) && HasCamp(second) ? Relations[CampIndex(first)][CampIndex(second)] : RelationType::Unknown;
}

std::span<const EntityType> EntityManager::GetEntityCamps(EntityType entityType, RelationType relation) {
    if (!HasCamp(entityType))
        return {};
    // The result is a view into a static table, so it stays valid and costs no copy.
    const Camps& camps = CampLists[CampIndex(entityType)];
    switch (relation) {
    case RelationType::Friendly: return camps.Friendly;
    case RelationType::Neutral: return camps.Neutral;
    case RelationType::Hostile: return camps.Hostile;
    default: return {};
    }
}

void EntityManager::SetSkillCDTime(float cdTime, EntityType type) {
    // Length and remainder are set together, so a call during a cool-down starts it afresh. Types
    // other than the two heroes' are ignored.
    if (type == Hero)
        HeroSkillCDTime = HeroSkillCDTimer = cdTime;
    else if (type == OppositeHero)
        OppositeHeroSkillCDTime = OppositeHeroSkillCDTimer = cdTime;
}

float EntityManager::GetSkillCDTimer(EntityType type) {
    return type == Hero ? HeroSkillCDTimer : type == OppositeHero ? OppositeHeroSkillCDTimer : 0;
}

void EntityManager::FixedUpdate(float fixedDeltaTime) {
    for (float* timer : {&HeroSkillCDTimer, &OppositeHeroSkillCDTimer}) {
        // Only a positive timer runs down. With 0.01 left and a step of 0.02 it ends at -0.01 and
        // stays there, so readers should test for 0 or less.
        if (*timer > 0)
            *timer -= fixedDeltaTime;
        if (*timer > 0 && IsTimeUp(*timer)) // what rounding has left
            *timer = 0;
    }
}

void EntityManager::Shut() {
    IModule::Shut();
    // The next serial id is 1 again, so ids are unique only between two shutdowns.
    m_SerialId = 0;
}

BattleManager& EntityManager::MBattleManager() const {
    return Battle();
}

void EntityManager::Describe(TypeBuilder<EntityManager>& type) {
    DescribeEnum<EntityType>({{"Unknown", EntityType::Unknown},
                              {"Hero", EntityType::Hero},
                              {"SubHero", EntityType::SubHero},
                              {"Enemy", EntityType::Enemy},
                              {"NPC", EntityType::NPC},
                              {"Trap", EntityType::Trap},
                              {"Rune", EntityType::Rune},
                              {"OppositeHero", EntityType::OppositeHero},
                              {"Box", EntityType::Box}});
    DescribeEnum<RelationType>({{"Unknown", RelationType::Unknown},
                                {"Self", RelationType::Self},
                                {"Friendly", RelationType::Friendly},
                                {"Neutral", RelationType::Neutral},
                                {"Hostile", RelationType::Hostile}});
    using Self = EntityManager;
    // The accessors keep the pointer by value, as they outlive this call. It points to a static
    // member, so no instance is needed.
    const auto timer = [&type](const char* name, float* value) {
        type.StaticProperty(name, [value] { return *value; }, [value](float seconds) { *value = seconds; });
    };
    timer("HeroSkillCDTime", &HeroSkillCDTime);
    timer("HeroSkillCDTimer", &HeroSkillCDTimer);
    timer("OppositeHeroSkillCDTime", &OppositeHeroSkillCDTime);
    timer("OppositeHeroSkillCDTimer", &OppositeHeroSkillCDTimer);
    type.Base<IModule>()
        .Property("EntityCount", &Self::EntityCount)
        .Property("MBattleManager", [](const Self& self) { return &self.MBattleManager(); })
        .Method("AddEntity", &Self::AddEntity)
        .Method("RemoveEntity", &Self::RemoveEntity)
        .Method("HasEntity", &Self::HasEntity)
        .Method("GetAllEntity", &Self::GetAllEntity)
        .Method("HasEntityGroup", &Self::HasEntityGroup)
        .Method("GetEntityGroupCount", &Self::GetEntityGroupCount)
        .Method("GetSelfGroupCount", &Self::GetSelfGroupCount)
        .Method("GetEntityIndexInGroup", &Self::GetEntityIndexInGroup)
        .Method("GetEntityGroup",
                [](const Self& self, EntityType entityType, std::optional<RelationType> relation) {
                    // Leaving out the relation isn't the same as Friendly: for a hero it gives the
                    // heroes alone, while Friendly adds the allies and the runes.
                    return relation ? self.GetEntityGroup(entityType, *relation) : self.GetEntityGroup(entityType);
                })
        .Method("GetOppositeEntityGroup", &Self::GetOppositeEntityGroup)
        .Method("GetEntityByID", [](const Self& self, int actorId) { return self.GetEntityByID<Entity>(actorId); })
        .Method("ClearEntity", &Self::ClearEntity)
        .Method("OnEnterNextLevel", &Self::OnEnterNextLevel)
        .Method("CheckEnemyType", &Self::CheckEnemyType)
        .Static("GetRelation", &Self::GetRelation)
        .Static("GetEntityCamps",
                [](EntityType entityType, RelationType relation) {
                    const auto camps = GetEntityCamps(entityType, relation);
                    // Scripts get an empty value, not an empty list, when there are no camps.
                    return camps.empty() ? Value() : ToValue(camps);
                })
        .Static("GenerateSerialId", &Self::GenerateSerialId)
        .Static("SetSkillCDTime", &Self::SetSkillCDTime)
        .Static("GetSkillCDTimer", &Self::GetSkillCDTimer);
}
