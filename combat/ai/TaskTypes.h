#pragma once

/// Makes all tasks known to tree files. Their classes stand in the sources of this folder, a family in each: trees name
/// them and their described fields, and no code does.
void RegisterTaskTypes();

void RegisterTargetingTasks();
void RegisterCastTasks();
void RegisterPathTasks();
void RegisterMovementTasks();
void RegisterFacingTasks();
void RegisterEffectTasks();
void RegisterLifeTasks();
void RegisterEventTasks();
void RegisterTutorialTasks();
void RegisterConditionTasks();
