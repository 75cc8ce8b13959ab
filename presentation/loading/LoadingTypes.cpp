#include "presentation/loading/LoadingTypes.h"

#include "presentation/loading/UILoading.h"
#include "presentation/loading/UILoadingDialog.h"

void RegisterLoadingTypes() {
    Engine::Register<UILoading, UILoadingDialog>();
}
