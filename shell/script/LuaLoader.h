#pragma once

#include "engine/core/Type.h"
#include "engine/script/ScriptFileReader.h"
#include "framework/util/TextMap.h"

namespace Engine {
class AssetBundle;
}
namespace LumoFramework {
class ResourcesManager;
}

/// The script state's reader: plain files at first, script bundles once the resources are ready. It opens each bundle
/// once and keeps it.
class LuaLoader final : public Engine::Object, public Engine::ScriptFileReader {
public:
    static void Describe(Engine::TypeBuilder<LuaLoader>& type);

    /// Where a script lies: "UI/Home/UIHome.lua" is the text asset "UIHome" of "lua_ui_home".
    struct Place {
        /// Without the bundles' suffix.
        std::string Bundle;
        std::string Asset;
    };
    static Place PlaceOf(std::string_view fileName);
    /// The global table that holds a screen's functions; it is called like the script's file.
    static std::string ModuleOf(std::string_view luaPath);

    LuaLoader();

    void UseBundles() { m_BundleMode = true; }
    std::optional<std::string> ReadFile(std::string_view fileName) override;
    /// Opens a script bundle ahead of its first script.
    void AddBundle(const std::string& bundleName);

private:
    /// Null when it can't be opened; the next call tries again.
    Engine::AssetBundle* BundleOf(const std::string& name);

    LumoFramework::ResourcesManager* m_ResMgr;
    bool m_BundleMode = false;
    LumoFramework::TextMap<std::shared_ptr<Engine::AssetBundle>> m_Bundles;
};
