#pragma once

#include "framework/commands/BaseCommandGroup.h"

/// Answers the scripts' requests to bind the account to a user of the platform.
class BinderCommandGroup : public LumoFramework::BaseCommandGroup {
public:
    BinderCommandGroup(LumoFramework::BaseCommandChannel& channel, LumoFramework::BaseControllerCenter& controlCenter,
                       LumoFramework::BaseModelCenter& modelCenter, LumoFramework::BaseViewCenter& viewCenter);
};
