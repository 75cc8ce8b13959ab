/*
 * Tests how pooled instances are spawned, parked, reused, evicted and destroyed. The prefix of a
 * name sends an instance either to a pool of that name or to the one pool that all effects share,
 * and the two differ in return values, parking place and limits. Many tests read the state from
 * GetDesInfo, which lists each object pool as name(in use, idle) and the effects by name only.
 * Destruction through the pools shows after a frame, so those tests run the loop before they look
 * at their handles.
 */
#include "framework/pools/ObjectPoolManager.h"
#include "engine/core/Loop.h"
#include "engine/scene/Template.h"
#include "framework/util/AppConst.h"
#include "tests/support/Allocations.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestContent.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

struct ScenePools : testing::Test {
    Transform* Spawn(std::string_view name) { return Pools.Spawn(name, Prefab); }

    // Owns the prefab, so it has to live as long as the raw pointer below is used.
    std::shared_ptr<Template> Asset = Template::FromText("Crate", R"({"scale": [2, 2, 2]})");
    Transform* Prefab = &Asset->Root().GetTransform();
    ObjectPoolManager Pools;
};

TEST_F(ScenePools, AnInstanceIsPlacedParkedAndReusedInANewLife) {
    for (const std::string name : {"prefab_Crate", "prefab_FX_Dust"}) {
        const bool isEffect = name != "prefab_Crate";
        Transform* first = Spawn(name);
        Transform* second = Spawn(name);
        // Follows one life rather than the object: it goes empty at the despawn, although the same
        // object is handed out again below.
        const LifeHandle<Transform> firstLife = first;
        EXPECT_EQ(first->GetObject().Path(), "ObjectPoolManager/SpawnRoot/Crate");

        // `first` is despawned twice on purpose. Were it parked twice, the two spawns below would
        // both return it. The answer is true for a plain instance and false for an effect.
        for (Transform* instance : {second, first, first})
            EXPECT_EQ(Pools.Despawn(instance), !isEffect);
        // Effects share one parking node, while each plain pool has a node with its own name.
        EXPECT_EQ(first->Parent()->GetObject().Path(), "ObjectPoolManager/DespawnRoot/" + (isEffect ? "FxRoot" : name));
        EXPECT_FALSE(first->GetObject().ActiveSelf());

        Transform& parent = SceneObject::Create("Shelf").GetTransform();
        parent.SetLocalPosition({10, 0, 0});
        // The instance parked last comes back first. The position is local to the parent, so x
        // becomes 10 + 1 = 11, and the scale of 2 from the template is replaced by 1.
        EXPECT_EQ(Pools.Spawn(name, Prefab, {1, 2, 3}, {}, &parent), first);
        EXPECT_EQ(first->Position(), Vec3(11, 2, 3));
        EXPECT_EQ(first->LocalScale(), Vec3(1));
        EXPECT_TRUE(first->GetObject().ActiveInHierarchy());
        EXPECT_FALSE(firstLife);
        EXPECT_EQ(Spawn(name), second);
    }
}

TEST_F(ScenePools, OnlyTheThreeExactPrefixesNameEffects) {
    for (const char* name : {"prefab_FX_A", "prefab_fx_B", "FX_C", "Fx_D", "prefab_Fx_E"})
        Spawn(name);
    // "prefab_fx_" and "Fx_" are not among the effect prefixes, so these two names get ordinary
    // pools, each with one instance in use and none idle.
    EXPECT_EQ(Pools.GetDesInfo(), "ObjectPools:[prefab_fx_B(1,0),Fx_D(1,0)],FxPool:[prefab_FX_A,FX_C,prefab_Fx_E,]");
}

TEST_F(ScenePools, WithoutATemplateOnlyAnIdleNonEffectIsHandedOut) {
    Pools.Despawn(Spawn("A"));
    Pools.Despawn(Spawn("FX_A"));
    // The first call takes the idle instance and the second finds none and cannot make one. The
    // effect is refused even though one is idle.
    EXPECT_NE(Pools.Spawn("A", nullptr), nullptr);
    EXPECT_EQ(Pools.Spawn("A", nullptr), nullptr);
    EXPECT_EQ(Pools.Spawn("FX_A", nullptr), nullptr);
}

