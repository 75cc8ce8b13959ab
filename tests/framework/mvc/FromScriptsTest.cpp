/*
 * Runs Lua scripts against the framework to check that its injector, centres, signals, events and
 * mappers work from both sides. The fixture registers the C++ types, creates the centres,
 * publishes the classes and then defines the Lua globals that the tests share. Scripts check
 * themselves with `assert`, while the C++ modules and commands they set off write to `trace`,
 * which the tests compare afterwards. Each test that reads `trace` expects it to hold its own
 * output alone, so it must be empty when such a test begins.
 */
#include "framework/FrameworkTypes.h"
#include "framework/commands/EventCommand.h"
#include "framework/context/MVCSContext.h"
#include "tests/engine/script/ScriptFixture.h"
#include "tests/support/LogCapture.h"

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::string trace;

struct Bell : Signal<> {};
struct Score : Signal<int, Vec3> {};
struct Purse : BaseBusinessObject {};
struct Clock : IModule {
    void Execute(float deltaTime) override { trace += Value(deltaTime).ToString(); }
    void Shut() override { trace += "shut"; }
};
struct ScoreCommand : SignalCommand {
    void Execute() override {
        // Adds the number and the y of the vector, so 3 and (0, 4, 0) are traced as "7".
        const auto& [points, place] = Arguments<Score>();
        trace += Value(points + place.y).ToString();
    }
};
struct RainCommand : EventCommand {
    void Execute() override { trace += LuaPath().ToString() + Evt()->data.ToString(); }
};

/// Scripts report by `assert`; `say` collects what their callbacks hear, and `said` hands it over.
struct FromScripts : ScriptFixture {
    FromScripts() {
        // The order matters: types are registered before PublishClasses makes them known to
        // scripts, and the script below already names two of them.
        RegisterFrameworkTypes();
        Register<Bell, Score, Purse, Clock, RainCommand>();
        CommandChannel& channel = CommandChannel::GetInstance();
        auto* models = InjectorFactory::ToSingleton<BaseModelCenter>(channel);
        auto* views = InjectorFactory::ToSingleton<BaseViewCenter>(channel, nullptr);
        InjectorFactory::ToSingleton<BaseControllerCenter>(channel, *models, *views)->Registered<Clock>();
        // This mapping lets a Score dispatched from Lua end in a C++ command.
        channel.SignalMapper().Map<Score>().To<ScoreCommand>();
        m_State->PublishClasses();
        Run(R"(
            Injector = LumoFramework.InjectorFactory
            channel = LumoFramework.CommandChannel.GetInstance()
            local text = ""
            function say(more) text = text .. tostring(more) end
            function said() local all = text; text = ""; return all end)");
    }

    LogCapture Log;
};

TEST_F(FromScripts, TheInjectorFindsAndCreates) {
    // The order of the rows matters. Bell is unregistered for the first ones, so asking by name
    // gives nil and asking by class gives a new object each time. The fifth row registers it, and
    // the sixth finds it there, so its argument goes unused. Purse takes no constructor argument,
    // so { 1 } fails where nil does not.
    ExpectValues({{"Injector.GetInstanceInLua('Bell')", "nil"},
                  {"Injector.GetInstance('Unknown')", "nil"},
                  {"Injector.GetInstance(Bell) == Injector.GetInstance(Bell)", "false"},
                  {"Injector.GetInstance(LumoFramework.IModule)", "Clock"},
                  {"Injector.ToSingleton(Bell(), {}) == Injector.GetInstanceInLua('Bell')", "true"},
                  {"Injector.ToSingleton(Bell, { 'ignored' }) == Injector.Singletons.Bell", "true"},
                  {"Injector.CreateFromValue(Purse)", "Purse"},
                  {"Injector.CreateFromValue(Purse, nil)", "Purse"},
                  {"Injector.CreateFromValue(Purse, { 1 })", "nil"},
                  {"Injector.GetInstance(Engine.Transform)", "nil"}});
    // Only the Purse with an argument and the component are errors; an unknown or unregistered
    // name gives nil silently.
    EXPECT_THAT(Log.Errors(), ElementsAre(HasSubstr("Purse"), HasSubstr("Transform is a component")));
}

TEST_F(FromScripts, TheCentresTickModulesAndKeepData) {
    // The script shuts the Clock itself and then unregisters all modules, so Release finds none
    // left and "shut" is traced once. Storing a Bell, which is no business object, gives nil and
    // also clears id 7.
    Run(R"(
        local modules = Injector.GetInstance(LumoFramework.BaseControllerCenter)
        assert(modules.Channel == channel and modules:FindModule("Unknown") == nil)
        modules:Execute(0.5)
        modules:FindModule("Clock"):Shut()
        modules:UnRegisteredAll()
        modules:Release()

        local data = Injector.GetInstance(LumoFramework.BaseModelCenter).DataMgr
        local purse = data:SetBusinessData(7, Purse, {})
        assert(purse and data:GetBusinessData(7) == purse and data.BusinessObjects[7] == purse)
        assert(data:SetBusinessData(7, Bell) == nil and data:GetBusinessData(7) == nil)
        assert(next(data.Processer) == nil and LumoFramework.BaseBusinessObject.New()))");
    EXPECT_EQ(trace, "0.5shut");
}

