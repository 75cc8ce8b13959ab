#pragma once

#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "framework/ui/UIBase.h"

/// A cover that stays clear through a short wait; in a longer one it darkens and shows a spinner.
class UILoadingDialog final : public LumoFramework::UIBase {
public:
    static void Describe(Engine::TypeBuilder<UILoadingDialog>& type);

    void OnCreate() override;
    void OnOpen() override;
    void OnClose() override;

private:
    /// Real seconds before anything shows.
    static constexpr float m_Delay = 1;

    Engine::Handle<Engine::Image> m_BGImage;
    Engine::Handle<Engine::Image> m_LoadingImg;
    std::array<Engine::Tween, 3> m_Tweeners;
};
