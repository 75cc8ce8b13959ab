/*
 * Tests widgets by feeding them mouse, touch, wheel and key input and then reading their
 * callbacks, meshes, positions or the rendered picture. The first group covers the event trigger,
 * the zooming scroll view, the circular image and the guide's mask, each on its own. The second
 * joins a controller, a panel and marked targets into a guide that leads from step to step. Input
 * takes effect as frames run, so feeding and Loop::Frames alternate. Screen positions count from
 * the lower left corner of a 720 by 1280 screen, while mesh positions count from the middle of the
 * widget.
 */
#include "engine/render/Display.h"
#include "engine/ui/Button.h"
#include "engine/window/Input.h"
#include "framework/FrameworkTypes.h"
#include "framework/core/InjectorFactory.h"
#include "framework/ui/CircleImage.h"
#include "framework/ui/GuideController.h"
#include "framework/ui/GuidePanel.h"
#include "framework/ui/TouchEventTrigger.h"
#include "framework/ui/TouchScrollRect.h"
#include "tests/engine/ui/UIFixture.h"
#include "tests/support/LogCapture.h"

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;

namespace {

class Widgets : public UIFixture {};

TEST_F(Widgets, ATriggerHandsItsObjectToTheCallbacksThatAreSet) {
    SceneObject& object = With<Image>("Item", {0, 0, 200, 200}).GetObject();
    TouchEventTrigger& trigger = TouchEventTrigger::Get(object);
    // Asking twice must give the same trigger, or callbacks could end up on one that another
    // caller never sees.
    EXPECT_EQ(&TouchEventTrigger::Get(object), &trigger);
    UIProbe::Click("Item");
    // With no callback set, the click passes through without trouble and no event data is kept.
    EXPECT_FALSE(trigger.onEventData);
    UIProbe::ClickAt({500, 500});

    std::vector<std::string> heard;
    for (const char* name : {"onEnter", "onSelect", "onDown", "onBeginDrag", "onUp", "onClick", "onDrop", "onEndDrag",
                             "onScroll", "onMove", "onCancel", "onExit", "onDeselect"}) {
        const TouchEventTrigger::VoidDelegate note = [&, name](SceneObject* go) {
            heard.push_back(go == &object ? name : "?");
        };
        // Sets each callback through its described field, so the test also covers the names under
        // which scripts or prefabs would find them.
        trigger.GetType().FindField(name)->Set(static_cast<Object*>(&trigger), ToValue(note));
    }
    // One drag within the same object covers everything from onEnter to onEndDrag. It starts and
    // ends on the item, so it counts as a click and a drop as well.
    UIProbe::Drag({50, 50}, {150, 50});
    Input::FeedWheel({0, 1});
    Input::FeedKey(Key::Left, true);
    Input::FeedKey(Key::Escape, true);
    Loop::Frames();
    // A click elsewhere takes both the pointer and the selection away, which gives onExit and
    // onDeselect.
    UIProbe::ClickAt({500, 500});
    EXPECT_THAT(heard, ElementsAre("onEnter", "onSelect", "onDown", "onBeginDrag", "onUp", "onClick", "onDrop",
                                   "onEndDrag", "onScroll", "onMove", "onCancel", "onExit", "onDeselect"));
    EXPECT_THAT(trigger.onEventData->Position, IsAt(150, 50));
}

TEST_F(Widgets, APinchZoomsWithinItsBoundsAndOneFingerGoesOnWithoutAJump) {
    auto& view = With<TouchScrollRect>("Map", {0, 0, 720, 1280});
    RectTransform& content = Add("Content", {0, 0, 720, 1280}, &view.GetTransform());
    view.SetContent(&content);
    // Free ends and no inertia leave the finger as the one thing that moves the content, so its
    // position can be checked exactly.
    view.SetEnds(ScrollEnds::Free);
    view.SetInertia(false);
    const auto touch = [](int finger, float y, bool down = true) {
        Input::FeedTouch(finger, {100, y}, down);
        Loop::Frames();
    };
    const float start = content.AnchoredPosition().y;
    touch(0, 100);
    touch(1, 500);
    // Each 100 pixels of change in the fingers' distance adds 0.2. From 400 apart, moving to 600
    // gives 500 and 1.2; 1200 would go beyond the upper bound of 1.5, and 110 below the lower
    // bound of 0.4. From there another 100 gives 0.6.
    for (const auto& [y, scale] : {std::pair(600.f, 1.2f), {1200, 1.5f}, {110, 0.4f}, {210, 0.6f}}) {
        touch(1, y);
        EXPECT_NEAR(content.LocalScale().x, scale, 1e-5f);
    }
    // A negative curScale makes the next pinch leave the content's scale alone, although the
    // fingers move far apart.
    view.curScale = -1;
    touch(1, 900);
    EXPECT_NEAR(content.LocalScale().x, 0.6f, 1e-5f);

    touch(0, 100, false);
    // The first move after the other finger lifts becomes the new starting point, so the content
    // stays put; the next one, from 910 to 940, moves it by 30.
    touch(1, 910);
    EXPECT_EQ(content.AnchoredPosition().y, start);
    touch(1, 940);
    EXPECT_NEAR(content.AnchoredPosition().y, start + 30, 0.01f);
}

TEST_F(Widgets, ACircleImageIsAFanOfHalfItsWidth) {
    auto& circle = Add("Face", {0, 0, 200, 400}).GetObject().AddComponent<CircleImage>();
    circle.SetSprite(std::make_shared<Sprite>(Picture(4, 4)));
    // Taken in degrees: 90 puts the first rim vertex straight above the centre.
    circle.beginRadian = 90;
    const UIMesh& mesh = circle.GetMesh();
    // One centre and 101 rim vertices for 100 triangles of three indices. The last rim vertex
    // repeats the first to close the circle.
    ASSERT_EQ(mesh.Vertices.size(), 102u);
    EXPECT_EQ(circle.circleVertexCount, 102);
    EXPECT_EQ(mesh.Indices.size(), 300u);
    EXPECT_THAT(std::span(mesh.Indices).last(3), ElementsAre(100, 0, 101));
    EXPECT_THAT(mesh.Vertices[1].Position, IsAt(0, 100));
    // The radius is half the width, 100, even though the image is 400 high. So the top of the
    // circle lies a quarter of the height above the middle, at 0.75.
    EXPECT_THAT(mesh.Vertices[1].Uv, IsAt(0.5, 0.75));
    // A quarter of the 100 segments further on the rim is at the far left, so the fan runs
    // counterclockwise.
    EXPECT_THAT(mesh.Vertices[26].Uv, IsAt(0, 0.5));
    EXPECT_THAT(mesh.Vertices[101].Position, IsAt(0, 100));
}

// Counts how often the mesh is really built, since GetMesh can return a stored one.
struct CountingMask : GuideMask {
    void BuildMesh(UIMesh& mesh) override {
        ++Built;
        GuideMask::BuildMesh(mesh);
    }
    int Built = 0;
};

TEST_F(Widgets, AGuideMaskFramesItsTargetAndLetsOnlyItBeTouched) {
    RectTransform& target = With<Button>("Target", {400, 700, 100, 50}).GetRectTransform();
    auto& mask = Add("Mask", {0, 0, 720, 1280}).GetObject().AddComponent<CountingMask>();
    EXPECT_EQ(mask.GetMesh().Vertices.size(), 4u);
    // Without a target the mask is a plain full-screen quad that catches every touch, so the
    // button below cannot be reached.
    EXPECT_THROW(UIProbe::Click("Target"), std::runtime_error);

    // Setting the same target again must not rebuild: one build came from the check above and one
    // from the first pass.
    for (int i = 0; i < 2; ++i) {
        mask.SetTarget(&target);
        mask.GetMesh();
    }
    EXPECT_EQ(mask.Built, 2);
    std::vector<Vec3> corners;
    std::ranges::transform(mask.GetMesh().Vertices, std::back_inserter(corners), &Vertex::Position);
    // The outer corners come first, then the target's. With the middle at 360, 640, the target's
    // left edge at 400 becomes 40 and its lower edge at 700 becomes 60.
    EXPECT_THAT(corners, ElementsAre(IsAt(-360, 640), IsAt(360, 640), IsAt(360, -640), IsAt(-360, -640), IsAt(40, 110),
                                     IsAt(140, 110), IsAt(140, 60), IsAt(40, 60)));
    EXPECT_NO_THROW(UIProbe::Click("Target"));
    // One pixel left of the target the mask takes the touch itself.
    EXPECT_TRUE(mask.TakesTouch({399, 720}, nullptr));

    mask.SetTarget(nullptr);
    EXPECT_EQ(mask.GetMesh().Vertices.size(), 4u);
}

class Guide : public UIFixture {
protected:
    // The panel in AddPanel is written as JSON, so its component types have to be registered
    // first.
    Guide() { RegisterFrameworkTypes(); }

