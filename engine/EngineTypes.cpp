/*
 * Calls the registration function of one engine module after the other, so that a program needs a
 * single call. It keeps no state of its own. A new module takes part once its header is included
 * and its function is called here; without that call, this function leaves its types unregistered.
 */
#include "engine/EngineTypes.h"

#include "engine/animation/AnimationTypes.h"
#include "engine/assets/AssetTypes.h"
#include "engine/audio/AudioTypes.h"
#include "engine/core/CoreTypes.h"
#include "engine/effects/EffectTypes.h"
#include "engine/paths/PathTypes.h"
#include "engine/physics/PhysicsTypes.h"
#include "engine/platform/PlatformTypes.h"
#include "engine/render/RenderTypes.h"
#include "engine/scene/SceneTypes.h"
#include "engine/tilemap/TileMapTypes.h"
#include "engine/trees/TreeOwner.h"
#include "engine/tween/Tween.h"
#include "engine/ui/UITypes.h"
#include "engine/window/WindowTypes.h"

namespace Engine {

void RegisterEngineTypes() {
    RegisterCoreTypes();
    RegisterSceneTypes();
    RegisterWindowTypes();
    RegisterRenderTypes();
    RegisterAnimationTypes();
    RegisterEffectTypes();
    RegisterAssetTypes();
    RegisterTweenTypes();
    RegisterAudioTypes();
    RegisterUITypes();
    RegisterTreeTypes();
    RegisterPhysicsTypes();
    RegisterPathTypes();
    RegisterTileMapTypes();
    RegisterPlatformTypes();
}

} // namespace Engine
