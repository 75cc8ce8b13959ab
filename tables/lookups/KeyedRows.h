#pragma once

#include "tables/format/TableReader.h"

#include <unordered_map>

/// The records that rows of that kind are made from.
template <class Row>
using RecordsOf = tabtoy::RecordList<typename Row::Record>;

/// Throws the `std::runtime_error` of a table that has two rows with one key.
[[noreturn]] void ThrowDuplicateKey(std::string_view tableName, int key);

/// Rows in file order beside an index by their `Key` field. A row keeps its address until `Clear`.
template <class Row, auto Key = &Row::ID>
class KeyedRows {
public:
    KeyedRows() = default;
    explicit KeyedRows(const RecordsOf<Row>& records) {
        m_ByKey.reserve(records.size());
        for (const auto& record : records)
            Add(record);
    }
    KeyedRows(const KeyedRows&) = delete;
    KeyedRows& operator=(const KeyedRows&) = delete;

    /// Throws, adding nothing, when the key is taken.
    const Row& Add(const typename Row::Record& record) {
        const Row& row = m_Rows.emplace_back(record);
        const int key = row.*Key;
        if (!m_ByKey.emplace(key, &row).second) {
            m_Rows.pop_back();
            ThrowDuplicateKey(Row::Record::TableName, key);
        }
        return row;
    }
    void Clear() {
        m_ByKey.clear();
        m_Rows.clear();
    }

    /// Null when there is none.
    const Row* Find(int key) const {
        const auto found = m_ByKey.find(key);
        return found == m_ByKey.end() ? nullptr : found->second;
    }
    const std::deque<Row>& InFileOrder() const { return m_Rows; }

private:
    std::deque<Row> m_Rows;
    std::unordered_map<int, const Row*> m_ByKey;
};

/// Two ids as one key of a map.
constexpr std::uint64_t PairKey(int first, int second) {
    return std::uint64_t{static_cast<std::uint32_t>(first)} << 32 | static_cast<std::uint32_t>(second);
}

/// A second index over rows that live elsewhere. Of the rows with one key it keeps the first that was added.
template <class Key, class Row>
class FirstRowBy {
public:
    void Add(Key key, const Row& row) { m_Rows.try_emplace(key, &row); }
    void Clear() { m_Rows.clear(); }

    /// Null when there is none.
    const Row* Find(Key key) const {
        const auto found = m_Rows.find(key);
        return found == m_Rows.end() ? nullptr : found->second;
    }

private:
    std::unordered_map<Key, const Row*> m_Rows;
};
