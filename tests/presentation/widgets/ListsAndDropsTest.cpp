/*
 * Tests the scrolling widgets (paged views and lists that reuse their items) and the drag-and-drop
 * manager. The Lists fixture builds a scroll view with viewport and content, moves the content
 * directly and lets frames run so that the widgets can react. The Drops fixture builds a manager
 * with three panels and three objects, drags them with simulated pointers and reads the result
 * from positions and from the manager's ids. Building it again stands for a restart, which shows
 * what was saved.
 */
#include "engine/prefs/Preferences.h"
#include "presentation/widgets/DragDrop.h"
#include "presentation/widgets/PageView.h"
#include "presentation/widgets/RecyclingLists.h"
#include "tests/engine/ui/UIFixture.h"
#include "tests/support/LogCapture.h"

#include <set>

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Lists : public UIFixture {
protected:
    Lists() {
        // With pivots and anchors at the top left, the content's anchored y equals the distance
        // scrolled down, and a negative x the distance scrolled to the right.
        m_Viewport.SetPivot({0, 1});
        m_Viewport.Stretch();
        m_Content.SetAnchors({0, 1}, {0, 1});
        m_Content.SetPivot({0, 1});
        m_Content.SetAnchoredPosition({0, 0});
        m_Scroll.SetViewport(&m_Viewport);
        m_Scroll.SetContent(&m_Content);
        // Placed under the viewport and not the content, so it is not among the content's children
        // that the tests count.
        Add("item", {0, 0, 100, 100}, &m_Viewport);
    }

    PageView& Pages(int count) {
        m_Scroll.SetHorizontal(true);
        m_Content.SetSizeDelta(Vec2(400 * count, 300));
        // Creates one page more than asked for and leaves it inactive; the page view must not
        // count it. Three pages of 400 in a view of 400 then lie at the normalized positions 0,
        // 0.5 and 1.
        for (int i = 0; i <= count; ++i)
            Add("Page", {}, &m_Content).GetObject().SetActive(i < count);
        auto& pages = m_Scroll.GetObject().AddComponent<PageView>();
        pages.InitPage();
        return pages;
    }
    float Position() const { return m_Scroll.HorizontalNormalizedPosition(); }

    /// In ascending order.
    std::multiset<int> ShownEntries() const {
        // Items are named after their index. A multiset keeps duplicates, so an index shown by two
        // items at once makes the comparison fail.
        std::multiset<int> entries;
        for (const Transform* item : m_Content.Children())
            if (item->GetObject().ActiveSelf())
                entries.insert(std::stoi(item->GetObject().Name()));
        return entries;
    }
    void ScrollTo(float y) {
        m_Content.SetAnchoredPosition({0, y});
        Loop::Frames();
    }

    LogCapture m_Log;
    // These references depend on their order: members are initialised as declared, and each one
    // here is the parent of the next.
    ScrollView& m_Scroll = With<ScrollView>("Scroll", {0, 0, 400, 300});
    RectTransform& m_Viewport = Add("Viewport", {}, &m_Scroll.GetTransform());
    RectTransform& m_Content = Add("Content", {}, &m_Viewport);
};

TEST_F(Lists, AReleaseGlidesToTheNearestPageWithThePushOfTheSwipe) {
    PageView& pages = Pages(3);
    int arrivals = 0;
    pages.PageViewStatusListener = [&](PageViewStatus status) { arrivals += status == PageViewStatus::Arrived; };
    // Pages lie at 0, 0.5 and 1. From 0.1 the nearest is page 0, but the strong swipe carries the
    // view on to page 1. From 0.2 the weak swipe changes nothing and page 0 wins, 0.2 away against
    // 0.3. From 0.8 page 2 is the nearest without any swipe.
    for (const auto& [from, swipe, page] : {std::tuple{0.1f, -900.0f, 1}, {0.2f, -1.0f, 0}, {0.8f, 0.0f, 2}}) {
        PointerEvent event;
        pages.OnBeginDrag(event);
        m_Scroll.SetHorizontalNormalizedPosition(from);
        event.Delta.x = swipe;
        pages.OnEndDrag(event);
        Loop::Frames(200);
        EXPECT_EQ(pages.GetPageIndex(), page);
        EXPECT_NEAR(Position(), static_cast<float>(page) / 2, 1e-5f);
        EXPECT_FALSE(pages.IsMoving());
    }
    EXPECT_EQ(arrivals, 3);
}

