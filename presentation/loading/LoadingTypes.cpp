/*
 * Hands the two loading views and the two tip types to the engine's registration in one call.
 */
#include "presentation/loading/LoadingTypes.h"

#include "presentation/loading/LoadingLanguageManager.h"
#include "presentation/loading/UILoading.h"
#include "presentation/loading/UILoadingDialog.h"

void RegisterLoadingTypes() {
    Engine::Register<UILoading, UILoadingDialog, LoadingLanguageInfo, LoadingLanguageData>();
}
