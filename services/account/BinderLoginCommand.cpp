/*
 * Runs a new login while the game is running, in three asynchronous steps: the account login over
 * HTTP, the connection to the game server, and the game login over the socket. Each step's success
 * callback starts the next. `GameClient::IsReConnect` is held at false from the first request
 * until the socket connects or the attempt fails, and its earlier value is kept in one variable
 * for all commands of this class.
 */
#include "services/account/BinderLoginCommand.h"

#include "framework/commands/CommandChannel.h"
#include "framework/network/NetworkManager.h"
#include "framework/network/OpCodeConst.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/ui/LanguageManager.h"
#include "services/analytics/QorvelManager.h"
#include "shell/session/BinderCommandEvent.h"
#include "shell/session/GameClient.h"
#include "shell/session/PlayerData.h"
#include "shell/session/SessionSupport.h"

using namespace LumoFramework;

namespace {

// Ids of language texts.
constexpr int BoundText = 195;
constexpr int RefusedText = 196;

/// `GameClient::IsReConnect` as it was before a binding switched it off. Shared, or the second of two overlapping
/// bindings would put back the first one's "off".
std::optional<bool> reconnectedBefore;

void SuspendReconnection() {
    reconnectedBefore = reconnectedBefore.value_or(GameClient::IsReConnect);
    GameClient::IsReConnect = false;
}

void RestoreReconnection() {
    // Taking the value out leaves nothing for a repeated call to put back.
    if (const std::optional<bool> before = std::exchange(reconnectedBefore, std::nullopt))
        GameClient::IsReConnect = *before;
}

NetworkManager& Network() {
    return InjectorFactory::Get<NetworkManager>();
}

} // namespace

void BinderLoginCommand::Execute() {
    if (Session::Player().SocialID.empty())
        return Release();
    SuspendReconnection();
    try {
        Session::SendAccountLogin(Owning(&BinderLoginCommand::OnLoginSuccess),
                                  Owning(&BinderLoginCommand::OnLoginError), Owning(&BinderLoginCommand::OnNetError));
    } catch (...) {
        // The exception leaves this method, so the flag is put back here first.
        RestoreReconnection();
        throw;
    }
}

void BinderLoginCommand::OnLoginSuccess(const Answer& answer) {
    const auto accountId = Session::ConnectToGameServer(answer, Owning(&BinderLoginCommand::OnSocketConnected));
    // An answer that yields no account id counts as a network failure, so no event is dispatched.
    if (!accountId)
        return OnNetError(answer);
    m_AccountId = *accountId;
    if (SocketWsClient* client = Network().SwsClient())
        client->SocketEnded.Add({this, &BinderLoginCommand::OnSocketEnded});
    Session::RemoveHttpHandler();
}

// Shares the cleanup of a network failure, then adds the event and the tip which that one lacks.
void BinderLoginCommand::OnLoginError(const Answer& notice) {
    OnNetError(notice); // first, since a listener may try again
    Events().Dispatch(BinderCommandEvent::LoginFalier);
    Session::ReadRefusal(notice);
    Session::ShowTip(LanguageManager::Get(RefusedText));
}

void BinderLoginCommand::OnNetError(const Answer&) {
    Session::RemoveHttpHandler();
    RestoreReconnection();
}

// Connecting takes this handler off, so it deals with a socket that ended before that.
void BinderLoginCommand::OnSocketEnded() {
    StopWatchingSocket();
    RestoreReconnection();
    Network().SetConnectedCallback(nullptr); // last: it may be all that keeps this command
}

void BinderLoginCommand::StopWatchingSocket() {
    Network().SwsClient()->SocketEnded.Remove({this, &BinderLoginCommand::OnSocketEnded});
}

void BinderLoginCommand::OnSocketConnected() {
    StopWatchingSocket();
    Network().SetSocketHandler(OpCodeConst::SC_GAME_LOGIN_MSG, Owning(&BinderLoginCommand::OnLoginGameSuccess));
    // Forgets the saved value, so that a late RestoreReconnection can't undo the true set next.
    reconnectedBefore.reset();
    GameClient::IsReConnect = true;
    Session::SendGameLogin(m_AccountId);
}

void BinderLoginCommand::OnLoginGameSuccess(const Answer& answer) {
    // Removed before the record is read, so the handler is gone even when TakePlayerRecord
    // declines; this method then dispatches no event.
    Network().RemoveSocketHandle(OpCodeConst::SC_GAME_LOGIN_MSG);
    if (!Session::TakePlayerRecord(answer, m_AccountId, "游戏服务器登录成功！")) // "logged in to the game server"
        return;
    Network().SendDelayedMessages(); // those that were made while there was no session
    Session::ShowTip(LanguageManager::Get(BoundText));
    QorvelManager::SetOnAttributeListener();
    UPlayerPrefs::SetString(PrefsConst::GameCenter_User_ID, std::to_string(m_AccountId));
    Events().Dispatch(BinderCommandEvent::LoginSuccess, m_AccountId);
    Release();
}
