#pragma once

#include "engine/core/System.h"

/// Where scripts lie while they are plain files, and the switches of the script state.
struct LuaConst {
    static constexpr char LuaScriptsFolder[] = "Game/LuaScripts";
    static constexpr char m_LuaScriptsExt[] = ".lua";
    static constexpr char osDir[] = "Android";

    static std::filesystem::path luaDir() { return Engine::System::DataFolder() / LuaScriptsFolder; }
    /// Libraries that the scripts bring along.
    static std::filesystem::path libraryDir() { return luaDir() / "3rd"; }
    /// On a device.
    static std::filesystem::path luaResDir() { return Engine::System::PersistentFolder() / osDir / "Lua"; }
    /// Of the remote debugger's module.
    static std::filesystem::path zbsDir() { return luaResDir() / "mobdebug/"; }

    static inline bool openLuaSocket = true;
    static constexpr bool openLuaDebugger = false;
};
