/*
 * Checks what players read above the fighters: health bars, shortened numbers, floating hit texts,
 * and the wrapper that passes triggers to an animator. The tests drive a running Arena, change
 * health or hand over a hit, let game time pass, and then read fill amounts, texts and colours
 * from the live elements. Bars and texts are reused between owners, so several tests look for
 * traces of the previous use.
 */
#include "battle/entities/EnemyEntity.h"
#include "battle/entities/HeroEntity.h"
#include "battle/world/GameLogic.h"
#include "combat/damage/EntityHealth.h"
#include "engine/animation/Animator.h"
#include "engine/core/Json.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/field/AnimatorControl.h"
#include "presentation/field/BleedCritiView.h"
#include "presentation/field/Elements.h"
#include "presentation/field/FieldToUI.h"
#include "presentation/field/HealthViewBase.h"
#include "tests/support/game/Arena.h"
#include "tests/support/game/SpawnNow.h"

using namespace Engine;

namespace {

class HealthBar : public Arena {
protected:
    void SetUp() override {
        Start();
        m_Hero = &AddHero(Middle);
        // The bar arrives some steps after the hero, so the fixture waits for it; otherwise the
        // raw pointer taken next would be null.
        ASSERT_TRUE(RunUntil([this] { return bool(m_Hero->healthView); }));
        m_Bar = m_Hero->healthView.Get();
    }

    void SetHealth(int points) { m_Hero->GetEntityHealth()->SetCurHP(points); }
    float FillOf(std::string_view part) { return RequireElement<Image>(m_Bar->GetTransform(), part)->FillAmount(); }
    float Fill() { return FillOf("HPBar_Fill"); }
    float Trail() { return FillOf("HPBar_Fill_W"); }

