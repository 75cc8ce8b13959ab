#pragma once

#include "battle/flow/BattleFlow.h"
#include "framework/commands/BaseCommandGroup.h"

/// The base of the battle's groups, all of whose bindings are sequences.
class SequenceCommandGroup : public LumoFramework::BaseCommandGroup {
public:
    using BaseCommandGroup::BaseCommandGroup;

protected:
    template <class Signal, class... Commands>
    LumoFramework::CommandMapping& MapSequence() {
        LumoFramework::CommandMapping& mapping = SignalMapper().Map<Signal>();
        (mapping.To<Commands>(), ...);
        return mapping.InSequence();
    }
    /// `MapSequence` for a signal by which a mode is entered.
    template <class Signal, class... Commands>
    LumoFramework::CommandMapping& MapEntry() {
        LumoFramework::SignalOf<Signal>().AddListener(&BattleFlow::Enter);
        return MapSequence<Signal, Commands...>();
    }

    // Two groups bind these alike. The later binding replaces the earlier one, so they still run once.
    void MapWayOut();
    void MapWaves();
};

/// The sequences of a chapter, which the other modes borrow their waves, revives and way home from, and those of the
/// idle mode.
class BattleCommandGroup : public SequenceCommandGroup {
public:
    BattleCommandGroup(LumoFramework::BaseCommandChannel& channel, LumoFramework::BaseControllerCenter& controlCenter,
                       LumoFramework::BaseModelCenter& modelCenter, LumoFramework::BaseViewCenter& viewCenter);
};
