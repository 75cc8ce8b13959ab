/*
 * Finds sprites by name in three ways: inside an atlas, as a new sprite over a whole texture, or
 * as a sprite stored in a bundle. The class keeps no state, and its calls end in
 * `ResourcesManager`, whose maps decide which atlas and bundle are opened.
 */
#include "framework/resources/AtlasManager.h"

#include "engine/core/Describe.h"
#include "engine/render/Sprite.h"
#include "framework/core/InjectorFactory.h"
#include "framework/resources/ResourcesManager.h"

namespace LumoFramework {

using namespace Engine;

namespace {

ResourcesManager& ResMgr() {
    return InjectorFactory::Get<ResourcesManager>();
}

// The sprite "coin" has the view name "png_coin".
std::string ViewNameOf(std::string_view spriteName) {
    return std::string("png_").append(spriteName);
}

} // namespace

void AtlasManager::Describe(TypeBuilder<AtlasManager>& type) {
    type.Base<IModule>()
        .Static("GetAtlasSprite", &GetAtlasSprite)
        .Static("GetSprite", &GetSprite)
        .Static("GetSpriteSync", &GetSpriteSync);
}

AtlasManager::SpritePtr AtlasManager::GetAtlasSprite(std::string_view spriteName) {
    const std::string* atlasName = ResMgr().GetAtlasName(spriteName);
    if (!atlasName || atlasName->empty())
        return nullptr;
    try {
        const auto atlas = ResMgr().LoadAssetSync<SpriteAtlas>(*atlasName);
        return atlas ? atlas->GetSprite(spriteName) : nullptr;
    } catch (const ContentError&) {
        // Tells two failures with the same exception apart: an atlas that the bundle map doesn't
        // know is passed on to the caller, and a known one gives null.
        if (!ResMgr().GetBundleName(*atlasName))
            throw;
        return nullptr; // its bundle can't be opened, which the resource module has logged
    }
}

void AtlasManager::GetSprite(std::string_view spriteName, Callback<void(SpritePtr)> callback) {
    ResMgr().LoadAssetAsync<Sprite>(ViewNameOf(spriteName), /*bResident=*/false, std::move(callback));
}

AtlasManager::SpritePtr AtlasManager::GetSpriteSync(std::string_view spriteName) {
    return ResMgr().LoadAssetSync<Sprite>(ViewNameOf(spriteName));
}

} // namespace LumoFramework
