#pragma once

#include "framework/commands/EventCommand.h"
#include "framework/network/IncommingMessage.h"

/// Logs in anew with the platform's user id, which binds the account to that user or changes to the user's own. The
/// new session replaces the running one. Its callbacks keep it alive; it ends with "LoginSuccess", with "LoginFalier"
/// when the login service refuses, or silently when the network fails.
class BinderLoginCommand : public LumoFramework::EventCommand {
public:
    void Execute() override;

private:
    using Answer = LumoFramework::IncommingMessage;

    void OnLoginSuccess(const Answer& answer);
    void OnLoginError(const Answer& notice);
    void OnNetError(const Answer& answer);
    void OnSocketConnected();
    void OnSocketEnded();
    void OnLoginGameSuccess(const Answer& answer);
    void StopWatchingSocket();

    std::int64_t m_AccountId = 0;
};
