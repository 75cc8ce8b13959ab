#pragma once

#include "framework/signals/Signal.h"

namespace LumoFramework {

/// Runs the start-up chain.
struct GameStartSignal : Signal<> {};
/// The language has changed: load its texts, then call back.
struct GameLoadLanguageSignal : Signal<Engine::Action> {};
/// The event ids of a data-point notice from the server.
struct GameLogEventSignal : Signal<std::vector<int>> {};
struct InitExcelSignal : Signal<std::string, Engine::Action> {};

} // namespace LumoFramework
