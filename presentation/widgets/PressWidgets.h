#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "presentation/widgets/WidgetEvent.h"

/// Answers a press anywhere on the screen: it hides its object, or leaves the matter to a script.
class UIAnyClickCloseView final : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<UIAnyClickCloseView>& type);

    /// With "UI/Bag.lua", a press calls `Bag.AnyClickDo(rectangle, component)` and hides nothing.
    std::string LuaPath;
    /// Presses on this rectangle don't count. Optional.
    Engine::Handle<Engine::RectTransform> filterRect;

private:
    void OnEnable() override;
    void OnFrame(float deltaTime) override;

    /// A quick tap presses and clicks within one frame, and mustn't close what it opens.
    std::int64_t m_ShownInFrame = -1;
};

/// Tells presses on its rectangle from presses on the rest of the UI.
class UIClickOutSideButton final : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<UIClickOutSideButton>& type);

    WidgetEvent m_ClickInSideEvent;
    WidgetEvent m_ClickOutSideEvent;

private:
    void OnStart() override;
    void OnFrame(float deltaTime) override;

    Engine::Handle<Engine::RectTransform> m_RectTrans;
    Engine::Handle<Engine::Camera> m_UICamera;
    Engine::Handle<Engine::Canvas> m_Canvas;
};

/// A button that repeats while it is held, slowly at first. A hold that has repeated is no click.
class SelfChooseItemPressButton final : public Engine::Button, public Engine::PointerExitHandler {
public:
    static void Describe(Engine::TypeBuilder<SelfChooseItemPressButton>& type);

    void OnPointerDown(const Engine::PointerEvent& event) override;
    void OnPointerUp(const Engine::PointerEvent& event) override;
    void OnPointerExit(const Engine::PointerEvent& event) override;
    void OnPointerClick(const Engine::PointerEvent& event) override;

    /// Real seconds from the press to the first repeat.
    float LongPressDuration = 0.9f;
    /// Silences the rest of this hold.
    bool longPressStop = false;
    WidgetEvent onLongPress;
    WidgetEvent onPointerUp;

private:
    enum class Stage { Waiting, Slow, Fast };

    void OnDisable() override;
    void OnFrame(float deltaTime) override;

    bool _pressed = false;
    bool _handled = false;
    /// The real time of the press, and later of the first repeat.
    float _pressedTime = 0;
    Stage stage = Stage::Waiting;
    /// Real seconds of slow repeats.
    float stagePeriod = 1;
    /// Scaled seconds to the next repeat; carried over from hold to hold.
    float eventCallCounter = 0;
};
