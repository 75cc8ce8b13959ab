/*
 * Shows a long list with a limited number of item objects, which move on to new entries as the
 * view scrolls. InitData must come first: it sets the number of items and finds the view, the
 * content and the template. InitList then starts at the top and fills over several frames, while
 * Refresh keeps the scroll position and fills at once. Later, OnValueChange gives the items that
 * left the range to the entries that came in, with dic_itemIndex recording which item shows which
 * entry.
 */
#include "presentation/widgets/RecyclingLists.h"

#include "engine/core/Describe.h"
#include "framework/util/LoggerHelper.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr int SpareLines = 2;
constexpr int ItemsPerFrame = 3;

template <class List>
void DescribeList(TypeBuilder<List>& type) {
    // A script's function is such a callback as it is.
    type.template Base<RecyclingList>().Static("UpdateListItemEvent", [](Value function) { return function; });
}

} // namespace

void RecyclingList::Describe(TypeBuilder<RecyclingList>& type) {
    type.Base<Component>()
        .Field("itemWidth", &RecyclingList::itemWidth)
        .Field("itemHeight", &RecyclingList::itemHeight)
        .Field("columnCount", &RecyclingList::columnCount)
        .Field("rowCount", &RecyclingList::rowCount)
        .Field("offsetX", &RecyclingList::offsetX)
        .Field("offsetY", &RecyclingList::offsetY)
        .Method("Init", &RecyclingList::Init)
        .Method("InitData", &RecyclingList::InitData)
        .Method("SetOffset", &RecyclingList::SetOffset)
        .Method("InitList", &RecyclingList::InitList)
        .Method("Refresh", &RecyclingList::Refresh);
}

void UIVertical::Describe(TypeBuilder<UIVertical>& type) {
    DescribeList(type);
}

void UIHorizontal::Describe(TypeBuilder<UIHorizontal>& type) {
    DescribeList(type);
}

void RecyclingList::Init(int width, int height, int columns, int rows) {
    itemWidth = width;
    itemHeight = height;
    columnCount = columns;
    rowCount = rows;
    InitData();
}

void RecyclingList::InitData() {
    // Down with 4 columns and 6 rows makes 8 rows and so 32 items. The sum is stored in the field
    // itself, so the counts must be set afresh before another call, as Init does.
    const bool addsRows = m_Direction == Direction::Down ? columnCount < rowCount : columnCount <= rowCount;
    (addsRows ? rowCount : columnCount) += SpareLines;
    m_createCount = columnCount * rowCount;
    if (m_createCount <= 0) {
        LoggerHelper::Error("横纵不能为0！"); // "rows and columns must not be 0"
        return;
    }
    scrollRect = GetComponent<ScrollView>();
    itemParent = RectTransform::Of(GetTransform().Find("Viewport/Content"));
    RectTransform* item = RectTransform::Of(GetTransform().Find("Viewport/item"));
    if (!scrollRect || !itemParent || !item) {
        m_createCount = 0;
        LoggerHelper::Error(GetObject().Path() + " needs a scroll view, Viewport/Content and Viewport/item");
        return;
    }
    scrollRect->OnValueChanged.Remove({this, &RecyclingList::OnValueChange});
    scrollRect->OnValueChanged.Add({this, &RecyclingList::OnValueChange});

    const Vec2 topLeft(0, 1);
    itemParent->SetPivot(topLeft);
    itemObj = &item->GetObject();
    itemObj->SetActive(false);
    item->SetAnchors(topLeft, topLeft);
    item->SetPivot(topLeft);
    m_rectWidth = LineLength() * ItemSize().x;
    m_maskSize = Turned(scrollRect->GetRectTransform().Size());
    // The middle for one item in a line only; scripts' lists are laid out for this sum.
    m_xMidAdd = std::abs(m_maskSize.x - static_cast<float>(m_rectWidth * LineLength())) / 2;
}

void RecyclingList::SetOffset(int x, int y) {
    offsetX = x;
    offsetY = y;
    m_rectWidth = (LineLength() - 1) * Pitch().x;
}

void RecyclingList::InitList(int count, UpdateListItemEvent updateItem) {
    if (!IsReady())
        return;
    itemParent->SetLocalPosition(Vec3(0));
    BeginList(count, std::move(updateItem));
    lastStartIndex = m_startIndex = 0;
    StartRoutine(*this, FillGradually());
}

void RecyclingList::Refresh(int count, UpdateListItemEvent updateItem) {
    if (!IsReady())
        return;
    BeginList(count, std::move(updateItem));
    if (m_listCount > 0) {
        FindRange();
        lastStartIndex = m_startIndex;
        if (m_endIndex < m_startIndex) {
            LoggerHelper::Error("列表有问题！"); // "something is wrong with the list"
            return;
        }
        for (int entry = m_startIndex; entry <= m_endIndex; ++entry)
            ShowNext(entry);
    }
    ShowListCount(m_showCount);
}

