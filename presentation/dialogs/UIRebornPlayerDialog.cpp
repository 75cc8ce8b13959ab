/*
 * Runs the offer of a revive: two prices, a countdown, two ways to accept and one to refuse.
 * OnOpen fills the texts and starts the timer that calls SetTimeCount. An accepting click passes
 * CanPay, unless a coin pays, and then Revive, which adds to the run's history and signals the
 * battle. That history drives the prices, since each revive is priced by its place in the run and
 * earlier ones are still owed. CloseClick hands a refusal to the mode's Outcome.
 */
#include "presentation/dialogs/UIRebornPlayerDialog.h"

#include "battle/flow/Outcome.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "engine/core/Describe.h"
#include "engine/script/ScriptFunction.h"
#include "engine/script/ScriptTable.h"
#include "framework/commands/CommandChannel.h"
#include "framework/resources/AtlasManager.h"
#include "framework/sound/SoundSignals.h"
#include "framework/timers/TimersManager.h"
#include "framework/ui/LanguageManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ProgressLog.h"
#include "framework/util/ViewConst.h"
#include "protocol/Stage.pb.h"
#include "services/analytics/GameAnalyze.h"
#include "shell/script/LuaManager.h"
#include "shell/session/BinderCommandEvent.h"
#include "shell/session/PlayerData.h"
#include "shell/session/SessionSupport.h"
#include "tables/Tables.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr int ReviveCoin = 14003;
constexpr int TooFewDiamondsText = 600101;

// When the table names another kind of cost, CanPay lets every revive through and MoneyChange
// subtracts nothing.
bool CostsDiamonds() {
    constexpr int CostTypeRow = 202, Diamonds = 2;
    return Tables::GlobalInt(CostTypeRow) == Diamonds;
}

/// Of the run's revive number `index`, counted from 0; the last price holds for all later ones.
int BasePrice(int kind, std::size_t index) {
    const StageData* stage = Battle().GetCurrentConfigData();
    if (!stage || (kind != ReviveHistory::LowRevive && kind != ReviveHistory::HighRevive))
        return 0;
    // With prices 10, 20 and 30, index 1 gives 20, and index 5 is cut to 2 and gives 30. An empty
    // list costs 0, as do a missing stage and an unknown kind above.
    const std::vector<int>& prices = kind == ReviveHistory::LowRevive ? stage->LowReviveItem : stage->HighReviveItem;
    return prices.empty() ? 0 : prices[std::min(index, prices.size() - 1)];
}

void LogRevive(std::size_t times, std::string_view reviveType) {
    const BattleManager& battle = Battle();
    if (const StageData* stage = battle.GetCurrentConfigData())
        GameAnalyze::LogRevive(std::to_string(stage->Type), std::to_string(stage->ID),
                               std::to_string(battle.m_StageGateRecord ? battle.m_StageGateRecord->gateid() : 0),
                               std::to_string(times), reviveType, battle.StageMark());
}

} // namespace

void UIRebornPlayerDialog::Describe(TypeBuilder<UIRebornPlayerDialog>& type) {
    type.Base<PausingDialog>()
        .Field("m_leftIngotText", &UIRebornPlayerDialog::m_leftIngotText)
        .Field("m_IngotText", &UIRebornPlayerDialog::m_IngotText)
        .Field("totalIngotText", &UIRebornPlayerDialog::totalIngotText)
        .Field("m_CountText", &UIRebornPlayerDialog::m_CountText)
        .Field("m_leftIngotIcon", &UIRebornPlayerDialog::m_leftIngotIcon)
        .Field("hiddenObjWhenTimeOut", &UIRebornPlayerDialog::hiddenObjWhenTimeOut)
        .Method("ClickLeft", &UIRebornPlayerDialog::ClickLeft)
        .Method("ClickProps", &UIRebornPlayerDialog::ClickProps)
        .Method("CloseClick", &UIRebornPlayerDialog::CloseClick)
        .Method("SetTimeCount", &UIRebornPlayerDialog::SetTimeCount)
        .Method("MoneyChange", &UIRebornPlayerDialog::MoneyChange);
}