TEST_F(FromScripts, SignalsAreHeardAndDispatchedOnBothSides) {
    // "click" is heard by three listeners in turn: `say` adds the word, the one-time listener adds
    // "!", and the base listener adds the word's length, 5. For "no" only the base listener is
    // left, which adds 2, hence "click!52". Posting Score without its arguments raises an error.
    // `score` is a global on purpose, since the check after this script uses it again.
    Run(R"(
        local sound = Injector.ToSingleton(LumoFramework.PlaySFXSignal)
        sound:AddListener(say)
        sound:AddOnce(function() say("!") end)
        LumoFramework.BaseSignal.AddListener(sound, function(signal, args) say(signal == sound and #args[1]) end)
        assert(#sound.Listener == 1 and #sound.OnceListener == 1 and #sound.BaseListener == 1)
        sound:Dispatch("click")
        sound:RemoveListener(say)
        sound:Dispatch("no")
        assert(said() == "click!52")

        Injector.ToSingleton(Bell):AddListener(function() say("ring") end)
        channel:PostCommand(Bell)
        assert(said() == "ring" and not pcall(channel.PostCommand, channel, Score))

        score = Injector.GetInstanceInLua("Score")
        score:AddOnce(function(_, args) say(args[1]) end)
        score:Dispatch({ 3, Engine.Vec3.New(0, 4, 0) })
        assert(said() == "3" and score:GetTypes()[2] == Engine.Vec3))");
    EXPECT_EQ(trace, "7");
    ExpectErrors({{"score:Dispatch({ 'many' })", "many"}});
}

TEST_F(FromScripts, EventsReachCommandsListenersAndOtherDispatchers) {
    // The event is reset once its dispatch is over, so the kept one has no type left; a listener
    // must copy what it wants to keep. In the second round `hear` has been taken off `events` and
    // is reached through `other` alone, so "Rain3" is heard once. In the third, `other` is gone as
    // well, and a listener's error comes out of Dispatch to the caller.
    Run(R"(
        local events = channel.EventDispatcher
        local function hear(evt) say(evt.type .. evt.data.drops); kept = evt end
        channel.EventMapper:Map("Rain"):To(RainCommand, "script"):Once()
        events:AddListener("Rain", hear)
        channel:PostEventCommand("Rain", { drops = 2 })
        assert(said() == "Rain2" and kept.type == nil and not kept.retain and events:HasListener("Rain", hear))

        local other = LumoFramework.EventDispatcher.New()
        other:Map("Rain"):To(hear)
        events:AddTriggerable(other)
        events:UpdateListener(false, "Rain", hear)
        events:Dispatch(LumoFramework.TmEvent.New("Rain", events, { drops = 3 }))
        assert(said() == "Rain3" and events.Triggerables == 2 and events:GetMapping("Rain") == nil)

        events:RemoveTriggerable(other)
        events:AddListener("Rain", function() error("flood") end)
        assert(select(2, pcall(events.Dispatch, events, "Rain")):find("flood") and said() == ""))");
    // The mapping was made with Once, so the command ran for the first of the three Rain events
    // only. The text is its path, "script", followed by its data as text, "a table".
    EXPECT_EQ(trace, "scripta table");
}

TEST_F(FromScripts, AMapperIsATableOfBindings) {
    // One binding holds the keys a and b and the values 1, named "one", and 2. Taking away value 1
    // and key b leaves a and 2, which is what the printed form lists. ResolveMapping then puts the
    // same binding back under another key. The signal mapper refuses a string as a key. The
    // fixture mapped Score to a command, and unmapping it leaves the signal without a base
    // listener.
    Run(R"(
        local mapper = LumoFramework.Mapper.New()
        local binding = mapper:GetRawMapping():Map("a"):Map("b"):To(1, "one"):To(2)
        assert(mapper:GetAllMapping().b == binding and binding.luaValue[1] == "one")
        mapper:RemoveValue(binding, 1)
        mapper:RemoveKey("b")
        assert(tostring(mapper) == "a\n\n【key】a\n\n【value】2\n\n" .. ("*"):rep(48) .. "\n")
        mapper:UnMap(binding)
        assert(mapper:GetMapping("a") == nil)
        mapper:ResolveMapping(binding, "c")
        assert(mapper:GetMapping("c") == binding)
        assert(not pcall(channel.SignalMapper.ResolveMapping, channel.SignalMapper, binding, "c"))

        local score = Injector.GetInstanceInLua("Score")
        channel.SignalMapper:UnMap(score)
        assert(#score.BaseListener == 0))");
}

} // namespace