void RecyclingList::BeginList(int count, UpdateListItemEvent updateItem) {
    // A fill still running for an earlier list would otherwise go on adding its entries to the
    // cleared record.
    StopRoutines(*this);
    dic_itemIndex.clear();
    m_updateItem = std::move(updateItem);
    m_listCount = std::max(count, 0);
    m_showCount = std::min(m_listCount, m_createCount);
    // Rounds up: 10 entries with 4 in a line need 3 lines. With items 100 high and a pitch of 110,
    // they take 100 + 220 = 320, as no gap follows the last line.
    const int rowSum = m_listCount / LineLength() + (m_listCount % LineLength() != 0);
    m_rectHeigh = std::max(0, ItemSize().y + Pitch().y * (rowSum - 1));
    itemParent->SetSize(Turned(Vec2(m_rectWidth, m_rectHeigh)));
}

Routine RecyclingList::FillGradually() {
    for (int entry = 0; entry < m_showCount && IsReady(); ++entry) {
        ShowNext(entry);
        // Waits after entries 0, 3, 6 and so on, so the first frame makes one item and later ones
        // up to three.
        if (entry % ItemsPerFrame == 0)
            co_await NextFrame{};
    }
    if (!IsReady())
        co_return;
    ShowListCount(m_showCount);
    OnValueChange({}); // catches up with any scrolling in the meantime
}

void RecyclingList::ShowNext(int entry) {
    // The number of entries shown so far picks the child, so items left from an earlier list are
    // used again before the template is cloned.
    Transform& item = GetItem(static_cast<int>(dic_itemIndex.size()));
    dic_itemIndex.push_back({entry, &item});
    SetItem(item, entry);
}

Transform& RecyclingList::GetItem(int index) {
    Transform& item = index < itemParent->ChildCount() ? itemParent->GetChild(index)
                                                       : itemObj->Instantiate(itemParent.Get()).GetTransform();
    item.SetLocalScale(Vec3(1));
    return item;
}

void RecyclingList::SetItem(Transform& item, int entry) {
    item.SetLocalPosition(Vec3(GetPos(entry), 0));
    item.GetObject().SetName(std::to_string(entry));
    m_updateItem(&item, entry);
}

Vec2 RecyclingList::GetPos(int entry) const {
    const glm::ivec2 cell(entry % LineLength(), entry / LineLength());
    return Turned(Vec2(m_xMidAdd, 0) + Vec2(Pitch() * cell)) * Vec2(1, -1);
}

int RecyclingList::GetStartIndex(float y) const {
    const auto pitch = static_cast<float>(Pitch().y);
    if (y <= static_cast<float>(ItemSize().y) || pitch <= 0)
        return 0;
    if (y >= static_cast<float>(m_rectHeigh) - m_maskSize.y)
        return std::max(0, m_listCount - m_createCount);
    return LineLength() * (static_cast<int>(y / pitch) - (std::fmod(y, pitch) == 0));
}

void RecyclingList::FindRange() {
    const float scrolled = Turned(Vec2(itemParent->LocalPosition()) * Vec2(-1, 1)).y;
    // The limit keeps the range m_showCount long and inside the list. The range may then start in
    // the middle of a line, which works because GetPos places each entry by its own number.
    m_startIndex = std::min(GetStartIndex(scrolled), m_listCount - m_showCount);
    m_endIndex = m_startIndex + m_showCount - 1;
}

void RecyclingList::ShowListCount(int count) {
    if (itemParent->ChildCount() < count)
        return;
    for (int i = 0; i < itemParent->ChildCount(); ++i)
        itemParent->GetChild(i).GetObject().SetActive(i < count);
}

void RecyclingList::OnValueChange(Vec2) {
    // Scrolling is ignored during a gradual fill, which calls this method itself when it ends. A
    // list that fits into the created items needs no recycling.
    const bool isFilling = std::ssize(dic_itemIndex) < m_showCount;
    if (!IsReady() || isFilling || m_listCount <= m_createCount)
        return;
    FindRange();
    if (std::exchange(lastStartIndex, m_startIndex) == m_startIndex)
        return;
    // There are as many items as entries in the range, so a missing entry finds a spare item. When
    // the range moves from 0-31 to 4-35, the items of 0 to 3 take over 32 to 35, and the other 28
    // aren't touched.
    const auto isFree = [this](const Shown& shown) { return shown.Entry < m_startIndex || shown.Entry > m_endIndex; };
    for (int entry = m_startIndex; entry <= m_endIndex; ++entry) {
        if (std::ranges::find(dic_itemIndex, entry, &Shown::Entry) != dic_itemIndex.end())
            continue;
        const auto spare = std::ranges::find_if(dic_itemIndex, isFree);
        if (spare == dic_itemIndex.end())
            return;
        spare->Entry = entry;
        if (spare->Item)
            SetItem(*spare->Item, entry);
    }
}
