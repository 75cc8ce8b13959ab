/*
 * Hands the asset classes that declare their members in a static `Describe` to `Register`.
 */
#include "engine/assets/AssetTypes.h"

#include "engine/assets/AssetBundle.h"
#include "engine/assets/AssetBundleManifest.h"
#include "engine/assets/BuiltIn.h"
#include "engine/assets/SceneLoader.h"

namespace Engine {

void RegisterAssetTypes() {
    Register<AssetBundle, AssetBundleManifest, BuiltIn, SceneLoader>();
}

} // namespace Engine
