/*
 * Counts what fighters do and suffer, and turns the counts into text, lists and protocol records.
 * `OnAttack`, `OnBeHit` and `AddCombatData` write to tables keyed by actor id: one for heroes, one
 * for opposite heroes, and `BeHitData` for enemies' attacks and for whoever landed a hit. Fighters
 * with the same actor id share an entry. `ClearDamageRecord` empties the two hero tables, while
 * `BeHitData` is emptied with the level's data by `BattleManager`. Frame rates are sampled
 * separately, and the getters change nothing.
 */
#include "battle/state/BattleStatistics.h"

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/state/BattleManager.h"
#include "combat/damage/EntityHealth.h"
#include "combat/skills/AbilityType.h"
#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "framework/core/InjectorFactory.h"
#include "protocol/Stage.pb.h"
#include "tables/lookups/ActorLookups.h"

#include <numeric>

using namespace Engine;
using namespace LumoFramework;

namespace {

// The id of the actor's row, not of the entity. Entities without a row all fall under 0.
int ActorIdOf(const Entity& entity) {
    return entity.ActorData ? entity.ActorData->ID : 0;
}

// Makes the entry on first use, so what it returns is never null. The readers below dereference
// entries without a check and rely on this.
CombatData& EntryOf(BattleStatistics::CombatDatas& datas, int actorId) {
    std::shared_ptr<CombatData>& entry = datas[actorId];
    if (!entry)
        entry = std::make_shared<CombatData>();
    return *entry;
}

// The separator goes in front of an item once there is text: "1&5" and "2&7" with '#' give
// "1&5#2&7", without one at the end. No items give an empty text.
template <class Items, class Format>
std::string Joined(const Items& items, char separator, Format format) {
    std::string text;
    for (const auto& item : items) {
        if (!text.empty())
            text += separator;
        text += format(item);
    }
    return text;
}

// Nine numbers per actor, told apart only by position, so their order must stay. Actor 7 with 3
// attacks, 120 normal damage and nothing else gives "7&3&0&0&0&120&0&0&0".
std::string TextOf(const BattleStatistics::CombatDatas& datas) {
    return Joined(datas, '#', [](const auto& entry) {
        const CombatData& data = *entry.second;
        return fmt::format("{}&{}&{}&{}&{}&{}&{}&{}&{}", entry.first, data.AttackTimes, data.InitiativeTimes,
                           data.BeHitTimes, data.BeTouchTimes, data.NormalDamage, data.SkillDamage, data.TakeDamage,
                           data.BeCureHealth);
    });
}

std::vector<int> ActorIdsOf(const BattleStatistics::CombatDatas& datas) {
    std::vector<int> ids;
    for (const auto& [actorId, data] : datas)
        ids.push_back(actorId);
    return ids;
}

/// Halves go away from zero.
std::string OneDecimal(float number) {
    // fmt would write "nan" and "inf", so these are spelled out. NaN does occur: see the shares in
    // `GetDamangeInfo`.
    if (std::isnan(number))
        return "NaN";
    if (std::isinf(number))
        return number > 0 ? "Infinity" : "-Infinity";
    // Rounded before formatting, because fmt sends an exact half to the even digit: 0.25 would
    // become "0.2", but here 2.5 rounds to 3 and gives "0.3".
    return fmt::format("{:.1f}", std::round(static_cast<double>(number) * 10) / 10);
}

} // namespace

// Stores one average per window of `UpdateFPSTime` unscaled seconds, so slow motion doesn't
// distort it. 30 frames in 0.5 s are stored as 60.
void BattleStatistics::SampleFrameRate() {
    if (Time::StandsStill()) // nobody sees these frames
        return;
    LeftTime -= Time::UnscaledDeltaTime();
    AccumTime += Time::UnscaledDeltaTime();
    ++FramesCount;
    // The second test keeps the window open until some time has passed, as the count is divided by
    // that time.
    if (LeftTime > 0 || AccumTime <= 0)
        return;
    FPSList.push_back(static_cast<float>(FramesCount) / AccumTime);
    FramesCount = 0;
    AccumTime = 0;
    LeftTime = UpdateFPSTime;
}

