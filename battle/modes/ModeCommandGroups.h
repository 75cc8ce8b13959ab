#pragma once

#include "battle/flow/BattleCommandGroup.h"

/// The coin, equipment and tank trials: one level of waves against the clock.
class TrialBattleCommandGroup : public SequenceCommandGroup {
public:
    TrialBattleCommandGroup(LumoFramework::BaseCommandChannel& channel,
                            LumoFramework::BaseControllerCenter& controlCenter,
                            LumoFramework::BaseModelCenter& modelCenter, LumoFramework::BaseViewCenter& viewCenter);
};

/// The defence: an ally must outlive the clock or the waves.
class DefenseBattleCommandGroup : public SequenceCommandGroup {
public:
    DefenseBattleCommandGroup(LumoFramework::BaseCommandChannel& channel,
                              LumoFramework::BaseControllerCenter& controlCenter,
                              LumoFramework::BaseModelCenter& modelCenter, LumoFramework::BaseViewCenter& viewCenter);
};

/// The open-box copy: one tank opens every box before the time is up.
class OpenBoxBattleCommandGroup : public SequenceCommandGroup {
public:
    OpenBoxBattleCommandGroup(LumoFramework::BaseCommandChannel& channel,
                              LumoFramework::BaseControllerCenter& controlCenter,
                              LumoFramework::BaseModelCenter& modelCenter, LumoFramework::BaseViewCenter& viewCenter);
};
