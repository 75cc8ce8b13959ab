#pragma once

#include "engine/core/Object.h"
#include "protocol/Messages.h"

#include <vector>

namespace com::orvanta::online::message::proto {
class RewardInfo;
}

namespace LumoFramework {

/// Rewards for scripts to read and change in place. Scripts count its places from 0.
struct RewardInfoList : Engine::Object {
    static void Describe(Engine::TypeBuilder<RewardInfoList>& type);

    /// Never null. Shared, so that a reward which a script has taken out is the one in the list.
    std::vector<std::shared_ptr<Protocol::RewardInfo>> Items;
};

} // namespace LumoFramework
