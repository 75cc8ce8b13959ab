#pragma once

#include "engine/core/Callback.h"

#include <algorithm>
#include <vector>

namespace Engine {

/// A list of listeners, called in the order of addition. A call runs over the list as it was when the call began, so
/// listeners may add, remove, and even destroy the event. An exception ends the call and reaches the caller.
template <class... Args>
class Event {
public:
    using Listener = Callback<void(Args...)>;

    /// The same listener may be added twice; an empty one is ignored. Listeners whose owner is gone are dropped.
    void Add(Listener listener) {
        if (!listener)
            return;
        List& list = Writable();
        std::erase_if(list, [](const Listener& other) { return !other.IsAlive(); });
        list.push_back(std::move(listener));
    }

    /// Removes the last-added equal listener, if there is one.
    void Remove(const Listener& listener) {
        for (std::size_t i = Count(); i-- > 0;) {
            if ((*m_List)[i] == listener) {
                List& list = Writable();
                list.erase(list.begin() + static_cast<std::ptrdiff_t>(i));
                return;
            }
        }
    }

    void Clear() {
        if (m_List.use_count() == 1)
            m_List->clear();
        else
            m_List.reset();
    }

    bool Contains(const Listener& listener) const {
        return m_List && std::ranges::find(*m_List, listener) != m_List->end();
    }
    std::size_t Count() const { return m_List ? m_List->size() : 0; }
    bool IsEmpty() const { return Count() == 0; }
    /// A copy of the list.
    std::vector<Listener> Listeners() const { return m_List ? *m_List : List(); }

    void operator()(Args... args) const {
        if (IsEmpty())
            return;
        const std::shared_ptr<const List> list = m_List;
        for (const Listener& listener : *list)
            listener(args...);
    }

private:
    using List = std::vector<Listener>;

    /// The list itself, or a copy in its place while a call or a copy of the event shares it.
    List& Writable() {
        if (m_List.use_count() != 1)
            m_List = m_List ? std::make_shared<List>(*m_List) : std::make_shared<List>();
        return *m_List;
    }

    std::shared_ptr<List> m_List;
};

} // namespace Engine
