#pragma once

#include "engine/scene/Component.h"
#include "services/ActionList.h"
#include "services/TextPairs.h"
#include "services/analytics/QorvelListeners.h"

/// The game's side of the attribution SDK, on an object that outlives the scenes. An event is logged, and then handed
/// to the Android half if `init` has succeeded; the errors of that half reach the caller. Main thread only.
class QorvelSdk : public Engine::Component {
public:
    enum class AttributeChannel { AppsFlyer, Adjust };
    /// A missing text travels as null, a missing map as the empty text.
    using Text = const std::optional<std::string>&;
    using Map = const std::optional<TextPairs>&;

    /// The version of this bridge.
    static constexpr char sdkVer[] = "4.0.7";
    /// Drained in every frame.
    static inline ActionList actionlist;

    static QorvelSdk& getInstance();
    static void init(Text appId, Text appKey, Text signWay, bool isDebug = false);
    static void initAndroid(Text appId, Text appKey, Text signWay, bool isDebug);
    /// There is no iOS half: it only makes the component.
    static void initIos(Text appId, Text appKey, Text signWay, bool isDebug = false);
    static std::string dic2json(Map map);

    void logCustomEvent(Text eventName, Text eventId, Map customParams);
    void logAppsFlyerCustomEvent(Text eventName, Map customParams);
    /// Prices are in cents.
    void logEventPurchase(Text channel, Text itemid, Text itemName, int usdPrice, int price, Text currency, bool isTest,
                          bool isTrial, bool isScalp, Map customParams);
    void logEventLogin(Text type, Text channel, Text name, std::int64_t intime, std::int64_t outtime, Text toplevelid,
                       Text userlevel, int coinnum, int diamondnum, int starnum, Map customParams);
    void logEventRegist(Text registChannel, Text name, Map customParams);
    void logEventCompletedTutorial(Text type, Text state, Text channel, Text levelid, Text userlevel, Text abtest,
                                   int length, Text userfrom, Map customParams);
    void trackAd(Text type, Text adtype, Text entryid, Text adid, Text adplatform, Text positionid, Text levelid,
                 Text userlevel, Text toplevelid, int coinnum, int diamondnum, int starnum, Map customParams);
    void trackLevel(Text type, Text levelid, Text userlevel, Text activityid, int playtimes, Text leveltype,
                    Text result, Text source, Text abtest, int usepropcont, Text toplevelid, int coinnum,
                    int diamondnum, int starnum, Map customParams);
    void trackProduct(Text type, Text proptype, Text propid, Text propname, int propnum, int propnewnum, Text scene,
                      Text levelid, Text userlevel, Text uniqueid, Text source, Text abtest, Text toplevelid,
                      Text inlevel, Map customParams);
    void trackEventLoading(bool isSuccess, Map customParams);
    void sendNewUserEvent(Map customParams);
    void sendAttributeData(Text channel, Text jsonAttr);
    void setTags(const std::vector<std::string>& tags);
    /// Not logged; before `init` it does nothing.
    void trackCCPA(bool isAgree, Map customPatams);

    // These four also work before `init`.
    void setOnlineTimeParams(Map onlineTimeParams);
    std::string getAttributeWithChannel(AttributeChannel channel);
    void setUserIsAgreePrivatePolicy(bool isAgree);
    bool isUserAgreePrivatePolicy();

    // Each takes the place of the one before.
    void setOnAttributeListener(std::shared_ptr<QvOnattributeChangedListener> listener);
    void setHttpCallback(std::shared_ptr<QvHttpCallback> callback);
    void getDeviceInfo(DeviceInfoAction callback);

private:
    struct Event;

    static bool checkInitParams(Text appid, Text appkey, Text signWay);
    /// Logs when it is false.
    static bool checkAvailable();
    /// The log line and the check.
    static bool Announce(const Event& event);
    /// Then the call of the Android method of the event's name, with its fields in their order and then its map.
    static void Send(const Event& event);

    void OnFrame(float deltaTime) override;

    static inline Engine::Handle<QorvelSdk> instance;
    static inline bool isInit = false;
    static inline std::shared_ptr<QvOnattributeChangedListener> changedListener;
    static inline DeviceInfoAction onDeviceInfoCallback;
};
