#include "engine/EngineTypes.h"

#include "engine/assets/AssetTypes.h"
#include "engine/core/CoreTypes.h"
#include "engine/scene/SceneTypes.h"

namespace Engine {

void RegisterEngineTypes() {
    RegisterCoreTypes();
    RegisterSceneTypes();
    RegisterAssetTypes();
}

} // namespace Engine