CombatData& BattleStatistics::HeroCombatDataOf(int actorId) {
    return EntryOf(HeroCombatDatas, actorId);
}

// Null for everything but the two kinds of heroes, so callers have to check. Asking is enough to
// create an entry of a hero, which then appears in the tank lists and reports.
CombatData* BattleStatistics::CombatDataOf(const Entity& entity) {
    switch (entity.GetEntityType()) {
    case EntityType::Hero: return &EntryOf(HeroCombatDatas, ActorIdOf(entity));
    case EntityType::OppositeHero: return &EntryOf(OppositeHeroCombatDatas, ActorIdOf(entity));
    default: return nullptr;
    }
}

void BattleStatistics::ClearDamageRecord() {
    HeroCombatDatas.clear();
    OppositeHeroCombatDatas.clear();
}

// An enemy's attack counts whatever its ability. For heroes only the types `Initiative` and
// `Normal` count, each in its own counter.
void BattleStatistics::OnAttack(const Entity& entity, AbilityType abilityType) {
    if (entity.GetEntityType() == EntityType::Enemy) {
        ++BeHitData[ActorIdOf(entity)].AttackTimes;
        return;
    }
    if (abilityType != AbilityType::Initiative && abilityType != AbilityType::Normal)
        return;
    if (CombatData* data = CombatDataOf(entity))
        ++(abilityType == AbilityType::Initiative ? data->InitiativeTimes : data->AttackTimes);
}

// Counts a hit twice, for the victim and under the attacker's actor id, but only if the victim is
// a hero of either side. A destroyed attacker is treated as none. Such a hit is dropped, unless it
// is a collision, which still counts for the victim.
void BattleStatistics::OnBeHit(const Entity& entity, const Entity* attacker, const DamageResult& result) {
    const bool hasAttacker = attacker && !attacker->IsDestroyed();
    const bool isTouch = result.DamageType == DamageType::Collision;
    CombatData* victim = hasAttacker || isTouch ? CombatDataOf(entity) : nullptr;
    if (!victim)
        return;
    ++(isTouch ? victim->BeTouchTimes : victim->BeHitTimes);
    if (!hasAttacker)
        return;
    EntityHitData& hits = BeHitData[ActorIdOf(*attacker)];
    ++(isTouch ? hits.TouchTimes : hits.HitTmes);
}

void BattleStatistics::AddCombatData(const Entity& entity, const DamageResult& result, bool isAttacker) {
    if (CombatData* data = CombatDataOf(entity))
        data->AddData(result, isAttacker);
}

// One item per hero that stands, not per actor id, so the same id can appear twice. A hero without
// a health object reads 0: "3&100#5&0".
std::string BattleStatistics::HerosCurHealth() const {
    return Joined(InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Hero), '#', [](const Entity* hero) {
        const EntityHealth* health = hero->GetEntityHealth();
        return fmt::format("{}&{}", ActorIdOf(*hero), health ? health->CurHP() : 0);
    });
}

std::string BattleStatistics::GetBeHitData() const {
    return Joined(BeHitData, '|', [](const auto& entry) {
        const auto& [actorId, hits] = entry;
        return fmt::format("{}&{}&{}&{}", actorId, hits.AttackTimes, hits.HitTmes, hits.TouchTimes);
    });
}

std::string BattleStatistics::GetHeroCombatData() const {
    return TextOf(HeroCombatDatas);
}

std::string BattleStatistics::GetOppositeHeroCombatData() const {
    return TextOf(OppositeHeroCombatDatas);
}

// The mean of the windows, so a short first window weighs as much as a full one. Samples of 60 and
// 50 give "55.0", and no samples give "0.0".
std::string BattleStatistics::GetAverageFPS() const {
    const float sum = std::accumulate(FPSList.begin(), FPSList.end(), 0.0f);
    return OneDecimal(FPSList.empty() ? 0 : sum / static_cast<float>(FPSList.size()));
}

std::vector<Protocol::BattleDamageInfo> BattleStatistics::GetHeroDamageInfos() const {
    std::vector<Protocol::BattleDamageInfo> infos;
    for (const auto& [actorId, data] : HeroCombatDatas) {
        Protocol::BattleDamageInfo& info = infos.emplace_back();
        info.set_attacktankid(actorId);
        info.set_attackskilldamageid(data->MaxSkillDamageId);
        info.set_maxdamage(data->LuaMaxDamage());
    }
    return infos;
}

