#pragma once

#include "framework/signals/Signal.h"

// The battle's signals that the shell posts.

namespace LumoFramework {
/// Forget the saved run.
struct BattleClearInGameDataSignal : Signal<> {};
} // namespace LumoFramework

/// Enter the idle mode.
struct EnterHookSignal : LumoFramework::Signal<> {};
/// The idle mode's scene should refresh itself.
struct HookRefreshSceneSignal : LumoFramework::Signal<> {};
