/*
 * Loads whole config bundles through `ConfigLoader` and checks what is left afterwards. A test
 * fills `content`, calls `Load`, and then looks at the error text, the log and the lookups in
 * `data`. In the failing cases, the lookups that exist and those that don't show how far the
 * loading came before it stopped.
 */
#include "tables/ConfigLoader.h"
#include "framework/commands/CommandChannel.h"
#include "framework/mvc/BaseDataManager.h"
#include "framework/ui/LanguageManager.h"
#include "tables/ModelConst.h"
#include "tables/TableConfigManager.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/StageLookups.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestContent.h"
#include "tests/tables/TableBytes.h"

#include <gmock/gmock.h>

#include <chrono>

using namespace LumoFramework;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct ConfigLoading : testing::Test {
    /// Every table empty, but for those that `sources` gives rows, and `leftOut`.
    void AddTables(const std::map<std::string, std::string>& sources = {}, std::string_view leftOut = "") {
// `TABLE_SET` applies the macro to each table, which turns the set into a list of names in quotes.
#define TABLE_NAME(table, ...) #table,
        // A table without a source gets the name of its first column as its one line: a heading
        // with no rows.
        for (const std::string name : {TABLE_SET(TABLE_NAME, TABLE_NAME)})
            if (name != leftOut)
                content.Add("tables/" + name + ".tsv", sources.contains(name)
                                                           ? sources.at(name)
                                                           : std::string(main::Table::ColumnsOf(name)[0].Name));
    }

    /// What `Load` threw; empty when it completed.
    std::string Load() {
        resources = &content.Launch();
        // Has three states: no value while the callback hasn't run, empty text after success, and
        // the message after an exception.
        std::optional<std::string> failure;
        resources->LoadAssetBundleAsync(ConfigLoader::BundleName, true, [&] {
            try {
                loader.Load(*resources);
                failure = "";
            } catch (const std::exception& error) {
                failure = error.what();
            }
        });
        // Loading moves on when `Execute` is called, so the loop calls it until the callback has
        // set a result or 30 s are over.
        for (const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
             !failure && std::chrono::steady_clock::now() < end;)
            resources->Execute(0);
        return failure.value_or("never called back");
    }

    TestContent content;
    LogCapture log;
    TableConfigManager tables;
    BaseDataManager data{CommandChannel::GetInstance()};
    // Declared after `tables` and `data`, because members are built in this order and the loader
    // is given both.
    ConfigLoader loader{tables, data};
    ResourcesManager* resources = nullptr;
};

} // namespace

TEST_F(ConfigLoading, RegistersEveryLookupAndClosesTheBundle) {
    AddTables({{"World", "ID\n1"},
               {"Monster", "ID\n1"},
               {"BossStage", "ID\tActorId\tStageId\n1\t7\t100"},
               {"LanguageBase", "ID\tLanguageType\tIsUsed\n1\tThai\t0\n2\tKorean\t1\n3\tEnglish\t2\n4\tKorean\t1"}});
    ASSERT_EQ(Load(), "");

    // Ids 1 to 47 except 6, and those from 1003 up, must have a lookup: 7 and 1003 do, while 6 and
    // 48 don't.
    for (int id = 1; id <= ModelConst::EVENT_DATA; ++id)
        EXPECT_EQ(data.GetBusinessData(id) != nullptr, (id <= 47 && id != 6) || id >= 1003) << "id " << id;
    EXPECT_EQ(data.GetBusinessData<MonsterBusinessDataList>(13)->GetBossStageData(100, 7).size(), 1u);
    // Thai is unused (0) and left out, Korean has two rows but is listed once, and English counts
    // as used with a 2.
    EXPECT_THAT(LanguageManager::LanguageTypeList(), ElementsAre("Korean", "English"));
    // One row in the file gives two records. The row itself is at index 1, and the map points
    // there.
    ASSERT_EQ(tables.MainTable.World.size(), 2u);
    EXPECT_EQ(tables.MainTable.WorldByID.at(1), &tables.MainTable.World[1]);
    EXPECT_FALSE(resources->FindLoaded(ConfigLoader::BundleName));
    EXPECT_THAT(log.Errors(), IsEmpty());
}

// A repeated key in "Global" is logged and costs that one lookup, but the step still completes.
TEST_F(ConfigLoading, ADuplicateIdLeavesOnlyThatLookupEmpty) {
    AddTables({{"Global", "ID\n5\n5"}});
    ASSERT_EQ(Load(), "");
    EXPECT_FALSE(data.GetBusinessData(ModelConst::GLOBAL_DATA));
    EXPECT_TRUE(data.GetBusinessData(ModelConst::EVENT_DATA));
    EXPECT_THAT(log.Errors(), ElementsAre(HasSubstr("Table Global has two rows with the key 5")));
}

