#pragma once

#include "engine/core/Object.h"
#include "tables/format/ForEach.h"

/// Declares a row: a struct that keeps the named fields of a record, with their types, and is constructed from it. A
/// row owns its texts and lists, because the records are gone after start-up. The record tells what a field means.
#define TABLE_ROW(row, record, ...)                                                                                    \
    struct row {                                                                                                       \
        TABLE_ROW_FIELDS(row, record, __VA_ARGS__)                                                                     \
        explicit row(const Record& source) {                                                                           \
            TABLE_FOR_EACH(TABLE_ROW_COPY, __VA_ARGS__)                                                                \
        }                                                                                                              \
    }

/// A row whose fields scripts read and write in place.
#define TABLE_SCRIPT_ROW(row, record, ...)                                                                             \
    struct row : Engine::Object {                                                                                      \
        TABLE_ROW_FIELDS(row, record, __VA_ARGS__)                                                                     \
        explicit row(const Record& source) {                                                                           \
            TABLE_FOR_EACH(TABLE_ROW_COPY, __VA_ARGS__)                                                                \
        }                                                                                                              \
        static void Describe(Engine::TypeBuilder<row>& type);                                                          \
    }

/// A row with further fields in `base`, which is constructed from the record too.
#define TABLE_DERIVED_ROW(row, base, record, ...)                                                                      \
    struct row : base {                                                                                                \
        TABLE_ROW_FIELDS(row, record, __VA_ARGS__)                                                                     \
        explicit row(const Record& source) : base(source) {                                                            \
            TABLE_FOR_EACH(TABLE_ROW_COPY, __VA_ARGS__)                                                                \
        }                                                                                                              \
    }

/// `ForEachField` calls `visit` with the name and the member pointer of each field.
#define TABLE_ROW_FIELDS(row, record, ...)                                                                             \
    using Record = record;                                                                                             \
    TABLE_FOR_EACH(TABLE_ROW_FIELD, __VA_ARGS__)                                                                       \
    row() = default;                                                                                                   \
    static void ForEachField(auto&& visit) {                                                                           \
        using Self = row;                                                                                              \
        TABLE_FOR_EACH(TABLE_ROW_VISIT, __VA_ARGS__)                                                                   \
    }
#define TABLE_ROW_FIELD(name) decltype(Record::name) name{};
#define TABLE_ROW_COPY(name) name = source.name;
#define TABLE_ROW_VISIT(name) visit(#name, &Self::name);
