#pragma once

namespace LumoFramework {

/// Publishes the network module, the error ids, and the one message that scripts see as a class: `RewardInfo`.
void RegisterNetworkTypes();

} // namespace LumoFramework
