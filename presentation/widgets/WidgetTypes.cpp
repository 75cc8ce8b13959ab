/*
 * Registers the widget classes and their enums with the engine in a single call, so that they can
 * be reached by name. The types themselves say what they expose, in their Describe functions; this
 * code only lists them. Drag and drop types are left to a function of their own.
 */
#include "presentation/widgets/WidgetTypes.h"

#include "engine/core/Describe.h"
#include "presentation/widgets/DebugConsole.h"
#include "presentation/widgets/DeveloperKeys.h"
#include "presentation/widgets/DragDrop.h"
#include "presentation/widgets/DraggedTanks.h"
#include "presentation/widgets/MaterialSelectTextureUtil.h"
#include "presentation/widgets/PageView.h"
#include "presentation/widgets/PressWidgets.h"
#include "presentation/widgets/RecyclingLists.h"
#include "presentation/widgets/SimpleTips.h"
#include "presentation/widgets/UICommonTipsDialog.h"
#include "presentation/widgets/UIEscManager.h"
#include "presentation/widgets/UIRotate.h"

// A new widget class has to be added to one of these lists.
void RegisterWidgetTypes() {
    Engine::Register<WidgetEvent, UIAnyClickCloseView, UIClickOutSideButton, SelfChooseItemPressButton>();
    Engine::Register<UISimpleClickView, UISimpleTipView, UISimpleTipViewNoDestroy, UIRotate>();
    Engine::Register<TankUIDragButton, ArenaDragTank, ArenaTankItem, MaterialSelectTextureUtil>();
    Engine::Register<InGamePageTesty, TestNoviceGuide>();
    Engine::Register<DebugConsole, UICommonTipsDialog, UIEscManager>();

    Engine::Register<PageView, RecyclingList, UIVertical, UIHorizontal>();
    Engine::DescribeEnum<ScrollMode>({{"Always", ScrollMode::Always}, {"Nearest", ScrollMode::Nearest}});
    // Names are written out apart from the enumerators, so renaming an enumerator leaves its
    // registered name alone, and a new one needs its own entry.
    Engine::DescribeEnum<PageViewStatus>({{"Idel", PageViewStatus::Idel},
                                          {"BeginDrag", PageViewStatus::BeginDrag},
                                          {"EndDrag", PageViewStatus::EndDrag},
                                          {"Arrived", PageViewStatus::Arrived},
                                          {"AutoMoving", PageViewStatus::AutoMoving},
                                          {"Moving", PageViewStatus::Moving}});
    RegisterDragDropTypes();
}
