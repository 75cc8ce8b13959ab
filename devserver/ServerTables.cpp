/*
 * Loads four table sources into one set of rows and works out battle plans, revive prices, battle
 * rewards and purchased goods from them. The rows are filled in the constructor and only read
 * afterwards; copies of the object share them. Stages are looked up through an index by id, while
 * levels, boss boxes and products are found by scanning their rows. An unknown stage or product
 * leads to empty or zero results, not to an exception.
 */
#include "devserver/ServerTables.h"

#include "engine/core/Numbers.h"
#include "framework/util/Split.h"
#include "tables/records/TableSource.h"

#include <algorithm>

using namespace Protocol;

namespace {

// The server doesn't read the chapters, so a gate lists more placements than any level of the sample has.
constexpr int FirstSerialId = 100001;
constexpr int PlacementsOfAGate = 100;

// The values of a stage's `Type` that the rules tell apart.
constexpr int Chapter = 1, CoinTrial = 2, EquipmentTrial = 3, TankTrial = 4, TalentBoss = 10;

// The values of a level's `LevelType` that have nobody to fight.
constexpr int Camp = 2, Market = 3;

// The rates that RewardsOf pays by. Coins are divided by theirs in whole numbers, so a remainder
// is lost: 57 coins make 5 gems.
constexpr int ExperienceOfAField = 250;
constexpr int ExperienceOfABossBox = 50;
constexpr int CoinsOfAGem = 10;
constexpr int GemsOfAStar = 5;

const main::Stage* FindStage(const main::Table& rows, int stageId) {
    const auto found = rows.StageByID.find(stageId);
    return found == rows.StageByID.end() ? nullptr : found->second;
}

// Gives each placement the same experience, gold and drop, under the serial ids 100001 to 100100,
// so that whichever of them the battle uses has its entry.
void FillGate(StageGateRecord& gate, const main::StageLevel& level) {
    gate.set_gatetype(level.LevelType);
    for (int id = FirstSerialId; id < FirstSerialId + PlacementsOfAGate; ++id) {
        StageGateMonster& monster = *gate.add_monsterlist();
        monster.set_id(id);
        monster.set_exp(level.Experience);
        monster.set_gold(level.GoldPackage);
        // Without a drop the reward list stays empty. Coins come in the amount of the gold
        // package, any other item once.
        if (const int item = level.DropPackage; item > 0)
            *monster.add_rewardlist() = ServerTables::Reward(item, item == ItemIds::Coins ? level.GoldPackage : 1);
    }
    for (const int npcId : level.NpcAppear) {
        StageGateNpc& npc = *gate.add_npclist();
        npc.set_npcid(npcId);
        npc.add_storelist()->set_storetype(1);
    }
}

} // namespace

ServerTables::ServerTables(const std::filesystem::path& folder) {
    const auto rows = std::make_shared<main::Table>();
    // Set before the early return, so the pointer is never null and the other methods work on
    // empty tables without a check.
    m_Rows = rows;
    if (folder.empty())
        return;
    for (const char* file : {"Stage.tsv", "StageLevel.tsv", "BossStage.tsv", "Iap.tsv"}) {
        const std::string bytes = CompileTableFile(folder / file);
        tabtoy::TableReader reader(bytes);
        rows->Deserialize(reader);
    }
    // Comes after the loading because FindStage relies on the index by id; a row that isn't
    // indexed would count as unknown.
    rows->IndexData("Stage");
}

RewardInfo ServerTables::Reward(std::int32_t itemId, std::int32_t count) {
    RewardInfo reward;
    reward.set_rewardid(itemId);
    reward.set_rewardnum(count);
    return reward;
}

StageRecord ServerTables::PlanOf(int stageId) const {
    StageRecord plan;
    plan.set_stageid(stageId);
    plan.set_skillpoollevel(1);
    plan.set_skillrolladnum(1);
    plan.set_skillrollfreenum(1);
    plan.set_revivesale(ReviveSale);
    const main::Stage* stage = FindStage(*m_Rows, stageId);
    if (!stage)
        return plan;
    plan.set_revivenum(stage->ReviveNum);
    // Both ends are included: a MaxLevel of 10 gives the 11 gates 0 to 10. A level without a row
    // still gets its gate, with nothing but the id, so the numbering has no holes.
    for (int number = 0; number <= stage->MaxLevel; ++number) {
        StageGateRecord& gate = *plan.add_gatelist();
        gate.set_gateid(number);
        for (const main::StageLevel& level : m_Rows->StageLevel)
            if (level.Chapter == stageId && level.Level == number)
                FillGate(gate, level);
    }
    return plan;
}