    template <class T = Button>
    T& AddTarget(std::string name, int id, float middleY) {
        T& target = With<T>(std::move(name), {100, middleY - 30, 200, 60});
        target.GetObject().template AddComponent<GuideItemCollector>().guideId = id;
        return target;
    }

    GuidePanel& AddPanel() {
        auto& panel = *Make(R"({ "components": { "RectTransform": {}, "RectMask": {},
            "GuidePanel": { "maskImage": {"ref": "Mask"}, "displayText": {"ref": "Box"},
                            "displayMsgTransform": {"ref": "Box"}, "dependOns": [{"ref": "Hand"}] } },
          "children": [ { "name": "Mask", "components": { "RectTransform": { "SizeDelta": [720, 1280] }, "Image": {}, "MaskFilter": {} } },
                        { "name": "Box", "components": { "RectTransform": { "SizeDelta": [400, 100] }, "Text": {} } },
                        { "name": "Hand" } ] })")
                           .GetComponent<GuidePanel>();
        panel.maskImage->SetMaterial(std::make_shared<Material>(Shader::RectMask));
        // Just steps 1 and 2 have data; tests use other ids to ask for a step without any.
        for (const int id : {1, 2}) {
            panel.datas.push_back(std::make_shared<GuideConfig_SO>());
            panel.datas.back()->id = id;
            panel.datas.back()->desText = "step " + std::to_string(id);
        }
        return panel;
    }

    GuideController& m_Controller = *InjectorFactory::ToSingleton<GuideController>();
    LogCapture m_Log;
};

