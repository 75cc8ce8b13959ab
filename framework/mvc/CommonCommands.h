/*
 * Declares commands that add no fields to `SignalCommand` and override just `Execute`. What
 * differs between two firings lies in the signal's arguments, so a command object has no state of
 * its own to reset before it serves another.
 */
#pragma once

#include "framework/commands/Command.h"

// The commands of the signals in CommonSignals.h.
namespace LumoFramework {

struct PreloadAssetCommand : SignalCommand {
    void Execute() override;
};

struct LoadAssetCommand : SignalCommand {
    void Execute() override;
};

struct UnloadAssetCommand : SignalCommand {
    void Execute() override;
};

struct SpawnTransformCommand : SignalCommand {
    void Execute() override;
};

struct SpawnMultiTransformCommand : SignalCommand {
    void Execute() override;
};

struct DespwanTransformCommand : SignalCommand {
    void Execute() override;
};

struct AddViewCommand : SignalCommand {
    void Execute() override;
};

struct RemoveViewCommand : SignalCommand {
    void Execute() override;
};

} // namespace LumoFramework
