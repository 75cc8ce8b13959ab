#pragma once

#include "engine/ui/Control.h"

namespace Engine {

/// A value between two ends, shown as a bar and set by pressing or dragging. The template names the parts, both
/// optional: "Fill" covers that share of its parent (or is a filled image), "Knob" rides along its parent.
class Slider : public Control, public DragHandler, public MoveHandler {
public:
    static void Describe(TypeBuilder<Slider>& type);

    /// After each change, by the player or by code, also when a new end moves the value.
    ControlEvent<float> OnValueChanged;

    float GetValue() const { return m_Value; }
    /// Clamped to the range.
    void SetValue(float value);
    void SetValueSilently(float value);
    float MinValue() const { return m_MinValue; }
    float MaxValue() const { return m_MaxValue; }
    void SetMinValue(float value);
    void SetMaxValue(float value);
    /// 0 at the minimum, 1 at the maximum.
    float NormalizedValue() const;
    void SetNormalizedValue(float share) { SetValue(glm::mix(m_MinValue, m_MaxValue, share)); }

    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    bool WantsDragThreshold() const override { return false; }
    void OnMove(Vec2 direction) override;

protected:
    void OnEnable() override;

private:
    int Axis() const { return m_Vertical ? 1 : 0; }
    void ShowValue();

    Handle<RectTransform> m_Fill;
    Handle<RectTransform> m_Knob;
    float m_MinValue = 0;
    float m_MaxValue = 1;
    float m_Value = 0;
    bool m_WholeNumbers = false;
    /// From bottom to top instead of from left to right.
    bool m_Vertical = false;
};

} // namespace Engine
