/*
 * Finds the text of a script for the script state, by file name. Until `UseBundles` is called,
 * `ReadFile` leaves the search to the base reader and the folders added in the constructor;
 * afterwards it turns the name into a bundle and an asset and looks only there. Bundles are opened
 * on demand or ahead through `AddBundle`, and both ways share one map.
 */
#include "shell/script/LuaLoader.h"

#include "engine/assets/AssetBundle.h"
#include "engine/core/Describe.h"
#include "framework/core/InjectorFactory.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/util/AppConst.h"
#include "shell/script/LuaConst.h"

#include <boost/algorithm/string/case_conv.hpp>
#include <boost/algorithm/string/erase.hpp>

using namespace LumoFramework;

namespace {

// The classic locale keeps bundle names the same whatever language the device is set to.
std::string Lower(const std::string& text) {
    return boost::to_lower_copy(text, std::locale::classic());
}

/// For scripts.
Engine::Handle<LuaLoader> newest;

} // namespace

void LuaLoader::Describe(Engine::TypeBuilder<LuaLoader>& type) {
    type.StaticProperty("Instance", [] { return newest; }).Method("AddBundle", &LuaLoader::AddBundle);
}

// The resources manager is looked up just this once, so it has to exist before the loader does;
// otherwise no bundle can be opened.
LuaLoader::LuaLoader() : m_ResMgr(InjectorFactory::Find<ResourcesManager>()) {
    newest = this;
    for (const auto& folder : {LuaConst::luaDir(), LuaConst::libraryDir(), LuaConst::luaResDir()})
        AddSearchPath(folder);
}

// A name without a folder, such as "Main", lies in the bundle "lua". Only the bundle's name is
// lowered; the asset keeps its case.
LuaLoader::Place LuaLoader::PlaceOf(std::string_view fileName) {
    Place place{"lua", std::string(fileName)};
    if (const std::size_t slash = fileName.rfind('/'); slash != fileName.npos && slash > 0) {
        place.Bundle = Lower("lua_" + std::string(fileName.substr(0, slash)));
        std::ranges::replace(place.Bundle, '/', '_');
        place.Asset = fileName.substr(slash + 1);
    }
    if (place.Asset.ends_with(LuaConst::m_LuaScriptsExt))
        boost::erase_all(place.Asset, LuaConst::m_LuaScriptsExt);
    return place;
}

std::string LuaLoader::ModuleOf(std::string_view luaPath) {
    return boost::erase_all_copy(std::string(luaPath.substr(luaPath.rfind('/') + 1)), LuaConst::m_LuaScriptsExt);
}

std::optional<std::string> LuaLoader::ReadFile(std::string_view fileName) {
    if (!m_BundleMode)
        return ScriptFileReader::ReadFile(fileName);

    const Place place = PlaceOf(fileName);
    Engine::AssetBundle* bundle = BundleOf(place.Bundle);
    const auto script = bundle ? bundle->Load<Engine::TextAsset>(place.Asset) : nullptr;
    if (!script)
        return std::nullopt;
    bundle->UnloadAsset(*script);
    return script->Bytes();
}

Engine::AssetBundle* LuaLoader::BundleOf(const std::string& name) {
    // One that was unloaded behind the loader's back is empty, and is opened anew.
    if (const auto known = m_Bundles.find(name); known == m_Bundles.end() || !known->second->IsOpen())
        AddBundle(name + AppConst::ExtName);
    const auto opened = m_Bundles.find(name);
    return opened == m_Bundles.end() ? nullptr : opened->second.get();
}

// The key loses the suffix and is lowered to match what `PlaceOf` produces. A failed opening
// leaves the map as it was.
void LuaLoader::AddBundle(const std::string& bundleName) {
    if (auto bundle = m_ResMgr ? m_ResMgr->LoadBundleSync(bundleName, /*bResident=*/false) : nullptr)
        m_Bundles[Lower(boost::erase_all_copy(bundleName, AppConst::ExtName))] = std::move(bundle);
}
