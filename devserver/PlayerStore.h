#pragma once

#include <cstdint>
#include <deque>
#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

/// What the stand-in server knows of an account; the defaults are a new player's.
struct StoredPlayer {
    std::int64_t AccountId = 0;
    /// The device of the last account login; only it may open a session.
    std::string DeviceId;
    std::string PlatformId;
    std::string Name;
    std::int32_t Level = 1;
    /// Since that level was reached.
    std::int64_t Experience = 0;
    std::int64_t Gold = 2500;
    std::int64_t Ingot = 120;
    std::int32_t TankId = 1001;
    std::int32_t MainStageId = 10101;
    /// Whether that stage has been won too, which leaves no other to open.
    bool MainStageWon = false;
    bool TutorialDone = false;
    /// The stage whose battle report is still to come; 0 for none.
    std::int32_t RunningStageId = 0;
    /// The store's ids of the purchases that were credited.
    std::set<std::string> Orders;
    /// The tanks of the idle mode; empty until the player has chosen.
    std::vector<std::int32_t> IdleTeam;
    /// Since when idle rewards have been gathering, in seconds of Unix time; 0 before the first visit.
    std::int64_t IdleSince = 0;
    /// The day (UTC, counted from 1970) of the last quick collection, and how many that day has seen.
    std::int64_t QuickDay = 0;
    std::int32_t QuickCount = 0;
    /// Item id → how many, for all but the currencies. A new player has one revive coin.
    std::map<std::int32_t, std::int32_t> Bag{{14003, 1}};
    /// How many arena fights were begun, and the name of the one whose report is still to come.
    std::int32_t ArenaFights = 0;
    std::string ArenaChallengeId;
};

/// The stand-in server's accounts, kept in a JSON file that may be edited while the server is down.
class PlayerStore {
public:
    /// An empty path keeps them in memory only. Throws when the file exists and can't be read.
    explicit PlayerStore(std::filesystem::path file);

    StoredPlayer* Find(std::int64_t accountId);
    /// The account of the platform user, or else that of the device unless it belongs to another platform user.
    StoredPlayer* Find(const std::string& deviceId, const std::string& platformId);
    StoredPlayer& Add();

    /// Replaces the file in one step. Throws when it can't.
    void Save() const;

private:
    std::filesystem::path m_File;
    std::deque<StoredPlayer> m_Players;
};
