/*
 * Checks scene objects, transforms, templates, routines and sibling order by building small scenes
 * in code or from JSON and advancing the loop by hand. A probe component appends what it receives
 * to one shared string, which tests usually take and empty, so that a comparison covers only what
 * happened since the last take. The probe can also run an action right after a chosen hook, which
 * lets a test destroy, move, create or throw while the engine is still walking the scene.
 */
#include "engine/scene/Scene.h"
#include "engine/core/Describe.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/scene/MethodBinding.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Template.h"
#include "tests/support/Allocations.h"
#include "tests/support/LogCapture.h"

#include <gmock/gmock.h>

using namespace Engine;
using testing::HasSubstr;

namespace {

// Shared by all probes, so the text shows the order of calls across objects as well as within one.
std::string trace;

// Returns the text so far and leaves `trace` empty, so two takes in a row never report the same
// hook twice.
std::string TakeTrace() {
    return std::exchange(trace, "");
}

/// Writes its hooks into `trace`, and runs `Then` after the one named `When`.
struct Probe : Component {
    // These names are what template text uses: a key under "Probe" fills a field, and a binding's
    // "method" picks `Note` or `Greet`.
    static void Describe(TypeBuilder<Probe>& type) {
        type.Base<Component>()
            .Field("Label", &Probe::Label)
            .Field("Friends", &Probe::Friends)
            .Field("OnUse", &Probe::OnUse)
            .Method("Note", &Probe::Note)
            .Method("Greet", [](Probe& self, SceneObject& other) { self.Note("greets:" + other.Path()); });
    }

