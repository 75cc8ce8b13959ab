/*
 * Checks the lookups on rows written in the tests, without loading a file. The cases fix which row
 * answers when several match, what a missing key gives, and what remains after a duplicate stops
 * the filling. Rows are listed out of id order on purpose, so that file order and id order give
 * different answers. The last two tests reach the same lookups through reflection and a Lua
 * script.
 */
#include "engine/core/Convert.h"
#include "engine/script/ScriptState.h"
#include "framework/commands/CommandChannel.h"
#include "framework/mvc/BaseDataManager.h"
#include "tables/TableTypes.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/MetaLookups.h"
#include "tables/lookups/ShotLookups.h"
#include "tables/lookups/SkillLookups.h"
#include "tables/lookups/StageLookups.h"
#include "tests/support/Allocations.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// The `ID` of a row; -1 for none.
int IdOf(const auto* row) {
    return row ? row->ID : -1;
}

// Takes rows or pointers to rows and keeps their order, which the tests compare.
template <class Rows>
std::vector<int> IdsOf(const Rows& rows) {
    std::vector<int> ids;
    for (const auto& row : rows) {
        // Must be decided at compile time: in a plain `if`, both branches would have to compile
        // for either kind of element.
        if constexpr (std::is_pointer_v<typename Rows::value_type>)
            ids.push_back(row->ID);
        else
            ids.push_back(row.ID);
    }
    return ids;
}

} // namespace

TEST(Lookups, RowsOutliveTheirRecordsAndAreFoundWithoutAllocating) {
    // The records are temporaries that are gone after this statement, so the text and the list
    // checked below must belong to the lookup. Ids of 0 and below are ordinary keys, and -7 is not
    // mistaken for 7.
    const ActorBusinessDataList actors({{.ID = 0}, {.ID = -7, .ModelPath = "prefab_Tank", .CommonAtk = {4, 5}}});
    const ActorBusinessData* tank = nullptr;
    EXPECT_EQ(AllocationsOf([&] { tank = actors.Get(-7); }), 0u);
    ASSERT_TRUE(tank);
    EXPECT_EQ(tank->ModelPath, "prefab_Tank");
    EXPECT_THAT(tank->CommonAtk, ElementsAre(4, 5));
    EXPECT_EQ(IdOf(actors.Get(0)), 0);
    EXPECT_FALSE(actors.Get(7));
}

// The prefix is added when it is missing and not doubled when it is there.
TEST(Lookups, AnActorsTemplateIsNamedWithOrWithoutItsPrefix) {
    for (const char* name : {"Tank", "prefab_Tank"})
        EXPECT_EQ(ModelOf(ActorBusinessData({.ModelPath = name})), "prefab_Tank");
}

TEST(Lookups, ADuplicateKeyFailsTheConstruction) {
    EXPECT_THROW(SkillCallBusinessDataList({{.CallID = 1}, {.CallID = 1}}), std::runtime_error);
    EXPECT_THROW(NPCBusinessData({{.NpcId = 1}, {.NpcId = 1}}), std::runtime_error);
    EXPECT_THROW(IapBusinessDataList({{.id = 1}, {.id = 1}}), std::runtime_error);
}

TEST(Lookups, QueriesByTwoIdsAnswerTheFirstRowInFileOrder) {
    // Rows 9 and 3 share the pair (1, 2), and 9 answers because it comes first, though its id is
    // higher.
    const ActorStarBusinessDataList stars({{9, 1, 2}, {3, 1, 2}, {4, 2, 1}, {5, 1, -1}});
    EXPECT_EQ(IdOf(stars.GetByStar(1, 2)), 9);
    EXPECT_EQ(IdOf(stars.GetByStar(2, 1)), 4);
    // Row 5 has the pair (1, -1). Were both numbers packed into one 64-bit key without masking,
    // the sign bits of -1 would cover the other number, and (2, -1) would wrongly find that row.
    EXPECT_FALSE(stars.GetByStar(2, -1));

    const ActorAttrBusinessDataList growth({{9, 1, 2}, {3, 1, 2}});
    EXPECT_EQ(IdOf(growth.GetByUpgradeIdAndLevel(1, 2)), 9);
    EXPECT_FALSE(growth.GetByUpgradeIdAndLevel(2, 1));
}

