/*
 * Keeps the game's connection alive and reacts to the server's notices. Update runs two timers:
 * one retries the login while disconnected, the other sends heartbeats while connected, and its
 * clock also limits the wait for a later login. A connection stops the first and starts the
 * second; a loss does the reverse. Error notices go to the login that is running, or else to the
 * player. The waiting mask is tracked by the one opcode that opened it.
 */
#include "shell/session/GameClient.h"

#include "engine/core/System.h"
#include "engine/core/Time.h"
#include "engine/window/Input.h"
#include "framework/commands/CommandChannel.h"
#include "framework/network/OpCodeConst.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ViewConst.h"
#include "protocol/NetDownError.pb.h"
#include "shell/game/GameCommandEvent.h"
#include "shell/game/IGameServices.h"
#include "shell/session/GameMessages.h"
#include "shell/session/GameReloginCommand.h"
#include "shell/session/SessionSupport.h"

using namespace LumoFramework;

namespace {

constexpr double ReconnectInterval = 5;
constexpr float HeartbeatInterval = 50;
/// For the game server's answer to a later login. Shorter than the heartbeat's interval.
constexpr double LoginPatience = 30;

double Now() {
    return Engine::Time::RealTime();
}

template <class Binder>
void Bind(std::shared_ptr<Binder>& binder, GameClient& client, std::int16_t opCode) {
    binder = std::make_shared<Binder>(client, opCode);
}

} // namespace

GameClient::GameClient() {
    Bind(SendChallengeStage, *this, OpCodeConst::CS_CHALLENGE_MSG);
    Bind(RevChallengeStage, *this, OpCodeConst::SC_CHALLENGE_MSG);
    Bind(BattleReportMessage, *this, OpCodeConst::CS_BATTLE_REPORT_MSG);
    Bind(RevPayMessage, *this, OpCodeConst::SC_PAY_MSG);
    Bind(RevChannelMessage, *this, OpCodeConst::SC_CHANNEL_MSG);
    Bind(RevHeartMessage, *this, OpCodeConst::SC_HEART_MSG);
    Bind(SendHeartMessage, *this, OpCodeConst::CS_HEART_MSG);
    Bind(SendPayMessage, *this, OpCodeConst::CS_PAY_MSG);
    Bind(SendChannleMessage, *this, OpCodeConst::CS_CHANNEL_MSG);
    Bind(RevMoneyChangeMessage, *this, OpCodeConst::SC_MONEY_CHANGE_MSG);
    Bind(SendDungeonListMessage, *this, OpCodeConst::CS_DUNGEON_STAR_LIST_MSG);
    // The flag is false until a client exists; from here on lost connections are restored.
    IsReConnect = true;

    SetHandler(OpCodeConst::SC_ERROR_MSG, {this, &GameClient::OnErrorMsg});
    SetHandler(OpCodeConst::CS_NOT_LOGIN, {this, &GameClient::OnNotLoginMsg});
    SetHandler(OpCodeConst::CS_TIMEOUT, {this, &GameClient::OnTimeOutMsg});
    CommandChannel::GetInstance().GetEventDispatcher().AddListener(GameCommandEvent::GameUserReLoginEvent,
                                                                   {this, &GameClient::OnStartReConnect});
    Connected.Add({this, &GameClient::OnConnect});
    Disconnected.Add({this, &GameClient::OnDisconnect});
}

