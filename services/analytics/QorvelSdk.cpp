/*
 * Logs the game's attribution events and hands them to the SDK's Android object. Most event
 * methods pack their parameters into an Event and give it to Send, which writes the log line,
 * checks isInit and invokes the Android method of the same name. Methods whose Android call
 * differs in name or argument order use Announce for the first two steps and make the call
 * themselves. The initialisation flag, the listener and the action list are static, while the
 * component exists to drain that list in each frame, which brings the SDK's callbacks to the main
 * thread.
 */
#include "services/analytics/QorvelSdk.h"

#include "engine/core/Json.h"
#include "services/ServiceSupport.h"
#include "services/analytics/QorvelAndroid.h"
#include "services/analytics/QorvelProxies.h"

#include <fmt/ranges.h>

using namespace Engine;
using namespace com::qorvelsdk::sdk;
using Android::Datum;

// Meant to live only for the call that makes it: the name and the map are referred to, not copied.
struct QorvelSdk::Event {
    // Both the heading of the log line and, in Send, the Android method to invoke, so it has to
    // match that method exactly.
    std::string_view Name;
    // The names serve only the log; Android gets the values by position, so their order must
    // follow the Android method's parameters.
    std::vector<std::pair<std::string_view, Datum>> Fields;
    Map CustomParams;
};

/// A parameter as a field of an event, under its own name.
#define FIELD(parameter) {#parameter, parameter}

namespace {

const Android::Instance& Sdk() {
    return QorvelAndroid::qorvelSdk();
}

std::string Shown(const Datum& field) {
    if (const bool* flag = field.If<bool>())
        return std::string(Services::TrueOrFalse(*flag));
    // A missing text shows as nothing after the equals sign, though it travels to Android as null.
    return field.IsNull() ? "" : field.ToString();
}

/// Whoever knows the device id can log in as the player, so no log gets it.
std::string Shown(std::optional<TextPairs> map) {
    // The map comes by value, so the mask changes only this copy and the map that is sent keeps
    // its id. Only the exact key "device" is masked: with device 42 and level 3, the log shows ***
    // and 3.
    if (map)
        for (auto& [key, value] : *map)
            if (key == "device")
                value = "***";
    return QorvelSdk::dic2json(map);
}

} // namespace

QorvelSdk& QorvelSdk::getInstance() {
    return Services::PersistentComponent(instance, "QorvelSdk");
}

void QorvelSdk::OnFrame(float) {
    // Runs what the SDK's threads have queued and logs the text of an error that an action throws.
    actionlist.Drain([](const std::exception& error) { Utils::Log(error.what()); });
}

void QorvelSdk::init(Text appId, Text appKey, Text signWay, bool isDebug) {
    // Unusable credentials end here with a log line, before the component is made.
    if (checkInitParams(appId, appKey, signWay))
        initAndroid(appId, appKey, signWay, isDebug);
}

void QorvelSdk::initAndroid(Text appId, Text appKey, Text signWay, bool isDebug) {
    Utils::Log("initAndroid.");
    // The component has to exist, since its OnFrame is what empties the action list.
    getInstance();
    // Checked again because this method can also be called directly, and the dereferences below
    // need all three texts to be present.
    if (!checkInitParams(appId, appKey, signWay))
        return;
    QorvelAndroid::qorvelSdkInit(Android::CurrentActivity(), *appId, *appKey, Services::InLowerCase(*signWay), isDebug);
    // Reached only if the initialisation above didn't throw; until then checkAvailable holds
    // events back.
    isInit = true;
}

void QorvelSdk::initIos(Text, Text, Text, bool) {
    Utils::Log("initIos.");
    // isInit isn't set here, so without an Android initialisation events are logged and go no
    // further.
    getInstance();
}

bool QorvelSdk::checkInitParams(Text appid, Text appkey, Text signWay) {
    using Services::IsUsableCredential;
    if (IsUsableCredential(appid) && IsUsableCredential(appkey) && IsUsableCredential(signWay))
        return true;
    Utils::Log("Invalid parameters");
    return false;
}

bool QorvelSdk::checkAvailable() {
    if (!isInit)
        Utils::Log("QorvelSdk: SDK not init .");
    return isInit;
}

std::string QorvelSdk::dic2json(Map map) {
    // No map gives the empty text, while a map without entries is still converted to JSON.
    return map ? ToJson(Value(ToValueMap(*map))) : "";
}

bool QorvelSdk::Announce(const Event& event) {
    // For logEventRegist with "a" and "b" the line reads "logEventRegist . >>>>>registChannel=a ||
    // name=b || customParams=" and then the map. It is written before the check, so events that
    // come too early appear in the log as well.
    std::string line = fmt::format("{0} . >>>>>", event.Name);
    for (const auto& [name, field] : event.Fields)
        line += fmt::format("{0}={1} || ", name, Shown(field));
    Utils::Log(line + "customParams=" + Shown(event.CustomParams));
    return checkAvailable();
}

