#pragma once

#include "engine/core/Epoch.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBase.h"

/// Stops the battle to explain something. Data: (1, sprite name, language id) for a picture that any touch closes;
/// (0, language id, button) for a pointer at that button, which alone closes it.
class UIInGameGuide final : public LumoFramework::UIBase {
public:
    static void Describe(Engine::TypeBuilder<UIInGameGuide>& type);

    void SetData(const Engine::ValueList& objs) override;
    void OnOpen() override;
    void OnClose() override;

    void OnMaskClick();
    void OnTargetClick();

private:
    enum GuideType { Pointer = 0, Picture = 1 };

    void OnAwake() override;
    void Lift(Engine::Button& button);
    void PutTargetBack();

    int m_GuideType = Pointer;
    /// `OnClose` can come twice.
    bool m_HoldsPause = false;
    Engine::Handle<Engine::Button> m_TargetButton;
    Engine::Handle<Engine::Component> m_TargetCanvas, m_TargetRaycaster;
};

/// Two pages before the first up-shoot battle, which starts when they have been read.
class UIInGameUpShootGuide final : public LumoFramework::UIBase {
public:
    static void Describe(Engine::TypeBuilder<UIInGameUpShootGuide>& type);

    void OnOpen() override;
    void OnClose() override;

    void OnMaskClick();

private:
    /// `OnClose` can come twice.
    bool m_HoldsPause = false;
    /// The battle that it explains.
    Engine::Ticket m_Visit;

    // Set by the template.
    Engine::Handle<Engine::SceneObject> guide1, guide2;
};

/// Shows a new player how to steer. It takes no pause.
class UIGuideJoyStick final : public LumoFramework::UIBase {
public:
    static void Describe(Engine::TypeBuilder<UIGuideJoyStick>& type);

    void ClickGuide();
};
