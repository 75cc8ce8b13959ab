#pragma once

// Each makes a family of tasks known to tree files. Their classes stand in the sources of this folder: trees name them
// and their described fields, and no code does.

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
