#pragma once

#include "framework/network/IncommingMessage.h"
#include "shell/game/MvcCommand.h"

/// Logs in during start-up: first to the account server by HTTP, next to the game server by WebSocket. It
/// releases when the player's record, stages and tanks have come, or with the reason of its failure in
/// `GameClient::ServerErrorCode`.
class GameLoginCommand : public MvcCommand {
public:
    void Execute() override;

private:
    using Answer = LumoFramework::IncommingMessage;

    void OnLoginSuccess(const Answer& answer);
    void OnLoginError(const Answer& notice);
    void OnHttpError(const Answer& answer);
    void FailAccountLogin(int errorId);

    void OnSocketConnected();
    void OnSocketEnded();
    void OnLoginGameSuccess(const Answer& answer);
    void OnRevStageListMsg(const Answer& list);
    void OnRevTankListMsg(const Answer& list);
    void CheckRelease();
    void FailGameLogin(int errorId);
    void StopListening();

    /// Since `m_StartTimer`, in whole milliseconds.
    std::string Duration() const;

    std::int64_t m_AccountId = 0;
    bool m_IsLogin = false;
    bool m_IsRevStageList = false;
    bool m_IsRevTankList = false;
    /// The real time, in seconds, at which the present stage began.
    float m_StartTimer = 0;
};