TEST_F(Lists, TurningSkipsFarPagesAndRefusesMissingOnes) {
    PageView& pages = Pages(4);
    std::vector<int> changes;
    pages.OnPageChanged = [&](int page) { changes.push_back(page); };
    pages.m_ScrollMode = ScrollMode::Nearest;
    pages.NextPage();
    pages.TurnToPage(3);
    // Four pages lie at 0, 1/3, 2/3 and 1. The turn to page 3 jumps at once to its neighbour at
    // 2/3 and glides just the last stretch.
    EXPECT_NEAR(Position(), 2 / 3.0f, 0.03f);
    // Called right after the turn to the last page, this logs nothing, unlike the two turns to
    // missing pages that follow.
    pages.NextPage();
    pages.TurnToPage(4);
    pages.TurnToPage(-1);
    pages.ScrollToFirstPage();
    Loop::Frames(200);
    EXPECT_NEAR(Position(), 0, 1e-5f);
    EXPECT_THAT(changes, ElementsAre(0, 3));
    EXPECT_THAT(m_Log.Errors(), ElementsAre("Page not exist!!! 4", "Page not exist!!! -1"));
}

TEST_F(Lists, ItemsFollowTheViewBothWays) {
    auto& list = m_Scroll.GetObject().AddComponent<UIVertical>();
    int fills = 0;
    list.Init(100, 100, 1, 3);
    list.InitList(100, [&](Transform*, int) { ++fills; });
    // Filling is spread over frames: one item exists right after InitList, and the frames below
    // bring the rest.
    EXPECT_EQ(fills, 1);
    Loop::Frames(3);
    // The view is three rows high and the list keeps two more, so five items serve all 100
    // entries.
    EXPECT_THAT(ShownEntries(), ElementsAre(0, 1, 2, 3, 4));
    ScrollTo(1050);
    // 1050 / 100 puts row 10 at the top edge, half scrolled out, so the five items now show 10 to
    // 14.
    EXPECT_THAT(ShownEntries(), ElementsAre(10, 11, 12, 13, 14));
    ScrollTo(950);
    EXPECT_THAT(ShownEntries(), ElementsAre(9, 10, 11, 12, 13));
    EXPECT_THAT(m_Content.Find("9")->LocalPosition(), IsAt(150, -900));
    // Five fills at the start, five for the jump to row 10, and one on the way back, where the
    // item of entry 14 was reused for entry 9. Entries that stayed in view were not filled again.
    EXPECT_EQ(fills, 11);
    list.Refresh(12, nullptr);
    // The view at 950 showed entries up to 13; with 12 left, it falls back to the last five.
    EXPECT_THAT(ShownEntries(), ElementsAre(7, 8, 9, 10, 11));
    list.Refresh(2, nullptr);
    EXPECT_THAT(ShownEntries(), ElementsAre(0, 1));
    // The three items without an entry are deactivated and kept for reuse, not destroyed.
    EXPECT_EQ(m_Content.ChildCount(), 5);
}

