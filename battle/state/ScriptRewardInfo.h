#pragma once

#include "engine/core/Type.h"
#include "protocol/ItemList.pb.h"
#include "protocol/Messages.h"

/// A reward as scripts hold it. They know the class as `RewardInfo`.
struct ScriptRewardInfo {
    static void Describe(Engine::TypeBuilder<ScriptRewardInfo>& type);

    static std::vector<ScriptRewardInfo> ListOf(const std::vector<Protocol::RewardInfo>& rewards);

    Protocol::RewardInfo Message;
};
