#pragma once

#include "engine/scene/Component.h"
#include "services/ActionList.h"
#include "services/ads/VantorAd.h"

#include <optional>

enum class BannerPosition { BannerPositionBottom, BannerPositionTop };
enum class ConsentState { ConsentStateUnknow, ConsentStateSharePrivacy, ConsentStateNoSharePrivacy };

struct VANTORBanner {
    static constexpr char Position_TOP[] = "TOP";
    static constexpr char Position_BOTTOM[] = "BOTTOM";
    static constexpr char Size_BANNER_50[] = "BANNER_50";
    static constexpr char Size_BANNER_90[] = "BANNER_90";
    static constexpr char Size_RECTANGLE_HEIGHT_250[] = "BANNER_250";
};

/// The game's side of the ad SDK, on an object that outlives the scenes; it knows nothing of the game. Errors of the
/// Android half reach the caller. Its operations are for the main thread.
class VANTOR : public Engine::Component {
public:
    /// Takes the handler of one callback. The SDK's threads read it while the main thread may still be setting it.
    template <class Record>
    class Slot {
    public:
        using Handler = std::function<void(const Record&)>;

        void operator=(Handler handler) {
            const std::scoped_lock lock(m_Lock);
            m_Handler.swap(handler);
        }
        explicit operator bool() const { return Get() != nullptr; }
        /// Calls the present handler, if any, outside the lock.
        void operator()(const Record& record) const {
            if (const Handler handler = Get())
                handler(record);
        }

    private:
        Handler Get() const {
            const std::scoped_lock lock(m_Lock);
            return m_Handler;
        }

        mutable std::mutex m_Lock;
        Handler m_Handler;
    };

    // The slots are static because other threads can't look the component up. These four run on the SDK's thread:
    static inline Slot<VantorAdPtr> onAdLoadedAction;
    static inline Slot<VantorAdPtr> onAdFailedToLoadAction;
    static inline Slot<VantorAdPtr> onAdDisplayedAction;
    static inline Slot<VantorAdPtr> onAdClickedAction;
    // These three wait for the next frame:
    static inline Slot<VantorAdPtr> onAdClosedAction;
    static inline Slot<VantorAdPtr> onAdFailedToDisplayAction;
    static inline Slot<VantorRewardItem> onUserEarnedReward;
    /// The callback of the latest `getBannerHeight`.
    std::function<void(int height)> onGetBannerHeight;

    /// The version of this bridge.
    static constexpr char sdkVer[] = "4.5.5.3";
    static constexpr char errorMsgNotInit[] = "VANTOR: SDK not init .";
    /// Drained in every frame.
    static inline ActionList actionlist;

    static VANTOR& getInstance();
    /// With the app id of the settings asset.
    static void init(bool isDebug);
    static void init(const std::optional<std::string>& appId, bool isDebug);

    // Before `init`, or with an empty placement id, these only log; the queries then answer false and "0".
    void showTestAdView();
    /// The two tracking calls only log: the SDK does its own tracking.
    void clickTrackEvent(const std::string& adId);
    void displayTrackEvent(const std::string& adId) { clickTrackEvent(adId); }
    void loadAd(const std::vector<std::string>& adSpaceIds);
    void loadAd(const std::string& adSpaceId);
    void displayAd(const std::string& adSpaceId);
    bool isLoaded(const std::string& adSpaceId);
    std::string fetchAdEcpm(const std::string& adSpaceId);
    void getBannerHeight(const std::string& adSpaceId, std::function<void(int height)> callback);

    // These reach the SDK at any time. The texts are those of `VANTORBanner`; an unnamed `BannerPosition` throws
    // `std::invalid_argument`.
    void loadBanner(const std::string& adSpaceId, const std::string& position, const std::string& size);
    void loadBanner(const std::string& adSpaceId, BannerPosition position);
    void displayBanner(const std::string& adSpaceId, const std::string& position);
    void displayBanner(const std::string& adSpaceId, BannerPosition position);
    void hideBanner(const std::string& adSpaceId);
    static void setUserTags(const std::vector<std::string>& tags);
    static void setUsePrivacyPolicy(bool isAgree);
    static void setIABUSPrivacyString(const std::string& text);
    static ConsentState getConsentStateAboutCCPA();
    static ConsentState getConsentStateAboutGDPR();
    static void setUserConsentSharePrivacyAboutCCPA(bool isShare);
    static void setUserConsentSharePrivacyAboutGDPR(bool isShare);

    /// The Android half has no such switch.
    static void setLogPrintEnable(bool /*isEnabled*/) {}
    void MotorPrint(std::string_view message);

protected:
    void OnQuit() override;

private:
    // Both log why they are false.
    static bool IsStarted();
    static bool IsReadyFor(bool hasPlacement);

    void OnFrame(float deltaTime) override;

    static inline Engine::Handle<VANTOR> instance;
    static inline bool isInit = false;
};