    // The text is written before `Then` runs, so a hook shows up even if its action throws. `Then`
    // has to stay the last step because it may destroy this very probe. `When` is compared without
    // the label: with `Label` "b:" and `When` "frame", the trace gets "b:frame " and the action
    // still runs.
    void Note(const std::string& what) {
        trace += Label + what + " ";
        if (what == When)
            Then();
    }
    void OnAwake() override { Note("awake"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnFixedStep(float) override { Note("fixed"); }
    void OnFrame(float) override { Note("frame"); }
    void OnLateFrame(float) override { Note("late"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }

    // `Label` goes in front of each entry without a separator, so it brings its own, as in "a:".
    // An empty `When` matches no hook.
    std::string Label, When;
    Action Then;
    std::vector<Handle<Probe>> Friends;
    std::vector<MethodBinding> OnUse;
};

// Registers the probe type first, since the text refers to it by name. "Sample" becomes the name
// of the template's root, and so turns up in paths such as "Sample(Clone)/Kid" and in error
// messages.
std::shared_ptr<Template> Read(std::string_view json) {
    Register<Probe>();
    return Template::FromText("Sample", json);
}

// Without a parent the object is an active root, so awake and enable have already run when this
// returns. A test that needs an action in one of those two must add the probe to an inactive
// object instead.
Probe& NewProbe(Transform* parent = nullptr) {
    return SceneObject::Create("probe", parent).AddComponent<Probe>();
}

// Compares by distance because rotations leave rounding errors that an exact comparison would
// reject.
void ExpectNear(Vec3 actual, Vec3 expected) {
    EXPECT_LT(glm::distance(actual, expected), 1e-4f) << actual.x << " " << actual.y << " " << actual.z;
}

TEST(Scene, HooksComeInTheOrderOfALife) {
    const Handle<Probe> probe = &NewProbe();
    EXPECT_EQ(TakeTrace(), "awake enable ");
    // 0.06 seconds hold three fixed steps. Start comes once, before the first of them, and the
    // frame hooks follow the last.
    Loop::Advance(0.06f);
    EXPECT_EQ(TakeTrace(), "start fixed fixed fixed frame late ");
    // At scale zero a whole second brings no fixed step, while frame and late still come.
    Time::SetTimeScale(0);
    Loop::Advance(1);
    EXPECT_EQ(TakeTrace(), "frame late ");
    // The frame between switching off and on leaves no entry, and start isn't repeated after the
    // second enable.
    probe->SetEnabled(false);
    Loop::Frames();
    probe->SetEnabled(true);
    // `Destroy` only files a request: the probe still gets one more frame and late before it goes,
    // and the handle turns false after that.
    probe->GetObject().Destroy();
    EXPECT_TRUE(probe->IsDestroyRequested());
    Loop::Frames();
    EXPECT_EQ(TakeTrace(), "disable enable frame late disable destroy ");
    EXPECT_FALSE(probe);
}

// The parent is switched off before the child exists, so the child never wakes. An object without
// an awake must not get a destroy either, hence the empty trace.
TEST(Scene, AnObjectThatWasNeverActiveGetsNoHook) {
    SceneObject& parent = SceneObject::Create("parent");
    parent.SetActive(false);
    NewProbe(&parent.GetTransform());
    Loop::Advance();
    EXPECT_EQ(Scene::Find("probe"), nullptr);
    parent.DestroyNow();
    EXPECT_EQ(TakeTrace(), "");
}

TEST(Scene, AnyHookMayDestroyItsOwnParent) {
    // The step of 0.02 has to hold a fixed step, or the "fixed" case would never run its action
    // and the parent would stay among the roots.
    for (const char* hook : {"start", "fixed", "frame", "late", "disable", "destroy"}) {
        const Handle<SceneObject> parent = &SceneObject::Create("parent");
        const Handle<Probe> probe = &NewProbe(&parent->GetTransform());
        probe->When = hook;
        probe->Then = [parent] { parent->DestroyNow(); };
        Loop::Advance(0.02f);
        // "disable" and "destroy" don't come during a plain advance, so for them the probe is
        // still here. Destroying it now sets off the action in the middle of its own removal.
        if (probe)
            probe->GetObject().DestroyNow();
        EXPECT_THAT(TakeTrace(), testing::EndsWith("disable destroy ")) << hook;
        EXPECT_TRUE(Scene::Roots().empty()) << hook;
    }
}

// The failing probe is made first, so the second one is heard only if the loop carries on past the
// exception. The message must be logged exactly once.
TEST(Scene, AnExceptionOfOneComponentIsLoggedAndTheOthersGoOn) {
    const LogCapture log;
    Probe& failing = NewProbe();
    failing.When = "frame";
    failing.Then = [] { throw std::runtime_error("jammed"); };
    NewProbe().Label = "b:";
    Loop::Frames();
    EXPECT_THAT(trace, HasSubstr("b:frame"));
    EXPECT_EQ(log.Errors(), std::vector<std::string>{"jammed"});
}

TEST(Scene, SwitchingAndSteppingAllocateNothingOnceWarm) {
    struct Idle : Component {
        void OnFixedStep(float) override {}
    };
    SceneObject& object = SceneObject::Create("idle");
    object.AddComponent<Idle>();
    const auto work = [&] {
        // The last round has i = 99, which leaves the object active, so the fixed step below
        // reaches the component.
        for (int i = 0; i < 100; ++i)
            object.SetActive(i % 2);
        Loop::Advance(0.02f);
    };
    // The first run may allocate while buffers grow; only the second is counted.
    work();
    EXPECT_EQ(AllocationsOf(work), 0u);
}

TEST(Scene, FindsByNamePathTagAndOrder) {
    Scene::Replace(*Read(R"({"children": [
        {"name": "A", "children": [{"name": "Off", "active": false, "children": [{"name": "X"}]}, {"name": "X", "tag": "T"}]},
        {"name": "B", "children": [{"name": "X"}]}]})"));
    Transform& a = Scene::Find("A")->GetTransform();
    // The X under the inactive "Off" comes first in the tree but is passed over, so the answer is
    // A/X, ahead of B/X.
    EXPECT_EQ(Scene::Find("X")->Path(), "A/X");
    EXPECT_EQ(Scene::Find("B/X")->Path(), "B/X");
    // A leading slash restricts the search to roots, and no root is named X.
    EXPECT_EQ(Scene::Find("/X"), nullptr);
    EXPECT_EQ(Scene::FindWithTag("T")->Path(), "A/X");
    // Searching from a transform includes inactive objects and goes depth first: Off, then Off/X,
    // before the direct child X. Once that child is moved to the front it is found first.
    EXPECT_EQ(a.FindDescendant("X"), a.Find("Off/X"));
    a.Find("X")->SetAsFirstSibling();
    EXPECT_EQ(a.FindDescendant("X"), &a.GetChild(0));

    // Only A is kept, so B goes with the old scene and one root remains.
    a.GetObject().KeepAcrossScenes();
    Scene::Replace(*Read("{}"));
    EXPECT_EQ(Scene::Roots().size(), 1u);
}

TEST(Transform, KeepsEitherPlacementUnderAStretchedParent) {
    Transform& parent = SceneObject::Create("parent").GetTransform();
    parent.SetPosition({10, 0, 0});
    parent.SetEulerAngles({0, 90, 0});
    parent.SetLocalScale({1, 1, 2});
    Transform& child = SceneObject::Create("child").GetTransform();
    child.SetPosition({0, 0, 1});

    // Keeps the local values: the local offset of 1 along z is stretched to 2 and turned by 90
    // degrees onto x, which gives 10 + 2 = 12.
    child.SetParent(&parent, false);
    ExpectNear(child.Position(), {12, 0, 0});
    ExpectNear(child.Forward(), AxisRight);
    parent.SetPosition({20, 0, 0});
    // Without the second argument the world placement is kept, so the parent's move to 20 shows up
    // as 22, and its stretch passes into the child's own scale. Reparenting afterwards must
    // restore the first local values.
    child.SetParent(nullptr);
    ExpectNear(child.LocalPosition(), {22, 0, 0});
    ExpectNear(child.LocalScale(), {1, 1, 2});
    child.SetParent(&parent);
    ExpectNear(child.LocalPosition(), {0, 0, 1});
    ExpectNear(child.LocalScale(), {1, 1, 1});
    // The child already hangs under the parent, so this would close a cycle.
    EXPECT_THROW(parent.SetParent(&child), std::invalid_argument);
}

TEST(Transform, StaysWhereItIsWhenContentNamesNoPlace) {
    const LogCapture log;
    Transform& transform = SceneObject::Create("Door").GetTransform();
    transform.SetPosition({1, 2, 3});
    // Sets the fields by name, the way content does. Each refused value logs one error, so two
    // names give two messages, and the old position stays.
    for (const char* name : {"Position", "LocalPosition"})
        TypeOf<Transform>().FindField(name)->Set(static_cast<Object*>(&transform), Vec3(0, NAN, 0));
    EXPECT_EQ(transform.Position(), Vec3(1, 2, 3));
    EXPECT_EQ(log.Errors(), std::vector<std::string>(2, "(0, nan, 0) is no place"));
}

// Reading the text runs no hook; only instantiating does. The references to "Kid" must lead to the
// instance's own child, not to the template's.
TEST(Template, AnInstanceIsFilledAndLinkedToItselfBeforeItWakesAndOutlivesTheTemplate) {
    auto sample = Read(R"({"layer": 5, "components": {"Probe": {"Label": "a:", "Friends": [{"ref": "Kid"}],
            "OnUse": [{"target": {"ref": "Kid"}, "method": "Greet", "argument": {"ref": ""}}]}},
        "children": [{"name": "Kid", "components": {"Probe": {"Label": "b:", "Enabled": false}}}]})");
    EXPECT_EQ(TakeTrace(), "");
    SceneObject& instance = sample->Instantiate();
    // Gives up the only reference the test has. The template must expire at once, which shows that
    // the instance doesn't keep it alive.
    const std::weak_ptr<Template> watch = std::exchange(sample, nullptr);
    EXPECT_TRUE(watch.expired());
    // Kid awakes after its parent is enabled, and gets no enable since its text switches the
    // component off.
    EXPECT_EQ(TakeTrace(), "a:awake a:enable b:awake ");

