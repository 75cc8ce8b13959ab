#pragma once

#include "engine/scene/Routine.h"
#include "engine/ui/ScrollView.h"

/// A grid of any length in the scroll view of its object, shown with little more than one view's worth of items: copies
/// of "Viewport/item" under "Viewport/Content", which move to other entries as it scrolls.
class RecyclingList : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<RecyclingList>& type);

    /// Fills an item with the entry of that index.
    using UpdateListItemEvent = Engine::Callback<void(Engine::Transform*, int)>;

    /// Takes the size of an item, and the grid that can be seen at once. Until that has succeeded the list stays idle.
    void Init(int width, int height, int columns, int rows);
    /// Each call adds a margin of two to the longer side of the grid.
    void InitData();
    /// The gaps between items.
    void SetOffset(int x, int y);
    /// Starts from the top, and spreads the work over several frames.
    void InitList(int count, UpdateListItemEvent updateItem);
    /// Fills all items now, and stays where it is scrolled to.
    void Refresh(int count, UpdateListItemEvent updateItem);

protected:
    enum class Direction { Down, Right };
    explicit RecyclingList(Direction direction) : m_Direction(direction) {}

private:
    struct Shown {
        int Entry;
        Engine::Handle<Engine::Transform> Item;
    };

    bool IsReady() const { return m_createCount > 0 && LineLength() > 0 && itemParent && itemObj; }
    // The sums are those of a list that runs down. One that runs to the right has x and y swapped, on the way in and
    // on the way out.
    template <class Vector>
    Vector Turned(Vector vector) const {
        return m_Direction == Direction::Down ? vector : Vector(vector.y, vector.x);
    }
    glm::ivec2 ItemSize() const { return Turned(glm::ivec2(itemWidth, itemHeight)); }
    /// From one item to the next.
    glm::ivec2 Pitch() const { return Turned(glm::ivec2(itemWidth + offsetX, itemHeight + offsetY)); }
    /// Items side by side.
    int LineLength() const { return m_Direction == Direction::Down ? columnCount : rowCount; }
    /// Forgets what is shown, and sizes the content for `count` entries.
    void BeginList(int count, UpdateListItemEvent updateItem);
    Engine::Routine FillGradually();
    /// Fills the next unused item with the entry.
    void ShowNext(int entry);
    Engine::Transform& GetItem(int index);
    void SetItem(Engine::Transform& item, int entry);
    Engine::Vec2 GetPos(int entry) const;
    int GetStartIndex(float y) const;
    /// Sets the range of entries that should have items at the content's present place.
    void FindRange();
    void ShowListCount(int count);
    void OnValueChange(Engine::Vec2 position);

    Direction m_Direction;
    int itemWidth = 0;
    int itemHeight = 0;
    int columnCount = 0;
    int rowCount = 0;
    int offsetX = 0;
    int offsetY = 0;

    Engine::Handle<Engine::ScrollView> scrollRect;
    Engine::Handle<Engine::RectTransform> itemParent;
    Engine::Handle<Engine::SceneObject> itemObj;
    /// Turned, like the three lengths below.
    Engine::Vec2 m_maskSize{0};
    /// The left margin. It centres a grid with one item in a line.
    float m_xMidAdd = 0;
    int m_createCount = 0;
    int m_rectWidth = 0;
    int m_rectHeigh = 0;

    int m_listCount = 0;
    int m_showCount = 0;
    int lastStartIndex = 0;
    int m_startIndex = 0;
    int m_endIndex = 0;
    /// In the order of the content's children.
    std::vector<Shown> dic_itemIndex;
    UpdateListItemEvent m_updateItem;
};

/// Fills row by row, and scrolls down.
class UIVertical final : public RecyclingList {
public:
    static void Describe(Engine::TypeBuilder<UIVertical>& type);
    UIVertical() : RecyclingList(Direction::Down) {}
};

/// Fills column by column, and scrolls to the right.
class UIHorizontal final : public RecyclingList {
public:
    static void Describe(Engine::TypeBuilder<UIHorizontal>& type);
    UIHorizontal() : RecyclingList(Direction::Right) {}
};
