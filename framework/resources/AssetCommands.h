#pragma once

#include "engine/core/Asset.h"
#include "framework/commands/Command.h"
#include "framework/signals/Signal.h"

// The resource module as signals, which `CommonCommandGroup` maps. The callbacks are optional. They come in a later
// frame, also when the bundle can't be loaded, but never for a view name that isn't in the bundle map.
namespace LumoFramework {

using AssetCallback = Engine::Callback<void(std::shared_ptr<Engine::Asset> asset)>;

/// View name, whether its bundle becomes resident, callback.
struct LoadAssetSignal : Signal<std::string, bool, AssetCallback> {};
/// View name of a template, the number of instances that its pool makes in advance, callback.
struct PreloadSignal : Signal<std::string, int, Engine::Action> {};
/// View name, whether a resident bundle may go too.
struct UnloadAssetSignal : Signal<std::string, bool> {};

struct LoadAssetCommand : SignalCommand {
    void Execute() override;
};
struct PreloadAssetCommand : SignalCommand {
    void Execute() override;
};
struct UnloadAssetCommand : SignalCommand {
    void Execute() override;
};

} // namespace LumoFramework
