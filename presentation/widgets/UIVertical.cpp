/*
 * Runs a long grid on a fixed stock of items. Init measures the view and prepares the template,
 * and then InitList or Refresh starts a list through BeginList, which drops the old records.
 * ShowNext fills items and records in dic_itemIndex which entry each one holds. From then on
 * scrolling reaches OnValueChange, which hands items that left the range to entries that came into
 * it.
 */
#include "presentation/widgets/UIVertical.h"

#include "engine/core/Describe.h"
#include "framework/util/LoggerHelper.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr int SpareLines = 2;
constexpr int ItemsPerFrame = 3;

} // namespace

void UIVertical::Describe(TypeBuilder<UIVertical>& type) {
    type.Base<Component>()
        .Field("itemWidth", &UIVertical::itemWidth)
        .Field("itemHeight", &UIVertical::itemHeight)
        .Field("columnCount", &UIVertical::columnCount)
        .Field("rowCount", &UIVertical::rowCount)
        .Field("offsetX", &UIVertical::offsetX)
        .Field("offsetY", &UIVertical::offsetY)
        .Method("Init", &UIVertical::Init)
        .Method("InitData", &UIVertical::InitData)
        .Method("SetOffset", &UIVertical::SetOffset)
        .Method("InitList", &UIVertical::InitList)
        .Method("Refresh", &UIVertical::Refresh)
        // A script's function is such a callback as it is.
        .Static("UpdateListItemEvent", [](Value function) { return function; });
}

void UIVertical::Init(int width, int height, int columns, int rows) {
    itemWidth = width;
    itemHeight = height;
    columnCount = columns;
    rowCount = rows;
    InitData();
}

// Two lines go to the longer side, or to the columns if both are equal: a 4 by 6 grid becomes 4 by
// 8, with 32 items.
void UIVertical::InitData() {
    (columnCount < rowCount ? rowCount : columnCount) += SpareLines;
    m_createCount = columnCount * rowCount;
    if (m_createCount <= 0) {
        LoggerHelper::Error("横纵不能为0！");
        return;
    }
    scrollRect = GetComponent<ScrollView>();
    itemParent = RectTransform::Of(GetTransform().Find("Viewport/Content"));
    RectTransform* item = RectTransform::Of(GetTransform().Find("Viewport/item"));
    if (!scrollRect || !itemParent || !item) {
        // A count of 0 keeps IsReady() false, so later calls return early.
        m_createCount = 0;
        LoggerHelper::Error(GetObject().Path() + " needs a scroll view, Viewport/Content and Viewport/item");
        return;
    }
    // Removing first keeps a repeated call from listening twice.
    scrollRect->OnValueChanged.Remove({this, &UIVertical::OnValueChange});
    scrollRect->OnValueChanged.Add({this, &UIVertical::OnValueChange});

    // GetPos counts right and down from the top left corner, so content and items need their
    // pivots there.
    const Vec2 topLeft(0, 1);
    itemParent->SetPivot(topLeft);
    itemObj = &item->GetObject();
    itemObj->SetActive(false);
    item->SetAnchors(topLeft, topLeft);
    item->SetPivot(topLeft);
    m_rectWidth = columnCount * itemWidth;
    m_maskSize = scrollRect->GetRectTransform().Size();
    m_xMidAdd = std::abs(m_maskSize.x - static_cast<float>(m_rectWidth)) / 2;
}

// Call it after Init, which sets m_rectWidth without the gaps. Items already placed stay put until
// they are filled again.
void UIVertical::SetOffset(int x, int y) {
    offsetX = x;
    offsetY = y;
    m_rectWidth = (columnCount - 1) * (x + itemWidth);
}

void UIVertical::InitList(int count, UpdateListItemEvent updateItem) {
    if (!IsReady())
        return;
    itemParent->SetLocalPosition(Vec3(0));
    BeginList(count, std::move(updateItem));
    lastStartIndex = m_startIndex = 0;
    StartRoutine(*this, FillGradually());
}

void UIVertical::Refresh(int count, UpdateListItemEvent updateItem) {
    if (!IsReady())
        return;
    BeginList(count, std::move(updateItem));
    if (m_listCount > 0) {
        FindRange();
        lastStartIndex = m_startIndex;
        if (m_endIndex < m_startIndex) {
            LoggerHelper::Error("列表有问题！");
            return;
        }
        for (int entry = m_startIndex; entry <= m_endIndex; ++entry)
            ShowNext(entry);
    }
    ShowListCount(m_showCount);
}

