/*
 * Passes the game's ad calls on to the SDK's Android classes. `init` creates the component, checks
 * the app id, starts the Android half and then sets `isInit`. Loading and showing ads and the
 * queries about them first go through IsReadyFor, while loading, showing or hiding banners and the
 * tag and consent calls don't. The component also drains the shared `actionlist` once a frame,
 * which is how queued callbacks get to run.
 */
#include "services/ads/VANTOR.h"

#include "engine/assets/BuiltIn.h"
#include "services/ServiceSupport.h"
#include "services/ads/QvVantorSettings.h"
#include "services/ads/VANTORAndroid.h"
#include "services/ads/VantorListener.h"

#include <fmt/ranges.h>

using namespace Engine;

namespace {

const Android::Instance& Api() {
    return VANTORAndroid::vantorApi();
}

const Android::InstancePtr& Activity() {
    return VANTORAndroid::currentActivity();
}

// A value cast from some other number matches no case and ends at the throw below.
const char* TextOf(BannerPosition position) {
    switch (position) {
    case BannerPosition::BannerPositionTop: return VANTORBanner::Position_TOP;
    case BannerPosition::BannerPositionBottom: return VANTORBanner::Position_BOTTOM;
    }
    throw std::invalid_argument("banner position is invalid");
}

} // namespace

VANTOR& VANTOR::getInstance() {
    return Services::PersistentComponent(instance, "VANTOR");
}

void VANTOR::OnFrame(float) {
    // Exceptions that Drain hands over are logged here.
    actionlist.Drain([](const std::exception& error) { Log::Exception(error); });
}

void VANTOR::OnQuit() {
    Log::Info("VANTOR: the application quits");
    // Called whether or not `init` has succeeded.
    Api().Call("destroy");
}

void VANTOR::init(bool isDebug) {
    const auto settings = BuiltIn::Load<QvVantorSettings>(QvVantorSettings::AssetName);
    // Without the asset the id is missing, and the other overload then logs that and starts
    // nothing.
    init(settings ? std::optional(settings->appIdAndroid) : std::nullopt, isDebug);
}

void VANTOR::init(const std::optional<std::string>& appId, bool isDebug) {
    getInstance(); // it drains the callbacks
    if (!Services::IsUsableCredential(appId))
        return Log::Info("Invalid parameters");
    VANTORAndroid::init(*appId, isDebug);
    // Reached only if the Android half didn't throw, so after a failed first start the guarded
    // calls still just log.
    isInit = true;
}

bool VANTOR::IsStarted() {
    if (!isInit)
        Log::Info(errorMsgNotInit);
    return isInit;
}

bool VANTOR::IsReadyFor(bool hasPlacement) {
    // Tested first, so before `init` an empty placement logs just the missing start.
    if (!IsStarted())
        return false;
    if (!hasPlacement)
        Log::Info("严重错误： 传入的广告位不合法"); // "serious error: the placement is invalid"
    return hasPlacement;
}

void VANTOR::showTestAdView() {
    if (IsStarted())
        Api().Call("displayTestView", Activity());
}

void VANTOR::clickTrackEvent(const std::string& adId) {
    if (IsReadyFor(!adId.empty()))
        VANTORUtils::Log("clickTrackEvent . >>>>>adId=" + adId);
}

void VANTOR::loadAd(const std::vector<std::string>& adSpaceIds) {
    if (!IsReadyFor(!adSpaceIds.empty()))
        return;
    VANTORUtils::Log(fmt::format("loadAd . >>>>>adSpaceId={0}", adSpaceIds));
    // Spreads the ids out as separate arguments: {"a", "b"} makes a call with two.
    Api().Invoke("loadAd", Android::Arguments(adSpaceIds.begin(), adSpaceIds.end()));
}

void VANTOR::loadAd(const std::string& adSpaceId) {
    if (!IsReadyFor(!adSpaceId.empty()))
        return;
    VANTORUtils::Log("loadAd . >>>>>adSpaceId=" + adSpaceId);
    Api().Call("loadAd", adSpaceId);
}

