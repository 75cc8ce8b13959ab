/*
 * Plays behaviour trees written as JSON and compares the trace their tasks leave with an expected
 * one. Act and Node assemble the text, Parse decodes it, Started runs the tree on a new object,
 * and Ticks makes fixed steps and hands back the trace. The Do tasks write into that shared trace,
 * and the shared meddle action lets a test step in from within a task. Ticks empties the trace, so
 * what happens between two calls appears at the front of the next result.
 */
#include "engine/core/Describe.h"
#include "engine/core/Loop.h"
#include "engine/scene/SceneObject.h"
#include "engine/trees/Task.h"
#include "engine/trees/TreeOwner.h"
#include "tests/support/Allocations.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

using namespace Engine;

namespace {

enum class Side { Left, Right };

std::string trace;
/// Runs inside the update of a `Do` named "!", and inside the stop of one named "?".
Action meddle;

/// Writes its name when it starts, "-" and its name when interrupted; ends with `Result` after `Seconds`.
struct Do : ActionTask {
    static void Describe(TypeBuilder<Do>& type) {
        type.Field("Name", &Do::Name).Field("Seconds", &Do::Seconds).Field("Result", &Do::Result);
    }
    void OnExecute() override {
        trace += Name;
        Latest = this;
    }
    void OnUpdate() override {
        if (Name == "!")
            meddle();
        // By now meddle may have stopped or dropped the tree, yet the task still reads its own
        // fields here, so it has to stay alive until its update returns.
        if (ElapsedTime() >= Read(Seconds))
            EndAction(Result);
    }
    void OnStop(bool interrupted) override {
        trace += interrupted ? "-" + Name : "";
        if (Name == "?")
            meddle();
    }
    void OnPause() override { trace += "("; }
    void OnResume() override { trace += ")"; }