    const Probe& probe = *instance.GetComponent<Probe>();
    EXPECT_EQ(probe.Friends.at(0)->GetObject().Path(), "Sample(Clone)/Kid");
    // The text sets the layer on the root alone; the child takes it over.
    EXPECT_EQ(probe.Friends.at(0)->GetObject().Layer(), 5);
    probe.OnUse.at(0).Invoke();
    EXPECT_EQ(TakeTrace(), "b:greets:Sample(Clone) ");
}

TEST(Template, ExtendsAnother) {
    const auto base = Read(R"({"children": [{"name": "Kid", "tag": "T", "components": {"Probe": {"Label": "old"}}}]})");
    // The loader passed as the last part hands out `base` for whatever name is asked. A child with
    // the same name is merged: Kid keeps the tag T and gets the new label, while More is appended,
    // which makes two children. The base must keep its "old".
    const auto derived = Template::Decode({"Derived", R"({"template": "prefab_Sample", "children": [
        {"name": "Kid", "components": {"Probe": {"Label": "new"}}}, {"name": "More"}]})",
                                           [&](std::string_view) { return base; }});
    const Transform& root = derived->Root().GetTransform();
    ASSERT_EQ(root.ChildCount(), 2);
    EXPECT_EQ(root.GetChild(0).GetObject().Tag(), "T");
    EXPECT_EQ(root.GetChild(0).GetComponent<Probe>()->Label, "new");
    EXPECT_EQ(base->Root().GetComponentInChildren<Probe>()->Label, "old");
}