void UIVertical::BeginList(int count, UpdateListItemEvent updateItem) {
    // A fill still under way would go on adding records to the new list.
    StopRoutines(*this);
    dic_itemIndex.clear();
    m_updateItem = std::move(updateItem);
    m_listCount = std::max(count, 0);
    m_showCount = std::min(m_listCount, m_createCount);
    // Rounds up: 10 entries in 4 columns make 3 rows. With items 100 high and gaps of 10 the
    // content is 320 high; an empty list would come to -10, hence the limit at 0.
    const int rowSum = m_listCount / columnCount + (m_listCount % columnCount != 0);
    m_rectHeigh = std::max(0, itemHeight * rowSum + offsetY * (rowSum - 1));
    itemParent->SetSizeDelta(Vec2(m_rectWidth, m_rectHeigh));
}

// Waits after entries 0, 3, 6 and so on. IsReady() is asked again after each wait, as the content
// or template may have gone by then.
Routine UIVertical::FillGradually() {
    for (int entry = 0; entry < m_showCount && IsReady(); ++entry) {
        ShowNext(entry);
        if (entry % ItemsPerFrame == 0)
            co_await NextFrame{};
    }
    if (!IsReady())
        co_return;
    ShowListCount(m_showCount);
    OnValueChange({}); // catches up with any scrolling in the meantime
}

void UIVertical::ShowNext(int entry) {
    Transform& item = GetItem(static_cast<int>(dic_itemIndex.size()));
    dic_itemIndex.push_back({entry, &item});
    SetItem(item, entry);
}

// Children left from an earlier list are used again before the template is copied.
Transform& UIVertical::GetItem(int index) {
    Transform& item = index < itemParent->ChildCount() ? itemParent->GetChild(index)
                                                       : itemObj->Instantiate(itemParent.Get()).GetTransform();
    item.SetLocalScale(Vec3(1));
    return item;
}

void UIVertical::SetItem(Transform& item, int entry) {
    item.SetLocalPosition(Vec3(GetPos(entry), 0));
    item.GetObject().SetName(std::to_string(entry));
    m_updateItem(&item, entry);
}

Vec2 UIVertical::GetPos(int entry) const {
    // The division drops the fraction towards zero, so in 3 columns entry 5 gets -5 / 3 = -1, the
    // second row, and column 2.
    return Vec2(m_xMidAdd, 0) +
           Vec2((itemWidth + offsetX) * (entry % columnCount), (itemHeight + offsetY) * (-entry / columnCount));
}

// With 3 columns and a pitch of 110, y 250 lies in row 2 and gives entry 6. At exactly 330 row 2
// is still the answer, because a full multiple steps back one row. Near the bottom the last
// m_createCount entries are taken, so the start needn't be the first of a row.
int UIVertical::GetStartIndex(float y) const {
    const auto pitch = static_cast<float>(itemHeight + offsetY);
    if (y <= static_cast<float>(itemHeight) || pitch <= 0)
        return 0;
    if (y >= static_cast<float>(m_rectHeigh) - m_maskSize.y)
        return std::max(0, m_listCount - m_createCount);
    return columnCount * (static_cast<int>(y / pitch) - (std::fmod(y, pitch) == 0));
}

void UIVertical::FindRange() {
    // The limit keeps the range inside the list: with 20 entries and 15 items it starts at 5 at
    // the latest and ends at 19.
    m_startIndex = std::min(GetStartIndex(itemParent->LocalPosition().y), m_listCount - m_showCount);
    m_endIndex = m_startIndex + m_showCount - 1;
}

void UIVertical::ShowListCount(int count) {
    if (itemParent->ChildCount() < count)
        return;
    for (int i = 0; i < itemParent->ChildCount(); ++i)
        itemParent->GetChild(i).GetObject().SetActive(i < count);
}

void UIVertical::OnValueChange(Vec2) {
    // Until every item has its record, moving them would clash with the fill, which calls here
    // itself once it is done.
    const bool isFilling = std::ssize(dic_itemIndex) < m_showCount;
    if (!IsReady() || isFilling || m_listCount <= m_createCount)
        return;
    FindRange();
    if (std::exchange(lastStartIndex, m_startIndex) == m_startIndex)
        return;
    // Range and records are equally long, so each missing entry finds a free item. When the range
    // goes from 0-5 to 3-8, the items of 0, 1 and 2 take 6, 7 and 8, and the others aren't filled
    // again.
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
