/*
 * Runs the dialogs that explain the battle to the player. The two that stop it take a pause in
 * `OnOpen` and give it back once in `OnClose`, with a flag against repeated closing. One gets its
 * text and its target through `SetData` and may raise a button above itself; the other turns saved
 * pages and sets the battle going when it closes. The joystick guide only closes on a click.
 */
#include "presentation/hud/Guides.h"

#include "battle/world/BattleTopBar.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "engine/core/Describe.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/resources/AtlasManager.h"
#include "framework/ui/LanguageManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/Elements.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

// 0 before the first page has been read, 1 after it, 2 after both. Nothing saved counts as 0.
int PagesRead() {
    return UPlayerPrefs::GetInt(PrefsConst::UpShootGuide, 0);
}

} // namespace

void UIInGameGuide::Describe(TypeBuilder<UIInGameGuide>& type) {
    type.Base<UIBase>()
        .Method("OnMaskClick", &UIInGameGuide::OnMaskClick)
        .Method("OnTargetClick", &UIInGameGuide::OnTargetClick);
}

void UIInGameGuide::OnAwake() {
    UIBase::OnAwake();
    RequireElement<Button>(GetTransform(), "Black")->OnClick.Add({this, &UIInGameGuide::OnMaskClick});
}

void UIInGameGuide::SetData(const ValueList& objs) {
    UIBase::SetData(objs);
    if (objs.size() != 3)
        return;
    m_GuideType = ValueAs<int>(objs[0]);
    if (m_GuideType != Pointer && m_GuideType != Picture)
        return;
    Transform& picture = *RequireElement(GetTransform(), "Content/ImageTips");
    Transform& pointer = *RequireElement(GetTransform(), "Content/ContentTips");
    const bool isPicture = m_GuideType == Picture;
    picture.GetObject().SetActive(isPicture);
    pointer.GetObject().SetActive(!isPicture);
    // The two kinds order their data differently: the language id is the third value for a
    // picture, the second for a pointer.
    RequireElement<Text>(isPicture ? picture : pointer, "TipsText")
        ->SetText(LanguageManager::Get(ValueAs<int>(objs[isPicture ? 2 : 1])));
    if (isPicture) {
        RequireElement<Image>(picture, "TipsImage")
            ->SetSprite(AtlasManager::GetAtlasSprite(ValueAs<std::string>(objs[1])));
    } else if (auto* button = dynamic_cast<Button*>(objs[2].AsObject())) {
        Lift(*button);
        RequireElement(pointer, "ArrowNode")->SetPosition(button->GetTransform().Position());
    }
}

// Gives the button a canvas of its own, sorted above the guide, and a raycaster so that it takes
// touches there. Its other click handlers stay, so one touch does the button's usual work and
// closes the guide too.
void UIInGameGuide::Lift(Button& button) {
    constexpr int AboveTheGuide = 280;
    UIManager::SetGuideCamera(false);
    m_TargetButton = &button;
    button.OnClick.Add({this, &UIInGameGuide::OnTargetClick});
    Canvas& canvas = button.GetObject().AddComponent<Canvas>();
    canvas.SetOverrideSorting(true);
    canvas.SetSortingOrder(AboveTheGuide);
    m_TargetCanvas = &canvas;
    m_TargetRaycaster = &button.GetObject().AddComponent<CanvasRaycaster>();
}

void UIInGameGuide::PutTargetBack() {
    // Emptying the handle first makes a second call do nothing. The added components go in the
    // reverse order of `Lift`.
    if (Button* button = std::exchange(m_TargetButton, nullptr).Get()) {
        button->OnClick.Remove({this, &UIInGameGuide::OnTargetClick});
        m_TargetRaycaster->Destroy();
        m_TargetCanvas->Destroy();
    }
}

void UIInGameGuide::OnMaskClick() {
    if (m_GuideType == Picture)
        Close(true);
}

void UIInGameGuide::OnTargetClick() {
    Close(true);
}

void UIInGameGuide::OnOpen() {
    m_HoldsPause = true;
    GameLogic::SetPause(true);
}

void UIInGameGuide::OnClose() {
    PutTargetBack();
    UIManager::SetGuideCamera(true);
    // Without the flag, a repeated close would lift a pause that this guide no longer holds.
    if (std::exchange(m_HoldsPause, false))
        GameLogic::SetPause(false);
}

void UIInGameUpShootGuide::Describe(TypeBuilder<UIInGameUpShootGuide>& type) {
    type.Base<UIBase>()
        .Field("guide1", &UIInGameUpShootGuide::guide1)
        .Field("guide2", &UIInGameUpShootGuide::guide2)
        .Method("OnMaskClick", &UIInGameUpShootGuide::OnMaskClick);
}

void UIInGameUpShootGuide::OnOpen() {
    m_HoldsPause = true;
    GameLogic::SetPause(true);
    // Kept so that `OnClose` can tell whether the same battle is still there.
    m_Visit = BattleVisit::Current();
    guide1->SetActive(PagesRead() == 0);
    guide2->SetActive(false);
}

void UIInGameUpShootGuide::OnMaskClick() {
    const int read = PagesRead();
    if (read != 0 && read != 1)
        return;
    // The first touch saves 1 and turns the page; the second saves 2 and closes, which starts the
    // battle.
    UPlayerPrefs::SetInt(PrefsConst::UpShootGuide, read + 1);
    if (read == 1)
        return Close(true);
    guide1->SetActive(false);
    guide2->SetActive(true);
}

void UIInGameUpShootGuide::OnClose() {
    constexpr int StartText = 51005;
    // The flag guards the whole method, since a repeated close must not start the battle again.
    if (!std::exchange(m_HoldsPause, false))
        return;
    // Comes before the check of the battle, because the pause has to end even when that battle is
    // gone.
    GameLogic::SetPause(false);
    if (!m_Visit) // another battle takes its place
        return;
    UIManager::ShowUI(ViewConst::prefab_UIGameTipsDialog, UIOpenType::Stack, {}, {StartText});
    // The fight and its clock begin only here, after the pause is lifted; without a top bar there
    // is no timer to start.
    GameLogic::BattleState = EBattleState::Fighting;
    if (GameNode::GameTop)
        GameNode::GameTop->StartTopTimer();
}

void UIGuideJoyStick::Describe(TypeBuilder<UIGuideJoyStick>& type) {
    type.Base<UIBase>().Method("ClickGuide", &UIGuideJoyStick::ClickGuide);
}

void UIGuideJoyStick::ClickGuide() {
    Close(true);
}
