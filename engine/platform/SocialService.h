#pragma once

#include "engine/core/Value.h"
#include "engine/platform/StandIn.h"

#include <optional>

namespace Engine {

/// Stands in for a social network's app events. "Init" can fail. Main thread only.
class SocialService : public StandIn {
public:
    static SocialService& Get();

    bool IsInitialized() const { return m_IsInitialized; }
    /// `onComplete` runs in a later frame, also after a failure. `onHide` hears when the service's own screens cover
    /// the game or leave it.
    void Init(std::function<void()> onComplete, std::function<void(bool isGameShown)> onHide);

    void ActivateApp();
    void LogAppEvent(std::string_view name, std::optional<float> valueToSum, const ValueMap* parameters);
    void LogPurchase(float price, std::string_view currencyCode, const ValueMap& parameters);

    /// Acts as if one of its screens had come or gone.
    void SetGameShown(bool isGameShown);

private:
    bool m_IsInitialized = false;
    std::function<void(bool)> m_OnHide;
};

} // namespace Engine
