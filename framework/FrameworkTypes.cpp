/*
 * Registers the framework's classes and enums in one pass, group by group, and leaves the network
 * types to `RegisterNetworkTypes`. Classes are passed as template arguments, while enums need a
 * written list that pairs each name with its value. A new class or enumerator has to be added to
 * these lists by hand.
 */
#include "framework/FrameworkTypes.h"

#include "engine/core/Describe.h"
#include "framework/commands/BaseCommandGroup.h"
#include "framework/mvc/BaseControllerCenter.h"
#include "framework/mvc/BaseModelCenter.h"
#include "framework/mvc/BaseViewCenter.h"
#include "framework/network/NetworkTypes.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/resources/AtlasManager.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/resources/SceneLoadManager.h"
#include "framework/signals/ContextSignals.h"
#include "framework/sound/SoundManager.h"
#include "framework/sound/SoundSignals.h"
#include "framework/timers/TimersManager.h"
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

using Engine::DescribeEnum;
using Engine::Register;

void RegisterFrameworkTypes() {
    Register<InjectorFactory, IModule, BaseControllerCenter, BaseModelCenter, BaseViewCenter, BaseDataManager,
             BaseBusinessObject>();
    // Each instance of a template is a type of its own, so `Signal<>` and `Signal<std::string>`
    // are listed separately; a signal with other arguments needs its own entry.
    Register<BaseSignal, Signal<>, Signal<std::string>, PlaySFXSignal>();
    Register<Mapping, Mapper, CommandMapping, CommandMapper, SignalCommandMapper, EventCommandMapper, EventMapping,
             EventDispatcher, TmEvent, BaseCommandChannel, CommandChannel>();
    Register<TimersManager, Timer, ObjectPool, PrefabPool, ObjectPoolManager, SoundManager, UPlayerPrefs>();
    DescribeEnum<TIME>({{"DELTA_TIME", TIME::DELTA_TIME}, {"UNSCALED_DELTA_TIME", TIME::UNSCALED_DELTA_TIME}});

    RegisterNetworkTypes();
    Register<ResourcesManager, AtlasManager, SceneLoadManager>();

    Register<View, UIView, UIBase, UIManager>();
    Register<LanguageManager, UILanguageText, UIChangeFont>();
    Register<GuideController, GuidePanel, GuideItemCollector, GuideConfig_SO>();
    Register<TouchEventTrigger, TouchScrollRect, CircleImage, RectMask, MaskFilter, GuideMask>();

    // The names are plain strings that the compiler doesn't compare with the enumerators. When an
    // enumerator is renamed, its string keeps the old name until it is changed too.
    DescribeEnum<UILayer>({{"Main", UILayer::Main},
                           {"Dialog", UILayer::Dialog},
                           {"Tips", UILayer::Tips},
                           {"Toast", UILayer::Toast},
                           {"Guide", UILayer::Guide}});
    // The capital L in "OverLay" follows the enumerator, and a lookup by name has to spell it the
    // same way.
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
