#include "presentation/widgets/WidgetTypes.h"

#include "presentation/widgets/DebugConsole.h"
#include "presentation/widgets/UICommonTipsDialog.h"
#include "presentation/widgets/UIEscManager.h"

void RegisterWidgetTypes() {
    Engine::Register<DebugConsole, UICommonTipsDialog, UIEscManager>();
}
