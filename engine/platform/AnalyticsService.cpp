#include "engine/platform/AnalyticsService.h"

#include "engine/core/Files.h"
#include "engine/core/Immortal.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/System.h"

#include <fmt/core.h>

#include <utility>

namespace Engine {

AnalyticsService& AnalyticsService::Get() {
    return Immortal<AnalyticsService>();
}

std::string_view AnalyticsService::NameOf(DependencyStatus status) {
    return status == DependencyStatus::Available ? "Available" : "UnavailableDisabled";
}

void AnalyticsService::CheckDependencies(std::function<void(DependencyStatus)> then) {
    Record("CheckDependencies()");
    // Settled at the time of the call: a later SetFailing doesn't change an answer that is still
    // waiting.
    const auto status =
        IsFailing("CheckDependencies") ? DependencyStatus::UnavailableDisabled : DependencyStatus::Available;
    AnswerFromOwnThread([status, then = std::move(then)] { then(status); });
}

void AnalyticsService::EnableDebugLog() {
    Record("EnableDebugLog()");
}

void AnalyticsService::SetCollectionEnabled(bool enabled) {
    Record(fmt::format("SetCollectionEnabled({0})", enabled));
}

void AnalyticsService::SetUserProperty(std::string_view name, std::string_view value) {
    Record(fmt::format("SetUserProperty({0}, {1})", name, value));
}

void AnalyticsService::SetSessionTimeout(std::chrono::minutes timeout) {
    Record(fmt::format("SetSessionTimeout({0} min)", timeout.count()));
}

void AnalyticsService::SetCrashReportsEnabled(bool enabled) {
    Record(fmt::format("SetCrashReportsEnabled({0})", enabled));
}

void AnalyticsService::SetCrashReportUser(std::string_view userId) {
    Record(fmt::format("SetCrashReportUser({0})", userId));
}

void AnalyticsService::LogEvent(std::string_view name, std::span<const Parameter> parameters) {
    ValueMap fields;
    for (const Parameter& parameter : parameters)
        fields.emplace_back(parameter.Name, parameter.Text);
    // Used twice: the record shows the map after the event's name, the file holds it as
    // "parameters" beside "event".
    const Value map(std::move(fields));
    Record(fmt::format("LogEvent({0}, {1})", name, ToJson(map)));
    Write(ToJson(Value(ValueMap{{"event", name}, {"parameters", map}})));
}

void AnalyticsService::Write(const std::string& line) {
    // The flag is set before the attempt, so a failed opening is logged once and not repeated with
    // each event; the lines then go nowhere.
    if (!std::exchange(m_HasOpenedFile, true)) {
        Log::Guard([this] {
            const std::filesystem::path file = System::PersistentFolder() / FileName;
            WritePrivateFile(file, ""); // events carry the device id
            m_File.open(file, std::ios::app);
        });
    }
    // std::endl flushes, so the line has left the stream's buffer even if the process ends
    // abruptly afterwards.
    m_File << line << std::endl;
}

} // namespace Engine
