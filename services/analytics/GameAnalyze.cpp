/*
 * Builds the analytics events and sends each to three services. The list in AnalyticsEvents.h is
 * expanded twice here, once into the `Log...` methods and once into their script bindings. Those
 * methods gather their texts into pairs and pass them through `Send` to `LogEvent`, which adds the
 * common fields and hands one map to all services. The common fields are read afresh for each
 * event from preferences, script models and shared records, with fallbacks where a source is
 * absent.
 */
#include "services/analytics/GameAnalyze.h"

#include "engine/core/Describe.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "protocol/CharacterInfoDetail.pb.h"
#include "services/ServiceSupport.h"
#include "services/analytics/FacebookManager.h"
#include "services/analytics/FirebaseManager.h"
#include "services/analytics/QorvelManager.h"
#include "services/device/CommonDeviceUtils.h"
#include "shell/session/PlayerData.h"
#include "tables/ModelConst.h"
#include "tables/TankSettingBusinessData.h"

#include <algorithm>

using namespace Engine;
using namespace LumoFramework;

namespace {

const PlayerData* FindPlayer() {
    return Services::FindSharedData<PlayerData>(ModelConst::PLAYER_DATA);
}

/// A number of the scripts' player model as text, or else that of the player record.
std::string ScriptNumberOr(const char* field, int ofRecord) {
    const ScriptTablePtr model = Services::FindScriptModel("PlayerModel");
    double number = 0;
    // The record's number is used when the model is missing or its field is not numeric. With no
    // model and a record level of 12, the result is "12".
    return model && TryValueAs(model->Get(field), number) ? fmt::format("{0}", number) : std::to_string(ofRecord);
}

void Add(TextPairs& map, const char* key, std::string value) {
    // Keys are compared one by one, since the pairs are a plain list that would accept duplicates.
    // Pairs added before the throw stay in the map.
    if (std::ranges::count(map, key, &TextPairs::value_type::first) > 0)
        throw std::invalid_argument(fmt::format("The event has a parameter \"{0}\" already", key));
    map.emplace_back(key, std::move(value));
}

// Takes the pairs by value, as `LogEvent` appends to the map it is given.
void Send(std::string_view name, TextPairs parameters) {
    GameAnalyze::LogEvent(name, &parameters);
}

/// Calls `send` with a script's table as texts; with null for nil.
void WithPairs(void (*send)(std::string_view, TextPairs*), std::string_view name,
               const std::optional<ValueMap>& table) {
    TextPairs pairs;
    for (const auto& [key, value] : table.value_or(ValueMap()))
        pairs.emplace_back(key.ToString(), value.IsNone() ? "" : value.ToString());
    // Nil and an empty table differ: nil becomes null, on which `LogEvent` sends nothing, while an
    // empty table still yields an event with the common fields.
    send(name, table ? &pairs : nullptr);
}

} // namespace

#define ANALYTICS_PAIR(key) {#key, std::string(p_##key)},
// For `saoDang, stageID, times` this defines `LogsaoDang(p_stageID, p_times)`, which sends
// "saoDang" with the pairs "stageID" and "times". An event without keys, such as `openShop`, gets
// an empty parameter list and an empty map.
#define ANALYTICS_DEFINE(name, ...)                                                                                    \
    void GameAnalyze::Log##name(ANALYTICS_PARAMETERS(__VA_ARGS__)) {                                                   \
        Send(#name, TextPairs{__VA_OPT__(TABLE_FOR_EACH(ANALYTICS_PAIR, __VA_ARGS__))});                               \
    }
ANALYTICS_EVENTS(ANALYTICS_DEFINE)

