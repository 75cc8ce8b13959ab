/*
 * Checks what canvases hand over for drawing and how much work that costs. The draw list collects
 * the elements for one camera or for none, and Quads reduces it to one placed corner per quad,
 * whose order, position and tint the tests compare. Other tests look at the meshes directly, by
 * area and middle or by single vertices. CountingGraphic and the allocation count show what is not
 * done again in later frames.
 */
#include "engine/ui/Button.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/RectClip.h"
#include "engine/ui/Text.h"
#include "engine/window/Input.h"
#include "tests/engine/ui/UIFixture.h"
#include "tests/support/Allocations.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

// Built and Drawn are counted apart, so a test can tell a new mesh from a new drawing of the old
// one.
struct CountingGraphic : Graphic {
    void BuildMesh(UIMesh& mesh) override {
        ++Built;
        Graphic::BuildMesh(mesh);
    }
    void Draw(Geometry& geometry, Color tint) override {
        ++Drawn;
        Graphic::Draw(geometry, tint);
    }
    int Built = 0, Drawn = 0;
};

class Drawing : public UIFixture {
protected:
    /// The first corner of each drawn quad, in the order of drawing.
    std::vector<Geometry::PackedVertex> Quads(const Camera* camera = nullptr) {
        m_List.Collect(camera);
        std::vector<Geometry::PackedVertex> quads;
        for (const DrawList::Item* item : m_List.Blended()) {
            // Four vertices make a quad. They are local to the item, so ToWorld must be applied
            // before positions from different items can be compared.
            for (std::size_t i = 0; i < item->Flat->Vertices().size(); i += 4) {
                quads.push_back(item->Flat->Vertices()[i]);
                quads.back().Position = item->Placed.ToWorld * Vec4(quads.back().Position, 1);
            }
        }
        return quads;
    }

    /// The area that the mesh covers, and the middle of that area.
    static std::pair<float, Vec2> Covered(const UIMesh& mesh) {
        float area = 0;
        Vec2 moment;
        // Half the length of the cross product is a triangle's area, and weighting each triangle's
        // middle with it gives the middle of the whole.
        for (std::size_t i = 0; i < mesh.Indices.size(); i += 3) {
            const auto corner = [&](std::size_t n) { return mesh.Vertices[mesh.Indices[i + n]].Position; };
            const float part = glm::length(glm::cross(corner(1) - corner(0), corner(2) - corner(0))) / 2;
            area += part;
            moment += part * Vec2(corner(0) + corner(1) + corner(2)) / 3.0f;
        }
        // A fill amount of -1 leaves no area at all, and dividing by it would give no usable
        // middle.
        return {area, area > 0 ? moment / area : moment};
    }

    DrawList m_List;
};

TEST_F(Drawing, FollowsOrderPlaceAndGroupAlpha) {
    auto& outer = With<CanvasGroup>("Outer", {10, 0, 100, 100});
    auto& inner = With<CanvasGroup>("Inner", {5, 0, 10, 10}, &outer);
    With<Image>("Last", {30, 0, 10, 10});
    const auto is = [](int x, int alpha) {
        return testing::Truly([=](const Geometry::PackedVertex& v) { return v.Position.x == x && v.Tint.a == alpha; });
    };
    EXPECT_THAT(Quads(), ElementsAre(is(10, 255), is(15, 255), is(30, 255)));

    outer.SetAlpha(0.5f);
    inner.SetAlpha(0.4f);
    // Alphas multiply down the groups: 0.5 * 0.4 = 0.2, which is 51 of 255.
    EXPECT_THAT(Quads(), ElementsAre(is(10, 128), is(15, 51), is(30, 255)));
    outer.GetTransform().SetAsLastSibling();
    // This places the middle of the group, so with a width of 100 its left side lands at 110 and
    // that of the inner one at 115.
    outer.GetTransform().SetPosition({160, 50, 0});
    EXPECT_THAT(Quads(), ElementsAre(is(30, 255), is(110, 128), is(115, 51)));
    outer.SetAlpha(0);
    EXPECT_THAT(Quads(), ElementsAre(is(30, 255)));
}

TEST_F(Drawing, EachCanvasIsDrawnByItsOwnCamera) {
    Camera &first = SceneObject::Create("A").AddComponent<Camera>(),
           &second = SceneObject::Create("B").AddComponent<Camera>();
    With<Image>("Plain", {0, 0, 10, 10});
    auto& nested = With<Canvas>("Nested", {0, 0, 10, 10});
    const auto counts = [&] { return std::vector{Quads().size(), Quads(&first).size(), Quads(&second).size()}; };
    m_Canvas.SetMode(CanvasMode::Camera);
    // Without a camera such a canvas falls to the pass that has none. The nested canvas follows
    // its parent until it gets a camera of its own.
    EXPECT_THAT(counts(), ElementsAre(2, 0, 0));
    m_Canvas.SetCamera(&first);
    EXPECT_THAT(counts(), ElementsAre(0, 2, 0));
    nested.SetCamera(&second);
    EXPECT_THAT(counts(), ElementsAre(0, 1, 1));

    nested.SetCamera(nullptr);
    m_Canvas.SetMode(CanvasMode::World);
    m_Canvas.SetCamera(nullptr);
    // A World canvas with no camera set is drawn by both cameras; the empty mask takes first out
    // again.
    first.SetCullingMask(0);
    EXPECT_THAT(counts(), ElementsAre(0, 0, 2));
}

