#pragma once

#include "framework/commands/Command.h"

// The commands of the signals in SoundSignals.h. Those that name a sound first load its clip, resident; for a name that
// lies in no bundle nothing happens.
namespace LumoFramework {

struct PlayBgmCommand : SignalCommand {
    void Execute() override;
};

struct StopBgmCommand : SignalCommand {
    void Execute() override;
};

struct ChangeBgmCommand : SignalCommand {
    void Execute() override;
};

struct PauseBgmCommand : SignalCommand {
    void Execute() override;
};

struct ToggleBgmCommand : SignalCommand {
    void Execute() override;
};

struct PlaySfxCommand : SignalCommand {
    void Execute() override;
};

struct PlaySfxFreeCommand : SignalCommand {
    void Execute() override;
};

struct PlaySFXByVolumeCommand : SignalCommand {
    void Execute() override;
};

struct PlaySfxAtPointCommand : SignalCommand {
    void Execute() override;
};

struct PlayLoopSfxCommand : SignalCommand {
    void Execute() override;
};

struct StopLoopSfxCommand : SignalCommand {
    void Execute() override;
};

struct SetLoopSFXVolumeCommand : SignalCommand {
    void Execute() override;
};

struct ToggleSfxCommand : SignalCommand {
    void Execute() override;
};

} // namespace LumoFramework