int ServerTables::NextOf(int stageId) const {
    const main::Stage* stage = FindStage(*m_Rows, stageId);
    return stage ? std::max(stage->NextStageID, 0) : 0;
}

// Goes by the order of the ids and not by the NextStageID links, so chapters must be numbered in
// the order they are played. Trials and other types don't count.
int ServerTables::ChaptersBefore(int stageId) const {
    return static_cast<int>(std::ranges::count_if(
        m_Rows->Stage, [stageId](const main::Stage& stage) { return stage.Type == Chapter && stage.ID < stageId; }));
}

int ServerTables::RevivePrice(int stageId, int kind, int index) const {
    const main::Stage* stage = FindStage(*m_Rows, stageId);
    if (!stage)
        return 0;
    const std::vector<int>& prices = kind == LowRevive ? stage->LowReviveItem : stage->HighReviveItem;
    if (prices.empty())
        return 0;
    // Revives beyond the end of the list cost as much as its last entry. Adding 99 before the
    // division rounds up to a whole gem: a price of 33 at 20 percent off is 26.4 and becomes 27.
    return (prices[std::min(static_cast<std::size_t>(index), prices.size() - 1)] * (100 - ReviveSale) + 99) / 100;
}

ServerTables::Rewards ServerTables::RewardsOf(int stageId, const BattleReport& report) const {
    const main::Stage* stage = FindStage(*m_Rows, stageId);
    const bool won = report.result() == 1;
    // The report's star count is kept within 0 to 3, and a lost run has none, whatever it says.
    const int stars = won ? std::clamp(report.star(), 0, 3) : 0;
    // A win counts all fields of the stage, a loss only those below the level where it failed.
    // Failing at level 4 after fields on 1 and 3 and a camp on 2 gives 2 * 250 = 500.
    std::int64_t experience = ExperienceOfAField * std::ranges::count_if(m_Rows->StageLevel, [&](const auto& level) {
                                  return level.Chapter == stageId && level.LevelType != Camp &&
                                         level.LevelType != Market && (won || level.Level < report.failceil());
                              });
    RewardInfo prize;

    switch (stage ? stage->Type : -1) {
    // Pays for the coins gathered even when the run was lost; a negative count is taken as 0.
    case CoinTrial: prize = Reward(ItemIds::Gems, std::max(report.dungeongold(), 0) / CoinsOfAGem); break;
    // The comparison serves as the count: one coin for three stars, otherwise 0, which is removed
    // below.
    case EquipmentTrial: prize = Reward(ItemIds::ReviveCoin, stars == 3); break;
    case TankTrial: prize = Reward(ItemIds::Gems, GemsOfAStar * stars); break;
    case TalentBoss: // never beaten, so only its boxes count
        // Replaces the experience for fields. Each box whose BossHp the damage has reached counts,
        // so three boxes give 150.
        experience = ExperienceOfABossBox * std::ranges::count_if(m_Rows->BossStage, [&](const main::BossStage& box) {
                         return box.StageId == stageId && box.BossHp <= report.bossstagehurt();
                     });
        break;
    default: break;
    }

    Rewards rewards{Reward(ItemIds::Experience, static_cast<std::int32_t>(experience)), prize};
    // A prize that no case has set still has the number 0 and goes too, so a run that earned
    // nothing gives an empty list.
    std::erase_if(rewards, [](const RewardInfo& reward) { return reward.rewardnum() == 0; });
    return rewards;
}

ServerTables::Rewards ServerTables::GoodsOf(std::string_view productId) const {
    Rewards goods;
    const auto product = std::ranges::find(m_Rows->Iap, productId, &main::Iap::IapID);
    if (product == m_Rows->Iap.end())
        return goods;
    for (const std::string& entry : product->Rewards) {
        const std::vector<std::string_view> pieces = LumoFramework::Split(entry, ',');
        int itemId = 0, count = 0;
        // An entry is an item id and a count, so "2,100" grants 100 gems. One that doesn't have
        // exactly two numbers is skipped, and the rest of the product is still granted.
        if (pieces.size() == 2 && Engine::TryParseNumber(pieces[0], itemId) && Engine::TryParseNumber(pieces[1], count))
            goods.push_back(Reward(itemId, count));
    }
    return goods;
}