TEST_F(Drawing, ClipsNestAndLeaveOutWhatIsHidden) {
    auto& inner = With<RectClip>("Inner", {50, 50, 100, 100}, &With<RectClip>("Outer", {360, 640, 100, 100}));
    With<Image>("Partly", {0, 0, 100, 100}, &inner);
    With<Image>("Hidden", {60, 0, 10, 10}, &inner);
    // Inner starts 50 into Outer, so only 50 of its 100 units are visible each way. Hidden starts
    // at 60 and is left out, so the three elements are Outer, Inner and Partly.
    ASSERT_EQ(m_Canvas.Elements().size(), 3u);
    EXPECT_EQ(m_Canvas.Elements()[2].Clip, (Rect{50, 50, 50, 50}));
}

TEST_F(Drawing, FillsShowTheirShare) {
    struct Case {
        ImageFill Fill;
        float Amount, Area;
        Vec2 Middle;
    };
    auto& image = With<Image>("Bar", {0, 0, 200, 100});
    // The bar reaches from -100 to 100 and from -50 to 50. A quarter from the left is 50 * 100 =
    // 5000 with its middle at x = -75; a clockwise quarter starts at the top and covers the upper
    // right. Amounts beyond 0 and 1 act like the nearer end, and None ignores the amount.
    for (const Case& c : {Case{ImageFill::None, 0.25f, 20000, {0, 0}},
                          {ImageFill::LeftToRight, 0.25f, 5000, {-75, 0}},
                          {ImageFill::RightToLeft, 0.25f, 5000, {75, 0}},
                          {ImageFill::BottomToTop, 0.5f, 10000, {0, -25}},
                          {ImageFill::TopToBottom, 0.5f, 10000, {0, 25}},
                          {ImageFill::Clockwise, 0.25f, 5000, {50, 25}},
                          {ImageFill::CounterClockwise, 0.5f, 10000, {-50, 0}},
                          {ImageFill::Clockwise, 7, 20000, {0, 0}},
                          {ImageFill::LeftToRight, -1, 0, {0, 0}}}) {
        SCOPED_TRACE(testing::Message() << static_cast<int>(c.Fill) << " at " << c.Amount);
        image.SetFill(c.Fill);
        image.SetFillAmount(c.Amount);
        const auto [area, middle] = Covered(image.GetMesh());
        EXPECT_NEAR(area, c.Area, 0.5f);
        EXPECT_THAT(middle, IsAt(c.Middle.x, c.Middle.y));
    }
}

TEST_F(Drawing, SlicesKeepTheirBorderAlsoUnderAFill) {
    auto sprite = std::make_shared<Sprite>(Picture(40, 40));
    sprite->SetBorder({10, 0, 10, 0});
    auto& image = With<Image>("Bar", {0, 0, 200, 40});
    image.SetSprite(sprite);
    const auto cuts = [&] {
        std::vector<Vec2> places;
        // Vertex 2 of each quad lies on its right edge, and u times the width of 40 is the picture
        // column shown there.
        for (std::size_t i = 2; i < image.GetMesh().Vertices.size(); i += 4)
            places.emplace_back(image.GetMesh().Vertices[i].Position.x, image.GetMesh().Vertices[i].Uv.x * 40);
        return places;
    };
    EXPECT_THAT(cuts(), ElementsAre(IsAt(-90, 10), IsAt(90, 30), IsAt(100, 40)));
    image.SetFill(ImageFill::LeftToRight);
    // The bar now ends at x = 0, halfway through the stretched part, so the cut must show column
    // 20, midway between 10 and 30. The left border keeps its width and the right one is gone.
    image.SetFillAmount(0.5f);
    EXPECT_THAT(cuts(), ElementsAre(IsAt(-90, 10), IsAt(0, 20)));
}

TEST_F(Drawing, OnlyWhatChangedIsBuiltAgain) {
    std::vector<CountingGraphic*> graphics;
    for (int i = 0; i < 100; ++i)
        graphics.push_back(&Add("G", {0, 0, 10, 10}).GetObject().AddComponent<CountingGraphic>());
    Quads();
    graphics[0]->SetColor({1, 0, 0, 1});
    graphics[1]->GetRectTransform().SetAnchoredPosition({50, 50});
    EXPECT_EQ(Quads()[0].Tint.g, 0);
    // A new colour costs a new mesh, while a move only places the existing one elsewhere.
    EXPECT_EQ(graphics[0]->Built, 2);
    EXPECT_EQ(graphics[1]->Built, 1);
    EXPECT_EQ(graphics[99]->Drawn, 1);

    m_Canvas.SetMode(CanvasMode::World);
    m_Root.SetPosition({0, 0, 5});
    Quads(&SceneObject::Create("Camera").AddComponent<Camera>());
    EXPECT_EQ(graphics[0]->Drawn, 2) << "a canvas moves as a whole";
}

TEST_F(Drawing, WarmFramesAllocateNothing) {
    auto& line = With<VerticalLayout>("Line", {0, 0, 400, 400});
    auto& button = With<Button>("Ok", {0, 0, 400, 100}, &line);
    Text& text = Add("Text", {0, 0, 100, 100}, &line.GetTransform()).GetObject().AddComponent<Text>();
    text.SetFit(true, true);
    const auto play = [&] {
        for (int i = 0; i < 4; ++i) {
            text.SetText(i % 2 ? "<#FF0000>12</color>" : "21 3");
            button.GetComponent<Image>()->SetAlpha(i % 2 ? 1 : 0.5f);
            UIProbe::ClickAt({50, i % 2 ? 350 : 900});
            m_List.Collect(nullptr);
        }
    };
    // The first run may allocate, the second must not. Text and alpha change in each step, so the
    // measured run includes real changes.
    play();
    EXPECT_EQ(AllocationsOf(play), 0u);
    // The last step is i = 3; its colour tags must not count as part of the shown text.
    EXPECT_THAT(UIProbe::Texts("Line"), ElementsAre("12"));
}

} // namespace
