#pragma once

#include "battle/world/BattleTopBar.h"
#include "presentation/hud/BossBar.h"
#include "presentation/hud/CountDown.h"
#include "presentation/hud/ExperienceBar.h"
#include "presentation/hud/StarBar.h"

/// The top bar of a battle: pause button, level, coins, waves, count-down and boss bar. The fight reaches it as
/// `GameNode::GameTop`, and through signals.
class UIGameTop : public BattleTopBar, public BossBar {
public:
    static void Describe(Engine::TypeBuilder<UIGameTop>& type);

    void OnOpen() override;

    void SetRoundTime(int count) override;
    void SetRoundTime(std::string_view content) override;
    void SetRoundCount(int count, int total) override;
    void SetRoundObjView(bool show) override;

    /// Prepares the stage's count-down, in place of coins and level. The pause button comes back when it starts.
    void ShowCopyTimeTop(const Engine::Action& timeRanOutCallBack, bool showStar);
    void ShowSpecialTimeTop(Engine::Action timeRanOutCallBack) override;
    void StartTopTimer() override;
    void StopTimeDown() override { m_CountDown.Stop(); }
    void HideTimeDown() override;

    /// Also tells the drop logic whether this level has bosses.
    void MakeBossHP();
    /// Counts up, or down, to the battle's gold.
    void UpdatePlayerDropCoin();
    void ClickPause();

protected:
    void OnAwake() override;
    void OnEnable() override { Listen(true); }
    void OnDisable() override;
    void OnBackground(bool inBackground) override { m_CountDown.OnBackground(inBackground); }

private:
    void Listen(bool listens);
    void ShowCoinsAndLevel(bool shown);
    void ShowCoins(int count);
    void UpdateStars();
    /// A revive gives some time back.
    void ResetTrialTimeDown();

    Engine::Handle<Engine::SceneObject> pauseGo;
    Engine::Handle<Engine::SceneObject> m_CoinGo;
    Engine::Handle<Engine::Text> m_DropCoinText;
    Engine::Handle<Engine::SceneObject> m_ExpGo;
    /// The waves' block; a template may lack it.
    Engine::Handle<Engine::Transform> m_RoundObj;
    Engine::Handle<Engine::Text> m_RoundCountText;
    Engine::Handle<Engine::Text> m_RoundTimeText;
    Engine::Handle<Engine::RectTransform> timeNodeRect;

    ExperienceBar m_Experience;
    CountDown m_CountDown;
    StarBar m_Stars;
    /// The stage that the count-down was prepared for; null before.
    const StageData* m_CurStageData = nullptr;
    /// What the coin counter shows, or is on its way to.
    int m_LastCoinCount = 0;
    Engine::Tween m_CoinTween;
};
