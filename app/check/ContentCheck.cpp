/*
 * Reads a folder of bundles much as the game does, and logs what would fail in play under the name
 * of the source file. A `VersionCheck` collects its items when it is made. `Run` first decodes
 * them, which fills the tables and the rows, and the later checks compare what has been gathered,
 * so their order matters. None of them returns a result: the verdict is whether the log's error
 * count has grown.
 */
#include "app/check/ContentCheck.h"

#include "app/check/ContentRows.h"
#include "app/check/References.h"
#include "battle/state/StageType.h"
#include "battle/world/QMChapterData.h"
#include "engine/assets/AssetBundle.h"
#include "engine/assets/BuiltIn.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/System.h"
#include "engine/scene/Template.h"
#include "engine/script/ScriptState.h"
#include "engine/tilemap/TileMapAsset.h"
#include "framework/commands/CommandChannel.h"
#include "framework/mvc/BaseDataManager.h"
#include "framework/resources/ResourcesConfig.h"
#include "framework/resources/download/ResourcesManifest.h"
#include "framework/util/LoggerHelper.h"
#include "framework/util/ScopeExit.h"
#include "packer/OriginsFile.h"
#include "shell/script/LuaLoader.h"
#include "tables/ConfigLoader.h"
#include "tables/TableConfigManager.h"

#include <fmt/ranges.h>

#include <map>
#include <ranges>
#include <regex>
#include <set>

using namespace Engine;
using namespace LumoFramework;
namespace fs = std::filesystem;

namespace {

/// Runs `work`, and puts the file's name in front of all that it logs or throws.
void Blame(const std::string& file, const std::function<void()>& work) {
    // The new sink passes its text on to the one it replaced, or to `Log::Print` when there was
    // none. Nested calls therefore add up: b inside a logs "a: b: text".
    Log::Sink outer;
    outer = Log::SetSink([&](LogLevel level, std::string_view text, const Object* context) {
        (outer ? outer : Log::Sink(Log::Print))(level, fmt::format("{0}: {1}", file, text), context);
    });
    // The sink refers to locals of this call, so it must be taken out again however the call ends.
    const ScopeExit restore([&] { Log::SetSink(outer); });
    // `Guard` runs while the new sink is in place, so an exception that it logs gets the file's
    // name too.
    LoggerHelper::Guard(work);
}

/// The check of one folder of bundles, together with the scenes and built-in resources.
class VersionCheck {
public:
    // The origins are read first, because `Add` looks each entry up in them. The bundles stay open
    // until the destructor, since items are decoded again in later checks.
    explicit VersionCheck(const fs::path& folder) : m_Origins(ParseJson(ReadFile(folder / Packer::OriginsFile))) {
        ResourcesManifest manifest;
        manifest.Load(folder / ResourcesConfig::AssetBundleInfoFile);
        for (const AssetBundleInfo& listed : manifest.ListBundles())
            if (const auto bundle = AssetBundle::Open(folder / listed.BundleName))
                Add(bundle, ReadBundleFile(folder / listed.BundleName));
        Add(nullptr, ReadBundleFile(System::DataFolder() / BuiltIn::FileName));
    }

    // Each item of a bundle holds the same pointer, so a bundle turns up here many times. `IsOpen`
    // lets only the first of them unload it.
    ~VersionCheck() {
        for (const Item& item : m_Items)
            if (item.Bundle && item.Bundle->IsOpen())
                item.Bundle->Unload();
    }

    void Run() {
        const std::size_t errorsBefore = Log::ErrorCount();
        for (const Item& item : m_Items)
            Blame(item.File, [&] { Read(item); });
        // This adds the rows of enemies and drawn levels, so it has to come before the references
        // are followed.
        ReadChapters();
        CheckMaps();
        CheckReferences(m_Rows);
        CheckScreens();
        // The look-ups stop at their first fault, which the lines above have told better.
        if (Log::ErrorCount() == errorsBefore)
            BuildLookups();
    }

private:
    struct Item {
        /// Null for a scene or a built-in resource.
        std::shared_ptr<AssetBundle> Bundle;
        // Keeps the raw bytes beside the name and class. `Read` parses these bytes itself, while
        // `Decode` goes through the game's loaders.
        BundleEntry Entry;
        std::string File;

        std::shared_ptr<Asset> Decode() const {
            return Bundle ? Bundle->LoadByViewName(Entry.ViewName) : BuiltIn::LoadByViewName(Entry.ViewName);
        }
        bool IsIn(std::string_view bundleName) const { return Bundle && Bundle->Name() == bundleName; }
    };

    /// What has no source file is left out: the bundles' manifest, and the copies that scenes take along.
    void Add(const std::shared_ptr<AssetBundle>& bundle, std::vector<BundleEntry> entries) {
        // The keys are bundle name, slash, view name. Scenes and built-in resources have no
        // bundle, so their keys begin with the slash, as in "/asset_X".
        for (BundleEntry& entry : entries)
            if (const Value* file =
                    FindEntry(*m_Origins.AsMap(), (bundle ? bundle->Name() : "") + '/' + entry.ViewName))
                m_Items.push_back({bundle, std::move(entry), file->ToString()});
    }

