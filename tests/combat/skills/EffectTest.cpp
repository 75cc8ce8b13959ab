/*
 * Checks how long effects, tips and screen effects stay and what replaces them. The tests register
 * small prefabs under the names that the effect code asks for, start the game and let game time
 * pass. Whether an effect is still there is read from the children of its parent, from the toast
 * layer or from a life handle.
 */
#include "combat/effects/AutoDespawnView.h"
#include "combat/effects/BulletLookAtCamera.h"
#include "combat/effects/EffectManager.h"
#include "combat/effects/TimedEffect.h"
#include "combat/skills/AbilitySystem.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIManager.h"
#include "tests/combat/skills/SkillArena.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

class Effects : public SkillArena {
protected:
    static EffectManager& Manager() { return InjectorFactory::Get<EffectManager>(); }
};

TEST_F(Effects, ATimedEffectGoesAfterItsGameTime) {
    AddAsset("Own.prefab", R"({"components": {"AutoDespawnView": {"m_Duration": 2}}})");
    Start();
    Transform& holder = SceneObject::Create("Holder").GetTransform();
    // Kept, the prefab's own 2 s last 100 steps; otherwise the requested 1 s wins, which is 50
    // steps.
    for (const auto& [keepsOwn, steps] : {std::pair{true, 100}, {false, 50}}) {
        SpawnTimedEffect({.Name = "prefab_Own", .Parent = &holder, .Seconds = 1, .KeepsOwnDuration = keepsOwn});
        ASSERT_TRUE(RunUntil([&] { return holder.ChildCount() == 1; }));
        // Three seconds at time scale 0 are longer than either duration, so an effect that counted
        // real time would be gone before the steps are counted.
        Time::SetTimeScale(0);
        Run(3);
        Time::SetTimeScale(1);
        EXPECT_NEAR(StepsUntil([&] { return holder.ChildCount() == 0; }), steps, 1);
    }
}

TEST_F(Effects, TheDespawnCallbackRunsOnce) {
    AddAsset("Own.prefab", R"({"components": {"AutoDespawnView": {"m_Duration": 0.1}}})");
    Start();
    int calls = 0;
    Manager().AddEffect("prefab_Own", nullptr, [&](Transform* effect) {
        effect->GetComponent<AutoDespawnView>()->SetOnDespawnCallback([&] { ++calls; });
    });
    Run(0.3f);
    // The second effect sets no callback. If it gets the first one's object back, a callback left
    // on that object would raise the count to 2.
    Manager().AddEffect("prefab_Own", nullptr);
    Run(0.3f);
    EXPECT_EQ(calls, 1);
}

TEST_F(Effects, ABillboardFacesTheCameraAndSpins) {
    Start();
    SceneObject& flat = SceneObject::Create("Flat");
    flat.AddComponent<BulletLookAtCamera>().Z = 10;
    // The first step turns the object to the camera, so that the angle measured afterwards
    // contains only the spin: 4 steps of 10 degrees each.
    Steps();
    const Vec3 up = flat.GetTransform().Up();
    Steps(4);
    EXPECT_LT(AngleBetween(flat.GetTransform().Forward(), -Camera::Main()->GetTransform().Forward()), 0.1);
    EXPECT_NEAR(AngleBetween(flat.GetTransform().Up(), up), 40, 0.1);
}

TEST_F(Effects, ANewTipReplacesTheOldAndStaysFourSeconds) {
    AddAsset("SkillTips.prefab", R"({"components": {"RectTransform": {}}, "children": [
        {"name": "jiantou", "components": {"RectTransform": {}}},
        {"name": "Words", "components": {"RectTransform": {}, "Text": {}}}]})");
    Start();
    const RectTransform& target = RectTransform::Create("Icon", UIManager::DialogLayerParent());
    const auto tip = [] { return Manager().ToastLayer()->GetObject().GetComponentInChildren<Text>(); };
    Manager().ShowTip(target, "first");
    Run(1);
    Manager().ShowTip(target, "second");
    // Now 4.9 s have passed since the first tip and 3.9 s since the second. The first tip's timer
    // must not close its successor, which goes between 3.9 and 4.1 s of its own time.
    Run(3.9f);
    ASSERT_NE(tip(), nullptr);
    EXPECT_EQ(tip()->GetText(), "second");
    Run(0.2f);
    EXPECT_EQ(tip(), nullptr);
    Manager().ShowTip(target, "third");
    // A click closes the tip at once, without waiting for a step.
    EffectManager::SomethingClick();
    EXPECT_EQ(tip(), nullptr);
}

TEST_F(Effects, ACastsScreenEffectReplacesTheOneBefore) {
    AddAsset("Flash.prefab", R"({"components": {"RectTransform": {"SizeDelta": [50, 50]}}})");
    AddStep(900000, Kind::ResetRotateSpeed, 0);
    AddRow("Skill", "ID=900001 Kind=4 TimeLineID=900000 UIEffect=prefab_Flash");
    Start();
    AbilitySystem& abilities = *AddEnemy(Middle).GetAbilitySystem();
    abilities.AddAbility(900001);
    ASSERT_TRUE(abilities.ExecuteInitiativeAbility(nullptr, 1));
    Run(1);
    // The handle follows this one effect and turns false when it goes, even after the manager has
    // put another in its place.
    const LifeHandle<Transform> first = Manager().InitiativeSkillUIEffect;
    ASSERT_TRUE(first);
    // The prefab asks for 50 by 50, but the size delta is set to zero when the effect is shown.
    EXPECT_EQ(RectTransform::Of(first.Get())->SizeDelta(), Vec2());
    ASSERT_TRUE(abilities.ExecuteInitiativeAbility(nullptr, 1));
    EXPECT_FALSE(first);
    // The time starts anew with the second cast: its effect is still there after 4.9 s and gone
    // after 5.2 s.
    Run(4.9f);
    EXPECT_TRUE(Manager().InitiativeSkillUIEffect);
    Run(0.3f);
    EXPECT_FALSE(Manager().InitiativeSkillUIEffect);
}

} // namespace
