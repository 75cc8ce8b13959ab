/*
 * Arranges the child elements of a group in a line or a grid, and can fit the group's size to
 * them. `OnLayout` collects the children that take part, asks the subclass to `Measure` them if a
 * side is to fit, resizes the group, and then has the subclass `Arrange` them in the room inside
 * the padding. Setters only request a layout through `Changed`.
 */
#include "engine/ui/Layouts.h"

#include "engine/core/Describe.h"

namespace Engine {

void Padding::Describe(TypeBuilder<Padding>& type) {
    type.Field("Left", &Padding::Left)
        .Field("Bottom", &Padding::Bottom)
        .Field("Right", &Padding::Right)
        .Field("Top", &Padding::Top);
}

void LayoutGroup::Describe(TypeBuilder<LayoutGroup>& type) {
    type.Base<UIComponent>()
        .Field("Padding", &LayoutGroup::m_Padding, &LayoutGroup::Changed)
        .Field("Alignment", &LayoutGroup::m_Alignment, &LayoutGroup::Changed)
        .Field("FitWidth", &LayoutGroup::m_FitWidth, &LayoutGroup::Changed)
        .Field("FitHeight", &LayoutGroup::m_FitHeight, &LayoutGroup::Changed);
}

void LayoutGroup::SetPadding(const Padding& padding) {
    m_Padding = padding;
    Changed();
}

void LayoutGroup::SetAlignment(Vec2 alignment) {
    m_Alignment = alignment;
    Changed();
}

void LayoutGroup::SetFit(bool width, bool height) {
    m_FitWidth = width;
    m_FitHeight = height;
    Changed();
}

void LayoutGroup::OnEnable() {
    UIComponent::OnEnable();
    Changed();
}

// Silent while `OnLayout` runs, so that changes the group makes itself don't ask for yet another
// layout.
void LayoutGroup::Changed() {
    if (!m_Arranging)
        RequestLayout();
}

// `corner` runs right and down from the top left inside the padding, while anchored positions run
// up, hence the minus. With padding 10 left and 5 top, corner 0, size 100 by 40 and a central
// pivot, the position is (60, -25).
void LayoutGroup::Place(RectTransform& child, Vec2 corner, Vec2 size) const {
    const Vec2 pivot = child.Pivot();
    child.SetAnchors({0, 1}, {0, 1});
    child.SetSizeDelta(size);
    child.SetAnchoredPosition(
        {m_Padding.Left + corner.x + size.x * pivot.x, -(m_Padding.Top + corner.y + size.y * (1 - pivot.y))});
}

void LayoutGroup::OnLayout() {
    RectTransform& own = GetRectTransform();
    m_Arranging = true;
    m_Items.clear();
    for (Transform* child : own.Children()) {
        RectTransform* item = RectTransform::Of(child);
        if (!item || !item->GetObject().ActiveSelf() || item->GetComponent<IgnoreLayout>())
            continue;
        m_Items.push_back(item);
        // Before the group takes its new size, which a stretched child would follow.
        if (item->AnchorMin() != item->AnchorMax())
            Place(*item, Vec2(0), item->Size());
    }
    if (m_FitWidth || m_FitHeight) {
        const Vec2 needed = Measure(own.Size() - m_Padding.Total()) + m_Padding.Total();
        own.SetSize({m_FitWidth ? needed.x : own.Size().x, m_FitHeight ? needed.y : own.Size().y});
    }
    // Reads the size again, since fitting may just have changed it.
    Arrange(own.Size() - m_Padding.Total());
    m_Arranging = false;
}

void LineLayout::Describe(TypeBuilder<LineLayout>& type) {
    type.Base<LayoutGroup>()
        .Field("Spacing", &LineLayout::m_Spacing, &LineLayout::SetSpacing)
        .Field("StretchChildren", &LineLayout::m_StretchChildren, &LineLayout::SetStretchChildren);
}

void LineLayout::SetSpacing(float spacing) {
    m_Spacing = spacing;
    Changed();
}

void LineLayout::SetStretchChildren(bool stretch) {
    m_StretchChildren = stretch;
    Changed();
}

Vec2 LineLayout::Measure(Vec2) const {
    const int across = 1 - m_Axis;
    Vec2 needed(0);
    for (const RectTransform* item : Items()) {
        // Spacing goes before each item but the first: 30 and 50 with a spacing of 10 need 90.
        // Across the line the largest item counts.
        needed[m_Axis] += item->Size()[m_Axis] + (item == Items().front() ? 0 : m_Spacing);
        needed[across] = std::max(needed[across], item->Size()[across]);
    }
    return needed;
}

void LineLayout::Arrange(Vec2 room) const {
    const int across = 1 - m_Axis;
    // Along the axis the line is aligned as a whole; across it each item is aligned by itself.
    // Stretching alters only the size across, so the measured length still holds.
    float along = Aligned(Measure(room), room)[m_Axis];
    for (RectTransform* item : Items()) {
        Vec2 size = item->Size();
        if (m_StretchChildren)
            size[across] = room[across];
        Vec2 corner = Aligned(size, room);
        corner[m_Axis] = along;
        Place(*item, corner, size);
        along += size[m_Axis] + m_Spacing;
    }
}

void GridLayout::Describe(TypeBuilder<GridLayout>& type) {
    type.Base<LayoutGroup>()
        .Field("CellSize", &GridLayout::m_CellSize, &GridLayout::SetCellSize)
        .Field("Spacing", &GridLayout::m_Spacing, &GridLayout::SetSpacing)
        .Field("Columns", &GridLayout::m_Columns, &GridLayout::SetColumns);
}

void GridLayout::SetCellSize(Vec2 size) {
    m_CellSize = size;
    Changed();
}

void GridLayout::SetSpacing(Vec2 spacing) {
    m_Spacing = spacing;
    Changed();
}

void GridLayout::SetColumns(int columns) {
    m_Columns = columns;
    Changed();
}

int GridLayout::ColumnsIn(Vec2 room) const {
    if (m_Columns > 0)
        return m_Columns;
    constexpr float Slack = 0.001f; // so that rounding doesn't cost the column that just fits
    // n columns have n - 1 gaps, so one more spacing is added to the room: 320 with cells of 100
    // and a spacing of 10 gives 330 / 110, which is 3. When the width is fitted, `Arrange` counts
    // again in a room of just that width and must reach the same number. The lower limit of 1
    // avoids a division by zero.
    const float fitting = (room.x + m_Spacing.x + Slack) / std::max(m_CellSize.x + m_Spacing.x, 1.0f);
    return std::max(1, static_cast<int>(fitting));
}

Vec2 GridLayout::Measure(Vec2 room) const {
    const int count = static_cast<int>(Items().size());
    if (count == 0)
        return Vec2(0);
    const int columns = ColumnsIn(room);
    // Rows are rounded up: 7 items in 3 columns take (7 + 2) / 3 = 3 rows. Fewer items than
    // columns take only the width they use.
    const Vec2 cells(std::min(columns, count), (count + columns - 1) / columns);
    return cells * (m_CellSize + m_Spacing) - m_Spacing;
}

void GridLayout::Arrange(Vec2 room) const {
    const int columns = ColumnsIn(room);
    const Vec2 origin = Aligned(Measure(room), room);
    int index = 0;
    for (RectTransform* item : Items()) {
        // Fills row by row from the top: in 3 columns, index 4 goes to column 1 of row 1. The
        // item's own size gives way to the cell size.
        Place(*item, origin + Vec2(index % columns, index / columns) * (m_CellSize + m_Spacing), m_CellSize);
        ++index;
    }
}

} // namespace Engine
