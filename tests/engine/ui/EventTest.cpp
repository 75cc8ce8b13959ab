/*
 * Simulated mouse, touch and key input is run through the frame loop to check which handlers hear
 * it and in what order. The handler components write their object's name and the event into one
 * shared list, and Heard() empties that list as it reads it, so an expectation covers just what
 * came after the previous read. The list outlives a test, so a test that records something has to
 * read it before it ends. CastAll is also asked directly what lies under a point, and the last
 * tests put buttons, toggles and sliders through the same input.
 */
#include "engine/physics/Collider.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/PhysicsRaycaster.h"
#include "engine/ui/RectClip.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/window/Input.h"
#include "tests/engine/ui/UIFixture.h"
#include "tests/support/LogCapture.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Shared by the handlers and by the lambdas below. It is not a fixture member, so a new fixture
// does not clear it.
std::vector<std::string> heard;

// The exchange returns the notes so far and leaves an empty list behind. Calling it without using
// the result throws away the notes of a test's preparations.
std::vector<std::string> Heard() {
    return std::exchange(heard, {});
}

struct Listener : Component {
    // The name is that of the object holding the component, not of the element that was hit, so an
    // event passed up to an ancestor is noted under the ancestor's name.
    void Note(std::string_view event) { heard.push_back(GetObject().Name() + " " + std::string(event)); }
};
struct Clickable : Listener, PointerDownHandler, PointerUpHandler, PointerClickHandler {
    // Only the press notes the pointer's id, which is enough to tell the fingers, 0 and up, from
    // the probe's pointer, expected as -1.
    void OnPointerDown(const PointerEvent& event) override { Note("down " + std::to_string(event.PointerId)); }
    void OnPointerUp(const PointerEvent&) override { Note("up"); }
    void OnPointerClick(const PointerEvent&) override { Note("click"); }
};
struct Draggable : Listener, BeginDragHandler, DragHandler, EndDragHandler, DropHandler {
    void OnBeginDrag(const PointerEvent&) override { Note("begin"); }
    void OnDrag(const PointerEvent&) override { Note("drag"); }
    void OnEndDrag(const PointerEvent&) override { Note("end"); }
    void OnDrop(const PointerEvent&) override { Note("drop"); }
};
struct Hoverable : Listener, PointerEnterHandler, PointerExitHandler {
    void OnPointerEnter(const PointerEvent&) override { Note("enter"); }
    void OnPointerExit(const PointerEvent&) override { Note("exit"); }
};
struct Selectable : Listener, SelectHandler, DeselectHandler, SubmitHandler, CancelHandler {
    void OnSelect() override { Note("select"); }
    void OnDeselect() override { Note("deselect"); }
    void OnSubmit() override { Note("submit"); }
    void OnCancel() override { Note("cancel"); }
};
struct LeftHalfOnly : Component, TouchFilter {
    // The point is compared in screen pixels, not relative to the element. That gives the left
    // half only for an element 100 wide that starts at x = 0.
    bool TakesTouch(Vec2 point, const Camera*) const override { return point.x < 50; }
};

class Events : public UIFixture {
protected:
    // The hits keep the order in which CastAll returns them, so an expectation on the names is one
    // on front to back order too.
    static std::vector<std::string> NamesAt(Vec2 point) {
        std::vector<PointerHit> hits;
        EventSystem::CastAll(point, hits);
        std::vector<std::string> names;
        for (const PointerHit& hit : hits)
            names.push_back(hit.Target->Name());
        return names;
    }

    // A frame runs after each touch, so touches fed through here are handled one by one. A test
    // that needs several in the same frame feeds Input itself.
    static void Touch(int finger, Vec2 point, bool down) {
        Input::FeedTouch(finger, point, down);
        Loop::Frames();
    }

    // Both halves of the key stroke are fed before the first of the two frames.
    static void Press(Key key) {
        Input::FeedKey(key, true);
        Input::FeedKey(key, false);
        Loop::Frames(2);
    }
};
class Controls : public Events {};

