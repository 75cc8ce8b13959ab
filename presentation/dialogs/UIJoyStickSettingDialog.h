#pragma once

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Slider.h"
#include "presentation/dialogs/PausingDialog.h"
#include "presentation/field/JoystickSettings.h"

/// The joystick's size and opacity, with a preview, and the switch of the damage numbers. Only `ClickSure` stores them.
/// Data: the name of the panel to open after that.
class UIJoyStickSettingDialog final : public PausingDialog, public JoystickSettings {
public:
    static void Describe(Engine::TypeBuilder<UIJoyStickSettingDialog>& type);

    void SetData(const Engine::ValueList& objs) override;
    void OnOpen() override;

    void SliderSizeAdd();
    void SliderSizeSubtract();
    void SliderTransparentAdd();
    void SliderTransparentSubtract();
    void VariableSizeChange(float value);
    void VariableTransParentChange(float value);
    void ClickOnDamageDisPlay();
    void ClickOffDamageDisPlay();
    void ClickSure();
    void ClickClose();

private:
    void ShowDamageNumbers(bool show);

    bool m_ShowDamageNumber = true;
    std::string reopenPanelName;

    // Set by the template.
    Engine::Handle<Engine::CanvasGroup> m_Variable;
    Engine::Handle<Engine::Transform> m_PreviewSize;
    Engine::Handle<Engine::SceneObject> onDamageDisplay, offDamageDisplay;
    Engine::Handle<Engine::Slider> sliderSize, sliderTransparent;
};