// Each case puts one wrong member into Kid, for example {"children": [{"name": "Kid", "layer":
// 32}]}. The message must hold both the path of the object and the offending word, so the
// misspelled names here have to stay misspelled.
TEST(Template, IsRefusedWithTemplateObjectAndName) {
    const std::pair<std::string, const char*> cases[] = {
        {R"("components": {"Prove": {}})", "Prove"},
        {R"("components": {"Probe": {"Lable": ""}})", "Lable"},
        {R"("components": {"Probe": {"Friends": [{"ref": "Nobody"}]}})", "Nobody"},
        {R"("components": {"Probe": {"OnUse": [{"target": {"ref": "Kid"}, "method": "Wave"}]}})", "Wave"},
        {R"("components": {"Template": {}})", "Template"},
        {R"("children": 3)", "3"},
        {R"("children": [4])", "4"},
        {R"("postion": [0, 0, 0])", "postion"},
        {R"("layer": 32)", "32"}};
    for (const auto& [member, name] : cases)
        EXPECT_THAT([&] { Read(R"({"children": [{"name": "Kid", )" + member + "}]}"); },
                    testing::ThrowsMessage<ContentError>(AllOf(HasSubstr("Sample/Kid"), HasSubstr(name))));
}

// Never returns by itself, so it ends only when its owner does. It writes through the pointer on
// every step, so the counter must outlive the routine.
Routine Count(int* counter) {
    while (true) {
        ++*counter;
        co_await NextFrame{};
    }
}

// One step in the frame that starts it and one in each of the next two make 3. The last two frames
// come after the object is gone and must add nothing.
TEST(Routine, GoesOnInEachLaterFrameAndEndsWithItsObject) {
    int counter = 0;
    Probe& probe = NewProbe();
    probe.When = "start";
    probe.Then = [&] { StartRoutine(probe, Count(&counter)); };
    Loop::Frames();
    EXPECT_EQ(counter, 1);
    Loop::Frames(2);
    probe.GetObject().DestroyNow();
    Loop::Frames(2);
    EXPECT_EQ(counter, 3);
}

