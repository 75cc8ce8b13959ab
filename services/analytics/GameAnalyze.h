#pragma once

#include "engine/core/Value.h"
#include "services/TextPairs.h"
#include "services/analytics/AnalyticsEvents.h"
#include "tables/format/ForEach.h"

class TankSettingBusinessData;

/// The parameter list of an event with these keys: `std::string_view p_key, ...`.
#define ANALYTICS_PARAMETERS(...) ANALYTICS_AFTER_FIRST(~__VA_OPT__(TABLE_FOR_EACH(ANALYTICS_PARAMETER, __VA_ARGS__)))
#define ANALYTICS_PARAMETER(key) , std::string_view p_##key
#define ANALYTICS_AFTER_FIRST(...) ANALYTICS_DROP_FIRST(__VA_ARGS__)
#define ANALYTICS_DROP_FIRST(first, ...) __VA_ARGS__

/// The way of every analytics event to the three services. One that hasn't started misses the event; nothing is kept
/// for it. Harmless without scripts, player or settings. Main thread only.
class GameAnalyze {
public:
    static void Describe(Engine::TypeBuilder<GameAnalyze>& type);

    // "Log" and the name of each event in AnalyticsEvents.h, with one text for each of its keys:
    //
    //     GameAnalyze::Logguide("4", std::to_string(seconds));
#define ANALYTICS_DECLARE(name, ...) static void Log##name(ANALYTICS_PARAMETERS(__VA_ARGS__));
    ANALYTICS_EVENTS(ANALYTICS_DECLARE)
#undef ANALYTICS_DECLARE

    /// Appends the eight common fields to the caller's map and sends it; nothing without a name or a map. Throws
    /// `std::invalid_argument` when the map has one of them already, so use each map once.
    static void LogEvent(std::string_view name, TextPairs* eventParams);

    /// The two "FB" events go to the social service alone, without the common fields.
    static void LogFBEvent(std::string_view eventName, const TextPairs* parameters = nullptr);
    static void LogFBPurchase(float price, std::string_view currencyCode, const Engine::ValueMap& parameters);

    // Where the common fields come from.
    static std::string Userid();
    static std::string UserLevel();
    static std::string MainStageId();
    static std::string DeviceID();
    static std::string UserGrade();
    /// Null until the start-up has read the settings.
    static const TankSettingBusinessData* TankSetting();
};
