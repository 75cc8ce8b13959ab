#pragma once

#include "engine/core/Immortal.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "engine/scene/SceneLock.h"

#include <array>
#include <bit>

namespace Engine {

/// The broad phase: finds the enabled colliders near a place.
///
/// The ground is cut into strips one unit wide, along x and along z, which repeat every 64 units. Each layer keeps its
/// colliders in blocks of 64, and a block has one word for each strip, with a bit for each collider that reaches into
/// it. The colliders near a place are the bits common to its x strips and its z strips. So a move flips a few bits, and
/// nothing is found twice. A move is only noted until a query asks for its layer: bullets that nobody looks for cost
/// next to nothing.
class ColliderIndex {
public:
    static ColliderIndex& Get() { return Immortal<ColliderIndex>(); }

    void Add(Collider& collider);
    void Remove(Collider& collider);
    /// To be called when the collider's shape, placement or layer has changed.
    void MarkChanged(Collider& collider);

    /// Calls `visit(collider, shape, bounds)` for the colliders of `layers` whose bounds overlap `region`, until it
    /// answers false. It must not change the scene.
    template <class Visit>
    void ForEachIn(const Bounds& region, LayerMask layers, Visit visit) {
        const SceneLock lock;
        const Strips xs(region.Min.x, region.Max.x), zs(region.Min.z, region.Max.z);
        for (auto rest = static_cast<std::uint32_t>(layers) & m_LayersInUse; rest; rest &= rest - 1) {
            for (const auto& block : m_Layers[std::countr_zero(rest)].Blocks) {
                if (block->Changed)
                    block->Refresh();
                std::uint64_t near = xs.Gather(block->AlongX);
                if (near)
                    near &= zs.Gather(block->AlongZ);
                for (; near; near &= near - 1) {
                    const int i = std::countr_zero(near);
                    if (block->Extents[i].Overlaps(region) &&
                        !visit(*block->Colliders[i], block->Shapes[i], block->Extents[i]))
                        return;
                }
            }
        }
    }

private:
    static constexpr int StripCount = 64;
    static constexpr int BlockSize = 64;
    using StripWords = std::array<std::uint64_t, StripCount>;

    /// The strips that a stretch of one axis reaches into.
    struct Strips {
        Strips() = default;
        Strips(float min, float max);

        std::uint64_t Gather(const StripWords& words) const {
            std::uint64_t bits = 0;
            for (unsigned i = 0; i < Count; ++i)
                bits |= words[(First + i) % StripCount];
            return bits;
        }
        /// Moves `bit` from these strips to those of `next`, and becomes that.
        void MoveTo(Strips next, StripWords& words, std::uint64_t bit);

        std::uint8_t First = 0;
        std::uint8_t Count = 0;
    };

    struct Block {
        void Refresh();

        std::uint64_t Used = 0;
        /// The colliders whose entries below are out of date.
        std::uint64_t Changed = 0;
        StripWords AlongX{};
        StripWords AlongZ{};
        Bounds Extents[BlockSize];
        Collider* Colliders[BlockSize]{};
        Strips Xs[BlockSize];
        Strips Zs[BlockSize];
        Convex Shapes[BlockSize];
    };

    struct Layer {
        std::vector<std::unique_ptr<Block>> Blocks;
        /// The blocks before this one are full.
        std::size_t FirstWithRoom = 0;
    };

    std::array<Layer, Layers::Count> m_Layers;
    std::uint32_t m_LayersInUse = 0;
};

} // namespace Engine
