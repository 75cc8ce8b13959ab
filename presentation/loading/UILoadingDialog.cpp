/*
 * Fades in a dark cover and a turning image after a delay. OnCreate finds both images and makes
 * them transparent, OnOpen starts three tweens on them, and OnClose kills those.
 */
#include "presentation/loading/UILoadingDialog.h"

#include "engine/core/Describe.h"
#include "presentation/field/Elements.h"

using namespace Engine;
using namespace LumoFramework;

void UILoadingDialog::Describe(TypeBuilder<UILoadingDialog>& type) {
    type.Base<UIBase>();
}

void UILoadingDialog::OnCreate() {
    m_BGImage = RequireElement<Image>(GetTransform(), "Ani/bg");
    m_LoadingImg = RequireElement<Image>(GetTransform(), "Ani/LoadingImage");
    m_BGImage->SetColor({0, 0, 0, 0});
    m_LoadingImg->SetColor({1, 1, 1, 0});
}

void UILoadingDialog::OnOpen() {
    m_Tweeners = {Tween::Fade(*m_BGImage, 0.88f, 0.1f), Tween::Fade(*m_LoadingImg, 1, 0.2f),
                  Tween::LocalRotate(m_LoadingImg->GetTransform(), {0, 0, 360}, 2, Tween::Turn::Full)
                      .SetEase(Ease::Linear)
                      .SetLoops(Tween::Forever)};
    // The delay and the fades use unscaled time, so they go on while game time is stopped.
    for (const Tween& tween : m_Tweeners)
        tween.SetDelay(m_Delay).SetUnscaled();
}

void UILoadingDialog::OnClose() {
    // The rotation loops forever and would never end by itself.
    for (const Tween& tween : m_Tweeners)
        tween.Kill();
}
