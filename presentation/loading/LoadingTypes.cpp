#include "presentation/loading/LoadingTypes.h"

#include "presentation/loading/UILoading.h"

void RegisterLoadingTypes() {
    Engine::Register<UILoading>();
}
