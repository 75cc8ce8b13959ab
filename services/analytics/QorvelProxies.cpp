/*
 * Builds the callback objects that the attribution SDK calls from Java. Each handler with a
 * listener takes what it needs out of the Java arguments on the calling thread and queues a
 * closure on QorvelSdk::actionlist; the listener runs later, when QorvelSdk::OnFrame drains that
 * list. The closures hold the listener by value, so one that is replaced meanwhile stays alive for
 * its queued calls.
 */
#include "services/analytics/QorvelProxies.h"

#include "framework/util/LoggerHelper.h"
#include "services/analytics/QorvelSdk.h"

using namespace Engine::Android;

namespace {

Method OnAttributionChanged(std::shared_ptr<QvOnattributeChangedListener> listener) {
    return Procedure([listener](const Arguments& given) {
        // The attribution is the second argument; the first isn't read. The init-capture converts
        // it here, before the queueing, not when the closure runs.
        if (listener)
            QorvelSdk::actionlist.Add([listener, attribution = given.at(1).As<std::string>()](const std::string&) {
                listener->onAttributionChanged(attribution);
            });
    });
}

Method OnResponse(std::shared_ptr<QvHttpCallback> callback) {
    return Procedure([callback](const Arguments& given) {
        if (!callback)
            return;
        const int code = given.at(0).As<int>();
        const std::string request = given.at(1).ToString();
        const std::string response = given.at(2).ToString();
        QorvelSdk::actionlist.Add([=](const std::string&) { callback->onReponse(code, request, response); });
    });
}

Method OnDeviceInfo(DeviceInfoAction callback) {
    return Procedure([callback](const Arguments& given) {
        std::optional<std::string> info = given.at(0).As<std::string>();
        // An empty answer reaches the callback as no value; "abc" arrives as it is.
        if (info->empty())
            info.reset();
        if (callback)
            QorvelSdk::actionlist.Add(
                [=](const std::string&) { LumoFramework::LoggerHelper::Guard([&] { callback(info); }); });
    });
}

} // namespace

// onAppOpenAttribution gets an empty procedure, so such calls end here and nothing is queued.
QorvelAttributeCallback::QorvelAttributeCallback(std::shared_ptr<QvOnattributeChangedListener> listener)
    : Instance("com.qorvelsdk.www.api.QvAttributionListener",
               {{"onAttributionChanged", OnAttributionChanged(std::move(listener))},
                {"onAppOpenAttribution", Procedure([](const Arguments&) {})}}) {}

QorvelHttpCallback::QorvelHttpCallback(std::shared_ptr<QvHttpCallback> callback)
    : Instance("com.qorvelsdk.www.http.IQvHttpCallBack", {{"onResponse", OnResponse(std::move(callback))}}) {}

IGetDeviceInfoCallback::IGetDeviceInfoCallback(DeviceInfoAction callback)
    : Instance("com.qorvelsdk.www.api.IGetDeviceInfoCallback", {{"onDeviceInfo", OnDeviceInfo(std::move(callback))}}) {}
