/*
 * Describes the components of combat effects, and the manager that spawns them, to the engine.
 */
#include "combat/effects/CombatEffectTypes.h"

#include "combat/effects/AutoDespawnView.h"
#include "combat/effects/BulletLookAtCamera.h"
#include "combat/effects/EffectManager.h"

void RegisterCombatEffectTypes() {
    Engine::Register<AutoDespawnView, BulletLookAtCamera, EffectManager>();
}