TEST_F(ScenePools, ASecondPreloadMakesASecondPoolBehindTheFirst) {
    // Each preload adds a pool, even under a name that exists. Spawning uses the first one only:
    // it takes the one idle instance, then makes a new one and leaves the three behind it
    // untouched.
    Pools.PreloadInstances("A", Prefab, 1);
    Pools.PreloadInstances("A", Prefab, 3);
    EXPECT_EQ(Spawn("A")->GetObject().Name(), "Crate");
    Spawn("A");
    EXPECT_EQ(Pools.GetDesInfo(), "ObjectPools:[A(2,0),A(0,3)],FxPool:[]");
}

TEST_F(ScenePools, WhatNoPoolKnowsOrAFullPoolGetsIsDestroyed) {
    const Handle<Transform> stranger = &SceneObject::Create("Stranger").GetTransform(), extra = Spawn("A");
    EXPECT_FALSE(Pools.Destroy(stranger.Get()));
    EXPECT_FALSE(Pools.Despawn(stranger.Get()));
    EXPECT_FALSE(Pools.Despawn(nullptr));
    // With a limit of 0 the pool keeps no idle instance. The despawn still answers true, but the
    // object is destroyed instead of parked.
    Pools.ObjectPools()[0]->SetLimitAmount(0);
    EXPECT_TRUE(Pools.Despawn(extra.Get()));
    Loop::Frames();
    EXPECT_FALSE(stranger || extra);
    EXPECT_EQ(Pools.GetDesInfo(), "ObjectPools:[A(0,0)],FxPool:[]");
}

TEST_F(ScenePools, DestroyAnswersFalseForAnIdleEffectThoughItGoes) {
    const Handle<Transform> idle = Spawn("FX_A"), out = Spawn("FX_A"), plain = Spawn("A");
    Pools.Despawn(idle.Get());
    // The answer is true only for instances in use, but the last check shows that all three
    // objects are gone.
    EXPECT_FALSE(Pools.Destroy(idle.Get()));
    EXPECT_TRUE(Pools.Destroy(out.Get()));
    EXPECT_TRUE(Pools.Destroy(plain.Get()));
    Loop::Frames();
    EXPECT_FALSE(idle || out || plain);
}

TEST_F(ScenePools, AnIdleInstanceThatWasDestroyedIsNotHandedOut) {
    for (const char* name : {"A", "FX_A"}) {
        Transform* gone = Spawn(name);
        Pools.Despawn(gone);
        // Destroys the object without telling the pool, which still lists it as idle and has to
        // skip it at the next spawn.
        gone->GetObject().DestroyNow();
        Transform* next = Spawn(name);
        EXPECT_TRUE(next && !next->IsDestroyed()) << name;
    }
}

TEST_F(ScenePools, TheEffectPoolFindsOnlyIdleEffectsThatStillExist) {
    FxPool effects(nullptr);
    const Handle<Transform> older = effects.SpawnNew("A", Prefab, false), newer = effects.Spawn("A", Prefab, false);
    // Both effects are in use, and FindFX looks at idle ones only, whether by name or by instance.
    EXPECT_FALSE(effects.FindFX("A") || effects.FindFX(older.Get()));
    effects.Despawn(older.Get());
    effects.Despawn(newer.Get());
    newer->GetObject().DestroyNow();
    // `newer` was parked last but no longer exists, so the search has to go on to `older`.
    EXPECT_EQ(effects.Spawn("A", Prefab, false), older.Get());

    effects.DelTarget(older.Get());
    Loop::Frames();
    EXPECT_FALSE(older);
    EXPECT_EQ(effects.GetDesInfo(), "");
}

