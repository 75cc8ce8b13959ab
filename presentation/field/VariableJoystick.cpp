/*
 * Moves the stick's background to the finger and back to its resting place, and fades the whole
 * joystick. A press sets the opacity and the place before Joystick handles it; a release, or being
 * disabled while held, goes through ReturnToRest, which notes the pointer that held the stick.
 * OnDrag uses that note to turn a drag into a new press when the stick is free. In the steering
 * lesson, press and release also close and reopen the guide.
 */
#include "presentation/field/VariableJoystick.h"

#include "battle/state/BattleManager.h"
#include "battle/state/GuideSteps.h"
#include "engine/core/Describe.h"
#include "engine/ui/CanvasGroup.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/Elements.h"
#include "presentation/field/JoystickSettings.h"
#include "shell/game/LevelConst.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// The tutorial's level that teaches steering.
bool IsSteeringLesson() {
    const BattleManager& battle = Battle();
    return battle.CurrentChapter() == LevelConst::NewbieChapterID &&
           battle.CurrentLevel() == LevelConst::NewbieLevel_Move;
}

} // namespace

void VariableJoystick::Describe(TypeBuilder<VariableJoystick>& type) {
    DescribeEnum<JoystickType>(
        {{"Fixed", JoystickType::Fixed}, {"Floating", JoystickType::Floating}, {"Dynamic", JoystickType::Dynamic}});
    type.Base<Joystick>()
        .Field("joystickType", &VariableJoystick::joystickType)
        .Field("m_BannerUpHeight", &VariableJoystick::m_BannerUpHeight)
        .Method("RefreshJoyStick", &VariableJoystick::RefreshJoyStick)
        .Method("SetMode", &VariableJoystick::SetMode);
}

void VariableJoystick::OnEnable() {
    // Set before RefreshJoyStick, because JoystickSettings falls back on these two values when the
    // player has saved none.
    m_JoySize = 100;
    m_JoyAlpha = 60;
    // Undoes the lowering done by OnDisable. The flag keeps the first enabling, which no lowering
    // came before, from raising the background.
    if (std::exchange(m_IsLowered, false))
        background->SetAnchoredPosition(background->AnchoredPosition() + Vec2(0, m_BannerUpHeight));
    RefreshJoyStick();
}

void VariableJoystick::OnStart() {
    Joystick::OnStart();
    // Must be noted before SetMode, which in Fixed mode moves the background to fixedPosition and
    // would otherwise send it to 0, 0.
    fixedPosition = background->AnchoredPosition();
    SetMode(joystickType);
    SetAlpha(IsSteeringLesson() ? 0 : JoystickSettings::joystickAlpha());
}

void VariableJoystick::OnDisable() {
    if (!background)
        return;
    if (m_PointDown) // the finger's release won't reach it any more, and its next use would find it taken
        ReturnToRest();
    // Relative to the current position, so it has to follow ReturnToRest, which sets an absolute
    // one. With a rest at 200 and a height of 50 the background waits at 150, and OnEnable brings
    // it back to 200.
    background->SetAnchoredPosition(background->AnchoredPosition() - Vec2(0, m_BannerUpHeight));
    m_IsLowered = true;
}

void VariableJoystick::RefreshJoyStick() {
    if (!m_BackGround)
        m_BackGround = RequireElement(GetTransform(), "Background");
    const float size = JoystickSettings::joystickSize();
    m_BackGround->SetLocalScale({size, size, 1});
    SetAlpha(JoystickSettings::joystickAlpha());
}

void VariableJoystick::SetMode(JoystickType type) {
    joystickType = type;
    if (type != JoystickType::Fixed)
        return;
    background->SetAnchoredPosition(fixedPosition);
    background->GetObject().SetActive(true);
}

void VariableJoystick::OnPointerDown(const PointerEvent& event) {
    if (m_PointDown)
        return;
    SetAlpha(JoystickSettings::joystickAlpha());
    if (IsSteeringLesson())
        UIManager::CloseUI(ViewConst::prefab_Guide_Variable_Joystick, /*recoveryLast=*/true);
    if (joystickType != JoystickType::Fixed)
        PlaceBackground(Vec2(0), ScreenPointToAnchoredPosition(event.Position));
    Joystick::OnPointerDown(event);
}

void VariableJoystick::OnDrag(const PointerEvent& event) {
    const bool mayHaveIt = event.PointerId == m_LastHolder || !event.PressHit.Target;
    if (!m_PointDown && mayHaveIt && IsActiveAndEnabled()) {
        // A copy, since the drag itself must keep its current position. For a finger pressed at x
        // 100 and now at 160, a stick that isn't Fixed is placed at 100, and the drag passed on
        // below still carries 160.
        PointerEvent press = event;
        press.Position = event.PressPosition; // so that it drives on the way it did
        OnPointerDown(press);
    }
    Joystick::OnDrag(event);
}

void VariableJoystick::OnPointerUp(const PointerEvent& event) {
    // The release of any other finger must not free the stick.
    if (IsHeldBy(event))
        OnPointerUp();
}

void VariableJoystick::OnPointerUp() {
    if (!m_PointDown)
        return;
    ReturnToRest();
    // Until the tutorial is done, each release in the lesson hides the stick and brings the guide
    // back; the next press reverses both.
    if (IsSteeringLesson() && !GuideSteps::IsTutorialDone()) {
        SetAlpha(0);
        UIManager::ShowUI(ViewConst::prefab_Guide_Variable_Joystick, UIOpenType::Replace);
    }
}

void VariableJoystick::ReturnToRest() {
    PlaceBackground({0.5f, 0}, fixedPosition);
    // Read before Release lets go of the pointer; OnDrag compares later events with it.
    m_LastHolder = m_PointId;
    Release();
}

void VariableJoystick::PlaceBackground(Vec2 anchor, Vec2 position) {
    // The size is read before the anchors change and written back afterwards, so that the change
    // can't alter it. The position comes last because it is measured from the new anchors.
    const Vec2 size = background->Size();
    background->SetAnchors(anchor, anchor);
    background->SetSize(size);
    background->SetAnchoredPosition(position);
}

void VariableJoystick::SetAlpha(float alpha) {
    // Looked up on first need, as RefreshJoyStick already gets here from OnEnable. Without a
    // CanvasGroup the opacity is simply left alone.
    if (!m_CanvasGroup)
        m_CanvasGroup = GetComponent<CanvasGroup>();
    if (m_CanvasGroup)
        m_CanvasGroup->SetAlpha(alpha);
}