void VANTOR::displayAd(const std::string& adSpaceId) {
    if (!IsReadyFor(!adSpaceId.empty()))
        return;
    VANTORUtils::Log("showAds . >>>>>adSpaceId=" + adSpaceId);
    Api().Call("displayAd", adSpaceId, Activity());
}

bool VANTOR::isLoaded(const std::string& adSpaceId) {
    // The && keeps the SDK from being asked when the check fails.
    return IsReadyFor(!adSpaceId.empty()) && Api().Call("isLoaded", adSpaceId).As<bool>();
}

std::string VANTOR::fetchAdEcpm(const std::string& adSpaceId) {
    return IsReadyFor(!adSpaceId.empty()) ? Api().Call("fetchAdEcpm", adSpaceId).As<std::string>() : "0";
}

void VANTOR::getBannerHeight(const std::string& adSpaceId, std::function<void(int)> callback) {
    if (!IsReadyFor(!adSpaceId.empty()))
        return;
    // A refused call has returned above, so its callback is dropped uncalled and the earlier one
    // stays.
    onGetBannerHeight = std::move(callback);
    Api().Call("getBannerHeight", Activity(), adSpaceId, std::make_shared<GetBannerHeightCallback>(onGetBannerHeight));
}

void VANTOR::loadBanner(const std::string& adSpaceId, const std::string& position, const std::string& size) {
    Api().Call("loadBanner", adSpaceId, position, size);
}

void VANTOR::loadBanner(const std::string& adSpaceId, BannerPosition position) {
    // TextOf runs before the call, so an invalid position throws with nothing sent. The size goes
    // as an empty text.
    loadBanner(adSpaceId, TextOf(position), "");
}

void VANTOR::displayBanner(const std::string& adSpaceId, const std::string& position) {
    Api().Call("displayBanner", adSpaceId, position, Activity());
}

void VANTOR::displayBanner(const std::string& adSpaceId, BannerPosition position) {
    displayBanner(adSpaceId, TextOf(position));
}

void VANTOR::hideBanner(const std::string& adSpaceId) {
    Api().Call("hideBanner", adSpaceId);
}

void VANTOR::setUserTags(const std::vector<std::string>& tags) {
    if (tags.empty())
        return Log::Info("严重错误： 传入的分层不合法"); // "serious error: the tags are invalid"
    // Spread out like the ids in loadAd, but with no check for `init` before it.
    Api().Invoke("setUserTags", Android::Arguments(tags.begin(), tags.end()));
}

void VANTOR::setUsePrivacyPolicy(bool isAgree) {
    Api().Call("setUsePrivacyPolicy", Activity(), isAgree);
}

void VANTOR::setIABUSPrivacyString(const std::string& text) {
    // An empty text is skipped without a log line.
    if (!text.empty())
        Api().Call("setIABUSPrivacyString", Activity(), text);
}

// The SDK's number is cast as it is: 0 gives ConsentStateUnknow, 1 ConsentStateSharePrivacy and 2
// ConsentStateNoSharePrivacy, so the enumerators must keep their order.
ConsentState VANTOR::getConsentStateAboutCCPA() {
    return static_cast<ConsentState>(Api().Call("getConsentStateAboutCcpa", Activity()).As<int>());
}

ConsentState VANTOR::getConsentStateAboutGDPR() {
    return static_cast<ConsentState>(Api().Call("getConsentStateAboutGdpr", Activity()).As<int>());
}

void VANTOR::setUserConsentSharePrivacyAboutCCPA(bool isShare) {
    Api().Call("setIsAgreePrivacyAboutCcpa", Activity(), isShare);
}

void VANTOR::setUserConsentSharePrivacyAboutGDPR(bool isShare) {
    Api().Call("setIsAgreePrivacyAboutGdpr", Activity(), isShare);
}

void VANTOR::MotorPrint(std::string_view message) {
    // Goes to the engine's log directly, so `VANTORUtils::isLog` doesn't silence it.
    Log::Info(message);
}
