/*
 * Puts a button for each analytics operation on a test panel and sends fixed values through the
 * QorvelSdk singleton. OnAwake builds the panel, starts the bridge and sends a first set of
 * events; the buttons repeat those and add others through the same Send functions. Answers come
 * back through MyListener and MyHttpCallback, which only add work to the static actionlist.
 * OnFrame runs that work and then places the controls again. BuildPanel has to run before OnStart
 * and OnFrame, since both use the handles that it fills.
 */
#include "services/demos/DemoGui.h"

#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "services/ServiceSupport.h"
#include "services/analytics/QorvelAndroid.h"
#include "services/analytics/QorvelSdk.h"

#include <cerrno>
#include <unistd.h>

using namespace Engine;
using com::qorvelsdk::sdk::Utils;
using Services::TrueOrFalse;

namespace {

constexpr float Gap = 20;
constexpr float ButtonHeight = 80;
constexpr float FontSize = 17;
// Stands for a value that is left out, which differs from the empty text that some calls pass.
constexpr auto Missing = std::nullopt;
constexpr char TestAddress[] = "192.0.2.1";

QorvelSdk& Sdk() {
    return QorvelSdk::getInstance();
}

TextPairs NewUserParams() {
    return {{"level", "10"},    {"levelnow", "9"},  {"leftcoin", "100"}, {"playerid", "a100000001"},
            {"lefthint1", "1"}, {"lefthint2", "2"}, {"lefthint3", "3"}};
}

// Needs no instance, so OnAwake can call it directly and the button table can take it as it is;
// SendLogin, SendLoading and SendCcpa are used in the same two ways.
void SendRegistration() {
    Sdk().logEventRegist("facebook", Missing, TextPairs{{"userId", "6665666"}});
}

void SendLogin() {
    Sdk().logEventLogin("in", "google", "nameLogin", 500151451, 55652124, Missing, "userlevel-10", 122, 123, 124,
                        TextPairs{{"userId", "5210045"}, {"key1", Missing}});
}

void SendLoading() {
    Sdk().trackEventLoading(/*isSuccess=*/true, TextPairs{{"trackEventLoading", "urld666"}});
}

// The two log lines carry the clock's count before and after the call, so their difference tells
// how long the call held up its caller. Only p1 varies: fixed text from OnAwake, an exception's
// message from SendCaughtError.
void SendCustomEvent(const std::string& p1) {
    Utils::Log(fmt::format("logCustomEvent start{0}", Time::UtcNow().count()));
    Sdk().logCustomEvent("name", "name", TextPairs{{"p1", p1}, {"p2", "1"}, {"p3", "teststr"}});
    Utils::Log(fmt::format("logCustomEvent end{0}", Time::UtcNow().count()));
}

// Throws and catches on the spot, so that what is sent as p1 has passed through a real exception:
// here the text "message".
void SendCaughtError() {
    try {
        throw std::runtime_error("message");
    } catch (const std::exception& error) {
        SendCustomEvent(error.what());
    }
}

void SendCcpa() {
    Sdk().trackCCPA(/*isAgree=*/true, TextPairs{{"yourCustomKey", "yourCustomVal"}});
}

// One flag feeds two arguments: a test purchase is marked both as test and as isScalp, a real one
// as neither. The trial flag stays false in both cases.
void SendPurchase(bool isTest) {
    Sdk().logEventPurchase("google", "tarn.test.product", Missing, 499, 499, "USD", isTest, /*isTrial=*/false,
                           /*isScalp=*/isTest, TextPairs());
}

// The pairs become one JSON text before the call. Two of them, af_siteid and af_sub1, have no
// value, so dic2json has to cope with absent values as well as present ones.
void SendAttribution() {
    Sdk().sendAttributeData("appsflyer", QorvelSdk::dic2json(TextPairs{{"media_source", "tapjoy_int"},
                                                                       {"agency", "starcomm"},
                                                                       {"site_id", "57"},
                                                                       {"af_status", "Non -organic"},
                                                                       {"af_siteid", Missing},
                                                                       {"af_sub1", Missing},
                                                                       {"campaign", "July4 -Campaign"},
                                                                       {"channel", "appsflyer"},
                                                                       {"af_sub2", "subtext1"}}));
}

void SendTutorial() {
    Sdk().logEventCompletedTutorial("1", "2", "facebook", "levelid-1", Missing, "a", 3, "newUser",
                                    TextPairs{{"time", "5000"}});
}

// Common to the buttons for rewarded ads, which differ in type, ad id, level id and one extra
// pair; the rest is the same for each. The offer, "type-0", is the one sent with an empty ad id
// and no level id.
void SendAd(const char* type, const char* adId, QorvelSdk::Text levelId, const char* key, const char* value) {
    Sdk().trackAd(type, "adtype", "entryid", adId, "adplatform", "positionid", levelId, "userlevel", "toplevelid", 100,
                  101, 102, TextPairs{{key, value}});
}

void SendAdReward() {
    Log::Info("dkjdskfjsdfkjsld");
    SendAd("type-5", "adid", "levelid", "adClickEvent", "urld666");
}

void SendLevel(const char* type, const char* activityId, const TextPairs& params) {
    Sdk().trackLevel(type, "levelid", "userlevel", activityId, 5, "Normal", "result", "source", "a", 10, "toplevelid",
                     4511685, 666865, 333, params);
}

// The key names the first extra pair, whose value is fixed, so the operation can be told from its
// parameters too. Buying passes no scene, using passes one.
void SendProduct(const char* type, const char* name, QorvelSdk::Text scene, const char* abTest, const char* key) {
    Sdk().trackProduct(type, "proptype", "propid", name, 2, 3, scene, "levelid", "userlevel", "uniqueid", "source",
                       abTest, "toplevelid", "inlevel",
                       TextPairs{{key, "5210045"}, {"userid", "5214301"}, {"ip", TestAddress}, {"pannel", "1"}});
}

// The answer arrives in a callback and may be absent; it is then logged as empty text after the
// prefix.
void AskDeviceInfo() {
    Sdk().getDeviceInfo(
        [](const std::optional<std::string>& info) { Log::Info("deviceInfoJson=" + info.value_or("")); });
}

} // namespace

