/*
 * Checks the floating joystick with simulated fingers: who owns it, how far it moves, and what it
 * reports. The fixture writes each event into one string, so a single comparison covers kinds,
 * values and order. The later tests deal with touches that began elsewhere or outlived the stick's
 * being switched off, where a start or an end could easily be lost or doubled.
 */
#include "battle/state/BattleManager.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIProbe.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/ui/UIManager.h"
#include "presentation/field/Elements.h"
#include "presentation/field/JoystickEventPassObj.h"
#include "presentation/field/JoystickSettings.h"
#include "presentation/field/VariableJoystick.h"
#include "tests/support/game/Arena.h"
#include "tests/support/game/SpawnNow.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

class Stick : public Arena {
protected:
    static constexpr Vec2 Touch{300, 500};

    void Create() {
        RectTransform& root = *RectTransform::Of(&SpawnNow("prefab_Variable_Joystick", UIManager::MainLayerParent()));
        root.Stretch();
        m_Stick = root.GetComponent<VariableJoystick>();
        m_Stick->OnMoveStart.Add([this] { m_Heard += "start "; });
        // Directions are logged in whole percent of full deflection, which keeps rounding noise
        // out of the string comparison: half way down reads 0,-50.
        m_Stick->OnMoveSpeed.Add(
            [this](Vec2 way) { m_Heard += fmt::format("{},{} ", RoundToInt(way.x * 100), RoundToInt(way.y * 100)); });
        m_Stick->OnMoveEnd.Add([this] { m_Heard += "end "; });
        Steps();
    }
    RectTransform& Part(std::string_view path) { return *RequireElement<RectTransform>(m_Stick->GetTransform(), path); }
    float Alpha() { return m_Stick->GetComponent<CanvasGroup>()->Alpha(); }

    VariableJoystick* m_Stick = nullptr;
    std::string m_Heard;
};

TEST_F(Stick, ComesToTheFingerStopsAtTheRimAndReturns) {
    Start();
    Create();
    const Vec2 rest = UIProbe::PointOf("Background");
    UIProbe::Press(Touch);
    EXPECT_LT(glm::distance(UIProbe::PointOf("Background"), Touch), 0.01f);
    // The handle follows these 5 units, but no direction is heard for them, so small movements lie
    // in a dead zone.
    UIProbe::MoveTo(Touch + Vec2(5, 0));
    EXPECT_NEAR(Part("Background/Handle").AnchoredPosition().x, 5, 0.01f);
    UIProbe::MoveTo(Touch + Vec2(0, -50));
    // The finger is 200 away, but the handle stops at the rim at 100 and the reported way stays at
    // 100,0.
    UIProbe::MoveTo(Touch + Vec2(200, 0));
    EXPECT_NEAR(Part("Background/Handle").AnchoredPosition().x, 100, 0.01f);
    // The difference is taken around the circle, so -90 and 270 count as the same angle.
    EXPECT_NEAR(DeltaAngle(Part("Background/Arrow").LocalEulerAngles().z, 270), 0, 0.1f);

    // A second finger comes down while the first holds the stick. It must neither steer nor
    // inherit the stick when the first lets go, and its release must not cause another end.
    const PointerEvent second{.PointerId = 1, .Position = {10, 10}, .PressHit = {.Target = &m_Stick->GetObject()}};
    m_Stick->OnPointerDown(second);
    m_Stick->OnDrag(second);
    UIProbe::LetGo();
    m_Stick->OnDrag(second); // still down, but it never had the stick
    m_Stick->OnPointerUp(second);
    EXPECT_EQ(m_Heard, "start 0,-50 100,0 end ");
    EXPECT_EQ(UIProbe::PointOf("Background"), rest);
}

TEST_F(Stick, TakesTheSettingsFromItsFirstEnablingOn) {
    Start();
    // The settings are written before the stick is created because it reads them when first
    // enabled. 0.509 ends up as a scale of 0.5, and the alpha of 150 is capped at 1.
    JoystickSettings::SetJoystickSize(0.509f);
    UPlayerPrefs::SetInt(PrefsConst::User_Setting_JS_Alpha, 150);
    Create();
    EXPECT_EQ(Part("Background").LocalScale(), Vec3(0.5f, 0.5f, 1));
    EXPECT_EQ(Alpha(), 1);
}

TEST_F(Stick, IsFreeAgainAfterBeingDisabledUnderAFinger) {
    Start();
    Create();
    // Pointer 3 exists only through this direct call and never sends an up. Disabling must
    // therefore report the end and free the stick, or the press below would be turned away.
    m_Stick->OnPointerDown({.PointerId = 3, .Position = Touch});
    m_Stick->SetEnabled(false);
    m_Stick->SetEnabled(true);
    UIProbe::Press(Touch);
    EXPECT_EQ(m_Heard, "start end start ");
}

