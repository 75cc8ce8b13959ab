/*
 * Packs small source trees given in memory into a temporary folder and reads the result back
 * through the engine's own loaders. The fixture makes that folder the data folder, so what Pack
 * writes is what PathOf and Open look up. The tests follow a source's place to its bundle and view
 * name, references to dependencies, and a second packing over the first. The last one feeds in
 * faulty sources and checks both the message and that nothing was written.
 */
#include "engine/assets/AssetBundle.h"
#include "engine/assets/AssetBundleManifest.h"
#include "engine/assets/BuiltIn.h"
#include "engine/assets/SceneLoader.h"
#include "engine/core/Files.h"
#include "engine/core/System.h"
#include "engine/scene/Scene.h"
#include "framework/resources/ResourcesConfig.h"
#include "framework/resources/download/MD5Tool.h"
#include "framework/resources/download/ResourcesManifest.h"
#include "packer/PackedContent.h"
#include "tests/support/TempFolder.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;
namespace fs = std::filesystem;

namespace {

using Files = std::vector<std::pair<std::string, std::string>>;

struct PackerTest : testing::Test {
    // Data is declared last but is ready here, because members are built before the constructor's
    // body runs.
    PackerTest() { System::SetDataFolder(Data.Path()); }

    // May be called again in one test; the second call then packs over the bundles of the first,
    // as an update would.
    void Pack(const Files& files) {
        Packer::Sources sources;
        for (const auto& [place, bytes] : files)
            sources.Add(place, bytes);
        Packer::PackedContent(sources).WriteBuiltIn(Data.Path());
    }
    static fs::path PathOf(std::string_view name) { return ResourcesConfig::GetStreamingAssetsPath(name); }
    static std::shared_ptr<AssetBundle> Open(std::string_view name) { return AssetBundle::Open(PathOf(name)); }

