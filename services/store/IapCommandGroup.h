#pragma once

#include "framework/commands/BaseCommandGroup.h"

struct IapCommandEvent {
    /// The store has taken the player's money; with the `Engine::StoreProduct`.
    static constexpr char IapPayStart[] = "IapPayStart";
};

/// Has every paid purchase reported to the server.
class IapCommandGroup : public LumoFramework::BaseCommandGroup {
public:
    IapCommandGroup(LumoFramework::BaseCommandChannel& channel, LumoFramework::BaseControllerCenter& controlCenter,
                    LumoFramework::BaseModelCenter& modelCenter, LumoFramework::BaseViewCenter& viewCenter);
};
