#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace Engine {

class Transform;

/// The children of a transform, or the scene's roots, in their order. One that leaves only leaves a gap, so that
/// leaving costs the same among ten thousand as among ten; the gaps close when the whole list is next read.
class SiblingList {
public:
    /// Valid until the list changes.
    std::span<Transform* const> All() const {
        if (m_Gaps > 0)
            CloseGaps();
        return m_Slots;
    }
    int Count() const { return static_cast<int>(m_Slots.size() - m_Gaps); }
    /// Of a list that isn't empty. Closes no gaps, so taking a list apart from the front stays linear.
    Transform& First() const;
    int IndexOf(const Transform& member) const;

    void Reserve(int count) { m_Slots.reserve(static_cast<std::size_t>(count)); }
    void Append(Transform& member);
    void Remove(Transform& member);
    void Move(Transform& member, int index);

private:
    void CloseGaps() const;

    /// Null for a gap.
    mutable std::vector<Transform*> m_Slots;
    mutable std::uint32_t m_Gaps = 0;
    /// There are only gaps before this slot.
    mutable std::uint32_t m_Front = 0;
};

} // namespace Engine