TEST_F(ScenePools, EvictionAndUnloadingGiveBundleReferencesBack) {
    TestContent content;
    ResourcesManager& resources =
        content.Add("bundles/yard/FX_Dust.prefab", "{}").Add("bundles/yard/Box.prefab", "{}").Launch();
    Pools.SetResourceManager(&resources);
    // The first synchronous load leaves the count at 0, so the references below come from the
    // spawned instances alone.
    resources.LoadAssetSync<Template>("prefab_Box");
    const auto references = [&] { return resources.FindLoaded("yard.motor3d")->RefCount; };
    AppConst::DebugMode = true;
    const LogCapture log;

    std::vector<Handle<Transform>> effects;
    for (int i = 0; i < 201; ++i)
        effects.push_back(Pools.Spawn("prefab_FX_Dust", Prefab, {}, {}, nullptr, true));
    Transform* kept = Pools.Spawn("prefab_Box", Prefab, {}, {}, nullptr, true);
    Pools.Despawn(Pools.Spawn("prefab_Box", Prefab, {}, {}, nullptr, true));
    // 201 effects and 2 boxes. An idle instance keeps its reference, so despawning the second box
    // changed nothing.
    EXPECT_EQ(references(), 203);

    for (const auto& effect : effects)
        Pools.Despawn(effect.Get());
    Loop::Frames();
    // The effect pool keeps 200 idle effects. The 201st despawn pushes out the one that was parked
    // first, and its reference goes back: 203 - 1 = 202.
    EXPECT_TRUE(!effects[0] && effects[1]);
    EXPECT_EQ(references(), 202);
    EXPECT_THAT(log.Lines(LogLevel::Info), testing::ElementsAre("FX-> Crate Destroyed"));

    Pools.UnloadAllAssets();
    // Unloading releases the 200 idle effects and the idle box, which leaves the one reference of
    // `kept`. Its pool still knows it and takes it back.
    EXPECT_EQ(references(), 1);
    EXPECT_TRUE(log.Has("PrefabPool-> Crate Destroyed"));
    EXPECT_TRUE(Pools.Despawn(kept));
    EXPECT_EQ(Pools.GetDesInfo(), "ObjectPools:[prefab_Box(0,1)],FxPool:[]");
}

TEST_F(ScenePools, AWarmSpawnAndDespawnAllocateNothing) {
    const auto cycle = [&] {
        Pools.Despawn(Spawn("prefab_A_Rather_Long_Name"));
        Pools.Despawn(Spawn("prefab_FX_A_Rather_Long_Name"));
    };
    // The first rounds create the pools and instances. The names are too long for the inline
    // buffer of a string, so a copied name would show up as an allocation.
    cycle();
    cycle();
    EXPECT_EQ(AllocationsOf(cycle), 0u);
}

TEST_F(ScenePools, ALifeEndsAtTheDespawnForAllPartsButNotForAPassengerFromAnotherPool) {
    Transform* carrier = Spawn("prefab_Crate");
    Transform& part = SceneObject::Create("Part", carrier).GetTransform();
    const LifeHandle<Transform> whole = carrier, ofPart = &part;
    // The passenger hangs below a part of the carrier but belongs to another pool, so its life
    // must not end with the carrier's.
    const LifeHandle<Transform> passenger = Pools.Spawn("prefab_Flag", Prefab, {}, {}, &part);
    Pools.Despawn(carrier);
    EXPECT_FALSE(whole);
    EXPECT_FALSE(ofPart);
    EXPECT_TRUE(passenger);

    // A handle taken while the object is parked belongs to no life, and the next spawn must not
    // bring it alive.
    const LifeHandle<Transform> madeWhileIdle = carrier;
    EXPECT_FALSE(madeWhileIdle);
    ASSERT_EQ(Spawn("prefab_Crate"), carrier);
    EXPECT_FALSE(madeWhileIdle);
    EXPECT_TRUE(LifeHandle<Transform>(&part));
}

} // namespace
