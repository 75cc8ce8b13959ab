/*
 * Makes every family of tasks known by calling its function; a new family needs a call here.
 */
#include "combat/ai/TaskTypes.h"

void RegisterTaskTypes() {
    RegisterTargetingTasks();
    RegisterCastTasks();
    RegisterPathTasks();
    RegisterMovementTasks();
    RegisterFacingTasks();
    RegisterEffectTasks();
    RegisterLifeTasks();
    RegisterEventTasks();
    RegisterTutorialTasks();
    RegisterConditionTasks();
}
