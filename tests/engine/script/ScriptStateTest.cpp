/*
 * Checks the script state itself: lookup by name, references to tables and functions, loading of
 * scripts, coroutines, and the ticks and routines that tie scripts to the loop. Most tests define
 * a few Lua globals and then look at them from both sides. Those about ticks and routines need a
 * scene object to drive or own them and advance the loop by hand.
 */
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/ScriptLooper.h"
#include "tests/engine/script/ScriptFixture.h"
#include "tests/support/LogCapture.h"

using namespace Engine;
using testing::HasSubstr;

namespace {

using State = ScriptFixture;

TEST_F(State, FindsFunctionsAndTablesByDottedName) {
    // The metatable makes any ordinary read of a missing global raise an error, so a lookup for an
    // unknown name has to get by without it.
    Run("A = { B = { F = function(x, y) return x .. y end }, N = 1 }; setmetatable(_G, { __index = error })");
    EXPECT_EQ(m_State->GetFunction("A.B.F")->Call("a", 1), Value("a1"));
    // Covers a missing last part, a missing middle, a step through a number, a table in place of a
    // function, unknown globals and the empty name.
    for (const char* name : {"A.B.G", "A.C.F", "A.N.F", "A.B", "Z", "Z.F", ""})
        EXPECT_FALSE(m_State->GetFunction(name)) << name;
    EXPECT_FALSE(m_State->GetTable("A.B.F"));
    EXPECT_EQ(Value(m_State->GetTable("A")), Value(m_State->GetTable("A")));
}

TEST_F(State, AHeldTableIsTheTableItself) {
    Run("Team = setmetatable({ tanks = { { id = 3 }, { id = 5 } } }, { __index = { size = 2 } })");
    const ScriptTablePtr team = m_State->GetTable("Team");
    // The size comes from the metatable, so reads through a held table follow `__index`.
    EXPECT_EQ(team->Get<int>("size"), 2);
    EXPECT_EQ(team->Get<ScriptTablePtr>("tanks")->Length(), 2);
    EXPECT_EQ(team->Get<std::vector<ScriptTablePtr>>("tanks").at(1)->Get<int>("id"), 5);
    EXPECT_THROW(team->Get<int>("missing"), BadCast);
    // Passing the reference back must give Lua the same table, not a copy.
    team->Set("self", team);
    EXPECT_EQ(Eval("Team.self == Team"), "true");
}

TEST_F(State, DroppingAReferenceReleasesIt) {
    // The weak table doesn't keep its entry alive, so after a collection its length tells whether
    // the C++ value still does: 1 while held, 0 once dropped.
    Value held = Run("weak = setmetatable({ {} }, { __mode = 'v' }); return weak[1]");
    m_State->Collect();
    EXPECT_EQ(Eval("#weak"), "1");
    held = {};
    m_State->Collect();
    EXPECT_EQ(Eval("#weak"), "0");
}

TEST_F(State, ReferencesOutliveAStateThatAScriptCloses) {
    m_State->SetGlobal("Close", ToValue(Action([this] { m_State.reset(); })));
    Run("T = { 1 }; function Finish() Close(); collectgarbage(); return #T end");
    const ScriptFunctionPtr finish = m_State->GetFunction("Finish");
    const ScriptTablePtr table = m_State->GetTable("T");
    // The function closes the state it is running in, then collects and still returns the length
    // 1. The state therefore has to last until the outermost call is back; after that the
    // references stay usable but yield nothing.
    EXPECT_EQ(finish->Call(), Value(1));
    EXPECT_FALSE(finish->IsValid());
    EXPECT_TRUE(finish->Call().IsNone());
    EXPECT_TRUE(table->Get(1).IsNone());
}

TEST_F(State, ScriptsComeFromTheReaderAlone) {
    // The dots of a required name become slashes, and "..." receives the name as it was written.
    m_Reader->Files = {{"A/B", "runs = (runs or 0) + 1; return { name = ... }"},
                       {"Bad", "x = = 1"},
                       {"Deep", "function Inner()\nerror('oops') end\nfunction Outer() Inner() end"}};
    // `runs` counts how often the file is executed: require does so once and then reuses the
    // result, while dofile runs it again, which makes 2.
    ExpectValues({{"require('A.B').name", "A.B"},
                  {"require('A.B') and runs", "1"},
                  {"dofile('A/B') and runs", "2"},
                  {"loadfile('None')", "nil"}});
    ExpectErrors({{"require('ltn12')", "no script 'ltn12'"},
                  {"require('Bad')", "Bad.lua:1:"},
                  {"require('Deep'); Outer()", "Deep.lua:2: oops\nstack traceback:"},
                  {"Outer()", "Deep.lua:3: in function 'Outer'"},
                  {"error({})", "an error that is a table"}});
    EXPECT_THROW(m_State->DoFile("None"), ScriptError);
}

TEST_F(State, CoroutinesPassValuesAndErrorsAndDoNotNestWithoutEnd) {
    // The first call yields two values, and the trailing nil must be counted. The second resumes
    // with 7, which comes out inside an error table, and after that the coroutine is dead. The
    // cases below therefore depend on their order.
    Run("Next = coroutine.wrap(function(a) error({ code = coroutine.yield(a, nil) }) end)");
    ExpectValues({{"select('#', Next(1))", "2"}, {"select(2, pcall(Next, 7)).code", "7"}});
    ExpectErrors({{"Next()", "dead coroutine"},
                  {"coroutine.resume(nil)", "bad argument #1"},
                  {"local function Walk() coroutine.wrap(Walk)() end; Walk()", "nested too deeply"}});
}

TEST_F(State, MistakesWithTicksAndRoutinesNameTheirPlace) {
    SceneObject& root = SceneObject::Create("Root");
    m_State->EnableRoutines(root.GetTransform());
    m_State->Start();
    root.AddComponent<ScriptLooper>().SetState(*m_State);
    // One call has a dot where a colon belongs, the other the reverse.
    ExpectErrors(
        {{"Ticks.Frame.Add(print)", "script:1: Add takes"}, {"Routine:Start(print)", "script:1: Start takes"}});

    const LogCapture log;
    // The error value is an empty table without a text, so the place has to come from the chunk
    // name "Mine". The listener and the routine each log one error.
    m_State->DoString("local function Fail() error({}) end; Ticks.Frame:Add(Fail); Routine.Start(Fail)", "Mine");
    Loop::Frames();
    EXPECT_THAT(log.Errors(), testing::ElementsAre(HasSubstr("Mine:1:"), HasSubstr("Mine:1:")));
}

TEST_F(State, TheLooperTicksEveryListenerEvenWhenOneFails) {
    m_State->Start();
    SceneObject::Create("Root").AddComponent<ScriptLooper>().SetState(*m_State);
    // `Once` removes itself while the listeners are being called and then fails; the one after it
    // must neither be skipped nor stopped. The first frame gives "o", "f0.25" and "l", the second
    // "f0.25" and "l", and the fixed step "x". Late comes last in each frame although it was added
    // first.
    Run(R"(trace = ""
        local function Once() trace = trace .. "o"; Ticks.Frame:Remove(Once); error("once") end
        Ticks.Late:Add(function() trace = trace .. "l" end)
        Ticks.Frame:Add(Once)
        Ticks.Frame:Add(function(deltaTime) trace = trace .. "f" .. deltaTime end)
        Ticks.Fixed:Add(function() trace = trace .. "x" end))");
    const LogCapture log;
    Loop::Frames(2, 0.25f);
    Loop::FixedSteps();
    EXPECT_EQ(Eval("trace"), "of0.25lf0.25lx");
    EXPECT_THAT(log.Errors(), testing::ElementsAre(HasSubstr("once")));
}

TEST_F(State, RoutinesWaitStopAndEndWithTheirOwner) {
    SceneObject& root = SceneObject::Create("Root");
    m_State->EnableRoutines(root.GetTransform());
    // `Start` runs a routine up to its first wait, so even the stopped one has counted 1.
    Run(R"(steps = {}
        local function Count(name, ...) while true do steps[name] = (steps[name] or 0) + 1; Routine.Wait(...) end end
        Routine.Start(Count, "scaled", 0.5)
        Routine.Start(Count, "real", 0.5, true)
        Routine.Stop(Routine.Start(Count, "stopped", 0))
        Routine.Start(function() Routine.NextFrame(); error("late") end))");
    const LogCapture log;
    Time::SetTimeScale(0.5f);
    // One second passes, half of it scaled. The scaled wait of 0.5 ends once, giving 1 + 1 = 2,
    // and the real one twice, giving 3. The four frames after the owner is destroyed must add
    // nothing.
    Loop::Frames(4, 0.25f);
    root.DestroyNow();
    Loop::Frames(4, 0.25f);
    ExpectValues({{"steps.scaled", "2"}, {"steps.real", "3"}, {"steps.stopped", "1"}});
    EXPECT_THAT(log.Errors(), testing::ElementsAre(HasSubstr("late")));
}

} // namespace
