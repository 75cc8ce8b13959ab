/*
 * Keeps cells alive only for the entries in view. LoadSizes asks the source for the sizes and lays
 * the entries out as spans along the axis; ShowVisibleCells finds the range of spans in sight,
 * recycles the cells outside it and has AddCell ask for the missing ones. The source then calls
 * back into GetCellView, which knows the entry from m_Asked. While m_Asked is not -1, reloads and
 * refreshes are put off to the layout pass, so that the spans and places in use don't shift.
 */
#include "engine/ui/ListView.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "engine/core/Log.h"

namespace Engine {

void ListCell::Describe(TypeBuilder<ListCell>& type) {
    type.Base<Component>()
        .Property("DataIndex", &ListCell::DataIndex)
        .Property("CellIndex", &ListCell::CellIndex)
        .Method("RefreshCellView", &ListCell::RefreshCellView);
}

void ListView::Describe(TypeBuilder<ListView>& type) {
    type.Base<ScrollView>()
        .Field("Spacing", &ListView::m_Spacing)
        .Field("Margin", &ListView::m_Margin)
        .Property("NumberOfCells", &ListView::NumberOfCells)
        .Property("ScrollPosition", &ListView::ScrollPosition, &ListView::SetScrollPosition)
        .Method("ReloadData", [](ListView& list, std::optional<float> share) { list.ReloadData(share.value_or(0)); })
        .Method("ReloadDataInPlace", &ListView::ReloadDataInPlace)
        .Method("RefreshActiveCellViews", &ListView::RefreshActiveCellViews)
        .Method("GetCellViewAtDataIndex", &ListView::GetCellViewAtDataIndex)
        .Method("JumpToDataIndex", &ListView::JumpToDataIndex);
}

void ListView::SetSource(ListSource* source) {
    // A cast across to an unrelated base, which works because the source's class derives from
    // both. Null, or a source that is no Object, leaves the handle null and the list empty.
    m_Source = dynamic_cast<Object*>(source);
    m_ReloadWanted = true;
    StopMovement();
    if (Content())
        Content()->SetAnchoredPosition(Vec2(0));
    RequestLayout();
}

void ListView::ReloadData(float scrollShare) {
    LoadSizes();
    // The maximum depends on the content size that LoadSizes has just set. With 1000 units of
    // content in a view of 400, a share of 0.5 scrolls to 300.
    SetScrollPosition(scrollShare * MaxScrollPosition());
}

void ListView::ReloadDataInPlace() {
    const float position = ScrollPosition();
    LoadSizes();
    SetScrollPosition(position);
}

void ListView::RefreshActiveCellViews() {
    // By index and with the size read anew each time, because a cell's refresh may scroll or
    // reload the list and so change m_Shown.
    for (std::size_t i = 0; i < m_Shown.size(); ++i)
        if (ListCell* cell = m_Shown[i].Get())
            cell->RefreshCellView();
}

ListCell& ListView::GetCellView(const ListCell& cellTemplate) {
    const auto waiting = std::ranges::find_if(
        m_Waiting, [&](const Handle<ListCell>& cell) { return cell && cell->m_Template.Get() == &cellTemplate; });
    const bool reused = waiting != m_Waiting.end();
    ListCell& cell = reused ? **waiting : *cellTemplate.GetObject().Instantiate(Content()).GetComponent<ListCell>();
    if (reused)
        m_Waiting.erase(waiting);
    cell.m_Template = &cellTemplate;
    cell.m_DataIndex = m_Asked;
    // The index is set first, so that code run by the activation already sees the right entry.
    cell.GetObject().SetActive(true);

    // Placed before the source fills it, so that it has its size, and is not lost when the source throws.
    if (m_Asked >= 0) {
        TARN_ASSERT(m_Asked - m_FirstShown < std::ssize(m_Shown) && m_Asked < NumberOfCells(), m_Asked, this);
        // If the source asks twice for one entry, the earlier cell goes back to waiting. The new
        // one is in its place before the old one is deactivated.
        Recycle(std::exchange(m_Shown[m_Asked - m_FirstShown], &cell));
        if (RectTransform* rect = RectTransform::Of(&cell.GetTransform())) {
            const Span span = m_Spans[m_Asked];
            rect->SetAnchors(Vec2(0, Axis()), Vec2(Axis(), 1));
            // y grows upward, so a vertical span is negated and its ends swap: 10 to 60 becomes
            // the offsets -60 and -10 from the top.
            if (Axis() == 0)
                rect->SetOffsets({span.Start, 0}, {span.End, 0});
            else
                rect->SetOffsets({0, -span.End}, {0, -span.Start});
        }
    }
    (reused ? CellReused : CellMade)(*this, cell);
    return cell;
}

ListCell* ListView::GetCellViewAtDataIndex(int dataIndex) const {
    const bool shown = dataIndex >= m_FirstShown && dataIndex - m_FirstShown < std::ssize(m_Shown);
    return shown ? m_Shown[dataIndex - m_FirstShown].Get() : nullptr;
}

float ListView::ScrollPosition() const {
    if (!Content())
        return 0;
    return Axis() == 0 ? -Content()->AnchoredPosition().x : Content()->AnchoredPosition().y;
}

void ListView::SetScrollPosition(float position) {
    if (!Content())
        return;
    // A pending reload runs first, so that the position is clamped to the new length.
    if (m_ReloadWanted)
        LoadSizes();
    position = position > 0 ? std::min(position, MaxScrollPosition()) : 0; // also for 0 / 0
    StopMovement();
    Content()->SetAnchoredPosition(Axis() == 0 ? Vec2(-position, 0) : Vec2(0, position));
    ShowVisibleCells();
}

void ListView::JumpToDataIndex(int dataIndex) {
    if (m_ReloadWanted)
        LoadSizes();
    // An empty list must be skipped, as its clamp range would end at -1. Taking off the margin
    // sends entry 0 to position 0; with margin 10, an entry that starts at 120 gives 110.
    if (!m_Spans.empty())
        SetScrollPosition(m_Spans[std::clamp(dataIndex, 0, NumberOfCells() - 1)].Start - m_Margin);
}

void ListView::OnEnable() {
    ScrollView::OnEnable();
    RequestLayout();
}

void ListView::OnLayout() {
    if (m_ReloadWanted)
        ReloadDataInPlace();
    else
        ShowVisibleCells();
}

void ListView::OnMoved() {
    // The cells are brought up to date first, so that Scrolled handlers find those of the new
    // position.
    ShowVisibleCells();
    ScrollView::OnMoved();
    Scrolled(*this, NormalizedPosition(), ScrollPosition());
}

float ListView::MaxScrollPosition() const {
    return Content() ? std::max(0.0f, (Content()->Size() - Viewport().Size())[Axis()]) : 0;
}

void ListView::LoadSizes() {
    // Not under the source's hands, and not before the content is known: the layout pass comes back to it.
    m_ReloadWanted = m_Asked >= 0 || !Content();
    if (m_ReloadWanted) {
        if (Content())
            RequestLayout();
        return;
    }
    for (const Handle<ListCell>& cell : m_Shown)
        Recycle(cell);
    // m_FirstShown may keep its old value: ShowVisibleCells sets it again when m_Shown is empty.
    m_Shown.clear();
    m_Spans.clear();

    ListSource* source = Source();
    const int count = source ? source->GetNumberOfCells(*this) : 0;
    for (int index = 0; index < count; ++index) {
        // A negative size counts as 0. With margin 10, spacing 5 and sizes 50 and 30, the spans
        // are 10 to 60 and 65 to 95, and the content is 105 long.
        const float size = std::max(0.0f, source->GetCellViewSize(*this, index));
        const float start = m_Spans.empty() ? m_Margin : m_Spans.back().End + m_Spacing;
        m_Spans.push_back({start, start + size});
    }

    if (!Content()) // the source has destroyed it
        return;
    Vec2 sizeDelta(0);
    sizeDelta[Axis()] = m_Spans.empty() ? 0 : m_Spans.back().End + m_Margin;
    Content()->SetAnchors(Vec2(0, Axis()), Vec2(Axis(), 1));
    // The upper left pivot makes an anchored position of zero the start of the list on either
    // axis, as ScrollPosition expects.
    Content()->SetPivot({0, 1});
    Content()->SetSizeDelta(sizeDelta);
}

void ListView::ShowVisibleCells() {
    if (m_Asked >= 0)
        return RequestLayout();
    ListSource* source = Source();
    if (!source || !Content())
        return;
    const float from = ScrollPosition(), to = from + Viewport().Size()[Axis()];
    const auto countWhile = [&](auto holds) {
        return static_cast<int>(std::ranges::partition_point(m_Spans, holds) - m_Spans.begin());
    };
    // Both searches are binary and need the spans in ascending order. For a view from 60 to 200
    // and spans 10-60, 65-115, 120-170, 175-225 and 230-280, first is 1 and end is 4.
    const int first = countWhile([&](const Span& span) { return span.End <= from; });
    const int end = std::max(first, countWhile([&](const Span& span) { return span.Start < to; }));

    // Entries that left go first, so that those that come can use their cells.
    for (; !m_Shown.empty() && m_FirstShown < first; ++m_FirstShown) {
        Recycle(m_Shown.front());
        m_Shown.erase(m_Shown.begin());
    }
    while (!m_Shown.empty() && m_FirstShown + std::ssize(m_Shown) > end) {
        Recycle(m_Shown.back());
        m_Shown.pop_back();
    }
    if (m_Shown.empty())
        m_FirstShown = first;
    // The new place and the lower m_FirstShown must come together, since GetCellView finds the
    // place as m_Asked - m_FirstShown.
    while (m_FirstShown > first) {
        m_Shown.emplace(m_Shown.begin());
        AddCell(*source, --m_FirstShown);
    }
    for (int index = m_FirstShown + static_cast<int>(m_Shown.size()); index < end; ++index) {
        m_Shown.emplace_back();
        AddCell(*source, index);
    }
}

void ListView::AddCell(ListSource& source, int dataIndex) {
    m_Asked = dataIndex;
    Log::Guard(
        [&] {
            // A null answer also takes back a cell that the source had already fetched. The empty
            // place stays in m_Shown to keep the later ones aligned.
            if (!source.GetCellView(*this, dataIndex, dataIndex))
                Recycle(std::exchange(m_Shown[dataIndex - m_FirstShown], nullptr));
        },
        this);
    // Left set, it would make each later refresh wait for another layout pass.
    m_Asked = -1;
}

// Takes the handle by value, so it stays valid when deactivation runs code that changes m_Shown.
void ListView::Recycle(Handle<ListCell> cell) {
    if (!cell)
        return;
    cell->m_DataIndex = -1;
    m_Waiting.push_back(cell);
    cell->GetObject().SetActive(false);
}

} // namespace Engine
