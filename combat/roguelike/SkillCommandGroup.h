/*
 * Declares the command group whose constructor makes all the bindings, so creating one is enough.
 */
#pragma once

#include "framework/commands/BaseCommandGroup.h"

/// Binds the signals of SkillSignals.h to `SkillManager`.
class SkillCommandGroup : public LumoFramework::BaseCommandGroup {
public:
    SkillCommandGroup(LumoFramework::BaseCommandChannel& channel, LumoFramework::BaseControllerCenter& controlCenter,
                      LumoFramework::BaseModelCenter& modelCenter, LumoFramework::BaseViewCenter& viewCenter);
};
