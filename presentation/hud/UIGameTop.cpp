/*
 * Finds the blocks of a battle's top bar and changes them on signals and on direct calls from the
 * fight. The count-down takes two steps: ShowCopyTimeTop or ShowSpecialTimeTop prepares it with a
 * time and a callback, and StartTopTimer sets it going. Its OnShown hook leads to UpdateStars,
 * which hands the star bar the stage in m_CurStageData and the battle's time left. The coin
 * counter runs apart from this, as a tween towards the battle's gold.
 */
#include "presentation/hud/UIGameTop.h"

#include "battle/state/BattleCommandEvent.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/GuideSteps.h"
#include "battle/world/GameDropItemManager.h"
#include "battle/world/GameNode.h"
#include "engine/core/Describe.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/Elements.h"
#include "presentation/field/Listening.h"
#include "tables/Tables.h"
#include "tables/lookups/StageLookups.h"

#include <fmt/core.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

// The row's id, not a number of seconds: ResetTrialTimeDown looks the seconds up in the global
// table.
constexpr int ReviveSecondsRow = 1103;
constexpr float CoinCountSeconds = 0.5f;
/// Where the time goes to make room for the stars.
constexpr Vec2 TimeOverStars{0, 20};

} // namespace

void UIGameTop::Describe(TypeBuilder<UIGameTop>& type) {
    type.Base<UIBase>().Method("ClickPause", &UIGameTop::ClickPause);
}

void UIGameTop::OnAwake() {
    BattleTopBar::OnAwake();
    GameNode::GameTop = this;
    Transform& content = *RequireElement(GetTransform(), "Content");
    pauseGo = &RequireElement(content, "But-Pause")->GetObject();
    m_CoinGo = &RequireElement(content, "But-Coins")->GetObject();
    m_DropCoinText = RequireElement<Text>(content, "But-Coins/Text (TMP)");
    m_ExpGo = &RequireElement(content, "But-Dengji")->GetObject();
    // The wave parts are optional, so they are found without RequireElement, and the setters that
    // use them test the handle first.
    m_RoundObj = content.Find("But_Wave");
    m_RoundCountText = ComponentOf<Text>(content.Find("But_Wave/Wave"));
    m_RoundTimeText = ComponentOf<Text>(content.Find("But_Wave/NextWave"));
    timeNodeRect = RequireElement<RectTransform>(content, "But-Time/TimeNode");
    FindBossBar(GetTransform());
    m_CountDown.Find(GetTransform());
    m_CountDown.OnShown = {this, &UIGameTop::UpdateStars};
    // The stars are searched for under the count-down's block, so m_CountDown.Find must have run
    // before this.
    m_Stars.Find(m_CountDown.Block().GetTransform());

    m_CountDown.Block().SetActive(false);
    MakeBossHP();
    m_Experience.InitPlayerExp(m_ExpGo->GetTransform());
    // A battle with a test tank, whose id is above 0, shows neither coins nor level.
    ShowCoinsAndLevel(Battle().TestTankID <= 0);
}

void UIGameTop::OnOpen() {
    BattleTopBar::OnOpen();
    // The counter starts at the present gold without counting up, and the next
    // UpdatePlayerDropCoin counts from here.
    m_LastCoinCount = Battle().CurGold();
    ShowCoins(m_LastCoinCount);
    if (GuideSteps::IsTutorialDone())
        return;
    // Until the tutorial is done, the direct children of Content are hidden, except the boss
    // block. The result of Find is used untested because OnAwake has already required Content.
    for (const Transform* block : GetTransform().Find("Content")->Children())
        if (block->GetObject().Name() != "BossHpParent")
            block->GetObject().SetActive(false);
}

void UIGameTop::OnDisable() {
    Listen(false);
    // After Listen(false) the stop signal no longer reaches the bar, so the count-down is stopped
    // here.
    StopTimeDown();
}

// One list serves both directions, so each signal is removed with the same target and method it
// was added with. Some go straight to m_Experience or m_CountDown; a new signal belongs in this
// list, or it would need its own removal in OnDisable.
void UIGameTop::Listen(bool listens) {
    SetListening<CreateBossHPSignal>(listens, {this, &UIGameTop::MakeBossHP});
    SetListening<CreateEnemyFromTimeLineSignal>(listens, {this, &UIGameTop::NewEnemyFromTimeLine});
    SetListening<PlayerUpdateDropCoinSignal>(listens, {this, &UIGameTop::UpdatePlayerDropCoin});
    SetListening<PlayerAddExpSignal>(listens, {&m_Experience, &ExperienceBar::UpdatePlayerExp});
    SetListening<PlayerReturnHomeSignal>(listens, {&m_Experience, &ExperienceBar::ClearExpAnim});
    SetListening<CopyShowTimeSignal>(listens, {this, &UIGameTop::ShowCopyTimeTop});
    SetListening<TrialStartTimerSignal>(listens, {this, &UIGameTop::StartTopTimer});
    SetListening<TrialStopTimeSignal>(listens, {this, &UIGameTop::StopTimeDown});
    SetListening<BattleHeroRebornSignal>(listens, {this, &UIGameTop::ResetTrialTimeDown});
    SetListening<GamePauseClickSignal>(listens, {&m_CountDown, &CountDown::OnGamePause});
    Events().UpdateListener(listens, BattleCommandEvent::EnterNewLevel,
                            EmptyCallback{&m_Experience, &ExperienceBar::OfferOwedPicks});
}

