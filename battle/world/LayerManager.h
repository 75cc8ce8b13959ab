/*
 * Names the physics layers and combines their bits into masks for bullets and movement. Numbers
 * come from `Engine::Layers`, single masks from the numbers, and the wider masks from narrower
 * ones, so a change at one level carries through to the next. `Default`, `UI` and `Scene` are in
 * none of the combined masks.
 */
#pragma once

#include "engine/physics/Layers.h"

namespace Engine {
class SceneObject;
template <class T>
class TypeBuilder;
} // namespace Engine

/// The layers that movement, bullets and the map share, and the masks that their queries take.
class LayerManager {
public:
    static void Describe(Engine::TypeBuilder<LayerManager>& type);

    static void ChangeObjectLayer(Engine::SceneObject& target, int layerValue);
    /// Descendants that are switched off keep theirs.
    static void ChangeObjectContainChildrenLayer(Engine::SceneObject& target, int layerValue);
    static void ChangeObjectTag(Engine::SceneObject& target, std::string_view tag);

    // Names and numbers are written separately: only the shared prefix ties a name to its number
    // here.
    static constexpr char DefaultLayerName[] = "Default";
    static constexpr char WallLayerName[] = "Wall";
    static constexpr char VWallLayerName[] = "VWall";
    static constexpr char EdgeLayerName[] = "Edge";
    static constexpr char EntityLayerName[] = "Entity";
    static constexpr char BulletLayerName[] = "Bullet";
    static constexpr char WaterLayerName[] = "Water";
    static constexpr char FloorLayerName[] = "Floor";
    static constexpr char UILayerName[] = "UI";
    static constexpr char SceneLayerName[] = "Scene";

    // Taken from the engine rather than written out, so a renumbering there reaches the masks
    // below.
    static constexpr int DefaultLayerId = Engine::Layers::Default;
    static constexpr int WallLayerId = Engine::Layers::Wall;
    static constexpr int VWallLayerId = Engine::Layers::VWall;
    static constexpr int EdgeLayerId = Engine::Layers::Edge;
    static constexpr int EntityLayerId = Engine::Layers::Entity;
    static constexpr int BulletLayerId = Engine::Layers::Bullet;
    static constexpr int WaterLayerId = Engine::Layers::Water;
    static constexpr int FloorLayerId = Engine::Layers::Floor;
    static constexpr int UILayerId = Engine::Layers::UI;
    static constexpr int SceneLayerId = Engine::Layers::Scene;

    // Queries take these, while `ChangeObjectLayer` takes the number: `WallLayerMask` for the one,
    // `WallLayerId` for the other.
    static constexpr Engine::LayerMask DefaultLayerMask = Engine::Layers::Bit(DefaultLayerId);
    static constexpr Engine::LayerMask WallLayerMask = Engine::Layers::Bit(WallLayerId);
    static constexpr Engine::LayerMask VWallLayerMask = Engine::Layers::Bit(VWallLayerId);
    static constexpr Engine::LayerMask EdgeLayerMask = Engine::Layers::Bit(EdgeLayerId);
    static constexpr Engine::LayerMask EntityLayerMask = Engine::Layers::Bit(EntityLayerId);
    static constexpr Engine::LayerMask BulletLayerMask = Engine::Layers::Bit(BulletLayerId);
    static constexpr Engine::LayerMask WaterLayerMask = Engine::Layers::Bit(WaterLayerId);
    static constexpr Engine::LayerMask FloorLayerMask = Engine::Layers::Bit(FloorLayerId);
    static constexpr Engine::LayerMask UILayerMask = Engine::Layers::Bit(UILayerId);
    static constexpr Engine::LayerMask SceneLayerMask = Engine::Layers::Bit(SceneLayerId);

    // What a bullet meets.
    static constexpr Engine::LayerMask BulletHitNoWallNoEdgeMask = EntityLayerMask | FloorLayerMask;
    // Adds the edge, which makes entities, floor and edge. No bullet mask has `VWall` or `Water`,
    // so a query with one misses both.
    static constexpr Engine::LayerMask BulletHitNoWallMask = BulletHitNoWallNoEdgeMask | EdgeLayerMask;
    static constexpr Engine::LayerMask BulletHitNoEdgeMask = BulletHitNoWallNoEdgeMask | WallLayerMask;
    // All that the masks above hold together: entities, floor, edge and wall.
    static constexpr Engine::LayerMask BulletHitMask = BulletHitNoWallMask | WallLayerMask;
    /// What blocks a line of fire.
    static constexpr Engine::LayerMask MapBulletCollisionMask = WallLayerMask | EdgeLayerMask;

    // What stops a move.
    static constexpr Engine::LayerMask MoveNoWallNoWaterGroundMask = EdgeLayerMask | VWallLayerMask;
    // `VWall` is in each of the move masks and in none of the bullet ones, so it stops movement
    // and lets shots through.
    static constexpr Engine::LayerMask MoveNoWaterGroundMask = MoveNoWallNoWaterGroundMask | WallLayerMask;
    // From here each mask adds one layer to the one before: water, then entities. A constant has
    // to stay below those it is made from.
    static constexpr Engine::LayerMask MoveGroundMask = MoveNoWaterGroundMask | WaterLayerMask;
    static constexpr Engine::LayerMask MoveContainEntityGroundMask = MoveGroundMask | EntityLayerMask;
};