std::vector<int> BattleStatistics::GetSelfTankList() const {
    return ActorIdsOf(HeroCombatDatas);
}

std::vector<int> BattleStatistics::GetOtherTankList() const {
    return ActorIdsOf(OppositeHeroCombatDatas);
}

// The best single actor, not the side's total: actors with 100 + 50 and 120 + 0 damage give 150.
// An unknown `type` or an empty table gives 0.
std::int64_t BattleStatistics::GetMaxCombatValue(int type, bool isSelf) const {
    enum { Dealt = 1, Taken, Healed };
    std::int64_t best = 0;
    for (const auto& [actorId, data] : isSelf ? HeroCombatDatas : OppositeHeroCombatDatas) {
        switch (type) {
        case Dealt: best = std::max(best, data->NormalDamage + data->SkillDamage); break;
        case Taken: best = std::max(best, data->TakeDamage); break;
        case Healed: best = std::max(best, data->CureHealth); break;
        }
    }
    return best;
}

// Needs two passes, since a share can only be worked out once the team's totals are known. Normal
// and skill damage are both measured against their common total: 150 normal out of 300 gives
// "50.0".
std::string BattleStatistics::GetDamangeInfo() const {
    float damage = 0, healing = 0;
    for (const auto& [actorId, data] : HeroCombatDatas) {
        damage += static_cast<float>(data->NormalDamage + data->SkillDamage);
        healing += static_cast<float>(data->CureHealth);
    }
    const auto percent = [](std::int64_t part, float whole) {
        // Divides as floats, so a team that healed nothing gets 0 / 0, printed as "NaN".
        return OneDecimal(static_cast<float>(part) / whole * 100);
    };
    std::string text;
    for (const auto& [actorId, data] : HeroCombatDatas) {
        // "normal damage", "skill damage", "healing", "share of the healing"
        text += fmt::format("{} : 普通伤害 {}% 技能伤害 {}% 治疗量 {} 治疗比例 {}%\n", actorId,
                            percent(data->NormalDamage, damage), percent(data->SkillDamage, damage), data->CureHealth,
                            percent(data->CureHealth, healing));
        text += "--------------------------------\n";
    }
    return text;
}

// Takes the builder of `BattleManager`, not one of its own, so these members are registered on the
// derived type.
void BattleStatistics::Describe(TypeBuilder<BattleManager>& type) {
    using Self = BattleStatistics;
    type.Field("ControlTimes", &Self::ControlTimes)
        .Field("BeHitData", &Self::BeHitData)
        .Field("HeroCombatDatas", &Self::HeroCombatDatas)
        .Field("OppositeHeroCombatDatas", &Self::OppositeHeroCombatDatas)
        .Field("FPSList", &Self::FPSList)
        .Field("UpdateFPSTime", &Self::UpdateFPSTime)
        .Field("FramesCount", &Self::FramesCount)
        .Field("AccumTime", &Self::AccumTime)
        .Field("LeftTime", &Self::LeftTime)
        .Method("ClearDamageRecord", &Self::ClearDamageRecord)
        .Method("OnAttack", &Self::OnAttack)
        .Method("OnBeHit", &Self::OnBeHit)
        .Method("AddCombatData", &Self::AddCombatData)
        .Method("HerosCurHealth", &Self::HerosCurHealth)
        .Method("GetBeHitData", &Self::GetBeHitData)
        .Method("GetHeroCombatData", &Self::GetHeroCombatData)
        .Method("GetOppositeHeroCombatData", &Self::GetOppositeHeroCombatData)
        .Method("GetAverageFPS", &Self::GetAverageFPS)
        .Method("GetHeroDamageInfos", &Self::GetHeroDamageInfos)
        .Method("GetSelfTankList", &Self::GetSelfTankList)
        .Method("GetOtherTankList", &Self::GetOtherTankList)
        .Method("GetMaxCombatValue", &Self::GetMaxCombatValue)
        .Method("GetDamangeInfo", &Self::GetDamangeInfo);
}
