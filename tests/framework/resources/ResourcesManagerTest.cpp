/*
 * Tests how bundles are loaded, counted, shared and released, and how the atlas lookups, commands
 * and signals build on that. The fixture launches a small set of bundles in which one depends on
 * the next, and the tests follow the reference counts of that chain. Asynchronous requests advance
 * frame by frame, so the number of frames a test runs is often part of what it checks. Files
 * written to the persistent path take precedence over the built-in ones, which lets a test replace
 * or damage a bundle and restore it by deleting the file.
 */
#include "engine/assets/AssetBundle.h"
#include "engine/core/Files.h"
#include "engine/core/Loop.h"
#include "engine/render/RenderTypes.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Template.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/mvc/CommonCommands.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/resources/AtlasManager.h"
#include "framework/resources/ResourceSignals.h"
#include "framework/resources/ResourcesConfig.h"
#include "tests/support/Allocations.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestContent.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;
namespace fs = std::filesystem;

namespace {

constexpr char Panel[] = "panel.motor3d";
constexpr char Frame[] = "frame.motor3d";
constexpr char Nail[] = "nail.motor3d";
constexpr char Texts[] = "texts.motor3d";
constexpr char Drawing[] = R"({"size": [8, 4], "border": [1, 1, 1, 1], "figures": []})";
// Differs from 0, which is the count of a bundle that is loaded but held by nobody.
constexpr int NotLoaded = -99;

/// "panel" depends on "frame", and that on "nail".
struct ResourcesManagerTest : testing::Test {
    // Called while `Resources` is initialised, so it may use only members declared before that
    // one.
    ResourcesManager& Launch() {
        RegisterRenderTypes();
        return Content.Add("bundles/panel/Panel.prefab", R"({"template": "prefab_Frame"})")
            .Add("bundles/frame/Frame.prefab", R"({"children": [{"name": "Corner", "template": "prefab_Nail"}]})")
            .Add("bundles/nail/Nail.prefab", "{}")
            .Add("bundles/texts/sfx_one.txt", "one")
            .Add("bundles/texts/Two.txt", "two")
            .Add("bundles/texts/Map.txt",
                 "a|1\r\nthree|fields|here\nno bar\n\n b | 2 \ra|3\npng_Two|texts.motor3d\nbytes_Gone|texts.motor3d")
            .Add("bundles/icons/Icons.spriteatlas/Coin.sprite", Drawing)
            .Add("bundles/pictures/Sky.sprite", Drawing)
            .Launch();
    }

    int Count(std::string_view bundle) const {
        const ResourcesInfo* info = Resources.FindLoaded(bundle);
        return info ? info->RefCount : NotLoaded;
    }
    // In the order of dependency, so a reference on the first bundle usually shows in the later
    // ones too.
    std::vector<int> Counts() const { return {Count(Panel), Count(Frame), Count(Nail)}; }

    /// Notes "<label>:<asset name>".
    ResourcesManager::ActionMotorObject Note(std::string label = {}) {
        // The label is copied because the callback runs frames later. A request that failed is
        // noted as "none".
        return [this, label](const std::shared_ptr<Asset>& asset) {
            Heard.push_back(label + ':' + (asset ? asset->Name() : "none"));
        };
    }
    void Load(std::string_view viewName, bool resident = false, std::string label = {}) {
        Resources.LoadAssetAsync(viewName, TypeOf<Asset>(), resident, Note(label));
    }
    // More frames than the requests in these tests need, for tests where the exact frame does not
    // matter.
    static void Settle() { Loop::Frames(12); }
    /// After the launch, during which the built-in file would take its place.
    void Damage(std::string_view bundle) {
        Resources.InitManifest();
        Settle();
        // The junk is preferred to the intact built-in file, so loading fails until Repair removes
        // it.
        WriteFile(ResourcesConfig::GetPersistentDataPath(bundle), "junk");
    }
    static void Repair(std::string_view bundle) { fs::remove(ResourcesConfig::GetPersistentDataPath(bundle)); }

