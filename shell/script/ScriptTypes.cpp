/*
 * Registers the script manager, its loader and helpers, and the panel and cell behaviours in a
 * single call.
 */
#include "shell/script/ScriptTypes.h"

#include "shell/script/LuaHelper.h"
#include "shell/script/LuaLoader.h"
#include "shell/script/Util.h"
#include "shell/script/VellumLuaBehaviour.h"

void RegisterScriptTypes() {
    Engine::Register<LuaManager, LuaLoader, LuaHelper, Util, LuaBehaviour, LuaBase, VellumLuaBehaviour,
                     VellumCellLuaBehaviour>();
}
