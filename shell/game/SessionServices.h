#pragma once

#include "protocol/Messages.h"

namespace com::orvanta::online::message::proto {
class ChannelResult;
class PayResult;
} // namespace com::orvanta::online::message::proto

// What the session needs of the rooms after it. It looks for a singleton of the injector that implements each, and
// goes on without when there is none.

/// The analytics events of login and connection. Durations are whole milliseconds.
class ISessionAnalytics {
public:
    virtual void LogconnectLoginServer() = 0;
    virtual void LogconnectLoginServerResult(const std::string& p_orSuccess, const std::string& p_failReason,
                                             const std::string& p_duration) = 0;
    virtual void LogconnectGameServer() = 0;
    virtual void LogconnectGameServerResult(const std::string& p_stepID, const std::string& p_duration) = 0;
    virtual void LogconnectGameServerErrorCode(const std::string& p_errorCode) = 0;
    virtual void LoguserLogin(const std::string& p_orRelogin) = 0;

protected:
    ~ISessionAnalytics() = default;
};

class ISessionAttribution {
public:
    /// The account is known now.
    virtual void SetOnAttributeListener() = 0;
    virtual void OnChannelResult(const Protocol::ChannelResult& result) = 0;

protected:
    ~ISessionAttribution() = default;
};

class ISessionStore {
public:
    virtual void OnPayResult(const Protocol::PayResult& verdict) = 0;

protected:
    ~ISessionStore() = default;
};

/// The user of the platform's sign-in.
class ILocalUser {
public:
    virtual std::string UserName() const = 0;

protected:
    ~ILocalUser() = default;
};