TEST_F(Events, GoToTheNearestHandlerUpTheTree) {
    auto& outer = With<Clickable>("Outer", {0, 0, 400, 400});
    auto& inner = With<Clickable>("Inner", {0, 0, 200, 200}, &outer);
    // The icon has an image to be hit but no handler, so its press climbs to Inner. Outer could
    // handle it too but hears nothing, since the nearest handler ends the climb.
    With<Image>("Icon", {0, 0, 100, 100}, &inner);
    UIProbe::Click("Icon");
    EXPECT_THAT(Heard(), ElementsAre("Inner down -1", "Inner up", "Inner click"));
    // A disabled component is passed over although its object is still in the tree, so the same
    // click now climbs on to Outer.
    inner.SetEnabled(false);
    UIProbe::Click("Icon");
    EXPECT_THAT(Heard(), ElementsAre("Outer down -1", "Outer up", "Outer click"));
}

TEST_F(Events, AReleaseIsUpClickDropEndDrag) {
    With<Clickable>("A", {0, 0, 200, 200}).GetObject().AddComponent<Draggable>();
    With<Draggable>("B", {300, 0, 200, 200});
    // The release at x = 150 is still on A, which spans 0 to 200. A therefore gets the click and,
    // being a drop target itself, its own drop as well.
    UIProbe::Drag({50, 50}, {150, 50}, 1);
    EXPECT_THAT(Heard(), ElementsAre("A down -1", "A begin", "A drag", "A up", "A click", "A drop", "A end"));
    // At x = 350 the pointer is on B, which spans 300 to 500. The release has left A, so there is
    // no click and the drop goes to B, while up and end still go to A, where the press began.
    UIProbe::Drag({50, 50}, {350, 50}, 1);
    EXPECT_THAT(Heard(), ElementsAre("A down -1", "A begin", "A drag", "A up", "B drop", "A end"));
    // Two steps of -200 give two drags, and one begin before them. Nothing lies at x = -350, so
    // nobody hears a drop.
    UIProbe::Drag({50, 50}, {-350, 50}, 2);
    EXPECT_THAT(Heard(), ElementsAre("A down -1", "A begin", "A drag", "A drag", "A up", "A end"));
}

TEST_F(Events, ACancelledPressIsUpAndEndDragButNeitherClickNorDrop) {
    With<Clickable>("Element", {0, 0, 400, 400}).GetObject().AddComponent<Draggable>();
    UIProbe::Press({100, 100});
    UIProbe::MoveTo({200, 200});
    // The down, begin and drag notes are dropped here, leaving only what the cancel causes. The
    // pointer is still on the element, where a plain release would have brought a click and a drop
    // too.
    Heard();
    Input::FeedCancel();
    Loop::Frames(2);
    EXPECT_THAT(Heard(), ElementsAre("Element up", "Element end"));
}

TEST_F(Events, ADragOfAnAncestorTakesThePressOverButATrembleDoesNot) {
    With<Clickable>("Item", {0, 0, 300, 300}, &With<Draggable>("List", {0, 0, 400, 400}));
    // A move of 5 by 5 pixels is too short to start a drag, so Item keeps its press and gets its
    // click.
    UIProbe::Drag({50, 50}, {55, 55}, 1);
    EXPECT_THAT(Heard(), ElementsAre("Item down -1", "Item up", "Item click"));
    // After 100 pixels List begins to drag and Item is told up without a click. The drop also
    // reaches List: the pointer is over Item, which takes no drops, so the climb ends at its
    // parent.
    UIProbe::Drag({50, 50}, {50, 150}, 1);
    EXPECT_THAT(Heard(), ElementsAre("Item down -1", "List begin", "Item up", "List drag", "List drop", "List end"));
}

TEST_F(Events, FingersAreApart) {
    With<Clickable>("A", {0, 0, 100, 100});
    With<Clickable>("B", {200, 0, 100, 100});
    Touch(0, {50, 50}, true);
    Touch(1, {250, 50}, true);
    Touch(2, {600, 600}, true);
    EXPECT_TRUE(EventSystem::IsPointerOverUI(1));
    EXPECT_FALSE(EventSystem::IsPointerOverUI(2));
    Touch(0, {50, 50}, false);
    // Finger 1 pressed B and lifts over A. B hears up but no click, and A hears nothing of a press
    // it never had.
    Touch(1, {50, 50}, false);
    EXPECT_THAT(Heard(), ElementsAre("A down 0", "B down 1", "A up", "A click", "B up"));
    Loop::Frames();
    EXPECT_FALSE(EventSystem::IsPointerOverUI());
}

