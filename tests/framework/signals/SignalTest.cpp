/*
 * Checks in which order a signal calls its listeners, what happens when they change the signal
 * while it runs, and how arguments travel in a payload. Most listeners append a letter to a shared
 * trace, so one string comparison shows both order and count. A dispatch goes through permanent,
 * one-shot and untyped listeners in turn.
 */
#include "framework/signals/Signal.h"
#include "tests/support/Allocations.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

struct Signals : testing::Test {
    Action Say(char letter) {
        return [this, letter] { Trace += letter; };
    }
    // The trace is emptied only after a normal dispatch; when a listener throws, the letters so
    // far stay for the next call.
    std::string Fire() {
        Bell.Dispatch();
        return std::exchange(Trace, {});
    }

    Signal<> Bell;
    std::string Trace;
};

TEST_F(Signals, CallPermanentThenOneShotThenUntypedListeners) {
    const BaseSignal::BaseHandler untyped = [&](BaseSignal&, const Payload& args) {
        Trace += args.AsValue().IsNone() ? 'u' : '?';
    };
    Bell.BaseSignal::AddOnce([&](BaseSignal&, const Payload&) { Trace += 'v'; });
    Bell.BaseSignal::AddListener(untyped);
    Bell.BaseSignal::AddListener(untyped);
    const Action once = Say('o'), twice = Say('p');
    Bell.AddOnce(once);
    Bell.RemoveListener(once);
    Bell.AddListener(twice);
    Bell.AddListener(twice);

    // Added twice, a typed listener is called twice but an untyped one once. RemoveListener left
    // the one-shot o in place and, below, takes away one p of two. v comes last although it was
    // added first.
    EXPECT_EQ(Fire(), "ppouv");
    Bell.RemoveListener(twice);
    EXPECT_EQ(Fire(), "pu");
}

TEST_F(Signals, EachStepCallsItsListAsItWas) {
    const Action removed = Say('r');
    const Action first = [&] {
        Bell.RemoveListener(removed);
        Bell.AddListener(Say('n'));
        Bell.AddOnce([&] {
            Trace += 'o';
            Bell.AddOnce(Say('x'));
        });
    };
    Bell.AddListener(first);
    Bell.AddListener(removed);

    // r still sounds, as the permanent list was fixed before first removed it, and n has to wait.
    // The one-shot list is read after that step, so o runs at once. x, added during the one-shot
    // step, is not kept: the next call gives n alone.
    EXPECT_EQ(Fire(), "ro");
    Bell.RemoveListener(first);
    EXPECT_EQ(Fire(), "n");
}

TEST_F(Signals, AnExceptionEndsTheDispatchAndKeepsTheOneShotListeners) {
    const Action fail = [] { throw std::runtime_error("no"); };
    Bell.AddListener(fail);
    Bell.AddListener(Say('p'));
    Bell.AddOnce(Say('o'));
    // p is not reached, or the next trace would begin with an extra one.
    EXPECT_THROW(Fire(), std::runtime_error);
    Bell.RemoveListener(fail);
    EXPECT_EQ(Fire(), "po");
}

TEST_F(Signals, AOneShotListenerThatDispatchesAgainIsCalledOnce) {
    Bell.AddListener(Say('p'));
    Bell.AddOnce([&] {
        Trace += 'o';
        Bell.Dispatch();
    });
    Bell.BaseSignal::AddOnce([&](BaseSignal&, const Payload&) {
        Trace += 'u';
        Bell.Dispatch();
    });
    // o dispatches again for the second p and u for the third; neither is entered twice.
    EXPECT_EQ(Fire(), "popup");
}

TEST_F(Signals, APayloadOutlivesItsDispatchAndLetsGoWithItsLastCopy) {
    using Gift = Signal<std::string, std::shared_ptr<Object>>;
    Gift gift;
    Payload kept;
    gift.BaseSignal::AddOnce([&](BaseSignal&, const Payload& args) { kept = args; });
    const auto content = std::make_shared<Object>();
    gift.Dispatch(std::string("first"), content);
    gift.Dispatch("second", nullptr);

    EXPECT_EQ(std::get<0>(kept.As<Gift::Tuple>()), "first");
    EXPECT_EQ(*kept.AsValue().AsList(), (ValueList{"first", content}));
    kept = {};
    EXPECT_EQ(content.use_count(), 1);
}

TEST_F(Signals, UntypedArgumentsAreConvertedWhenTheyAreRead) {
    const Payload list = Value(ValueList{"name", 2});
    using Wanted = std::tuple<std::string, float, Action>;
    // 2 becomes a float and the missing third argument its default, while Count stays 2. A text
    // read as int throws.
    EXPECT_EQ(list.As<Wanted>(), Wanted("name", 2.0f, nullptr));
    EXPECT_EQ(list.Count(), 2u);
    EXPECT_THROW(list.As<std::tuple<int>>(), BadCast);
}

TEST_F(Signals, ListenersGetTheArgumentsAsTheyWerePosted) {
    struct Tank : Object {};
    Tank hero, enemy;
    Handle<Tank> target = &enemy;
    Signal<Tank*, Handle<Tank>> attack;
    attack.AddListener([&](Tank*, const Handle<Tank>&) { target = {}; });
    attack.AddListener([&](Tank* from, Handle<Tank> to) { Trace += from == &hero && to == &enemy ? "hit" : "lost"; });
    // Arguments are copied when posted: the first listener clears target, yet the second still
    // sees enemy.
    attack.Dispatch(&hero, target);

    std::vector<int> ids{1, 2};
    Signal<std::vector<int>> notice;
    notice.AddListener([&](const std::vector<int>&) { ids.clear(); });
    notice.AddListener([&](const std::vector<int>& heard) { Trace += std::to_string(heard.size()); });
    notice.Dispatch(ids);
    EXPECT_EQ(Trace, "hit2");
}

TEST_F(Signals, KnowTheirArgumentTypes) {
    EXPECT_THAT((Signal<int, bool, Handle<Object>>().GetTypes()),
                testing::ElementsAre(&TypeOf<int>(), &TypeOf<bool>(), &TypeOf<Object>()));
    EXPECT_TRUE(Bell.GetTypes().empty());
}

TEST_F(Signals, AWarmDispatchAllocatesNothing) {
    Signal<std::string, int> sound;
    std::size_t heard = 0;
    for (int i = 0; i < 3; ++i)
        sound.AddListener([&heard](const std::string& name, int) { heard += name.size(); });
    // 34 characters do not fit the usual inline buffer of a string, so the first call may
    // allocate, but the second must not. Three listeners hear both calls, hence 6.
    const auto fire = [&] { sound.Dispatch("a name too long for a short string", 1); };
    fire();
    EXPECT_EQ(AllocationsOf(fire), 0u);
    EXPECT_EQ(heard, 6 * 34u);
}

} // namespace
