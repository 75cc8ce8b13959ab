/*
 * Posts signals through the CommandChannel and checks how the SignalCommandMapper runs the
 * commands bound to them: side by side or in sequence, once or repeatedly, new or pooled. Commands
 * write their marks into the shared trace, and those that wait leave a handle in waiting.
 * ReleaseOldest() lets the oldest of these go on, which can start the next command of its sequence
 * at once. Trace() empties the trace as it reads it, so an expectation covers only what was added
 * since the last one.
 */
#include "engine/core/Loop.h"
#include "framework/commands/BaseCommandGroup.h"
#include "framework/core/RefPool.h"
#include "tests/support/Allocations.h"

#include <gtest/gtest.h>

#include <deque>

using namespace Engine;
using namespace LumoFramework;

namespace {

struct GoSignal : Signal<std::string> {};
struct BareSignal : Signal<> {};

std::string trace;
std::deque<Handle<Command>> waiting;

void Post(std::string_view text = {}) {
    CommandChannel::GetInstance().PostCommand<GoSignal>(text);
}

// Mark tells the commands of one binding apart in the trace, and the text after it shows which
// post's arguments the command was given.
template <char Mark>
struct Quick : SignalCommand {
    void Execute() override {
        const auto& [text] = Arguments<GoSignal>();
        trace += Mark;
        trace += text;
        Release();
    }
};

// Retain() keeps the command in its mapper after Execute() returns, and in a sequence it holds
// back the next one. The handle in waiting does not keep the command alive: it turns empty when
// the command is destroyed.
struct Waits : SignalCommand {
    void Execute() override {
        trace += 'w';
        Retain();
        waiting.push_back(this);
    }
};

struct Commands : testing::Test {
    std::string Trace() { return std::exchange(trace, {}); }
    void ReleaseOldest() {
        // The entry is taken out before Release(), because the release may run another Waits
        // straight away, which adds itself to the same queue.
        const Handle<Command> command = waiting.front();
        waiting.pop_front();
        command->Release();
    }

