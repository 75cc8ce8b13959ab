/*
 * Runs the start-up login in two stages: the account server first, then the game server over the
 * socket that the first answer leads to. Execute retains the command, and callbacks carry it on.
 * It ends when the player record, the tank list and the stage list have all arrived, or through
 * one of the two failure methods, which store an error id for the error panel. Each stage reports
 * its result and its duration to the game services.
 */
#include "shell/session/GameLoginCommand.h"

#include "engine/core/Time.h"
#include "framework/network/NetworkManager.h"
#include "framework/network/OpCodeConst.h"
#include "framework/util/LoggerHelper.h"
#include "shell/game/IGameServices.h"
#include "shell/session/GameClient.h"
#include "shell/session/SessionSupport.h"

using namespace LumoFramework;
using Session::Tell;

namespace {

void KeepForTheErrorPanel(int errorId) {
    // A refusal with the id -1 would read as "no error".
    GameClient::ServerErrorCode = errorId == -1 ? Session::NetworkFailure : errorId;
}

} // namespace

void GameLoginCommand::Execute() {
    // Keeps the command going while answers are pending; each way to the end has to release it.
    Retain();
    m_StartTimer = Engine::Time::RealTime();
    // Set before the request goes out, because it also keeps GameClient from starting a relogin
    // meanwhile.
    GameClient::FirstLoginRefused = {this, &GameLoginCommand::FailGameLogin};
    // Without the settings there is neither a version nor an address: the player must still get to the error panel.
    if (!LoggerHelper::Guard([this] {
            Session::SendAccountLogin({this, &GameLoginCommand::OnLoginSuccess},
                                      {this, &GameLoginCommand::OnLoginError}, {this, &GameLoginCommand::OnHttpError});
        }))
        return FailAccountLogin(Session::NetworkFailure);
    Tell(&IGameServices::LogconnectLoginServer);
}

void GameLoginCommand::OnLoginSuccess(const Answer& answer) {
    const auto accountId = Session::ConnectToGameServer(answer, {this, &GameLoginCommand::OnSocketConnected});
    // An answer that yields no account id counts as a failed request.
    if (!accountId)
        return OnHttpError(answer);
    m_AccountId = *accountId;
    if (SocketWsClient* client = InjectorFactory::Get<NetworkManager>().SwsClient())
        client->SocketEnded.Add({this, &GameLoginCommand::OnSocketEnded});
    Session::RemoveHttpHandler();

    Tell(&IGameServices::LogconnectLoginServerResult, "1", "", Duration());
    // The timer starts anew, so the next duration covers the connecting alone.
    m_StartTimer = Engine::Time::RealTime();
    Tell(&IGameServices::LogconnectGameServer);
}

void GameLoginCommand::OnLoginError(const Answer& notice) {
    // A readable refusal brings its own error id; anything else becomes a general network failure.
    if (const std::optional<int> errorId = Session::ReadRefusal(notice))
        FailAccountLogin(*errorId);
    else
        OnHttpError(notice);
}

void GameLoginCommand::OnHttpError(const Answer&) {
    Engine::Log::Error("response error: OnHttpError");
    FailAccountLogin(Session::NetworkFailure);
}

void GameLoginCommand::FailAccountLogin(int errorId) {
    KeepForTheErrorPanel(errorId);
    Session::RemoveHttpHandler();
    StopListening();
    Tell(&IGameServices::LogconnectLoginServerResult, "0", std::to_string(errorId), Duration());
    // Comes last, after the report has read the timer.
    Release();
}

void GameLoginCommand::OnSocketConnected() {
    auto& network = InjectorFactory::Get<NetworkManager>();
    // The handlers are in place before the login is sent, so none of the three answers can arrive
    // unheard.
    network.SetSocketHandler(OpCodeConst::SC_GAME_LOGIN_MSG, {this, &GameLoginCommand::OnLoginGameSuccess});
    network.SetSocketHandler(OpCodeConst::SC_TANK_LIST_MSG, {this, &GameLoginCommand::OnRevTankListMsg});
    network.SetSocketHandler(OpCodeConst::SC_STAGE_LIST_MSG, {this, &GameLoginCommand::OnRevStageListMsg});
    Session::SendGameLogin(m_AccountId);

    Tell(&IGameServices::LogconnectGameServerResult, "1", Duration());
    m_StartTimer = Engine::Time::RealTime();
}

void GameLoginCommand::OnSocketEnded() {
    FailGameLogin(Session::NetworkFailure);
}

void GameLoginCommand::OnLoginGameSuccess(const Answer& answer) {
    // "logged in to the game server"
    if (!Session::TakePlayerRecord(answer, m_AccountId, "游戏服务器登录成功！"))
        return FailGameLogin(Session::NetworkFailure);
    Tell(&IGameServices::SetOnAttributeListener);
    m_IsLogin = true;
    CheckRelease();
}

void GameLoginCommand::OnRevStageListMsg(const Answer&) {
    m_IsRevStageList = true;
    CheckRelease();
}

void GameLoginCommand::OnRevTankListMsg(const Answer&) {
    m_IsRevTankList = true;
    CheckRelease();
}

void GameLoginCommand::CheckRelease() {
    // The three answers may come in any order: each handler sets its flag and asks here, and the
    // last one completes the login.
    if (!m_IsLogin || !m_IsRevTankList || !m_IsRevStageList)
        return;
    StopListening();
    // Counts from the connection, where the timer was restarted, so it covers the game login and
    // both lists.
    Tell(&IGameServices::LogconnectGameServerResult, "2", Duration());
    Release();
}

void GameLoginCommand::FailGameLogin(int errorId) {
    Engine::Log::Error(fmt::format("response error: the game server login failed, errorId = {0}", errorId));
    KeepForTheErrorPanel(errorId);
    // The chain ends at the error panel; a relogin behind it would lead nowhere.
    GameClient::IsReConnect = false;
    // A connection that is made later must not call back into this finished command.
    InjectorFactory::Get<NetworkManager>().SetConnectedCallback(nullptr);
    StopListening();
    Release();
}

void GameLoginCommand::StopListening() {
    Session::RemoveSocketHandler();
    // There may be no client yet when the account login fails.
    if (SocketWsClient* client = InjectorFactory::Get<NetworkManager>().SwsClient())
        client->SocketEnded.Remove({this, &GameLoginCommand::OnSocketEnded});
    // This lets GameClient reconnect again after a success; after FailGameLogin the cleared
    // IsReConnect still holds it back.
    GameClient::FirstLoginRefused = nullptr;
}

std::string GameLoginCommand::Duration() const {
    // Whole milliseconds, with the rest cut off: 1.2345 s gives "1234".
    return std::to_string(static_cast<std::int64_t>((Engine::Time::RealTime() - m_StartTimer) * 1000));
}
