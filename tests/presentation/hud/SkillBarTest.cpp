/*
 * Drives the skill bar with energy signals, taps and cooldowns and checks when it asks for a
 * hero's skill; a last test covers the bottom panel. The SkillBar fixture listens for the bar's
 * requests and appends a letter for each to m_Asked, so one string comparison checks their number,
 * kind and order.
 */
#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/state/GuideSteps.h"
#include "engine/ui/Button.h"
#include "presentation/field/UIToEntityUseSkillSignal.h"
#include "presentation/hud/UIBattleButtom.h"
#include "presentation/hud/UIGameSkill.h"
#include "tests/presentation/hud/Hud.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

class SkillBar : public Hud {
protected:
    /// Of three heroes the second has no initiative skill.
    void SetUp() override {
        // The tutorial test makes the bar open this guide; a blank one keeps out the real panel,
        // which pauses the game.
        AddBlankPanel("UIInGameGuide");
        Start();
        for (const int level : {1, 0, 1}) {
            HeroEntity& hero = AddHero(Middle);
            hero.InitiativeSkillLevel = level;
            // Overwritten on each pass, so it ends as the id of the last hero.
            m_Third = hero.EntityId;
        }
        SignalOf<UIToEntityUseSkillSignal>().AddListener([this](int id, bool isForce) {
            // A request for another hero adds '?', so a wrong id also fails the comparisons with
            // "F" and "a".
            m_Asked += id != m_Third ? '?' : isForce ? 'F' : 'a';
        });
    }
    UIGameSkill& OpenBar() { return Open<UIGameSkill>("prefab_UIGameSkill"); }
    void SetEnergy(float share, bool isBuff = false) { Post<UpdateSkillEnergySignal>(m_Third, share, isBuff); }
    void Tap() { Part<Button>("Group/Group2/Skill3").OnSubmit(); }

    int m_Third = 0;
    /// "F" for each forced request, "a" for each automatic one.
    std::string m_Asked;
};

TEST_F(SkillBar, AFullButtonAsksOnceUnlessPausedOrCoolingDown) {
    // This cooldown is set before the bar opens and must not block the first valid tap below.
    EntityManager::SetSkillCDTime(9, EntityType::Hero);
    OpenBar().OnOpenAgain();
    EXPECT_FALSE(IsShown("Group/Group2/Skill2") || IsShown("Group/Group2/XianItem2"));
    EXPECT_EQ(Part<RectTransform>("Group/Top").AnchoredPosition(), Vec2(29.7f, 25.5f));
    // Neither of the next two taps may ask: the first comes just short of full energy, the second
    // at full energy but during a pause. Full energy alone must not ask either, as auto mode is
    // off.
    SetEnergy(0.99f);
    Tap();
    SetEnergy(1);
    GameLogic::SetPause(true);
    Tap();
    GameLogic::SetPause(false);
    EXPECT_EQ(m_Asked, "");
    Tap();
    EXPECT_EQ(m_Asked, "F");

    EntityManager::SetSkillCDTime(4, EntityType::Hero);
    Run(1);
    SetEnergy(1, /*isBuff=*/true);
    Tap();
    EXPECT_EQ(m_Asked, "F");
    // One of the 4 seconds has passed, so 3.0 remain and the fill stands at 3 / 4 = 0.75.
    EXPECT_EQ(TextOf("Group/Group2/Skill1/CDText"), "3.0");
    EXPECT_NEAR(Part<Image>("Group/Group2/Skill1/CDFill").FillAmount(), 0.75f, 0.01f);
    Run(0.5f);
    // The energy gained as a buff adds a child here that is still present after 0.5 seconds and
    // gone after 1.2.
    EXPECT_EQ(Part("Group/Group2/Skill3/Energy").ChildCount(), 1);
    Run(0.7f);
    EXPECT_EQ(Part("Group/Group2/Skill3/Energy").ChildCount(), 0);

    Post<HeroDeadSignal>(m_Third);
    EXPECT_FALSE(Part<Button>("Group/Group2/Skill3").Interactable());
    // Some 1.8 seconds of the cooldown are left, but a dead hero's countdown is hidden at once.
    EXPECT_FALSE(Part<Text>("Group/Group2/Skill3/CDText").Enabled());
}

TEST_F(SkillBar, FiresByItselfInAutoModeWhichIsRemembered) {
    OpenBar();
    UIProbe::Click("Auto");
    SetEnergy(1);
    EXPECT_EQ(m_Asked, "a");
    EXPECT_TRUE(UPlayerPrefs::GetBool("Auto_Skill"));
}

TEST_F(SkillBar, DoesNothingWithoutControlUntilItIsDestroyed) {
    UIGameSkill::SetControl(false);
    UIGameSkill& bar = OpenBar();
    bar.AutoButtonClick();
    SetEnergy(1);
    Tap();
    // The switch itself still turns to auto without control; it is the requests that are held
    // back.
    EXPECT_TRUE(bar.MAuto());
    EXPECT_EQ(m_Asked, "");
    bar.Close(true);
    Steps();
    // The flag is static and would carry over into later tests if destroying the bar did not set
    // it again.
    EXPECT_TRUE(UIGameSkill::CanControl);
}

TEST_F(SkillBar, TeachesTheSwitchInTheTutorial) {
    Battle().SetCurrentChapter(10100);
    Battle().SetCurrentLevel(1);
    UPlayerPrefs::SetBool(PrefsConst::Newbie_Battle, false);
    UPlayerPrefs::SetInt(PrefsConst::Newbie_Guide_Step_Id, 3);
    UPlayerPrefs::SetBool("Auto_Skill", true);
    UIGameSkill& bar = OpenBar();
    SetEnergy(0.95f);
    // Auto mode was stored as on, yet the tutorial starts with it off and with the switch hidden
    // until energy passes 0.95.
    EXPECT_FALSE(bar.MAuto() || IsShown("Auto"));
    SetEnergy(0.96f);
    EXPECT_TRUE(IsShown("Auto"));
    EXPECT_TRUE(RunUntil([] { return UIManager::GetUI("prefab_UIInGameGuide"); }));
    bar.AutoButtonClick();
    // Pressing the switch completes step 3 and moves the tutorial on.
    EXPECT_EQ(GuideSteps::Current(), 4);
}

using BottomPanel = Hud;

TEST_F(BottomPanel, OpensFromItsTemplateAndIgnoresTheRoundsStart) {
    Start();
    auto& panel = Open<UIBattleButtom>("prefab_UIBattleBottom");
    Events().Dispatch("StartRoundTime");
    EXPECT_EQ(TextOf("Time_tx"), "");
    panel.Close(true);
    Steps();
    // A listener left behind by the closed panel would be called here, so the log must stay free
    // of errors.
    Events().Dispatch("StartRoundTime");
    EXPECT_TRUE(m_Log.Errors().empty());
}

} // namespace
