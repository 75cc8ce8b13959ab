#pragma once

#include "engine/core/Value.h"

// What the ad SDK tells in its callbacks. Every value is a text; in JSON the names begin in lower case.

struct VantorAdType {
    static constexpr char INTERSTITIALAD[] = "0";
    static constexpr char BANNERAD[] = "1";
    static constexpr char BUTTONAD[] = "2";
    static constexpr char REWARDEDAD[] = "4";
    static constexpr char NATIVEAD[] = "5";
    static constexpr char UNKOWN[] = "-1";
};

struct VantorError {
    std::string Code;
    std::string Message;
};

struct VantorAd {
    /// An ad of the class that its "adType" calls for. Broken JSON is logged, and like none gives empty fields.
    static std::shared_ptr<const VantorAd> Parse(std::string_view json);

    virtual ~VantorAd() = default;

    /// The JSON text.
    std::string ToString() const;
    /// The log line of the callback "onAdLoaded".
    virtual std::string LoadedLine() const;

    // Tell the SDK what has become of an ad that the game shows by itself.
    void OnClicked() const;
    void OnDisplayed() const;
    void OnClosed() const;

    /// The placement.
    std::string PositionId;
    /// One of `VantorAdType`.
    std::string AdType;
    /// The ad network.
    std::string PlatformId;
    std::string PlatformDesc;
    VantorError Error;

protected:
    virtual Engine::ValueMap Members() const;
};
using VantorAdPtr = std::shared_ptr<const VantorAd>;

struct VantorButtonAd : VantorAd {
    std::string ButtonImageUrl;

protected:
    Engine::ValueMap Members() const override;
};

struct VantorNativeAd : VantorAd {
    std::string LoadedLine() const override;

    std::string NativeAd;

protected:
    Engine::ValueMap Members() const override;
};

struct VantorRewardItem {
    /// Broken JSON is logged, and like none gives empty fields.
    static VantorRewardItem Parse(std::string_view json);
    /// The JSON text.
    std::string ToString() const;

    std::string Platform;
    /// The SDK's id of the placement, and the ad network's.
    std::string ForPosId;
    std::string PlatformPosId;
    std::string RewardType;
    std::string RewardAmount;
};
