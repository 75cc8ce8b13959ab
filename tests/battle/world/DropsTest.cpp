/*
 * Follows dropped items from the split into pickups, through their landing cells, to the
 * collection that credits them. The tests share the injected GameDropItemManager: items are
 * created through Execute, a collection is started by the level's end or by elapsed time, and
 * running the battle carries the pickups to their target. StageFinish clears the field, and
 * several tests call it between cases to start again from nothing. Two tests also drive it by hand
 * with FixedUpdate, and one waits for it from within a command sequence.
 */
#include "battle/entities/HeroEntity.h"
#include "battle/state/BattleManager.h"
#include "battle/world/BattleWaitDropAniFinishCommand.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/GameDropItemManager.h"
#include "battle/world/GameNode.h"
#include "battle/world/Quiltmap.h"
#include "engine/render/Camera.h"
#include "framework/commands/CommandChannel.h"
#include "presentation/field/UIDropItemBase.h"
#include "protocol/Stage.pb.h"
#include "tests/support/Allocations.h"
#include "tests/support/game/Arena.h"

#include <gmock/gmock.h>

#include <set>

using namespace Engine;
using namespace LumoFramework;
using RecycleType = GameDropItemManager::RecycleType;

namespace {

// Unknown is an id for which these tests add no row; it shows how an item without a special rule
// is split.
constexpr int Gold = 1, Experience = 4, InGameGold = 6, Unknown = 900900;

// Starts a battle with a hero beside the place where the items fall. The helpers are static
// because they reach the manager through the injector and not through the fixture.
class Drops : public Arena {
protected:
    void SetUp() override {
        // Rows 206 and 207 set the stack sizes that the first test expects: 10 for Experience and
        // 4 for InGameGold.
        AddRow("Global", "ID=206 ValueInt=10");
        AddRow("Global", "ID=207 ValueInt=4");
        AddRow("Global", "ID=222 ValueInt=3");
        // A stage of type 2, which the test of the periodic collection compares with the default
        // stage.
        AddRow("Stage", "ID=900010 Type=2");
        Start();
        m_Hero = &AddHero({7, 0, 8});
    }

    static GameDropItemManager& Module() { return InjectorFactory::Get<GameDropItemManager>(); }
    static void Drop(int item, int count, Vec3 at = Middle) {
        Module().Execute(DropItemBehaviorType::Create, {at, item, count});
    }
    /// "item:count" for each pickup.
    static std::string Lying() {
        // Only the last digit of the id is written, which is enough to tell the constants above
        // apart: 900900 becomes 0.
        std::string text;
        for (const auto& pickup : Module().DropItems())
            text += fmt::format("{}{}:{}", text.empty() ? "" : " ", pickup->m_Data.m_ID % 10, pickup->m_Data.m_Count);
        return text;
    }
    static bool RunUntilCollected() {
        return RunUntil([] { return Module().DropItems().empty(); }, 2);
    }

