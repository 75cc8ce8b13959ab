#pragma once

#include "combat/skills/SkillTimingLine.h"

/// Starts the skill move `Num` of its owner, and ends it when it is stopped.
class SkillTimingLineSkillMove final : public SkillTimingLine {
    void OnTrigger() override;
    void OnStop() override;
};

/// Sets the turret's turn rate to `Num` thousandths. Only the next kind puts it back.
class SkillTimingLineLimitRotateSpeed final : public SkillTimingLine {
    void OnTrigger() override;
};

class SkillTimingLineResetRotateSpeed final : public SkillTimingLine {
    void OnTrigger() override;
};
