/*
 * Runs the config step as the first command of a sequence and checks whether the next one gets its
 * turn. With the sample content the step reports its progress, registers the records and lets the
 * sequence go on; without the bundle it logs an error and the sequence ends there. RunChain()
 * turns the resource manager by hand until one of the two has happened.
 */
#include "shell/startup/GameLoadConfigCommand.h"
#include "framework/commands/CommandChannel.h"
#include "framework/signals/Signal.h"
#include "shell/game/UserDeviceData.h"
#include "shell/session/PlayerData.h"
#include "tables/ModelConst.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestContent.h"

#include <gmock/gmock.h>

#include <chrono>

using namespace LumoFramework;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct ChainSignal : Signal<> {};

struct NextStep : SignalCommand {
    // Nothing sets this back, so RunChain() can expect it to be false only for the first chain in
    // a process.
    static inline bool Ran = false;
    void Execute() override { Ran = true; }
};

struct ConfigStep : testing::Test {
    /// Starts a chain of the config step and another, and runs it until the other has run or the bundle has failed.
    void RunChain() {
        // Launched here and not at construction, so that a test can add its content first.
        ResourcesManager& resources = content.Launch();
        auto& views = *InjectorFactory::ToSingleton<ViewCenter>(channel, nullptr);
        InjectorFactory::ToSingleton<ControllerCenter>(channel, models, views)
            ->Registered<ResourcesManager>(channel.SignalMapper());
        channel.SignalMapper().Map<ChainSignal>().To<GameLoadConfigCommand>().To<NextStep>().InSequence();
        channel.PostCommand<ChainSignal>();
        // Posting alone must not finish the step, which has to wait for its bundle.
        EXPECT_FALSE(NextStep::Ran);

        // A limit in real time, so that a step that never ends fails the test instead of blocking
        // it.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (!NextStep::Ran && !log.Has("The config bundle") && std::chrono::steady_clock::now() < end)
            resources.Execute(0);
    }

    TestContent content;
    LogCapture log;
    CommandChannel& channel = CommandChannel::GetInstance();
    ModelCenter& models = *InjectorFactory::ToSingleton<ModelCenter>(channel);
};

} // namespace

TEST_F(ConfigStep, ReportsProgressRegistersTheRecordsAndLetsTheChainGoOn) {
    std::vector<float> progress;
    channel.GetEventDispatcher().AddListener("GameLoadingEvent",
                                             [&](IEvent& event) { progress.push_back(event.DataAs<float>()); });
    content.AddSample();
    RunChain();

    EXPECT_TRUE(NextStep::Ran);
    // Matches the whole list, so a second progress event would fail as well.
    EXPECT_THAT(progress, ElementsAre(0.5f));
    EXPECT_TRUE(models.DataMgr().GetBusinessData<PlayerData>(ModelConst::PLAYER_DATA));
    EXPECT_TRUE(models.DataMgr().GetBusinessData<UserDeviceData>(ModelConst::USER_DEVICE_DATA));
    EXPECT_TRUE(models.DataMgr().GetBusinessData(ModelConst::EVENT_DATA));
}

TEST_F(ConfigStep, WithoutItsBundleItSaysSoAndEndsTheChain) {
    LoggerHelper::Init(false);
    RunChain();

    EXPECT_FALSE(NextStep::Ran);
    EXPECT_THAT(log.Errors(), testing::Contains(HasSubstr("configdata.motor3d")));
}
