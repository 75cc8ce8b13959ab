#pragma once

#include "engine/platform/StandIn.h"

#include <chrono>
#include <fstream>
#include <span>

namespace Engine {

/// Stands in for an analytics service with crash reports. Its events go to "analytics.log" in the persistent folder, a
/// line of JSON each, which every run begins anew. "CheckDependencies" can fail. Events are for the main thread; the
/// settings for any.
class AnalyticsService : public StandIn {
public:
    enum class DependencyStatus { Available, UnavailableDisabled };
    struct App {};
    struct Parameter {
        std::string Name;
        std::string Text;
    };
    static constexpr char SignUpMethodProperty[] = "sign_up_method";
    static constexpr char FileName[] = "analytics.log";

    static AnalyticsService& Get();
    static std::string_view NameOf(DependencyStatus status);

    /// `then` runs on a worker thread.
    void CheckDependencies(std::function<void(DependencyStatus)> then);

    void EnableDebugLog();
    App& DefaultApp() { return m_App; }
    void SetCollectionEnabled(bool enabled);
    void SetUserProperty(std::string_view name, std::string_view value);
    void SetSessionTimeout(std::chrono::minutes timeout);
    void SetCrashReportsEnabled(bool enabled);
    void SetCrashReportUser(std::string_view userId);

    void LogEvent(std::string_view name, std::span<const Parameter> parameters = {});

private:
    void Write(const std::string& line);

    App m_App;
    bool m_HasOpenedFile = false;
    std::ofstream m_File;
};

} // namespace Engine
