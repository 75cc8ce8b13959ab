/*
 * Covers the event side of the CommandChannel: a post by name runs the mapped commands, then the
 * listeners of the dispatcher, and then gives the event back to RefPool. Listeners and commands
 * write into the shared trace, which Post() returns and empties. The later tests change the
 * listeners during a dispatch, let listeners fail, link dispatchers to each other and keep an
 * event beyond its dispatch.
 */
#include "framework/commands/CommandChannel.h"
#include "framework/commands/EventCommand.h"
#include "framework/core/RefPool.h"
#include "tests/support/Allocations.h"
#include "tests/support/LogCapture.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

std::string trace;

struct Ear : Object {
    void Plain() { trace += 'p'; }
    void Number(IEvent& evt) {
        // Last is set before the cast, which throws if the data is no int, so a test can still
        // look up the event after a failure. The handle does not retain the event or stop it from
        // being recycled.
        Last = &evt;
        trace += std::to_string(evt.DataAs<int>());
    }
    Handle<IEvent> Last;
};

struct Events : testing::Test {
    std::string Post(const Value& data = {}) {
        CommandChannel::GetInstance().PostEventCommand("Rain", data);
        return std::exchange(trace, {});
    }

    EventDispatcher& Dispatcher = CommandChannel::GetInstance().GetEventDispatcher();
    Ear Hears;
};

TEST_F(Events, RunMappedCommandsThenCallbacksThenRecycleTheEvent) {
    struct Reports : EventCommand {
        // The command's data must be the very event that Evt() returns; a question mark in the
        // trace would show that it is not.
        void Execute() override { trace += Data().AsValue() == Value(Evt()) ? Evt()->type.ToString() : "?"; }
    };
    Dispatcher.AddListener("Rain", {&Hears, &Ear::Number});
    Dispatcher.AddListener("Rain", {&Hears, &Ear::Plain});
    CommandChannel::GetInstance().EventMapper().Map("Rain").To<Reports>();

    EXPECT_EQ(Post(7), "Rain7p");
    // A recycled event has been emptied of its type, data and target, and the next Acquire() hands
    // out the same object.
    EXPECT_TRUE(Hears.Last->type.IsNone() && Hears.Last->data.IsNone() && !Hears.Last->target);
    EXPECT_EQ(RefPool::Acquire<TmEvent>().get(), Hears.Last.Get());
}

TEST_F(Events, EverySubscribedCallbackIsKnownAndTheNameGoesWithTheLast) {
    Dispatcher.AddListener("Rain", {&Hears, &Ear::Number});
    Dispatcher.UpdateListener(true, "Rain", {&Hears, &Ear::Plain});
    // Plain is now subscribed twice, so the single removal below leaves one, which still answers
    // the post with "p".
    Dispatcher.AddListener("Rain", {&Hears, &Ear::Plain});
    EXPECT_TRUE(Dispatcher.HasListener("Rain", {&Hears, &Ear::Plain}));
    EXPECT_FALSE(Dispatcher.HasListener("Snow", {&Hears, &Ear::Plain}));

    Dispatcher.RemoveListener("Rain", {&Hears, &Ear::Number});
    Dispatcher.RemoveListener("Rain", {&Hears, &Ear::Plain});
    EXPECT_EQ(Post(), "p");
    Dispatcher.UpdateListener(false, "Rain", {&Hears, &Ear::Plain});
    EXPECT_EQ(Dispatcher.GetMapping("Rain"), nullptr);
}

TEST_F(Events, ADispatchCallsNeitherWhatItRemovesNorWhatItAdds) {
    Dispatcher.AddListener("Rain", [&] {
        // Plain comes later in the same dispatch, yet once removed it must not be called. The
        // listener added next has to wait for another post. That post adds a second one in turn,
        // but only the first prints, so the result is one n.
        Dispatcher.RemoveListener("Rain", {&Hears, &Ear::Plain});
        Dispatcher.AddListener("Rain", [] { trace += 'n'; });
    });
    Dispatcher.AddListener("Rain", {&Hears, &Ear::Plain});
    EXPECT_EQ(Post(), "");
    EXPECT_EQ(Post(), "n");
}

