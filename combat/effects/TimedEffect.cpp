/*
 * Spawns an effect from its pool and, once it arrives, has `AutoDespawnView` end it.
 */
#include "combat/effects/TimedEffect.h"

#include "combat/effects/AutoDespawnView.h"
#include "framework/pools/SpawnFromPool.h"

using namespace Engine;
using namespace LumoFramework;

void SpawnTimedEffect(const TimedEffect& effect) {
    if (effect.Name.empty())
        return;
    const auto attach = effect.KeepsOwnDuration ? AutoDespawnView::AttachIfMissing : AutoDespawnView::Attach;
    // Takes the seconds by value, as the caller's `effect` may be gone when the template has
    // loaded.
    const auto onArrival = [attach, seconds = effect.Seconds](Transform* instance) {
        if (instance)
            attach(*instance, seconds);
    };
    SpawnFromPool({effect.Name, effect.Parent, effect.Position, effect.Rotation}, onArrival);
}
