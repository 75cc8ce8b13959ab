#pragma once

#include "framework/commands/BaseCommandGroup.h"

/// Binds nothing: network answers go to handlers and scripts, not to commands.
class NetCommandGroup : public LumoFramework::BaseCommandGroup {
public:
    using BaseCommandGroup::BaseCommandGroup;
};