TEST_F(Events, WhatARemovedCallbackOwnsMayUseTheDispatcherAsItGoes) {
    struct Farewell {
        ~Farewell() { CommandChannel::GetInstance().GetEventDispatcher().UnMap("Rain"); }
    };
    // The callback holds the last reference to Farewell, so removing it runs the destructor, which
    // calls UnMap on the same dispatcher in the middle of RemoveValue. The table has to be fit for
    // such a call by then.
    Dispatcher.AddListener("Rain", [farewell = std::make_shared<Farewell>()] {});
    EventMapping* mapping = Dispatcher.GetMapping("Rain");
    Dispatcher.RemoveValue(mapping, mapping->value().front());
    EXPECT_TRUE(Dispatcher.GetAllMapping().empty());
}

TEST_F(Events, AWrongCastIsLoggedButAnotherFailureReachesThePoster) {
    const LogCapture log;
    Dispatcher.AddListener("Rain", {&Hears, &Ear::Number});
    Dispatcher.AddListener("Rain", {&Hears, &Ear::Plain});
    // Number cannot read the text as an int. That failure is logged and the dispatch goes on to
    // Plain, while the logic_error below ends the dispatch and reaches the poster.
    EXPECT_EQ(Post("text"), "p");
    EXPECT_THAT(log.Errors(),
                testing::ElementsAre(testing::HasSubstr("casting of the data.\nTarget class: Ear method: ")));

    Dispatcher.AddListener("Rain", [] { throw std::logic_error("no"); });
    EXPECT_THROW(Post(1), std::logic_error);
    // Even when a listener throws, the event has to go back, and false means that the pool no
    // longer counts it as in use.
    EXPECT_FALSE(RefPool::IsContains(Hears.Last.Get()));
}

TEST_F(Events, OnlyTheDispatchThatMadeAnEventGivesItBack) {
    EventDispatcher other;
    other.AddListener("Rain", {&Hears, &Ear::Number});
    other.AddTriggerable(Dispatcher);
    // The two dispatchers now trigger each other. One event must still reach each listener once,
    // giving "44", and the inner dispatch must not recycle it while the outer one still needs it.
    Dispatcher.AddTriggerable(other);
    Dispatcher.AddListener("Rain", {&Hears, &Ear::Number});
    EXPECT_EQ(Post(4), "44");

    // This event was made by the caller and not by a dispatch, so it is passed on as it is and
    // keeps its data afterwards.
    const auto own = std::make_shared<TmEvent>("Rain", &Dispatcher, 5);
    EXPECT_EQ(Post(own), "55");
    EXPECT_EQ(own->data, Value(5));
    EXPECT_FALSE(own->retain());
}

TEST_F(Events, ARetainedEventStaysWholeUntilItIsReleased) {
    Dispatcher.AddListener("Rain", [&](IEvent& evt) { (Hears.Last = &evt)->Retain(); });
    Post(3);
    // This dispatch needs an event of its own. Had the retained one gone back to the pool, its
    // data could now be 4.
    Dispatcher.Dispatch("Snow", 4);
    EXPECT_EQ(Hears.Last->data, Value(3));
    Hears.Last->Release();
    EXPECT_FALSE(RefPool::IsContains(Hears.Last.Get()));
}

TEST_F(Events, ATriggerableCanEndTheDispatchAndRemoveItself) {
    struct Veto : ITriggerable {
        bool Trigger(const Value&, const Value&) override {
            EventDispatcher& dispatcher = CommandChannel::GetInstance().GetEventDispatcher();
            dispatcher.RemoveTriggerable(*this);
            // The 2 is what the dispatcher reports right after the removal, still inside the
            // dispatch. Returning false then ends it before Plain is reached. The next post gives
            // only "p", so one removal is enough for a triggerable that was added twice.
            trace += std::to_string(dispatcher.Triggerables());
            return false;
        }
    } veto;
    Dispatcher.AddTriggerable(veto);
    Dispatcher.AddTriggerable(veto);
    Dispatcher.AddListener("Rain", {&Hears, &Ear::Plain});
    EXPECT_EQ(Post(), "2");
    EXPECT_EQ(Post(), "p");
}

TEST_F(Events, ALongNameCostsNoAllocationOnceWarm) {
    Ear ear;
    // The name has 25 characters, more than the usual short string buffer holds, so copying it
    // into a string would show up in the count.
    Dispatcher.AddListener("RoguelikeSkillCountChange", EmptyCallback{&ear, &Ear::Plain});
    const auto post = [&] { Dispatcher.Dispatch("RoguelikeSkillCountChange", &ear); };
    post();
    EXPECT_EQ(AllocationsOf(post), 0u);
    EXPECT_EQ(trace, "pp");
}

} // namespace
