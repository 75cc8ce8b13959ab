#pragma once

#include "framework/commands/BaseCommandGroup.h"

namespace LumoFramework {

/// Binds the signals of SoundSignals.h to their commands. The application's controller centre creates it.
class SoundCommandGroup : public BaseCommandGroup {
public:
    SoundCommandGroup(BaseCommandChannel& channel, BaseControllerCenter& controlCenter, BaseModelCenter& modelCenter,
                      BaseViewCenter& viewCenter);
};

} // namespace LumoFramework