// The error names "BossStage" rather than "Monster": the boss stages are stored in the monsters'
// lookup, which the duplicate has prevented. The event lookup exists by then.
TEST_F(ConfigLoading, ADuplicateMonsterFailsTheStepAtItsLastTable) {
    AddTables({{"Monster", "ID\n5\n5"}});
    EXPECT_THAT(Load(), HasSubstr("bytes_BossStage"));
    EXPECT_TRUE(data.GetBusinessData(ModelConst::EVENT_DATA));
}

// Unlike the monsters' case, the error names the table with the duplicate, and the buff lookup is
// not there yet.
TEST_F(ConfigLoading, ADuplicateStageFailsTheStepAtOnce) {
    AddTables({{"Stage", "ID\n5\n5"}});
    EXPECT_THAT(Load(), HasSubstr("bytes_Stage:"));
    EXPECT_FALSE(data.GetBusinessData(ModelConst::BUFF_DATA));
}

TEST_F(ConfigLoading, ABrokenFileIsLoggedEvenWithLoggingOff) {
    AddTables({}, "Skill");
    // "Skill" is left out above so that these bytes take its place. The first record is whole and
    // the second has a tag the reader rejects; even so, no skill is indexed.
    content.Add("bundles/configdata/Skill.bytes", Header() + Section("Skill", {Id(1), IntItem(0, 0)}));
    LoggerHelper::Init(false);
    EXPECT_THAT(Load(), HasSubstr("bytes_Skill:"));
    EXPECT_THAT(log.Errors(), ElementsAre(HasSubstr("Invalid tag type")));
    EXPECT_THAT(tables.MainTable.SkillByID, IsEmpty());
    // The actors' lookup is made before the failure, and the event lookup would have come after
    // it.
    EXPECT_TRUE(data.GetBusinessData(ModelConst::ACTOR_DATA));
    EXPECT_FALSE(data.GetBusinessData(ModelConst::EVENT_DATA));
}

TEST_F(ConfigLoading, AMissingTableIsNamed) {
    AddTables({}, "Npc");
    EXPECT_THAT(Load(), HasSubstr("bytes_Npc"));
}

TEST_F(ConfigLoading, AMissingBundleIsNamed) {
    // No table was added, so there is no bundle to load.
    EXPECT_EQ(Load(), "The config bundle configdata.motor3d can't be loaded");
}

TEST_F(ConfigLoading, TheSampleGameHasItsTutorialAndNoDanglingRows) {
    content.AddSample();
    ASSERT_EQ(Load(), "");
    EXPECT_THAT(log.Errors(), IsEmpty());

    const main::Table& table = tables.MainTable;
    const auto& levels = *data.GetBusinessData<WorldBusinesssData>(ModelConst::WORLDBUSINESS_DATA);
    EXPECT_TRUE(data.GetBusinessData<StageWorldData>(ModelConst::STAGEWORLD_DATA)->GetStageData(10100));
    for (const main::Stage& stage : table.Stage) {
        // A next stage of -1 ends a chain; other values must be the id of an existing stage.
        EXPECT_TRUE(stage.NextStageID == -1 || table.StageByID.contains(stage.NextStageID)) << stage.ID;
        // The trials, the boxes, the defence and the endless boss are played in level 1 alone.
        const bool skipsFirst = (stage.Type >= 2 && stage.Type <= 5) || stage.Type == 7 || stage.Type == 10;
        // With a `MaxLevel` of 3, a stage of type 1 needs levels 0 to 3, and one of type 7 needs 1
        // to 3.
        for (int level = skipsFirst ? 1 : 0; level <= stage.MaxLevel; ++level)
            EXPECT_TRUE(levels.GetSceneLevel(stage.ID, level)) << stage.ID << " level " << level;
    }
    for (const main::Monster& monster : table.Monster)
        EXPECT_TRUE(table.ActorByID.contains(monster.ActorId)) << monster.ID;
    // An item's name is the id of a text, not the text itself.
    for (const main::Item& item : table.Item)
        EXPECT_TRUE(table.Language_EnglishByID.contains(item.Name)) << item.ID;
    // Checked in one direction: a Chinese text without an English one goes unnoticed.
    for (const main::Language_English& text : table.Language_English)
        EXPECT_TRUE(table.Language_ChineseSimplifiedByID.contains(text.ID)) << text.ID;
}
