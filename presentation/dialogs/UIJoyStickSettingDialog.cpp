/*
 * Lets the player tune the joystick against a live preview and choose whether damage numbers show.
 * OnOpen loads the stored values into the sliders and the switch; from then on slider changes
 * reach only the preview, and the switch buttons only a member. ClickSure writes all three
 * settings, closes, opens the panel that SetData named and refreshes a joystick that is in play.
 * ClickClose leaves without writing.
 */
#include "presentation/dialogs/UIJoyStickSettingDialog.h"

#include "battle/world/GameNode.h"
#include "combat/damage/FloatingText.h"
#include "engine/core/Describe.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/ui/UIManager.h"
#include "presentation/field/VariableJoystick.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// Five steps cross its range.
void Nudge(Slider& slider, float steps) {
    // A step is a fifth of the slider's own range. For the size slider that is (1.1 - 0.25) / 5 =
    // 0.17, so one step up from 0.5 asks for 0.67.
    slider.SetValue(slider.GetValue() + steps * ((slider.MaxValue() - slider.MinValue()) / 5));
}

} // namespace

void UIJoyStickSettingDialog::Describe(TypeBuilder<UIJoyStickSettingDialog>& type) {
    type.Base<PausingDialog>()
        .Field("m_Variable", &UIJoyStickSettingDialog::m_Variable)
        .Field("m_PreviewSize", &UIJoyStickSettingDialog::m_PreviewSize)
        .Field("onDamageDisplay", &UIJoyStickSettingDialog::onDamageDisplay)
        .Field("offDamageDisplay", &UIJoyStickSettingDialog::offDamageDisplay)
        .Field("sliderSize", &UIJoyStickSettingDialog::sliderSize)
        .Field("sliderTransparent", &UIJoyStickSettingDialog::sliderTransparent)
        .Method("SliderSizeAdd", &UIJoyStickSettingDialog::SliderSizeAdd)
        .Method("SliderSizeSubtract", &UIJoyStickSettingDialog::SliderSizeSubtract)
        .Method("SliderTransparentAdd", &UIJoyStickSettingDialog::SliderTransparentAdd)
        .Method("SliderTransparentSubtract", &UIJoyStickSettingDialog::SliderTransparentSubtract)
        .Method("VariableSizeChange", &UIJoyStickSettingDialog::VariableSizeChange)
        .Method("VariableTransParentChange", &UIJoyStickSettingDialog::VariableTransParentChange)
        .Method("ClickOnDamageDisPlay", &UIJoyStickSettingDialog::ClickOnDamageDisPlay)
        .Method("ClickOffDamageDisPlay", &UIJoyStickSettingDialog::ClickOffDamageDisPlay)
        .Method("ClickSure", &UIJoyStickSettingDialog::ClickSure)
        .Method("ClickClose", &UIJoyStickSettingDialog::ClickClose);
}

void UIJoyStickSettingDialog::SetData(const ValueList& objs) {
    UIBase::SetData(objs);
    // Only the first value counts, and only if it is a string. An empty list or another type
    // leaves the name empty, and ClickSure then opens no panel.
    const std::string* name = objs.empty() ? nullptr : objs.front().If<std::string>();
    reopenPanelName = name ? *name : "";
}

void UIJoyStickSettingDialog::OnOpen() {
    // The range goes in before the value, so that the stored size is set against 0.25 to 1.1 and
    // not against the template's range. The opacity slider keeps the range it came with.
    sliderSize->SetMinValue(0.25f);
    sliderSize->SetMaxValue(1.1f);
    sliderSize->SetValue(joystickSize());
    sliderTransparent->SetValue(joystickAlpha());
    // A slider whose value hasn't changed tells nobody.
    VariableSizeChange(sliderSize->GetValue());
    VariableTransParentChange(sliderTransparent->GetValue());
    // With no stored choice the numbers count as shown.
    ShowDamageNumbers(UPlayerPrefs::GetBool(FloatingText::ShowNumbersKey, true));
}

void UIJoyStickSettingDialog::SliderSizeAdd() {
    Nudge(*sliderSize, 1);
}

void UIJoyStickSettingDialog::SliderSizeSubtract() {
    Nudge(*sliderSize, -1);
}

void UIJoyStickSettingDialog::SliderTransparentAdd() {
    Nudge(*sliderTransparent, 1);
}

void UIJoyStickSettingDialog::SliderTransparentSubtract() {
    Nudge(*sliderTransparent, -1);
}

void UIJoyStickSettingDialog::VariableSizeChange(float value) {
    m_PreviewSize->SetLocalScale({value, value, 1});
}

void UIJoyStickSettingDialog::VariableTransParentChange(float value) {
    m_Variable->SetAlpha(value);
}

void UIJoyStickSettingDialog::ShowDamageNumbers(bool show) {
    // Holds the choice until ClickSure stores it. Of the two objects exactly one is active.
    m_ShowDamageNumber = show;
    onDamageDisplay->SetActive(show);
    offDamageDisplay->SetActive(!show);
}

void UIJoyStickSettingDialog::ClickOnDamageDisPlay() {
    PlayClick();
    ShowDamageNumbers(true);
}

void UIJoyStickSettingDialog::ClickOffDamageDisPlay() {
    PlayClick();
    ShowDamageNumbers(false);
}

void UIJoyStickSettingDialog::ClickSure() {
    PlayClick();
    UPlayerPrefs::SetBool(FloatingText::ShowNumbersKey, m_ShowDamageNumber);
    SetJoystickSize(sliderSize->GetValue());
    SetJoystickAlpha(sliderTransparent->GetValue());
    Close(true);
    if (!reopenPanelName.empty())
        UIManager::ShowUI(reopenPanelName, UIOpenType::Replace);
    // Refreshes only when there is both a hero and a joystick, and after the setters above, so the
    // new size and opacity are already in place.
    if (GameNode::HeroEntityScript() && GameNode::JoyStick())
        GameNode::JoyStick()->RefreshJoyStick();
}

void UIJoyStickSettingDialog::ClickClose() {
    PlayClick();
    Close(true);
}