    // The Do that started last; usable only while its tree keeps that task.
    static inline Do* Latest;
    std::string Name;
    TaskParameter<float> Seconds;
    bool Result = true;
};

struct Alarm : ConditionTask {
    void OnEnable() override { Latest = this; }
    // No test sets this variable, so the condition is false unless an answer has been posted.
    bool OnCheck() override { return Board().Get<bool>("Alarm"); }
    static inline Alarm* Latest;
};

std::string Act(std::string_view name, int steps = 0, bool result = true) {
    // One step lasts 0.02 seconds and a task starts with no time elapsed, so a task of two steps
    // ends in the third tick and one of none in the tick it starts in.
    return fmt::format(R"({{"task": "Do", "fields": {{"Name": "{0}", "Seconds": {1}, "Result": {2}}}}})", name,
                       steps * 0.02f, result);
}

std::string Node(std::string_view kind, std::vector<std::string> children, std::string_view more = "") {
    std::string list;
    for (const std::string& child : children)
        list += (list.empty() ? "" : ",") + child;
    // The extra text is pasted in front of "children" and must bring its own trailing comma.
    return fmt::format(R"({{"node": "{0}", {1} "children": [{2}]}})", kind, more, list);
}

std::shared_ptr<BehaviourTree> Parse(const std::string& root, std::string_view more = "") {
    // Tasks and enums are looked up by name, so they must be registered before the text is
    // decoded.
    RegisterTreeTypes();
    Register<Do, Alarm>();
    DescribeEnum<Side>({{"Left", Side::Left}, {"Right", Side::Right}});
    const std::string text = fmt::format(R"({{ {0} "root": {1} }})", more, root);
    return std::static_pointer_cast<BehaviourTree>(TypeOf<BehaviourTree>().Decode({"Guard", text, {}}));
}

TreeOwner& Started(const std::string& root, std::string_view more = "") {
    TreeOwner& owner = SceneObject::Create("agent").AddComponent<TreeOwner>();
    owner.SetTree(Parse(root, more));
    owner.Start();
    return owner;
}

/// What happens in each of the next ticks, each closed by "|".
std::string Ticks(int count) {
    for (int i = 0; i < count; ++i) {
        Loop::FixedSteps();
        trace += "|";
    }
    return std::exchange(trace, "");
}

TEST(Tree, NodesRunTheirChildrenAsTheirKindSays) {
    // The s that follows tells whether the node succeeded, since a sequence goes on only after a
    // success.
    const auto thenS = [](const std::string& node) { return Node("Sequence", {node, Act("s")}); };
    // In the first case b starts in tick 1 and ends in tick 3 with 0.04 seconds gone, so c follows
    // in that same tick and the finished root begins anew in tick 4. The dynamic variant runs a
    // again in each tick while b goes on.
    const std::pair<std::string, const char*> cases[] = {
        {Node("Sequence", {Act("a"), Act("b", 2), Act("c")}), "ab||c|ab|"},
        {Node("Sequence", {Act("a"), Act("b", 2), Act("c")}, R"("dynamic": true,)"), "ab|a|ac|ab|"},
        {Node("Selector", {Act("a", 0, false), Act("b", 1), Act("c")}), "ab||ab||"},
        {thenS(Node("Invert", {Act("a", 1, false)})), "a|s|a|s|"},
        {thenS(Node("Parallel", {Act("a", 1), Act("b", 3)})), "ab|||s|"},
        {thenS(Node("Parallel", {Act("a", 9), Act("b", 1, false)})), "ab|-a|ab|-a|"},
        {thenS(Node("Parallel", {Act("a", 0, false), Act("b", 2), Act("c", 9)}, R"("until": "Success",)")),
         "abc||-cs|abc|"},
        {thenS(Node("Parallel", {Act("a", 9), Act("b", 1)}, R"("until": "End",)")), "ab|-as|ab|-as|"},
        {thenS(Node("Repeat", {Act("a")}, R"("count": 3,)")), "a|a|as|a|"},
        {thenS(Node("Repeat", {Act("a", 1)}, R"("until": "Success",)")), "a|s|a|s|"},
        {thenS(Node("Repeat", {Act("a")})), "a|a|a|a|"}};
    for (const auto& [root, expected] : cases) {
        TreeOwner& owner = Started(root);
        EXPECT_EQ(Ticks(4), expected) << root;
        owner.Stop();
        trace.clear();
    }
}

TEST(Tree, AHigherBranchTakesOverAndAPostedAnswerLapsesAfterAFrame) {
    Started(Node("Selector", {Node("Sequence", {R"({"task": "Alarm"})", Act("flee")}), Act("idle", 99)},
                 R"("dynamic": true,)"));
    EXPECT_EQ(Ticks(2), "idle||");
    Alarm::Latest->YieldReturn(true);
    // The answer counts for one check: flee starts before idle is interrupted, and in the second
    // tick the condition is false again, so idle starts over.
    EXPECT_EQ(Ticks(2), "flee-idle|idle|");
    Alarm::Latest->YieldReturn(true);
    Loop::Frames();
    EXPECT_EQ(Ticks(1), "|");
}

TEST(Tree, APostedAnswerSurvivesTheResetOfAFinishedRoot) {
    Started(Node("Sequence", {R"({"task": "Alarm"})", Act("a")}));
    EXPECT_EQ(Ticks(1), "|");
    Alarm::Latest->YieldReturn(true);
    EXPECT_EQ(Ticks(2), "a||");
}

TEST(Tree, AResultSetBetweenTicksIsKeptUnlessTheActionIsInterrupted) {
    TreeOwner& owner = Started(Node("Sequence", {Act("a", 99), Act("b")}));
    Ticks(1);
    Do::Latest->EndAction(true);
    // The first result stands; had this one replaced it, b would not start.
    Do::Latest->EndAction(false);
    EXPECT_EQ(Ticks(2), "b|a|");
    // Latest is now the a of the second round. Stopping must discard its result, or b would follow
    // at once after the restart.
    Do::Latest->EndAction(true);
    owner.Stop();
    owner.Start();
    EXPECT_EQ(Ticks(1), "a|");
}

TEST(Tree, PauseHoldsTreeTimeAndDisablingDoesNot) {
    TreeOwner& owner = Started(Node("Sequence", {Act("a", 2), Act("b")}), R"("repeat": false,)");
    Ticks(1);
    owner.Pause();
    EXPECT_FALSE(owner.IsRunning());
    EXPECT_EQ(Ticks(3), "(|||");
    owner.Start();
    // Tree time goes on while the object is inactive: a already had its first tick, so its 0.04
    // seconds are over in the second tick from here.
    owner.GetObject().SetActive(false);
    EXPECT_EQ(Ticks(3), ")|b||");
    EXPECT_FALSE(owner.IsRunning());
}

TEST(Tree, ATaskMayStopRestartOrDestroyItsOwnTree) {
    // In none of these cases may x be tried or y be started after the deed. A restart from inside
    // the tick takes effect in the next one.
    const std::pair<void (*)(TreeOwner&), const char*> cases[] = {
        {[](TreeOwner& owner) { owner.Stop(); }, "!-!||"},
        {[](TreeOwner& owner) { owner.Stop(), owner.Start(); }, "!-!|!-!|"},
        {[](TreeOwner& owner) { owner.Initialise(), owner.Start(); }, "!-!|!-!|"},
        {[](TreeOwner& owner) { owner.GetObject().DestroyNow(); }, "!-!||"}};
    for (const auto& [deed, expected] : cases) {
        TreeOwner& owner = Started(Node("Parallel", {Node("Selector", {Act("!"), Act("x")}), Act("y")}));
        meddle = [&] { deed(owner); };
        EXPECT_EQ(Ticks(2), expected);
        owner.Stop();
    }
}

TEST(Tree, ParametersReadTheBlackboardAtEachUseWithoutAllocating) {
    TreeOwner& owner = Started(R"({"task": "Do", "fields": {"Seconds": {"var": "Wait"}}})",
                               R"("variables": [{"name": "Wait", "type": "float", "value": 9},
                                                {"name": "Side", "type": "Side", "value": "Right"},
                                                {"name": "Home", "type": "cell", "value": [2, 3]}],)");
    Ticks(1);
    EXPECT_EQ(AllocationsOf([] { Loop::FixedSteps(5); }), 0u);
    EXPECT_TRUE(Do::Latest->IsRunning());
    Blackboard& board = owner.Board();
    board.Set("Wait", 0.1f);
    // This is the seventh tick since the start, with 0.12 seconds gone: past the new 0.1 but far
    // below the old 9.
    Ticks(1);
    EXPECT_FALSE(Do::Latest->IsRunning());