void UIGameTop::SetRoundTime(int count) {
    // The seconds are padded to two digits: 7 reads "Time : 00:07".
    SetRoundTime(fmt::format("Time : 00:{0:02}", count));
}

void UIGameTop::SetRoundTime(std::string_view content) {
    if (m_RoundTimeText)
        m_RoundTimeText->SetText(content);
}

void UIGameTop::SetRoundCount(int count, int total) {
    if (m_RoundCountText)
        m_RoundCountText->SetText(fmt::format("Round : {0}/{1}", count, total));
}

void UIGameTop::SetRoundObjView(bool show) {
    if (m_RoundObj)
        m_RoundObj->GetObject().SetActive(show);
}

void UIGameTop::ShowCopyTimeTop(const Action& timeRanOutCallBack, bool showStar) {
    m_CurStageData = Battle().GetCurrentConfigData();
    // Without a stage row the call ends before a block is changed, and the callback is not passed
    // on.
    if (!m_CurStageData)
        return Tables::LogMissingRow("Stage", Battle().CurrentChapter());
    pauseGo->SetActive(false);
    ShowCoinsAndLevel(false);
    m_Stars.SetShown(showStar);
    if (showStar) {
        timeNodeRect->SetAnchoredPosition(TimeOverStars);
        m_Stars.InitStarSlider(*m_CurStageData);
    }
    m_CountDown.Prepare(m_CurStageData->StageCountdown, timeRanOutCallBack);
}

// Takes its time from the level's row, not the stage's, and leaves the pause button, the coins and
// the level as they are. The stage may be null here, which UpdateStars allows for.
void UIGameTop::ShowSpecialTimeTop(Action timeRanOutCallBack) {
    const SceneLevelData* level = Battle().SceneLevelData;
    if (!level)
        return Tables::LogMissingRow("StageLevel", Battle().CurrentLevel());
    m_CurStageData = Battle().GetCurrentConfigData();
    m_Stars.SetShown(false);
    m_CountDown.Prepare(level->SpecialTime, std::move(timeRanOutCallBack));
}

void UIGameTop::StartTopTimer() {
    pauseGo->SetActive(true);
    m_CountDown.Start();
}

void UIGameTop::HideTimeDown() {
    m_CountDown.Stop();
    m_CountDown.Block().SetActive(false);
}

void UIGameTop::ResetTrialTimeDown() {
    m_CountDown.GiveBack(static_cast<float>(Tables::GlobalInt(ReviveSecondsRow)));
}

void UIGameTop::UpdateStars() {
    // The hook also runs for count-downs of stages that are no trial; those leave the stars alone.
    if (m_CurStageData && IsTrial(static_cast<StageType>(m_CurStageData->Type)))
        m_Stars.Update(*m_CurStageData, Battle().TrialTimeLeftMs);
}

void UIGameTop::MakeBossHP() {
    InjectorFactory::Get<GameDropItemManager>().IsBossLevel = ShowBosses();
}

void UIGameTop::UpdatePlayerDropCoin() {
    const int target = Battle().CurGold();
    // The goal moves at once, ahead of the figure on the screen. If gold goes from 100 to 150 and
    // then to 180 while the count still runs, the second count goes from 150 to 180.
    const int from = std::exchange(m_LastCoinCount, target);
    // A repeated total must not restart a running count: from and target would both be 150, and
    // the figure would jump to its end. With no count running, the call goes on and simply shows
    // the target.
    if (from == target && m_CoinTween.IsActive()) // a pickup reports its gold twice
        return;
    m_CoinTween.Kill();
    // Unscaled time lets the figure count on while game time is slowed or stopped. The steps cut
    // the float to a whole number, so the completion writes the exact target itself.
    m_CoinTween = Tween::Float(static_cast<float>(from), static_cast<float>(target), CoinCountSeconds,
                               {this, [this](float count) { ShowCoins(static_cast<int>(count)); }})
                      .SetUnscaled()
                      .OnComplete({this, [this, target] { ShowCoins(target); }});
}

void UIGameTop::ClickPause() {
    UIManager::ShowUI(ViewConst::prefab_UIGamePauseDialog, UIOpenType::Replace);
}

void UIGameTop::ShowCoinsAndLevel(bool shown) {
    m_CoinGo->SetActive(shown);
    m_ExpGo->SetActive(shown);
}

void UIGameTop::ShowCoins(int count) {
    m_DropCoinText->SetText(std::to_string(count));
}
