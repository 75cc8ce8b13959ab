#pragma once

#include "engine/ui/ControlEvent.h"
#include "engine/ui/PointerEvents.h"
#include "engine/ui/UIComponent.h"

namespace Engine {

/// What buttons, toggles and sliders share: they can be switched off, and tint a graphic while pressed or off. Touches
/// reach a control through a ray-catching graphic on its object or below it.
class Control : public UIComponent, public PointerDownHandler, public PointerUpHandler, public SelectHandler {
public:
    static void Describe(TypeBuilder<Control>& type);

    /// The control's own switch. One that is off still keeps touches from what lies behind it.
    bool Interactable() const { return m_Interactable; }
    void SetInteractable(bool interactable);
    /// Whether it is enabled, and its own switch and those of the canvas groups above it are on.
    bool IsInteractable() const;
    bool IsPressed() const { return m_Pressed; }

    /// The graphic that is tinted: that of its own object, unless set.
    Graphic* TargetGraphic() const;

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnSelect() override {}

protected:
    void OnEnable() override;
    void OnDisable() override;

    /// Whether this event may operate it.
    bool Accepts(const PointerEvent& event) const { return event.Button == PointerButton::Left && IsInteractable(); }

private:
    void ShowState();

    Handle<Graphic> m_TargetGraphic;
    Color m_PressedTint{0.8f, 0.8f, 0.8f, 1};
    Color m_DisabledTint{0.75f, 0.75f, 0.75f, 0.55f};
    bool m_Interactable = true;
    bool m_Pressed = false;
};

} // namespace Engine
