#include "combat/effects/TimedEffect.h"

#include "combat/effects/AutoDespawnView.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"

using namespace Engine;
using namespace LumoFramework;

void SpawnTimedEffect(const TimedEffect& effect) {
    if (effect.Name.empty())
        return;
    const auto attach = effect.KeepsOwnDuration ? AutoDespawnView::AttachIfMissing : AutoDespawnView::Attach;
    const auto onArrival = [attach, seconds = effect.Seconds](Transform* instance) {
        if (instance)
            attach(*instance, seconds);
    };
    Post<SpawnFromPoolSignal>(effect.Name, effect.Parent, effect.Position, effect.Rotation, onArrival);
}
