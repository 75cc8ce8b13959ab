#pragma once

#include "framework/network/SocketWsClient.h"

// Defined in GameMessages.h.
struct GameBattleReportMessage;
struct GameRevChallengeStage;
struct GameRevChannelMessage;
struct GameRevHeartMessage;
struct GameRevMoneyChangeMessage;
struct GameRevPayMessage;
struct GameSendChallengeStage;
struct GameSendChannelMessage;
struct GameSendDungeonListMessage;
struct GameSendHeartMessage;
struct GameSendPayMessage;

/// The game's WebSocket client, which the context installs in the network module. To the plain session it adds the
/// waiting mask, the server's error notices, the heartbeat and the reconnection. Its times are unscaled seconds.
class GameClient : public LumoFramework::SocketWsClient {
public:
    /// Why the first login failed, or was ended before there was a UI to say so; else -1.
    static inline int ServerErrorCode = -1;
    /// Whether a lost connection is restored without the player asking.
    static inline bool IsReConnect = false;
    /// Set by the start-up login while it runs. It is told the error id when the game server refuses the login, for
    /// which there is no screen yet; and meanwhile no relogin starts.
    static inline Engine::Callback<void(int errorId)> FirstLoginRefused;
    /// Whether the game server has been asked for a login, the first or a later one, and hasn't granted it yet.
    static inline bool IsLoggingIn = false;
    /// Set when the connection is given up because its login has failed. The next attempt then waits its 5 s.
    static inline bool HasLoginFailed = false;

    // Made by the constructor.
    static inline std::shared_ptr<GameSendChallengeStage> SendChallengeStage;
    static inline std::shared_ptr<GameRevChallengeStage> RevChallengeStage;
    static inline std::shared_ptr<GameBattleReportMessage> BattleReportMessage;
    static inline std::shared_ptr<GameRevPayMessage> RevPayMessage;
    static inline std::shared_ptr<GameRevChannelMessage> RevChannelMessage;
    static inline std::shared_ptr<GameRevHeartMessage> RevHeartMessage;
    static inline std::shared_ptr<GameSendHeartMessage> SendHeartMessage;
    static inline std::shared_ptr<GameSendPayMessage> SendPayMessage;
    static inline std::shared_ptr<GameSendChannelMessage> SendChannleMessage;
    static inline std::shared_ptr<GameRevMoneyChangeMessage> RevMoneyChangeMessage;
    static inline std::shared_ptr<GameSendDungeonListMessage> SendDungeonListMessage;

    GameClient();

    void Update(float deltaTime) override;
    /// Does nothing unless connected.
    static void SendHeartMsg();

    /// From the next frame on, runs `action` every 5 s while disconnected, until a connection is made.
    void StartAutoReconnecting(Engine::Action action);
    /// The same, and switches `IsReConnect` on.
    void StartReconnecting(Engine::Action action);
    /// Ends the reconnecting, and runs `action` at that interval while connected.
    void StartLoopTimer(float interval, Engine::Action action);
    void StopLoopTimer() { m_StartLoopTimer = false; }

protected:
    void StartNetLoading(std::int16_t CSOpcode) override;
    void EndNetLoading(std::int16_t SCOpcode) override;

private:
    static constexpr std::int16_t DEFAULTOPCODE = -100;

    void OnConnect();
    void OnDisconnect();
    void OnStartReConnect();
    void ArmReconnection(Engine::Action action);
    void Relogin();

    void OnErrorMsg(const LumoFramework::IncommingMessage& message);
    void ShowError(int requestId, int errorId);
    void OnNotLoginMsg(const LumoFramework::IncommingMessage& message);
    void OnTimeOutMsg(const LumoFramework::IncommingMessage& message);
    /// False when it wasn't shown.
    bool CloseMask();

    /// The request for which the waiting mask is shown.
    std::int16_t m_SendingOpcode = DEFAULTOPCODE;

    bool m_StartConnecting = false;
    double m_TriggerTime = 0;
    Engine::Action m_TirggerAction;

    bool m_StartLoopTimer = false;
    double m_LoopInterval = 0;
    double m_TriggerLoopTime = 0;
    Engine::Action m_TirggerLoopAction;
};
