/*
 * The first group of tests checks how a rect's anchors, pivot, parent and turns decide its place,
 * the second how line, row and grid layouts size and place children. Expected numbers are worked
 * out in canvas units, which equal pixels on the fixture's screen. Layouts act during a frame or
 * in UpdateLayout, so one of these has to run between a change and the reading of positions.
 */
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"
#include "engine/window/Screen.h"
#include "tests/engine/ui/UIFixture.h"
#include "tests/support/LogCapture.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

class Rects : public UIFixture {};
class Layouts : public UIFixture {};

TEST_F(Rects, FollowAnchorsPivotAndTheirParentsSize) {
    RectTransform& parent = Add("Parent", {100, 200, 400, 200});
    RectTransform& child = RectTransform::Create("Child", &parent);
    child.SetAnchors({0.25f, 0}, {0.75f, 0.5f});
    child.SetPivot({0, 1});
    child.SetSizeDelta({-20, 10});
    child.SetAnchoredPosition({5, -7});

    // The anchors span 200 by 100 of the parent's 400 by 200, and the size delta makes that 180 by
    // 110. The pivot is the upper left corner: x = 100 + 100 + 5 = 205 and y = 200 + 100 - 7 =
    // 293.
    EXPECT_THAT(child.Size(), IsAt(180, 110));
    EXPECT_THAT(child.Position(), IsAt(205, 293));
    EXPECT_THAT(child.OffsetMin(), IsAt(5, -17));
    EXPECT_THAT(child.OffsetMax(), IsAt(-15, -7));
    EXPECT_THAT(child.WorldCorners(), ElementsAre(IsAt(205, 183), IsAt(205, 293), IsAt(385, 293), IsAt(385, 183)));

    // The parent now reaches from x = 100 to 900. Half of its 800 less 20 is 380, and the left
    // anchor moves to 100 + 200, which puts the pivot at 305.
    parent.SetOffsetMax({900, 400});
    EXPECT_THAT(child.Size(), IsAt(380, 110));
    EXPECT_THAT(child.Position(), IsAt(305, 293));
}

TEST_F(Rects, KeepAnchoredAndLocalPositionInStep) {
    RectTransform& rect = Add("Rect", {0, 0, 100, 100});
    rect.SetPosition({300, 400, 0});
    EXPECT_THAT(rect.AnchoredPosition(), IsAt(300, 400));

    RectTransform& other = Add("Other", {100, 100, 50, 50});
    // With true the place on screen is kept, so the anchored position becomes (300, 400) less the
    // new parent's corner (100, 100). With false, below, the anchored position is kept and the
    // rect moves on screen.
    rect.SetParent(&other, true);
    EXPECT_THAT(rect.Position(), IsAt(300, 400));
    EXPECT_THAT(rect.AnchoredPosition(), IsAt(200, 300));
    rect.SetParent(&m_Root, false);
    EXPECT_THAT(rect.Position(), IsAt(200, 300));
}

TEST_F(Rects, MeetScreenPointsThroughTurnsAndScales) {
    RectTransform& rect = Add("Rect", {100, 100, 200, 20});
    rect.SetLocalEulerAngles({0, 0, 90});
    rect.SetLocalScale({2, 1, 1});
    // The centre is (200, 110), so the point lies at (-5, 100) from it. Turning back by 90 degrees
    // gives (100, 5), and dividing x by the scale of 2 gives (50, 5).
    EXPECT_THAT(*rect.ScreenToLocal({195, 210}, nullptr), IsAt(50, 5));
    EXPECT_TRUE(rect.Contains({200, 300}, nullptr));
    EXPECT_FALSE(rect.Contains({250, 110}, nullptr));
    // A scale of 0 cannot be undone to find a local point, so even the rect's own centre counts as
    // outside.
    rect.SetLocalScale(Vec3(0));
    EXPECT_FALSE(rect.Contains({200, 110}, nullptr));
}

TEST_F(Rects, BoundsHoldActiveDescendants) {
    RectTransform& space = Add("Space", {0, 0, 200, 200});
    RectTransform& rect = Add("Rect", {100, 100, 50, 50});
    Add("Out", {40, 40, 30, 30}, &rect);
    Add("Off", {-500, 0, 10, 10}, &rect).GetObject().SetActive(false);
    // Measured from the middle of Space, the rect covers 0 to 50 and Out covers 40 to 70, together
    // 0 to 70. Off is inactive and would otherwise stretch the bounds far to the left.
    EXPECT_EQ(rect.BoundsIn(space), (Rect{0, 0, 70, 70}));
}

TEST_F(Rects, AComponentOnAPlainTransformSaysSo) {
    LogCapture log;
    SceneObject::Create("Plain", &m_Root).AddComponent<Image>();
    Loop::Frames();
    EXPECT_THAT(log.Errors(), ElementsAre(testing::HasSubstr("Image on Canvas/Plain needs a RectTransform")));
}

