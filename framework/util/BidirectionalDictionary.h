/*
 * Keeps a one-to-one mapping in two mirrored tables, one from key to value and one from value to
 * key. Each table is a linked list, which gives the order, with a hash index of iterators into it.
 * Every change has to reach both tables, and checks come before the first write, so a refused call
 * leaves them as they were. The tables are held by shared pointers: the inverse is a second
 * dictionary over the same two, with their roles swapped.
 */
#pragma once

#include <algorithm>
#include <list>
#include <memory>
#include <ranges>
#include <span>
#include <stdexcept>
#include <unordered_map>

namespace LumoFramework {

/// An argument that can't be accepted, with the name of its parameter.
struct ArgumentError : std::invalid_argument {
    ArgumentError(const char* message, const char* paramName) : invalid_argument(message), ParamName(paramName) {}

    // Only the pointer is kept, so it must outlive the exception, as a string literal does.
    const char* ParamName;
};

/// The shape of a comparer: it hashes one value, and tells whether two are equal.
template <class T>
struct DefaultComparer {
    // A comparer of your own must give equal values equal hashes, or the index won't find them.
    std::size_t operator()(const T& value) const { return std::hash<T>{}(value); }
    bool operator()(const T& a, const T& b) const { return a == b; }
};

namespace Detail {

/// One direction of a `BidirectionalDictionary`: a hash map in order of addition.
template <class From, class To, class Comparer>
struct OneWayTable {
    using Pairs = std::list<std::pair<const From, To>>;

    // The one comparer serves the index twice, as its hash and as its equality.
    OneWayTable(std::size_t capacity, const Comparer& comparer) : Index(capacity, comparer, comparer) {}

    // Null when absent. The pointer leads into the list, so it stays good until that very entry is
    // removed, whatever else is added or rehashed.
    To* Find(const From& from) const {
        const auto at = Index.find(from);
        return at == Index.end() ? nullptr : &at->second->second;
    }
    // `from` must not be there yet: the index would keep its old entry while the list still grew
    // by one.
    void Add(const From& from, const To& to) { Index.emplace(from, Ordered.emplace(Ordered.end(), from, to)); }
    // `from` must be there, since an empty node has no iterator to give. The extracted node lives
    // until the list entry is erased.
    void Remove(const From& from) { Ordered.erase(Index.extract(from).mapped()); }
    bool Equal(const From& a, const From& b) const { return Index.key_eq()(a, b); }

    Pairs Ordered;
    std::unordered_map<From, typename Pairs::iterator, Comparer, Comparer> Index;
};

} // namespace Detail

/// Pairs that can be looked up from either side, oldest first. What would make a side ambiguous, and a null
/// key or value, is refused with an `ArgumentError`.
template <class K, class V, class KeyComparer = DefaultComparer<K>, class ValueComparer = DefaultComparer<V>>
class BidirectionalDictionary {
public:
    using Pair = std::pair<K, V>;

    BidirectionalDictionary() : BidirectionalDictionary(10) {}
    BidirectionalDictionary(const KeyComparer& keyComparer, const ValueComparer& valueComparer)
        : BidirectionalDictionary(10, keyComparer, valueComparer) {}
    explicit BidirectionalDictionary(int capacity, const KeyComparer& keyComparer = {},
                                     const ValueComparer& valueComparer = {}) {
        // Checked before the conversion to an unsigned size, which would turn -1 into a huge
        // number of buckets. The capacity is only a first size for the index and sets no limit.
        if (capacity < 0)
            throw ArgumentError("capacity cannot be less than 0", "capacity");
        m_KeysToValues = std::make_shared<Forward>(capacity, keyComparer);
        m_ValuesToKeys = std::make_shared<Reverse>(capacity, valueComparer);
    }
    // Moving hands over the tables, so an inverse made earlier stays linked to the new owner. The
    // source is left without tables and needs a new assignment before its next use.
    BidirectionalDictionary(BidirectionalDictionary&&) noexcept = default;
    BidirectionalDictionary& operator=(BidirectionalDictionary&&) noexcept = default;

    /// The pairs from value to key: a change through either dictionary is seen by both.
    BidirectionalDictionary<V, K, ValueComparer, KeyComparer> Inverse() { return {m_ValuesToKeys, m_KeysToValues}; }

    int Count() const { return static_cast<int>(m_KeysToValues->Ordered.size()); }
    bool IsReadOnly() const { return false; }
    auto begin() const { return m_KeysToValues->Ordered.cbegin(); }
    auto end() const { return m_KeysToValues->Ordered.cend(); }
    // A view of the live list, not a copy: it shows later changes, and must not outlast the
    // tables.
    auto Keys() const { return std::ranges::subrange(begin(), end()) | std::views::keys; }
    auto Values() const { return std::ranges::subrange(begin(), end()) | std::views::values; }
    void CopyTo(std::span<Pair> array, std::size_t index) const {
        // The index is tested first, because `subspan` may not start beyond the end. With 5 slots
        // and index 3, two pairs fit and three are refused.
        if (index > array.size() || std::ssize(array.subspan(index)) < Count())
            throw ArgumentError("The pairs don't fit", "array");
        std::copy(begin(), end(), array.subspan(index).begin());
    }

