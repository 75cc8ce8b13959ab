#pragma once

#include "services/ads/VANTOR.h"

/// What the tester has chosen on the ad test application's first screen.
struct AppContext {
    enum class apiEnvironment {
        apiEnvironmentLocal,
        apiEnvironmentDevelop,
        apiEnvironmentPreProduct,
        apiEnvironmentProduct
    };

    static AppContext context;

    std::string appId;
    apiEnvironment environment = apiEnvironment::apiEnvironmentProduct;
    ConsentState CCPAConsentState = ConsentState::ConsentStateUnknow;
    ConsentState GDPRConsentState = ConsentState::ConsentStateUnknow;
};

/// What the screens of the ad test application share.
namespace AdDemo {

/// For any thread: the line is written when the bridge drains its list.
void QueueLog(std::string line);
/// Fills the seven slots with handlers that queue a line; `withToasts`, five of them also show their name.
void SetHandlers(bool withToasts);
std::string TextOf(ConsentState state);
std::string DigitsOf(std::string text);

} // namespace AdDemo