void GameClient::Update(float deltaTime) {
    SocketWsClient::Update(deltaTime);

    // An attempt needs the retry to be armed and allowed, no start-up login running and the socket
    // idle. The time is stamped before the action runs, so an attempt that fails at once still
    // waits its turn.
    if (m_StartConnecting && IsReConnect && !FirstLoginRefused.IsAlive() && !IsOpening() &&
        Status() == ConnectionStatus::Disconnected && Now() - m_TriggerTime > ReconnectInterval) {
        m_TriggerTime = Now();
        m_TirggerAction();
    }
    // The clock is shared with the heartbeat and starts anew at the connection. As 30 is less than
    // 50, an unanswered login is cut off before a heartbeat could restart the clock.
    if (IsLoggingIn && !FirstLoginRefused.IsAlive() && Status() == ConnectionStatus::Connected &&
        Now() - m_TriggerLoopTime > LoginPatience)
        Peer()->Disconnect("the login isn't answered");
    if (m_StartLoopTimer && Status() == ConnectionStatus::Connected && Now() - m_TriggerLoopTime > m_LoopInterval) {
        m_TriggerLoopTime = Now();
        m_TirggerLoopAction();
    }
    // Before the first connection there is nothing to restore, and a relogin would get in the way of the start-up.
    if (Peer() && Engine::Input::WasPressed(Engine::Key::Space))
        OnStartReConnect();
}

void GameClient::SendHeartMsg() {
    if (Status() == ConnectionStatus::Connected && SendHeartMessage)
        SendHeartMessage->SendMessage(Protocol::HeartRequest::default_instance());
}

void GameClient::OnConnect() {
    StartLoopTimer(HeartbeatInterval, &GameClient::SendHeartMsg);
}

void GameClient::StartLoopTimer(float interval, Engine::Action action) {
    LogInDebugMode("建立连接，50s后发送心跳"); // "connected; a heartbeat follows in 50 s"
    m_StartConnecting = false;
    m_StartLoopTimer = true;
    m_LoopInterval = interval;
    // The first run of the action comes a full interval after this moment, not at once.
    m_TriggerLoopTime = Now();
    m_TirggerLoopAction = std::move(action);
}

void GameClient::OnDisconnect() {
    // A connection that ends because the game is quitting must not be restored.
    if (Engine::System::IsQuitRequested())
        return;
    StopLoopTimer();
    StartAutoReconnecting({this, &GameClient::Relogin});
    // Must follow the arming, which sets the clock for an immediate attempt. After a failed login
    // the clock starts now instead, so a refused login isn't repeated at once. The exchange clears
    // the flag, and the next loss is treated normally again.
    if (std::exchange(HasLoginFailed, false))
        m_TriggerTime = Now();
}

void GameClient::OnStartReConnect() {
    // After a login elsewhere the server may keep the old connection open, but answers nothing on it.
    if (!IsReConnect && Status() == ConnectionStatus::Connected)
        Peer()->Disconnect("the account has logged in elsewhere");
    // Must follow the test above, because it switches IsReConnect back on. It also lifts the wait
    // that a failed login may have imposed.
    StartReconnecting({this, &GameClient::Relogin});
}

void GameClient::StartAutoReconnecting(Engine::Action action) {
    LogInDebugMode("开启自动断线重连！！！"); // "reconnecting automatically"
    ArmReconnection(std::move(action));
}

void GameClient::StartReconnecting(Engine::Action action) {
    LogInDebugMode("立即断线重连！！！"); // "reconnecting at once"
    IsReConnect = true;
    ArmReconnection(std::move(action));
}

void GameClient::ArmReconnection(Engine::Action action) {
    m_TirggerAction = std::move(action);
    m_StartConnecting = true;
    // Backdated by a whole interval: armed at 100 s it stores 95, so at the next later moment more
    // than 5 s have passed and the attempt starts.
    m_TriggerTime = Now() - ReconnectInterval;
}

void GameClient::Relogin() {
    // The patience for the login counts from here, until the connection restarts the clock.
    m_TriggerLoopTime = Now();
    CommandChannel::GetInstance().PostEventCommand(GameCommandEvent::GameLoginEvent);
}

void GameClient::StartNetLoading(std::int16_t CSOpcode) {
    // One mask serves all requests. While it is shown, further requests leave the stored opcode
    // alone, and a request without an entry in the map doesn't open it.
    if (m_SendingOpcode != DEFAULTOPCODE || !OpCodeConst::OpcodeMap().ContainsKey(CSOpcode))
        return;
    m_SendingOpcode = CSOpcode;
    UIManager::ShowUISync(ViewConst::prefab_UIToastLoadingPanel, UIOpenType::OverLay);
}

