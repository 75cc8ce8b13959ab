/*
 * Carries out the single steps of a login, while the callers choose the handlers and the order.
 * `SendAccountLogin` sets the HTTP handlers and sends the request, `ConnectToGameServer` decodes
 * its answer and opens the socket, `SendGameLogin` sends the account id over it, and
 * `TakePlayerRecord` stores what comes back. The steps share the player object,
 * `GameClient::IsLoggingIn` and the handlers held by the network manager; the account id travels
 * through the caller. An answer that doesn't decode gives an empty optional or false, a missing
 * data object an exception.
 */
#include "shell/session/SessionSupport.h"

#include "engine/platform/SignIn.h"
#include "framework/mvc/BaseModelCenter.h"
#include "framework/network/NetworkManager.h"
#include "framework/network/OpCodeConst.h"
#include "framework/ui/LanguageManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ViewConst.h"
#include "protocol/CharacterInfoDetail.pb.h"
#include "protocol/NetDownError.pb.h"
#include "protocol/login.pb.h"
#include "shell/game/UserDeviceData.h"
#include "shell/session/GameClient.h"
#include "shell/session/PlayerData.h"
#include "tables/ModelConst.h"
#include "tables/TankSettingBusinessData.h"

using namespace LumoFramework;

namespace Session {
namespace {

constexpr int AndroidPlatform = 1;
constexpr int AccountLoginTimeoutSecs = 1500;

NetworkManager& Network() {
    return InjectorFactory::Get<NetworkManager>();
}

// Looks the object up at each call and throws instead of returning null. The result is a
// reference, so what is written through `Player()` lands in the shared record.
template <class T>
T& SharedData(int id) {
    T* data = InjectorFactory::Get<BaseModelCenter>().DataMgr().GetBusinessData<T>(id);
    if (!data)
        throw std::logic_error(fmt::format("The session needs the data object {0}, which isn't there", id));
    return *data;
}

const UserDeviceData& Device() {
    return SharedData<UserDeviceData>(ModelConst::USER_DEVICE_DATA);
}

std::string VersionText() {
    const auto& settings = SharedData<TankSettingBusinessData>(ModelConst::SETTING_DATA);
    // Version 1.4 with resource version 27 gives "1.4.27". Both logins send this text.
    return fmt::format("{0}.{1}", settings.Version, settings.ResourceVersion);
}

// On failure it returns before touching the player, so a `SocialID` from an earlier sign-in stays.
bool TakeSignIn(std::string_view platform, std::string_view outcome, bool success) {
    LogInDebugMode(fmt::format("{0} login : {1}", platform, outcome));
    if (!success)
        return false;
    const Engine::PlatformUser& user = Engine::SignIn::Get().LocalUser();
    LogInDebugMode(fmt::format("{0} login success : UserName:{1}nUser ID:{2} nIsUnderage: {3}", platform, user.Name,
                               user.Id, user.IsUnderage ? "True" : "False"));
    Player().SocialID = user.Id;
    return true;
}

} // namespace

PlayerData& Player() {
    return SharedData<PlayerData>(ModelConst::PLAYER_DATA);
}

std::string ErrorText(int errorId) {
    const std::string text = LanguageManager::Get(errorId);
    // Without a text for 620001 the player sees "620001", so an error is not shown as an empty
    // line.
    return text.empty() ? std::to_string(errorId) : text;
}

void ShowTip(std::string text) {
    UIManager::ShowUI(ViewConst::prefab_UICommonTips, UIOpenType::Stack, nullptr, {std::move(text)});
}

bool TakeGooglePlaySignIn(Engine::SignInStatus status) {
    // Only `Success` counts; any other status is logged by its name and then treated as a failure.
    return TakeSignIn("GooglePlay", NameOf(status), status == Engine::SignInStatus::Success);
}

bool TakeGameCenterSignIn(bool success) {
    return TakeSignIn("GameCenter", success ? "True" : "False", success);
}

void SendAccountLogin(IncommingMessageHandler onSuccess, IncommingMessageHandler onRefusal,
                      IncommingMessageHandler onFailure) {
    Protocol::CSLoginData login;
    login.set_driverid(Device().m_DeviceID());
    login.set_version(VersionText());
    // Empty for a player who isn't signed in; the request goes out all the same, and the device id
    // is in it either way.
    login.set_platformid(Player().SocialID);
    login.set_platformtype(AndroidPlatform);

    // The HTTP client's own answers carry the request's opcode.
    Network().SetHttpHandler(OpCodeConst::CS_LOGIN_MSG, std::move(onFailure));
    Network().SetHttpHandler(OpCodeConst::SC_LOGIN_MSG, std::move(onSuccess));
    Network().SetHttpHandler(OpCodeConst::SC_ERROR_MSG, std::move(onRefusal));
    // Sent last, when the three handlers are in place, so that no outcome can arrive before its
    // handler.
    Network().SendHttpMessage(OpCodeConst::CS_LOGIN_MSG, login, AccountLoginTimeoutSecs);
}

std::optional<std::int64_t> ConnectToGameServer(const IncommingMessage& answer, Engine::Action onConnected) {
    const auto account = answer.Deserialize2Message<Protocol::SCLoginData>();
    // Checked before connecting, so an empty result also tells the caller that no connection was
    // begun.
    if (!account)
        return std::nullopt;
    Engine::Log::Info(
        fmt::format("response success: opCode = {0}, {1}", answer.OpCode(), Protocol::ToString(*account)));
    Network().Connect(account->path());
    Network().SetConnectedCallback(std::move(onConnected));
    return account->accountid();
}

void SendGameLogin(std::int64_t accountId) {
    Protocol::CSLoginGameData login;
    login.set_accountid(accountId);
    login.set_zone(Device().m_TimeZone());
    login.set_version(VersionText());
    login.set_language(LanguageManager::LanguageType());
    login.set_driverid(Device().m_DeviceID());
    login.set_charname(Engine::SignIn::Get().LocalUser().Name);
    // Raised before the request goes out, so that any answer finds it set. `TakePlayerRecord`
    // lowers it again, but only for a record that decodes.
    GameClient::IsLoggingIn = true;
    Network().SendSocketMessage(OpCodeConst::CS_GAME_LOGIN_MSG, login, IMsgDispatcher::UsualTimeoutSecs);
}

bool TakePlayerRecord(const IncommingMessage& answer, std::int64_t accountId, std::string_view logLine) {
    const auto record = answer.Deserialize2Message<Protocol::CharacterInfoDetail>();
    // Leaves the flag and the old record as they were; the caller has to end the attempt.
    if (!record)
        return false;
    GameClient::IsLoggingIn = false;
    Engine::Log::Info(logLine);
    Player().Login(*record);
    // `Login` doesn't set the id. It comes from the account server's answer, which the caller has
    // kept since then.
    Player().AccountID = accountId;
    return true;
}

std::optional<int> ReadRefusal(const IncommingMessage& notice) {
    const auto error = notice.Deserialize2Message<Protocol::NetDownError>();
    if (!error)
        return std::nullopt;
    Engine::Log::Error(
        fmt::format("response error: requestId = {0}, errorId = {1}", error->requestid(), error->errorid()));
    // An empty optional means an unreadable notice, so an error id of 0 still counts as an id.
    return error->errorid();
}

void RemoveHttpHandler() {
    // One outcome makes the other handlers pointless, so all three go together; one left behind
    // would go on holding the command it is bound to.
    for (const std::int16_t opCode : {OpCodeConst::CS_LOGIN_MSG, OpCodeConst::SC_LOGIN_MSG, OpCodeConst::SC_ERROR_MSG})
        Network().RemoveHttpHandler(opCode);
}

void RemoveSocketHandler() {
    // The relogin sets only the first of these; the list covers the tank and stage answers too, so
    // a caller needn't track which it has set.
    for (const std::int16_t opCode :
         {OpCodeConst::SC_GAME_LOGIN_MSG, OpCodeConst::SC_TANK_LIST_MSG, OpCodeConst::SC_STAGE_LIST_MSG})
        Network().RemoveSocketHandle(opCode);
}

} // namespace Session
