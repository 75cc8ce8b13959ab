/*
 * Operates the ad bridge by hand for one placement at a time. The text field writes inputAdSpaceId
 * and the two toggles write bannerPosition; the button methods read both at the moment of the
 * press. OnAwake takes the app id from AppContext, which has to be filled before this screen
 * opens. Results appear as toasts or as queued log lines, and OnFrame lays out all controls anew.
 */
#include "services/demos/VANTORDemoGui.h"

#include "services/ServiceSupport.h"
#include "services/ads/VANTORAndroid.h"
#include "services/demos/AdDemoSupport.h"

using namespace Engine;
using AdDemo::QueueLog;

namespace {

constexpr float LargeFontSize = 35;
constexpr float ContentHeight = 800;
// The index is shared with m_Positions, bannerPosition and Position(): 0 is the top, 1 the bottom.
constexpr std::array PositionNames{VANTORBanner::Position_TOP, VANTORBanner::Position_BOTTOM};

VANTOR& Bridge() {
    return VANTOR::getInstance();
}

} // namespace

void VANTORDemoGui::OnAwake() {
    BuildPanel();
    QueueLog("VANTORDemoGui is awake");
    VANTOR::setLogPrintEnable(false);
    VANTOR::init(AppContext::context.appId, /*isDebug=*/true);
    AdDemo::SetHandlers(/*withToasts=*/true);
}

void VANTORDemoGui::BuildPanel() {
    m_Panel.Build(GetTransform(), LargeFontSize);
    m_IdField = &m_Panel.AddTextField("Placement");
    m_IdField->OnValueChanged.Add({this, &VANTORDemoGui::OnIdChanged});
    // The handler ignores the toggle's new value and selects by index, so a press on the one that
    // is already on leaves it on, and exactly one stays chosen.
    for (int index = 0; index < std::ssize(m_Positions); ++index) {
        m_Positions[index] = &m_Panel.AddToggle(PositionNames[index]);
        m_Positions[index]->OnValueChanged.Add({this, [this, index](bool) { SelectPosition(index); }});
    }
    // Has to follow the loop, because it sets every toggle and needs all the handles.
    SelectPosition(bannerPosition);

    const std::pair<const char*, Action> buttons[] = {
        {"缓存插播或激励", {this, &VANTORDemoGui::LoadAd}},          // load an ad
        {"查看是否缓存", {this, &VANTORDemoGui::TellWhetherLoaded}}, // is it loaded?
        {"显示插播或激励", {this, &VANTORDemoGui::DisplayAd}},       // show it
        {"显示Banner", {this, &VANTORDemoGui::DisplayBanner}},       // show the banner
        {"隐藏banner", {this, &VANTORDemoGui::HideBanner}},          // hide it
        {"加载banner", {this, &VANTORDemoGui::LoadBanner}},          // load it
        {"获取banner高度", {this, &VANTORDemoGui::AskBannerHeight}}, // its height
        {"启动测试页", [] { Bridge().showTestAdView(); }},           // open the test page
        {"设置用户tag", [] { VANTOR::setUserTags({}); }},            // shows the bridge's refusal
        {"获取Ecpm", {this, &VANTORDemoGui::AskEcpm}},               // the price
        // ask for the consent
        {"获取CCPA状态", [] { VANTORUtils::showToast(AdDemo::TextOf(VANTOR::getConsentStateAboutCCPA())); }},
        // ask for the consent
        {"获取GDPR状态", [] { VANTORUtils::showToast(AdDemo::TextOf(VANTOR::getConsentStateAboutGDPR())); }}};
    // The order of the table is the order on the screen, read in pairs from left to right.
    for (const auto& [label, action] : buttons)
        m_Buttons.push_back(&m_Panel.AddButton(label, action));
}