// The three Android texts have no default and are read in OnAwake, so they must be filled in
// before that runs.
void DemoGui::Describe(TypeBuilder<DemoGui>& type) {
    type.Base<Component>()
        .Field("android_appId", &DemoGui::android_appId)
        .Field("android_appKey", &DemoGui::android_appKey)
        .Field("android_signWay", &DemoGui::android_signWay)
        .Field("ios_appId", &DemoGui::ios_appId)
        .Field("ios_appKey", &DemoGui::ios_appKey)
        .Field("ios_signWay", &DemoGui::ios_signWay);
}

// The online time parameters are handed over before init, the events after it. The panel comes
// first because it doesn't depend on the bridge, while OnStart depends on the toggle made there.
void DemoGui::OnAwake() {
    BuildPanel();
    Sdk().setOnlineTimeParams(TextPairs{{"Awake", "aaa"}, {"Awake2", "33"}, {"Awake3", "ddd"}});
    QorvelSdk::init(android_appId, android_appKey, android_signWay, /*isDebug=*/true);
    SendRegistration();
    SendLogin();
    SendLoading();
    SendCustomEvent("It  is Custom event");
    SendCcpa();
    // No pointer to either listener is kept here, so the bridge's share is what keeps it alive.
    // Neither refers to this screen: they reach the list as a static member.
    Sdk().setOnAttributeListener(std::make_shared<MyListener>());
    Sdk().setHttpCallback(std::make_shared<MyHttpCallback>());
}

void DemoGui::OnStart() {
    // Set silently, so that showing the bridge's stored answer doesn't run OnPolicyToggled and
    // send the same answer back.
    m_PolicyToggle->SetIsOnSilently(Sdk().isUserAgreePrivatePolicy());
    Log::Info(fmt::format(" private policy is agreed ? {0}", TrueOrFalse(m_PolicyToggle->IsOn())));
}

// Work that the listeners queued runs here, within a frame. An exception from it goes to the log.
// The layout follows each frame, so it adapts when the canvas changes its size.
void DemoGui::OnFrame(float) {
    actionlist.Drain([](const std::exception& error) { Log::Exception(error); });
    Arrange();
}

// The table gives both the order and the grid: each inner list is one row of up to three buttons,
// and Arrange takes the same shape from m_Rows. A new row also takes 100 units from the height
// left for the toggle.
void DemoGui::BuildPanel() {
    // clang-format off
    const std::vector<std::vector<std::pair<const char*, Action>>> rows{
        {{"初始化接口", {this, [this] { // start
             // Differs from the start in OnAwake in two ways: it calls initAndroid in place of
             // init, and with debugging off.
             QorvelSdk::initAndroid(android_appId, android_appKey, android_signWay, /*isDebug=*/false); }}},
         {"正式支付上报", [] { SendPurchase(/*isTest=*/false); }}, // report a purchase
         {"归因数据存储到BI", SendAttribution}}, // store the attribution
        {{"登录事件", SendLogin}, // login
         {"设置TAG", [] { Sdk().setTags({"cc", "ace", "accd"}); }}, // set tags
         {"注册事件", SendRegistration}}, // registration
        {{"测试支付事件", [] { SendPurchase(/*isTest=*/true); }}, // test purchase
         {"完成新手引导", SendTutorial}, // tutorial done
         {"自定义事件", SendCaughtError}}, // custom event
        {{"添加in/out附加参数", SendOnlineTimeParams}, // parameters for coming and going
         {"激励入口展示", [] { SendAd("type-0", "", Missing, "adDisplayEvent", "s16888"); }}}, // an ad is offered
        {{"激励入口点击", [] { SendAd("type-1", "adid", "levelid", "adClickEvent", "rul5555"); }}, // asked for
         {"激励广告展示", [] { SendAd("type-2", "adid", "levelid", "adDisplayEvent", "url16777"); }}, // shown
         {"激励领奖", SendAdReward}}, // rewarded
        {{"加载完成", SendLoading}, // loaded
         // level entered
         {"登录关卡", [] { SendLevel("levelIn", "", {{"trackLevelIn", "rul5555"}, {"trackLevelIn2", "rul5dfd555"}}); }},
         {"完成关卡", [] { // level done
             SendLevel("LevelDone", "activityid", {{"trackLevelDone", "999"}, {"trackLevelDone2", "rul5dfd888555"}}); }}},
        {{"道具购买", [] { SendProduct("Get", "", Missing, "a", "trackPropPurchase"); }}, // item bought
         {"道具使用", [] { SendProduct("consume", "propname", "scene", "b", "trackPropUse"); }}, // item used
         {"获取设备信息", AskDeviceInfo}}, // device
        {{"新增用户", [] { Sdk().sendNewUserEvent(NewUserParams()); }}, // new user
         // read the attribution
         {"获取归因数据", [] { Log::Info(Sdk().getAttributeWithChannel(QorvelSdk::AttributeChannel::AppsFlyer)); }},
         {"上报ccpa", SendCcpa}}, // report consent
        // send an event
        {{"发送appsflyer event", [] { Sdk().logAppsFlyerCustomEvent("TEST_EVENT", NewUserParams()); }},
         {"暂无", nullptr}, // "nothing yet"
         {"暂无", nullptr}}}; // "nothing yet"
    // clang-format on

    m_Panel.Build(GetTransform(), FontSize);
    // Handles are kept because object names can't identify the buttons: the last two share one
    // label.
    for (const auto& row : rows) {
        m_Rows.emplace_back();
        for (const auto& [label, action] : row)
            m_Rows.back().push_back(&m_Panel.AddButton(label, action));
    }
    m_PolicyToggle = &m_Panel.AddToggle("agree private policy");
    m_PolicyToggle->OnValueChanged.Add({this, &DemoGui::OnPolicyToggled});
}