int UIRebornPlayerDialog::GetReviveSalePrice(int originPrice) {
    const Protocol::StageRecord* record = Battle().CurStageReocrd();
    const float sale = record ? static_cast<float>(record->revivesale()) : 0;
    // The sale is a percentage taken off: 20 on a price of 99 gives 99 * 0.8 = 79.2, so 80.
    // Without a stage record the price stays whole.
    return static_cast<int>(std::ceil(static_cast<float>(originPrice) * (1 + sale * -0.01f)));
}

int UIRebornPlayerDialog::OwedCost() {
    const std::vector<int> history = GetReborns();
    // OfferCoin offers a coin only while the history is empty, so a coin can pay for nothing but
    // the first revive. A low first revive counts as paid that way while the bag still holds a
    // coin.
    const bool coinPaysFirst =
        !history.empty() && history.front() == LowRevive && Session::Player().CheckBagItem(ReviveCoin);
    int total = 0;
    // Leaving out the first revive doesn't shift the others, which keep their index. With low
    // prices 10, 20, high prices 30, 50, no sale and a history of low then high, the run owes 50
    // with a coin and 60 without.
    for (std::size_t index = coinPaysFirst ? 1 : 0; index < history.size(); ++index)
        total += GetReviveSalePrice(BasePrice(history[index], index));
    return total;
}

int UIRebornPlayerDialog::GetCurrentNeedCost(int kind) {
    // The history's size is the index of the revive still to come, as counting starts at 0.
    return OwedCost() + GetReviveSalePrice(BasePrice(kind, GetReborns().size()));
}

void UIRebornPlayerDialog::OnEnable() {
    PausingDialog::OnEnable();
    Events().AddListener(BinderCommandEvent::MoneyChange, {this, &UIRebornPlayerDialog::MoneyChange});
}

void UIRebornPlayerDialog::OnDisable() {
    // Undoes what OnOpen and OnEnable registered, as the dialog may go before its countdown has
    // ended.
    StopCountDown();
    Events().RemoveListener(BinderCommandEvent::MoneyChange, {this, &UIRebornPlayerDialog::MoneyChange});
    PausingDialog::OnDisable();
}

void UIRebornPlayerDialog::OnOpen() {
    if (Battle().IsBattleOver()) // a last bullet has won it while this loaded
        return Close(true);
    // Must be set before the first SetTimeCount, which shows the number and counts it down.
    Num = 5;
    canClickBack = false;
    ShowPrices();
    TimersManager::SetLoopableTimer(1, {this, &UIRebornPlayerDialog::SetTimeCount});
    // Shows the 5 at once and leaves Num at 4 for the timer.
    SetTimeCount();
    // Comes after ShowPrices because it writes over the left price when a coin can pay.
    OfferCoin();
    MoneyChange();
}

void UIRebornPlayerDialog::ShowPrices() {
    const StageData* stage = Battle().GetCurrentConfigData();
    const std::size_t listed = stage ? stage->LowReviveItem.size() : 0;
    const bool beyondList = GetReborns().size() >= listed;
    // With three low prices listed, a second revive uses index 1 and shows a bare price; a fourth
    // uses index 2 and gets the "x ". The max keeps an empty list from wrapping below zero and
    // gives index 0.
    const std::size_t index = beyondList ? std::max<std::size_t>(listed, 1) - 1 : GetReborns().size();
    const std::string prefix = beyondList ? "x " : "";
    m_leftIngotText->SetText(prefix + std::to_string(GetReviveSalePrice(BasePrice(LowRevive, index))));
    m_IngotText->SetText(prefix + std::to_string(GetReviveSalePrice(BasePrice(HighRevive, index))));
}

void UIRebornPlayerDialog::OfferCoin() {
    const ScriptTablePtr coin = GetReborns().empty() ? Session::Player().CheckBagItem(ReviveCoin) : nullptr;
    useFuhuobi = coin != nullptr;
    if (!coin)
        return;
    m_leftIngotText->SetText("1");
    // The callback holds a bare pointer to this dialog, so it is handed over through InThisLife.
    const auto show = [this](std::shared_ptr<Sprite> sprite) { m_leftIngotIcon->SetSprite(std::move(sprite)); };
    if (const auto data = coin->Get<ScriptTablePtr>("data"))
        AtlasManager::GetSprite(data->Get<std::string>("Icon"), InThisLife(*this, show));
}

