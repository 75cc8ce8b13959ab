/*
 * Keeps siblings in order in an array of slots, where each member stores its own slot number. That
 * number is its position only while there are no gaps, so reading by index closes them first.
 */
#include "engine/scene/SiblingList.h"

#include "engine/core/Assert.h"
#include "engine/scene/Transform.h"

namespace Engine {

Transform& SiblingList::First() const {
    TARN_ASSERT(Count() > 0);
    while (!m_Slots[m_Front])
        ++m_Front;
    return *m_Slots[m_Front];
}

int SiblingList::IndexOf(const Transform& member) const {
    All();
    return static_cast<int>(member.m_SiblingSlot);
}

void SiblingList::Append(Transform& member) {
    // With 10 slots, 6 gaps are closed before appending, but 5 are not.
    if (m_Gaps * 2 > m_Slots.size())
        CloseGaps();
    member.m_SiblingSlot = static_cast<std::uint32_t>(m_Slots.size());
    m_Slots.push_back(&member);
}

void SiblingList::Remove(Transform& member) {
    TARN_ASSERT(m_Slots[member.m_SiblingSlot] == &member, &member);
    if (member.m_SiblingSlot + 1 == m_Slots.size()) {
        m_Slots.pop_back();
        return;
    }
    m_Slots[member.m_SiblingSlot] = nullptr;
    ++m_Gaps;
}

void SiblingList::Move(Transform& member, int index) {
    // IndexOf has closed the gaps, so positions are slots: moving a to 2 in [a, b, c] gives [b, c,
    // a].
    const int from = IndexOf(member);
    TARN_ASSERT(index >= 0 && index < Count(), index, Count());
    m_Slots.erase(m_Slots.begin() + from);
    m_Slots.insert(m_Slots.begin() + index, &member);
    // Called for its renumbering of the shifted members.
    CloseGaps();
}

void SiblingList::CloseGaps() const {
    std::uint32_t kept = 0;
    for (Transform* member : m_Slots) {
        if (member) {
            member->m_SiblingSlot = kept;
            m_Slots[kept++] = member;
        }
    }
    m_Slots.resize(kept);
    m_Gaps = m_Front = 0;
}

} // namespace Engine