TEST_F(Lists, AHorizontalListFillsColumnsAndFollowsTheViewSideways) {
    m_Scroll.SetHorizontal(true);
    m_Content.SetAnchors({0, 1}, {1, 1}); // as wide as the view, until the list sizes it
    auto& list = m_Scroll.GetObject().AddComponent<UIHorizontal>();
    list.Init(100, 120, /*columns=*/4, /*rows=*/2);
    list.Refresh(99, {});
    Loop::Frames();
    // 99 entries in 2 rows need 50 columns, the last one half filled: 50 * 100 wide and 2 * 120
    // high.
    EXPECT_EQ(m_Content.Size(), Vec2(5000, 240));
    // Entries run down a column first, so entry 5 is in column 5 / 2 = 2, at x = 200, in the
    // second row.
    EXPECT_EQ(m_Content.Find("5")->LocalPosition(), Vec3(200, -210, 0));

    m_Content.SetAnchoredPosition({-1050, 0});
    Loop::Frames();
    // Column 10 is the first in view and starts with entry 20. Four visible columns and two more
    // make six, or 12 items.
    EXPECT_THAT(ShownEntries(), ElementsAre(20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 31));
}

TEST_F(Lists, AnEmptyGridIsRefused) {
    auto& list = m_Scroll.GetObject().AddComponent<UIVertical>();
    list.Init(100, 100, 0, 0);
    list.InitList(5, nullptr);
    list.Refresh(5, nullptr);
    EXPECT_EQ(m_Content.ChildCount(), 0);
    // A grid of zero columns and rows is reported once; the later calls create no items and log
    // nothing further.
    EXPECT_THAT(m_Log.Errors(), ElementsAre("横纵不能为0！"));
}

/// The panels "left", "right" and "bag" (for several) in a row, and the objects "a" and "b" below them; "c" is at home
/// in the bag.
class Drops : public UIFixture {
protected:
    // These are centres; Build subtracts half the size from them to place each rectangle.
    static inline const Vec2 Left{100, 600}, Right{300, 600}, Bag{500, 600}, HomeA{100, 100}, HomeB{300, 100};

    void Build(bool saves = false) {
        // A second Build imitates a restart. The panels and objects are children of the manager
        // and go with it at once, so just the saved state can reach the new ones.
        if (m_Manager)
            m_Manager->GetObject().DestroyNow();
        m_Manager = &Add("DDM", {0, 0, 720, 1280}).GetObject().AddComponent<DragDropManager>();
        m_Manager->GetObject().AddComponent<AIManager>();
        m_Manager->SaveStates = saves;
        for (const auto& [id, at] : {std::pair{"left", Left}, {"right", Right}, {"bag", Bag}}) {
            auto& panel = With<PanelSettings>(id, {at.x - 80, at.y - 80, 160, 160}, m_Manager.Get());
            panel.Id = id;
            m_Manager->AllPanels.emplace_back(&panel);
        }
        Panel(2).ObjectReplacement = PanelSettings::ObjectReplace::MultiObjectMode;
        for (const auto& [id, at] : {std::pair{"a", HomeA}, {"b", HomeB}, {"c", Bag}}) {
            auto& object = With<ObjectSettings>(id, {at.x - 20, at.y - 20, 40, 40}, m_Manager.Get());
            object.GetObject().AddComponent<ObjectEvents>();
            object.Id = id;
            m_Manager->AllObjects.emplace_back(&object);
        }
        Loop::Frames(2);
    }
    PanelSettings& Panel(std::size_t index) { return *m_Manager->AllPanels[index]; }
    ObjectSettings& Piece(std::size_t index) { return *m_Manager->AllObjects[index]; }
    Vec3 At(std::size_t index) { return Piece(index).GetTransform().Position(); }

    LogCapture m_Log;
    Handle<DragDropManager> m_Manager;
};

