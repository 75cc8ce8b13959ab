/*
 * Binds the battle's heroes to a column of skill buttons and keeps the auto switch in step with a
 * stored preference. OnAwake finds the parts and settles the switch's first state; OnCreate and
 * OnOpenAgain both go through BindButtons, which matches buttons to living heroes by position.
 * While the bar is enabled, a hero's death is passed on to the button that holds his id.
 * CanControl is shared by all bars and decides whether a press on the switch counts.
 */
#include "presentation/hud/UIGameSkill.h"

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/GuideSteps.h"
#include "engine/core/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Toggle.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "presentation/field/Elements.h"
#include "presentation/field/Listening.h"
#include "presentation/hud/UISkillItem.h"
#include "shell/game/LevelConst.h"
#include "tables/lookups/ActorLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// The upper end of a column of one, two and three buttons.
constexpr Vec2 TopPositions[] = {{29.7f, -61.5f}, {29.7f, 25.5f}, {29.7f, 113.5f}};
/// The tutorial's step of pressing the switch.
constexpr int AutoGuideStep = 4;

} // namespace

void UIGameSkill::Describe(TypeBuilder<UIGameSkill>& type) {
    type.Base<UIBase>()
        .Field("SkillList", &UIGameSkill::SkillList)
        .Property("AutoButton", &UIGameSkill::AutoButton, &UIGameSkill::AutoButton)
        .Property("MAuto", &UIGameSkill::MAuto)
        .StaticProperty(
            "CanControl", [] { return CanControl; }, &UIGameSkill::SetControl)
        .Static("SetControl", &UIGameSkill::SetControl)
        .Method("OnCreate", &UIGameSkill::OnCreate)
        .Method("OnOpenAgain", &UIGameSkill::OnOpenAgain)
        .Method("SetAutoButtonActive", &UIGameSkill::SetAutoButtonActive);
}

bool UIGameSkill::IsAutoLesson() {
    const BattleManager& battle = Battle();
    return battle.CurrentChapter() == LevelConst::NewbieChapterID &&
           battle.CurrentLevel() == LevelConst::NewbieLevel_AutoSkill;
}

void UIGameSkill::OnAwake() {
    UIBase::OnAwake();
    Transform& root = GetTransform();
    AutoButton = RequireElement<Button>(root, "Auto");
    m_AutoToggle1 = RequireElement<Toggle>(root, "Auto/Toggle1");
    m_AutoToggle2 = RequireElement<Toggle>(root, "Auto/Toggle2");
    m_XianItem1 = RequireElement(root, "Group/Group2/XianItem1");
    m_XianItem2 = RequireElement(root, "Group/Group2/XianItem2");
    m_TopImage = RequireElement<Image>(root, "Group/Top");
    m_BottomImage = RequireElement<Image>(root, "Group/Bottom");

    const bool isLesson = IsAutoLesson();
    // The stored preference is cleared too, so that it agrees with m_Auto, which starts false in
    // the lesson.
    if (isLesson)
        UPlayerPrefs::SetBool(PrefsConst::Auto_Skill, false);
    // Without control the player could not turn the switch on himself, so it starts on: a stored
    // false with CanControl false still gives true.
    m_Auto = !isLesson && (UPlayerPrefs::GetBool(PrefsConst::Auto_Skill) || !CanControl);
    SetAutoButtonActive(!isLesson);
    ShowAuto();
    AutoButton->OnClick.Add({this, &UIGameSkill::AutoButtonClick});
}

void UIGameSkill::OnEnable() {
    SetListening<HeroDeadSignal>(true, {this, &UIGameSkill::OnHeroDead});
}

void UIGameSkill::OnDisable() {
    SetListening<HeroDeadSignal>(false, {this, &UIGameSkill::OnHeroDead});
}

void UIGameSkill::OnDestroy() {
    UIBase::OnDestroy();
    for (const Handle<UISkillItem>& button : SkillList)
        if (button)
            button->OnClear();
    SkillList.clear();
    // The flag is static, so a script's false would otherwise carry over to the next bar.
    CanControl = true;
}

void UIGameSkill::OnCreate() {
    UIBase::OnCreate();
    if (BindButtons() > 0)
        return;
    // With no button shown there is nothing to fire by itself, so the switch goes, and the two end
    // pieces with it.
    SetAutoButtonActive(false);
    m_TopImage->SetEnabled(false);
    m_BottomImage->SetEnabled(false);
}

void UIGameSkill::OnOpenAgain() {
    UIBase::OnOpenAgain();
    BindButtons();
}

int UIGameSkill::BindButtons() {
    // A copy: a full button may fire as it is bound.
    std::vector<Entity*> heroes = InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Hero);
    // The dead are dropped before the indexing, so the living close up: with the second of three
    // heroes dead, button 1 gets the third.
    std::erase_if(heroes, [](const Entity* hero) { return hero->Dead; });
    int shown = 0;
    for (std::size_t i = 0; i < SkillList.size(); ++i) {
        // A hero without an initiative skill still uses up his index: skill levels 1, 0, 2 show
        // buttons 0 and 2, and shown becomes 2.
        const Entity* hero = i < heroes.size() && heroes[i]->InitiativeSkillLevel > 0 ? heroes[i] : nullptr;
        if (hero) {
            SkillList[i]->InitData(hero->ActorData->ID, hero->EntityId, hero->EnergyRate(), this);
            ++shown;
        }
        SkillList[i]->SetActive(hero != nullptr);
    }

    // The test keeps shown - 1 inside TopPositions. Two buttons take the entry at 25.5 and one
    // piece between them; with none, the pieces stay as they were.
    if (shown >= 1 && shown <= std::ssize(TopPositions)) {
        m_TopImage->GetRectTransform().SetAnchoredPosition(TopPositions[shown - 1]);
        m_XianItem1->GetObject().SetActive(shown >= 2);
        m_XianItem2->GetObject().SetActive(shown >= 3);
    }
    return shown;
}

void UIGameSkill::SetAutoButtonActive(bool active) {
    if (AutoButton)
        AutoButton->GetObject().SetActive(active);
}

void UIGameSkill::AutoButtonClick() {
    if (!CanControl)
        return;
    if (IsAutoLesson() && !GuideSteps::IsTutorialDone())
        GuideSteps::Record(AutoGuideStep);
    m_Auto = !m_Auto;
    // Saved at each accepted press, so that the next bar's OnAwake starts from the same choice.
    UPlayerPrefs::SetBool(PrefsConst::Auto_Skill, m_Auto);
    ShowAuto();
}

void UIGameSkill::OnHeroDead(int id) {
    // HasInit comes first, so a button that was never bound is not asked for an id.
    for (const Handle<UISkillItem>& button : SkillList)
        if (button->HasInit && button->MEntityId() == id)
            button->OnHeroDead();
}

void UIGameSkill::ShowAuto() {
    m_AutoToggle1->SetIsOn(m_Auto);
    m_AutoToggle2->SetIsOn(m_Auto);
}