void UIRebornPlayerDialog::MoneyChange() {
    // What the run owes is spent, though the server hasn't taken it yet.
    const std::int64_t unspent = Session::Player().Ingot - (CostsDiamonds() ? OwedCost() : 0);
    // The debt can exceed the balance: 50 diamonds with 60 owed show as 0, not -10. Without the
    // script function the number appears unshortened.
    const std::string balance = std::to_string(std::max<std::int64_t>(unspent, 0));
    const ScriptFunctionPtr shorten = InjectorFactory::Get<LuaManager>().GetFunction("CommonUtil.ToBigNumber");
    totalIngotText->SetText(shorten ? ValueAs<std::string>(shorten->Call(balance)) : balance);
}

void UIRebornPlayerDialog::SetTimeCount() {
    if (m_CountText)
        m_CountText->SetText(std::to_string(Num));
    // The calls show 5, 4, 3, 2, 1 and 0. Once 3 is shown, Num drops to 2 and closing is allowed;
    // once 0 is shown, Num is -1, the timer stops and the listed objects vanish. The dialog itself
    // stays open until a click.
    if (--Num <= 2)
        canClickBack = true;
    if (Num >= 0)
        return;
    StopCountDown();
    for (const auto& object : hiddenObjWhenTimeOut)
        object->SetActive(false);
}

void UIRebornPlayerDialog::StopCountDown() {
    TimersManager::ClearTimer({this, &UIRebornPlayerDialog::SetTimeCount});
}

void UIRebornPlayerDialog::ClickLeft() {
    PlayClick();
    // A coin skips the diamond check, so a lack of diamonds doesn't lead to the shop.
    if (useFuhuobi || CanPay(LowRevive))
        Revive(LowRevive);
}

void UIRebornPlayerDialog::ClickProps() {
    PlayClick();
    if (CostsDiamonds())
        // "diamonds at hand, and needed"
        ProgressLog::Write("当前钻石 " + std::to_string(Session::Player().Ingot) + " 需要的 " +
                           std::to_string(GetCurrentNeedCost(HighRevive)));
    if (CanPay(HighRevive))
        Revive(HighRevive);
}

bool UIRebornPlayerDialog::CanPay(int kind) {
    // Compares the balance with the whole debt plus this revive, as earlier ones haven't been
    // taken from it yet: 100 diamonds with 60 owed can't pay for one at 50.
    if (!CostsDiamonds() || Session::Player().Ingot >= GetCurrentNeedCost(kind))
        return true;
    // The countdown ends here and only OnOpen starts it again, so closing must be allowed now.
    canClickBack = true;
    StopCountDown();
    Session::ShowTip(std::string(LanguageManager::Get(TooFewDiamondsText)));
    UIManager::ShowUI(ViewConst::prefab_UIBuyIngotDialog, UIOpenType::Replace);
    return false;
}

void UIRebornPlayerDialog::Revive(int kind) {
    Close(true);
    // Recorded, with its skill, before the signal, so that listeners find this revive in place,
    // and before the log, whose count then includes it.
    SetReborns(kind);
    rebornSkill = kind == LowRevive ? 200 : 201;
    SignalOf<BattleHeroRebornSignal>().Dispatch();
    LogRevive(GetReborns().size(), kind == LowRevive ? "2" : "3");
}

void UIRebornPlayerDialog::CloseClick() {
    if (!canClickBack)
        return;
    PlayClick();
    Close(true);
    // A battle that has ended in the meantime gets no refusal, and none is logged.
    if (Battle().IsBattleOver())
        return;
    Outcome::OfMode().ReviveRefused();
    // The refused revive isn't in the history, so 1 is added: after two revives, the third was
    // refused.
    LogRevive(GetReborns().size() + 1, "0");
}

void PlayRebornTextSound::Describe(TypeBuilder<PlayRebornTextSound>& type) {
    type.Base<Engine::Component>();
}

void PlayRebornTextSound::OnAwake() {
    Post<PlaySFXSignal>(ViewConst::ogg_sfx_ResurrectionCountdown);
}
