/*
 * Times the user interface from a change up to the collected triangles. Panel builds the scene,
 * and its Measure repeats one cycle: apply the change, run the loop's frame, collect the draw
 * list. The benchmarks that use Measure differ only in the change they pass: a text, nothing at
 * all, or the column's position. The cast benchmark times hit tests on the same panel instead, and
 * the bare one fills a Geometry directly.
 */
#include "benchmarks/support/Measure.h"
#include "engine/core/Loop.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"
#include "tests/support/Allocations.h"

#include <benchmark/benchmark.h>

using namespace Engine;

namespace {

constexpr int RowCount = 100;

/// 500 elements: a column of rows, each a background that lays out two icons and two texts.
class Panel {
public:
    // Each row has 1 background and 2 × 2 icons and texts, so 100 rows make 500 elements; the
    // canvas and the column come on top.
    Panel() {
        m_Root.GetObject().AddComponent<Canvas>();
        m_Root.GetObject().AddComponent<CanvasRaycaster>();
        m_Column.GetObject().AddComponent<VerticalLayout>().SetFit(true, true);
        for (int i = 0; i < RowCount; ++i) {
            RectTransform& row = RectTransform::Create("Row", &m_Column);
            row.SetSizeDelta({700, 100});
            row.GetObject().AddComponent<Image>();
            row.GetObject().AddComponent<HorizontalLayout>();
            for (int pair = 0; pair < 2; ++pair) {
                RectTransform::Create("Icon", &row).GetObject().AddComponent<Image>();
                // Overwritten for each text, so it ends as the last text of the last row, the one
                // that ChangeText changes.
                m_Text = &RectTransform::Create("Text", &row).GetObject().AddComponent<Text>();
                m_Text->SetText("Tank 123");
                m_Text->SetFit(true, false);
            }
        }
    }
    ~Panel() { m_Root.GetObject().DestroyNow(); }

    void ChangeText(bool longer) { m_Text->SetText(longer ? "Tank 12345" : "Tank 123"); }
    void Move(bool up) { m_Column.SetAnchoredPosition({0, up ? 1 : 0}); }

    /// Measures frames from the change up to the finished triangles.
    template <class Change>
    void Measure(benchmark::State& state, Change change) {
        // The first call passes true, and the value alternates from there, so no frame repeats the
        // state of the one before.
        bool flip = false;
        const auto frame = [&] {
            change(flip = !flip);
            Loop::Frames();
            m_List.Collect(nullptr);
        };
        // Two calls show both states once. What either allocates only the first time is therefore
        // not counted, and the timing starts with true again.
        frame();
        frame();
        std::size_t allocations = 0;
        // AllocationsOf runs the frame as well as counting, so this line is the whole timed work.
        for (auto _ : state)
            allocations += AllocationsOf(frame);
        state.counters["allocations"] = Each(allocations);
    }

private:
    // Must stay declared before m_Column, which is created as its child while the members are
    // initialised.
    RectTransform& m_Root = RectTransform::Create("Canvas");
    RectTransform& m_Column = RectTransform::Create("Column", &m_Root);
    Text* m_Text = nullptr;
    DrawList m_List;
};

void Panel500AfterOneChange(benchmark::State& state) {
    Panel panel;
    panel.Measure(state, [&](bool flip) { panel.ChangeText(flip); });
}
BENCHMARK(Panel500AfterOneChange);

/// A plain loop that writes the same triangles, from texts that are arranged already.
void Panel500AfterOneChange_Bare(benchmark::State& state) {
    // Arranged once, before the timing, so the loop pays only for writing the triangles.
    TextLayout text;
    text.Arrange(*Font::Default(), "Tank 123", {}, {0, 0, 200, 100});
    Geometry geometry;
    for (auto _ : state) {
        geometry.Clear();
        for (int row = 0; row < RowCount; ++row) {
            // The background and the two icons; with the two texts below that is 5 elements a row,
            // 500 in all.
            for (int image = 0; image < 3; ++image)
                geometry.AddRect({0, 0, 100, 100}, {});
            geometry.AddText(text, {});
            geometry.AddText(text, {});
        }
        benchmark::DoNotOptimize(geometry);
    }
}
BENCHMARK(Panel500AfterOneChange_Bare);

void Panel500Unchanged(benchmark::State& state) {
    // The temporary panel lives until the whole statement ends, and so through all of Measure.
    Panel().Measure(state, [](bool) {});
}
BENCHMARK(Panel500Unchanged);

void Panel500AllMoved(benchmark::State& state) {
    Panel panel;
    panel.Measure(state, [&](bool flip) { panel.Move(flip); });
}
BENCHMARK(Panel500AllMoved);

void Panel500Cast(benchmark::State& state) {
    Panel panel;
    // Lets the layouts place the rows before a point is tested against them.
    Loop::Frames();
    std::vector<PointerHit> hits;
    for (auto _ : state) {
        hits.clear();
        EventSystem::CastAll({100, 100}, hits);
    }
}
BENCHMARK(Panel500Cast);

} // namespace
