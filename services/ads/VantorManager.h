#pragma once

#include "engine/core/Callback.h"

class PlayerData;

/// The game's one ad, a rewarded video: whether to offer it, showing it, and telling the caller and the analytics how
/// it went. Before `Init` no ad is ever ready. Main thread only.
class VantorManager {
public:
    /// The place that offers the ad. Scripts may pass numbers that have no name here.
    enum class EnterType {
        None = 0,
        SkillMaster = 101,
        BattleResult,
        HuangUpQuickly,
        CoinTable,
        TankChest,
        EquipChest,
        RefreshSkill,
        ADTable,
        HuangUp,
        Reborn,
        OnlineReward,
        ADStrength,
        ADShop
    };
    /// `OnAdClicked` is never reported.
    enum class ADStatus { OnAdClicked, OnAdClosed, OnAdDisplayed, OnAdFailedToDisplay, OnUserEarnedReward, NoReady };
    enum class ADType { Incentive = 1, Interstitial, Banner };

    /// The placement.
    static constexpr char m_AdId[] = "1262";

    static void Describe(Engine::TypeBuilder<VantorManager>& type);

    static void Init();

    /// Whether the ad is loaded. Neither throws; the second also reports that its button is shown.
    static bool IsSkillMasterAdAvailable(EnterType enterId);
    static bool IsAdAvailable(EnterType enterId);
    /// Shows the ad, or starts to load it and shows a tip; the holder of a super card is rewarded without. `callback`
    /// hears, in later frames, every status until the next call. Throws when the scripts' models lack what it reads.
    static void ShowRewardVideo(EnterType enterId, Engine::Callback<void(ADStatus)> callback);
    /// Asks the scripts; throws when they have no month-card model.
    static bool IsSuperCard();

    /// Null before the config step.
    static PlayerData* Data();
    static void ShowTestAdView();
    /// Writes a line even while `LoggerHelper` is switched off.
    static void UiLog(std::string_view message);
};
