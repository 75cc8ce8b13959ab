/*
 * Offers and shows one rewarded video, and reports its course to the caller and to the analytics.
 * `Init` fills the slots of `VANTOR` with handlers that hop to the main thread. `ShowRewardVideo`
 * then stores the caller's callback and the place of the offer, and the handlers read both when
 * the SDK reports. Super card holders skip the video but pass through the same reward handler.
 * Availability checks swallow errors, while showing lets them reach the caller.
 */
#include "services/ads/VantorManager.h"

#include "engine/core/Describe.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/threads/LoomManager.h"
#include "framework/ui/LanguageManager.h"
#include "framework/util/AppConst.h"
#include "framework/util/ProgressLog.h"
#include "protocol/CharacterInfoDetail.pb.h"
#include "services/ServiceSupport.h"
#include "services/ads/VANTOR.h"
#include "services/analytics/GameAnalyze.h"
#include "shell/script/LuaManager.h"
#include "shell/session/GameClient.h"
#include "shell/session/PlayerData.h"
#include "shell/session/SessionSupport.h"
#include "tables/ModelConst.h"

using namespace Engine;
using namespace LumoFramework;
using EnterType = VantorManager::EnterType;
using ADStatus = VantorManager::ADStatus;

namespace {

constexpr int NoAdText = 191;

// Used twice: to publish the enum to the scripts, and by `EnterName` to name the place in
// analytics. Renaming an entry therefore changes both.
const std::initializer_list<std::pair<const char*, EnterType>> EnterNames{{"None", EnterType::None},
                                                                          {"SkillMaster", EnterType::SkillMaster},
                                                                          {"BattleResult", EnterType::BattleResult},
                                                                          {"HuangUpQuickly", EnterType::HuangUpQuickly},
                                                                          {"CoinTable", EnterType::CoinTable},
                                                                          {"TankChest", EnterType::TankChest},
                                                                          {"EquipChest", EnterType::EquipChest},
                                                                          {"RefreshSkill", EnterType::RefreshSkill},
                                                                          {"ADTable", EnterType::ADTable},
                                                                          {"HuangUp", EnterType::HuangUp},
                                                                          {"Reborn", EnterType::Reborn},
                                                                          {"OnlineReward", EnterType::OnlineReward},
                                                                          {"ADStrength", EnterType::ADStrength},
                                                                          {"ADShop", EnterType::ADShop}};

// Both are those of the latest `ShowRewardVideo`.
Callback<void(ADStatus)> m_Callback;
// There is one pair for all offers, so an event that arrives late from an earlier video is
// credited to the latest call's place and callback.
EnterType m_CurEnterId = EnterType::None;

std::string EnterName(EnterType enterId) {
    for (const auto& [name, value] : EnterNames)
        if (value == enterId)
            return name;
    // A number without a name is sent as its digits: 205 becomes "205".
    return std::to_string(static_cast<int>(enterId));
}

/// Runs `work`, and drops its error.
void Quietly(const auto& work) {
    try {
        work();
    } catch (const std::exception&) { // an offer that can't be made is no fault of the screen that asks
    }
}

// Texts rather than numbers, because the analytics event takes texts. All three stay empty when
// neither the script model nor the player record exists.
struct Resources {
    std::string Diamonds, Coins, Stamina;
};

Resources PlayersResources() {
    // The script model is preferred, and the player record is read only when there is no such
    // model. A model that lacks one of the fields does not lead to the record.
    if (const ScriptTablePtr model = Services::FindScriptModel("PlayerModel")) {
        const auto text = [&](const char* field) { return fmt::format("{0}", model->Get<double>(field)); };
        return {text("Diamond"), text("Gold"), text("Strength")};
    }
    const PlayerData* player = VantorManager::Data();
    if (!player)
        return {};
    // The strength detail can be null even when the record exists, and then counts as 0.
    return {std::to_string(player->Ingot), std::to_string(player->Gold()),
            std::to_string(player->StrengthDetail() ? player->StrengthDetail()->curstrength() : 0)};
}

/// A handler for any thread, which has `handle` run on the main one.
template <class Record>
auto OnMainThread(void (*handle)(const Record&)) {
    // The record is copied into the queued closure, because the reference is only good during the
    // SDK's call. Even a call from the main thread goes through the queue.
    return [handle](const Record& record) { LoomManager::QueueOnMainThread([handle, record] { handle(record); }); };
}

// A finished load is only logged. The callback isn't told and no video starts, so a player who was
// shown the "no ad" tip has to ask again.
void onAdLoaded(const VantorAdPtr& ad) {
    VantorManager::UiLog(ad->LoadedLine());
}

void onAdClicked(const VantorAdPtr& ad) {
    VantorManager::UiLog("onAdClicked>>>" + ad->ToString());
}

void onAdClosed(const VantorAdPtr& ad) {
    m_Callback(ADStatus::OnAdClosed);
    VantorManager::UiLog("onAdClosed>>>" + ad->ToString());
}

// This is where the caller of a `ShowRewardVideo` that had to load hears `NoReady`; that call
// itself reports no status.
void onAdFailedToLoad(const VantorAdPtr& ad) {
    m_Callback(ADStatus::NoReady);
    VantorManager::UiLog("onAdFailedToLoad>>>" + ad->ToString());
}

// The "0" marks a failed show in the `adShow` event, where `onAdDisplayed` sends "1". The tip is
// the same one that is shown when no ad is loaded.
void onAdFailedToDisplay(const VantorAdPtr& ad) {
    m_Callback(ADStatus::OnAdFailedToDisplay);
    Session::ShowTip(LanguageManager::Get(NoAdText));
    GameAnalyze::LogadShow(EnterName(m_CurEnterId), "0", ad->PlatformId, ad->PositionId);
    VantorManager::UiLog("onAdFailedToDisplay>>>" + ad->ToString());
}

void onAdDisplayed(const VantorAdPtr& ad) {
    m_Callback(ADStatus::OnAdDisplayed);
    GameAnalyze::LogadShow(EnterName(m_CurEnterId), "1", ad->PlatformId, ad->PositionId);
    VantorManager::UiLog("onAdDisplayed>>>" + ad->ToString());
}

// Also runs for super card holders, with a default-constructed reward, so their rewards appear in
// the analytics without any `adShow` event before them.
void onUserEarnedReward(const VantorRewardItem& reward) {
    m_Callback(ADStatus::OnUserEarnedReward);
    GameAnalyze::LogadShowResult(EnterName(m_CurEnterId), "1", reward.PlatformPosId, reward.ForPosId,
                                 reward.RewardType);
    VantorManager::UiLog("onUserEarnedReward>>>" + reward.ToString());
}

} // namespace