void VANTORDemoGui::OnFrame(float) {
    constexpr Vec2 FieldSize{400, 60};
    const auto [left, baseWidth, baseHeight] = m_Panel.UsedArea();
    m_Panel.PlaceView({left, 10, baseWidth - 20, baseHeight}, {baseWidth - 20, ContentHeight});
    // With a base width of 800 and, say, a space of 10, a column is 365 - 5 = 360 wide. The
    // columns then start at 10 and 380 and end at 740, within the view's 780.
    const float width = (baseWidth - 70) / 2 - space / 2;
    const auto leftOf = [width](std::size_t index) { return space + index % 2 * (width + space); };

    float y = space;
    TestPanel::Place(m_IdField->GetRectTransform(), {space, y, FieldSize.x, FieldSize.y});
    y += FieldSize.y + space;
    for (std::size_t index = 0; index < m_Positions.size(); ++index)
        TestPanel::Place(m_Positions[index]->GetRectTransform(), {leftOf(index), y, width, FieldSize.y});
    y += FieldSize.y + space;
    // The division is meant to drop the remainder: buttons 4 and 5 both get row 2, and index % 2
    // sets them side by side.
    for (std::size_t index = 0; index < m_Buttons.size(); ++index)
        TestPanel::Place(*m_Buttons[index], {leftOf(index), y + index / 2 * (btnHeight + space), width, btnHeight});
}

// The field shows what is kept: "12-3a" turns into "123" in both. An empty field gives an empty
// id, which the buttons pass on as it is.
void VANTORDemoGui::OnIdChanged(const std::string& text) {
    inputAdSpaceId = AdDemo::DigitsOf(text);
    m_IdField->SetTextSilently(inputAdSpaceId);
}

// The silent setter keeps the toggles' handlers, which call this method, from running again.
void VANTORDemoGui::SelectPosition(int index) {
    bannerPosition = index;
    for (int other = 0; other < std::ssize(m_Positions); ++other)
        m_Positions[other]->SetIsOnSilently(other == index);
}

BannerPosition VANTORDemoGui::Position() const {
    return bannerPosition == 0 ? BannerPosition::BannerPositionTop : BannerPosition::BannerPositionBottom;
}

std::string VANTORDemoGui::BannerText() const {
    // "placement, and the banner's position"
    return fmt::format("广告位Id = {0}, banner位置 = {1}", inputAdSpaceId, PositionNames[bannerPosition]);
}

void VANTORDemoGui::LoadAd() {
    Bridge().loadAd(inputAdSpaceId);
}

// The text is made once, so the bridge's log and the toast report the same answer even if the load
// ends in between.
void VANTORDemoGui::TellWhetherLoaded() {
    const std::string text = // "placement ... is loaded>"
        fmt::format("广告位{0}是否缓存>{1}", inputAdSpaceId, Services::TrueOrFalse(Bridge().isLoaded(inputAdSpaceId)));
    Bridge().MotorPrint(text);
    VANTORUtils::showToast(text);
}

void VANTORDemoGui::DisplayAd() {
    Bridge().displayAd(inputAdSpaceId);
}

// The line records the request and not its outcome; that comes through the handlers set in
// OnAwake.
void VANTORDemoGui::DisplayBanner() {
    Bridge().displayBanner(inputAdSpaceId, Position());
    QueueLog("展示Banner: " + BannerText()); // "showing the banner"
}

void VANTORDemoGui::HideBanner() {
    Bridge().hideBanner(inputAdSpaceId);
    QueueLog("隐藏banner: 广告位Id = " + inputAdSpaceId); // "hiding the banner"
}

void VANTORDemoGui::LoadBanner() {
    Bridge().loadBanner(inputAdSpaceId, Position());
    QueueLog("loadBanner: " + BannerText());
}

void VANTORDemoGui::AskBannerHeight() {
    // The id is copied, since the field may hold another one by the time the height arrives. The
    // callback doesn't use this object.
    Bridge().getBannerHeight(inputAdSpaceId, [id = inputAdSpaceId](int height) {
        QueueLog(fmt::format("广告位：{0}  banner 高度:{1}", id, height)); // "placement, and the banner's height"
    });
}

// The price is returned by the call itself, so unlike the height it needs no callback.
void VANTORDemoGui::AskEcpm() {
    // "placement, and its price"
    QueueLog(fmt::format("广告位：{0}  Ecpm:{1}", inputAdSpaceId, Bridge().fetchAdEcpm(inputAdSpaceId)));
}
