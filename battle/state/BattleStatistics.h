#pragma once

#include "battle/state/CombatData.h"
#include "battle/state/RunMessages.h"
#include "framework/util/OrderedMap.h"

class BattleManager;
class Entity;
enum class AbilityType;

/// What is counted in a battle, for the report, analytics and the result screens.
class BattleStatistics {
public:
    using CombatDatas = LumoFramework::OrderedMap<int, std::shared_ptr<CombatData>>;

    /// The names that scripts see on the manager.
    static void Describe(Engine::TypeBuilder<BattleManager>& type);

    /// Once a frame.
    void SampleFrameRate();
    /// An ability has started.
    void OnAttack(const Entity& entity, AbilityType abilityType);
    /// `attacker` may be null.
    void OnBeHit(const Entity& entity, const Entity* attacker, const DamageResult& result);
    void AddCombatData(const Entity& entity, const DamageResult& result, bool isAttacker);
    /// The entry of one of the player's tanks, made when there is none.
    CombatData& HeroCombatDataOf(int actorId);
    /// Empties the statistics of both sides' tanks.
    void ClearDamageRecord();
    // The statistics as analytics takes them.
    std::string HerosCurHealth() const;
    std::string GetBeHitData() const;
    std::string GetHeroCombatData() const;
    std::string GetOppositeHeroCombatData() const;
    std::string GetAverageFPS() const;
    /// Each tank's largest hit, for the report.
    std::vector<Protocol::BattleDamageInfo> GetHeroDamageInfos() const;
    /// Actor ids.
    std::vector<int> GetSelfTankList() const;
    std::vector<int> GetOtherTankList() const;
    /// The best tank's figure, at least 0. `type`: 1 damage dealt, 2 damage taken, 3 healing given.
    std::int64_t GetMaxCombatValue(int type, bool isSelf) const;
    /// Each tank's share of damage and healing, for developers.
    std::string GetDamangeInfo() const;

    /// How often the main hero set off in this level.
    int ControlTimes = 0;
    /// By the attacker's actor id, for this level.
    LumoFramework::OrderedMap<int, EntityHitData> BeHitData;
    /// By actor id, for the whole run.
    CombatDatas HeroCombatDatas;
    CombatDatas OppositeHeroCombatDatas;
    /// The level's frame rates, one for each `UpdateFPSTime` seconds.
    std::vector<float> FPSList;
    float UpdateFPSTime = 1;
    /// The running sample: its frames, and its unscaled seconds so far and to go.
    int FramesCount = 0;
    float AccumTime = 0;
    float LeftTime = 0;

protected:
    BattleStatistics() = default;

private:
    /// Null for an entity that is no tank of either side.
    CombatData* CombatDataOf(const Entity& entity);
};
