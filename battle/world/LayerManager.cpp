/*
 * Changes the layer or tag of a scene object, and registers these helpers by name together with
 * the layer constants and masks; it holds no state of its own.
 */
#include "battle/world/LayerManager.h"

#include "engine/core/Describe.h"
#include "engine/scene/SceneObject.h"

// Touches this object alone: its children keep their layers.
void LayerManager::ChangeObjectLayer(Engine::SceneObject& target, int layerValue) {
    target.SetLayer(layerValue);
}

void LayerManager::ChangeObjectContainChildrenLayer(Engine::SceneObject& target, int layerValue) {
    target.SetLayerWithDescendants(layerValue);
}

void LayerManager::ChangeObjectTag(Engine::SceneObject& target, std::string_view tag) {
    target.SetTag(tag);
}

// The name, number and mask of a layer.
#define LAYER(name)                                                                                                    \
    Constant(#name "LayerName", Self::name##LayerName)                                                                 \
        .Constant(#name "LayerId", Self::name##LayerId)                                                                \
        .Constant(#name "LayerMask", Self::name##LayerMask)

// `LAYER(Wall)` registers `WallLayerName`, `WallLayerId` and `WallLayerMask`, so a layer listed
// here needs all three members in the class, spelt this way. The macro starts without a dot and
// ends without a semicolon so that it can stand within the chain of calls, and it relies on
// `Self`. The combined masks are outside its pattern, so a new one has to be added by hand.
void LayerManager::Describe(Engine::TypeBuilder<LayerManager>& type) {
    using Self = LayerManager;
    type.LAYER(Default)
        .LAYER(Wall)
        .LAYER(VWall)
        .LAYER(Edge)
        .LAYER(Entity)
        .LAYER(Bullet)
        .LAYER(Water)
        .LAYER(Floor)
        .LAYER(UI)
        .LAYER(Scene)
        .Constant("BulletHitNoWallMask", Self::BulletHitNoWallMask)
        .Constant("BulletHitNoEdgeMask", Self::BulletHitNoEdgeMask)
        .Constant("BulletHitNoWallNoEdgeMask", Self::BulletHitNoWallNoEdgeMask)
        .Constant("BulletHitMask", Self::BulletHitMask)
        .Constant("MapBulletCollisionMask", Self::MapBulletCollisionMask)
        .Constant("MoveGroundMask", Self::MoveGroundMask)
        .Constant("MoveNoWaterGroundMask", Self::MoveNoWaterGroundMask)
        .Constant("MoveNoWallNoWaterGroundMask", Self::MoveNoWallNoWaterGroundMask)
        .Constant("MoveContainEntityGroundMask", Self::MoveContainEntityGroundMask)
        .Static("ChangeObjectLayer", &Self::ChangeObjectLayer)
        .Static("ChangeObjectContainChildrenLayer", &Self::ChangeObjectContainChildrenLayer)
        .Static("ChangeObjectTag", &Self::ChangeObjectTag);
}

#undef LAYER
