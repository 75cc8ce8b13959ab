#pragma once

#include "framework/ui/UIBase.h"
#include "presentation/hud/CountDown.h"

namespace Engine {
class CanvasGroup;
class Image;
} // namespace Engine
class BossHealth;
class BossHealthView;
class Entity;
struct BossStageData;

/// The top bar of the boss stage. It adds up the damage dealt to the boss for the report, and fills its bar against the
/// thresholds of the table `BossStage`; each one passed earns a box and makes the boss hit harder.
class UITalentTop : public LumoFramework::UIBase {
public:
    static void Describe(Engine::TypeBuilder<UITalentTop>& type);

    UITalentTop();
    ~UITalentTop() override;

    void MakeBossHP();
    /// A hit that comes while the bar is still filling isn't counted, not for the report either.
    void LostHP(int tankId, std::int64_t lostHp);
    /// Flies the boxes that are due.
    void MakeReward();
    Engine::Image* m_Boss_Process() const;

    /// The flag has no effect.
    void ShowCopyTimeTop(const Engine::Action& timeRanOutCallBack, bool showStar);
    void StartTopTimer();
    void StopTimeDown() { m_CountDown.Stop(); }
    void ClickPause();

protected:
    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnBackground(bool inBackground) override { m_CountDown.OnBackground(inBackground); }

private:
    void Listen(bool listens);
    void ForgetDamage();
    void ShowDamageBar(const std::vector<Entity*>& bosses);
    /// The first row of that group, or null.
    const BossStageData* FindGroup(int group) const;
    void FlyOneBox();
    void OnBoxArrived(Engine::Transform& box);

    Engine::Handle<Engine::SceneObject> pauseGo;
    Engine::Handle<Engine::CanvasGroup> m_BossHPObj;
    Engine::Handle<BossHealthView> m_BossHealthView;
    Engine::Handle<Engine::Text> m_BoxCount;
    Engine::Handle<Engine::Animator> boxAnimator;
    /// The template of the flying boxes, which go under its parent.
    Engine::Handle<Engine::Transform> FlyBox;
    CountDown m_CountDown;

    /// Only tells of the hits.
    std::unique_ptr<BossHealth> m_bossHealth;
    Engine::LifeHandle<Entity> BossEntity;
    /// Where the boss was last seen.
    Engine::Vec3 m_BossPosition{0};
    std::vector<const BossStageData*> curBossStageDatas;
    /// The group that the bar fills towards; 0 before the first hit.
    int NextGroup = 0;
    /// The last group that got its box.
    int CurRewardIndex = -1;
    bool isFilling = false;
};