    HeroEntity* m_Hero = nullptr;
    HealthViewBase* m_Bar = nullptr;
};

// 400 points give a fill of 0.4, so the hero has 1000 in full. The fill drops within UpdateUI,
// while the trail is still above 0.401 after 1.1 s and arrives by 1.22 s. Since the game is paused
// throughout, the trail must not depend on game time.
TEST_F(HealthBar, DropsAtOnceAndItsTrailFollowsEvenInAPause) {
    GameLogic::SetPause(true);
    SetHealth(400);
    m_Bar->UpdateUI();
    EXPECT_FLOAT_EQ(Fill(), 0.4f);
    EXPECT_EQ(RequireElement<Text>(m_Bar->GetTransform(), "HPText")->GetText(), "400");
    Run(1.1f);
    EXPECT_GT(Trail(), 0.401f);
    Run(0.12f);
    EXPECT_FLOAT_EQ(Trail(), 0.4f);
}

TEST_F(HealthBar, ShowsShields) {
    // Health stays at 500 of 1000 and the trail shows health plus shield. A shield of 300 gives
    // 800/1000 = 0.8. With 800 the sum of 1300 exceeds the full health and becomes the new scale,
    // so the fill shrinks to 500/1300 and the trail is 1.
    const struct {
        int Shield;
        float Fill, Trail;
    } cases[] = {{300, 0.5f, 0.8f}, {800, 500.0f / 1300, 1}, {500, 0.5f, 1}, {0, 0.5f, 0.5f}};
    SetHealth(500);
    for (const auto& c : cases) {
        m_Bar->UpdateShieldUI(c.Shield);
        Run(1.1f);
        EXPECT_FLOAT_EQ(Fill(), c.Fill) << c.Shield;
        EXPECT_FLOAT_EQ(Trail(), c.Trail) << c.Shield;
    }
    // Two of five charges left fill the shield image to 2/5 and empty both health images. With
    // none left, the health images return to 0.5.
    m_Bar->UpdateLimitShieldUI(5, 2);
    EXPECT_EQ(Vec3(FillOf("HPBar_Shield"), Fill(), Trail()), Vec3(0.4f, 0, 0));
    m_Bar->UpdateLimitShieldUI(5, 0);
    EXPECT_EQ(Vec3(FillOf("HPBar_Shield"), Fill(), Trail()), Vec3(0, 0.5f, 0.5f));
}

TEST_F(HealthBar, KeepsNothingOfItsLastOwner) {
    m_Bar->UpdateLimitShieldUI(5, 2);
    SetHealth(100);
    m_Bar->UpdateUI();
    m_Hero->DespawnHealthBar();
    // One of five would show 0.2, so the unchanged 0.4 proves that a released bar ignores updates.
    m_Bar->UpdateLimitShieldUI(5, 1); // a shield that outlasts the bar
    EXPECT_FLOAT_EQ(FillOf("HPBar_Shield"), 0.4f);

    HeroEntity& next = AddHero(Middle);
    ASSERT_TRUE(RunUntil([&] { return bool(next.healthView); }));
    // The same bar must come back for the new hero, or the checks below would say nothing about
    // leftovers.
    ASSERT_EQ(next.healthView.Get(), m_Bar);
    Run(0.1f);
    EXPECT_EQ(Vec3(FillOf("HPBar_Shield"), Fill(), Trail()), Vec3(0, 1, 1));

    // The first hero still has 100 points, so a second Init that took effect would show 0.1
    // instead of 1.
    m_Bar->Init(m_Hero);
    EXPECT_EQ(Fill(), 1);
    EXPECT_TRUE(m_Log.Has("不需要初始化两次 "));
}

TEST_F(HealthBar, FloatsOverItsOwnersTop) {
    m_Hero->GetTransform().SetPosition(Middle + Vec3(2, 0, -3));
    Steps();
    EXPECT_EQ(m_Bar->GetComponent<RectTransform>()->AnchoredPosition(),
              *FieldToUI(m_Hero->TopTransform()->Position()) + Vec2(0, 30.5f));
}

TEST(Numbers, AreShortened) {
    // Whole thousands are cut, not rounded: 100999 becomes 100k. Below 100000 the number stays as
    // it is.
    for (const auto& [value, text] : {std::pair{99999, "99999"}, {100999, "100k"}, {150000, "150k"}})
        EXPECT_EQ(HealthViewBase::LongToString(value), text);
    // Here one decimal is kept and halves go up, so 1250 gives 1.3k. The unit is chosen before
    // rounding, which is why 999999 reads 1000.0k and not 1.0m.
    for (const auto& [value, text] : {std::pair{"999", "999"},
                                      {"+50", "+50"},
                                      {"1000", "1.0k"},
                                      {"1250", "1.3k"},
                                      {"999999", "1000.0k"},
                                      {"1234567", "1.2m"},
                                      {"2500000000", "2.5b"}})
        EXPECT_EQ(BleedCritiView::LargeNumber(value), text);
}

using FloatingText = Arena;

TEST_F(FloatingText, TellsTheHitAndStartsEachUseInItsTemplatesColour) {
    Start();
    Transform* hero = &AddHero(Middle).GetTransform();
    Transform* enemy = &AddEnemy(Middle + Vec3(0, 0, 4)).GetTransform();
    const Color white, frost{27 / 255.0f, 172 / 255.0f, 1, 1};
    const struct {
        Transform* Over;
        int Damage;
        // Names the one flag to set on the hit; null leaves it a plain hit. The order of the cases
        // matters too: white ones follow frost ones, so a reused text that kept its last tint
        // would fail.
        bool DamageResult::* Flag;
        const char* Shown;
        Color Tint;
    } cases[] = {{enemy, 12, nullptr, "12", frost},
                 {enemy, 12, &DamageResult::Miss, "miss", white},
                 {enemy, 8000, &DamageResult::Parry, "8000(Parry)", frost},
                 {enemy, -50, nullptr, "+50", white},
                 {enemy, -1500, nullptr, "1.5k", white},
                 {enemy, 2500, &DamageResult::Crit, "2.5k", white},
                 {hero, 1'000'000, nullptr, "1000000", frost},
                 {hero, 1'234'567, nullptr, "1.2m", frost}};
    for (const auto& c : cases) {
        DamageResult hit(c.Damage);
        hit.EleType = EleType::Frost;
        if (c.Flag)
            hit.*c.Flag = true;
        Transform& view = SpawnNow("prefab_UI_Scene_Fnt_Hit_Miss", GameNode::UI3DRoot());
        view.GetComponent<BleedCritiView>()->SetValue(c.Over, hit);
        EXPECT_EQ(RequireElement<Text>(view, "Text")->GetText(), c.Shown);
        EXPECT_EQ(RequireElement<Text>(view, "Text")->GetColor(), c.Tint) << c.Shown;

        Run(0.5f);
        const Vec2 drift = RectTransform::Of(&view)->AnchoredPosition() - *FieldToUI(c.Over->Position());
        EXPECT_TRUE(std::abs(drift.x) <= 100 && drift.y > 8.5f && drift.y < 69) << drift.x << " " << drift.y;
        // After 0.9 s in all the text has switched itself off, which makes it free for the next
        // case.
        Run(0.4f);
        EXPECT_FALSE(view.GetObject().ActiveInHierarchy());
    }
}

using AnimatorWrapper = Arena;

TEST_F(AnimatorWrapper, TakesOnlyTheDeathOfADeadOwnerAndFindsClipsByAction) {
    Start();
    EnemyEntity& enemy = AddEnemy(Middle);
    Animator& animator = *enemy.GetComponent<Animator>();
    animator.SetController(std::make_shared<AnimatorController>(ParseJson(R"({
        "clips": {"Actor_Attack1_Ani": {"length": 0.7}}, "states": {"idle": null, "other": "Actor_Attack1_Ani"},
        "transitions": [{"to": "other", "trigger": "hit"}, {"to": "other", "trigger": "die"}]})")));
    AnimatorControl control(enemy);
    // The action name alone finds the clip Actor_Attack1_Ani. An action without a clip gives 0,
    // and so does a control built on the bare animator instead of the enemy.
    EXPECT_FLOAT_EQ(control.GetAnimatorLength("attack1"), 0.7f);
    EXPECT_EQ(control.GetAnimatorLength("attack2"), 0);
    EXPECT_EQ(AnimatorControl(&animator).GetAnimatorLength("attack1"), 0);

    enemy.Dead = true;
    // No step runs between setting and reading, so a trigger that was let through is still set
    // when GetBool asks.
    control.SetTrigger("hit");
    control.SetTrigger("die");
    EXPECT_FALSE(control.GetBool("hit"));
    EXPECT_TRUE(control.GetBool("die"));

    AnimatorControl none(nullptr);
    none.SetTrigger("die");
    EXPECT_FALSE(none.IsPlaying(""));
    EXPECT_EQ(none.GetCurAnimatorRatio(), 0);
}

} // namespace
