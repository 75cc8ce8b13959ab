/*
 * Turns the source files into named assets and checks them in four passes: reading the files,
 * building an atlas from each atlas folder, writing the two text maps, then walking the
 * references. The order matters, because atlases need the names of sprites read before, and the
 * maps list the atlases too. Whatever is read ends in Add, which stores it in m_Items and indexes
 * it by view name and by bundle. Faults gather in m_Faults, and the constructor throws them
 * together at its end.
 */
#include "packer/Catalogue.h"

#include "engine/core/Asset.h"
#include "engine/core/Convert.h"
#include "engine/core/Json.h"
#include "framework/resources/ResourcesConfig.h"
#include "packer/ContentKinds.h"
#include "tables/records/TableSource.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>

namespace Packer {

namespace fs = std::filesystem;
using Engine::AssetNameOf;
using Engine::ContentError;
using LumoFramework::ResourcesConfig;

namespace {

/// Scripts get this kind, which keeps them out of the bundle map.
constexpr std::string_view ScriptKind = "lua_";

// A slash becomes an underscore, so the folders "lua/UI" and "lua_ui" give the same bundle.
std::string BundleFileName(std::string name) {
    for (char& c : name)
        c = c == '/' ? '_' : c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
    name += ResourcesConfig::AssetBundleExtensionName;
    if (!ResourcesConfig::IsBundleFileName(name))
        throw ContentError(fmt::format("\"{0}\" can't be the name of a bundle", name));
    return name;
}

/// Notes for people, and what editors leave behind.
bool IsPassedOver(const fs::path& place) {
    const std::string name = place.filename();
    return name.starts_with('.') || name.ends_with('~') || name.ends_with(".md");
}

/// "file:line" of the first mention of a view name.
std::string PlaceOf(const Catalogue::Item& item, const std::string& viewName) {
    const std::string_view text = item.Entry.Bytes;
    // The quoted form is tried first, so that "png_a" isn't found inside "png_ab". Without any
    // mention the whole text is counted, which gives its last line.
    const std::size_t quoted = text.find('"' + viewName + '"');
    const std::string_view before = text.substr(0, quoted != text.npos ? quoted : text.find(viewName));
    return fmt::format("{0}:{1}", item.Origin, 1 + std::ranges::count(before, '\n'));
}

} // namespace

template <class Work>
void Catalogue::Try(const std::string& origin, Work&& work) {
    try {
        work();
    } catch (const std::exception& error) {
        m_Faults.push_back(fmt::format("{0}: {1}", origin, error.what()));
    }
}

Catalogue::Catalogue(const Sources& sources) {
    for (const auto& source : sources.Files())
        Try(source.second.Origin, [&] { Read(source.first, source.second); });
    AddAtlases();
    AddMaps();

    // `checked` is shared by all the walks, so an asset that several others refer to is walked
    // once. `trail` is empty again after each walk.
    std::set<const Item*> checked;
    std::vector<const Item*> trail;
    for (const Item& item : m_Items)
        CheckReferences(item, checked, trail);
    if (!m_Faults.empty())
        throw ContentError(fmt::format("{0}", fmt::join(m_Faults, "\n")));
}

// A folder names a script's bundle and the stem names the asset: "scripts/UI/Shop.lua" becomes
// "lua_Shop" in the bundle "lua_ui" plus the extension. Tables share one fixed bundle and protos
// another, whatever folder they lie in.
void Catalogue::Read(const fs::path& place, const Sources::File& file) {
    const fs::path top = *place.begin();
    const fs::path inside = place.lexically_relative(top);
    const fs::path ending = place.extension();
    const std::string name = place.stem();

    // This comes before IsPassedOver, because ReadBundled enters the bundle even for a file that
    // it then passes over.
    if (top == "bundles")
        return ReadBundled(inside, file);
    if (IsPassedOver(place))
        return;
    if (place == "resource-version")
        m_Version = Engine::ValueAs<std::int32_t>(Engine::ParseJson(file.Bytes));
    else if (top == "builtin")
        ReadAsset(inside, {}, file);
    else if (top == "scenes" && ending == ".scene")
        ReadAsset(place.filename(), {}, file);
    else if (top == "scripts" && ending == ".lua")
        AddText(std::string(ScriptKind) + name, file.Bytes, BundleFileName(("lua" / inside).parent_path()),
                file.Origin);
    else if (top == "tables" && ending == ".tsv")
        AddText("bytes_" + name, CompileTable(name, file.Bytes), BundleFileName("configdata"), file.Origin);
    else if (top == "protos" && ending == ".proto")
        AddText("bytes_pb_" + name, file.Bytes, BundleFileName("lua_protos"), file.Origin);
    else
        throw ContentError("such a file has no place here; see content/README.md");
}

void Catalogue::ReadBundled(const fs::path& inBundles, const Sources::File& file) {
    if (!inBundles.has_parent_path()) {
        if (IsPassedOver(inBundles))
            return;
        throw ContentError("it must lie in the folder of a bundle");
    }
    const std::string bundle = BundleFileName(*inBundles.begin());
    m_Bundles.try_emplace(bundle);
    if (IsPassedOver(inBundles))
        return;
    // A scene is loaded without bundles, wherever its source lies.
    ReadAsset(inBundles.filename(), inBundles.extension() == ".scene" ? std::string() : bundle, file);
    // ReadAsset has just put the item at the back of m_Items; had it thrown, the file would join
    // no atlas. A sprite in "shop/a.spriteatlas/b.spriteatlas" is listed in both atlases.
    for (fs::path folder = inBundles.parent_path(); !folder.empty(); folder = folder.parent_path())
        if (folder.extension() == ".spriteatlas")
            m_AtlasFolders[folder].push_back(m_Items.back().Entry.ViewName);
}

void Catalogue::ReadAsset(const fs::path& name, const std::string& bundle, const Sources::File& file) {
    const ContentKind* kind = FindContentKind(name.extension().string());
    if (!kind)
        throw ContentError(fmt::format("no kind of asset has the ending \"{0}\"", name.extension().string()));
    // "Tank.prefab" becomes "prefab_Tank". Just the last ending goes, so "a.b.png" gives
    // "png_a.b".
    const std::string viewName = fmt::format("{0}_{1}", kind->Kind, fs::path(name).replace_extension().string());
    Item item{{viewName, std::string(kind->Class), file.Bytes}, bundle, file.Origin};
    // A faulty asset is still entered, so that those who refer to it aren't reported too.
    if (kind->Examine)
        Try(file.Origin, [&] { item.References = kind->Examine(item.Entry); });
    Add(std::move(item));
}

void Catalogue::AddText(std::string viewName, std::string bytes, std::string bundle, std::string origin) {
    Add({{std::move(viewName), "Engine.TextAsset", std::move(bytes)}, std::move(bundle), std::move(origin)});
}

void Catalogue::Add(Item added) {
    // The indexes keep pointers to items, which a deque's emplace_back leaves valid; a vector
    // could move them. The item stays even if a check below throws, so its references are still
    // walked.
    const Item& item = m_Items.emplace_back(std::move(added));
    const std::string& viewName = item.Entry.ViewName;
    // In the text that AddMaps writes, "|" parts the two fields and a line break ends the entry.
    if (viewName.find_first_of("|\r\n") != std::string::npos)
        throw ContentError("the maps can't hold this name");
    // The first item keeps the name and the later one gets the fault, since emplace doesn't
    // replace an entry.
    const auto enter = [&](std::map<std::string, const Item*>& items, std::string_view name) {
        if (const auto [other, isNew] = items.emplace(name, &item); !isNew)
            throw ContentError(fmt::format("the name \"{0}\" is taken by {1}", name, other->second->Origin));
    };
    if (!viewName.starts_with(ScriptKind))
        enter(m_ByViewName, viewName);
    // Scripts are entered here too, so two of the same name must lie in different bundles.
    if (!item.Bundle.empty())
        enter(m_Bundles[item.Bundle], AssetNameOf(viewName));
}

void Catalogue::AddAtlases() {
    // The atlas passes through ReadAsset as if it were a written file, such as
    // {"Sprites":[{"asset":"png_coin"}]}, so its links become the references that AddMaps reads.
    for (const auto& [folder, viewNames] : m_AtlasFolders) {
        nlohmann::json atlas;
        for (const std::string& viewName : viewNames)
            atlas["Sprites"].push_back({{"asset", viewName}});
        const fs::path& place = folder;
        const std::string origin = "bundles" / place;
        Try(origin, [&] { ReadAsset(place.filename(), BundleFileName(*place.begin()), {origin, atlas.dump()}); });
    }
}

void Catalogue::AddMaps() {
    const std::string home = BundleFileName("lua_common");
    std::string atlasMap;
    // The two maps aren't in m_ByViewName while the loop runs, so their own lines are put in here.
    std::string bundleMap = fmt::format("bytes_AtlasMap|{0}\nbytes_BundleMap|{0}\n", home);
    for (const auto& [viewName, item] : m_ByViewName) {
        if (item->Bundle.empty())
            continue;
        bundleMap += fmt::format("{0}|{1}\n", viewName, item->Bundle);
        if (viewName.starts_with("spriteatlas_"))
            for (const std::string& sprite : item->References)
                atlasMap += fmt::format("{0}|{1}\n", AssetNameOf(sprite), viewName);
    }
    Try("the atlas map", [&] { AddText("bytes_AtlasMap", atlasMap, home, "the atlas map"); });
    Try("the bundle map", [&] { AddText("bytes_BundleMap", bundleMap, home, "the bundle map"); });
}

// Follows references depth first, with `trail` holding the path down to this item. If prefab_A
// refers to prefab_B and that back to prefab_A, the fault is placed at the mention in prefab_B.
// The trail is searched before going deeper, because prefab_A is already in `checked` and the call
// would return without reporting the loop.
void Catalogue::CheckReferences(const Item& item, std::set<const Item*>& checked, std::vector<const Item*>& trail) {
    if (!checked.insert(&item).second)
        return;
    trail.push_back(&item);
    // The set drops repeats, so a missing asset that is named five times in one file gives one
    // fault.
    for (const std::string& viewName : std::set(item.References.begin(), item.References.end())) {
        const auto found = m_ByViewName.find(viewName);
        if (found == m_ByViewName.end())
            m_Faults.push_back(fmt::format("{0}: there is no asset \"{1}\"", PlaceOf(item, viewName), viewName));
        else if (std::ranges::find(trail, found->second) != trail.end())
            m_Faults.push_back(fmt::format("{0}: \"{1}\" leads back to this asset", PlaceOf(item, viewName), viewName));
        else
            CheckReferences(*found->second, checked, trail);
    }
    trail.pop_back();
}

} // namespace Packer
