/*
 * Sets up, in the constructor alone, which command runs when a sound signal is dispatched. The
 * mapper hears a signal through its untyped side, so the typed listeners of the same signal run
 * before the command does.
 */
#include "framework/sound/SoundCommandGroup.h"

#include "framework/sound/SoundCommands.h"
#include "framework/sound/SoundSignals.h"

namespace LumoFramework {

SoundCommandGroup::SoundCommandGroup(BaseCommandChannel& channel, BaseControllerCenter& controlCenter,
                                     BaseModelCenter& modelCenter, BaseViewCenter& viewCenter)
    : BaseCommandGroup(channel, controlCenter, modelCenter, viewCenter) {
    // A signal without a mapping here reaches no command of this group. Names don't always match:
    // `SetPlayLoopSFXVolumeSignal` goes to `SetLoopSFXVolumeCommand`, so go by the mapping when
    // looking for the code behind a signal.
    SignalMapper().Map<PlayBGMSignal>().To<PlayBgmCommand>().Pooled();
    SignalMapper().Map<StopBGMSignal>().To<StopBgmCommand>().Pooled();
    SignalMapper().Map<ChangeBGMSignal>().To<ChangeBgmCommand>().Pooled();
    SignalMapper().Map<PlaySFXSignal>().To<PlaySfxCommand>().Pooled();
    SignalMapper().Map<PlaySFXFreeSignal>().To<PlaySfxFreeCommand>().Pooled();
    SignalMapper().Map<PlaySFXAtPointSignal>().To<PlaySfxAtPointCommand>().Pooled();
    SignalMapper().Map<PlayLoopSFXSignal>().To<PlayLoopSfxCommand>().Pooled();
    SignalMapper().Map<SetPlayLoopSFXVolumeSignal>().To<SetLoopSFXVolumeCommand>().Pooled();
    SignalMapper().Map<PlaySFXByVolumeSignal>().To<PlaySFXByVolumeCommand>().Pooled();
    SignalMapper().Map<StopLoopSFXSignal>().To<StopLoopSfxCommand>().Pooled();
    SignalMapper().Map<PauseBGMSignal>().To<PauseBgmCommand>().Pooled();
    SignalMapper().Map<ToggleBGMSignal>().To<ToggleBgmCommand>().Pooled();
    SignalMapper().Map<ToggleSFXSignal>().To<ToggleSfxCommand>().Pooled();
}

} // namespace LumoFramework
