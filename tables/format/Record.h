#pragma once

#include "tables/format/ForEach.h"
#include "tables/format/TableReader.h"

#include <cstddef>
#include <span>

/// The records' namespace is `main`. Nested in an inline namespace, it doesn't clash with a program's entry point.
inline namespace Records {
namespace main {}
} // namespace Records

namespace tabtoy {

/// One field of a record. Its position in the record's `Columns()` is its index in table files.
struct Column {
    std::string_view Name;
    FieldType Type;
    /// Bytes from the start of the record.
    std::size_t Offset;
};

/// The type code of a column that is held in a `T`.
template <class T>
consteval FieldType ColumnTypeOf() {
    if constexpr (std::is_same_v<T, int>)
        return FieldType::Int32;
    else if constexpr (std::is_same_v<T, float>)
        return FieldType::Float;
    else if constexpr (std::is_same_v<T, std::string>)
        return FieldType::String;
    else if constexpr (std::is_same_v<T, std::vector<int>>)
        return FieldType::Int32List;
    else if constexpr (std::is_same_v<T, std::vector<float>>)
        return FieldType::FloatList;
    else {
        static_assert(std::is_same_v<T, std::vector<std::string>>, "no column can have this type");
        return FieldType::StringList;
    }
}

/// Reads the items of one body into `record`, which `columns` describes. An item of another index or type is skipped.
void ReadColumns(TableReader& reader, std::span<const Column> columns, void* record);

} // namespace tabtoy

/// Declares the record of a table from its columns, each `(type, name)`: a plain struct with these fields, `TableName`,
/// `Columns()` and `Deserialize`. The order is the order of the indexes in table files, so a new column goes at the
/// end.
#define TABLE_RECORD(record, ...)                                                                                      \
    struct record {                                                                                                    \
        static constexpr std::string_view TableName = #record;                                                         \
        TABLE_FOR_EACH(TABLE_RECORD_FIELD, __VA_ARGS__)                                                                \
        static std::span<const tabtoy::Column> Columns() {                                                             \
            using Self = record;                                                                                       \
            static constexpr tabtoy::Column columns[] = {TABLE_FOR_EACH(TABLE_RECORD_COLUMN, __VA_ARGS__)};            \
            return columns;                                                                                            \
        }                                                                                                              \
        void Deserialize(tabtoy::TableReader& reader) {                                                                \
            tabtoy::ReadColumns(reader, Columns(), this);                                                              \
        }                                                                                                              \
    }

#define TABLE_RECORD_FIELD(column) TABLE_RECORD_FIELD_OF column
#define TABLE_RECORD_FIELD_OF(type, name) type name{};
#define TABLE_RECORD_COLUMN(column) TABLE_RECORD_COLUMN_OF column
#define TABLE_RECORD_COLUMN_OF(type, name) {#name, tabtoy::ColumnTypeOf<type>(), offsetof(Self, name)},
