/*
 * Asks the resource server which version folder to download from, given the highest resource
 * version on the device. `Execute` posts the request and retains the command until `OnError` or
 * `OnSuccess` comes in. A usable answer extends the address and goes on through
 * `ResStartDownloadBundleSignal`; an unusable one ends in `Fail`, which dispatches
 * `ResCheckUpdateErrorSignal` and releases the command.
 */
#include "framework/resources/download/CheckUpdateCommand.h"

#include "engine/core/Json.h"
#include "framework/network/NetworkConst.h"

namespace LumoFramework {

using namespace Engine;

namespace {

constexpr int CheckMessageId = 101;
/// In seconds; short, because every start waits for it.
constexpr int CheckTimeOut = 3;

struct UpdateRepData {
    /// 0: use the version folder `data`.
    std::int32_t code = 0;
    std::string data;
};

// Null when the text isn't JSON, isn't a map, or holds a field of the wrong type. A missing `code`
// is no error and counts as 0.
std::optional<UpdateRepData> ReadAnswer(std::string_view text) {
    Value json;
    try {
        json = ParseJson(text);
    } catch (const std::exception&) {
        return std::nullopt;
    }
    if (!json.AsMap())
        return std::nullopt;

    UpdateRepData answer;
    if (const Value* code = FindEntry(*json.AsMap(), "code"); code && !TryValueAs(*code, answer.code))
        return std::nullopt;
    // The folder may come as a number or as text: 12 and "12" both give "12".
    const Value* data = FindEntry(*json.AsMap(), "data");
    if (const auto* number = data ? data->If<std::int64_t>() : nullptr)
        answer.data = std::to_string(*number);
    else if (data && !TryValueAs(*data, answer.data))
        return std::nullopt;
    return answer;
}

void LogResult(const std::string& text) {
    LogInDebugMode("【ResUpdate】：Resource server result:" + text);
}

} // namespace

void CheckUpdateCommand::Execute() {
    std::tie(m_Url, m_MaxResVersion, m_StreamMainfest) = Arguments<ResCheckUpdateSignal>();
    const std::string request = ToJson({{"messageId", CheckMessageId},
                                        {"platformType", PlatformType},
                                        {"version", AppConst::Version},
                                        {"devId", AppConst::DeviceID},
                                        {"path", std::to_string(m_MaxResVersion)}});
    Downloads().PostBytes(AsListener(), NetworkConst::ResourceServerURL(), request, false, CheckTimeOut);
    Retain();
    // "asking for the update server's settings"
    LogInDebugMode("【ResUpdate】：请求热更服务器配置 " + NetworkConst::ResourceServerURL());
}

void CheckUpdateCommand::OnError(std::int32_t, const std::string& errorMessage) {
    LogResult(errorMessage);
    Fail(errorMessage);
}

void CheckUpdateCommand::OnSuccess(std::int32_t, const std::string* bytes) {
    LogResult(*bytes);
    if (bytes->empty())
        return Fail("【ResUpdate】：Resource server result is null.");
    const std::optional<UpdateRepData> answer = ReadAnswer(*bytes);
    if (!answer)
        return Fail("【ResUpdate】：Resource server data parsing error.");
    if (answer->code != 0)
        return Fail("【ResUpdate】：The resource server has no resources to update.");

    // No slash is put in front of the folder, so the address has to bring its own: "res/" with the
    // folder "12" becomes "res/12/".
    m_Url += answer->data + '/';
    LoggerHelper::Log("【ResUpdate】：CheckUpdate success");
    RunOrReport<ResCheckUpdateErrorSignal>(
        [this] { InjectorFactory::Get<ResStartDownloadBundleSignal>().Dispatch(m_Url, m_StreamMainfest); });
    // Comes after the dispatch, which still reads members of this command.
    Release();
}

void CheckUpdateCommand::Fail(std::string_view text) {
    GuardedDispatch<ResCheckUpdateErrorSignal>(text);
    Release();
}

} // namespace LumoFramework
