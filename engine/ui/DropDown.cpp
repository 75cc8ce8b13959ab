/*
 * Holds a clamped index into the options and builds its list afresh at each opening, as child
 * objects with a canvas of their own. A click on a row closes the list and then sets the index; a
 * click elsewhere meets the blocker and just closes it. The m_List handle alone tells whether the
 * list is open.
 */
#include "engine/ui/DropDown.h"

#include "engine/core/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace Engine {

namespace {

constexpr int ListSortingOrder = 30000;
/// Larger than any screen, wherever the list lies.
constexpr float BlockerSize = 100000;
constexpr Color RowColor{0.96f, 0.96f, 0.96f, 1};
constexpr Color ChosenRowColor{0.72f, 0.85f, 1, 1};
constexpr Color RowTextColor{0.1f, 0.12f, 0.2f, 1};

Button& MakeButton(RectTransform& rect, Color color) {
    rect.GetObject().AddComponent<Image>().SetColor(color);
    return rect.GetObject().AddComponent<Button>();
}

} // namespace

void DropDown::Describe(TypeBuilder<DropDown>& type) {
    // A template's own values are no change, and may come in any order.
    type.Base<Control>()
        .Field("Options", &DropDown::m_Options,
               [](DropDown& list, std::vector<std::string> options) {
                   list.IsAwake() ? list.SetOptions(std::move(options)) : void(list.m_Options = std::move(options));
               })
        .Field("Index", &DropDown::m_Index,
               [](DropDown& list, int index) { list.IsAwake() ? list.SetIndex(index) : void(list.m_Index = index); })
        .Field("Label", &DropDown::m_Label)
        .Property("IsOpen", &DropDown::IsOpen)
        .Method("SetIndexSilently", &DropDown::SetIndexSilently)
        .Method("Open", &DropDown::Open)
        .Method("Close", &DropDown::Close);
    DescribeEvent(type, "OnValueChanged", &DropDown::OnValueChanged);
}

void DropDown::SetOptions(std::vector<std::string> options) {
    // The open rows were built from the old options and capture their indices, so they go before
    // the options are replaced.
    Close();
    m_Options = std::move(options);
    SetIndexSilently(m_Index);
}

void DropDown::SetIndex(int index) {
    // Compares after clamping: with three options and index 2 chosen, SetIndex(9) ends at 2 again
    // and raises no event.
    const int before = m_Index;
    SetIndexSilently(index);
    if (m_Index != before)
        OnValueChanged(m_Index);
}

void DropDown::SetIndexSilently(int index) {
    // The order of min and max matters for an empty list: min gives -1, then max lifts it to 0.
    // The cast keeps the size minus one signed.
    m_Index = std::max(0, std::min(index, static_cast<int>(m_Options.size()) - 1));
    if (m_Label)
        m_Label->SetText(m_Options.empty() ? "" : m_Options[m_Index]);
}

void DropDown::Open() {
    if (IsOpen() || m_Options.empty())
        return;
    RectTransform& list = RectTransform::Create("List", &GetTransform());
    list.Stretch();
    m_List = &list.GetObject();
    // Overriding the order makes the canvas drawn apart, so it is not cut by clips round the
    // control. Without a raycaster of its own its rows would take no touches.
    Canvas& canvas = m_List->AddComponent<Canvas>();
    canvas.SetOverrideSorting(true);
    canvas.SetSortingOrder(ListSortingOrder);
    m_List->AddComponent<CanvasRaycaster>();

    // Created before the rows, so it lies behind them and catches only the clicks that miss them.
    RectTransform& blocker = RectTransform::Create("Blocker", &list);
    blocker.SetSizeDelta(Vec2(BlockerSize));
    MakeButton(blocker, {0, 0, 0, 0}).OnClick.Add({this, &DropDown::Close});
    for (int index = 0; index < std::ssize(m_Options); ++index)
        AddRow(list, index);
}

void DropDown::AddRow(RectTransform& list, int index) {
    // Each row is as large as the control, so its anchors count in rows.
    RectTransform& row = RectTransform::Create("Option " + std::to_string(index), &list);
    // Row 0 spans -1 to 0, right below the control, and row 2 spans -3 to -2.
    row.SetAnchors(Vec2(0, -index - 1), Vec2(1, -index));
    row.SetOffsets({0, 0}, {0, 0});
    // Closes first, so listeners of OnValueChanged already find the list shut.
    const auto choose = [this, index] {
        Close();
        SetIndex(index);
    };
    MakeButton(row, index == m_Index ? ChosenRowColor : RowColor).OnClick.Add({this, choose});

    RectTransform& label = RectTransform::Create("Label", &row);
    label.Stretch();
    Text& text = label.GetObject().AddComponent<Text>();
    text.SetText(m_Options[index]);
    text.SetColor(RowTextColor);
    if (m_Label) {
        text.SetFont(m_Label->GetFont());
        text.SetFontSize(m_Label->FontSize());
    }
}

void DropDown::Close() {
    // The handle is emptied before the object is destroyed, so IsOpen is false at once and a
    // second Close does nothing.
    if (SceneObject* list = std::exchange(m_List, nullptr).Get())
        list->Destroy();
}

void DropDown::OnPointerClick(const PointerEvent& event) {
    if (Accepts(event))
        Open();
}

void DropDown::OnSubmit() {
    if (IsOpen())
        Close();
    else if (IsInteractable())
        Open();
}

void DropDown::OnEnable() {
    Control::OnEnable();
    // Values set before waking were stored unchecked; this clamps the index and fills the label.
    SetIndexSilently(m_Index);
}

void DropDown::OnDisable() {
    Control::OnDisable();
    Close();
}

} // namespace Engine
