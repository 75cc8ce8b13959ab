/*
 * Keeps the run's revives in one text preference, which each query parses afresh and each new
 * revive rewrites whole.
 */
#include "battle/state/ReviveHistory.h"

#include "engine/core/Numbers.h"
#include "framework/prefs/UPlayerPrefs.h"

#include <fmt/format.h>

#include <algorithm>
#include <ranges>

using namespace LumoFramework;

namespace {

/// The kinds, with "|" between them.
constexpr char Key[] = "RebornTimesPrefKey1";

} // namespace

const std::vector<int>& ReviveHistory::GetReborns() {
    // One list shared by all callers and refilled by each call. Pieces that don't parse as a
    // number are skipped.
    static std::vector<int> reborns;
    reborns.clear();
    const std::string stored = UPlayerPrefs::GetString(Key);
    for (const auto piece : std::views::split(stored, '|'))
        if (const auto kind = Engine::ParsePaddedNumber<int>({piece.begin(), piece.end()}))
            reborns.push_back(*kind);
    return reborns;
}

int ReviveHistory::getRebornTimesByType(int kind) {
    return static_cast<int>(std::ranges::count(GetReborns(), kind));
}

void ReviveHistory::SetReborns(int kind) {
    // A copy, so the shared list stays as parsed. With "1|2" stored, a low revive writes "1|2|1".
    std::vector<int> reborns = GetReborns();
    reborns.push_back(kind);
    UPlayerPrefs::SetString(Key, fmt::to_string(fmt::join(reborns, "|")));
}

void ReviveHistory::ClearReborns() {
    UPlayerPrefs::DeleteKey(Key);
}
