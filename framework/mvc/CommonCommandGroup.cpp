/*
 * Binds the common signals for assets, pooled transforms and views to the commands that serve
 * them. The constructor does all the work, so building a group fills its mapper, and
 * `BaseControllerCenter::RegCommandGroup` then hands it to the channel.
 */
#include "framework/mvc/CommonCommandGroup.h"

#include "framework/commands/CommonSignals.h"
#include "framework/mvc/CommonCommands.h"

namespace LumoFramework {

CommonCommandGroup::CommonCommandGroup(BaseCommandChannel& channel, BaseControllerCenter& controlCenter,
                                       BaseModelCenter& modelCenter, BaseViewCenter& viewCenter)
    : BaseCommandGroup(channel, controlCenter, modelCenter, viewCenter) {
    SignalMapper().Map<PreloadSignal>().To<PreloadAssetCommand>().Pooled();
    SignalMapper().Map<LoadAssetSignal>().To<LoadAssetCommand>().Pooled();
    SignalMapper().Map<SpawnFromPoolSignal>().To<SpawnTransformCommand>().Pooled();
    SignalMapper().Map<SpawnListFromPoolSignal>().To<SpawnMultiTransformCommand>().Pooled();
    SignalMapper().Map<DespawnToPoolSignal>().To<DespwanTransformCommand>().Pooled();
    SignalMapper().Map<UnloadAssetSignal>().To<UnloadAssetCommand>().Pooled();
    SignalMapper().Map<AddViewSignal>().To<AddViewCommand>().Pooled();
    SignalMapper().Map<RemoveViewSignal>().To<RemoveViewCommand>().Pooled();
}

} // namespace LumoFramework
