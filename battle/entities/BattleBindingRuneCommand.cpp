/*
 * Decides at the start of a level which enemies will carry runes and which blood bags. It gathers
 * the serial ids of all enemies placed in the level's waves, draws carriers among them, and leaves
 * the results in the battle manager as a map from enemy to rune and a list of blood carriers. The
 * two draws are independent, so one enemy may carry both.
 */
#include "battle/entities/BattleBindingRuneCommand.h"

#include "battle/flow/CurrentLevel.h"
#include "battle/state/BattleManager.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/QMChapterData.h"
#include "engine/core/Random.h"
#include "tables/lookups/StageLookups.h"

#include <algorithm>
#include <numeric>

using namespace Engine;
using namespace LumoFramework;

void BattleBindingRuneCommand::Act() {
    LoggerHelper::Log("cmd:BattleBindingRuneCommand");
    // Cleared ahead of the early return below, so a level without data doesn't inherit the
    // carriers of the last one.
    m_EnemyList.clear();
    Battle().RuneEnemyDict.clear();
    Battle().BloodEnemyList.clear();
    Random::SeedFromClock();

    const SceneLevelData* level = Battle().SceneLevelData;
    const auto chapter = CurrentLevel::LoadChapter();
    if (!level || !chapter)
        return;
    for (const QMCLevelData* group : chapter->GetLevelDatas(level->Level))
        for (const QMC::EntityData& placement : group->EntityList)
            if (placement.entityType == QMC::EntityType::Enemy)
                m_EnemyList.push_back(placement.serialId);
    BindingRune(*level);
    BindingBlood(*level);
}

void BattleBindingRuneCommand::BindingRune(const SceneLevelData& level) {
    if (level.RuneNum.empty())
        return;
    // RuneNum lists possible amounts, and one of them is picked with equal chance.
    const int number = level.RuneNum[Random::Range(0, static_cast<int>(level.RuneNum.size()))];
    const float allWeights = std::accumulate(level.RunePer.begin(), level.RunePer.end(), 0.0f);
    // Each carrier draws its rune by weight, and several may get the same one. With RunePer {1, 3}
    // the running total goes 0.25, 1: a draw of 0.2 takes the first rune of the pool, 0.6 the
    // second.
    for (const int carrier : DrawCarriers(number)) {
        const float drawn = Random::Range(0.0f, 1.0f);
        float total = 0;
        for (std::size_t i = 0; i < level.RunePool.size() && i < level.RunePer.size(); ++i) {
            total += level.RunePer[i] / allWeights;
            if (drawn <= total) {
                Battle().RuneEnemyDict[m_EnemyList[carrier]] = level.RunePool[i];
                break;
            }
        }
    }
}

std::vector<int> BattleBindingRuneCommand::DrawCarriers(int number) const {
    const int count = static_cast<int>(m_EnemyList.size());
    std::vector<int> chosen;
    // Too few enemies: all of them carry one. This also keeps the loop below from searching
    // forever for indices that don't exist.
    if (count < number) {
        chosen.resize(count);
        std::iota(chosen.begin(), chosen.end(), 0);
        return chosen;
    }
    // Draws again whenever an index was already chosen, so no enemy is counted twice.
    while (std::ssize(chosen) < number)
        if (const int drawn = Random::Range(0, count); std::ranges::find(chosen, drawn) == chosen.end())
            chosen.push_back(drawn);
    return chosen;
}

void BattleBindingRuneCommand::BindingBlood(const SceneLevelData& level) {
    if (level.BloodBagNum <= 0)
        return;
    std::vector<int>& carriers = Battle().BloodEnemyList;
    // Shuffles a copy, since m_EnemyList is to keep its order, and cuts it to length. Five bags
    // among three enemies give three carriers.
    carriers = m_EnemyList;
    CommonUtility::Shuffle(carriers);
    carriers.resize(std::min<std::size_t>(level.BloodBagNum, carriers.size()));
}
