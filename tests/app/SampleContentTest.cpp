/*
 * Holds the content of the game against the classes and tables that the code knows. One test packs
 * the sample, loads each of its bundles alone and decodes what it holds. The others put mistakes
 * into content on purpose and expect CheckContent to fail with an error that names the place. They
 * share one course: register the game's types, capture the log, fill a TestContent and pack it,
 * then compare the captured errors. The types have to come first, since the content names classes
 * and fields that are looked up among them.
 */
#include "app/GameSetup.h"
#include "app/check/ContentCheck.h"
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
        // A missing bundle ends the test by the assertion below, as the loop then reads from it.
        // An asset that doesn't decode is only noted, so one run names them all.
        const auto bundle = resources.LoadBundleSync(listed.BundleName, false);
        ASSERT_NE(bundle, nullptr);
        for (const std::string& viewName : bundle->ViewNames())
            EXPECT_NE(bundle->LoadByViewName(viewName), nullptr) << viewName;
        // Without this, an asset left over from an earlier bundle could stand in for a dependency
        // that the next one fails to list, and the gap wouldn't show.
        resources.UnloadAllAssetBundle();
    }
    // The built-in assets lie in a file of their own and aren't in the manifest, so the loop above
    // doesn't reach them.
    for (const BundleEntry& entry : ReadBundleFile(System::DataFolder() / BuiltIn::FileName))
        EXPECT_NE(BuiltIn::LoadByViewName(entry.ViewName), nullptr) << entry.ViewName;
    // A wrong field may still leave an asset that isn't null. Then only the log tells.
    EXPECT_THAT(log.Errors(), testing::IsEmpty());
}

TEST(ContentCheck, NamesAnUnknownClassOrFieldWhereverItLies) {
    RegisterGameTypes();
    // The place of the mistake, whether the file is left unpacked, the components in it, and the
    // wrong name that the error has to contain.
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
        // New for each case, so that the count of errors below starts from nothing.
        const LogCapture log;
        TestContent content;
        content.Add("bundles/ui/Right.prefab", R"({"components": {"Image": {}}})")
            .Add("bundles/ui/RightTree.asset", R"({"class": "BehaviourTree", "root": {"task": "Action_DeleteEffect",
                                               "fields": {"EffectName": "an object of the scene"}}})")
            .Add("scripts/UI/Right.lua", "local Stage = 3\nlocal row = { Name = 7, Icon = \"Right\" }")
            .Pack();
        // The content has to pass before the mistake goes in, or the failure below would prove
        // nothing. It also shows that a text for an object of the scene and the numbers and names
        // in a script's table aren't taken for mistakes.
        EXPECT_TRUE(CheckContent());

        content.Add(place, std::string(R"({"components": )") + components + "}").Serve(2);
        // In the case that isn't packed, the mistake is in the served files alone, and the check
        // has to find it there.
        if (!onlyServed)
            content.Pack();
        EXPECT_FALSE(CheckContent()) << named;
        // Exactly one error, with both the file and the wrong name in it. A second one for the
        // same mistake would fail here.
        EXPECT_THAT(log.Errors(), testing::ElementsAre(AllOf(testing::HasSubstr("Wrong"), testing::HasSubstr(named))));
    }
}