void GameClient::EndNetLoading(std::int16_t SCOpcode) {
    // An answer listed in the map closes the mask, whichever request opened it.
    if (OpCodeConst::OpcodeMap().ContainsValue(SCOpcode))
        CloseMask();
}

bool GameClient::CloseMask() {
    // The opcode is reset in the same step as it is tested, so a second call finds nothing to
    // close and answers false.
    if (std::exchange(m_SendingOpcode, DEFAULTOPCODE) == DEFAULTOPCODE)
        return false;
    UIManager::CloseUI(ViewConst::prefab_UIToastLoadingPanel, /*recoveryLast=*/true);
    return true;
}

void GameClient::OnErrorMsg(const IncommingMessage& message) {
    const auto notice = message.Deserialize2Message<Protocol::NetDownError>();
    if (!notice)
        return FirstLoginRefused(Session::NetworkFailure);

    // A refused login belongs to whichever login is running, the start-up one first. Errors of
    // other requests, and login errors when none is running, go to the player.
    if (FirstLoginRefused.IsAlive() && notice->requestid() == OpCodeConst::CS_GAME_LOGIN_MSG)
        FirstLoginRefused(notice->errorid());
    else if (IsLoggingIn && notice->requestid() == OpCodeConst::CS_GAME_LOGIN_MSG)
        GameReloginCommand::OnGameLoginRefused(message);
    else
        ShowError(notice->requestid(), notice->errorid());
    Session::Tell(&IGameServices::LogconnectGameServerErrorCode, std::to_string(notice->errorid()));
}

void GameClient::ShowError(int requestId, int errorId) {
    // The range is checked before the cast, since an id such as 40000 would wrap to a different
    // opcode. CloseMask comes last because it has an effect: if it did close the mask, the error
    // ends here as a tip and the cases below are not reached.
    if (std::in_range<std::int16_t>(requestId) &&
        OpCodeConst::OpcodeMap().ContainsKey(static_cast<std::int16_t>(requestId)) && CloseMask())
        return Session::ShowTip(Session::ErrorText(errorId));

    switch (errorId) {
    case ErrorConstants::CHARACTER_NOT_ALTER: break;
    case ErrorConstants::ACCOUNT_DEVICE_LOGIN:
        // With the flag off, Update makes no further attempt until StartReconnecting sets it
        // again.
        IsReConnect = false;
        // With a UI the player sees the logout panel. Before that, a running start-up login is
        // told and ends; without one the id is kept in ServerErrorCode.
        if (UIManager::IsInit())
            UIManager::ShowUISync(ViewConst::prefab_UILogOutTip, UIOpenType::OverLay);
        else if (FirstLoginRefused.IsAlive())
            FirstLoginRefused(errorId);
        else
            ServerErrorCode = errorId;
        break;
    case ErrorConstants::BATTLE_REPORT_ERROR: UPlayerPrefs::SetBool(PrefsConst::Send_BattleReport, true); break;
    default: Session::ShowTip(Session::ErrorText(errorId));
    }
}

void GameClient::OnNotLoginMsg(const IncommingMessage&) {
    const bool wasShown = CloseMask();
    if (wasShown)
        Session::ShowTip(Session::ErrorText(Session::NetworkFailure));
    // This session answers nothing any more; the next one will. A report may wait for it without the mask.
    if (!IsLoggingIn && (wasShown || Peer()->HasDelayedMessages()))
        Peer()->Disconnect("the server has forgotten the login");
}

void GameClient::OnTimeOutMsg(const IncommingMessage&) {
    // A request that was sent without the mask times out silently.
    if (CloseMask())
        Session::ShowTip(Session::ErrorText(Session::TimedOut));
}
