/*
 * Keeps the accounts in a deque that is loaded once from a JSON file and written back whole by
 * Save. Find and Add give out pointers and references into that deque, so a caller's changes reach
 * the file only with the next Save.
 */
#include "devserver/PlayerStore.h"

#include <fmt/core.h>
#include <nlohmann/json.hpp>

#include <fstream>

// A key that the file lacks keeps its default, so a file from before a field was added still
// loads. A field that isn't listed here is lost at a restart.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(StoredPlayer, AccountId, DeviceId, PlatformId, Name, Level, Experience,
                                                Gold, Ingot, TankId, MainStageId, MainStageWon, TutorialDone,
                                                RunningStageId, Orders, IdleTeam, IdleSince, QuickDay, QuickCount, Bag,
                                                ArenaFights, ArenaChallengeId)

PlayerStore::PlayerStore(std::filesystem::path file) : m_File(std::move(file)) {
    if (m_File.empty() || !std::filesystem::exists(m_File))
        return;
    try {
        nlohmann::json::parse(std::ifstream(m_File)).get_to(m_Players);
    } catch (const nlohmann::json::exception& error) {
        throw std::runtime_error(fmt::format("can't read the players of {0}: {1}", m_File.string(), error.what()));
    }
}

StoredPlayer* PlayerStore::Find(std::int64_t accountId) {
    const auto found = std::ranges::find(m_Players, accountId, &StoredPlayer::AccountId);
    return found == m_Players.end() ? nullptr : &*found;
}

StoredPlayer* PlayerStore::Find(const std::string& deviceId, const std::string& platformId) {
    // Goes through all accounts before devices are compared, so that an earlier account of the
    // same device can't win over the platform user's own.
    for (StoredPlayer& player : m_Players)
        if (!platformId.empty() && player.PlatformId == platformId)
            return &player;
    for (StoredPlayer& player : m_Players)
        if (player.DeviceId == deviceId && (platformId.empty() || player.PlatformId.empty()))
            return &player;
    return nullptr;
}

StoredPlayer& PlayerStore::Add() {
    // The first account gets 1001; after 1001 and 1005 comes 1006. Appending to a deque leaves
    // references to the other players valid.
    std::int64_t highest = 1000;
    for (const StoredPlayer& player : m_Players)
        highest = std::max(highest, player.AccountId);
    return m_Players.emplace_back(StoredPlayer{.AccountId = highest + 1});
}

void PlayerStore::Save() const {
    if (m_File.empty())
        return;
    if (m_File.has_parent_path())
        std::filesystem::create_directories(m_File.parent_path());
    const std::string beside = m_File.string() + ".new";
    std::ofstream out(beside);
    out << nlohmann::json(m_Players).dump(2) << '\n';
    // Closing flushes, so a full disk shows in the check below, before the rename replaces the old
    // file.
    out.close();
    if (!out)
        throw std::runtime_error("can't write " + beside);
    std::filesystem::rename(beside, m_File);
}
