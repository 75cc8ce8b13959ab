/*
 * Checks the three centres that hold modules, business data and views. The fixture builds them as
 * singletons on one CommandChannel: the controller centre takes the other two, and views enter and
 * leave by signals posted on that channel. Probe modules write each call into the shared `trace`,
 * so one string shows both which calls came and in which order.
 */
#include "framework/commands/CommonSignals.h"
#include "framework/context/MVCSContext.h"
#include "tests/support/LogCapture.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

std::string trace;

// Each call adds the mark and a letter for the method, so Probe<'B'> adds "Be" on Execute. The
// mark is written before the throw, so a failing call is traced too.
template <char Mark>
struct Probe : IModule {
    void Init() override { trace += {Mark, 'i'}; }
    void Execute(float deltaTime) override {
        trace += {Mark, 'e'};
        if (deltaTime < 0)
            throw std::runtime_error("backwards");
    }
    void FixedUpdate(float) override { trace += {Mark, 'f'}; }
    void Pause(bool pause) override { trace += {Mark, pause ? 'p' : 'r'}; }
    void Shut() override { trace += {Mark, 's'}; }
};
struct Idle : IModule {};
struct BrokenModule : IModule {
    BrokenModule() { throw std::runtime_error("broken"); }
};

struct Purse : BaseBusinessObject {
    explicit Purse(int coins = 0) : Coins(coins) {}
    int Coins;
};
struct Roster : BaseBusinessObject {};

struct Panel : Object, IView {};
struct Shop : Panel {};

struct Centers : testing::Test {
    LogCapture Log;
    CommandChannel& Channel = CommandChannel::GetInstance();
    // Members are initialised in the order of their declaration, so Models and Views must stay
    // above Modules, which takes both.
    BaseModelCenter& Models = *InjectorFactory::ToSingleton<BaseModelCenter>(Channel);
    BaseViewCenter& Views = *InjectorFactory::ToSingleton<BaseViewCenter>(Channel, nullptr);
    BaseControllerCenter& Modules = *InjectorFactory::ToSingleton<BaseControllerCenter>(Channel, Models, Views);
};

TEST_F(Centers, ModulesTickInOrderOfRegistrationAndAFailedOneIsSkipped) {
    Modules.Registered<Probe<'B'>>();
    EXPECT_EQ(Modules.Registered<BrokenModule>(), nullptr);
    Modules.Registered<Probe<'A'>>();

    Modules.Execute(0);
    Modules.Init();
    Modules.FixedUpdate(0);
    Modules.Pause(true);
    Modules.Release();
    // B comes before A because it was registered first, and the broken module between them leaves
    // no gap. The exchange also empties the trace for the check below.
    EXPECT_EQ(std::exchange(trace, {}), "BeAeBiAiBfAfBpApBsAs");

    EXPECT_THROW(Modules.Execute(-1), std::runtime_error);
    // The exception leaves Execute at once, so A, which is next in order, is not reached.
    EXPECT_EQ(trace, "Be");
}

TEST_F(Centers, ASecondRegistrationIsAnErrorAndKeepsTheFirst) {
    EXPECT_EQ(Modules.FindModule<Idle>(), nullptr);
    Idle* first = Modules.Registered<Idle>();
    EXPECT_EQ(Modules.Registered<Idle>(), first);
    EXPECT_EQ(Modules.FindModule<Idle>(), first);
    EXPECT_EQ(Modules.FindModule("Idle"), first);
    EXPECT_THAT(Log.Lines(LogLevel::Info), testing::ElementsAre("Registered module Idle"));
    EXPECT_THAT(Log.Errors(), testing::ElementsAre("Registered module Idle error. Idle already exists"));
}

TEST_F(Centers, AnIdHoldsTheLastBusinessObjectAndAnswersOnlyItsClass) {
    BaseDataManager& data = Models.DataMgr();
    data.SetBusinessData<Purse>(7, 10);
    data.SetBusinessData<Purse>(7, 20);
    EXPECT_EQ(data.GetBusinessData<Purse>(7)->Coins, 20);
    EXPECT_EQ(data.GetBusinessData<Roster>(7), nullptr);
    EXPECT_EQ(data.GetBusinessData(8), nullptr);

    // Idle is no business object, so nothing is stored. The attempt still removes the Purse that
    // the id held.
    EXPECT_EQ(data.SetBusinessData<Idle>(7), nullptr);
    EXPECT_EQ(data.GetBusinessData(7), nullptr);
}

TEST_F(Centers, TheDirectoryHoldsTheLastViewOfAClassUntilAnyOfThemLeaves) {
    Shop first, second;
    Channel.PostCommand<AddViewSignal>(&first);
    Channel.PostCommand<AddViewSignal>(&second);
    EXPECT_EQ(Views.GetView<Shop>(), &second);
    EXPECT_EQ(Views.GetView<Panel>(), &second);

    // The entry belongs to the class and not to the object: `second` had replaced `first`, yet the
    // leaving of `first` clears it.
    Channel.PostCommand<RemoveViewSignal>(&first);
    EXPECT_EQ(Views.GetView<Shop>(), nullptr);
}

} // namespace
