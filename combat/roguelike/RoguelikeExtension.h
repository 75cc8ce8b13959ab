#pragma once

#include <memory>

class RoguelikeCondition;
class RoguelikeExit;
class RoguelikeTrigger;

/// Makes the parts of a passive skill from the codes of its row. Each family's kinds and table are in one source:
/// RoguelikeTriggerKinds.cpp, RoguelikeConditionKinds.cpp, RoguelikeExitKinds.cpp.
struct RoguelikeExtension {
    /// An unknown code gives the immediate kind.
    static std::unique_ptr<RoguelikeTrigger> GetRoguelikeTrigger(int triggerType);
    /// An unknown code gives one that always holds.
    static std::unique_ptr<RoguelikeCondition> GetRoguelikeCondition(int conditionType);
    /// An unknown code gives one that never acts.
    static std::unique_ptr<RoguelikeExit> GetRoguelikeExit(int exitType);
};