// The tutorial shows an ally at work, and a boss's death plays slowly.
TEST_F(Stick, ComesBackToAFingerThatIsDown) {
    Start();
    Create();
    UIProbe::Press(Touch);
    UIProbe::MoveTo(Touch + Vec2(0, 50));
    for (const bool isPressedMeanwhile : {false, true}) {
        SCOPED_TRACE(isPressedMeanwhile);
        m_Stick->OnPointerUp();
        m_Stick->GetObject().SetActive(false);
        if (isPressedMeanwhile) {
            UIProbe::LetGo();
            UIProbe::Press(Touch);
        }
        // The finger moves on while the stick is off. The later 0,100 is measured from the point
        // of the press; measured from here it would be only 40.
        UIProbe::MoveTo(Touch + Vec2(0, 60));
        m_Stick->GetObject().SetActive(true);
        // Drops what was heard before the return, so the start that follows must belong to the
        // finger already down.
        m_Heard.clear();
        UIProbe::MoveTo(Touch + Vec2(0, 100));
        EXPECT_EQ(m_Heard, "start 0,100 ");
    }
    UIProbe::LetGo();
    EXPECT_EQ(m_Heard, "start 0,100 end ");
}

TEST_F(Stick, TakesAFingerThatCameDownOnAVeilOnceThatIsGone) {
    Start();
    Create();
    // The veil lies on a higher layer and its image catches the press, so the stick hears nothing
    // at first.
    RectTransform& veil = RectTransform::Create("Veil", UIManager::TipsLayerParent());
    veil.Stretch();
    veil.GetObject().AddComponent<Image>();
    UIProbe::Press(Touch);
    UIProbe::MoveTo(Touch + Vec2(0, 100));
    EXPECT_EQ(m_Heard, "");
    veil.GetObject().Destroy();
    // The finger does not move here. Two steps are enough for the stick to notice that it is
    // uncovered and to report the whole way from the press.
    Steps(2);
    EXPECT_EQ(m_Heard, "start 0,100 ") << "also while it rests";
    UIProbe::LetGo();
    EXPECT_EQ(m_Heard, "start 0,100 end ");
}

TEST_F(Stick, ShowsInTheFirstLessonOnlyWhileHeld) {
    AddAsset("Guide_Variable_Joystick.prefab",
             R"({"components": {"RectTransform": {}, "UIBase": {"Layer": "Guide"}}})");
    Start();
    // This chapter together with the unset newbie flag makes it the first lesson. Both must be in
    // place before the stick is created.
    Battle().SetCurrentChapter(10100);
    UPlayerPrefs::SetBool(PrefsConst::Newbie_Battle, false);
    Create();
    for (int touch = 0; touch < 2; ++touch) {
        EXPECT_EQ(Alpha(), 0);
        UIProbe::Press(Touch);
        EXPECT_FLOAT_EQ(Alpha(), 0.6f);
        EXPECT_FALSE(UIManager::GetUI("prefab_Guide_Variable_Joystick"));
        UIProbe::LetGo();
        // The hint closes on the press but comes back some time after the release, hence the wait.
        // The second round shows that the cycle repeats.
        EXPECT_TRUE(RunUntil([] { return UIManager::GetUI("prefab_Guide_Variable_Joystick"); }));
    }
}

TEST_F(Stick, TakesOverATouchThatSlidesOffAnElement) {
    Start();
    Create();
    SceneObject& element = RectTransform::Create("Element", UIManager::MainLayerParent()).GetObject();
    element.AddComponent<Image>();
    element.AddComponent<JoystickEventPassObj>();
    const Vec2 middle = UIProbe::PointOf("Element");
    UIProbe::Press(middle);
    UIProbe::MoveTo(middle + Vec2(30, 0));
    EXPECT_EQ(m_Heard, "");
    // The finger leaves the element here and the stick starts under it. Its centre is this point
    // and not the first press, so 60 further up reads 0,60 and not 80,60.
    UIProbe::MoveTo(middle + Vec2(80, 0));
    UIProbe::MoveTo(middle + Vec2(80, 60));
    m_Stick->SetEnabled(false);
    UIProbe::MoveTo(middle + Vec2(80, 70));
    EXPECT_EQ(m_Heard, "start 0,60 end ");
    // Enabling the stick under the same finger and then lifting it must not add a second end.
    m_Stick->SetEnabled(true);
    UIProbe::LetGo();
    EXPECT_EQ(m_Heard, "start 0,60 end ");
}

} // namespace
