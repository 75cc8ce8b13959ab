#pragma once

#include "engine/ui/Control.h"

namespace Engine {

/// A control that a click switches on and off. The template names the objects that show each state ("OnMark",
/// "OffMark"; both optional).
class Toggle : public Control, public PointerClickHandler, public SubmitHandler {
public:
    static void Describe(TypeBuilder<Toggle>& type);

    /// After each change, by the player or by code.
    ControlEvent<bool> OnValueChanged;

    bool IsOn() const { return m_IsOn; }
    void SetIsOn(bool on);
    void SetIsOnSilently(bool on);
    /// A mark may be null.
    void SetMarks(SceneObject* onMark, SceneObject* offMark);

    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override;

protected:
    void OnEnable() override;

private:
    Handle<SceneObject> m_OnMark;
    Handle<SceneObject> m_OffMark;
    bool m_IsOn = false;
};

} // namespace Engine
