#pragma once

#include "engine/core/Callback.h"
#include "engine/scene/Component.h"
#include "framework/util/DateTimeExtension.h"

#include <map>

namespace Engine {
class SupportService;
}

/// The game's side of the customer-support service. The component only takes the service's callbacks; errors of the
/// service reach the caller. Main thread only.
class HelpManager : public Engine::Component {
public:
    // In HelpKeys.h.
    struct HsUserMetaDataKey;
    struct IssuFields;

    /// What the service is told about the user.
    class HsUserDataProvider {
    public:
        using IssueFields = std::map<std::string, std::vector<std::string>>;
        static constexpr char noneValue[] = "[null]";

        /// Milliseconds since 1970 on the same clock.
        static std::int64_t ConvertDateTime2Long(LumoFramework::DateTime time) {
            return time.time_since_epoch().count();
        }

        const Engine::ValueMap& MetaData() const { return m_MetaData; }
        const IssueFields& IssueFieldData() const { return m_IssueFieldData; }

        // Each sets one entry, or with an empty key begins anew; then it runs its action.
        void UpdateMetaData(std::string_view key, Engine::Value value);
        void UpdateIssueFieldsData(const std::string& key, std::vector<std::string> texts);
        /// Leaves only the device id in the metadata.
        void GetAllMetaData();
        /// The game has no such fields to gather.
        void GetCustomIssueFieldData() {}

        void SetUpdateMetaDataAction(Engine::Action action) { onUpdateMetaData = std::move(action); }
        void SetUpdateIssueFieldsAction(Engine::Action action) { onUpdateIssueFieldData = std::move(action); }

    private:
        Engine::ValueMap m_MetaData;
        IssueFields m_IssueFieldData;
        Engine::Action onUpdateMetaData;
        Engine::Action onUpdateIssueFieldData;
    };

    static void Describe(Engine::TypeBuilder<HelpManager>& type);

    /// Installs the service, once.
    static void Init();
    /// This request and the next do nothing before `Init`.
    static void requestUnreadMessagesCount();
    static void OnMetaDataUpdate();
    /// Opens the FAQ screen, from where the player can write; there is no other conversation.
    static void showFAQs();
    static void showConversation() { showFAQs(); }

    // The service calls these by name.
    void didReceiveUnreadMessagesCount(const std::string& count) { TakeCount(count); }
    void didReceiveInAppNotificationCount(const std::string& count) { TakeCount(count); }
    void didReceiveNotificationCount(const std::string& count);
    void helpshiftSessionBegan(const std::string& message);
    void helpshiftSessionEnded(const std::string& message);

    static inline bool inited = false;
    /// The count that the service reported last.
    static inline int UnreadMsgCount = 0;
    /// The scripts' listener; it hears every report.
    static inline Engine::Callback<void(int)> OnReceiveUnreadMessageFromHelpShftSDK;

protected:
    void OnAwake() override;
    void OnQuit() override;

private:
    static void TakeCount(const std::string& count);

    static inline Engine::SupportService* help = nullptr;
    static inline std::unique_ptr<HsUserDataProvider> dataProvider;
};
