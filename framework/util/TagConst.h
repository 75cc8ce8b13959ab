#pragma once

namespace LumoFramework {

/// The tags that the battle sets on scene objects and tests on colliders.
struct TagConst {
    static constexpr char HeroTag[] = "Hero";
    static constexpr char EnemyTag[] = "Enemy";
    static constexpr char BulletTag[] = "Bullet";
    static constexpr char JoyStick[] = "JoyStick";
    /// Walls: bullets stop or rebound there.
    static constexpr char TerrainTag[] = "Terrain";
};

} // namespace LumoFramework
