/*
 * Keeps a number within a range and shows it through the anchors or fill amount of its parts.
 * Presses and drags become a share of the track, arrow-like moves become steps, and both go
 * through SetValue, which rounds, clamps, redraws and then raises the event if the value differs.
 * The silent setter does the same without the event, and enabling uses it to bring stored fields
 * into range.
 */
#include "engine/ui/Slider.h"

#include "engine/core/Describe.h"
#include "engine/render/Camera.h"
#include "engine/ui/Image.h"

namespace Engine {

void Slider::Describe(TypeBuilder<Slider>& type) {
    // A template may give the value before the range, so until the slider first shows, its fields are only stored.
    const auto field = [&](std::string name, float Slider::* member, void (Slider::*set)(float)) {
        type.Field(std::move(name), member, [=](Slider& slider, float value) {
            if (slider.IsAwake())
                (slider.*set)(value);
            else
                slider.*member = value;
        });
    };
    field("MinValue", &Slider::m_MinValue, &Slider::SetMinValue);
    field("MaxValue", &Slider::m_MaxValue, &Slider::SetMaxValue);
    field("Value", &Slider::m_Value, &Slider::SetValue);
    type.Base<Control>()
        .Field("WholeNumbers", &Slider::m_WholeNumbers)
        .Field("Vertical", &Slider::m_Vertical)
        .Field("Fill", &Slider::m_Fill)
        .Field("Knob", &Slider::m_Knob)
        .Property("NormalizedValue", &Slider::NormalizedValue, &Slider::SetNormalizedValue)
        .Method("SetValueSilently", &Slider::SetValueSilently);
    DescribeEvent(type, "OnValueChanged", &Slider::OnValueChanged);
}

void Slider::SetValue(float value) {
    const float before = m_Value;
    SetValueSilently(value);
    if (m_Value != before)
        OnValueChanged(m_Value);
}

void Slider::SetValueSilently(float value) {
    // Rounding comes before clamping: in a range of 0 to 10 with whole numbers, 3.6 becomes 4 and
    // 12.3 becomes 10. If the ends are crossed, the minimum wins.
    m_Value = std::max(m_MinValue, std::min(m_WholeNumbers ? std::round(value) : value, m_MaxValue));
    ShowValue();
}

void Slider::SetMinValue(float value) {
    m_MinValue = value;
    // Passing the old value through again clamps it to the new range, and raises the event only if
    // that moved it.
    SetValue(m_Value);
}

void Slider::SetMaxValue(float value) {
    m_MaxValue = value;
    SetValue(m_Value);
}

float Slider::NormalizedValue() const {
    // An empty or reversed range gives 0 instead of a division by zero.
    return m_MaxValue > m_MinValue ? (m_Value - m_MinValue) / (m_MaxValue - m_MinValue) : 0;
}

void Slider::OnPointerDown(const PointerEvent& event) {
    Control::OnPointerDown(event);
    // A press already sets the value, before the pointer has moved.
    OnDrag(event);
}

void Slider::OnDrag(const PointerEvent& event) {
    if (!Accepts(event))
        return;
    // The track is the parent of the knob, or else of the fill, or else the slider itself, since
    // the parts are anchored within their parent. On a track from -100 to 100, a pointer at 50
    // gives 150 / 200 = 0.75. Shares outside 0 to 1 are clamped by SetValue.
    const RectTransform* part = m_Knob ? m_Knob.Get() : m_Fill.Get();
    const RectTransform* parent = part ? RectTransform::Of(part->Parent()) : nullptr;
    const RectTransform& track = parent ? *parent : GetRectTransform();
    const std::optional<Vec2> point = track.ScreenToLocal(event.Position, event.PressHit.EventCamera.Get());
    if (point && track.Size()[Axis()] > 0)
        SetNormalizedValue((*point - track.GetRect().Min())[Axis()] / track.Size()[Axis()]);
}

void Slider::OnMove(Vec2 direction) {
    // A full move steps by 1 for whole numbers, otherwise by a tenth of the range: 0.5 for 0 to 5.
    if (IsInteractable())
        SetValue(m_Value + direction[Axis()] * (m_WholeNumbers ? 1 : (m_MaxValue - m_MinValue) / 10));
}

void Slider::OnEnable() {
    Control::OnEnable();
    SetValueSilently(m_Value);
}

void Slider::ShowValue() {
    const float share = NormalizedValue();
    if (RectTransform* fill = m_Fill.Get()) {
        if (auto* image = fill->GetComponent<Image>(); image && image->Fill() != ImageFill::None) {
            image->SetFillAmount(share);
        } else {
            // The fill stretches from the parent's lower left corner to the share along the axis,
            // and over the whole parent across it.
            Vec2 max(1);
            max[Axis()] = share;
            fill->SetAnchors(Vec2(0), max);
        }
    }
    if (RectTransform* knob = m_Knob.Get()) {
        // Both anchors meet at the share along the axis; those across it stay as the template set
        // them.
        Vec2 min = knob->AnchorMin(), max = knob->AnchorMax();
        min[Axis()] = max[Axis()] = share;
        knob->SetAnchors(min, max);
    }
}

} // namespace Engine
