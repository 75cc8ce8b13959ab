/*
 * Scroll views and lists are dragged, flung, wheeled and set by code, and the content's position
 * is compared with what the listeners hear. MakeView builds the same small tree for either kind of
 * view. For lists, Source supplies the entries from two templates, so the tests can count how many
 * cells are made, reused or left out. Motion after a release takes place in the frames a test
 * runs.
 */
#include "engine/core/Time.h"
#include "engine/ui/ListView.h"
#include "engine/ui/RectClip.h"
#include "engine/ui/Text.h"
#include "engine/window/Input.h"
#include "tests/engine/ui/UIFixture.h"
#include "tests/support/Allocations.h"
#include "tests/support/LogCapture.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

/// A view of 300 × 400 at the screen's origin, with content 1000 high.
class Scrolling : public UIFixture {
protected:
    template <class T>
    T& MakeView() {
        RectTransform& root = Add("View", {0, 0, 300, 400});
        auto& viewport = With<RectClip>("Viewport", {0, 0, 300, 400}, &root);
        RectTransform& content = Add("Content", {}, &viewport.GetTransform());
        // The content hangs from the viewport's upper edge and is as wide as the viewport. Its
        // anchored y is therefore the distance scrolled, from 0 at the top to 1000 - 400 = 600 at
        // the bottom.
        content.SetAnchors({0, 1}, {1, 1});
        content.SetPivot({0.5f, 1});
        content.SetSizeDelta({0, 1000});
        // The view comes last because it is not handed its content: the tree it works on has to be
        // there already.
        return root.GetObject().AddComponent<T>();
    }
};

TEST_F(Scrolling, ADragMovesAlongItsAxisAndGlidesOnEvenWhilePaused) {
    auto& view = MakeView<ScrollView>();
    Time::SetTimeScale(0);
    Vec2 told;
    view.OnValueChanged.Add([&](Vec2 position) { told = position; });
    EXPECT_EQ(view.VerticalNormalizedPosition(), 1);

    UIProbe::Drag({100, 100}, {200, 220}, 12);
    const float released = view.Content()->AnchoredPosition().y;
    // The pointer moves 120 up in steps of 10. The tolerance of 12 leaves room for the step that
    // starts the drag.
    EXPECT_NEAR(released, 120, 12);
    Loop::Frames(400);
    EXPECT_EQ(view.Content()->AnchoredPosition().x, 0);
    EXPECT_GT(view.Content()->AnchoredPosition().y, released + 100);
    EXPECT_THAT(view.Velocity(), IsAt(0, 0));
    // The last position told has to match where the glide ended: 1 is the top, 0 the bottom, over
    // a range of 600.
    EXPECT_FLOAT_EQ(told.y, 1 - view.Content()->AnchoredPosition().y / 600);
}

TEST_F(Scrolling, OfTwoFingersOnlyTheLaterMovesTheContent) {
    auto& view = MakeView<ScrollView>();
    const auto touch = [&](int finger, float y, bool down = true) {
        Input::FeedTouch(finger, {100, y}, down);
        Loop::Frames();
        return view.Content()->AnchoredPosition().y;
    };
    touch(0, 300);
    touch(0, 320);
    touch(1, 50);
    touch(1, 70);
    // The steps that start the two drags move nothing, and finger 0 no longer counts once finger 1
    // has begun. After finger 0 lifts, finger 1 goes from 70 to 100 and moves the content by
    // exactly that 30.
    EXPECT_NEAR(touch(0, 330), 0, 0.01f);
    touch(0, 330, false);
    EXPECT_NEAR(touch(1, 100), 30, 0.01f);
}

TEST_F(Scrolling, TheEndsResistAndSpringBackOrHold) {
    auto& view = MakeView<ScrollView>();
    UIProbe::Drag({100, 390}, {100, 90});
    // Pulling 300 pixels past the top moves the content by less than half of that, and the frames
    // that follow bring it back to 0.
    EXPECT_THAT(view.Content()->AnchoredPosition().y, testing::AllOf(testing::Lt(-30), testing::Gt(-150)));
    Loop::Frames(60);
    EXPECT_THAT(view.Content()->AnchoredPosition(), IsAt(0, 0));

    view.SetEnds(ScrollEnds::Clamped);
    UIProbe::Drag({100, 10}, {100, 1200});
    EXPECT_THAT(view.Content()->AnchoredPosition(), IsAt(0, 600));
    EXPECT_THAT(view.Velocity(), IsAt(0, 0));
}

TEST_F(Scrolling, PositionAndWheelMoveTheContent) {
    auto& view = MakeView<ScrollView>();
    view.SetVerticalNormalizedPosition(0.25f);
    EXPECT_THAT(view.Content()->AnchoredPosition(), IsAt(0, 450));
    Input::FeedMouseMove({100, 100});
    // The position 0.25 stands for (1 - 0.25) * 600 = 450. One notch up takes off 80, giving 370,
    // and 50 notches down would go far past the end, so they stop at 600.
    for (const auto& [notches, expected] : {std::pair(1, 370), {-50, 600}}) {
        Input::FeedWheel(Vec2(0, notches));
        Loop::Frames();
        EXPECT_THAT(view.Content()->AnchoredPosition(), IsAt(0, expected));
    }

    view.Content()->SetSizeDelta({0, 100});
    Loop::Frames(60);
    EXPECT_THAT(view.Content()->AnchoredPosition(), IsAt(0, 0)) << "content that fits rests at its pivot's side";
}