void GameAnalyze::Describe(TypeBuilder<GameAnalyze>& type) {
#define ANALYTICS_PUBLISH(name, ...) type.Static("Log" #name, &GameAnalyze::Log##name);
    // A new line in the catalogue is bound by this expansion too; the script name is "Log" plus
    // the event's exact spelling, as in "LogopenShop".
    ANALYTICS_EVENTS(ANALYTICS_PUBLISH)

    using Table = const std::optional<ValueMap>&;
    type.Static("LogEvent", [](std::string_view name, Table table) { WithPairs(LogEvent, name, table); })
        .Static("LogFBEvent",
                [](std::string_view name, Table table) {
                    // The inner lambda adapts the type: `LogFBEvent` takes a pointer to const, so
                    // it doesn't match the function pointer that `WithPairs` expects.
                    WithPairs([](std::string_view event, TextPairs* pairs) { LogFBEvent(event, pairs); }, name, table);
                })
        .Static("LogFBPurchase", &GameAnalyze::LogFBPurchase)
        .StaticProperty("Userid", &GameAnalyze::Userid)
        .StaticProperty("UserLevel", &GameAnalyze::UserLevel)
        .StaticProperty("MainStageId", &GameAnalyze::MainStageId)
        .StaticProperty("DeviceID", &GameAnalyze::DeviceID)
        .StaticProperty("UserGrade", &GameAnalyze::UserGrade)
        .StaticProperty("TankSetting", &GameAnalyze::TankSetting);
}

void GameAnalyze::LogEvent(std::string_view name, TextPairs* eventParams) {
    if (name.empty() || !eventParams)
        return;
    TextPairs& map = *eventParams;
    const TankSettingBusinessData* settings = TankSetting();
    // The eight fields follow the event's own keys, so `guide` with its two keys goes out with
    // ten. A key clash throws before any service has been called.
    Add(map, "uid", Userid());
    Add(map, "version", settings ? settings->Version : "");
    Add(map, "resID", settings ? std::to_string(settings->ResourceVersion) : "");
    Add(map, "ab", "A");
    Add(map, "device", DeviceID());
    Add(map, "userLv", UserLevel());
    Add(map, "cntStage", MainStageId());
    Add(map, "userType", UserGrade());
    // Missing texts become empty ones, so that the services all get the same complete map.
    for (auto& [key, value] : map)
        if (!value)
            value.emplace();

    QorvelManager::LogEvent(name, map);
    FacebookManager::LogEvent(name, &map);
    FirebaseManager::LogFirebaseEvent(name, &map);
}

void GameAnalyze::LogFBEvent(std::string_view eventName, const TextPairs* parameters) {
    FacebookManager::LogEvent(eventName, parameters);
}

void GameAnalyze::LogFBPurchase(float price, std::string_view currencyCode, const ValueMap& parameters) {
    FacebookManager::LogPurchase(price, currencyCode, parameters);
}

std::string GameAnalyze::Userid() {
    // Read anew each time: it is 0 until the login, and a binding changes it.
    const PlayerData* player = FindPlayer();
    return std::to_string(player ? player->AccountID : 0);
}

std::string GameAnalyze::UserLevel() {
    const PlayerData* player = FindPlayer();
    // The script model's level wins; the record's is used otherwise, and 0 when the player or its
    // level data is null.
    return ScriptNumberOr("Level", player && player->LevelData() ? player->LevelData()->level() : 0);
}

std::string GameAnalyze::MainStageId() {
    const PlayerData* player = FindPlayer();
    return ScriptNumberOr("mainStageId", player ? player->MainStageId : 0);
}

std::string GameAnalyze::DeviceID() {
    // A saved id takes precedence over the one the device reports, and the reported one is not
    // saved here.
    const std::string kept = UPlayerPrefs::GetString(PrefsConst::User_Device_ID);
    return kept.empty() ? CommonDeviceUtils::deviceUtils().GetDeviceID() : kept;
}

std::string GameAnalyze::UserGrade() {
    return std::to_string(UPlayerPrefs::GetInt(PrefsConst::User_Grade));
}

const TankSettingBusinessData* GameAnalyze::TankSetting() {
    static Handle<TankSettingBusinessData> kept;
    // Looked up again until found, so events sent before the settings exist carry empty version
    // fields and later ones the real values.
    if (!kept)
        kept = Services::FindSharedData<TankSettingBusinessData>(ModelConst::SETTING_DATA);
    return kept.Get();
}
