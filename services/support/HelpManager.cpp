/*
 * Connects the game to the support service: installs it once, sends it the user's metadata and
 * takes in the count of unread messages. Init creates the object that receives callbacks, installs
 * the service and sets up the data provider. From then on each UpdateMetaData ends in
 * OnMetaDataUpdate, which sends the whole metadata. Counts are requested without waiting and
 * arrive later as text, which TakeCount stores and passes to the listener. This state is static,
 * shared by the static calls and the component in the scene.
 */
#include "services/support/HelpManager.h"

#include "engine/core/Describe.h"
#include "engine/core/Numbers.h"
#include "engine/platform/SupportService.h"
#include "services/ServiceSettings.h"
#include "services/ServiceSupport.h"
#include "services/device/CommonDeviceUtils.h"
#include "services/support/HelpKeys.h"

#include <algorithm>

using namespace Engine;
using namespace LumoFramework;

namespace {

/// The scene object that takes the service's callbacks.
constexpr char ObjectName[] = "_HelpShiftMgr";

// The object's name here must be the one that Init gives to the receiver; both take it from
// ObjectName.
ValueMap InstallConfiguration() {
    return {{"motorGameObject", ObjectName},
            {"enableInAppNotification", "yes"},
            {"enableDefaultFallbackLanguage", "yes"},
            {"disableEntryExitAnimations", "no"},
            {"enableInboxPolling", "no"},
            {"enableLogging", "no"},
            {"screenOrientation", 1},
            {"User sent a screenshot", "no"}};
}

ValueMap FaqConfiguration() {
    return {{"enableContactUs", "always"},
            {"gotoConversationAfterContactUs", "no"},
            {"requireEmail", "yes"},
            {"hideNameAndEmail", "no"},
            {"enableFullPrivacy", "no"},
            {"showSearchOnNewConversation", "yes"},
            {"showConversationResolutionQuestion", "yes"},
            {"enableTypingIndicator", "yes"},
            {"showConversationInfoScreen", "yes"},
            {"User sent a screenshot", "no"}};
}

} // namespace

// `inited` and `UnreadMsgCount` get no setter, so they can only be read through this description.
// Setting the listener replaces the one before it.
void HelpManager::Describe(TypeBuilder<HelpManager>& type) {
    type.Base<Component>()
        .Static("Init", &HelpManager::Init)
        .Static("requestUnreadMessagesCount", &HelpManager::requestUnreadMessagesCount)
        .Static("showConversation", &HelpManager::showConversation)
        .Static("showFAQs", &HelpManager::showFAQs)
        .Static("OnMetaDataUpdate", &HelpManager::OnMetaDataUpdate)
        .StaticProperty("inited", [] { return inited; })
        .StaticProperty("UnreadMsgCount", [] { return UnreadMsgCount; })
        .StaticProperty(
            "OnReceiveUnreadMessageFromHelpShftSDK", [] { return OnReceiveUnreadMessageFromHelpShftSDK; },
            [](Callback<void(int)> listener) { OnReceiveUnreadMessageFromHelpShftSDK = std::move(listener); })
        .Method("didReceiveUnreadMessagesCount", &HelpManager::didReceiveUnreadMessagesCount)
        .Method("didReceiveInAppNotificationCount", &HelpManager::didReceiveInAppNotificationCount)
        .Method("didReceiveNotificationCount", &HelpManager::didReceiveNotificationCount)
        .Method("helpshiftSessionBegan", &HelpManager::helpshiftSessionBegan)
        .Method("helpshiftSessionEnded", &HelpManager::helpshiftSessionEnded);
}

void HelpManager::Init() {
    if (inited)
        return;
    static Handle<HelpManager> receiver;
    // Made before the install, which passes this object's name to the service.
    Services::PersistentComponent(receiver, ObjectName);

    // Must be set before the metadata is updated below: OnMetaDataUpdate checks only the provider,
    // then uses this pointer.
    help = &SupportService::Get();
    const auto settings = ServiceSettings::Load();
    help->Install(settings->SupportApiKey, settings->SupportDomain, settings->SupportPlatformId,
                  InstallConfiguration());
    dataProvider = std::make_unique<HsUserDataProvider>();
    // Comes before the first update, which calls this action as its last step.
    dataProvider->SetUpdateMetaDataAction(&HelpManager::OnMetaDataUpdate);
    dataProvider->UpdateMetaData("", {});
    requestUnreadMessagesCount();
    // Set last, so that an error in a step above leaves the next call free to start over.
    inited = true;
}

void HelpManager::requestUnreadMessagesCount() {
    // Does nothing before Init has fetched the service.
    if (help)
        help->RequestUnreadMessagesCount();
}

void HelpManager::OnMetaDataUpdate() {
    if (dataProvider)
        help->UpdateMetaData(dataProvider->MetaData());
}

void HelpManager::showFAQs() {
    // The player may open the FAQs before anything else has started the service; the lines below
    // need both the provider and the service.
    Init();
    dataProvider->UpdateMetaData("", {});
    help->ShowFAQs(FaqConfiguration());
}

void HelpManager::didReceiveNotificationCount(const std::string& count) {
    LogInDebugMode("Helpshift Notification async count : " + count);
    TakeCount(count);
}

void HelpManager::helpshiftSessionBegan(const std::string&) {
    requestUnreadMessagesCount();
    LogInDebugMode("Helpshift Support Session Began ************************************************************");
}

void HelpManager::helpshiftSessionEnded(const std::string&) {
    LogInDebugMode("Helpshift Support Session ended ************************************************************");
    // Asked again at the end, since the player may have read messages during the session.
    requestUnreadMessagesCount();
}

void HelpManager::TakeCount(const std::string& count) {
    // A text that is no number counts as 0, and the listener is told of that as well. The count is
    // stored first, so a listener that reads `UnreadMsgCount` finds the new value.
    UnreadMsgCount = ParsePaddedNumber<int>(count).value_or(0);
    OnReceiveUnreadMessageFromHelpShftSDK(UnreadMsgCount);
}

void HelpManager::OnAwake() {
    // The service knows the receiver by name and may call in a later scene, so the object has to
    // outlive the one it was made in.
    GetObject().KeepAcrossScenes();
}

void HelpManager::OnQuit() {
    if (help)
        help->OnApplicationQuit();
}

void HelpManager::HsUserDataProvider::UpdateMetaData(std::string_view key, Value value) {
    // Searched before the branches, but not used in the one for an empty key, where the clearing
    // makes it invalid. Storing "level" as 3 and then as 4 leaves one pair, with 4.
    const auto entry = std::ranges::find(m_MetaData, Value(key), &ValueMap::value_type::first);
    if (key.empty())
        GetAllMetaData();
    else if (entry == m_MetaData.end())
        m_MetaData.emplace_back(key, std::move(value));
    else
        entry->second = std::move(value);
    // Runs after every change and sends everything: three keys set one by one mean three
    // transfers.
    onUpdateMetaData();
}

void HelpManager::HsUserDataProvider::GetAllMetaData() {
    // Also drops what was stored under other keys, so an update with an empty key starts again
    // from the device id alone.
    m_MetaData.clear();
    m_MetaData.emplace_back(HsUserMetaDataKey::did, CommonDeviceUtils::deviceUtils().GetDeviceID());
}

void HelpManager::HsUserDataProvider::UpdateIssueFieldsData(const std::string& key, std::vector<std::string> texts) {
    if (key.empty())
        m_IssueFieldData.clear();
    else
        m_IssueFieldData[key] = std::move(texts);
    onUpdateIssueFieldData();
}
