#pragma once

#include "engine/platform/AndroidStandIn.h"

namespace Engine {

/// Stands in for the Android half of the ad SDK, whose listener hears everything from the SDK's thread. It loads the
/// rewarded placement at its start, and any placement again once it is used up. In a window an ad is a card that says
/// what it stands for; without one it is over at once. Besides its methods, "load" and "display" can fail.
class AdSdk : public AndroidStandIn {
public:
    static constexpr std::string_view Package = "com.vantor.";
    /// Every other placement is an interstitial.
    static constexpr char RewardedPlacement[] = "1262";

    static AdSdk& Get();
    AdSdk();

    /// Calls a method of the listener with any text, from its own thread.
    void SendCallback(std::string method, std::string json);

private:
    Android::MethodTable EntryMethods();
    void Load(std::string placement);
    void Show(const std::string& placement);

    // On its own thread.
    void FinishLoading(const std::string& placement);
    void FinishAd(const std::string& placement);
    void Tell(std::string_view method, const std::string& json);

    /// 0 not asked, 1 shares, 2 doesn't.
    int m_CcpaConsent = 0;
    int m_GdprConsent = 0;

    /// Guards the two below.
    std::mutex m_StateLock;
    Android::InstancePtr m_Listener;
    std::set<std::string> m_Loaded;
};

} // namespace Engine
