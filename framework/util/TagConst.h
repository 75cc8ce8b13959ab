#pragma once

namespace LumoFramework {

/// Object tags by which the battle tells what it has hit.
struct TagConst {
    static constexpr char HeroTag[] = "Hero";
    static constexpr char EnemyTag[] = "Enemy";
    static constexpr char BulletTag[] = "Bullet";
    static constexpr char JoyStick[] = "JoyStick";
    /// Walls: bullets stop or rebound there.
    static constexpr char TerrainTag[] = "Terrain";
};

} // namespace LumoFramework