    TempFolder Data;
};

TEST_F(PackerTest, EachPlaceGivesItsBundleAndViewName) {
    // The first folder under bundles names the bundle in lower case, and deeper folders don't
    // show: parts/Top_Bar.prefab in UIHome becomes prefab_Top_Bar in uihome.motor3d. For scripts
    // the whole folder path counts, so UI/Home gives lua_ui_home.
    Pack({{"bundles/UIHome/parts/Top_Bar.prefab", "{}"},
          {"bundles/icons/Common.spriteatlas/Coin.png", "png"},
          {"bundles/empty/README.md", ""},
          {"scripts/Main.lua", "main"},
          {"scripts/Common/View.lua", ""},
          {"scripts/UI/Home/View.lua", "view"},
          {"tables/Global.tsv", "ID\n1\n"},
          {"protos/login.proto", ""},
          {"resource-version", "7\n"}});

    const auto common = Open("lua_common.motor3d");
    // The map is sorted by view name. Scripts aren't listed in it, which lets two files be called
    // View.lua.
    EXPECT_EQ(common->Load<TextAsset>("BundleMap")->Bytes(),
              "bytes_AtlasMap|lua_common.motor3d\nbytes_BundleMap|lua_common.motor3d\nbytes_Global|configdata.motor3d\n"
              "bytes_pb_login|lua_protos.motor3d\npng_Coin|icons.motor3d\nprefab_Top_Bar|uihome.motor3d\n"
              "spriteatlas_Common|icons.motor3d\n");
    EXPECT_EQ(common->Load<TextAsset>("AtlasMap")->Bytes(), "Coin|spriteatlas_Common\n");
    EXPECT_EQ(Open("lua.motor3d")->Load<TextAsset>("Main")->Bytes(), "main");
    EXPECT_EQ(Open("lua_ui_home.motor3d")->Load<TextAsset>("View")->Bytes(), "view");
    EXPECT_THAT(Open("configdata.motor3d")->Load<TextAsset>("Global")->Bytes(), testing::HasSubstr("TABTOY"));
    // A folder with nothing but a README still gives a bundle, though it adds no line to the map.
    EXPECT_NE(Open("empty.motor3d"), nullptr);

    ResourcesManifest manifest;
    manifest.Load(PathOf("AssetbundleInfo"));
    EXPECT_EQ(manifest.Version(), 7);
    EXPECT_EQ(manifest.ListBundles().size(), 9u);
    for (const AssetBundleInfo& bundle : manifest.ListBundles()) {
        // Hash and size must describe the finished file on disk, so they are compared with the
        // bytes actually written.
        EXPECT_EQ(bundle.Hash, MD5Tool::GetFileMD5(PathOf(bundle.BundleName)));
        EXPECT_EQ(bundle.Size, std::ssize(ReadFile(PathOf(bundle.BundleName))));
    }
}

TEST_F(PackerTest, ReferencesGiveDependenciesAndScenesTakeTheirsAlong) {
    // A names B and a built-in text, and B in turn names C through its child's template.
    Pack({{"bundles/a/A.asset", R"({"class": "X", "All": [{"asset": "prefab_B"}, {"asset": "bytes_Tips/First"}]})"},
          {"bundles/b/B.prefab", R"({"children": [{"name": "Part", "template": "prefab_C"}]})"},
          {"bundles/c/C.prefab", "{}"},
          {"builtin/Tips/First.txt", "tip"},
          {"scenes/start.scene", R"({"children": [{"name": "Root", "template": "prefab_B"}]})"}});

    // No bundle is opened beforehand. Root takes on the child of prefab_B, so finding Root/Part
    // shows that the scene's template was resolved.
    EXPECT_TRUE(SceneLoader::Load("start"));
    EXPECT_NE(Scene::Find("Root/Part"), nullptr);
    EXPECT_EQ(BuiltIn::Load<TextAsset>("Tips/First")->Bytes(), "tip");
    const auto manifest = Open("Android")->Load<AssetBundleManifest>("AssetBundleManifest");
    // Dependencies are followed all the way: A names only B, and c.motor3d comes in through B. The
    // built-in text adds no bundle.
    EXPECT_THAT(manifest->GetAllDependencies("a.motor3d"), ElementsAre("b.motor3d", "c.motor3d"));
}

TEST_F(PackerTest, PackingAgainTouchesOnlyWhatChanged) {
    Pack({{"bundles/same/A.txt", "a"}, {"bundles/changed/B.txt", "b"}, {"bundles/gone/C.txt", "c"}});
    // Dating the files an hour back makes a rewrite show, however soon the second packing follows.
    const auto past = fs::file_time_type::clock::now() - std::chrono::hours(1);
    for (const char* name : {"same.motor3d", "changed.motor3d"})
        fs::last_write_time(PathOf(name), past);

    // A clock in the file would show in another time zone.
    setenv("TZ", "XXX-11", 1);
    tzset();
    // The sources come in another order and without C. The order mustn't alter the unchanged
    // bundle, and the bundle that lost its source has to go.
    Pack({{"bundles/changed/B.txt", "new"}, {"bundles/same/A.txt", "a"}});
    EXPECT_LE(fs::last_write_time(PathOf("same.motor3d")), past);
    EXPECT_GT(fs::last_write_time(PathOf("changed.motor3d")), past);
    EXPECT_FALSE(fs::exists(PathOf("gone.motor3d")));
}

TEST_F(PackerTest, AFaultIsReportedWithItsFileAndPlace) {
    // Each pattern is searched for within the message, so it may name just a part. A bad reference
    // is reported with its line, here the third. View names must be unique across bundles, and
    // within one bundle A.txt also clashes with A.png. In that case the text is the one reported
    // although it was added first, so the order of adding doesn't decide which file is blamed.
    const std::pair<Files, const char*> cases[] = {
        {{{"bundles/a/A.mat", "{\n\"Texture\":\n{\"asset\": \"png_No\"}}"}},
         "bundles/a/A.mat:3: there is no asset \"png_No\""},
        {{{"scenes/S.scene", R"({"children": [{"template": "prefab_No"}]})"}}, "scenes/S.scene:1: .*prefab_No"},
        {{{"bundles/a/A.prefab", "{\n,"}}, "bundles/a/A.prefab: .*line 2, column 1"},
        {{{"bundles/a/A.prefab", R"({"template": "prefab_A"})"}}, "A.prefab:1: .*leads back"},
        {{{"bundles/a/A.asset", "{}"}}, "A.asset: .*class"},
        {{{"bundles/a/A.tilemap", "\nnonsense"}}, "A.tilemap: line 2"},
        {{{"tables/Sound.tsv", "NoSuchColumn\n"}}, "tables/Sound.tsv: .*NoSuchColumn"},
        {{{"bundles/a/A.txt", ""}, {"bundles/b/A.txt", ""}}, "bundles/b/A.txt: .*taken by bundles/a/A.txt"},
        {{{"bundles/a/A.txt", ""}, {"bundles/a/A.png", ""}}, "bundles/a/A.txt: .*taken by bundles/a/A.png"},
        {{{"bundles/a/A.xyz", ""}}, "A.xyz: .*ending"},
        {{{"bundles/a b/A.txt", ""}}, "name of a bundle"},
        {{{"stray/A.txt", ""}}, "stray/A.txt: "},
    };
    for (const auto& fault : cases)
        EXPECT_THAT([&] { Pack(fault.first); },
                    testing::ThrowsMessage<ContentError>(testing::ContainsRegex(fault.second)));
    // None of the faults may leave a file behind, so they have to be found before the first write.
    EXPECT_TRUE(fs::is_empty(Data.Path()));
}

} // namespace