// These strings are the names under which scripts reach the class, so they have to change together
// with the scripts.
void VantorManager::Describe(TypeBuilder<VantorManager>& type) {
    type.Static("Init", &VantorManager::Init)
        .Static("IsSkillMasterAdAvailable", &VantorManager::IsSkillMasterAdAvailable)
        .Static("IsAdAvailable", &VantorManager::IsAdAvailable)
        .Static("ShowRewardVideo", &VantorManager::ShowRewardVideo)
        .Static("ShowTestAdView", &VantorManager::ShowTestAdView)
        .Static("IsSuperCard", &VantorManager::IsSuperCard)
        .StaticProperty("Data", &VantorManager::Data);

    DescribeEnum<EnterType>(EnterNames);
    DescribeEnum<ADStatus>({{"OnAdClicked", ADStatus::OnAdClicked},
                            {"OnAdClosed", ADStatus::OnAdClosed},
                            {"OnAdDisplayed", ADStatus::OnAdDisplayed},
                            {"OnAdFailedToDisplay", ADStatus::OnAdFailedToDisplay},
                            {"OnUserEarnedReward", ADStatus::OnUserEarnedReward},
                            {"NoReady", ADStatus::NoReady}});
    DescribeEnum<ADType>(
        {{"Incentive", ADType::Incentive}, {"Interstitial", ADType::Interstitial}, {"Banner", ADType::Banner}});
}

void VantorManager::Init() {
    // Both consents and the log switch are handed over before `VANTOR::init`, so that they are in
    // place when it runs.
    VANTOR::setUserConsentSharePrivacyAboutCCPA(true);
    VANTOR::setUserConsentSharePrivacyAboutGDPR(true);
    VANTOR::setLogPrintEnable(AppConst::DebugMode);
    VANTOR::init(AppConst::DebugMode);

    // Callbacks that come while a slot is still empty are dropped by the listener. Each handler is
    // wrapped, since some of the slots are called on the SDK's own threads.
    VANTOR::onAdLoadedAction = OnMainThread(onAdLoaded);
    VANTOR::onAdClickedAction = OnMainThread(onAdClicked);
    VANTOR::onAdClosedAction = OnMainThread(onAdClosed);
    VANTOR::onAdDisplayedAction = OnMainThread(onAdDisplayed);
    VANTOR::onAdFailedToDisplayAction = OnMainThread(onAdFailedToDisplay);
    VANTOR::onAdFailedToLoadAction = OnMainThread(onAdFailedToLoad);
    VANTOR::onUserEarnedReward = OnMainThread(onUserEarnedReward);

    // `UserGrade` gives a number even when no grade has been saved, so the key is checked first to
    // keep that number from passing for a real grade.
    VANTOR::setUserTags({UPlayerPrefs::HasKey(PrefsConst::User_Grade) ? GameAnalyze::UserGrade() : ""});
}