TEST_F(Rects, TheCanvasIsAlways720Wide) {
    RectTransform& corner = Add("Corner", {620, 0, 100, 100});
    Screen::SetSize(1080, 2400);
    Loop::Frames();
    // 1080 / 720 = 1.5, and 2400 / 1.5 = 1600 units of height. Corner ends at 720 by 100 units,
    // which is pixel (1080, 150).
    EXPECT_EQ(m_Canvas.ScaleFactor(), 1.5f);
    EXPECT_THAT(m_Root.Size(), IsAt(720, 1600));
    EXPECT_THAT(corner.WorldCorners()[2], IsAt(1080, 150));
}

TEST_F(Layouts, LinesPlaceActiveChildrenAndFollowChanges) {
    auto& line = With<VerticalLayout>("Line", {0, 0, 300, 500});
    line.SetPadding({10, 20, 30, 40});
    line.SetSpacing(5);
    line.SetAlignment({1, 1});
    RectTransform& own = line.GetRectTransform();
    RectTransform &a = Add("A", {0, 0, 100, 50}, &own), &b = Add("B", {0, 0, 60, 30}, &own);
    RectTransform& free = Add("Free", {1, 2, 3, 4}, &own);
    free.GetObject().AddComponent<IgnoreLayout>();
    Loop::Frames();
    // Children are stacked from the upper right, inside a padding of 30 at the right and 40 at the
    // top. A lies at 300 - 30 - 100 = 170 and 500 - 40 - 50 = 410, B at 210 and 410 - 5 - 30 =
    // 375. Free ignores the layout and stays put.
    EXPECT_THAT(LowerLeft(a), IsAt(170, 410));
    EXPECT_THAT(LowerLeft(b), IsAt(210, 375));
    EXPECT_THAT(LowerLeft(free), IsAt(1, 2));

    a.SetSizeDelta({100, 150});
    Loop::Frames();
    EXPECT_THAT(LowerLeft(b), IsAt(210, 275));
    a.GetObject().SetActive(false);
    Loop::Frames();
    // An inactive child takes up neither height nor spacing: 500 - 40 - 30 = 430.
    EXPECT_THAT(LowerLeft(b), IsAt(210, 430));
}

TEST_F(Layouts, SizesTravelDownAndUpInOnePass) {
    SceneObject& outer = Make(R"({ "components": {
        "RectTransform": { "SizeDelta": [220, 0] }, "VerticalLayout": { "StretchChildren": true, "FitHeight": true } },
      "children": [
        { "name": "Grid", "components": { "RectTransform": {},
            "GridLayout": { "CellSize": [100, 40], "Spacing": [20, 10], "FitHeight": true } },
          "children": [ { "components": { "RectTransform": {} } }, { "components": { "RectTransform": {} } },
                        { "name": "Third", "components": { "RectTransform": {} } } ] },
        { "name": "Note", "components": { "RectTransform": {},
            "Text": { "Text": "a text that needs more than one line", "FitHeight": true } } } ] })");
    // A single pass has to be enough. The width of 220 goes down first and gives the grid two
    // columns, 100 + 20 + 100. Heights then come back up: two rows make 40 + 10 + 40 = 90, and the
    // wrapped text adds its own.
    UIComponent::UpdateLayout();

    const auto rectOf = [&](std::string_view path) { return RectTransform::Of(outer.GetTransform().Find(path)); };
    Text& note = *rectOf("Note")->GetComponent<Text>();
    EXPECT_GT(note.Layout().LineCount(), 1);
    EXPECT_THAT(rectOf("Grid")->Size(), IsAt(220, 90));
    EXPECT_THAT(LowerLeft(*rectOf("Grid/Third")) - LowerLeft(*rectOf("Grid")), IsAt(0, 0));
    EXPECT_THAT(rectOf("")->Size(), IsAt(220, 90 + note.Layout().Size().y));
}

TEST_F(Layouts, ARowCentresItsChildrenOrFitsThem) {
    auto& row = With<HorizontalLayout>("Row", {0, 0, 400, 100});
    row.SetAlignment({0.5f, 0.5f});
    row.SetSpacing(20);
    RectTransform& first = Add("A", {0, 0, 100, 40}, &row.GetTransform());
    Add("B", {0, 0, 80, 60}, &row.GetTransform());
    Loop::Frames();
    // The children need 100 + 20 + 80 = 200 of 400, so the row starts at 100, and A, 40 high, sits
    // at (100 - 40) / 2 = 30. Fitted, the row shrinks to that 200 and to its tallest child, 60.
    EXPECT_THAT(LowerLeft(first), IsAt(100, 30));
    row.SetFit(true, true);
    Loop::Frames();
    EXPECT_THAT(row.GetRectTransform().Size(), IsAt(200, 60));
}

} // namespace