// Works from the canvas's current size. The view is 16 units wider than its content, and the
// content is 1000 high, so a lower view has to be scrolled.
void DemoGui::Arrange() {
    const auto [left, baseWidth, baseHeight] = m_Panel.UsedArea();
    m_Panel.PlaceView({left, 10, baseWidth - 30, baseHeight}, {baseWidth - 46, scrollHeight});
    // For a base width of 640 each button is 600 / 3 - 20 = 180 wide. The margin is (610 - 540 -
    // 40) / 2 = 15, which centres the three columns in the view's width of 610.
    const float width = std::floor((baseWidth - 40) / 3) - Gap;
    const float margin = (baseWidth - 30 - 3 * width - 2 * Gap) / 2;
    float y = Gap;
    // Columns count from the left in each row, so the fourth row, which has two buttons, leaves
    // its third place empty.
    for (const auto& row : m_Rows) {
        for (std::size_t column = 0; column < row.size(); ++column)
            TestPanel::Place(*row[column], {margin + column * (width + Gap), y, width, ButtonHeight});
        y += ButtonHeight + Gap;
    }
    // The toggle gets what the rows leave over. Nine rows end at y = 20 + 9 * 100 = 920, so its
    // height is 1000 - 920 - 20 = 60; with a tenth row it would be negative.
    TestPanel::Place(m_PolicyToggle->GetRectTransform(), {margin, y, 2 * width, scrollHeight - y - Gap});
}

// The answer is stored by the bridge, where OnStart asks for it; this class keeps no copy beside
// the toggle's own state.
void DemoGui::OnPolicyToggled(bool isAgreed) {
    Log::Info(fmt::format("agree private policy is {0}", TrueOrFalse(isAgreed)));
    Sdk().setUserIsAgreePrivatePolicy(isAgreed);
}

// The counter starts at 1 and is raised before use, so the first press sends level = "2" and the
// key "level22", the second "3" and "level23". Being static, it goes on counting when the screen
// is opened again.
void DemoGui::SendOnlineTimeParams() {
    const std::string counter = std::to_string(++onlineTimeParamsValue);
    Sdk().setOnlineTimeParams(TextPairs{{"level", counter}, {"level2" + counter, "startlevel"}});
}

void DemoGui::OnFocus(bool hasFocus) {
    Log::Info(fmt::format("focus = {0}", TrueOrFalse(hasFocus)));
}

// The flag is ignored, so the line is the same in both directions. The name is a GNU extension
// declared in errno.h, which is why cerrno is included.
void DemoGui::OnBackground(bool) {
    Log::Info(fmt::format("process name = {0}, process id = {1}", program_invocation_short_name, getpid()));
}

// The text is captured by value, because the reference may no longer be valid when the list is
// drained. The string that the list passes in is logged behind it.
void DemoGui::MyListener::onAttributionChanged(const std::string& jsonAttr) {
    actionlist.Add(
        [jsonAttr](const std::string& time) { Log::Info(" || attr=" + jsonAttr + " >> curname = " + time); });
}

// Just the code is kept for the later line; the request and the response are dropped. 200 counts
// as success, any other code, such as 404, as failure.
void DemoGui::MyHttpCallback::onReponse(int code, const std::string&, const std::string&) {
    actionlist.Add([code](const std::string&) { Log::Info(code == 200 ? "HTTP SUCCESS." : "HTTP FAILED."); });
}
