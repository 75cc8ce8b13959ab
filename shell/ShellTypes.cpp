#include "shell/ShellTypes.h"

#include "engine/EngineTypes.h"
#include "framework/FrameworkTypes.h"
#include "shell/script/ScriptTypes.h"
#include "shell/session/SessionTypes.h"
#include "shell/startup/StartupTypes.h"
#include "tables/TableTypes.h"

void RegisterShellTypes() {
    Engine::RegisterEngineTypes();
    LumoFramework::RegisterFrameworkTypes();
    RegisterTableTypes();
    RegisterStartupTypes();
    RegisterSessionTypes();
    RegisterScriptTypes();
}
