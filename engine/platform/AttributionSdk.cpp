#include "engine/platform/AttributionSdk.h"

#include "engine/core/Immortal.h"
#include "engine/core/Json.h"
#include "engine/core/System.h"

namespace Engine {

using namespace Android;

namespace {

constexpr char ClassName[] = "com.qorvelsdk.www.logical.QORVELSDKLogical";
constexpr char Provider[] = "stand-in";

std::string ResultOf(ValueMap attribution) {
    return ToJson(Value(ValueMap{{"channel", Provider}, {"attribution", Value(std::move(attribution))}}));
}

} // namespace

AttributionSdk& AttributionSdk::Get() {
    return Immortal<AttributionSdk>();
}

AttributionSdk::AttributionSdk() : m_Attribution(ResultOf({{"af_status", "Organic"}})) {
    // MakeSdk runs once, while this table is built, so each "getInstance" returns the same object.
    // The policy's flag is the second argument; the first isn't read.
    AddClass(ClassName, {"setMotorSDKVer", "setMotorVer", "init"},
             {{"getInstance", [sdk = MakeSdk()](const Arguments&) { return sdk; }},
              {"setUserIsAgreePrivacyPolicy",
               Procedure([this](const Arguments& given) { m_IsPolicyAgreed = given.at(1).As<bool>(); })},
              {"isAgreePrivacyPolicy", [this](const Arguments&) { return m_IsPolicyAgreed; }}});
}

void AttributionSdk::SetCampaign(const Campaign& campaign) {
    // Replaces the whole text. A listener that was registered earlier isn't told again, and an
    // answer already on its way keeps the old text, because Tell copies its arguments.
    m_Attribution = ResultOf({{"af_status", "Non-organic"},
                              {"media_source", campaign.MediaSource},
                              {"campaign", campaign.Name},
                              {"campaign_id", campaign.Id},
                              {"install_time", campaign.InstallTime}});
}

InstancePtr AttributionSdk::MakeSdk() {
    MethodTable methods;
    methods["getAttributionData"] = [this](const Arguments&) { return m_Attribution; };
    methods["setOnAttributeListener"] = Procedure([this](const Arguments& given) {
        Tell(given.at(0).As<InstancePtr>(), "onAttributionChanged", {Provider, m_Attribution});
    });
    // The last callback given replaces the one before. With a null one, events are still recorded
    // but get no answer.
    methods["setHttpCallback"] =
        Procedure([this](const Arguments& given) { m_HttpCallback = given.at(0).As<InstancePtr>(); });
    methods["getDeviceInfo"] = Procedure([this](const Arguments& given) {
        const ValueMap device{{"system", System::SystemText()}, {"language", System::Language()}};
        Tell(given.at(0).As<InstancePtr>(), "onDeviceInfo", {ToJson(Value(device))});
    });
    for (const char* event : {"logCustomEvent", "afSendEvent", "logEventPurchase", "logEventLogin", "logEventRegist",
                              "logEventCompletedTutorial", "trackAd", "trackLevel", "trackProduct", "trackEventLoading",
                              "sendNewUserEvent", "sendAttributeData", "trackccpa"}) {
        // `event` points to a string literal, so the captured pointer stays valid. A successful
        // "trackAd" is answered with `onResponse(200, "trackAd", "{}", null)`. Failing "upload"
        // turns the 200 into 503, whereas failing "trackAd" itself throws at the caller.
        methods[event] = Procedure([this, event](const Arguments&) {
            Tell(m_HttpCallback, "onResponse", {IsFailing("upload") ? 503 : 200, event, "{}", Datum()});
        });
    }
    return MakeObject(ClassName, {"setTags", "setOnlineTimeParams"}, std::move(methods));
}

void AttributionSdk::Tell(const InstancePtr& listener, std::string method, Arguments arguments) {
    // Everything is captured by value: the copied pointer keeps the listener alive until its turn
    // comes, even if the game has let go of it.
    if (listener)
        AnswerFromOwnThread([=] { listener->Invoke(method, arguments); });
}

} // namespace Engine
