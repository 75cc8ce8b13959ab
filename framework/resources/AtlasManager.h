#pragma once

#include "engine/core/Callback.h"
#include "framework/core/IModule.h"

namespace Engine {
class Sprite;
}

namespace LumoFramework {

/// Finds sprites by name through the resource module. Every call takes a reference of the sprite's bundle that is never
/// given back. It is no registered module; scripts get an instance only to reach these operations.
class AtlasManager : public IModule {
public:
    using SpritePtr = std::shared_ptr<Engine::Sprite>;

    static void Describe(Engine::TypeBuilder<AtlasManager>& type);

    /// From the atlas that the atlas map names; null when there is no such entry, atlas or sprite. Throws when the
    /// atlas isn't in the bundle map.
    static SpritePtr GetAtlasSprite(std::string_view spriteName);
    /// Calls back with a new sprite over the whole texture "png_<name>"; never when there is none.
    static void GetSprite(std::string_view spriteName, Engine::Callback<void(SpritePtr)> callback);
    /// The stored sprite "png_<name>", or null. Throws when that isn't in the bundle map.
    static SpritePtr GetSpriteSync(std::string_view spriteName);
};

} // namespace LumoFramework