TEST(ContentCheck, NamesTheSourceFileOfEachMistakeInTheSample) {
    RegisterGameTypes();
    // An entry may lean on another: the StageLevel row 7656 names the tilemap Bare, which the
    // entry after it adds. Taking one out can change what the others bring about.
    const struct {
        const char* Place;
        /// Added at the end of the file, or the whole of a new one.
        const char* Added;
        // A part of the expected error, so the words around it may change.
        const char* Told;
    } mistakes[] = {
        {"tables/StageLevelUp.tsv", "1\t10", "StageLevelUp.tsv, ID 1: another row has the ID 1 too"},
        {"tables/Language_English.tsv", "7654321\tAlone", "there is no Language_ChineseSimplified with the ID 7654321"},
        {"tables/Language_ChineseSimplified.tsv", "7654322", "ID 7654322: ChineseSimplified is empty"},
        {"tables/Equip.tsv", "7654", "Equip.tsv, ID 7654: ID: there is no Item with the ID 7654"},
        {"tables/Buff.tsv", "7654\t\t\t\t\t\t\t\t\t\t\t99", "Buff.tsv, ID 7654: AttriID: there is no kind 99"},
        {"tables/Buff.tsv", "7655\t\t\t\t\t\t\t\t\t\t\t3\t15", "ID 7655: AttriNum: the kind 3 takes 2 numbers, not 1"},
        {"tables/Buff.tsv", "7656\t\t\t\t\tElbow", "ID 7656: Bone: there is no Child with the name Elbow"},
        {"tables/Skill.tsv", "7655\t\t\t\t\twave", "CastActID: there is no Transition with the trigger wave"},
        {"tables/SkillTimeLine.tsv", "7654\t\t\t\t77", "SkillTimeLine.tsv, ID 7654: Type: there is no kind 77"},
        {"tables/Buff.tsv", "7657\t\t\t255|170", "Buff.tsv, ID 7657: ColorChange takes 3 numbers, not 2"},
        {"tables/Stage.tsv", "7654\t99", "Stage.tsv, ID 7654: Type: there is no kind 99"},
        {"tables/Stage.tsv", "7657\t1\t\t\t\tChapter1\t2",
         "Chapter1.asset, level 2: Chapter,Level: there is no StageLevel with the Chapter,Level 7657,2"},
        {"tables/Monster.tsv", "7654\t\t\t\t\t\t\t60\t1|2",
         "Monster.tsv, ID 7654: BarrierMonsterPer needs a number for each element of BarrierMonsterPool"},
        {"tables/StageLevel.tsv", "7654\t10101\t9\t6\t\t1|20",
         "Chapter1.asset, level 9: the StageLevel row 7654 calls 2 waves, but the groups with enemies are {}"},
        {"scripts/Main.lua", "local = 1", "Main.lua: Main:"},
        {"scripts/UI/Faulty/UIFaulty.lua", "UISettings = {}", "UIFaulty.lua: no line begins with \"UIFaulty =\""},
        {"scripts/UI/Faulty/Calls.lua", "\nPanel.Show(\"prefab_UIGone\")", "Calls.lua:2: Asset: there is no Asset"},
        {"scripts/UI/Faulty/Says.lua", "CommonUtil.Text(7654323, 1)", "Says.lua:1: Text: there is no Language_English"},
        {"scripts/Data/Named.lua", "Named = { Name = 7654325 }", "Named.lua:1: Text: there is no Language_English"},
        {"scripts/Data/Drawn.lua", "Drawn = { Icon = \"Gone\" }", "Drawn.lua:1: Sprite: there is no Asset"},
        {"scripts/Data/Staged.lua", "Staged = { Stage = 7655 }",
         "Staged.lua:1: Stage: there is no Stage with the ID 7655"},
        {"scripts/Data/TankDataList.lua", "TankDataList[6] = { Id = 1501 }",
         "Tank: there is no Asset with the Name png_UI_Role_1501_1_Tex"},
        {"tables/Stage.tsv", "7656\t1\t\t\t\tTwinAlone\t1",
         "TwinAlone.asset, level 0: Chapter,ActorId: there is no Monster"},
        {"bundles/faulty/TwinAlone.asset",
         R"({"class": "QMChapterData", "listLevel": [{"Id": 0, "EntityList": [{"id": 4004}]}]})",
         "TwinAlone.asset, level 0: ActorId: there is no Asset with the Name png_Boss_4004"},
        {"tables/StageLevel.tsv", "7656\t7656\t0\t1\t\t\t\tBare",
         "Bare.tilemap: a chapter is played here, but there is no cell"},
        {"bundles/faulty/Bare.tilemap", "[legend]\n. Ground\n[build]\nfloor Ground\n[map]\n...",
         "Bare.tilemap: a chapter is played here, but there is no object Player_BornPostion"},
        {"tables/StageLevel.tsv", "7657\t7656\t1\t1\t\t\t\tYard",
         "Bare.tilemap: a chapter is played here, but there is no door"},
        {"bundles/faulty/UIFaulty.prefab", R"({"components": {"LuaBehaviour": {"LuaPath": "UI/Faulty/UIFaulty"}},
            "children": [{"components": {"UILanguageText": {"m_LanguageId": 7654324}}}]})",
         "UIFaulty.prefab, UILanguageText: m_LanguageId: there is no Language_English with the ID 7654324"},
        {"bundles/faulty/UILost.prefab", R"({"components": {"LuaBehaviour": {"LuaPath": "UI/Lost/UIFaulty"}}})",
         "UILost.prefab, LuaBehaviour: LuaPath: there is no script UI/Lost/UIFaulty"},
        {"bundles/faulty/Caster.asset",
         R"({"class": "BehaviourTree", "root": {"task": "Action_SetSkillId", "fields": {"m_SkillId": 7654}}})",
         "Caster.asset, Action_SetSkillId: m_SkillId: there is no Skill with the ID 7654"},
    };
    const LogCapture log;
    TestContent content;
    content.AddSample();
    for (const auto& [place, added, told] : mistakes) {
        // Judged by the source folder and not by what has been added so far. A file of the sample
        // keeps its text and gets the mistake on a new line at its end; a new file consists of the
        // mistake alone.
        const bool isNew = !std::filesystem::exists(TestContent::SourceFolder() / "content" / place);
        content.Add(place, (isNew ? "" : content.Text(place) + '\n') + added);
    }
    // Packed once, after the last mistake, since some entries only work together.
    content.Pack();

    EXPECT_FALSE(CheckContent());
    // Asks only that each error is there, in any order and among others, because one mistake may
    // bring about several errors.
    for (const auto& [place, added, told] : mistakes)
        EXPECT_THAT(log.Errors(), testing::Contains(testing::HasSubstr(told)));
}