    HeroEntity* m_Hero = nullptr;
};

TEST_F(Drops, AreSplitIntoStacksOrAtMostNinePieces) {
    // Experience and InGameGold fall in full stacks and a rest, and an exact multiple leaves no
    // empty stack: 20 gives 10 and 10. Other items fall in at most nine pieces, the last of which
    // takes what is left: 10 gives eight ones and a 2. Zero and negative counts drop nothing.
    const std::tuple<int, int, const char*> cases[] = {{Experience, 25, "4:10 4:10 4:5"},
                                                       {Experience, 20, "4:10 4:10"},
                                                       {InGameGold, 5, "6:4 6:1"},
                                                       {Gold, 2, "1:1 1:1"},
                                                       {Unknown, 10, "0:1 0:1 0:1 0:1 0:1 0:1 0:1 0:1 0:2"},
                                                       {Gold, 0, ""},
                                                       {Experience, -3, ""}};
    for (const auto& [item, count, pieces] : cases) {
        Drop(item, count);
        EXPECT_EQ(Lying(), pieces) << count << " of " << item;
        Module().StageFinish();
    }

    // In stacks of 4 this would be 7501 pickups. Their number is capped, so the stacks must grow,
    // and the sum shows that no gold is lost by it.
    Drop(InGameGold, 30'001);
    int sum = 0;
    for (const auto& pickup : Module().DropItems())
        sum += pickup->m_Data.m_Count;
    EXPECT_EQ(sum, 30'001);
    EXPECT_LE(Module().DropItems().size(), 1000u);
    Module().StageFinish();

    // The rewards are read from the record of the first gate, found by the monster's id.
    Protocol::StageGateMonster& monster = *Battle().CurStageReocrd()->mutable_gatelist(0)->add_monsterlist();
    monster.set_id(77);
    monster.set_exp(3);
    monster.set_gold(2);
    monster.add_rewardlist()->set_rewardid(Gold);
    monster.mutable_rewardlist(0)->set_rewardnum(1);
    // This and the next call must add nothing: the behavior isn't Create, and no monster has the
    // id 78. What lies there afterwards comes from monster 77 alone, its gold first, then its
    // experience and its rewards.
    Module().Execute(DropItemBehaviorType::Recycle, {Middle, Gold, 1});
    Module().DropGateRewards(78, Middle);
    Module().DropGateRewards(77, Middle);
    EXPECT_EQ(Lying(), "6:2 4:3 1:1");
}

TEST_F(Drops, LandOnCellsOfTheirOwnWhileThereAreAny) {
    // 490 makes 49 stacks of 10, while the square up to 3 cells from the middle has 7 * 7 - 1 = 48
    // cells without its centre. So every cell must be used and one stack has to share.
    Drop(Experience, 490);
    std::set<std::pair<int, int>> offsets;
    const Quiltmap& map = *GameNode::QmCreator();
    for (const auto& pickup : Module().DropItems()) {
        const Vec2Int offset = map.GetCellPosition(pickup->m_TargetPos) - map.GetCellPosition(Middle);
        EXPECT_THAT(std::max(std::abs(offset.x), std::abs(offset.y)), testing::AnyOf(1, 2, 3));
        offsets.emplace(offset.x, offset.y);
    }
    EXPECT_EQ(offsets.size(), 48u);
    // The pickups take a step before the measurement, so that it covers an update in the running
    // state and not the first one after the drop.
    Steps();
    EXPECT_EQ(AllocationsOf([] { Module().FixedUpdate(0.02f); }), 0u);

    // No cell of the map is near this point, so the pickup stays where it was dropped.
    Drop(Gold, 1, {90, 0, 90});
    EXPECT_EQ(Module().DropItems().back()->m_TargetPos, Vec3(90, 0, 90));
}

TEST_F(Drops, ACollectionReportsAtTheFirstArrivalAndCreditsAll) {
    // -1 stands for "not reported yet", because 0 is a valid answer.
    int lyingAtReport = -1;
    const auto report = [&] { lyingAtReport = static_cast<int>(Module().DropItems().size()); };
    Module().LevelEnemyClear(report);
    // With nothing lying there is nothing to wait for, and the report comes within the call.
    EXPECT_EQ(lyingAtReport, 0);

    Drop(InGameGold, 10);
    Drop(Gold, 2);
    Module().LevelEnemyClear(report);
    Module().LevelEnemyClear([] { ADD_FAILURE() << "a second request is dropped"; });
    EXPECT_TRUE(RunUntilCollected());
    // 10 InGameGold makes the stacks 4, 4 and 2, and Gold adds two pieces. Of these five, four
    // still lie when the first arrives.
    EXPECT_EQ(lyingAtReport, 4);
    // The sum covers the stacks that arrived after the report too. The two pieces of Gold aren't
    // part of it.
    EXPECT_EQ(Battle().CurGold(), 10);

    Drop(Gold, 1);
    Module().LevelEnemyClear(report);
    // Ends the stage in the middle of a collection. The pending request must go with it: otherwise
    // the next LevelEnemyClear would be dropped as a second one, and its report would never come.
    Module().StageFinish();
    EXPECT_EQ(Battle().CurGold(), 0);
    lyingAtReport = -1;
    Module().LevelEnemyClear(report);
    EXPECT_EQ(lyingAtReport, 0) << "the next battle's level waits for a collection that its end has cut off";
}

TEST_F(Drops, AreCollectedPeriodicallyAndInACoinTrialEveryFiveSeconds) {
    for (const auto& [stage, period] : {std::pair{StageId, 3.0f}, {900010, 5.0f}}) {
        Battle().SetCurrentChapter(stage);
        Drop(Gold, 1);
        // Stops one step of 0.02 seconds before the period is over, so that the following step
        // must be the one that starts the collection.
        Run(period - 0.02f);
        EXPECT_EQ(Module().GetRecycleType(), RecycleType::Unknown) << stage;
        Steps();
        EXPECT_EQ(Module().GetRecycleType(), RecycleType::inner) << stage;
        EXPECT_TRUE(RunUntilCollected()) << stage;
        Module().StageFinish();
    }
}

// A request that arrives while a periodic collection runs is neither lost nor answered by that
// collection.
TEST_F(Drops, ALevelsEndKeepsItsPlaceBehindAPeriodicCollection) {
    Drop(Gold, 1);
    // A single update of 3 seconds covers the whole period of this stage.
    Module().FixedUpdate(3);
    ASSERT_EQ(Module().GetRecycleType(), RecycleType::inner);
    Drop(Experience, 1);
    std::vector<std::string> reports;
    Module().LevelEnemyClear([&] { reports.push_back(Lying()); });
    // Another full period passes while the level's request is waiting; it must not push the
    // request aside.
    Module().FixedUpdate(3);

    EXPECT_TRUE(RunUntilCollected());
    // Runs for longer than a period, so that a repeated report would have had time to come.
    Run(4);
    // One report, made when nothing was lying. Had it come with the arrival of the gold, the
    // experience would still lie and the text would be "4:1".
    EXPECT_THAT(reports, testing::ElementsAre(""));
}

TEST_F(Drops, TheLevelsSequenceWaitsForThemASecondLongerAfterABoss) {
    struct WaitSignal : Signal<> {};
    // Static, because the member function of a local class can't use an automatic variable of the
    // test.
    static int finished = 0;
    struct CountCommand : SignalCommand {
        void Execute() override {
            ++finished;
            Release();
        }
    };
    CommandChannel::GetInstance()
        .SignalMapper()
        .Map<WaitSignal>()
        .To<BattleWaitDropAniFinishCommand>()
        .To<CountCommand>()
        .InSequence();
    // Nothing lies yet, so the wait is released at once and the counting command runs within the
    // post.
    Post<WaitSignal>();
    EXPECT_EQ(finished, 1);

    const auto stepsToFinish = [](bool isBossLevel) {
        Module().StageFinish();
        Module().IsBossLevel = isBossLevel;
        Drop(Gold, 1);
        Post<WaitSignal>();
        int steps = 0;
        // The limit of 500 steps keeps a sequence that never finishes from hanging the test.
        for (const int before = finished; finished == before && steps < 500; ++steps)
            Steps();
        return steps;
    };
    // One second is 50 steps of 0.02 seconds. Both runs have the same flight in them, so the
    // difference leaves just the extra wait, with some steps of tolerance.
    EXPECT_NEAR(stepsToFinish(true) - stepsToFinish(false), 50, 3);
    // One from the empty field and one from each run, which also shows that neither run merely
    // ended at its limit.
    EXPECT_EQ(finished, 3);
}

TEST_F(Drops, FlyToTheHeroOrToTheGroundBehindAPlaceOnTheScreen) {
    EXPECT_EQ(Module().GetRecycleTargetPosition(), m_Hero->GetTransform().Position());

    Transform& box = SceneObject::Create("Box").GetTransform();
    // The box lies in the UI camera's space, where its world position means nothing to the main
    // camera. The two share only the place on the screen, (200, 100).
    box.SetPosition(GameNode::UICamera()->ScreenToWorldPoint({200, 100, 100}));
    Module().SetRecycleTarget(&box);
    const Vec3 point = Module().GetRecycleTargetPosition();
    EXPECT_EQ(point.y, 0);
    // Projecting the ground point back through the main camera must lead to the same pixel, within
    // a tenth.
    EXPECT_LT(glm::distance(Vec2(GameNode::MainCamera()->WorldToScreenPoint(point)), Vec2(200, 100)), 0.1f);
}

} // namespace