TEST_F(Events, WhatOneFingerHasClosedTakesNothingFromTheNext) {
    With<Clickable>("Behind", {0, 0, 400, 100});
    auto& panel = With<Image>("Panel", {0, 0, 400, 100});
    const auto addButton = [&](const char* name, float x) {
        auto& button = With<Button>(name, {x, 0, 100, 100}, &panel);
        button.GetObject().AddComponent<Selectable>();
        // The name is captured by value because the listener outlives this call of addButton,
        // while the panel is a reference to an object that outlives the click.
        button.OnClick.Add([&panel, name] {
            heard.push_back(name);
            panel.GetObject().Destroy();
        });
    };
    addButton("A", 0);
    addButton("B", 200);
    Touch(0, {50, 50}, true);
    Touch(1, {250, 50}, true);
    Heard();
    // Both releases and the Enter key wait for the same frame. The click on A destroys the panel
    // and B with it, so B must hear neither up nor click, Behind must not get them in its place,
    // and Enter must submit nothing.
    Input::FeedTouch(0, {50, 50}, false);
    Input::FeedTouch(1, {250, 50}, false);
    Input::FeedKey(Key::Enter, true);
    Loop::Frames();
    EXPECT_THAT(Heard(), ElementsAre("A"));
}

TEST_F(Events, EnterAndExitReachAncestorsOnce) {
    auto& parent = With<Hoverable>("P", {0, 0, 400, 100});
    With<Hoverable>("A", {0, 0, 100, 100}, &parent);
    With<Hoverable>("B", {200, 0, 100, 100}, &parent);
    // At 50 the pointer enters A and its parent P, and 60 changes nothing. At 250 it goes from A
    // to B, still inside P, so P hears nothing. At 500 it leaves B and P together, the child
    // first.
    for (const float x : {50.f, 60.f, 250.f, 500.f}) {
        Input::FeedMouseMove({x, 50});
        Loop::Frames();
    }
    EXPECT_THAT(Heard(), ElementsAre("A enter", "P enter", "A exit", "B enter", "B exit", "P exit"));
}

TEST_F(Events, KeysGoToWhatThePressSelected) {
    With<Selectable>("A", {0, 0, 100, 100});
    With<Selectable>("B", {200, 0, 100, 100});
    UIProbe::Click("A");
    Press(Key::Enter);
    UIProbe::Click("B");
    Press(Key::Escape);
    // A press on empty space clears the selection, which is why B hears deselect and the Enter
    // that follows reaches nobody.
    UIProbe::ClickAt({600, 600});
    Press(Key::Enter);
    EXPECT_THAT(Heard(), ElementsAre("A select", "A submit", "A deselect", "B select", "B cancel", "B deselect"));
}

TEST_F(Events, CastsRunFromFrontToBack) {
    auto& back = With<Image>("Back", {0, 0, 100, 100});
    With<Image>("Child", {0, 0, 100, 100}, &back);
    auto& front = With<CanvasGroup>("Front", {0, 0, 100, 100});
    // An alpha of 0 hides the group but does not take it out of the cast.
    front.SetAlpha(0);
    EXPECT_THAT(NamesAt({70, 10}), ElementsAre("Front", "Child", "Back"));

    // Back and Child now belong to the nested canvas and drop out of the cast until it has a
    // raycaster. With one, the sorting order of 1 puts them ahead of Front. Once the canvas is
    // destroyed they fall back to the outer one, each found once.
    auto& lifted = back.GetObject().AddComponent<Canvas>();
    lifted.SetOverrideSorting(true);
    lifted.SetSortingOrder(1);
    EXPECT_THAT(NamesAt({70, 10}), ElementsAre("Front")) << "a nested canvas has input of its own";
    back.GetObject().AddComponent<CanvasRaycaster>();
    EXPECT_THAT(NamesAt({70, 10}), ElementsAre("Child", "Back", "Front"));
    lifted.DestroyNow();
    EXPECT_THAT(NamesAt({70, 10}), ElementsAre("Front", "Child", "Back"));

    front.SetCatchesRays(false);
    // This switch on the image concerns that image alone, so Child is still hit. The filter added
    // next is different: sitting on Back, it also decides for Child, refusing x = 70 and accepting
    // x = 30.
    back.SetCatchesRays(false);
    EXPECT_THAT(NamesAt({70, 10}), ElementsAre("Child"));
    back.GetObject().AddComponent<LeftHalfOnly>();
    EXPECT_THAT(NamesAt({70, 10}), IsEmpty());
    EXPECT_THAT(NamesAt({30, 10}), ElementsAre("Child"));
}

