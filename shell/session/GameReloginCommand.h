#pragma once

#include "framework/commands/EventCommand.h"
#include "framework/network/IncommingMessage.h"

/// Logs in again after a lost connection, and then sends what was queued meanwhile. It isn't retained: its handlers
/// keep it alive, and a newer attempt takes over by replacing them. So it must not be mapped as pooled.
class GameReloginCommand : public LumoFramework::EventCommand {
    using Answer = LumoFramework::IncommingMessage;

public:
    void Execute() override;
    /// The game server has refused a login on an open connection, which is of no more use.
    static void OnGameLoginRefused(const Answer& notice);

private:
    void OnLoginSuccess(const Answer& answer);
    void OnLoginError(const Answer& notice);
    void OnNetError(const Answer& answer);
    void OnSocketConnected();
    void OnLoginGameSuccess(const Answer& answer);

    std::int64_t m_AccountId = 0;
};
