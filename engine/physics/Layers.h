#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// Bit n stands for layer n.
using LayerMask = std::int32_t;

/// The names of the 32 layers of scene objects, and which of them may touch each other.
namespace Layers {

inline constexpr int Count = 32;
inline constexpr LayerMask All = -1;

// The named layers. Templates hold these numbers.
inline constexpr int Default = 0, Water = 4, UI = 5, Wall = 8, VWall = 9, Edge = 10, Entity = 11, Bullet = 12,
                     Floor = 13, Scene = 14;

constexpr LayerMask Bit(int layer) {
    return static_cast<LayerMask>(1u << layer);
}

/// -1 for an unknown name.
int Find(std::string_view name);
/// Throws `std::invalid_argument` for an unknown name.
LayerMask MaskOf(const std::vector<std::string>& names);

/// Whether colliders of the two layers make contacts; at first all do. Queries don't look at this. Layers outside 0 to
/// 31 throw.
void SetCollide(int a, int b, bool collide);
bool Collide(int a, int b);
/// All layers that `layer` collides with.
LayerMask CollisionMask(int layer);

} // namespace Layers

} // namespace Engine
