/*
 * Makes the panel, language, guide and widget classes known to the engine's type registry,
 * together with the value names of three enums.
 */
#include "framework/ui/PanelTypes.h"

#include "engine/core/Describe.h"
#include "framework/ui/CircleImage.h"
#include "framework/ui/GuideController.h"
#include "framework/ui/GuidePanel.h"
#include "framework/ui/LanguageManager.h"
#include "framework/ui/TouchEventTrigger.h"
#include "framework/ui/TouchScrollRect.h"
#include "framework/ui/UIChangeFont.h"
#include "framework/ui/UILanguageText.h"
#include "framework/ui/UIManager.h"
#include "framework/ui/UIView.h"

namespace LumoFramework {

void RegisterPanelTypes() {
    using Engine::DescribeEnum;
    using Engine::Register;

    Register<View, UIView, UIBase, UIManager>();
    Register<LanguageManager, UILanguageText, UIChangeFont>();
    Register<GuideController, GuidePanel, GuideItemCollector, GuideConfig_SO>();
    Register<TouchEventTrigger, TouchScrollRect, CircleImage, RectMask, MaskFilter, GuideMask>();

    // The strings are separate from the enumerators, so a new layer needs its name here, besides a
    // higher UILayerCount and a path in the layer table of UIManager.cpp.
    DescribeEnum<UILayer>({{"Main", UILayer::Main},
                           {"Dialog", UILayer::Dialog},
                           {"Tips", UILayer::Tips},
                           {"Toast", UILayer::Toast},
                           {"Guide", UILayer::Guide}});
    // These strings are the names that the values are registered under; renaming an enumerator in
    // the code leaves them as they are.
    DescribeEnum<UIOpenType>(
        {{"Replace", UIOpenType::Replace}, {"Stack", UIOpenType::Stack}, {"OverLay", UIOpenType::OverLay}});
    DescribeEnum<UIStatus>({{"Create", UIStatus::Create},
                            {"Opening", UIStatus::Opening},
                            {"Opened", UIStatus::Opened},
                            {"Hide", UIStatus::Hide},
                            {"Closing", UIStatus::Closing},
                            {"Closed", UIStatus::Closed}});
}

} // namespace LumoFramework
