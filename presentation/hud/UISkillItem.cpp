/*
 * Drives one hero's skill button from two sources: energy signals, filtered by entity id, and a
 * fixed-step poll of the cool-down timer that EntityManager holds for the heroes. InitData must
 * run first, since it stores the parent bar and finds the widgets that the other methods
 * dereference. Energy isn't kept in a field: the fill image holds it, and Use reads it back. A tap
 * and auto mode both end in Use, which checks its conditions and posts a signal for the entity
 * instead of casting itself.
 */
#include "presentation/hud/UISkillItem.h"

#include "battle/entities/EntityManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/GuideSteps.h"
#include "battle/world/GameLogic.h"
#include "combat/effects/TimedEffect.h"
#include "engine/core/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/resources/AtlasManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/Elements.h"
#include "presentation/field/Listening.h"
#include "presentation/field/UIToEntityUseSkillSignal.h"
#include "presentation/hud/UIGameSkill.h"

#include <fmt/core.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

/// The tutorial points at the auto switch from this much energy on, with this text.
constexpr float HintFrom = 0.96f;
constexpr int HintText = 125006;

} // namespace

void UISkillItem::Describe(TypeBuilder<UISkillItem>& type) {
    type.Base<UIBase>().Field("RectTrans", &UISkillItem::RectTrans).Property("MEntityId", &UISkillItem::MEntityId);
}

void UISkillItem::InitData(int actorId, int entityId, float fill, UIGameSkill* parentUI) {
    m_ParentUI = parentUI;
    m_ActorId = actorId;
    m_EntityId = entityId;
    // The exchange sets the flag and returns its old value, so binding the button to another hero
    // later skips the lookup and doesn't subscribe the handlers again.
    if (!std::exchange(HasInit, true)) {
        FindElements();
        m_Button->OnClick.Add({this, &UISkillItem::UseSkill});
        SetListening<UpdateSkillEnergySignal>(true, {this, &UISkillItem::SetFillAmount});
    }
    ResetSkillItem(fill);

    const auto showIcon = [this, actorId](AtlasManager::SpritePtr icon) {
        // The sprite comes through a callback, and the item may have been bound to another actor
        // by then; a late icon for the old one is dropped.
        if (m_ActorId == actorId)
            m_TankIcon->SetSprite(std::move(icon));
    };
    AtlasManager::GetSprite(fmt::format("UI_Role_{0}_1_Tex", actorId), {this, showIcon});
}

void UISkillItem::FindElements() {
    const Transform& root = *RectTrans;
    m_Button = root.GetComponent<Button>();
    m_TankIcon = ComponentOf<Image>(root.FindDescendant("TankIcon"));
    m_ActiveImage = ComponentOf<Image>(root.FindDescendant("ActiveBg"));
    m_CDFill = ComponentOf<Image>(root.FindDescendant("CDFill"));
    m_CDText = ComponentOf<Text>(root.FindDescendant("CDText"));
    m_FillImage = ComponentOf<Image>(root.FindDescendant("Fill"));
    m_FullEffect = root.FindDescendant("UI_GameSkill_Full_Effect");
    m_EnergyBg = root.FindDescendant("Energy");
}

void UISkillItem::ResetSkillItem(float fill) {
    Enable = true;
    // Needs m_ParentUI already set, because SetFillAmount asks the bar for its auto mode.
    SetFillAmount(m_EntityId, fill, /*isBuff=*/false);
    EntityManager::SetSkillCDTime(0, EntityType::Hero);
    SetButtonInteractable(true);
}

void UISkillItem::SetButtonInteractable(bool interactable) {
    m_Button->SetInteractable(interactable);
}

void UISkillItem::OnHeroDead() {
    Enable = false;
    SetFillAmount(m_EntityId, 0, /*isBuff=*/false);
    ShowCooldown(0);
    SetButtonInteractable(false);
}

void UISkillItem::OnClear() {
    SetListening<UpdateSkillEnergySignal>(false, {this, &UISkillItem::SetFillAmount});
}

void UISkillItem::SetFillAmount(int id, float amount, bool isBuff) {
    if (id != m_EntityId)
        return;
    const bool isFull = amount >= 1;
    m_FillImage->SetFillAmount(amount);
    m_ActiveImage->SetEnabled(isFull);
    m_FullEffect->GetObject().SetActive(isFull);
    if (isBuff) {
        SpawnTimedEffect({.Name = ViewConst::prefab_UI_GameSkill_EnergyUp_Effect,
                          .Parent = m_EnergyBg.Get(),
                          .Seconds = 1,
                          .KeepsOwnDuration = true});
    }

    UIGameSkill& bar = *m_ParentUI;
    // The hint comes just before the button is full: 0.97 opens the guide, while casting still
    // waits for 1.
    if (amount >= HintFrom && !bar.MAuto() && UIGameSkill::IsAutoLesson() && !GuideSteps::IsTutorialDone()) {
        bar.SetAutoButtonActive(true);
        UIManager::ShowUI(ViewConst::prefab_UIInGameGuide, UIOpenType::Stack, {}, {0, HintText, bar.AutoButton});
    }
    if (isFull && bar.MAuto())
        Use(/*isForce=*/false);
}

void UISkillItem::UseSkill() {
    if (!GameLogic::Paused())
        Use(/*isForce=*/true);
}

// Gives up silently unless control is allowed, the shown energy is full and the shared cool-down
// has run out. The fill isn't emptied here; it stays until the next SetFillAmount.
void UISkillItem::Use(bool isForce) {
    if (UIGameSkill::CanControl && m_FillImage->FillAmount() >= 1 && EntityManager::HeroSkillCDTimer <= 0)
        Post<UIToEntityUseSkillSignal>(m_EntityId, isForce);
}

void UISkillItem::OnFixedStep(float) {
    if (Enable)
        ShowCooldown(EntityManager::GetSkillCDTimer(EntityType::Hero));
}

void UISkillItem::ShowCooldown(float secondsLeft) {
    const bool runs = secondsLeft > 0;
    m_CDText->SetEnabled(runs);
    // Divides only while time is left, so a total of 0 after a reset does no harm. With 3 of 12
    // seconds left the fill is 0.25.
    m_CDFill->SetFillAmount(runs ? secondsLeft / EntityManager::HeroSkillCDTime : 0);
    if (runs)
        m_CDText->SetText(fmt::format("{:.1f}", std::round(secondsLeft * 10) / 10));
}
