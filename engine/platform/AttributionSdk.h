#pragma once

#include "engine/platform/AndroidStandIn.h"

namespace Engine {

/// Stands in for the Android half of the attribution SDK. From its own thread it tells each listener that is registered
/// where the install came from, once, and answers each event as if it had been uploaded. Besides its methods, "upload"
/// can fail.
class AttributionSdk : public AndroidStandIn {
public:
    static constexpr std::string_view Package = "com.qorvelsdk.";

    struct Campaign {
        std::string MediaSource;
        std::string Name;
        std::string Id;
        std::string InstallTime;
    };

    static AttributionSdk& Get();
    AttributionSdk();

    /// Makes the install one that an advertisement has brought; at first it is organic.
    void SetCampaign(const Campaign& campaign);

private:
    Android::InstancePtr MakeSdk();
    /// Calls a method of a listener, which may be null, from its own thread.
    void Tell(const Android::InstancePtr& listener, std::string method, Android::Arguments arguments);

    std::string m_Attribution;
    Android::InstancePtr m_HttpCallback;
    bool m_IsPolicyAgreed = false;
};

} // namespace Engine
