/*
 * Drives the ad bridge with three placement ids that are set as fields. OnStart gives both
 * consents before init and installs the shared AdDemo handlers after it. The other methods are
 * registered by name in Describe and return nothing: what they lead to shows in the log or on the
 * screen.
 */
#include "services/demos/Sample.h"

#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "services/demos/AdDemoSupport.h"

using namespace Engine;

namespace {

// One press does one of the two. If nothing is loaded it only starts a load, and as the loaded
// handler just logs, a further press is needed to show the ad.
void ShowOrLoad(const std::string& placement) {
    VANTOR& bridge = VANTOR::getInstance();
    if (bridge.isLoaded(placement))
        bridge.displayAd(placement);
    else
        bridge.loadAd(placement);
}

} // namespace

void Sample::Describe(TypeBuilder<Sample>& type) {
    type.Base<Component>()
        .Field("videoAdSpaceId", &Sample::videoAdSpaceId)
        .Field("interstitialAdSpaceId", &Sample::interstitialAdSpaceId)
        .Field("bannerAdSpaceId", &Sample::bannerAdSpaceId)
        .Method("LoadAd", &Sample::LoadAd)
        .Method("ShowInterstitial", &Sample::ShowInterstitial)
        .Method("ShowRewardVideo", &Sample::ShowRewardVideo)
        .Method("ShowBanner", &Sample::ShowBanner)
        .Method("AdjustBanner", &Sample::AdjustBanner)
        .Method("HideBanner", &Sample::HideBanner)
        .Method("ShowTest", &Sample::ShowTest)
        .Method("GetInfo", &Sample::GetInfo);
}

void Sample::OnStart() {
    VANTOR::setUserConsentSharePrivacyAboutCCPA(true);
    VANTOR::setUserConsentSharePrivacyAboutGDPR(true);
    VANTOR::setLogPrintEnable(false);
    VANTOR::init(/*isDebug=*/true);
    AdDemo::SetHandlers(/*withToasts=*/false);
    VANTOR::setUserTags({});
}

void Sample::LoadAd() {
    // The two placements form one list for a single call; the banner goes separately because it
    // also needs a position, the same one as in ShowBanner.
    VANTOR::getInstance().loadAd(std::vector{interstitialAdSpaceId, videoAdSpaceId});
    VANTOR::getInstance().loadBanner(bannerAdSpaceId, BannerPosition::BannerPositionBottom);
}

void Sample::ShowInterstitial() {
    ShowOrLoad(interstitialAdSpaceId);
}

void Sample::ShowRewardVideo() {
    ShowOrLoad(videoAdSpaceId);
}

void Sample::ShowBanner() {
    VANTOR::getInstance().displayBanner(bannerAdSpaceId, BannerPosition::BannerPositionBottom);
    AdjustBanner();
}

void Sample::AdjustBanner() {
    // The height comes through a callback, which captures nothing and so doesn't depend on this
    // component still being there.
    VANTOR::getInstance().getBannerHeight(bannerAdSpaceId,
                                          [](int height) { Log::Info("banner height " + std::to_string(height)); });
}

void Sample::HideBanner() {
    VANTOR::getInstance().hideBanner(bannerAdSpaceId);
}

void Sample::ShowTest() {
    VANTOR::getInstance().showTestAdView();
}

void Sample::GetInfo() {
    // The price is asked for the interstitial placement alone; the two consent states follow as
    // text.
    Log::Info("ecpm = " + VANTOR::getInstance().fetchAdEcpm(interstitialAdSpaceId));
    Log::Info(AdDemo::TextOf(VANTOR::getConsentStateAboutCCPA()));
    Log::Info(AdDemo::TextOf(VANTOR::getConsentStateAboutGDPR()));
}
