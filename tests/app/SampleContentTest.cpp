#include "app/ContentCheck.h"
#include "app/GameSetup.h"
#include "engine/assets/AssetBundle.h"
#include "engine/assets/BuiltIn.h"
#include "engine/core/System.h"
#include "framework/resources/ResourcesConfig.h"
#include "framework/resources/download/ResourcesManifest.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestContent.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;

// The packer doesn't know the game's classes, so this is where a wrong class, field or method in the content shows.
TEST(SampleContent, EveryAssetDecodesWithOnlyItsBundlesDependenciesOpen) {
    RegisterGameTypes();
    const LogCapture log;
    TestContent content;
    ResourcesManager& resources = content.AddSample().Launch();

    ResourcesManifest manifest;
    manifest.Load(ResourcesConfig::GetStreamingAssetsPath(ResourcesConfig::AssetBundleInfoFile));
    for (const AssetBundleInfo& listed : manifest.ListBundles()) {
        const auto bundle = resources.LoadBundleSync(listed.BundleName, false);
        ASSERT_NE(bundle, nullptr);
        for (const std::string& viewName : bundle->ViewNames())
            EXPECT_NE(bundle->LoadByViewName(viewName), nullptr) << viewName;
        resources.UnloadAllAssetBundle();
    }
    for (const BundleEntry& entry : ReadBundleFile(System::DataFolder() / BuiltIn::FileName))
        EXPECT_NE(BuiltIn::LoadByViewName(entry.ViewName), nullptr) << entry.ViewName;
    EXPECT_THAT(log.Errors(), testing::IsEmpty());
}

TEST(ContentCheck, NamesAnUnknownClassOrFieldWhereverItLies) {
    RegisterGameTypes();
    const struct {
        const char* Place;
        bool OnlyServed;
        const char* Components;
        const char* Named;
    } cases[] = {
        {"bundles/ui/Wrong.prefab", false, R"({"Imgae": {}})", "Imgae"},
        {"bundles/ui/Wrong.prefab", true, R"({"Image": {"Colour": "#FFFFFF"}})", "Colour"},
        {"scenes/Wrong.scene", false, R"({"Camera": {"Zoom": 2}})", "Zoom"},
    };
    for (const auto& [place, onlyServed, components, named] : cases) {
        const LogCapture log;
        TestContent content;
        content.Add("bundles/ui/Right.prefab", R"({"components": {"Image": {}}})").Pack();
        EXPECT_TRUE(CheckContent());

        content.Add(place, std::string(R"({"components": )") + components + "}").Serve(2);
        if (!onlyServed)
            content.Pack();
        EXPECT_FALSE(CheckContent()) << named;
        EXPECT_THAT(log.Errors(), testing::ElementsAre(AllOf(testing::HasSubstr("Wrong"), testing::HasSubstr(named))));
    }
}
