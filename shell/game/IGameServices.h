#pragma once

#include "protocol/Messages.h"

namespace com::orvanta::online::message::proto {
class ChannelResult;
class PayResult;
} // namespace com::orvanta::online::message::proto

/// What the shell asks of the outside services. The program makes its implementation an injector singleton before the
/// first scene starts.
class IGameServices {
public:
    using Text = const std::string&;

    /// Analytics, social, attribution and support, in this order.
    virtual void InitSdks() = 0;
    virtual void InitStoreAndAds() = 0;

    /// Never empty.
    virtual std::string GetDeviceID() = 0;
    virtual std::string GetTimeZone() = 0;

    // The analytics events of login and connection. Durations are whole milliseconds.
    virtual void LogconnectLoginServer() = 0;
    virtual void LogconnectLoginServerResult(Text orSuccess, Text failReason, Text duration) = 0;
    virtual void LogconnectGameServer() = 0;
    virtual void LogconnectGameServerResult(Text stepID, Text duration) = 0;
    virtual void LogconnectGameServerErrorCode(Text errorCode) = 0;
    virtual void LoguserLogin(Text orRelogin) = 0;

    /// The account is known now.
    virtual void SetOnAttributeListener() = 0;
    virtual void OnChannelResult(const Protocol::ChannelResult& result) = 0;
    virtual void OnPayResult(const Protocol::PayResult& verdict) = 0;

protected:
    ~IGameServices() = default;
};