TEST(ContentCheck, FollowsAColumnByTheKindOfItsRowAndMissesNoTable) {
    RegisterGameTypes();
    const LogCapture log;
    TestContent content;
    // The kind decides what a number means. For the kind 14 the second number is the ID of a Buff:
    // row 5 names itself and passes, row 6 names 3, which isn't there. The 9|9 of the kind 3 is no
    // reference. In the timeline, the type 1 names a SkillMove, but -1 stands for none, and the 5
    // of the type 10 isn't followed.
    content.Add("tables/Buff.tsv", "ID\tAttriID\tAttriNum\n5\t14\t3|5\n6\t14\t5|3\n7\t3\t9|9")
        .Add("tables/SkillTimeLine.tsv", "ID\tType\tNum\n1\t10\t5\n2\t1\t5\n3\t1\t-1")
        .Pack();
    EXPECT_FALSE(CheckContent());
    // The list is complete, so the tables that this content lacks aren't told of while the rows
    // have mistakes. The [1] counts from 0 and means the second number.
    EXPECT_THAT(log.Errors(), testing::UnorderedElementsAre(
                                  "tables/Buff.tsv, ID 6: AttriNum[1]: there is no Buff with the ID 3",
                                  "tables/SkillTimeLine.tsv, ID 2: Num: there is no SkillMove with the ID 5"));

    // With the headers alone no row can be wrong, and the check gets as far as the missing tables.
    content.Add("tables/Buff.tsv", "ID").Add("tables/SkillTimeLine.tsv", "ID").Pack();
    EXPECT_FALSE(CheckContent());
    // The log still holds the two errors from above, so only the last one is looked at.
    EXPECT_THAT(log.Errors().back(), testing::HasSubstr("bytes_Actor: It is missing"));
}