    /// Throws `std::out_of_range` for a missing key.
    const V& operator[](const K& key) const { return m_KeysToValues->Index.at(Given(key, "key"))->second; }
    bool ContainsKey(const K& key) const { return ValueOf(key); }
    bool ContainsValue(const V& value) const { return KeyOf(value); }
    // The key must be there and its value must equal the given one by the value comparer, not by
    // `==`.
    bool Contains(const Pair& pair) const {
        const V* value = ValueOf(pair.first);
        return value && m_ValuesToKeys->Equal(*value, pair.second);
    }
    bool TryGetValue(const K& key, V& value) const { return CopyOut(ValueOf(key), value); }
    bool TryGetKey(const V& value, K& key) const { return CopyOut(KeyOf(value), key); }

    void Add(const K& key, const V& value) {
        // Both lookups run before either result is judged, so a null value is reported even when
        // the key is a duplicate.
        const bool hasKey = ContainsKey(key);
        const bool hasValue = ContainsValue(value);
        if (hasKey)
            throw ArgumentError("Key already exists", "key");
        if (hasValue)
            throw ArgumentError("Value already exists", "value");
        m_KeysToValues->Add(key, value);
        m_ValuesToKeys->Add(value, key);
    }
    void Add(const Pair& pair) { Add(pair.first, pair.second); }

    /// Gives the key this value; a key that is there keeps its place.
    void Set(const K& key, const V& value) {
        // With (1, a) and (2, b), `Set(1, c)` gives (1, c), (2, b), while `Set(1, b)` throws, as b
        // belongs to 2. In the inverse the new value goes to the end: b, c.
        V* old = ValueOf(key);
        if (const K* owner = KeyOf(value)) {
            if (!m_KeysToValues->Equal(*owner, key))
                throw ArgumentError("Value already exists", "value");
            // The pair is there already. The stored key and value stay, even if the comparers only
            // regard the new ones as equal.
            return;
        }
        if (!old)
            return Add(key, value);
        // The order matters: the stored key is copied from the old value's reverse entry before
        // that entry goes, and `*old` is overwritten last because it is what finds the entry.
        m_ValuesToKeys->Add(value, *KeyOf(*old));
        m_ValuesToKeys->Remove(*old);
        *old = value;
    }

    /// Adds the pair in place of those that have its key or its value.
    void Replace(K key, V value) {
        // Nulls are refused before anything is removed. With (1, a) and (2, b), `Replace(1, b)`
        // drops both pairs and leaves (1, b). The parameters are copies, as the caller's
        // references may lead into entries that go.
        Given(key, "key");
        Given(value, "value");
        Remove(key);
        Inverse().Remove(value);
        Add(key, value);
    }

    // Takes a copy of the key, since the caller's may lie in the entry being removed. False when
    // the key is missing.
    bool Remove(K key) {
        const V* value = ValueOf(key);
        if (!value)
            return false;
        // The reverse table goes first: `value` points into the forward entry, which the next line
        // destroys.
        m_ValuesToKeys->Remove(*value);
        m_KeysToValues->Remove(key);
        return true;
    }
    bool Remove(const Pair& pair) { return Contains(pair) && Remove(pair.first); }
    void Clear() {
        // Emptied in place, pair by pair, so that an inverse sharing the tables is emptied too.
        while (Count() > 0)
            Remove(begin()->first);
    }

private:
    // `Inverse` calls the private constructor of another instantiation, the one with keys and
    // values swapped.
    template <class, class, class, class>
    friend class BidirectionalDictionary;

    using Forward = Detail::OneWayTable<K, V, KeyComparer>;
    using Reverse = Detail::OneWayTable<V, K, ValueComparer>;

    BidirectionalDictionary(std::shared_ptr<Forward> forward, std::shared_ptr<Reverse> reverse)
        : m_KeysToValues(std::move(forward)), m_ValuesToKeys(std::move(reverse)) {}

    template <class T>
    static const T& Given(const T& argument, const char* name) {
        // Only raw pointers and types with an `element_type`, such as smart pointers, are tested.
        // Other types pass as they are, so an `int` key of 0 is fine.
        if constexpr (std::is_pointer_v<T> || requires { typename T::element_type; })
            if (!argument)
                throw ArgumentError("Value cannot be null", name);
        return argument;
    }
    template <class T>
    static bool CopyOut(const T* found, T& result) {
        // A miss overwrites `result` with a default value, so nothing of its former content is
        // left.
        result = found ? *found : T{};
        return found;
    }
    V* ValueOf(const K& key) const { return m_KeysToValues->Find(Given(key, "key")); }
    K* KeyOf(const V& value) const { return m_ValuesToKeys->Find(Given(value, "value")); }

    std::shared_ptr<Forward> m_KeysToValues;
    std::shared_ptr<Reverse> m_ValuesToKeys;
};

} // namespace LumoFramework