    LogCapture Log;
    // Has to stay above `Resources`, whose initialiser adds the files to it and launches.
    TestContent Content;
    ResourcesManager& Resources = Launch();
    std::vector<std::string> Heard;
};

TEST_F(ResourcesManagerTest, TheLaunchKeepsOnlyTheBundleOfTheMaps) {
    EXPECT_EQ(Count("Android"), NotLoaded);
    // The maps are still in use after the launch, while the bundle of the manifest is gone.
    EXPECT_EQ(Count("lua_common.motor3d"), 3);
    EXPECT_EQ(*Resources.GetBundleName("bytes_sfx_one"), Texts);
    EXPECT_EQ(*Resources.GetAtlasName("Coin"), "spriteatlas_Icons");
    EXPECT_THAT(Log.Errors(), ElementsAre());
}

TEST_F(ResourcesManagerTest, AMapTakesLinesOfTwoFieldsAsTheyStand) {
    Resources.InitializeBundleMap("bytes_Map", Texts);
    // Of two lines with the same key the later one wins. Carriage returns and line feeds both end
    // a line, blanks stay part of key and value, and lines with one or three fields are left out.
    EXPECT_EQ(*Resources.GetBundleName("a"), "3");
    EXPECT_EQ(*Resources.GetBundleName(" b "), " 2 ");
    for (const char* key : {"three", "no bar", "", "b"})
        EXPECT_EQ(Resources.GetBundleName(key), nullptr) << key;
    // A map that cannot be found leaves the earlier entries as they were.
    Resources.InitializeAtlasMap("bytes_Missing", Texts);
    EXPECT_NE(Resources.GetAtlasName("Coin"), nullptr);
}

TEST_F(ResourcesManagerTest, ASynchronousLoadStartsAtZeroAndTakesAllOfItsType) {
    const auto panel = Resources.LoadAssetSync<Template>("prefab_Panel");
    EXPECT_NE(panel->Root().GetTransform().Find("Corner"), nullptr);
    // The load that brings a bundle in does not count as a reference, neither for it nor for its
    // dependencies.
    EXPECT_THAT(Counts(), ElementsAre(0, 0, 0));
    EXPECT_EQ(Resources.LoadAssetSync<Template>("Panel", Panel), panel);
    // Asking for the wrong type gives nothing but still counts, so these two loads raise the whole
    // chain from 0 to 2.
    EXPECT_EQ(Resources.LoadAssetSync<TextAsset>("prefab_Panel"), nullptr);
    EXPECT_THAT(Counts(), ElementsAre(2, 2, 2));

    EXPECT_EQ(Resources.LoadAssetSync<TextAsset>("bytes_sfx_one")->Bytes(), "one");
    // A single request by type brought in all three texts of the bundle.
    EXPECT_EQ(Resources.FindLoaded(Texts)->AssetList.size(), 3u);
    // Releases what is loaded with a count of 0, which is true of the texts but not of the panel
    // with its 2.
    Resources.UnloadUnusedAssetBundle();
    EXPECT_EQ(Count(Texts), NotLoaded);
    EXPECT_EQ(Count(Panel), 2);
    EXPECT_EQ(Resources.LoadAsset<TextAsset>("Missing", Texts), nullptr);
}

TEST_F(ResourcesManagerTest, ReferencesAreCountedBundleByBundle) {
    EXPECT_FALSE(Resources.LoadAllAsset<Template>({}, Panel));
    // The bundle is not loaded yet, so this has no effect on the counts below.
    Resources.IncreaseRefCount("prefab_Panel");
    Load("prefab_Nail");
    Load("prefab_Panel");
    Settle();
    // Nail has one reference from its own request and one as a dependency of the panel.
    EXPECT_THAT(Counts(), ElementsAre(1, 1, 2));
    Resources.IncreaseRefCount("prefab_Frame");
    EXPECT_THAT(Counts(), ElementsAre(1, 2, 3));
    // Loading all assets counts for the named bundle only, unlike the call above, which raised the
    // dependencies as well.
    EXPECT_EQ(Resources.LoadAllAsset<Template>({}, Panel)->size(), 1u);
    EXPECT_THAT(Counts(), ElementsAre(2, 2, 3));
    // The last argument decides whether the dependencies lose a reference too. Here only the panel
    // goes from 2 to 1; the next call takes one from all three, and the panel is unloaded at 0.
    Resources.UnloadAssetBundle(Panel, false, false);
    EXPECT_THAT(Counts(), ElementsAre(1, 2, 3));
    Resources.UnloadViewConstBundle("prefab_Panel", false, true);
    EXPECT_THAT(Counts(), ElementsAre(NotLoaded, 1, 2));
}

TEST_F(ResourcesManagerTest, RequestsShareOneFileLoadAndCompleteInTheFrameAfterIt) {
    int files = 0;
    // Fires for each loaded file, so it shows whether two requests for one bundle opened it twice.
    InjectorFactory::Get<ResBundleLoadSuccessSignal>().AddListener([&] { ++files; });
    Load("bytes_Two", false, "first");
    Load("bytes_sfx_one", true, "second");
    // After two frames the file is there and both requests are counted, but the callbacks follow
    // only in the third, in the order of the requests.
    Loop::Frames(2);
    EXPECT_EQ(Count(Texts), 2);
    EXPECT_TRUE(Heard.empty());
    Loop::Frames();
    EXPECT_THAT(Heard, ElementsAre("first:Two", "second:sfx_one"));
    EXPECT_EQ(files, 1);
    EXPECT_FALSE(Resources.IsResident(Texts)) << "only the request that starts the load decides";

    // Even when the bundle is already loaded the callback does not run inside the call but in the
    // next frame.
    Load("bytes_Two");
    EXPECT_EQ(Heard.size(), 2u);
    Loop::Frames();
    EXPECT_EQ(Heard.size(), 3u);
}

TEST_F(ResourcesManagerTest, ARequestWaitsForItsDependencies) {
    Resources.LoadBundleSync(Panel, true);
    EXPECT_FALSE(Resources.IsResident(Panel) || Resources.IsResident(Nail));
    // Takes the deepest dependency away while the panel itself stays loaded. The request then
    // needs three frames instead of the single one that a complete chain would take.
    Resources.UnloadAssetBundle(Nail, false, false);
    Load("prefab_Panel");
    Loop::Frames(2);
    EXPECT_TRUE(Heard.empty());
    Loop::Frames();
    EXPECT_THAT(Heard, ElementsAre(":Panel"));
}

TEST_F(ResourcesManagerTest, AResidentBundleGoesOnlyWhenNamedSoOrAsADependency) {
    Load("prefab_Nail", true);
    Load("bytes_Two", true);
    Settle();
    // The second argument has to be true to release a resident bundle by name; otherwise the call
    // leaves its count alone.
    Resources.UnloadAssetBundle(Texts, false, true);
    EXPECT_EQ(Count(Texts), 1);
    Resources.UnloadAssetBundle(Texts, true, true);
    EXPECT_EQ(Count(Texts), NotLoaded);
    EXPECT_FALSE(Resources.IsResident(Texts));

    Resources.LoadBundleSync(Frame, false);
    Resources.UnloadAssetBundle(Frame, false, true);
    // Nail keeps the reference of its own request after the frame bundle has gone.
    EXPECT_THAT(Counts(), ElementsAre(NotLoaded, NotLoaded, 1));
    Resources.UnloadAllAssetBundle();
    EXPECT_FALSE(Resources.FindLoaded(Nail) || Resources.IsResident(Nail));
}

TEST_F(ResourcesManagerTest, CallbacksMayThrowRequestAndReleaseDuringTheWalk) {
    // The exception is logged and must not keep the callbacks behind it from running.
    Resources.LoadAssetBundleAsync(Texts, false, [] { throw std::runtime_error("thrown"); });
    Resources.LoadAssetBundleAsync(Texts, false, [&] {
        Load("bytes_Two", false, "added");
        Resources.UnloadAssetBundle(Texts, false, true);
        // A nested run in the middle of the walk must neither repeat nor lose a callback.
        Resources.Execute(0);
    });
    Load("bytes_Two", false, "third");
    Loop::Frames(3);
    EXPECT_THAT(Heard, ElementsAre("third:Two", "added:Two"));
    EXPECT_THAT(Log.Errors(), ElementsAre(testing::HasSubstr("thrown")));
    // Four requests, counting the one added during the walk, less the one release.
    EXPECT_EQ(Count(Texts), 3);
}

TEST_F(ResourcesManagerTest, AnUnknownViewNameIsLoggedExceptByTheTypedRequest) {
    // The typed request ignores an unknown name silently. The untyped one logs it, and the two
    // calls after that log it and throw as well. No callback is run for any of them.
    Resources.LoadAssetAsync<Asset>("x_Typed", false, Note());
    Load("x_Untyped");
    EXPECT_THROW(Resources.LoadAssetSync<Asset>("x_Sync"), ContentError);
    EXPECT_THROW(Resources.IncreaseRefCount("x_Count"), ContentError);
    Resources.UnloadViewConstBundle("", true, true);
    Settle();
    EXPECT_TRUE(Heard.empty());
    EXPECT_THAT(Log.Errors(), ElementsAre("BundleNameMap not contains x_Untyped", "BundleNameMap not contains x_Sync",
                                          "BundleNameMap not contains x_Count", "BundleNameMap not contains "));
}

TEST_F(ResourcesManagerTest, TypedCallbacksDifferInWhatTheyDoWithTheWrongAsset) {
    // The callback is generic because the requests below pass pointers to different types.
    const auto note = [&](std::string label) {
        return [this, label](auto got) { Heard.push_back(label + (got ? "" : ":none")); };
    };
    Resources.LoadBundleSync(Texts, false);
    Resources.LoadBundleSync(Nail, false);
    // In this group only the found transform and the missing template reach their callbacks. The
    // sprite requests end without a call and without a log entry.
    Resources.LoadAssetAsync<Transform>("prefab_Nail", false, note("transform"));
    Resources.LoadAssetAsync<Sprite>("bytes_Two", false, note("text as sprite"));
    Resources.LoadAssetAsync<Sprite>("Missing", Texts, false, note("missing sprite"));
    Resources.LoadAssetAsync<Template>("Missing", Texts, false, note("missing template"));
    Settle();
    EXPECT_THAT(Log.Errors(), ElementsAre());

    // These three each log an error and do not call back, so a caller cannot count on an answer.
    Resources.LoadAssetAsync<Transform>("bytes_Two", false, note("text as transform"));
    Resources.LoadAssetAsync<Transform>("Missing", Texts, false, note("missing transform"));
    Resources.LoadAssetAsync<Template>("bytes_Two", false, note("text as template"));
    Settle();
    EXPECT_THAT(Heard, ElementsAre("transform", "missing template:none"));
    EXPECT_EQ(Log.Errors().size(), 3u);
}

TEST_F(ResourcesManagerTest, TheInstalledFileWinsAtEveryLoad) {
    const BundleEntry newer{"bytes_Two", "TextAsset", "installed"};
    WriteFile(ResourcesConfig::GetPersistentDataPath(Texts), EncodeBundleFile(std::array{&newer}));
    EXPECT_EQ(Resources.LoadAssetSync<TextAsset>("bytes_Two")->Bytes(), "installed");
    // Without this the second load would be answered from the bundle in memory and never look at
    // the files.
    Resources.UnloadAssetBundle(Texts, false, false);
    Repair(Texts);
    EXPECT_EQ(Resources.LoadAssetSync<TextAsset>("bytes_Two")->Bytes(), "two");
}

TEST_F(ResourcesManagerTest, AFailedLoadAnswersAllWhoNeedItAndIsTriedAgain) {
    Damage(Nail);
    // The damaged bundle is only an indirect dependency here, yet the request is answered, with
    // nothing, instead of waiting for ever.
    Load("prefab_Panel", false, "dependent");
    Load("bytes_Two", false, "unrelated");
    Resources.LoadAssetBundleAsync(Nail, true, [&] {
        Heard.push_back("bundle");
        // The file is intact again before the new request, which must start a fresh load rather
        // than inherit the failure.
        Repair(Nail);
        Load("prefab_Nail", false, "again");
    });
    Settle();
    EXPECT_THAT(Heard, ElementsAre("dependent:none", "bundle", "unrelated:Two", "again:Nail"));
    EXPECT_TRUE(Log.Has("Failed to load the bundle nail.motor3d"));
    // Only the request that succeeded holds a reference; the failed ones left none behind.
    EXPECT_EQ(Count(Nail), 1);
}

TEST_F(ResourcesManagerTest, AFailedSynchronousLoadLeavesNoRecord) {
    Damage(Texts);
    // Loading the bundle reports the failure as null, while loading an asset by its view name
    // throws.
    EXPECT_EQ(Resources.LoadBundleSync(Texts, false), nullptr);
    EXPECT_THROW(Resources.LoadAssetSync<TextAsset>("bytes_Two"), ContentError);
    // A record left behind would pass for a loaded bundle and block the attempt after the repair.
    EXPECT_EQ(Count(Texts), NotLoaded);
    Repair(Texts);
    EXPECT_NE(Resources.LoadAssetSync<TextAsset>("bytes_Two"), nullptr);
}

TEST_F(ResourcesManagerTest, ASynchronousLoadInBetweenKeepsTheWaitingReferences) {
    // The asynchronous load opens this copy and the synchronous one, after its removal, the
    // built-in file, so the two can be told apart.
    fs::copy(ResourcesConfig::GetStreamingAssetsPath(Texts), ResourcesConfig::GetPersistentDataPath(Texts));
    Load("bytes_Two", true);
    Load("bytes_Two");
    // One frame gets the file load under way without finishing it.
    Loop::Frames();
    Repair(Texts);
    const auto bundle = Resources.LoadBundleSync(Texts, false);
    Settle();
    EXPECT_THAT(Heard, ElementsAre(":Two", ":Two"));
    // Both references come from the waiting requests; the synchronous load adds none. The resident
    // mark of the first request is kept too.
    EXPECT_EQ(Count(Texts), 2);
    EXPECT_TRUE(Resources.IsResident(Texts));
    // The bundle already handed to a caller stays, and the one from the file load that ends later
    // is dropped.
    EXPECT_EQ(Resources.FindLoaded(Texts)->Bundle, bundle);
    EXPECT_EQ(AssetBundle::Open(ResourcesConfig::GetPersistentDataPath(Texts)), nullptr) << "the second copy is closed";
}

TEST_F(ResourcesManagerTest, TheWaitingReferencesCountBeforeTheirFileLoadEnds) {
    Load("bytes_Two");
    Load("bytes_Two");
    Resources.LoadBundleSync(Texts, false);
    // The synchronous load takes over the two waiting requests at once, so a release that follows
    // cannot remove the bundle under them.
    EXPECT_EQ(Count(Texts), 2);
    Loop::Frames();
    EXPECT_THAT(Heard, ElementsAre(":Two", ":Two"));
    Resources.UnloadAssetBundle(Texts, false, true);
    EXPECT_EQ(Count(Texts), 1);
    Resources.UnloadAssetBundle(Texts, false, true);
    Settle();
    EXPECT_EQ(Count(Texts), NotLoaded) << "the file load that ends after its last holder keeps nothing";
}

TEST_F(ResourcesManagerTest, ARequestSurvivesTheLossOfADependency) {
    Resources.LoadAssetSync<Template>("prefab_Nail");
    Load("prefab_Frame");
    // Removes the dependency after the request was made but before it is complete.
    Resources.UnloadViewConstBundle("prefab_Nail", true, true);
    EXPECT_EQ(Count(Nail), NotLoaded);
    Settle();
    EXPECT_THAT(Heard, ElementsAre(":Frame"));
}

TEST_F(ResourcesManagerTest, EveryRequestThatLostABundleGetsItsReferenceAgain) {
    Resources.LoadBundleSync(Frame, false);
    Load("prefab_Nail");
    Load("prefab_Frame");
    Load("prefab_Frame");
    Resources.UnloadAllAssetBundle();
    Settle();
    // Two requests hold the frame bundle. Nail has those two as a dependency and one from its own
    // request, which makes three.
    EXPECT_THAT(Counts(), ElementsAre(NotLoaded, 2, 3));
}

TEST_F(ResourcesManagerTest, WarmLoadsAllocateNothing) {
    int count = 0;
    const auto load = [&] {
        Resources.LoadAssetSync<Template>("prefab_Panel");
        Resources.LoadAssetAsync("bytes_Two", TypeOf<Asset>(), false, [&count](std::shared_ptr<Asset>) { ++count; });
        // Drives the manager directly, so nothing else in the loop adds to the measured
        // allocations. Three frames suffice even for the first run, which has to open the files.
        for (int frame = 0; frame < 3; ++frame)
            Resources.Execute(0);
    };
    load();
    EXPECT_EQ(AllocationsOf(load), 0u);
    EXPECT_EQ(count, 2);
}

TEST_F(ResourcesManagerTest, AtlasLookUpsNeverGiveTheirReferencesBack) {
    for (int i = 0; i < 11; ++i)
        EXPECT_EQ(AtlasManager::GetAtlasSprite("Coin")->Name(), "Coin");
    // The first of the eleven look-ups loads the bundle at 0, and each of the ten others adds one.
    EXPECT_EQ(Count("icons.motor3d"), 10);
    // The sprite exists as a picture of its own but belongs to no atlas, which is not an error.
    EXPECT_EQ(AtlasManager::GetAtlasSprite("Sky"), nullptr);
    EXPECT_THAT(Log.Errors(), ElementsAre());
}

TEST_F(ResourcesManagerTest, AnAtlasThatCannotBeOpenedHasNoSpritesButAnUnknownOneThrows) {
    Damage("icons.motor3d");
    EXPECT_EQ(AtlasManager::GetAtlasSprite("Coin"), nullptr);
    // The text now serves as atlas map and assigns "a" to an atlas "3", for which no bundle is
    // known.
    Resources.InitializeAtlasMap("bytes_Map", Texts);
    EXPECT_THROW(AtlasManager::GetAtlasSprite("a"), ContentError);
}

TEST_F(ResourcesManagerTest, GetSpriteMakesANewSpriteWhereGetSpriteSyncGivesTheStoredOne) {
    // Adds "png_Two" with the bundle of the texts, so that name is known but leads to no sprite.
    Resources.InitializeBundleMap("bytes_Map", Texts);
    const auto stored = AtlasManager::GetSpriteSync("Sky");
    std::vector<std::shared_ptr<Sprite>> made;
    for (const char* name : {"Sky", "Unknown", "Two"})
        AtlasManager::GetSprite(name, [&](std::shared_ptr<Sprite> sprite) { made.push_back(sprite); });
    Settle();
    // Only "Sky" is answered. The unknown name and the one without a sprite do not run their
    // callbacks.
    ASSERT_EQ(made.size(), 1u);
    EXPECT_NE(made[0], stored);
    EXPECT_EQ(made[0]->Width(), stored->Width());
    // The new sprite has the size of the stored one but not its border, so the two cannot stand in
    // for each other.
    EXPECT_TRUE(stored->HasBorder() && !made[0]->HasBorder());
    EXPECT_EQ(AtlasManager::GetSpriteSync("Two"), nullptr);
    EXPECT_THROW(AtlasManager::GetSpriteSync("Unknown"), ContentError);
}

TEST_F(ResourcesManagerTest, TheAssetSignalsLoadPreloadAndUnload) {
    CommandChannel& channel = CommandChannel::GetInstance();
    channel.SignalMapper().Map<LoadAssetSignal>().To<LoadAssetCommand>().Pooled();
    channel.SignalMapper().Map<PreloadSignal>().To<PreloadAssetCommand>().Pooled();
    channel.SignalMapper().Map<UnloadAssetSignal>().To<UnloadAssetCommand>().Pooled();
    ObjectPoolManager& pools = *InjectorFactory::ToSingleton<ObjectPoolManager>();
    pools.SetResourceManager(&Resources);
    pools.Init();

    channel.PostCommand<LoadAssetSignal>("bytes_Two", false, Note());
    // Unknown names, here and in the second preload, are dropped without a callback and without an
    // error in the log.
    channel.PostCommand<LoadAssetSignal>("bytes_Unknown", false, Note());
    channel.PostCommand<PreloadSignal>("prefab_Frame", 2, [&] { Heard.push_back("preloaded"); });
    channel.PostCommand<PreloadSignal>("prefab_Unknown", 2, [&] { Heard.push_back("wrong"); });
    Settle();
    EXPECT_THAT(Heard, ElementsAre(":Two", "preloaded"));
    EXPECT_THAT(Log.Errors(), ElementsAre());

    const std::vector<int> before = Counts();
    // With false the signal leaves the counts alone. With true it takes back exactly what
    // IncreaseRefCount added, on the bundle and on its dependency.
    channel.PostCommand<UnloadAssetSignal>("prefab_Frame", false);
    EXPECT_EQ(Counts(), before);
    Resources.IncreaseRefCount("prefab_Frame");
    channel.PostCommand<UnloadAssetSignal>("prefab_Frame", true);
    EXPECT_EQ(Counts(), before);
}

} // namespace
