/*
 * Turns presses into hiding, script calls or events. UIAnyClickCloseView and UIClickOutSideButton
 * ask NewPress in each frame for a press that has just begun, and test its point against a
 * rectangle. SelfChooseItemPressButton gets pointer events instead, which set its state, and
 * OnFrame reads that state to time the repeats. There _handled carries the outcome of a hold over
 * to OnPointerClick.
 */
#include "presentation/widgets/PressWidgets.h"

#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "engine/ui/EventSystem.h"
#include "framework/core/InjectorFactory.h"
#include "framework/ui/UIManager.h"
#include "presentation/widgets/NewPress.h"
#include "shell/script/LuaLoader.h"
#include "shell/script/LuaManager.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr float SlowRepeatSeconds = 0.1f;
constexpr float FastRepeatSeconds = 0.02f;

} // namespace

void WidgetEvent::Describe(TypeBuilder<WidgetEvent>& type) {
    type.Method("AddListener", &Event::Add)
        .Method("RemoveListener", &Event::Remove)
        .Method("RemoveAllListeners", &Event::Clear)
        .Method("Invoke", &Event::operator());
}

void UIAnyClickCloseView::Describe(TypeBuilder<UIAnyClickCloseView>& type) {
    type.Base<Component>()
        .Field("LuaPath", &UIAnyClickCloseView::LuaPath)
        .Field("filterRect", &UIAnyClickCloseView::filterRect);
}

void UIAnyClickCloseView::OnEnable() {
    m_ShownInFrame = Time::FrameCount();
}

void UIAnyClickCloseView::OnFrame(float) {
    const std::optional<Vec2> press = NewPress();
    if (!press || Time::FrameCount() == m_ShownInFrame ||
        (filterRect && filterRect->Contains(*press, UIManager::UICamera.Get())))
        return;
    // Without a path the object hides itself. With one, hiding is left to the script, and nothing
    // happens if no LuaManager is registered.
    if (LuaPath.empty())
        GetObject().SetActive(false);
    else if (const LuaManager* scripts = InjectorFactory::Find<LuaManager>())
        scripts->CallFunction(LuaLoader::ModuleOf(LuaPath) + ".AnyClickDo", &GetTransform(), this);
}

void UIClickOutSideButton::Describe(TypeBuilder<UIClickOutSideButton>& type) {
    type.Base<Component>()
        .Property("m_ClickInSideEvent", &UIClickOutSideButton::m_ClickInSideEvent)
        .Property("m_ClickOutSideEvent", &UIClickOutSideButton::m_ClickOutSideEvent);
}

void UIClickOutSideButton::OnStart() {
    m_RectTrans = RectTransform::Of(&GetTransform());
    m_UICamera = UIManager::UICamera;
    m_Canvas = Canvas::Above(&GetTransform());
}

void UIClickOutSideButton::OnFrame(float) {
    const std::optional<Vec2> press = NewPress();
    if (!press || !EventSystem::IsPointerOverUI())
        return;
    // Without a rectangle or a canvas, the press counts as outside. A canvas in Screen mode is
    // tested with no camera, other modes with the UI camera.
    const bool inside =
        m_RectTrans && m_Canvas &&
        m_RectTrans->Contains(*press, m_Canvas->Mode() == CanvasMode::Screen ? nullptr : m_UICamera.Get());
    if (inside)
        m_ClickInSideEvent();
    else
        m_ClickOutSideEvent();
}

void SelfChooseItemPressButton::Describe(TypeBuilder<SelfChooseItemPressButton>& type) {
    using Self = SelfChooseItemPressButton;
    type.Base<Button>()
        .Field("LongPressDuration", &Self::LongPressDuration)
        .Field("longPressStop", &Self::longPressStop)
        .Field("stagePeriod", &Self::stagePeriod)
        .Property("eventCallCounter", &Self::eventCallCounter, &Self::eventCallCounter)
        .Property("onLongPress", &Self::onLongPress)
        .Property("onPointerUp", &Self::onPointerUp)
        .Method("OnPointerDown", &Self::OnPointerDown)
        .Method("OnPointerUp", &Self::OnPointerUp)
        .Method("OnPointerExit", &Self::OnPointerExit)
        .Method("OnPointerClick", &Self::OnPointerClick);
}

void SelfChooseItemPressButton::OnPointerDown(const PointerEvent& event) {
    if (!IsInteractable())
        return;
    Button::OnPointerDown(event);
    stage = Stage::Waiting;
    // Cleared by the next press and not by the release, so that a click that follows the release
    // can still see it.
    _handled = false;
    _pressed = true;
    _pressedTime = Time::RealTime();
}

void SelfChooseItemPressButton::OnPointerUp(const PointerEvent& event) {
    Button::OnPointerUp(event);
    _pressed = false;
    longPressStop = false;
    onPointerUp();
}

void SelfChooseItemPressButton::OnPointerExit(const PointerEvent&) {
    // Coming back over the button doesn't resume the hold; that takes a new press.
    _pressed = false;
}

void SelfChooseItemPressButton::OnPointerClick(const PointerEvent& event) {
    if (!_handled)
        Button::OnPointerClick(event);
}

void SelfChooseItemPressButton::OnDisable() {
    Button::OnDisable();
    _pressed = false; // a hidden button never hears of the release
}

void SelfChooseItemPressButton::OnFrame(float deltaTime) {
    if (!_pressed || longPressStop || !IsInteractable())
        return;
    // With the default values, a hold is silent for 0.9 seconds, then repeats about every 0.1
    // seconds for one second, and faster after that. The clock starts anew when the wait ends, so
    // stagePeriod doesn't include the wait.
    const float held = Time::RealTime() - _pressedTime;
    if (stage == Stage::Waiting) {
        if (held < LongPressDuration)
            return;
        _handled = true;
        _pressedTime = Time::RealTime();
        stage = Stage::Slow;
    } else if (held >= stagePeriod) {
        stage = Stage::Fast;
    }

    eventCallCounter -= deltaTime;
    if (eventCallCounter > 0)
        return;
    // At most one repeat is raised in a frame, and lost time isn't made up: at 30 frames a second,
    // the fast stage repeats once a frame.
    eventCallCounter = stage == Stage::Slow ? SlowRepeatSeconds : FastRepeatSeconds;
    onLongPress();
}