TEST(Routine, ADelayedCallComesOnceAfterItsScaledTime) {
    const Handle<Probe> probe = &NewProbe();
    CallLater(*probe, "Destroy", 1);
    // Each frame of 0.5 counts as 0.25 scaled seconds: three make 0.75, which is too early, and
    // the fourth reaches 1. These fractions are exact in binary, so rounding can't shift the
    // frame.
    Time::SetTimeScale(0.5f);
    Loop::Frames(3, 0.5f);
    EXPECT_TRUE(probe);
    Loop::Frames(1, 0.5f);
    EXPECT_FALSE(probe);
}

TEST(Scene, ConfirmingItsSwitchInTheCreationHookDoesNotEnableAComponentEarly) {
    SceneObject& object = SceneObject::Create("late");
    // Keeps awake waiting until the action is in place. Switching on a component that is already
    // on must change nothing, so enable comes once and only after awake has finished.
    object.SetActive(false);
    Probe& probe = object.AddComponent<Probe>();
    probe.When = "awake";
    probe.Then = [&] { probe.SetEnabled(true), probe.Note("ready"); };
    object.SetActive(true);
    EXPECT_EQ(TakeTrace(), "awake ready enable ");
}

TEST(Scene, WhatHooksMoveOrMakeWhileASceneEndsSharesTheFateOfItsNewPlace) {
    SceneObject& pool = SceneObject::Create("pool");
    pool.KeepAcrossScenes();
    Probe& leaving = NewProbe();
    const Handle<SceneObject> pooled = &SceneObject::Create("pooled");
    leaving.When = "destroy";
    // Runs while the old scene is being torn down. What moves under the kept pool survives with
    // it, whereas a new root belongs to the ending scene and must go too.
    leaving.Then = [&] {
        pooled->GetTransform().SetParent(&pool.GetTransform());
        SceneObject::Create("debris");
    };
    Scene::Replace(*Read("{}"));
    EXPECT_TRUE(pooled);
    EXPECT_EQ(Scene::Find("debris"), nullptr);
}

TEST(Scene, ACopyThatFailsLeavesNothingBehind) {
    // Static because a local class can't use the automatic variables of its function.
    static bool fails = false;
    struct Fragile : Component {
        Fragile() {
            if (fails)
                throw std::runtime_error("jammed");
        }
    };
    Probe &original = NewProbe(), &admirer = NewProbe();
    original.GetObject().AddComponent<Fragile>();
    admirer.Friends = {&original};
    fails = true;
    EXPECT_THROW(original.GetObject().Instantiate(), std::runtime_error);
    // The friend lies outside the copied object, so the copy must point to the original itself. A
    // leftover from the failed copy would show here as a link to a half-made probe.
    EXPECT_EQ(admirer.GetObject().Instantiate().GetComponent<Probe>()->Friends.at(0).Get(), &original);
}

TEST(Siblings, KeepTheirOrderWhileSomeLeaveAndComeBack) {
    Transform& parent = SceneObject::Create("Parent").GetTransform();
    for (const char* name : {"a", "b", "c", "d", "e"})
        SceneObject::Create(name, &parent);
    Transform &a = *parent.Find("a"), &c = *parent.Find("c"), &d = *parent.Find("d");
    // Leaves b and e. Then c and a are appended, giving b e c a, and moving a to index 1 gives b a
    // e c, with c at index 3.
    for (Transform* leaving : {&a, &c, &d})
        leaving->SetParent(nullptr);
    EXPECT_EQ(parent.ChildCount(), 2);
    c.SetParent(&parent);
    a.SetParent(&parent);
    a.SetSiblingIndex(1);
    std::string order;
    for (const Transform* child : parent.Children())
        order += child->GetObject().Name();
    EXPECT_EQ(order, "baec");
    EXPECT_EQ(c.SiblingIndex(), 3);
}

} // namespace