void QorvelSdk::Send(const Event& event) {
    if (!Announce(event))
        return;
    // The values go in their listed order and the map's JSON comes last: logEventRegist, with two
    // fields, calls its Android method with three arguments.
    Android::Arguments arguments;
    for (const auto& [name, field] : event.Fields)
        arguments.push_back(field);
    arguments.push_back(dic2json(event.CustomParams));
    Sdk().Invoke(event.Name, arguments);
}

void QorvelSdk::logCustomEvent(Text eventName, Text eventId, Map customParams) {
    Send({"logCustomEvent", {FIELD(eventName), FIELD(eventId)}, customParams});
}

void QorvelSdk::logAppsFlyerCustomEvent(Text eventName, Map customParams) {
    // Calls afSendEvent itself, because Send would invoke the method named in the event.
    if (Announce({"logCustomEvent", {FIELD(eventName)}, customParams}))
        Sdk().Call("afSendEvent", eventName, dic2json(customParams));
}

void QorvelSdk::logEventPurchase(Text channel, Text itemid, Text itemName, int usdPrice, int price, Text currency,
                                 bool isTest, bool isTrial, bool isScalp, Map customParams) {
    // Logged in this method's own order but called by hand, because Send would pass the flags as
    // they are logged. With only isTest true, Android gets false, true, false for the three flags.
    if (!Announce({"logEventPurchase",
                   {FIELD(channel), FIELD(itemid), FIELD(itemName), FIELD(usdPrice), FIELD(price), FIELD(currency),
                    FIELD(isTest), FIELD(isTrial), FIELD(isScalp)},
                   customParams}))
        return;
    // The Android half takes "trial" before "test".
    Sdk().Call("logEventPurchase", channel, itemid, itemName, usdPrice, price, currency, isTrial, isTest, isScalp,
               dic2json(customParams));
}

void QorvelSdk::logEventLogin(Text type, Text channel, Text name, std::int64_t intime, std::int64_t outtime,
                              Text toplevelid, Text userlevel, int coinnum, int diamondnum, int starnum,
                              Map customParams) {
    // Ten fields and the map make eleven arguments; a field added here needs the same place in the
    // Android method's parameter list.
    Send({"logEventLogin",
          {FIELD(type), FIELD(channel), FIELD(name), FIELD(intime), FIELD(outtime), FIELD(toplevelid), FIELD(userlevel),
           FIELD(coinnum), FIELD(diamondnum), FIELD(starnum)},
          customParams});
}

void QorvelSdk::logEventRegist(Text registChannel, Text name, Map customParams) {
    Send({"logEventRegist", {FIELD(registChannel), FIELD(name)}, customParams});
}

void QorvelSdk::logEventCompletedTutorial(Text type, Text state, Text channel, Text levelid, Text userlevel,
                                          Text abtest, int length, Text userfrom, Map customParams) {
    Send({"logEventCompletedTutorial",
          {FIELD(type), FIELD(state), FIELD(channel), FIELD(levelid), FIELD(userlevel), FIELD(abtest), FIELD(length),
           FIELD(userfrom)},
          customParams});
}

void QorvelSdk::trackAd(Text type, Text adtype, Text entryid, Text adid, Text adplatform, Text positionid, Text levelid,
                        Text userlevel, Text toplevelid, int coinnum, int diamondnum, int starnum, Map customParams) {
    Send({"trackAd",
          {FIELD(type), FIELD(adtype), FIELD(entryid), FIELD(adid), FIELD(adplatform), FIELD(positionid),
           FIELD(levelid), FIELD(userlevel), FIELD(toplevelid), FIELD(coinnum), FIELD(diamondnum), FIELD(starnum)},
          customParams});
}

void QorvelSdk::trackLevel(Text type, Text levelid, Text userlevel, Text activityid, int playtimes, Text leveltype,
                           Text result, Text source, Text abtest, int usepropcont, Text toplevelid, int coinnum,
                           int diamondnum, int starnum, Map customParams) {
    // usepropcont is the one number turned into text; playtimes, coinnum, diamondnum and starnum
    // travel as integers. Using FIELD for it would change the type that Android receives.
    Send({"trackLevel",
          {FIELD(type),
           FIELD(levelid),
           FIELD(userlevel),
           FIELD(activityid),
           FIELD(playtimes),
           FIELD(leveltype),
           FIELD(result),
           FIELD(source),
           FIELD(abtest),
           {"usepropcont", std::to_string(usepropcont)},
           FIELD(toplevelid),
           FIELD(coinnum),
           FIELD(diamondnum),
           FIELD(starnum)},
          customParams});
}

