#pragma once

#include "services/TextPairs.h"

/// Starts the social service, and passes events and purchases on to it; until it has started they are dropped.
class FacebookManager {
public:
    /// A service that has started is only told that the game is active.
    static void Init();
    /// `parameters` may be null.
    static void LogEvent(std::string_view eventName, const TextPairs* parameters);
    static void LogPurchase(float price, std::string_view currencyCode, const Engine::ValueMap& parameters);

private:
    static void InitCallback();
    static void OnHideMotor(bool isGameShown);
};