TEST_F(Events, WhatIsClippedTakesNoTouch) {
    With<Image>("Wide", {0, 0, 300, 100}, &With<RectClip>("Clip", {0, 0, 100, 100}));
    EXPECT_THAT(NamesAt({50, 50}), ElementsAre("Wide", "Clip"));
    EXPECT_THAT(NamesAt({150, 50}), IsEmpty());
    // The middle of Wide is (150, 50), the very point that the clip cuts away, so the probe throws
    // instead of clicking something the user could not touch.
    EXPECT_THROW(UIProbe::Click("Wide"), std::runtime_error);
}

TEST_F(Events, ReachACanvasThroughItsCamera) {
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    // The camera is moved and turned on two axes, so a canvas that did not follow it would miss
    // the expected pixels.
    camera.GetTransform().SetPosition({3, 20, -7});
    camera.GetTransform().SetEulerAngles({60, 30, 0});
    m_Canvas.SetMode(CanvasMode::Camera);
    m_Canvas.SetCamera(&camera);
    With<Clickable>("A", {600, 1100, 100, 100});
    for (const bool orthographic : {false, true}) {
        camera.SetOrthographic(orthographic);
        Loop::Frames();
        EXPECT_THAT(UIProbe::PointOf("A"), IsAt(650, 1150));
        // A spans 600 to 700 across, so these points lie 2 pixels inside and 2 pixels outside its
        // left edge, under both projections.
        EXPECT_THAT(NamesAt({602, 1198}), ElementsAre("A"));
        EXPECT_THAT(NamesAt({598, 1198}), IsEmpty());
    }
}

TEST_F(Events, CollidersOfTheMaskTakeWhatTheUILeaves) {
    SceneObject& eye = SceneObject::Create("Camera");
    eye.AddComponent<Camera>();
    // The mask holds the bit of layer 11 alone. Wall, on layer 8, is the nearest at z = 3, yet it
    // neither takes the click nor hides Tank.
    eye.AddComponent<PhysicsRaycaster>().SetEventMask(1 << 11);
    for (const auto& [name, layer, z] : {std::tuple("Tank", 11, 9), {"Wall", 8, 3}, {"Far", 11, 20}}) {
        SceneObject& object = SceneObject::Create(name);
        object.SetLayer(layer);
        object.GetTransform().SetPosition(Vec3(0, 0, z));
        object.AddComponent<BoxCollider>();
        object.AddComponent<Clickable>();
    }
    UIProbe::ClickAt({360, 640});
    EXPECT_THAT(Heard(), ElementsAre("Tank down -1", "Tank up", "Tank click"));
    With<Image>("Cover", {0, 0, 720, 1280});
    // An image over the whole screen comes before the colliders, and those follow by distance,
    // Tank at 9 and Far at 20.
    EXPECT_THAT(NamesAt({360, 640}), ElementsAre("Cover", "Tank", "Far"));
}