TEST_F(Guide, ShowsItsFirstStepByItselfAndMovesItsHoleAndListener) {
    Button &high = AddTarget("High", 1, 1000), &middle = AddTarget("Middle", 2, 640);
    // Carries the same id as High but comes later; the hole must stay on High.
    AddTarget("Twin", 1, 100);
    GuidePanel& panel = AddPanel();
    // The panel waits before showing its first step: after 25 frames nothing is shown, ten frames
    // later step 1 is.
    Loop::Frames(25);
    EXPECT_EQ(panel.currentId, 0);
    Loop::Frames(10);
    EXPECT_THAT(UIProbe::Texts(), ElementsAre("step 1"));
    // The box keeps 120 from the target's middle: below High, at 1000 - 120, and above Middle, at
    // 640 + 120.
    EXPECT_THAT(UIProbe::PointOf("Box"), IsAt(360, 880));
    const Material& mask = *panel.maskImage->GetMaterial();
    // The hole is given relative to the screen's middle, 200 - 360 and 1000 - 640, and its size as
    // half the target's, 100 and 30.
    EXPECT_THAT(mask.GetVector("_Center"), IsAt(-160, 360));
    EXPECT_THAT(Vec2(mask.GetFloat("_SliderX"), mask.GetFloat("_SliderY")), IsAt(100, 30));

    EXPECT_THROW(UIProbe::Click("Middle"), std::runtime_error);
    UIProbe::Click("High");
    EXPECT_FALSE(panel.dependOns[0]->ActiveSelf());
    // A marker: if showing the current step again filled in the text anew, this would be
    // overwritten.
    panel.displayText->SetText("changed");
    m_Controller.ShowGuide(1);
    EXPECT_THAT(UIProbe::Texts(), ElementsAre("changed"));

    m_Controller.ShowGuide(2);
    EXPECT_THAT(UIProbe::PointOf("Box"), IsAt(360, 760));
    // The listener moves along with the hole; left behind, it would let the old button go on
    // driving the guide.
    EXPECT_TRUE(high.OnClick.IsEmpty());
    EXPECT_EQ(middle.OnClick.Count(), 1u);

    // A step without data ends the guide, which hides the panel and takes the listener off the
    // last button.
    m_Controller.ShowGuide(9);
    EXPECT_EQ(panel.currentId, 0);
    EXPECT_FALSE(panel.GetObject().ActiveSelf());
    EXPECT_TRUE(middle.OnClick.IsEmpty());
}

TEST_F(Guide, TheHoleInThePictureLiesOverTheTarget) {
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    // White behind a black mask makes the hole readable: red is 255 where the picture shows
    // through and 0 where it is covered.
    camera.SetBackground({1, 1, 1, 1});
    m_Canvas.SetMode(CanvasMode::Camera);
    m_Canvas.SetCamera(&camera);
    AddTarget("Target", 1, 1000);
    AddPanel().maskImage->SetColor({0, 0, 0, 1});
    Loop::Frames(40);

    const Picture picture = Display(Display::Kind::OffScreen).Capture();
    // The target spans x 100 to 300 and y 970 to 1030. The first three points lie inside it, the
    // last two 15 pixels beyond its left and lower edges.
    for (const auto& [x, y, red] :
         {std::tuple(110, 1000, 255), {290, 1000, 255}, {200, 1020, 255}, {85, 1000, 0}, {200, 955, 0}})
        EXPECT_EQ(picture.At(x, y).r, red) << "at " << x << ", " << y;
}

TEST_F(Guide, DoesWithoutAPanelAButtonOrAText) {
    AddTarget("Early", 1, 100);
    Loop::Frames();
    // No panel exists yet, so the request has nobody to show it and must pass without an error.
    m_Controller.ShowGuide(1);

    // Has neither a button to listen to nor data with a text, yet the hole can still be placed on
    // it.
    AddTarget<Image>("Picture", 3, 100);
    GuidePanel& panel = AddPanel();
    Loop::Frames();
    m_Controller.ShowGuide(3);
    EXPECT_EQ(panel.targetOne->GetObject().Name(), "Picture");
    m_Controller.ShowGuide(1);
    EXPECT_EQ(panel.currentId, 0);
    EXPECT_THAT(m_Log.Errors(), testing::IsEmpty());
}

} // namespace