TEST(Lookups, MonstersAreFoundByChapterAndBossStagesByStageId) {
    MonsterBusinessDataList monsters({{9, 100, 7}, {2, 200, 7}, {3, 100, 7}, {4, 100, 8}});
    EXPECT_EQ(IdOf(monsters.GetByActorId(100, 7)), 9);
    // Chapter 200 and actor 8 both occur, but not in one row, so nothing is found.
    EXPECT_FALSE(monsters.GetByActorId(200, 8));
    EXPECT_THAT(IdsOf(monsters.GetByChapter(100)), ElementsAre(9, 3, 4));
    EXPECT_THAT(monsters.GetByChapter(300), IsEmpty());

    const tabtoy::RecordList<main::BossStage> stages = {{.ID = 5, .ActorId = 7, .StageId = 300},
                                                        {.ID = 6, .ActorId = 8, .StageId = 300},
                                                        {.ID = 1, .ActorId = 7, .StageId = 300}};
    monsters.SetBossStageDatas(stages);
    // A second call adds to the first instead of replacing it, hence 5, 1, 5, 1 below.
    monsters.SetBossStageDatas(stages);
    EXPECT_THAT(IdsOf(monsters.GetBossStageData(300, 7)), ElementsAre(5, 1, 5, 1));
    // 100 is a chapter of the monsters above, but no boss stage has it as its `StageId`.
    EXPECT_THAT(monsters.GetBossStageData(100, 7), IsEmpty());
}

TEST(Lookups, TimeLinesAndPoolsGroupScatteredRowsAndAcceptEqualIds) {
    const SkillTimeLineBusinessDataList timeLines({{5, 7}, {2, 8}, {1, 7}, {5, 7}});
    // The key is the second column. Rows 5, 1 and 5 have a 7 there and stay in file order,
    // although row 2 stands between them; a repeated id is no error here.
    EXPECT_THAT(IdsOf(*timeLines.Get(7)), ElementsAre(5, 1, 5));
    EXPECT_FALSE(timeLines.Get(5));

    const PassiveSkillPoolBusinessDataList pools({{5, 7, 1}, {2, 7, 2}, {3, 8, 1}, {5, 7, 1}});
    EXPECT_THAT(IdsOf(*pools.Get(7, 1)), ElementsAre(5, 5));
    // 8 and 2 occur in different rows, and the next line has an existing pair in the wrong order.
    EXPECT_FALSE(pools.Get(8, 2));
    EXPECT_FALSE(pools.Get(1, 7));
}

TEST(Lookups, StagesAndLevelsKeepTheRowsBeforeADuplicate) {
    StageWorldData stages;
    // Filling stops at the second id 0: the first row stays with its `MaxLevel` of 4, and row 2 is
    // never reached.
    EXPECT_THROW(stages.SetStageData({{.ID = 0, .MaxLevel = 4}, {.ID = 0}, {.ID = 2}}), std::runtime_error);
    EXPECT_EQ(stages.GetStageData(0)->MaxLevel, 4);
    EXPECT_FALSE(stages.GetStageData(2));

    WorldBusinesssData levels;
    // Two rows for the same stage and level are accepted, and the first answers. What must be
    // unique is the row's own id.
    levels.SetSceneLevelData({{9, 100, 1}, {3, 100, 1}});
    EXPECT_EQ(IdOf(levels.GetSceneLevel(100, 1)), 9);
    // The old levels are dropped even though this call throws. Afterwards (100, 1) is gone, (200,
    // 1) from before the duplicate is there, and (200, 2) is not.
    EXPECT_THROW(levels.SetSceneLevelData({{9, 200, 1}, {9, 200, 2}}), std::runtime_error);
    EXPECT_FALSE(levels.GetSceneLevel(100, 1));
    EXPECT_EQ(IdOf(levels.GetSceneLevel(200, 1)), 9);
    EXPECT_FALSE(levels.GetSceneLevel(200, 2));
}

TEST(Lookups, NumbersThatAreMissingAreZero) {
    const StageLevelUpDataList curve({{1, 10}, {2, 25}});
    EXPECT_EQ(curve.GetNeedExp(2), 25);
    // Beyond the end of the curve the answer is 0, not the last value, 25.
    EXPECT_EQ(curve.GetNeedExp(3), 0);

    const IapBusinessDataList products({{.id = 3, .IapID = "gems", .Price = 0.99f},
                                        {.id = 1, .IapID = "card", .Price = 4.99f},
                                        {.id = 2, .IapID = "gems", .Price = 9.99f}});
    // "gems" has two rows but is listed once, at its first place, and its price is that of the
    // first row, 0.99 and not 9.99. Capitals matter.
    EXPECT_THAT(products.IapList(), ElementsAre("gems", "card"));
    EXPECT_EQ(products.GetPrice("gems"), 0.99f);
    EXPECT_EQ(products.GetPrice("Gems"), 0);
}