    owner.Initialise();
    EXPECT_EQ(board.Get<float>("Wait"), 0.1f);
    EXPECT_EQ(board.Get<Side>("Side"), Side::Right);
    // Asking for another type than the stored one gives zero, not a converted value.
    EXPECT_EQ(board.Get<int>("Side"), 0);
    EXPECT_EQ(board.Get<glm::ivec2>("Home"), glm::ivec2(2, 3));
    SceneObject& target = SceneObject::Create("target");
    board.Set("Target", &target.GetTransform());
    EXPECT_EQ(board.Get<Transform*>("Target"), &target.GetTransform());
    target.DestroyNow();
    EXPECT_EQ(board.Get<Transform*>("Target"), nullptr);
}

TEST(Tree, IsRefusedWithItsNameAndTheUnknownWord) {
    const std::pair<std::string, const char*> cases[] = {
        {R"({"task": "Dance"})", "Dance"},
        {R"({"task": "Do", "fields": {"Conut": 1}})", "Conut"},
        {R"({"task": "TreeOwner", "fields": {"Enabled": false}})", "no task"},
        {Node("Shuffle", {}), "Shuffle"},
        {Node("Sequence", {}, R"("dynamik": true,)"), "dynamik"},
        {Node("Invert", {}), "one child"}};
    for (const auto& [root, word] : cases)
        EXPECT_THAT([&] { Parse(root); },
                    testing::ThrowsMessage<ContentError>(AllOf(testing::HasSubstr("Guard"), testing::HasSubstr(word))));
}

TEST(Tree, ATaskOutlivesItsCallBetweenTicksAndHearsNothingOnceItsTreeIsDropped) {
    const Callback<void(TreeOwner&)> deeds[] = {[](TreeOwner& owner) { owner.Initialise(); },
                                                [](TreeOwner& owner) { owner.GetObject().DestroyNow(); }};
    for (const auto& deed : deeds) {
        TreeOwner& owner = Started(Act("?", 99));
        Ticks(1);
        const Callback<void(bool)> arrival{Do::Latest, &Do::EndAction};
        meddle = [&] { deed(owner); };
        // EndAction runs OnStop at once, and there the deed drops the task whose call is still
        // under way, so the task has to live until the call returns. Afterwards the callback must
        // know that its target is gone.
        arrival(true);
        EXPECT_FALSE(arrival.IsAlive());
    }
}

TEST(Tree, APauseInTheMiddleOfATickHoldsBackTheOtherActions) {
    TreeOwner& owner = Started(Node("Parallel", {Node("Sequence", {Act("a", 1), Act("!"), Act("b")}), Act("c", 9)}));
    meddle = [&] { owner.Pause(); };
    // Both running actions hear the pause, the ! while still in its own update. Its end still
    // counts, so b comes next after the restart, and only c is left to resume, which it hears
    // during the tick and not in Start.
    EXPECT_EQ(Ticks(3), "ac|!((||");
    owner.Start();
    EXPECT_EQ(Ticks(1), "b)|");
    owner.Stop();
    // Three ticks ran and the paused one does not count: 3 * 0.02. Stop leaves the time readable;
    // the next Start sets it back to 0.
    EXPECT_FLOAT_EQ(owner.TreeTime(), 0.06f);
    owner.Start();
    EXPECT_EQ(owner.TreeTime(), 0);
}

TEST(Tree, RefusesAVariableWhoseTypeIsAClass) {
    Register<Transform>();
    EXPECT_THROW(Parse(Act("a"), R"("variables": [{"name": "V", "type": "Transform", "value": "Position"}],)"),
                 ContentError);
}

} // namespace
