/*
 * Checks how handles, callbacks and events behave when objects die, start a new life or change the
 * very thing that is running. Counter is the target throughout: its count shows whether a call got
 * through. Some tests also count allocations, because calling an event and binding a small closure
 * must not touch the heap.
 */
#include "engine/core/Event.h"
#include "engine/core/Math.h"
#include "tests/support/Allocations.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct Counter : Object {
    void Add() { ++Count; }
    void Subtract() { --Count; }
    int Count = 0;
};
struct SubCounter : Counter {};

TEST(Handle, ReadsAsNoneOnceItsObjectIsGoneEvenWhenTheSlotIsUsedAgain) {
    auto first = std::make_unique<Counter>();
    const Handle<Counter> handle = first.get();
    EXPECT_EQ(handle.Get(), first.get());
    first.reset();
    // The new object may take over the slot of the one just destroyed, so the old handle must tell
    // them apart by more than the slot.
    Counter second;
    const Handle<Counter> other = &second;
    EXPECT_FALSE(handle);
    EXPECT_NE(handle.Id(), other.Id());
    EXPECT_THROW(handle->Add(), std::runtime_error);
}

TEST(Handle, ALifeHandleEndsWithThatLife) {
    Counter counter;
    const LifeHandle<Counter> handle = &counter;
    EXPECT_TRUE(handle);
    counter.BeginNewLife();
    EXPECT_FALSE(handle);
}

TEST(Callback, IsIdentifiedByTargetAndMethodOrByBeingACopy) {
    SubCounter a, b;
    const Action add{&a, &Counter::Add};
    // Naming the target through its base class makes no difference to equality.
    EXPECT_EQ(add, (Action{static_cast<Counter*>(&a), &Counter::Add}));
    EXPECT_NE(add, (Action{&b, &Counter::Add}));
    EXPECT_NE(add, (Action{&a, &Counter::Subtract}));
    const auto closure = [&a] { a.Add(); };
    const Action once = closure;
    EXPECT_EQ(once, Action(once));
    // Closures cannot be compared by content, so two callbacks made from the same closure differ,
    // while a copy of a callback equals its source.
    EXPECT_NE(once, Action(closure));
}

TEST(Callback, IsEmptyOnceMovedFrom) {
    Action kept = [text = std::string("too large to lie inline")] { EXPECT_FALSE(text.empty()); };
    const Action taken = std::move(kept);
    taken();
    // Calling an emptied callback is allowed and does nothing.
    kept();
    EXPECT_FALSE(kept);
}

TEST(Callback, NeverRunsAfterItsOwnerIsGone) {
    auto owner = std::make_unique<Counter>();
    int calls = 0;
    const Callback<int()> closure{owner.get(), [&calls] { return ++calls; }};
    const Action method{owner.get(), &Counter::Add};
    EXPECT_EQ(closure(), 1);
    owner.reset();
    method();
    // With its owner gone the closure is skipped and the call yields 0, the default of its return
    // type. The count of calls stays at 1.
    EXPECT_EQ(closure(), 0);
    EXPECT_EQ(calls, 1);
}

TEST(Callback, MayOverwriteItselfWhileItRuns) {
    Action slot;
    std::string seen;
    slot = [&slot, &seen, text = std::string(40, 'x')] {
        // This clears the slot whose closure is still running. The captured text is read
        // afterwards, so the closure has to outlive its own call.
        slot = nullptr;
        seen = text;
    };
    slot();
    EXPECT_EQ(seen, std::string(40, 'x'));
}

TEST(Event, ACallRunsOverTheListAsItWasAndAllocatesNothing) {
    Counter counter;
    Event<> event;
    const Action add{&counter, &Counter::Add};
    // The first listener removes the second during the call, yet the second still runs this once.
    // In the next call it is gone, and the count stays at 1.
    event.Add([&] { event.Remove(add); });
    event.Add(add);
    event();
    EXPECT_EQ(counter.Count, 1);
    EXPECT_EQ(AllocationsOf([&] { event(); }), 0u);
    EXPECT_EQ(counter.Count, 1);
}

TEST(Callback, OneThatIsBoundToALifeAndHoldsAVectorAllocatesNothing) {
    Counter counter;
    // Made beforehand so that giving the object its slot is not counted among the allocations
    // below.
    const Handle<Counter> takesItsSlot = &counter;
    Action call;
    const Vec3 point{1, 2, 3};
    EXPECT_EQ(AllocationsOf([&] { call = InThisLife(counter, [&counter, point] { counter.Count += point.z; }); }), 0u);
    call();
    counter.EndLife();
    call();
    // The first call adds 3 and the one after the end of the life adds nothing. The plain handle
    // still reaches the object, as it follows the object and not one life.
    EXPECT_EQ(takesItsSlot->Count, 3);
}

} // namespace
