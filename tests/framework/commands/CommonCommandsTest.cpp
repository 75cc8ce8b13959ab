/*
 * Posts the spawn, despawn, preload, load and unload signals against a small bundle of test
 * content and checks what the callbacks receive. The fixture launches the resources, starts the
 * modules and gives the pools their resource manager. Answers come in a later frame, so a test
 * posts, calls Settle() and then looks at Got. A pool can hand out the same Transform again for a
 * new life, so a pointer alone does not tell whether a waiting request still has a purpose.
 */
#include "engine/core/Epoch.h"
#include "engine/core/Loop.h"
#include "framework/context/MVCSContext.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/pools/SpawnFromPool.h"
#include "tests/support/Allocations.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestContent.h"

#include <gmock/gmock.h>

#include <thread>

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;

namespace {

struct CommonCommands : testing::Test {
    CommonCommands() {
        Modules.Start();
        Pools.SetResourceManager(&Resources);
    }

    void Spawn(std::string_view name, Vec3 position = {}) {
        Channel.PostCommand<SpawnFromPoolSignal>(name, {}, position, {}, [this](Transform* t) { Got.push_back(t); });
    }

    /// Runs frames until the bundle, which a thread reads, is in and its requests are answered.
    void Settle() {
        // The limit of 20000 rounds, with at least a millisecond's sleep in each, ends the wait
        // after some 20 seconds or more if the bundle does not arrive. If it is loaded already,
        // the loop is skipped and the two advances below bring the answers.
        for (int i = 0; i < 20000 && !Resources.FindLoaded("yard.motor3d"); ++i) {
            Loop::Frames();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        Loop::Advance(0.02f);
        Loop::Advance(0.02f);
    }

    TestContent Content;
    // The order of these members matters, since each initializer uses members above it: Launch()
    // needs Content, Modules needs the channel and both centres, and Pools is looked up in
    // Modules.
    ResourcesManager& Resources =
        Content.Add("bundles/yard/WoodenCrate.prefab", "{}").Add("bundles/yard/Note.txt", "hi").Launch();
    CommandChannel& Channel = CommandChannel::GetInstance();
    BaseModelCenter Models{Channel};
    BaseViewCenter Views{Channel, nullptr};
    BaseControllerCenter Modules{Channel, Models, Views};
    ObjectPoolManager& Pools = *Modules.Registered<ObjectPoolManager>();
    std::vector<Transform*> Got;
    LogCapture Log;
};

TEST_F(CommonCommands, TwoSpawnsOfOneFrameEachGetTheirOwnInstance) {
    Spawn("prefab_WoodenCrate", {1, 0, 0});
    Spawn("prefab_WoodenCrate", {2, 0, 0});
    // An empty callback is allowed, and the instance is still made. Three are therefore out, and
    // after one despawn the pool reports (2,1): two in use and one at rest.
    Channel.PostCommand<SpawnFromPoolSignal>("prefab_WoodenCrate", {}, {}, {}, {});
    EXPECT_TRUE(Got.empty());
    Settle();

    ASSERT_EQ(Got.size(), 2u);
    EXPECT_EQ(Got[0]->Position().x, 1);
    EXPECT_EQ(Got[1]->Position().x, 2);
    EXPECT_FALSE(Resources.IsResident("yard.motor3d"));
    Channel.PostCommand<DespawnToPoolSignal>(Got[0]);
    EXPECT_EQ(Pools.GetDesInfo(), "ObjectPools:[prefab_WoodenCrate(2,1)],FxPool:[]");
}

TEST_F(CommonCommands, ASpawnWithoutTemplateCallsBackWithNoneInALaterFrame) {
    Spawn("prefab_Unknown");
    // This asset exists but is no prefab, so it is refused just like the unknown name.
    Spawn("bytes_Note");
    EXPECT_TRUE(Got.empty());
    Settle();
    EXPECT_THAT(Got, ElementsAre(nullptr, nullptr));
    EXPECT_THAT(Log.Errors(), testing::UnorderedElementsAre("There is no asset with name \"prefab_Unknown",
                                                            "There is no asset with name \"bytes_Note"));
}

TEST_F(CommonCommands, ACallerThatRetriesARefusedSpawnGetsOneAnswerAFrameAtMost) {
    // With the bundle in memory a refusal needs no loading. An answer given inside the post would
    // make the callback below call itself again and again within one frame, so ten frames may
    // bring ten answers at most.
    Resources.LoadBundleSync("yard.motor3d", false);
    int answers = 0;
    std::function<void()> spawn = [&] {
        Channel.PostCommand<SpawnFromPoolSignal>("bytes_Note", {}, {}, {}, [&](Transform*) {
            // The cap of 100 ends the retries even if answers were given at once, so the test
            // fails with a number and does not hang.
            if (++answers < 100)
                spawn();
        });
    };
    spawn();
    Loop::Frames(10);
    EXPECT_THAT(answers, testing::AllOf(testing::Ge(2), testing::Le(10)));
}

TEST_F(CommonCommands, AListSpawnGivesOneEntryForEachPosition) {
    Transform& parent = SceneObject::Create("Shelf").GetTransform();
    std::map<std::string, std::vector<Transform*>> lists;
    // The callback copies name, because it runs after this loop variable has gone.
    for (const std::string name : {"prefab_WoodenCrate", "prefab_Unknown"})
        Channel.PostCommand<SpawnListFromPoolSignal>(name, &parent, {{1, 0, 0}, {2, 0, 0}}, {Quat(), Quat()},
                                                     [&lists, name](const auto& list) { lists[name] = list; });
    Settle();
    EXPECT_THAT(lists["prefab_WoodenCrate"], testing::ElementsAreArray(parent.Children()));
    EXPECT_EQ(parent.GetChild(1).Position().x, 2);
    EXPECT_THAT(lists["prefab_Unknown"], ElementsAre(nullptr, nullptr));
    // One position with no rotation does not match. The post throws at once and does not wait for
    // the callback.
    EXPECT_THROW(Channel.PostCommand<SpawnListFromPoolSignal>("prefab_WoodenCrate", {}, {Vec3()}, {}, {}),
                 std::invalid_argument);
}

TEST_F(CommonCommands, PreloadLoadAndUnload) {
    std::vector<std::string> told;
    Channel.PostCommand<PreloadSignal>("prefab_WoodenCrate", 2, [&] { told.push_back(Pools.GetDesInfo()); });
    // The unknown asset gets neither an answer nor a logged error, so told ends up with two
    // entries.
    for (const char* name : {"bytes_Note", "bytes_Unknown"})
        Channel.PostCommand<LoadAssetSignal>(name, false,
                                             [&](std::shared_ptr<Asset> got) { told.push_back(got->Name()); });
    Settle();
    EXPECT_THAT(told, testing::UnorderedElementsAre("ObjectPools:[prefab_WoodenCrate(0,2)],FxPool:[]", "Note"));
    EXPECT_TRUE(Log.Errors().empty());

    for (const bool alsoResident : {false, true}) {
        Channel.PostCommand<UnloadAssetSignal>("bytes_Note", alsoResident);
        Channel.PostCommand<UnloadAssetSignal>("prefab_WoodenCrate", alsoResident);
        // Without the flag the bundle stays loaded after both unloads; with it, the bundle has to
        // go.
        EXPECT_EQ(Resources.FindLoaded("yard.motor3d") == nullptr, alsoResident);
    }
}

TEST_F(CommonCommands, WhatWasForAParentThatHasLeftDoesNotCome) {
    Spawn("prefab_WoodenCrate");
    Settle();
    Transform* parent = Got.at(0);
    // The request is made while parent is alive, but parent is despawned and spawned again before
    // the answer. Although the pointer is the same, the answer must be nullptr and the new life
    // must get no child.
    Channel.PostCommand<SpawnFromPoolSignal>("prefab_WoodenCrate", parent, {}, {},
                                             [this](Transform* t) { Got.push_back(t); });
    Pools.Despawn(parent);
    Pools.Spawn("prefab_WoodenCrate", nullptr); // the same object, in a new life
    Settle();
    EXPECT_THAT(Got, ElementsAre(parent, nullptr));
    EXPECT_EQ(parent->ChildCount(), 0);
}

TEST_F(CommonCommands, WhatArrivesAfterTheLifeThatItWasForGoesBack) {
    Epoch stay;
    const auto ask = [&](std::string_view name) {
        SpawnFromPool({.Name = name}, Ticket(&stay), [this](Transform* t) { Got.push_back(t); });
        SpawnFromPool({.Name = name}, Ticket(&stay), [this](Transform& t) { Got.push_back(&t); });
    };
    ask("prefab_WoodenCrate");
    // Ending the epoch makes both tickets stale, so neither callback runs. The pool then holds
    // only one instance, as the second request reuses what the first gave back.
    stay.End();
    Settle();
    EXPECT_TRUE(Got.empty());
    EXPECT_EQ(Pools.GetDesInfo(), "ObjectPools:[prefab_WoodenCrate(0,1)],FxPool:[]");

    // Tickets taken after End() belong to the epoch's new stretch and count again.
    ask("prefab_WoodenCrate");
    ask("prefab_Unknown"); // only who takes a pointer hears of it
    Settle();
    EXPECT_THAT(Got, testing::UnorderedElementsAre(testing::NotNull(), testing::NotNull(), nullptr));
}

TEST_F(CommonCommands, AWarmSpawnAndDespawnAllocateNothing) {
    const auto cycle = [&] {
        Spawn("prefab_WoodenCrate");
        Settle();
        Channel.PostCommand<DespawnToPoolSignal>(Got.at(0));
        // Clearing a vector keeps its capacity, so the next push_back allocates nothing.
        Got.clear();
    };
    for (int i = 0; i < 3; ++i)
        cycle();
    EXPECT_EQ(AllocationsOf(cycle), 0u);
}

} // namespace
