#include "presentation/widgets/WidgetTypes.h"

#include "presentation/widgets/DebugConsole.h"

void RegisterWidgetTypes() {
    Engine::Register<DebugConsole>();
}
