#include "services/demos/AdDemoSupport.h"

#include "engine/core/Log.h"
#include "services/ads/VANTORAndroid.h"

AppContext AppContext::context;

namespace AdDemo {

namespace {

void Report(const std::string& callback, const std::string& record, bool withToast) {
    // Through the list as well, since some handlers run on the SDK's thread and a toast is part of the scene.
    if (withToast)
        VANTOR::actionlist.Add([callback](const std::string&) { VANTORUtils::showToast(callback); });
    QueueLog(callback + ">>>" + record);
}

auto Reporter(const char* callback, bool withToast) {
    return [=](const VantorAdPtr& ad) { Report(callback, ad->ToString(), withToast); };
}

} // namespace

void QueueLog(std::string line) {
    VANTOR::actionlist.Add([line = std::move(line)](const std::string&) { Engine::Log::Info(line); });
}

void SetHandlers(bool withToasts) {
    VANTOR::onAdLoadedAction = [](const VantorAdPtr& ad) { QueueLog(ad->LoadedLine()); };
    VANTOR::onAdFailedToLoadAction = Reporter("onAdFailedToLoad", /*withToast=*/false);
    VANTOR::onAdClosedAction = Reporter("onAdClosed", withToasts);
    VANTOR::onAdFailedToDisplayAction = Reporter("onAdFailedToDisplay", withToasts);
    VANTOR::onAdDisplayedAction = Reporter("onAdDisplayed", withToasts);
    VANTOR::onAdClickedAction = Reporter("onAdClicked", withToasts);
    VANTOR::onUserEarnedReward = [withToasts](const VantorRewardItem& reward) {
        Report("onUserEarnedReward", reward.ToString(), withToasts);
    };
}

std::string TextOf(ConsentState state) {
    switch (state) {
    case ConsentState::ConsentStateUnknow: return "用户不设置";                 // "the user hasn't chosen"
    case ConsentState::ConsentStateSharePrivacy: return "用户同意出售隐私";     // "agrees to the sale of data"
    case ConsentState::ConsentStateNoSharePrivacy: return "用户不同意出售隐私"; // "doesn't agree"
    }
    return {};
}

std::string DigitsOf(std::string text) {
    std::erase_if(text, [](char c) { return c < '0' || c > '9'; });
    return text;
}

} // namespace AdDemo