void QorvelSdk::trackProduct(Text type, Text proptype, Text propid, Text propname, int propnum, int propnewnum,
                             Text scene, Text levelid, Text userlevel, Text uniqueid, Text source, Text abtest,
                             Text toplevelid, Text inlevel, Map customParams) {
    // propnum and propnewnum travel as integers, the other twelve fields as texts that may be
    // null.
    Send({"trackProduct",
          {FIELD(type), FIELD(proptype), FIELD(propid), FIELD(propname), FIELD(propnum), FIELD(propnewnum),
           FIELD(scene), FIELD(levelid), FIELD(userlevel), FIELD(uniqueid), FIELD(source), FIELD(abtest),
           FIELD(toplevelid), FIELD(inlevel)},
          customParams});
}

void QorvelSdk::trackEventLoading(bool isSuccess, Map customParams) {
    // The flag is put into words for the log only; Android gets it as a bool.
    Send({"trackEventLoading", {FIELD(isSuccess)}, customParams});
}

void QorvelSdk::sendNewUserEvent(Map customParams) {
    // Without fields, the map's JSON is the sole argument.
    Send({"sendNewUserEvent", {}, customParams});
}

void QorvelSdk::sendAttributeData(Text channel, Text jsonAttr) {
    Utils::Log("sendAttributeData . >>>>>channel=" + channel.value_or("") + " || jsonAttr=" + jsonAttr.value_or(""));
    if (!checkAvailable())
        return;
    Utils::Log(">>>>>>>>>>>>>sendAttributeData");
    // Android receives a JSONObject built from the text, not the text itself. Text that doesn't
    // parse as an object fails here, and the caller gets the error.
    Sdk().Call("sendAttributeData", channel, Android::GetClass("org.json.JSONObject")->Call("<init>", jsonAttr));
}

void QorvelSdk::setTags(const std::vector<std::string>& tags) {
    if (tags.empty())
        return;
    // For the tags a and b this shows tags=["a","b"]: the join supplies the inner quotes and the
    // format the outer ones.
    Utils::Log(fmt::format("setTags . >>>>>tags=[\"{0}\"]", fmt::join(tags, "\",\"")));
    if (checkAvailable())
        Sdk().Call("setTags", tags);
}

void QorvelSdk::trackCCPA(bool isAgree, Map customPatams) {
    // Reads isInit directly, as checkAvailable would write a log line.
    if (isInit)
        Sdk().Call("trackccpa", isAgree, dic2json(customPatams));
}

void QorvelSdk::setOnlineTimeParams(Map onlineTimeParams) {
    if (!onlineTimeParams)
        return;
    Utils::Log("setOnlineTimeParams . >>>>>onlineTimeParams=" + Shown(onlineTimeParams));
    // Sent without asking isInit; Sdk() throws if the SDK has no object yet.
    Sdk().Call("setOnlineTimeParams", Android::CurrentActivity(), dic2json(onlineTimeParams));
}

std::string QorvelSdk::getAttributeWithChannel(AttributeChannel channel) {
    const char* provider = channel == AttributeChannel::Adjust ? "adjust" : "appsflyer";
    return Sdk().Call("getAttributionData", Android::CurrentActivity(), provider).As<std::string>();
}

void QorvelSdk::setUserIsAgreePrivatePolicy(bool isAgree) {
    // Uses a static method of the Android class, so no SDK object is needed and consent can be set
    // before init.
    QorvelAndroid::qorvelSDKLogical().Call("setUserIsAgreePrivacyPolicy", Android::CurrentActivity(), isAgree);
}

bool QorvelSdk::isUserAgreePrivatePolicy() {
    return QorvelAndroid::qorvelSDKLogical().Call("isAgreePrivacyPolicy", Android::CurrentActivity()).As<bool>();
}

void QorvelSdk::setOnAttributeListener(std::shared_ptr<QvOnattributeChangedListener> listener) {
    Utils::Log("setOnAttributeListener success.");
    if (!checkAvailable())
        return;
    // Stored after the check, so a call that comes too early leaves the earlier listener in place.
    // A null listener is still registered, and its proxy then drops the calls.
    changedListener = std::move(listener);
    Sdk().Call("setOnAttributeListener", std::make_shared<QorvelAttributeCallback>(changedListener));
}

void QorvelSdk::setHttpCallback(std::shared_ptr<QvHttpCallback> callback) {
    Utils::Log("setHttpCallback success.");
    // This callback isn't kept in a field here; the proxy object holds it.
    if (checkAvailable())
        Sdk().Call("setHttpCallback", std::make_shared<QorvelHttpCallback>(std::move(callback)));
}

void QorvelSdk::getDeviceInfo(DeviceInfoAction callback) {
    if (!checkAvailable())
        return;
    // An empty callback clears the stored one and asks Android nothing. An answer still under way
    // goes to the callback that its own proxy holds, not to this field.
    onDeviceInfoCallback = std::move(callback);
    if (onDeviceInfoCallback)
        Sdk().Call("getDeviceInfo", std::make_shared<IGetDeviceInfoCallback>(onDeviceInfoCallback));
}
