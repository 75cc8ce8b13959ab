#pragma once

#include "engine/ui/UIComponent.h"

namespace Engine {

/// Free space inside the edges of a rectangle. In templates: [left, bottom, right, top].
struct Padding {
    static void Describe(TypeBuilder<Padding>& type);

    Vec2 Total() const { return {Left + Right, Bottom + Top}; }

    float Left = 0, Bottom = 0, Right = 0, Top = 0;
};

/// Places the active children of its object, in the layout pass after they or its own size have changed. It sets
/// their anchors to its upper left corner.
class LayoutGroup : public UIComponent {
public:
    static void Describe(TypeBuilder<LayoutGroup>& type);

    void SetPadding(const Padding& padding);
    /// Where the children go when there is room to spare: (0, 1) is the upper left, (0.5, 0.5) the middle.
    void SetAlignment(Vec2 alignment);
    /// Whether its own width and height follow the children's: what the content of a scroll view wants.
    void SetFit(bool width, bool height);

protected:
    void OnEnable() override;
    void OnRectChanged() override { Changed(); }
    void OnChildrenChanged() override { Changed(); }
    void Changed();

    /// The room that the children need, given the room there is.
    virtual Vec2 Measure(Vec2 room) const = 0;
    /// Calls `Place` for each child.
    virtual void Arrange(Vec2 room) const = 0;

    std::span<RectTransform* const> Items() const { return m_Items; }
    /// How far from the left and from the top something of that size begins.
    Vec2 Aligned(Vec2 size, Vec2 room) const { return (room - size) * Vec2(m_Alignment.x, 1 - m_Alignment.y); }
    /// `corner` is the child's upper left, rightward and downward from the upper left of the room.
    void Place(RectTransform& child, Vec2 corner, Vec2 size) const;

private:
    void OnLayout() override;

    std::vector<RectTransform*> m_Items;
    Padding m_Padding;
    Vec2 m_Alignment{0, 1};
    bool m_FitWidth = false;
    bool m_FitHeight = false;
    bool m_Arranging = false;
};

/// Children one after another, each in its own size.
class LineLayout : public LayoutGroup {
public:
    static void Describe(TypeBuilder<LineLayout>& type);

    void SetSpacing(float spacing);
    /// Whether the children fill the group across the line.
    void SetStretchChildren(bool stretch);

protected:
    explicit LineLayout(int axis) : m_Axis(axis) {}

private:
    Vec2 Measure(Vec2 room) const override;
    void Arrange(Vec2 room) const override;

    const int m_Axis;
    float m_Spacing = 0;
    bool m_StretchChildren = false;
};

/// From left to right.
class HorizontalLayout : public LineLayout {
public:
    HorizontalLayout() : LineLayout(0) {}
};

/// From top to bottom.
class VerticalLayout : public LineLayout {
public:
    VerticalLayout() : LineLayout(1) {}
};

/// Children in cells of one size, row by row.
class GridLayout : public LayoutGroup {
public:
    static void Describe(TypeBuilder<GridLayout>& type);

    void SetCellSize(Vec2 size);
    void SetSpacing(Vec2 spacing);
    /// 0 for as many as fit the width.
    void SetColumns(int columns);

private:
    Vec2 Measure(Vec2 room) const override;
    void Arrange(Vec2 room) const override;
    int ColumnsIn(Vec2 room) const;

    Vec2 m_CellSize{100};
    Vec2 m_Spacing{0};
    int m_Columns = 0;
};

/// Marks a child that the layout group of its parent leaves alone.
class IgnoreLayout : public Component {};

} // namespace Engine
