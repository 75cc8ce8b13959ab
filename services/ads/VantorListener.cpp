/*
 * Turns Java callbacks from the ad SDK into calls of the handlers held in `VANTOR`'s slots. Each
 * listener is a Java interface instance built from a table of method names and procedures. A
 * call's argument is read on the calling thread, and the result then either goes straight to the
 * slot under a guard or waits in `VANTOR::actionlist`. The banner listener uses the same list for
 * its plain callback.
 */
#include "services/ads/VantorListener.h"

#include "framework/util/LoggerHelper.h"
#include "services/ads/VANTOR.h"

using namespace Engine::Android;

namespace {

enum class Delivery { OnTheSdksThread, OnTheMainThread };

template <class Record>
Method Forward(const VANTOR::Slot<Record>& slot, Record (*parse)(std::string_view), Delivery delivery) {
    // The slot is captured by reference and tested when a callback arrives, so a handler assigned
    // after the listener was built still receives it.
    return Procedure([&slot, parse, delivery](const Arguments& given) {
        if (!slot)
            return;
        // Parsing happens here, before any queueing, so the delayed action owns a finished record
        // and needs nothing from `given`.
        const auto deliver = [&slot, record = parse(given.at(0).As<std::string>())] { slot(record); };
        if (delivery == Delivery::OnTheSdksThread)
            LumoFramework::LoggerHelper::Guard(deliver);
        else
            VANTOR::actionlist.Add([deliver](const std::string&) { deliver(); });
    });
}

MethodTable ListenerMethods() {
    using enum Delivery;
    return {{"onAdClosed", Forward(VANTOR::onAdClosedAction, VantorAd::Parse, OnTheMainThread)},
            {"onAdFailedToLoad", Forward(VANTOR::onAdFailedToLoadAction, VantorAd::Parse, OnTheSdksThread)},
            {"onAdFailedToDisplay", Forward(VANTOR::onAdFailedToDisplayAction, VantorAd::Parse, OnTheMainThread)},
            {"onAdDisplayed", Forward(VANTOR::onAdDisplayedAction, VantorAd::Parse, OnTheSdksThread)},
            {"onAdLoaded", Forward(VANTOR::onAdLoadedAction, VantorAd::Parse, OnTheSdksThread)},
            {"onAdClicked", Forward(VANTOR::onAdClickedAction, VantorAd::Parse, OnTheSdksThread)},
            {"onUserEarnedReward", Forward(VANTOR::onUserEarnedReward, VantorRewardItem::Parse, OnTheMainThread)}};
}

// The height is copied out of the arguments before queueing; with an empty callback nothing is
// queued.
Method OnBannerHeight(std::function<void(int)> callback) {
    return Procedure([callback](const Arguments& given) {
        if (callback)
            VANTOR::actionlist.Add(
                [callback, height = given.at(0).As<int>()](const std::string&) { callback(height); });
    });
}

} // namespace

VantorListener::VantorListener() : Instance("com.vantor.www.motor.MotorVantorListener", ListenerMethods()) {}

GetBannerHeightCallback::GetBannerHeightCallback(std::function<void(int)> callback)
    : Instance("com.vantor.www.listeners.IGetBannerHeightListener",
               {{"onBannerHeightCallback", OnBannerHeight(std::move(callback))}}) {}
