#pragma once

#include "engine/core/Assert.h"
#include "engine/core/Object.h"
#include "framework/util/ScopeExit.h"

#include <vector>

/// Asks for memory that will be read soon. Any address will do.
inline void Prefetch(const void* memory, std::size_t bytes) {
    constexpr std::size_t CacheLine = 64;
    for (std::size_t offset = 0; offset < bytes; offset += CacheLine)
        __builtin_prefetch(reinterpret_cast<const void*>(reinterpret_cast<std::uintptr_t>(memory) + offset));
    asm volatile(""); // or GCC takes a function that only does this for one without effect, and drops its calls
}

/// What a member of a `LiveList` carries, so that it leaves without a search. It is in at most one list.
class LiveListMember {
    template <class T>
    friend class LiveList;

    static constexpr std::uint32_t Unlisted = ~0u;
    std::uint32_t m_ListSlot = Unlisted;
};

/// Objects in the order of their coming, walked from the newest to the oldest. During a walk anything may be added,
/// removed, destroyed or walked again: one that leaves only leaves a gap, and gaps close when no walk is running.
template <class T>
class LiveList {
public:
    void Reserve(std::size_t count) { m_Slots.reserve(count); }
    /// Destroyed members count until the next walk.
    int Count() const { return static_cast<int>(m_Slots.size() - m_Gaps); }

    /// False when it is listed already.
    bool Add(T& member) {
        if (SlotOf(member) != LiveListMember::Unlisted)
            return false;
        SlotOf(member) = static_cast<std::uint32_t>(m_Slots.size());
        m_Slots.emplace_back(&member);
        return true;
    }

    void Remove(T& member) {
        if (SlotOf(member) == LiveListMember::Unlisted)
            return;
        TARN_ASSERT(m_Slots[SlotOf(member)].Get() == &member, &member); // else it is in another list
        MakeGap(SlotOf(member));
        SlotOf(member) = LiveListMember::Unlisted;
    }

    /// Visits those that were listed when the walk began, and still are at their turn.
    template <class Visit>
    void Walk(Visit visit) {
        Walk(visit, [](const T&) {});
    }

    /// Thousands of members outgrow the cache. So each is fetched well before its turn, and then shown to `prepare`,
    /// which may ask for what it points to.
    template <class Visit, class Prepare>
    void Walk(Visit visit, Prepare prepare) {
        constexpr std::size_t PrepareAhead = 3, FetchAhead = 6;
        ++m_Walks;
        const LumoFramework::ScopeExit leave([this] {
            --m_Walks;
            CloseGaps();
        });
        for (std::size_t slot = m_Slots.size(); slot-- > 0;) {
            if (slot >= FetchAhead) {
                Prefetch(m_Slots[slot - FetchAhead].Get(), 384);
                if (const T* member = m_Slots[slot - PrepareAhead].Get())
                    prepare(*member);
            }
            if (T* member = m_Slots[slot].Get())
                visit(*member);
            else if (m_Slots[slot].WasSet())
                MakeGap(slot);
        }
    }

    /// Every walk ends with this; a list that is seldom walked needs it now and then.
    void CloseGaps() {
        if (m_Walks > 0 || m_Gaps == 0)
            return;
        std::uint32_t kept = 0;
        for (std::uint32_t slot = 0; slot < m_Slots.size(); ++slot) {
            T* member = m_Slots[slot].Get();
            if (!member)
                continue;
            if (kept != slot) {
                m_Slots[kept] = m_Slots[slot];
                SlotOf(*member) = kept;
            }
            ++kept;
        }
        m_Slots.resize(kept);
        m_Gaps = 0;
    }

private:
    static std::uint32_t& SlotOf(LiveListMember& member) { return member.m_ListSlot; }

    void MakeGap(std::size_t slot) {
        m_Slots[slot] = nullptr;
        ++m_Gaps;
    }

    std::vector<Engine::Handle<T>> m_Slots;
    std::size_t m_Gaps = 0;
    int m_Walks = 0;
};
