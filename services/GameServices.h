/*
 * Declares the class through which the shell reaches analytics, store, ads, device and support
 * code, knowing only the IGameServices interface. It adds no data members, so its calls share no
 * state here, and a new service call has to be declared in the interface first.
 */
#pragma once

#include "engine/core/Object.h"
#include "shell/game/IGameServices.h"

/// Leads the shell's calls to the services. The program makes it a singleton of the injector.
class GameServices final : public Engine::Object, public IGameServices {
public:
    void InitSdks() override;
    void InitStoreAndAds() override;

    std::string GetDeviceID() override;
    std::string GetTimeZone() override;

    void LogconnectLoginServer() override;
    void LogconnectLoginServerResult(Text orSuccess, Text failReason, Text duration) override;
    void LogconnectGameServer() override;
    void LogconnectGameServerResult(Text stepID, Text duration) override;
    void LogconnectGameServerErrorCode(Text errorCode) override;
    void LoguserLogin(Text orRelogin) override;

    void SetOnAttributeListener() override;
    void OnChannelResult(const Protocol::ChannelResult& result) override;
    void OnPayResult(const Protocol::PayResult& verdict) override;
};
