#pragma once

#include "engine/platform/AnalyticsService.h"
#include "services/TextPairs.h"

#include <atomic>

/// Starts the analytics service with its crash reports, and passes events on to it.
class FirebaseManager {
public:
    /// The start is finished later, on another thread.
    static void Init();
    /// Dropped until the start has finished. `values` may be null.
    static void LogFirebaseEvent(std::string_view eventName, const TextPairs* values);

    static bool IsInitialized() { return s_IsFirebaseInitialized; }

private:
    static void InitializeFirebase(bool isDebug);

    static inline Engine::AnalyticsService::App* FirebaseApp = nullptr;
    /// Set last, so that whoever sees it finds the service configured.
    static inline std::atomic<bool> s_IsFirebaseInitialized = false;
    /// The parameters of the last event.
    static inline std::vector<Engine::AnalyticsService::Parameter> s_TempParameters;
};
