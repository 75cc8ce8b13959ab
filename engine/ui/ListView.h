#pragma once

#include "engine/ui/ScrollView.h"

namespace Engine {

class ListView;

/// The root component of one cell of a `ListView`, and of the template that such cells are made from.
class ListCell : public Component {
public:
    static void Describe(TypeBuilder<ListCell>& type);

    /// The entry that it shows, from 0; -1 while it waits to be used again.
    int DataIndex() const { return m_DataIndex; }
    /// The cell's place in the list, from 0. Lists don't wrap round, so this equals the data index.
    int CellIndex() const { return m_DataIndex; }

    /// Shows its entry anew; see `ListView::RefreshActiveCellViews`.
    virtual void RefreshCellView() {}

private:
    friend class ListView;

    /// The template of this cell; only a cell of the same one takes its place.
    Handle<const ListCell> m_Template;
    int m_DataIndex = -1;
};

/// What a list view asks for its entries. The class that implements it is also an `Object`.
class ListSource {
public:
    virtual ~ListSource() = default;

    virtual int GetNumberOfCells(ListView& list) = 0;
    /// Along the list, in units.
    virtual float GetCellViewSize(ListView& list, int dataIndex) = 0;
    /// Takes a cell from `list.GetCellView`, fills it and answers it; null leaves the place empty.
    virtual ListCell* GetCellView(ListView& list, int dataIndex, int cellIndex) = 0;
};

/// A scroll view that has cells only for the entries in sight, and uses them again as it scrolls. It runs downward,
/// or rightward when it is horizontal and not vertical. It sizes its content; cells fill it across.
class ListView : public ScrollView {
public:
    static void Describe(TypeBuilder<ListView>& type);

    /// With the normalised position and the scroll position.
    Callback<void(ListView&, Vec2, float)> Scrolled;
    /// From inside `GetCellView`.
    Callback<void(ListView&, ListCell&)> CellMade;
    Callback<void(ListView&, ListCell&)> CellReused;

    /// Held by a checked handle. The list goes to its start; the entries are loaded in the next layout pass, unless a
    /// reload or a jump comes first.
    void SetSource(ListSource* source);
    /// Asks for all sizes and the visible cells again, and scrolls to that share of the way (0 is the start).
    void ReloadData(float scrollShare = 0);
    /// Like `ReloadData`, but stays at the scroll position as far as it can.
    void ReloadDataInPlace();
    /// Calls `RefreshCellView` of each visible cell.
    void RefreshActiveCellViews();

    /// For the source: a waiting cell of that template, else a new one.
    ListCell& GetCellView(const ListCell& cellTemplate);

    int NumberOfCells() const { return static_cast<int>(m_Spans.size()); }
    /// Null when that entry is out of sight.
    ListCell* GetCellViewAtDataIndex(int dataIndex) const;
    /// Units from the start of the list to the start of the view. Writing clamps it and stops the movement.
    float ScrollPosition() const;
    void SetScrollPosition(float position);
    /// Brings that entry to the start of the view, as far as the list's end allows.
    void JumpToDataIndex(int dataIndex);

protected:
    void OnEnable() override;
    void OnRectChanged() override { RequestLayout(); }
    void OnLayout() override;
    void OnMoved() override;

private:
    /// Where an entry lies, in units from the start of the list.
    struct Span {
        float Start, End;
    };

    int Axis() const { return Horizontal() && !Vertical() ? 0 : 1; }
    ListSource* Source() const { return dynamic_cast<ListSource*>(m_Source.Get()); }
    float MaxScrollPosition() const;
    void LoadSizes();
    void ShowVisibleCells();
    void AddCell(ListSource& source, int dataIndex);
    void Recycle(Handle<ListCell> cell);

    float m_Spacing = 0;
    /// Free units before the first entry and after the last.
    float m_Margin = 0;

    Handle<Object> m_Source;
    std::vector<Span> m_Spans;
    /// The cells of the entries from `m_FirstShown` on.
    std::vector<Handle<ListCell>> m_Shown;
    int m_FirstShown = 0;
    std::vector<Handle<ListCell>> m_Waiting;
    /// The entry that the source is being asked for, or -1.
    int m_Asked = -1;
    bool m_ReloadWanted = false;
};

} // namespace Engine