TEST_F(Controls, AButtonClicksOnlyWhileInteractable) {
    auto& group = With<CanvasGroup>("Group", {0, 0, 400, 400});
    auto& button = With<Button>("Ok", {0, 0, 100, 100}, &group);
    // The tint is read inside the listener, which shows that the button has darkened before it
    // tells of the press.
    button.OnPress.Add([&] { heard.push_back(button.TargetGraphic()->Tint().r < 1 ? "press, dark" : "press"); });
    button.OnRelease.Add([] { heard.push_back("release"); });
    const Action click = [] { heard.push_back("click"); };
    button.OnClick.Add(click);
    EXPECT_THAT(UIProbe::Controls(), ElementsAre("Ok"));
    UIProbe::Click("Ok");
    EXPECT_THAT(Heard(), ElementsAre("press, dark", "release", "click"));
    EXPECT_EQ(button.TargetGraphic()->Tint(), Color{});

    group.SetInteractable(false);
    UIProbe::Click("Ok");
    // The group is switched on again so that the second click is stopped by the button's own
    // setting and not by its parent's.
    group.SetInteractable(true);
    button.SetInteractable(false);
    UIProbe::Click("Ok");
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(Controls, AListenerMayDestroyItsButtonOrThrow) {
    LogCapture log;
    auto& button = With<Button>("Ok", {0, 0, 100, 100});
    button.GetObject().AddComponent<Clickable>();
    // The exception ends up in the log, and the other click handler on the same object is still
    // called.
    button.OnClick.Add([] { throw std::runtime_error("broken"); });
    UIProbe::Click("Ok");
    EXPECT_THAT(log.Errors(), ElementsAre(testing::HasSubstr("broken")));
    EXPECT_THAT(Heard(), testing::Contains("Ok click"));

    // The button goes in the middle of its own press. Clickable, on the same object, then hears
    // nothing, not even the down.
    button.OnPress.Add([&] { button.GetObject().DestroyNow(); });
    UIProbe::Click("Ok");
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(Controls, ATemplateBindsEventsToTheMethodsOfItsOwnInstance) {
    // Toggle names its mark and its target by reference inside the template. The click turns Made
    // off, which hides On and passes false to Twin. Twin starts as on, so a binding that missed
    // this instance would leave it on.
    SceneObject& made = Make(R"({ "components": { "RectTransform": {}, "Image": {},
        "Toggle": { "IsOn": true, "OnMark": {"ref": "On"},
                    "OnValueChanged": [ { "target": {"ref": "Twin"}, "method": "SetIsOnSilently" } ] } },
      "children": [ { "name": "On" }, { "name": "Twin", "components": { "RectTransform": {}, "Toggle": { "IsOn": true } } } ] })");
    UIProbe::Click("Made");
    EXPECT_FALSE(made.GetComponent<Toggle>()->IsOn());
    EXPECT_FALSE(made.GetTransform().Find("On")->GetObject().ActiveSelf());
    EXPECT_FALSE(made.GetTransform().Find("Twin")->GetComponent<Toggle>()->IsOn());
}

TEST_F(Controls, ASliderFollowsThePointerWithinItsRange) {
    SceneObject& made = Make(R"({ "components": { "RectTransform": { "SizeDelta": [200, 40] }, "Image": {},
        "Slider": { "Value": 15, "MinValue": 10, "MaxValue": 30, "Fill": {"ref": "Fill"}, "Knob": {"ref": "Knob"} } },
      "children": [ { "name": "Fill", "components": { "RectTransform": { "SizeDelta": [0, 0] } } },
                    { "name": "Knob", "components": { "RectTransform": {} } } ] })");
    Slider& slider = *made.GetComponent<Slider>();
    // The slider is 200 wide around x = 360, so it runs from 260 to 460. The value 15 is a quarter
    // of the way from 10 to 30: the fill is 50 wide and the knob stands at 260 + 50 = 310.
    EXPECT_THAT(RectTransform::Of(made.GetTransform().Find("Fill"))->Size(), IsAt(50, 40));
    EXPECT_THAT(UIProbe::PointOf("Knob"), IsAt(310, 640));

    std::vector<float> values;
    slider.OnValueChanged.Add([&](float value) { values.push_back(value); });
    // The press at the middle gives 20, the first step to x = 530 is past the end and gives 30,
    // and the second changes nothing. SetValue(99) is held at 30 and stays silent, the new maximum
    // pulls the value to 25, and Left takes off a tenth of the range of 15, leaving 23.5.
    UIProbe::Drag({360, 640}, {700, 100}, 2);
    slider.SetValue(99);
    slider.SetMaxValue(25);
    Press(Key::Left);
    EXPECT_THAT(values, ElementsAre(20, 30, 25, 23.5f));
}

} // namespace