    SignalCommandMapper& Mapper = CommandChannel::GetInstance().SignalMapper();
};

TEST_F(Commands, ParallelOnesAllRunAndOnlyARetainedOneStays) {
    // It calls neither Retain() nor Release(). Among parallel commands that ends it with
    // Execute(), so only Waits is still counted afterwards. Its sequenceId() is 1 because places
    // in the binding count from 0.
    struct Forgetful : SignalCommand {
        void Execute() override { trace += LuaPath().ToString() + std::to_string(sequenceId()); }
    };
    Mapper.Map<GoSignal>().To<Waits>().To(TypeOf<Forgetful>(), "script").To<Quick<'a'>>();
    InjectorFactory::Get<GoSignal>().AddListener([](const std::string&) { trace += "listener "; });
    Post("!");
    EXPECT_EQ(Trace(), "listener wscript1a!");
    EXPECT_EQ(Mapper.ParallelCount(), 1u);
    ReleaseOldest();
    EXPECT_EQ(Mapper.ParallelCount(), 0u);
}

TEST_F(Commands, RunsOfASequenceWaitEachWithItsOwnArguments) {
    Mapper.Map<GoSignal>().To<Quick<'a'>>().To<Waits>().To<Quick<'b'>>().InSequence().Once();
    Post("1");
    Post("2");
    Loop::Frames(3);
    EXPECT_EQ(Trace(), "a1wa2w");

    ReleaseOldest();
    // The end of the first run has removed the Once binding, so "3" starts nothing. The second run
    // is already under way and still finishes with its own "2".
    Post("3");
    EXPECT_EQ(Trace(), "b1");
    ReleaseOldest();
    EXPECT_EQ(Trace(), "b2");
    EXPECT_EQ(Mapper.SequenceCount(), 0u);
}

TEST_F(Commands, AOnceBindingStopsListening) {
    // The next binding of the same signal replaces this one, so no x shows up in the trace.
    Mapper.Map<GoSignal>().To<Quick<'x'>>();
    Mapper.Map<GoSignal>().To<Quick<'a'>>().To<Quick<'b'>>().Once();
    Post();
    Post();
    EXPECT_EQ(Trace(), "ab");
    EXPECT_TRUE(InjectorFactory::Get<GoSignal>().BaseListener.IsEmpty());
}

TEST_F(Commands, TheEndOfAOnceRunLeavesABindingThatReplacedIt) {
    Mapper.Map<GoSignal>().To<Waits>().InSequence().Once();
    Post();
    // The Once run of the old binding is still waiting here. When it ends it may remove only its
    // own binding, so the later post still gives "a".
    Mapper.Map<GoSignal>().To<Quick<'a'>>();
    ReleaseOldest();
    Post();
    EXPECT_EQ(Trace(), "wa");

    Mapper.UnMap<GoSignal>();
    EXPECT_EQ(Mapper.GetMapping<GoSignal>(), nullptr);
}

TEST_F(Commands, APooledOneGoesBackOnlyAfterTheNextHasStarted) {
    Mapper.Map<GoSignal>().To<Waits>().To<Waits>().InSequence().Pooled();
    Post();
    const Handle<Command> first = waiting.front();
    ReleaseOldest();
    // Had the first command gone back before the second started, the pool could have handed out
    // the same object for both steps.
    EXPECT_NE(waiting.front(), first);
    EXPECT_FALSE(RefPool::IsContains(first.Get()));

    // The command has already been released for this run. A second release must not move the
    // sequence on, so its count stays at 1.
    first->Release();
    EXPECT_EQ(Mapper.SequenceCount(), 1u);
    Post();
    EXPECT_EQ(waiting.back(), first);
}

TEST_F(Commands, OneSurvivesItsOwnReleaseUntilTheFrameEnds) {
    for (const bool fullPool : {false, true}) {
        Mapper.Map<GoSignal>().To<Waits>().IsPooled = fullPool;
        // With a limit of 0 the pool keeps no command, so the pooled round has to destroy it just
        // as the other does, and not before the frame ends.
        RefPool::GetReferenceCollection(TypeOf<Waits>()).SetLimitAmount(0);
        Post();
        const Handle<Command> command = waiting.front();
        ReleaseOldest();
        EXPECT_TRUE(command) << fullPool;
        Loop::Frames();
        EXPECT_FALSE(command) << fullPool;
    }
}

TEST_F(Commands, OneThatDoesNotWaitLivesOnInItsOwningCallbacks) {
    // These are static because a local struct cannot use the automatic variables of the function
    // around it.
    static Action timer;
    static Callback<void(int)> spawned;
    struct GoesOn : SignalCommand {
        void Execute() override {
            // Owning() makes the callback hold the command, so its arguments and Name are still
            // there when the callback runs frames after the Release() below.
            timer = Owning(&GoesOn::OnTimer);
            spawned = Owning([this](int count) { trace += Name + std::to_string(count); });
            waiting.push_back(this);
            Release();
        }
        void OnTimer() { trace += std::get<0>(Arguments<GoSignal>()); }
        std::string Name = "spawned";
    };
    for (const bool pooled : {false, true}) {
        Mapper.Map<GoSignal>().To<GoesOn>().To<Quick<'a'>>().InSequence().IsPooled = pooled;
        Post("!");
        Loop::Frames(3);
        // The exchange empties the variable, and the callback it hands out dies at the end of the
        // statement, dropping its hold on the command. After both calls an unpooled command is
        // gone, while a pooled one lives on in its pool.
        std::exchange(timer, {})();
        std::exchange(spawned, {})(2);
        EXPECT_EQ(Trace(), "a!!spawned2");
        EXPECT_EQ(static_cast<bool>(waiting.back()), pooled);
    }
}

TEST_F(Commands, OneThatIsReusedInsideItsOwnCallIsNotReleasedAgain) {
    struct Reposts : SignalCommand {
        void Execute() override {
            if (Data().Count() == 0)
                return; // waits in its sequence
            Release();
            // The released object is back in the pool, so this post takes it out again for
            // BareSignal, where it waits. When the outer Execute() returns, the mapper must not
            // take the new run for the old one and end it, or Waits would add a w.
            CommandChannel::GetInstance().PostCommand<BareSignal>();
        }
    };
    Mapper.Map<GoSignal>().To<Reposts>().Pooled();
    Mapper.Map<BareSignal>().To<Reposts>().To<Waits>().InSequence().Pooled();
    Post();
    EXPECT_EQ(Trace(), "");
}

TEST_F(Commands, AnExceptionReachesThePosterAndSkipsTheRest) {
    struct Fails : SignalCommand {
        void Execute() override { throw std::runtime_error("no"); }
    };
    Mapper.Map<GoSignal>().To<Fails>().To<Quick<'a'>>();
    EXPECT_THROW(Post(), std::runtime_error);
    EXPECT_EQ(Trace(), "");
    EXPECT_EQ(Mapper.ParallelCount(), 0u);
}

TEST_F(Commands, PostingByTypeTakesOnlySignalsWithoutArguments) {
    CommandChannel& channel = CommandChannel::GetInstance();
    // Nothing is bound to BareSignal yet, so this post does nothing. GoSignal needs a string that
    // a post by type cannot give, hence the BadCast below.
    channel.PostCommand(TypeOf<BareSignal>());
    Mapper.Map<BareSignal>().To<Waits>();
    channel.PostCommand(TypeOf<BareSignal>());
    EXPECT_EQ(Trace(), "w");
    EXPECT_THROW(channel.PostCommand(TypeOf<GoSignal>()), BadCast);
}

TEST_F(Commands, AWarmPooledOneAllocatesNothing) {
    // Each post adds 35 characters, so the reserve keeps the growth of the trace out of the count.
    trace.reserve(1000);
    Mapper.Map<GoSignal>().To<Quick<'a'>>().Pooled();
    const auto post = [] { Post("a name too long for a short string"); };
    post();
    post();
    EXPECT_EQ(AllocationsOf(post), 0u);
}

} // namespace