    // Gives the first match; an empty bundle name searches all items, those without a bundle
    // included. The pointer stays good because `m_Items` doesn't change once the constructor is
    // done.
    const Item* Find(std::string_view viewName, std::string_view bundleName = {}) const {
        const auto found = std::ranges::find_if(m_Items, [&](const Item& item) {
            return item.Entry.ViewName == viewName && (bundleName.empty() || item.IsIn(bundleName));
        });
        return found == m_Items.end() ? nullptr : &*found;
    }

    // The asset's row is added before the decoding, so one that fails is still listed by name. An
    // item that can't be decoded isn't parsed any further.
    void Read(const Item& item) {
        const auto& [viewName, className, bytes] = item.Entry;
        m_Rows.AddAsset(viewName, item.File);
        if (!item.Decode())
            return;
        if (item.IsIn(ConfigLoader::BundleName)) {
            // The table must be loaded first, since `AddTable` takes its records out of
            // `MainTable`.
            m_Tables.LoadTable(AssetNameOf(viewName), bytes);
            m_Rows.AddTable(m_Tables.MainTable, AssetNameOf(viewName), item.File);
        } else if (viewName.starts_with("lua_")) {
            // A syntax error leaves by an exception here, so a script that doesn't compile adds no
            // rows.
            Compile(bytes, AssetNameOf(viewName));
            m_Rows.AddScript(bytes, item.File);
        } else if (className == "Engine.Template" || className.ends_with("BehaviourTree") ||
                   className.ends_with("AnimatorController")) {
            m_Rows.AddJson(ParseJson(bytes), item.File);
        }
    }

    /// Throws for a syntax error; nothing of the script runs.
    void Compile(const std::string& script, std::string_view name) {
        // The script is handed over as a global, not pasted into the Lua line, so its quotes and
        // brackets can't disturb that line.
        m_Scripts.SetGlobal("script", script);
        // Lua shows a chunk name that begins with "=" as it stands, so the message names the
        // script instead of quoting its first line.
        m_Scripts.SetGlobal("name", fmt::format("={0}", name));
        // `loadstring` returns a function, or nil and a message. `select(2, ...)` leaves just the
        // message, which is absent when the script compiles.
        if (const Value fault = m_Scripts.DoString("return select(2, loadstring(script, name))"); !fault.IsNone())
            throw ContentError(fault.ToString());
    }

    // Needs all items to have been read, since the stages, their levels and the actors are
    // separate tables and may come in any order. A stage is passed over when its resource isn't
    // among the items or isn't a `QMChapterData`.
    void ReadChapters() {
        for (const main::Stage& stage : m_Tables.MainTable.Stage) {
            const Item* item = Find("asset_" + stage.BattleResource);
            const auto chapter = item && item->Entry.Class == "QMChapterData"
                                     ? std::dynamic_pointer_cast<QMChapterData>(item->Decode())
                                     : nullptr;
            if (!chapter)
                continue;
            m_Rows.AddLevels(*chapter, stage, m_Tables.MainTable, item->File);
            if (static_cast<StageType>(stage.Type) != StageType::DungeonOpenBox) // its boxes come by other clocks
                CheckWaves(*chapter, stage.ID, item->File);
        }
    }

    /// A wave without an enemy is passed over, and one that `WaveCD` doesn't count never comes.
    void CheckWaves(QMChapterData& chapter, int stageId, const std::string& file) const {
        for (const main::StageLevel& row : m_Tables.MainTable.StageLevel) {
            if (row.Chapter != stageId || !HasWaves(static_cast<StageLevelType>(row.LevelType)))
                continue;
            // The set sorts the groups and counts a repeated one once, so it can be compared with
            // 0, 1, 2 and so on. With three entries in `WaveCD`, the groups 0, 1, 2 pass, while 0,
            // 2 or 0, 1, 2, 3 are logged.
            std::set<int> groups;
            for (const QMCLevelData* wave : chapter.GetLevelDatas(row.Level))
                if (wave->GetEntityCount(QMC::EntityType::Enemy) > 0)
                    groups.insert(wave->group);
            const int waves = static_cast<int>(row.WaveCD.size());
            if (!std::ranges::equal(groups, std::views::iota(0, waves)))
                Log::Error(fmt::format("{0}, level {1}: the StageLevel row {2} calls {3} waves, but the groups with "
                                       "enemies are {{{4}}}",
                                       file, row.Level, row.ID, waves, fmt::join(groups, ", ")));
        }
    }

