/*
 * Stands in for the game's services: the starting calls do nothing, the device id and time zone
 * are fixed, and each call that reports or brings a result appends one line to a list. The lines
 * stay in call order, so a test can check both that a report was made and what came before it.
 */
#pragma once

#include "engine/core/Object.h"
#include "shell/game/IGameServices.h"

#include <vector>

/// The services for tests of the shell alone: nothing starts, and what the session tells them is noted.
struct StandInServices : Engine::Object, IGameServices {
    void InitSdks() override {}
    void InitStoreAndAds() override {}
    std::string GetDeviceID() override { return "test-device"; }
    std::string GetTimeZone() override { return "CET"; }

    void LogconnectLoginServer() override { Heard.push_back("login"); }
    void LogconnectLoginServerResult(Text success, Text reason, Text duration) override {
        // Arguments "1", "ok" and "20" are noted as "login result 1/ok/20".
        Heard.push_back("login result " + success + "/" + reason + "/" + duration);
    }
    void LogconnectGameServer() override { Heard.push_back("game"); }
    void LogconnectGameServerResult(Text step, Text duration) override {
        Heard.push_back("game step " + step + "/" + duration);
    }
    void LogconnectGameServerErrorCode(Text code) override { Heard.push_back("error " + code); }
    void LoguserLogin(Text relogin) override { Heard.push_back("relogin " + relogin); }
    void SetOnAttributeListener() override { Heard.push_back("attribution"); }
    void OnChannelResult(const Protocol::ChannelResult&) override { Heard.push_back("channel"); }
    void OnPayResult(const Protocol::PayResult&) override { Heard.push_back("verdict"); }

    std::vector<std::string> Heard;
};
