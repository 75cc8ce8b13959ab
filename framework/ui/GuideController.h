#pragma once

#include "framework/core/IModule.h"

namespace LumoFramework {
class GuidePanel;
}

/// The module through which the one guide panel is reached.
class GuideController : public LumoFramework::IModule {
public:
    static void Describe(Engine::TypeBuilder<GuideController>& type);

    /// Shows that step, or hides the guide for 0. Nothing happens without a panel.
    void ShowGuide(int guideId);

    /// Set by the panel itself.
    Engine::Handle<LumoFramework::GuidePanel> guidePanel;
};