TEST(Lookups, ASoundNameMeansItsFirstRow) {
    const SoundBusinessDataList sounds({{9, 0, "ogg_Shot", "SFX", 0.5f}, {2, 0, "ogg_Shot", "UI"}});
    EXPECT_EQ(IdOf(sounds.Get("ogg_Shot")), 9);
    // The second row of the same name can still be reached by its id.
    EXPECT_EQ(sounds.Get(2)->GroupName, "UI");
    EXPECT_EQ(sounds.FindSound("ogg_Shot")->GroupName, "SFX");
    EXPECT_EQ(sounds.FindSound("ogg_Shot")->SpatialBlend, 0.5f);
    EXPECT_FALSE(sounds.FindSound("ogg_shot"));
}

TEST(Lookups, PatternRowsTakeTheSharedColumnsThatTheirTableHas) {
    // Reads the rows through their common base, so one function serves the three patterns.
    const auto shared = [](const SkillBulletBaseBusinessData& row) {
        return std::tuple(row.HitSound, row.Bulletdamage, row.ClearHitTimes, row.IsBlockedEdge);
    };
    // This table spells its column `BulletDamage`, the other two `Bulletdamage`; each must end up
    // in the base's `Bulletdamage`. Shared columns that are not given stay empty or 0.
    const SkillBulletSpiralBusinessData spiral(
        {.HitSound = "hit", .BulletDamage = 30, .ClearHitTimes = 2, .ShiftAngle = 5});
    const SkillBulletRandomBusinessData random({.Bulletdamage = 31, .IsBlockedEdge = 1});
    const SkillBulletHoleBusinessData hole(main::SkillBulletHole{.Bulletdamage = 32});
    EXPECT_EQ(shared(spiral), std::tuple("hit", 30, 2, 0));
    EXPECT_EQ(shared(random), std::tuple("", 31, 0, 1));
    EXPECT_EQ(shared(hole), std::tuple("", 32, 0, 0));
    EXPECT_EQ(spiral.ShiftAngle, 5);
}

TEST(TableTypes, ScriptsReadConstantsAndChangeRowsInPlace) {
    RegisterTableTypes();
    // Constants belong to the class, so they are read without an object.
    EXPECT_EQ(Engine::Type::Find("ModelConst")->FindField("SKILLBULLETlINEAR_DATA")->Get(nullptr), Engine::Value(16));

    GlobalBusinessDataList globals({{.ID = 13, .ValueString = "1|2"}, {.ID = 14}});
    Engine::Value row = Engine::CallMethod(globals, "Get", std::array{Engine::Value(13)});
    EXPECT_EQ(row.Class()->FindField("ValueString")->Get(row.Self()), Engine::Value("1|2"));
    EXPECT_TRUE(Engine::CallMethod(globals, "Get", std::array{Engine::Value(0)}).IsNone());

    const MonsterBusinessDataList monsters({{1, 100, 7}, {2, 100, 8}});
    row = Engine::ToValue(monsters.Get(1));
    // Writes into the lookup's own row, not a copy. The chapter goes from 100 to 200, and the
    // search finds row 1 under 200, so it goes by the row's present value.
    row.Class()->FindField("Chapter")->Set(row.Self(), 200);
    EXPECT_EQ(IdOf(monsters.GetByActorId(200, 7)), 1);
}

TEST(TableTypes, AScriptFindsAConstantThroughTheDataManager) {
    RegisterTableTypes();
    Engine::Register<LumoFramework::BaseDataManager>();
    LumoFramework::BaseDataManager data(LumoFramework::CommandChannel::GetInstance());
    // 31 has to equal `ModelConst.GLOBAL_DATA`, by which the script asks for this lookup. The
    // value 0.5 is exact in binary, so it can be compared for equality.
    data.SetBusinessData<GlobalBusinessDataList>(31, RecordsOf<GlobalBusinessData>{{.ID = 13, .ValueFloat = 0.5f}});

    Engine::ScriptState scripts(std::make_shared<Engine::ScriptFileReader>());
    // Comes after the registrations, so that the script knows the classes and constants it uses.
    scripts.PublishClasses();
    scripts.DoString("function Read(data) return data:GetBusinessData(ModelConst.GLOBAL_DATA):Get(13).ValueFloat end");
    EXPECT_EQ(Engine::ValueAs<float>(scripts.GetFunction("Read")->Call(&data)), 0.5f);
}
