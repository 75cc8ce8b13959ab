#pragma once

#include "engine/scene/Component.h"

/// The least that a game does with the ad bridge: it starts the bridge, and has methods for a scene's buttons.
class Sample : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<Sample>& type);

    void LoadAd();
    /// The two kinds of showing load their ad when it isn't there to be shown.
    void ShowInterstitial();
    void ShowRewardVideo();
    void ShowBanner();
    /// Logs the banner's height, which a game would leave free.
    void AdjustBanner();
    void HideBanner();
    void ShowTest();
    void GetInfo();

    std::string videoAdSpaceId;
    std::string interstitialAdSpaceId;
    std::string bannerAdSpaceId;

protected:
    void OnStart() override;
};
