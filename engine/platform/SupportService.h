#pragma once

#include "engine/core/Value.h"
#include "engine/platform/StandIn.h"

namespace Engine {

/// Stands in for a customer-support service, whose pages are one card: a session ends after it. It answers in later
/// frames, by calling described methods of the scene object that the install's configuration names under
/// "motorGameObject". Each operation can fail, by its name, and then throws. Main thread only.
class SupportService : public StandIn {
public:
    static SupportService& Get();

    void Install(std::string_view apiKey, std::string_view domain, std::string_view platformId,
                 const ValueMap& configuration);
    void UpdateMetaData(const ValueMap& metaData);
    /// Answered through "didReceiveUnreadMessagesCount".
    void RequestUnreadMessagesCount();
    /// Followed by "helpshiftSessionBegan" and "helpshiftSessionEnded".
    void ShowFAQs(const ValueMap& configuration);
    void OnApplicationQuit();

    /// As if the support team had written.
    void SetUnreadCount(int count) { m_UnreadCount = count; }

private:
    void Take(const std::string& operation, std::string_view arguments = {});
    void Deliver(std::string_view method, const Value& text) const;

    std::string m_Receiver;
    int m_UnreadCount = 0;
};

} // namespace Engine
