/*
 * Passes a guide step on to the panel that has registered itself, and drops the request while
 * there is none.
 */
#include "framework/ui/GuideController.h"

#include "engine/core/Describe.h"
#include "framework/ui/GuidePanel.h"

void GuideController::Describe(Engine::TypeBuilder<GuideController>& type) {
    type.Base<IModule>()
        .Property("guidePanel", &GuideController::guidePanel)
        .Method("ShowGuide", &GuideController::ShowGuide);
}

void GuideController::ShowGuide(int guideId) {
    if (guidePanel)
        guidePanel->ShowGuide(guideId);
}
