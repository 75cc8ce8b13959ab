/*
 * Passes a time line's trigger and stop on to the owner's skill move or turn rate. Stopping names
 * the move by its row, so a different move that has taken its place runs on.
 */
#include "combat/skills/MotionSteps.h"

#include "battle/entities/Entity.h"
#include "combat/skills/SkillMoveSystem.h"
#include "framework/util/GameConst.h"

using namespace LumoFramework;

void SkillTimingLineSkillMove::OnTrigger() {
    if (SkillMoveSystem* moves = Owner().GetSkillMoveSystem())
        moves->TriggerSkillMove(Num());
}

void SkillTimingLineSkillMove::OnStop() {
    if (SkillMoveSystem* moves = Owner().GetSkillMoveSystem())
        moves->StopSkillMove(Num());
}

void SkillTimingLineLimitRotateSpeed::OnTrigger() {
    // A `Num` of 1500 sets a rate of 1.5.
    Owner().SetRotateSpeed(static_cast<float>(Num()) * GameConst::MilliValue);
}

void SkillTimingLineResetRotateSpeed::OnTrigger() {
    Owner().ResetRotateSpeed();
}
