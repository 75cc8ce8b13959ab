#pragma once

#include "protocol/Messages.h"
#include "protocol/Stage.pb.h"
#include "tables/records/Table.h"

#include <filesystem>
#include <memory>
#include <vector>

/// The ids of the table `Item` that the server's rules name. That of the gems is also their `moneyType`. Coins are only
/// counted by a trial.
namespace ItemIds {
inline constexpr std::int32_t Coins = 1, Gems = 2, Experience = 4, ReviveCoin = 14003;
}

/// What the stand-in server knows from the sources of the game's tables: the stages, their rewards, and the products.
class ServerTables {
public:
    using Rewards = std::vector<Protocol::RewardInfo>;

    /// The discount on every revive, in percent.
    static constexpr int ReviveSale = 20;
    /// The kind of the cheaper revive.
    static constexpr int LowRevive = 1;

    /// With an empty path it knows no row. Throws when a table can't be read.
    explicit ServerTables(const std::filesystem::path& folder = {});

    static Protocol::RewardInfo Reward(std::int32_t itemId, std::int32_t count);

    /// One gate for each level; an unknown stage has none.
    Protocol::StageRecord PlanOf(int stageId) const;
    /// The stage that a win of this one opens; 0 for none.
    int NextOf(int stageId) const;
    int ChaptersBefore(int stageId) const;
    /// In gems, for revive number `index` of a run, counted from 0.
    int RevivePrice(int stageId, int kind, int index) const;
    /// What a run has earned, won or lost: some experience for each cleared field, and what the mode pays.
    Rewards RewardsOf(int stageId, const Protocol::BattleReport& report) const;
    /// What a purchase grants; nothing for an unknown product.
    Rewards GoodsOf(std::string_view productId) const;

private:
    std::shared_ptr<const main::Table> m_Rows;
};
