/*
 * Handles the buttons of the dialogs that end, leave or resume a battle, and the battle report
 * that scripts pass to the result dialog. What follows a click is mostly carried by signals:
 * BattleFinishSignal ends the battle, BattleEnterWorldSignal goes back into it, and
 * BattleClearInGameDataSignal drops the saved run.
 */
#include "presentation/dialogs/EndDialogs.h"

#include "battle/flow/Outcome.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/RunAnalytics.h"
#include "engine/core/Describe.h"
#include "framework/commands/CommandChannel.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ViewConst.h"
#include "shell/game/ShellSignals.h"

using namespace Engine;
using namespace LumoFramework;

void ScriptBattleReport::Describe(TypeBuilder<ScriptBattleReport>& type) {
    // Parse returns null when the bytes do not decode, so a caller has to check the result.
    type.Name("BattleReportResult").Static("Parse", [](const std::string& bytes) {
        auto report = std::make_shared<ScriptBattleReport>();
        return Protocol::Decode(report->Message, bytes) ? report : nullptr;
    });
}

void EnsureReturnHome::Describe(TypeBuilder<EnsureReturnHome>& type) {
    type.Base<PausingDialog>()
        .Method("ClickSure", &EnsureReturnHome::ClickSure)
        .Method("ClickCancel", &EnsureReturnHome::ClickCancel);
}

void EnsureReturnHome::ClickSure() {
    PlayClick();
    Close(true);
    // While the outcome is worth waiting for, the dialog just closes: nothing is logged and the
    // battle is not finished from here.
    if (Outcome::IsWorthWaiting())
        return;
    SignalOf<PlayerReturnHomeSignal>().Dispatch();
    const BattleManager& battle = Battle();
    // FinishWonChapter runs first, and a true result skips the logging, so a won chapter is not
    // logged here as left. A battle without a configuration, or of another stage type, logs no
    // result but still finishes.
    if (!Outcome::FinishWonChapter() && battle.GetCurrentConfigData()) {
        if (IsDungeon(battle.CurrentStageType())) {
            RunAnalytics::LogStagePass(RunAnalytics::Result::Left);
        } else if (IsChapter(battle.CurrentStageType())) {
            RunAnalytics::LogMainlinePass(RunAnalytics::Result::Left);
            RunAnalytics::LogMainlineLevelPass(RunAnalytics::Result::Left);
        }
    }
    Post<BattleFinishSignal>();
}

void EnsureReturnHome::ClickCancel() {
    PlayClick();
    Close(true);
    // The pause dialog closed itself before this question was asked, so cancelling has to open it
    // again.
    UIManager::ShowUI(ViewConst::prefab_UIGamePauseDialog, UIOpenType::Replace);
}

void UIGameResultDialog::Describe(TypeBuilder<UIGameResultDialog>& type) {
    type.Base<UIBase>()
        .Field("itemOrgin", &UIGameResultDialog::itemOrgin)
        .Field("ItemContent", &UIGameResultDialog::ItemContent)
        .Method("ClickReward", &UIGameResultDialog::ClickReward)
        .Method("ClickVideo", &UIGameResultDialog::ClickVideo);
}

void UIGameResultDialog::SetData(const ValueList& objs) {
    UIBase::SetData(objs);
    // With no data, or an object of another type, no items are made.
    if (const auto* report = objs.empty() ? nullptr : dynamic_cast<const ScriptBattleReport*>(objs.front().AsObject()))
        MakeItemContent(report->Message.rewardlist());
}

void UIGameResultDialog::MakeItemContent(const google::protobuf::RepeatedPtrField<Protocol::RewardInfo>& rewards) {
    for (int count = 0; count < rewards.size(); ++count)
        PoolMgr()->Spawn(ViewConst::prefab_CommonItem, itemOrgin.Get(), {}, {}, ItemContent.Get(),
                         /*refCountIncrease=*/true);
}

void UIGameResultDialog::ClickReward() {
    PausingDialog::PlayClick();
    Post<BattleFinishSignal>();
    Close(true);
}

// No video is offered here; templates may still bind the button.
void UIGameResultDialog::ClickVideo() {}

void UIGameDefeatedDialog::Describe(TypeBuilder<UIGameDefeatedDialog>& type) {
    type.Base<PausingDialog>().Method("ClickToClose", &UIGameDefeatedDialog::ClickToClose);
}

void UIGameDefeatedDialog::ClickToClose() {
    PlayClick();
    Close(true);
    Post<BattleFinishSignal>();
}

void ContinueGameDialog::Describe(TypeBuilder<ContinueGameDialog>& type) {
    type.Base<PausingDialog>()
        .Method("ClickSure", &ContinueGameDialog::ClickSure)
        .Method("ClickCancel", &ContinueGameDialog::ClickCancel)
        .Method("SetCancelCallback", &ContinueGameDialog::SetCancelCallback);
}

void ContinueGameDialog::SetCancelCallback(const Action& callback) {
    m_CancelCallback = callback;
}

void ContinueGameDialog::ClickSure() {
    PlayClick();
    Close(true);
    BattleManager& battle = Battle();
    // An unfinished level is marked as finished and the run steps back by one, so a run saved in
    // level 5 resumes in the cleared level 4. Level 0 has none before it and stays 0. A level
    // already finished is kept.
    if (!battle.LevelFinish()) {
        battle.SetLevelFinish(true);
        if (battle.CurrentLevel() >= 1) {
            battle.SetCurrentLevel(battle.CurrentLevel() - 1);
            battle.SetWaitingNpcs({}); // they were those of the level that begins anew
        }
    }
    battle.orRC = 1;
    Post<BattleEnterWorldSignal>();
}

void ContinueGameDialog::ClickCancel() {
    PlayClick();
    // Copied first, because the member may be gone once Close has run; called last, after the
    // signal to clear the run's data.
    const Action callback = m_CancelCallback;
    Post<BattleClearInGameDataSignal>();
    Close(true);
    if (callback)
        callback();
}
