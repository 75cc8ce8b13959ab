/*
 * Writes small bundles into a temporary folder, opens them again and checks what can be loaded
 * from them. Lookup goes by name and type, and a reference inside an asset is resolved when that
 * asset is loaded, first among the open bundles and then in the built-in file. A bundle stays open
 * until it is unloaded, and opening its file again meanwhile gives the same object. Failures give
 * null and a line in the log, which the tests read through the fixture's capture. Scene and
 * built-in requests are answered by the frame loop.
 */
#include "engine/assets/AssetBundle.h"
#include "engine/assets/AssetBundleManifest.h"
#include "engine/assets/BuiltIn.h"
#include "engine/assets/SceneLoader.h"
#include "engine/core/Describe.h"
#include "engine/core/Files.h"
#include "engine/core/Loop.h"
#include "engine/core/System.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempFolder.h"

#include <gmock/gmock.h>

#include <fstream>

using namespace Engine;
using testing::ElementsAre;

// An asset whose only content is a reference to another one, for testing how references are
// followed. The entries that LinkTo writes name this type as "Link", so it has to be registered
// before they can be decoded.
struct Link : Asset {
    static void Describe(TypeBuilder<Link>& type) { type.Base<Asset>().Field("To", &Link::To); }
    std::shared_ptr<Asset> To;
};

namespace {

// The kind before the underscore is part of the stored name, but Load takes the name without it.
BundleEntry Text(const std::string& name, std::string bytes) {
    return {"bytes_" + name, "TextAsset", std::move(bytes)};
}

// viewName, unlike name, is the full stored name with its prefix, such as "bytes_Far".
BundleEntry LinkTo(const std::string& name, const std::string& viewName) {
    return {"asset_" + name, "Link", R"({"To": {"asset": ")" + viewName + R"("}})"};
}

struct AssetBundleTest : testing::Test {
    AssetBundleTest() {
        Register<Link>();
        // The built-in resources are looked for in the data folder, so a test only has to write
        // BuiltIn::FileName there to supply them.
        System::SetDataFolder(Folder.Path());
    }

    // The encoder takes pointers into entries, which is enough because the file is complete before
    // this returns.
    std::filesystem::path Write(std::string_view name, const std::vector<BundleEntry>& entries) {
        std::vector<const BundleEntry*> pointers;
        for (const BundleEntry& entry : entries)
            pointers.push_back(&entry);
        WriteFile(Folder / name, EncodeBundleFile(pointers));
        return Folder / name;
    }

