/*
 * Registers the types of the effects in one call, with Ribbon ahead of LineRenderer, which builds
 * on it.
 */
#include "engine/effects/EffectTypes.h"

#include "engine/effects/LineRenderer.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/effects/TrailRenderer.h"
#include "engine/effects/Volume.h"

namespace Engine {

void RegisterEffectTypes() {
    Register<Ribbon, LineRenderer, TrailRenderer, ParticleSystem, Volume>();
}

} // namespace Engine
