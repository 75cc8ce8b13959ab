/*
 * Closes a record's bundle and drops the assets it had listed.
 */
#include "framework/resources/ResourcesInfo.h"

#include "engine/assets/AssetBundle.h"

namespace LumoFramework {

void ResourcesInfo::Unload() {
    if (Bundle)
        Bundle->Unload();
    AssetList.clear();
}

} // namespace LumoFramework