// The place is ignored, because all places share the placement `m_AdId`; the answer is the same
// for the skill master as for the shop.
bool VantorManager::IsSkillMasterAdAvailable(EnterType) {
    bool isLoaded = false;
    // If the bridge throws, `isLoaded` keeps its false, so an error reads as "no ad".
    Quietly([&] { isLoaded = VANTOR::getInstance().isLoaded(m_AdId); });
    return isLoaded;
}

bool VantorManager::IsAdAvailable(EnterType enterId) {
    if (!IsSkillMasterAdAvailable(enterId))
        return false;
    // Reported on each call that finds an ad, so a screen that polls this method counts its button
    // several times. An analytics error doesn't change the answer.
    Quietly([enterId] { GameAnalyze::LogadButtonShow(EnterName(enterId)); });
    return true;
}

void VantorManager::ShowRewardVideo(EnterType enterId, Callback<void(ADStatus)> callback) {
    // Stored before anything can fail or report, so that the handlers find the new caller. If the
    // super card check throws, the previous callback has already been replaced.
    m_Callback = std::move(callback);
    m_CurEnterId = enterId;
    if (IsSuperCard()) {
        LoggerHelper::Log("开启了超级月卡"); // "the super month card is on"
        // The reward is queued, so the callback runs after this method has returned, as it does
        // with a real video. Returning here also skips the `adButtonClick` event.
        return OnMainThread(onUserEarnedReward)(VantorRewardItem());
    }

    VANTOR& bridge = VANTOR::getInstance();
    // Kept in a variable because the analytics below need the state at the moment of the click,
    // and showing or loading may change it.
    const bool isReady = bridge.isLoaded(m_AdId);
    if (isReady) {
        GameClient::SendHeartMsg(); // the video may keep the game from its next one
        bridge.displayAd(m_AdId);
    } else {
        bridge.loadAd(m_AdId);
        Session::ShowTip(LanguageManager::Get(NoAdText));
    }
    // Read before any reward can be handled, since rewards are queued for the main thread that is
    // still busy here. The event thus carries what the player had when clicking.
    const Resources left = PlayersResources();
    GameAnalyze::LogadButtonClick(EnterName(enterId), isReady ? "1" : "0", left.Diamonds, left.Coins, left.Stamina);
}

bool VantorManager::IsSuperCard() {
    const LuaManager& scripts = InjectorFactory::Get<LuaManager>();
    // The script function is called first and its result is not used; the answer is read from the
    // model's field `isValidSuperCard` afterwards.
    scripts.CallFunction("MonthlyCardModel.isSuperCard");
    const ScriptTablePtr model = scripts.GetLuaModelTable("MonthlyCardModel");
    if (!model)
        throw std::runtime_error("The scripts have no MonthlyCardModel");
    const Value field = model->Get("isValidSuperCard");
    double number = 0;
    // The field may be a number or a boolean. 1 gives true, 0 gives false, and nil gives false
    // without being converted.
    const bool isValid = TryValueAs(field, number) ? number != 0 : !field.IsNone() && ValueAs<bool>(field);
    ProgressLog::Write(Services::TrueOrFalse(isValid));
    return isValid;
}

PlayerData* VantorManager::Data() {
    static Handle<PlayerData> m_Data;
    // The lookup is repeated on each call while the handle is empty, so an early call that finds
    // nothing doesn't fix the answer at null.
    if (!m_Data)
        m_Data = Services::FindSharedData<PlayerData>(ModelConst::PLAYER_DATA);
    return m_Data.Get();
}

void VantorManager::ShowTestAdView() {
    VANTOR::getInstance().showTestAdView();
}

void VantorManager::UiLog(std::string_view message) {
    Log::Info(message);
}