    void CheckMaps() const {
        // Several levels can share a map, which is then checked once, with the strictest demand.
        // With a `MaxLevel` of 10, a map for levels 3 and 10 needs a door, and one for level 10
        // alone doesn't, as nothing follows it.
        std::map<std::string, bool> needsDoor;
        for (const main::Stage& stage : m_Tables.MainTable.Stage)
            for (const main::StageLevel& level : m_Tables.MainTable.StageLevel)
                if (level.Chapter == stage.ID && IsChapter(static_cast<StageType>(stage.Type)))
                    needsDoor[level.MapResource] |= level.Level < stage.MaxLevel;
        // A name that leads to no item, or to something other than a tile map, is passed over
        // here.
        for (const auto& [name, doorLeadsOn] : needsDoor)
            if (const Item* item = Find("asset_" + name))
                if (const auto map = std::dynamic_pointer_cast<TileMapAsset>(item->Decode()))
                    CheckMap(*map, doorLeadsOn, item->File);
    }

    /// A battle looks for these by name. Without one it begins all the same, and can't be played.
    static void CheckMap(const TileMapAsset& map, bool needsDoor, const std::string& file) {
        const auto covers = [](const BlueprintLayer& layer) { return !layer.Map.Rectangles().empty(); };
        // An object counts under the name of its build layer or of a descendant in the template
        // that the layer sets. Either way the blueprint layer it is tied to must cover something,
        // since a layer without rectangles puts nothing on the map.
        const auto places = [&](std::string_view name) {
            return std::ranges::any_of(map.MapBuildLayers, [&](const BuildLayer& layer) {
                return covers(map.MapBlueprintLayers[layer.Blueprint]) &&
                       (layer.Name == name ||
                        (layer.Source && layer.Source->Root().GetTransform().FindDescendant(name)));
            });
        };
        const auto demand = [&](bool isThere, std::string_view what) {
            if (!isThere)
                Log::Error(fmt::format("{0}: a chapter is played here, but there is no {1}", file, what));
        };
        demand(std::ranges::any_of(
                   map.MapBlueprintLayers,
                   [&](const BlueprintLayer& layer) { return layer.Name == "Pa_Inside" && covers(layer); }),
               "cell of the layer Pa_Inside");
        demand(places("Player_BornPostion"), "object Player_BornPostion");
        demand(!needsDoor || places("DoorAni"), "door DoorAni, which prefab_Gate has");
    }

    /// A panel calls the functions of the global table that is named like its script's file, and is silent without one.
    void CheckScreens() const {
        // Looks at each kind of row, so a `LuaPath` is found in tables and in components alike.
        for (const auto& [kind, rows] : m_Rows.ByKind())
            for (const ContentRows::Row& row : rows)
                if (const auto path = row.Cells.find("LuaPath"); path != row.Cells.end())
                    CheckScreen(row.Place, path->second.front());
    }

    // The module has to be assigned at the very start of a line: for a script Foo, "Foo = {}" and
    // "Foo={}" pass, but an indented line or "local Foo = {}" doesn't.
    void CheckScreen(const std::string& place, const std::string& luaPath) const {
        const auto [bundle, name] = LuaLoader::PlaceOf(luaPath);
        // Bundles are named with their extension, which the path doesn't have, so it is added
        // before the search.
        const Item* script = Find("lua_" + name, bundle + std::string(ResourcesConfig::AssetBundleExtensionName));
        if (!script)
            Log::Error(fmt::format("{0}: LuaPath: there is no script {1}", place, luaPath));
        else if (!std::regex_search(script->Entry.Bytes, std::regex("(^|\n)" + name + " *=")))
            Log::Error(fmt::format("{0}: no line begins with \"{1} =\", the module of {2}", script->File, name, place));
    }

    void BuildLookups() const {
        // A folder without tables has nothing to build look-ups from, and isn't at fault for that.
        if (std::ranges::none_of(m_Items, [](const Item& item) { return item.IsIn(ConfigLoader::BundleName); }))
            return;
        // The loader fills managers of its own, apart from `m_Tables`, which already holds the
        // rows that `Read` has loaded.
        TableConfigManager tables;
        BaseDataManager data(CommandChannel::GetInstance());
        Blame("content/tables", [&] {
            // The loader gets its files from the items of this check, so it sees the tables of
            // this folder. A missing one is answered with null.
            ConfigLoader(tables, data).Load([this](std::string_view viewName) {
                const Item* item = Find(viewName);
                return item ? std::dynamic_pointer_cast<TextAsset>(item->Decode()) : nullptr;
            });
        });
    }

    Value m_Origins;
    std::vector<Item> m_Items;
    TableConfigManager m_Tables;
    ScriptState m_Scripts{std::make_shared<ScriptFileReader>()};
    ContentRows m_Rows;
};

} // namespace

bool CheckContent() {
    const auto isSound = [before = Log::ErrorCount()] { return Log::ErrorCount() == before; };
    // The check is a temporary, so its bundles are unloaded before the next folder opens its own.
    VersionCheck(ResourcesConfig::k_BundleFilePath()).Run();

    // A served version is mostly the same sources, whose faults would only be told again.
    if (const fs::path served = System::DataFolder() / "served"; isSound() && fs::is_directory(served))
        for (const fs::directory_entry& version : fs::directory_iterator(served))
            VersionCheck(version).Run();
    return isSound();
}
