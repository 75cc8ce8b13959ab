/*
 * Builds a canvas with a clipped, scrolling view and fills it with plates, the coloured rectangles
 * that carry the controls. Build must come first, since the Add methods put their plates below
 * m_Content and take the font size from it. They give a control no place: the screen does so later
 * with PlaceView and Place, starting from UsedArea.
 */
#include "services/demos/TestPanel.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectClip.h"
#include "engine/ui/ScrollView.h"

#include <algorithm>

using namespace Engine;

namespace {

constexpr Color ViewColor{0.11f, 0.13f, 0.18f, 1};
constexpr Color ButtonColor{0.21f, 0.4f, 0.66f, 1};
constexpr Color FieldColor{0.26f, 0.29f, 0.36f, 1};
constexpr Color MarkColor{0.4f, 0.85f, 0.35f, 1};

// The name is taken by value because it is changed: "in/out" in a label becomes "in-out" in the
// object's name, while the visible text keeps its slash.
RectTransform& AddPlate(std::string name, Transform& parent, Color color) {
    std::ranges::replace(name, '/', '-'); // it would read as a path
    RectTransform& plate = RectTransform::Create(std::move(name), &parent);
    plate.GetObject().AddComponent<Image>().SetColor(color);
    return plate;
}

} // namespace

void TestPanel::Build(Transform& owner, float fontSize) {
    m_FontSize = fontSize;
    m_Canvas = &RectTransform::Create("Canvas", &owner);
    m_Canvas->GetObject().AddComponent<Canvas>();
    m_Canvas->GetObject().AddComponent<CanvasRaycaster>();
    m_View = &AddPlate("View", *m_Canvas, ViewColor);
    m_View->GetObject().AddComponent<RectClip>();
    m_Content = &RectTransform::Create("Content", m_View.Get());
    // Fixes the anchors and the pivot at the upper left corner. The size stays zero until
    // PlaceView sets it, and that call changes nothing but the size.
    Place(*m_Content, {0, 0, 0, 0});
    ScrollView& scroll = m_View->GetObject().AddComponent<ScrollView>();
    scroll.SetContent(m_Content.Get());
    scroll.SetEnds(ScrollEnds::Clamped);
}

Text& TestPanel::AddLabel(RectTransform& parent, const std::string& text) const {
    RectTransform& rect = RectTransform::Create("Label", &parent);
    // Fills the parent, so the text follows whatever size Place gives the plate later.
    rect.Stretch();
    Text& label = rect.GetObject().AddComponent<Text>();
    label.SetFontSize(m_FontSize);
    label.SetText(text);
    return label;
}

RectTransform& TestPanel::AddButton(const std::string& label, Action onClick) {
    RectTransform& plate = AddPlate(label, *m_Content, ButtonColor);
    plate.GetObject().AddComponent<Button>().OnClick.Add(std::move(onClick));
    AddLabel(plate, label);
    return plate;
}

Toggle& TestPanel::AddToggle(const std::string& label) {
    constexpr float BoxSize = 36;
    RectTransform& row = AddPlate(label, *m_Content, ViewColor);
    RectTransform& box = AddPlate("Box", row, FieldColor);
    // Anchored to the middle of the left edge, the box reaches from -18 to 18 and stays a 36-unit
    // square whatever the row's height. The text beside it starts at 46.
    box.SetAnchors({0, 0.5f}, {0, 0.5f});
    box.SetOffsets({0, -BoxSize / 2}, {BoxSize, BoxSize / 2});
    RectTransform& mark = AddPlate("Mark", box, MarkColor);
    mark.SetSizeDelta(Vec2(BoxSize * 0.6f));
    Text& text = AddLabel(row, label);
    text.SetAlignment(TextAlignment::Left);
    text.GetRectTransform().SetOffsetMin({BoxSize + 10, 0});

    Toggle& toggle = row.GetObject().AddComponent<Toggle>();
    toggle.SetMarks(&mark.GetObject(), nullptr);
    return toggle;
}

TextField& TestPanel::AddTextField(const std::string& name) {
    RectTransform& plate = AddPlate(name, *m_Content, FieldColor);
    // Keeps a text that is longer than the plate from being drawn beyond it.
    plate.GetObject().AddComponent<RectClip>();
    TextField& field = plate.GetObject().AddComponent<TextField>();
    field.SetLabel(&AddLabel(plate, ""));
    return field;
}

// A canvas of 1600 by 900 gives left 800, width 800, height 900; one of 900 by 1600 gives 10, 900
// and 800. A square one counts as upright.
TestPanel::Area TestPanel::UsedArea() const {
    const Vec2 screen = m_Canvas->Size();
    return screen.y < screen.x ? Area{screen.x / 2, screen.x / 2, screen.y} : Area{10, screen.x, screen.y / 2};
}

void TestPanel::PlaceView(Rect view, Vec2 contentSize) {
    Place(*m_View, view);
    m_Content->SetSizeDelta(contentSize);
}

// With both anchors in one point the size delta is the size itself. The y is negated because
// places count downward and anchored positions upward: 100 becomes -100.
void TestPanel::Place(RectTransform& element, Rect place) {
    element.SetAnchors({0, 1}, {0, 1});
    element.SetPivot({0, 1});
    element.SetAnchoredPosition({place.x, -place.y});
    element.SetSizeDelta(place.Size());
}
