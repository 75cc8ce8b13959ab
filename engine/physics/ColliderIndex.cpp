/*
 * Keeps colliders in slots of 64-wide blocks and defers the costly part. `Add` and `MarkChanged`
 * merely set a bit; `Refresh` later computes shapes and strips, when a query reaches the block. A
 * collider stores its layer and slot, which must match the index until `Remove`.
 */
#include "engine/physics/ColliderIndex.h"

#include "engine/core/Assert.h"

#include <algorithm>

namespace Engine {

ColliderIndex::Strips::Strips(float min, float max) : Count(StripCount) {
    // Makes every coordinate positive, so that the conversion rounds down. What lies beyond it is in all strips.
    constexpr float Shift = 256 * StripCount;
    // Written so that a NaN fails it as well; `Count` then stays at all strips.
    if (!(min > -Shift && max < Shift && min <= max))
        return;
    // From 1.5 to 3.2 covers strips 1, 2 and 3; -0.5 falls into strip 63, as the strips repeat.
    const int first = static_cast<int>(min + Shift), last = static_cast<int>(max + Shift);
    First = static_cast<std::uint8_t>(first % StripCount);
    Count = static_cast<std::uint8_t>(std::min(last - first + 1, StripCount));
}

void ColliderIndex::Strips::MoveTo(Strips next, StripWords& words, std::uint64_t bit) {
    if (next.First == First && next.Count == Count)
        return;
    // The old strips must be cleared before they are overwritten. An empty `next`, as `Remove`
    // passes, just clears.
    for (unsigned i = 0; i < Count; ++i)
        words[(First + i) % StripCount] &= ~bit;
    *this = next;
    for (unsigned i = 0; i < Count; ++i)
        words[(First + i) % StripCount] |= bit;
}

void ColliderIndex::Block::Refresh() {
    for (; Changed; Changed &= Changed - 1) {
        const int i = std::countr_zero(Changed);
        Shapes[i] = Colliders[i]->WorldShape();
        const Bounds& bounds = Extents[i] = Shapes[i].GetBounds();
        Xs[i].MoveTo({bounds.Min.x, bounds.Max.x}, AlongX, 1ull << i);
        Zs[i].MoveTo({bounds.Min.z, bounds.Max.z}, AlongZ, 1ull << i);
    }
}

void ColliderIndex::Add(Collider& collider) {
    collider.m_IndexLayer = collider.GetObject().Layer();
    m_LayersInUse |= 1u << collider.m_IndexLayer;
    Layer& layer = m_Layers[collider.m_IndexLayer];
    std::size_t& number = layer.FirstWithRoom;
    // Skips full blocks for good; `Remove` lowers the number again when it frees a slot further
    // down.
    while (number < layer.Blocks.size() && layer.Blocks[number]->Used == ~0ull)
        ++number;
    if (number == layer.Blocks.size())
        layer.Blocks.push_back(std::make_unique<Block>());

    Block& block = *layer.Blocks[number];
    // The lowest free slot: with slots 0 to 2 used it is 3.
    const int i = std::countr_one(block.Used);
    TARN_ASSERT(!block.Colliders[i], &collider);
    block.Used |= 1ull << i;
    block.Changed |= 1ull << i;
    block.Colliders[i] = &collider;
    // Block 2, slot 5 becomes 133, which `Remove` splits again.
    collider.m_IndexSlot = static_cast<std::uint32_t>(number * BlockSize + i);
}

void ColliderIndex::Remove(Collider& collider) {
    Layer& layer = m_Layers[collider.m_IndexLayer];
    const std::size_t number = collider.m_IndexSlot / BlockSize, i = collider.m_IndexSlot % BlockSize;
    layer.FirstWithRoom = std::min(layer.FirstWithRoom, number);

    Block& block = *layer.Blocks[number];
    TARN_ASSERT(block.Colliders[i] == &collider, &collider);
    block.Used &= ~(1ull << i);
    // Without this `Refresh` would call `WorldShape` on the null left below.
    block.Changed &= ~(1ull << i);
    block.Colliders[i] = nullptr;
    block.Xs[i].MoveTo({}, block.AlongX, 1ull << i);
    block.Zs[i].MoveTo({}, block.AlongZ, 1ull << i);
}

void ColliderIndex::MarkChanged(Collider& collider) {
    // Blocks belong to one layer, so a new layer means a new slot. `Remove` still finds the old
    // one by the stored layer.
    if (collider.m_IndexLayer != collider.GetObject().Layer()) {
        Remove(collider);
        Add(collider);
        return;
    }
    Block& block = *m_Layers[collider.m_IndexLayer].Blocks[collider.m_IndexSlot / BlockSize];
    block.Changed |= 1ull << collider.m_IndexSlot % BlockSize;
}

} // namespace Engine
