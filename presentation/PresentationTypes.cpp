/*
 * Registers UILoading and DebugConsole with the engine in a single call.
 */
#include "presentation/PresentationTypes.h"

#include "presentation/DebugConsole.h"
#include "presentation/UILoading.h"

void RegisterPresentationTypes() {
    Engine::Register<UILoading, DebugConsole>();
}
