#include "presentation/widgets/WidgetTypes.h"

#include "presentation/widgets/DebugConsole.h"
#include "presentation/widgets/DeveloperKeys.h"
#include "presentation/widgets/DraggedTanks.h"
#include "presentation/widgets/MaterialSelectTextureUtil.h"
#include "presentation/widgets/PressWidgets.h"
#include "presentation/widgets/SimpleTips.h"
#include "presentation/widgets/UICommonTipsDialog.h"
#include "presentation/widgets/UIEscManager.h"
#include "presentation/widgets/UIRotate.h"

void RegisterWidgetTypes() {
    Engine::Register<WidgetEvent, UIAnyClickCloseView, UIClickOutSideButton, SelfChooseItemPressButton>();
    Engine::Register<UISimpleClickView, UISimpleTipView, UISimpleTipViewNoDestroy, UIRotate>();
    Engine::Register<TankUIDragButton, ArenaDragTank, ArenaTankItem, MaterialSelectTextureUtil>();
    Engine::Register<InGamePageTesty, TestNoviceGuide>();
    Engine::Register<DebugConsole, UICommonTipsDialog, UIEscManager>();
}
