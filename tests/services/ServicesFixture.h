#pragma once

#include "app/GameRooms.h"
#include "engine/core/Loop.h"
#include "engine/platform/AnalyticsService.h"
#include "engine/script/ScriptState.h"
#include "engine/ui/UIProbe.h"
#include "framework/core/InjectorFactory.h"
#include "shell/script/LuaManager.h"
#include "tests/support/game/RunningGame.h"

#include <gmock/gmock.h>

using Texts = std::vector<std::string>;

/// The calls of a stand-in that begin so.
inline Texts CallsOf(const Engine::StandIn& standIn, std::string_view beginning) {
    Texts calls = standIn.Calls();
    std::erase_if(calls, [&](const std::string& call) { return !call.starts_with(beginning); });
    return calls;
}

/// The whole game, with what the services' tests ask of it.
struct GameWithServices : RunningGame {
    GameWithServices() { InstallGameRooms(); }

    /// The events that the analytics service got whose names begin so, without the common fields:
    /// `iapClick, {"iapID":"x"`.
    static Texts Analytics(const std::string& beginning) {
        Texts events;
        for (const std::string& call : CallsOf(Engine::AnalyticsService::Get(), "LogEvent(" + beginning)) {
            const std::size_t start = call.find('(') + 1;
            events.push_back(call.substr(start, call.find("\"uid\":") - start - 1));
        }
        return events;
    }

    static LuaManager& Scripts() { return LumoFramework::InjectorFactory::Get<LuaManager>(); }
    static void RunScript(const std::string& text) { Scripts().State().DoString(text); }

    void AwaitText(const std::string& text) {
        Await([&] { return Engine::UIProbe::Shows(text); }, text);
    }
};