TEST_F(Drops, AnOccupantGoesHomeSwitchesOrStays) {
    Build();
    // Released 30 off the centre on both axes but still inside the panel, which reaches 80 to each
    // side, so the object must snap to the middle.
    UIProbe::Drag(HomeA, Left + Vec2(30));
    EXPECT_THAT(At(0), IsAt(Left.x, Left.y));
    UIProbe::Drag(HomeB, Left);
    EXPECT_THAT(At(0), IsAt(HomeA.x, HomeA.y));
    // One id per panel in the order left, right, bag; an empty string marks a free panel.
    EXPECT_THAT(m_Manager->IdManager, ElementsAre("b", "", "c"));

    // From here "a" trades places with an occupant instead of sending it home: "b" moves to the
    // right panel that "a" came from.
    Piece(0).SwitchObjects = true;
    UIProbe::Drag(HomeA, Right);
    UIProbe::Drag(Right, Left);
    EXPECT_THAT(At(1), IsAt(Right.x, Right.y));
    EXPECT_THAT(m_Manager->IdManager, ElementsAre("a", "b", "c"));

    // The right panel now keeps its occupant, so the dragged object has to return to the left
    // panel it came from, not to its first home.
    Panel(1).ObjectReplacement = PanelSettings::ObjectReplace::NotAllowed;
    UIProbe::Drag(Left, Right);
    EXPECT_THAT(At(0), IsAt(Left.x, Left.y));
    EXPECT_EQ(DragDropManager::GetPanelObject("right"), "b");
    EXPECT_THAT(m_Log.Errors(), IsEmpty());
}

TEST_F(Drops, LocksFiltersAndSwitchesHoldObjectsBack) {
    Build();
    Piece(0).UserControl = false;
    UIProbe::Drag(HomeA, Left);
    EXPECT_THAT(At(0), IsAt(HomeA.x, HomeA.y));
    // The filter is switched on without naming a permitted panel, so the left panel turns "b"
    // away.
    Piece(1).FilterPanels = true;
    UIProbe::Drag(HomeB, Left);
    Piece(2).LockObject = true;
    UIProbe::Drag(Bag, Left);
    EXPECT_THAT(m_Manager->IdManager, ElementsAre("", "", "c"));
    // The panel's setting overrides the object's own lock, which is still on, and "c" can leave
    // the bag.
    Panel(2).LockObject = PanelSettings::ObjectLockStates::DoNotLockObject;
    UIProbe::Drag(Bag, Left);
    EXPECT_THAT(m_Manager->IdManager, ElementsAre("c", "", ""));
}

TEST_F(Drops, ACommandGlidesAnObjectIntoItsPanel) {
    Build();
    AIManager::AIDragDrop("a", "right");
    Loop::Frames(5);
    EXPECT_TRUE(Piece(0).OnReturning);
    // An object belongs to its panel on arrival and not when the command is given, so halfway
    // there it has none.
    EXPECT_EQ(DragDropManager::GetObjectPanel("a"), "");
    Loop::Frames(70);
    EXPECT_FALSE(Piece(0).OnReturning);
    EXPECT_EQ(DragDropManager::GetObjectPanel("a"), "right");
}

TEST_F(Drops, SavedListsComeBackOnceAndResetReplacesThem) {
    Build(true);
    UIProbe::Drag(HomeB, Bag);
    UIProbe::Drag(HomeA, Bag);
    Build(true);
    // The bag keeps the order of arrival: "c" began there, then "b" and "a" were dropped.
    EXPECT_THAT(DragDropManager::GetPanelObjects("bag"), ElementsAre("c", "b", "a"));
    // Dragging from the bag takes the object that arrived last, "a". Its saved entry, index 2 of
    // the list, must be erased, or the next start would put "a" both in the bag and in the left
    // panel.
    UIProbe::Drag(Bag, Left);
    EXPECT_FALSE(Preferences::HasKey("bag&&2"));
    Build(true);
    EXPECT_THAT(m_Manager->IdManager, ElementsAre("a", "", "b"));

    DragDropManager::Reset();
    EXPECT_THAT(DragDropManager::GetPanelObjects("bag"), ElementsAre("c"));
    // The state after the reset must be what is saved; otherwise the earlier lists would come back
    // here.
    Build(true);
    EXPECT_THAT(DragDropManager::GetPanelObjects("bag"), ElementsAre("c"));
    EXPECT_THAT(At(0), IsAt(HomeA.x, HomeA.y));
}

} // namespace