struct CountingCell : ListCell {
    void RefreshCellView() override { ++Refreshes; }
    int Refreshes = 0;
};

/// Entries 100 and 200 high in turn, each size with a template of its own.
struct Source : Object, ListSource {
    Source() {
        for (ListCell*& cell : Templates) {
            SceneObject& object = RectTransform::Create("Cell").GetObject();
            object.AddComponent<Text>();
            cell = &object.AddComponent<CountingCell>();
        }
    }
    int GetNumberOfCells(ListView&) override { return Count; }
    float GetCellViewSize(ListView&, int index) override { return index % 2 ? 200 : 100; }
    ListCell* GetCellView(ListView& list, int index, int) override {
        // The cell may have shown another entry before, so its text is set each time. The broken
        // entry throws after a cell was taken, and that cell must not stay in sight.
        ListCell& cell = list.GetCellView(*Templates[index % 2]);
        if (index == Broken)
            throw std::runtime_error("broken entry");
        cell.GetComponent<Text>()->SetText(std::to_string(index));
        return &cell;
    }

    ListCell* Templates[2];
    int Count = 1000;
    int Broken = -1;
};

TEST_F(Scrolling, AListHasCellsOnlyForWhatIsInSight) {
    auto& list = MakeView<ListView>();
    Source source;
    int made = 0, reused = 0;
    float told = 0;
    list.CellMade = [&](ListView&, ListCell&) { ++made; };
    list.CellReused = [&](ListView&, ListCell&) { ++reused; };
    list.Scrolled = [&](ListView&, Vec2, float position) { told = position; };
    list.SetSource(&source);
    Loop::Frames();
    EXPECT_THAT(UIProbe::Texts(), ElementsAre("0", "1", "2"));
    // Half of the 1000 entries are 100 high and half 200. The first three, 100 + 200 + 100, fill
    // the 400 of the view exactly.
    EXPECT_EQ(list.Content()->Size().y, 150000);

    list.JumpToDataIndex(501);
    Loop::Frames();
    EXPECT_THAT(UIProbe::Texts(), testing::UnorderedElementsAre("501", "502", "503"));
    EXPECT_THAT(RectTransform::Of(&list.GetCellViewAtDataIndex(502)->GetTransform())->WorldCorners(),
                ElementsAre(IsAt(0, 100), IsAt(0, 200), IsAt(300, 200), IsAt(300, 100)));
    // The first screen made two low cells and one high one. Entries 501 to 503 need two high and
    // one low: one of each is reused and one high cell is new, which makes 4 made and 2 reused.
    EXPECT_EQ(std::pair(made, reused), std::pair(4, 2));
    // Before entry 501 lie 251 low and 250 high ones: 25100 + 50000 = 75100.
    EXPECT_EQ(told, 75100);

    list.RefreshActiveCellViews();
    EXPECT_EQ(static_cast<CountingCell*>(list.GetCellViewAtDataIndex(503))->Refreshes, 1);

    list.SetVelocity({0, -3000});
    // The first 20 frames let the list settle. After that, scrolling must not allocate, nor make a
    // fifth cell, since a view of 400 never touches more than two entries of each height.
    Loop::Frames(20);
    EXPECT_EQ(AllocationsOf([] { Loop::Frames(40); }), 0u);
    EXPECT_LT(list.ScrollPosition(), 74000);
    EXPECT_EQ(made, 4);

    source.Count = 4;
    // Four entries are 600 high, so the kept position is pulled back to 600 - 400 = 200. Entry 0
    // ends at 100 and is out of sight.
    list.ReloadDataInPlace();
    EXPECT_THAT(UIProbe::Texts(), testing::UnorderedElementsAre("1", "2", "3"));
    source.Count = 0;
    list.ReloadData();
    EXPECT_THAT(UIProbe::Texts(), testing::IsEmpty());
}

TEST_F(Scrolling, AListKeepsAPositionWrittenBeforeItsEntriesWereLoaded) {
    auto& list = MakeView<ListView>();
    Source source;
    list.SetSource(&source);
    // The entries are not loaded until the frame runs, so this position has to wait for them.
    // Setting a source again afterwards starts from 0.
    list.SetScrollPosition(3000);
    Loop::Frames();
    EXPECT_EQ(list.ScrollPosition(), 3000);

    list.SetSource(&source);
    Loop::Frames();
    EXPECT_EQ(list.ScrollPosition(), 0);
    // Comparisons with NaN are false, so it could slip past a check against the limits. Both ways
    // of setting a position have to leave it at 0.
    list.ReloadData(std::nanf(""));
    list.SetVerticalNormalizedPosition(std::nanf(""));
    EXPECT_EQ(list.ScrollPosition(), 0);
}

TEST_F(Scrolling, AListOutlivesABrokenEntryAndItsSource) {
    LogCapture log;
    auto& list = MakeView<ListView>();
    {
        Source source;
        source.Broken = 1;
        list.SetSource(&source);
        Loop::Frames(3);
        EXPECT_THAT(UIProbe::Texts(), ElementsAre("0", "2"));
        // Three frames ran, yet there is one error: a broken entry is not asked for again in each
        // frame.
        EXPECT_EQ(log.Errors().size(), 1u);
    }
    // The source went out of scope with the block above. The list has to notice this and count no
    // entries rather than call it.
    list.SetScrollPosition(5000);
    list.ReloadData();
    EXPECT_EQ(list.NumberOfCells(), 0);
    EXPECT_THAT(UIProbe::Texts(), testing::IsEmpty());
}

} // namespace