    TempFolder Folder;
    LogCapture Log;
};

TEST_F(AssetBundleTest, FindsAssetsByNameAndType) {
    // The length is given because the content has a zero byte, at which the string would otherwise
    // end.
    const std::string binary("a\0\xff", 3);
    const auto bundle =
        AssetBundle::Open(Write("a", {Text("sfx_one", binary), {"prefab_Door", "Template", "{}"}, Text("Empty", "")}));

    EXPECT_EQ(bundle->Load<TextAsset>("sfx_one")->Bytes(), binary);
    // Loading again, with the type or without, gives the same object. The wrong type or another
    // case of the letters gives null, and neither is logged as an error.
    EXPECT_EQ(bundle->Load("Door"), bundle->Load<Template>("Door"));
    EXPECT_EQ(bundle->Load("Door")->Name(), "Door");
    EXPECT_EQ(bundle->Load<TextAsset>("Door"), nullptr);
    EXPECT_EQ(bundle->Load("door"), nullptr);
    EXPECT_THAT(bundle->LoadAll(TypeOf<TextAsset>()), ElementsAre(bundle->Load("sfx_one"), bundle->Load("Empty")));
    EXPECT_EQ(bundle->LoadAll(TypeOf<Asset>()).size(), 3u);
    EXPECT_THAT(Log.Errors(), ElementsAre());
}

TEST_F(AssetBundleTest, WhatWasTakenOutlivesTheBundle) {
    const auto file = Write("a", {{"prefab_Door", "Template", R"({"children": [{"name": "Leaf"}]})"}, Text("T", "t")});
    const auto bundle = AssetBundle::Open(file);
    // The same file under another spelling of its path must lead to the bundle that is already
    // open, not to a second copy.
    EXPECT_EQ(AssetBundle::Open(Folder / "." / "a"), bundle);

    const auto text = bundle->Load("T");
    bundle->UnloadAsset(*text);
    // The old text is still held here, so the new one can't happen to get its address and the
    // comparison is sound.
    EXPECT_NE(bundle->Load("T"), text);

    const auto door = bundle->Load<Template>("Door");
    // Closes the bundle for loading, but the template already taken stays whole: it can still be
    // instantiated with its child. The file can then be opened anew.
    bundle->Unload();
    EXPECT_EQ(bundle->Load("Door"), nullptr);
    EXPECT_NE(door->Instantiate().GetTransform().Find("Leaf"), nullptr);
    EXPECT_NE(AssetBundle::Open(file)->Load("Door"), nullptr);
}

TEST_F(AssetBundleTest, ReferencesLeadIntoOpenBundlesAndThenTheBuiltInResources) {
    Write(BuiltIn::FileName, {Text("Far", "built in"), Text("Fixed", "")});
    const auto user = AssetBundle::Open(
        Write("user", {LinkTo("A", "bytes_Far"), LinkTo("B", "bytes_Fixed"), LinkTo("C", "bytes_Late")}));
    const auto other = AssetBundle::Open(Write("other", {Text("Far", "bundled")}));

    // "Far" is in both places and the open bundle wins, although it was opened after the one that
    // refers to it. "Fixed" is only in the built-in file.
    EXPECT_EQ(user->Load<Link>("A")->To, other->Load("Far"));
    EXPECT_EQ(user->Load<Link>("B")->To, BuiltIn::Load<TextAsset>("Fixed"));
    // An asset whose reference leads nowhere isn't loaded at all. The failure isn't remembered, so
    // the same call succeeds once the bundle with "Late" is open.
    EXPECT_EQ(user->Load("C"), nullptr);
    EXPECT_TRUE(Log.Has("bytes_Late"));
    // The returned pointer is dropped, yet the bundle stays open and can be found by the
    // reference.
    AssetBundle::Open(Write("late", {Text("Late", "")}));
    EXPECT_NE(user->Load("C"), nullptr);
}

TEST_F(AssetBundleTest, AFaultyAssetIsNamedAndSparesTheOthers) {
    // Hen and Egg refer to each other, which must end in an error and not in endless loading. Odd
    // names an unknown class and Torn holds broken JSON.
    const auto file = Write("a", {LinkTo("Hen", "asset_Egg"),
                                  LinkTo("Egg", "asset_Hen"),
                                  {"asset_Odd", "NoSuchClass", "{}"},
                                  {"prefab_Torn", "Template", "{"},
                                  Text("Good", "")});
    const auto bundle = AssetBundle::Open(file);
    for (const char* name : {"Hen", "Odd", "Torn"}) {
        Log.Clear();
        EXPECT_EQ(bundle->Load(name), nullptr);
        EXPECT_TRUE(Log.Has(name) && Log.Has(file.string())) << name;
    }
    // Loading everything leaves the faulty ones out instead of failing as a whole.
    EXPECT_THAT(bundle->LoadAll(TypeOf<Asset>()), ElementsAre(bundle->Load("Good")));
}

TEST_F(AssetBundleTest, DamageNeverGivesWrongContent) {
    const std::string content(300, 'x');
    const auto file = Write("a", {Text("T", content)});
    const std::string intact = ReadFile(file);

    for (std::size_t at = 0; at < intact.size(); ++at) {
        // The stream is a temporary and closes at the end of the statement, so the shortened file
        // is on disk before it is opened. No cut may open, not even one that lacks only the last
        // byte.
        std::ofstream(file, std::ios::binary) << intact.substr(0, at);
        Log.Clear();
        EXPECT_EQ(AssetBundle::Open(file), nullptr) << "cut at " << at;
        EXPECT_TRUE(Log.Has(file.string()));

        std::string flipped = intact;
        // XOR with a value other than 0 always changes the byte, so every round tests real damage.
        flipped[at] ^= 0x55;
        std::ofstream(file, std::ios::binary) << flipped;
        // Some bytes of an archive, such as the file attributes, mean nothing here.
        if (const auto bundle = AssetBundle::Open(file)) {
            const auto text = bundle->Load<TextAsset>("T");
            EXPECT_TRUE(text && text->Bytes() == content) << "flipped at " << at;
            // Needed because Open would otherwise hand back this bundle in the next round without
            // reading the newly damaged file.
            bundle->Unload();
        }
    }
}

TEST_F(AssetBundleTest, ARequestEndsAtTheSecondPollWithTheBundleThatIsOpen) {
    const auto file = Write("a", {});
    AssetBundleRequest request(file);
    AssetBundleRequest missing(Folder / "missing");
    EXPECT_FALSE(request.Poll());
    EXPECT_FALSE(missing.Poll());

    // The file is opened directly between the two polls. The request must then give this same
    // bundle and not open it a second time.
    const auto opened = AssetBundle::Open(file);
    ASSERT_NE(opened, nullptr);
    // The missing file is polled once more after it has ended: it stays ended, and its error is
    // logged only once.
    EXPECT_TRUE(request.Poll() && missing.Poll() && missing.Poll());
    EXPECT_EQ(request.Bundle(), opened);
    EXPECT_EQ(missing.Bundle(), nullptr);
    EXPECT_EQ(Log.Errors().size(), 1u);
}

TEST_F(AssetBundleTest, TheManifestAnswersIndirectDependenciesOnceEach) {
    const auto manifest = std::static_pointer_cast<AssetBundleManifest>(TypeOf<AssetBundleManifest>().Decode(
        {"M", R"({"Dependencies": {"a": ["c", "b"], "b": ["d", "a"], "c": ["d"]}})"}));
    // The direct ones come first, in the order written, and then theirs. "d" is reached through
    // both "c" and "b" but is listed once, and "a" isn't listed as its own dependency although "b"
    // leads back to it.
    EXPECT_THAT(manifest->GetAllDependencies("a"), ElementsAre("c", "b", "d"));
    EXPECT_THAT(manifest->GetAllDependencies("d"), ElementsAre());
}

TEST_F(AssetBundleTest, ScenesAndBuiltInResourcesArriveInTheNextFrame) {
    Write(BuiltIn::FileName,
          {{"scene_Game", "Template", R"({"children": [{"name": "Ground"}]})"}, Text("Tips/First", "tip")});
    // The handle doesn't keep the object alive, so it shows when the old scene is cleared: not at
    // the request, but in the next frame.
    const Handle<SceneObject> old = &SceneObject::Create("Old");
    std::vector<std::string> heard;
    SceneLoader::LoadAsync("Game", [&] {
        heard.push_back(Scene::Name());
        // Asked for from within a callback, this has to wait for the frame after. The scene
        // doesn't exist, so the current one stays, but the callback is still called.
        SceneLoader::LoadAsync("Nowhere", [&] { heard.push_back("still " + Scene::Name()); });
    });
    BuiltIn::LoadAsync<TextAsset>("Tips/First", [&](auto text) { heard.push_back(text->Bytes()); });
    // The resource exists but is a text, so the callback gets null; it is called all the same.
    BuiltIn::LoadAsync<Template>("Tips/First", [&](auto found) { heard.push_back(found ? "wrong" : "none"); });
    EXPECT_TRUE(old && heard.empty());

    Loop::Frames();
    EXPECT_THAT(heard, ElementsAre("Game", "tip", "none"));
    EXPECT_FALSE(old);
    Loop::Frames();
    EXPECT_EQ(heard.back(), "still Game");
    EXPECT_NE(Scene::Find("Ground"), nullptr);
    EXPECT_TRUE(Log.Has("Nowhere"));
}

} // namespace
