/*
 * Keeps for each layer a mask of the layers it ignores, and answers from these masks which layers
 * make contacts; names are looked up one by one in a small table.
 */
#include "engine/physics/Layers.h"

#include <array>
#include <stdexcept>

namespace Engine::Layers {

namespace {

constexpr std::pair<std::string_view, int> Names[] = {
    {"Default", Default}, {"Water", Water},   {"UI", UI},         {"Wall", Wall},   {"VWall", VWall},
    {"Edge", Edge},       {"Entity", Entity}, {"Bullet", Bullet}, {"Floor", Floor}, {"Scene", Scene}};

// The masks start at zero, so nothing is ignored at first. A negative layer becomes a huge index
// in the cast, so `at` throws for it too.
LayerMask& IgnoredBy(int layer) {
    static std::array<LayerMask, Count> ignored{};
    return ignored.at(static_cast<std::size_t>(layer));
}

} // namespace

int Find(std::string_view name) {
    for (const auto& [known, layer] : Names)
        if (known == name)
            return layer;
    return -1;
}

LayerMask MaskOf(const std::vector<std::string>& names) {
    LayerMask mask = 0;
    for (const std::string& name : names) {
        const int layer = Find(name);
        if (layer < 0)
            throw std::invalid_argument("Unknown layer \"" + name + "\"");
        mask |= Bit(layer);
    }
    return mask;
}

void SetCollide(int a, int b, bool collide) {
    // Both masks are fetched before either is written, so a bad second layer throws with nothing
    // changed.
    LayerMask& ignoredByA = IgnoredBy(a);
    LayerMask& ignoredByB = IgnoredBy(b);
    // SetCollide(4, 8, false) sets bit 8 in layer 4's mask and bit 4 in layer 8's.
    ignoredByA = collide ? ignoredByA & ~Bit(b) : ignoredByA | Bit(b);
    ignoredByB = collide ? ignoredByB & ~Bit(a) : ignoredByB | Bit(a);
}

bool Collide(int a, int b) {
    const LayerMask ofA = CollisionMask(a), ofB = CollisionMask(b);
    return (ofA & Bit(b)) && (ofB & Bit(a));
}

LayerMask CollisionMask(int layer) {
    return ~IgnoredBy(layer);
}

} // namespace Engine::Layers
