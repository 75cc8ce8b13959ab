#pragma once

#include <algorithm>
#include <utility>
#include <vector>

namespace LumoFramework {

/// A map of a few dozen entries that is walked in the order of insertion. The entries lie side by side and are searched
/// one by one; adding or removing one invalidates iterators and references.
template <class Key, class Value>
class OrderedMap {
public:
    using key_type = Key;
    using mapped_type = Value;
    using value_type = std::pair<Key, Value>;
    using iterator = typename std::vector<value_type>::iterator;
    using const_iterator = typename std::vector<value_type>::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> entries) : m_Entries(entries) {}

    /// The value of that key, appended with its default when there is none.
    Value& operator[](const Key& key) {
        Value* value = Find(key);
        return value ? *value : m_Entries.emplace_back(key, Value{}).second;
    }
    /// Null when there is none.
    Value* Find(const Key& key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }
    const Value* Find(const Key& key) const {
        const auto entry = find(key);
        return entry == end() ? nullptr : &entry->second;
    }

    iterator find(const Key& key) { return std::ranges::find(m_Entries, key, &value_type::first); }
    const_iterator find(const Key& key) const { return std::ranges::find(m_Entries, key, &value_type::first); }
    bool contains(const Key& key) const { return find(key) != end(); }
    /// Whether there was one. The others keep their order.
    bool erase(const Key& key) {
        return std::erase_if(m_Entries, [&](const value_type& entry) { return entry.first == key; }) > 0;
    }
    void clear() { m_Entries.clear(); }

    std::size_t size() const { return m_Entries.size(); }
    bool empty() const { return m_Entries.empty(); }
    iterator begin() { return m_Entries.begin(); }
    iterator end() { return m_Entries.end(); }
    const_iterator begin() const { return m_Entries.begin(); }
    const_iterator end() const { return m_Entries.end(); }

    friend bool operator==(const OrderedMap&, const OrderedMap&) = default;

private:
    std::vector<value_type> m_Entries;
};

} // namespace LumoFramework
