/*
 * Fills a plain struct from one record body, led by the struct's column list instead of code for
 * each record type. `ReadColumns` matches each tag to a column and `ReadField` reads the value
 * into the field at that column's offset.
 */
#include "tables/format/Record.h"

#include <stdexcept>

namespace tabtoy {
namespace {

// `field` must point to an object of exactly the type that `ColumnTypeOf` maps to `type`, as the
// casts can't check it.
void ReadField(TableReader& reader, FieldType type, void* field) {
    switch (type) {
    case FieldType::Int32: reader.ReadInt32(*static_cast<int*>(field)); break;
    case FieldType::Float: reader.ReadFloat(*static_cast<float*>(field)); break;
    case FieldType::String: reader.ReadString(*static_cast<std::string*>(field)); break;
    case FieldType::Int32List: reader.ReadInt32(*static_cast<std::vector<int>*>(field)); break;
    case FieldType::FloatList: reader.ReadFloat(*static_cast<std::vector<float>*>(field)); break;
    case FieldType::StringList: reader.ReadString(*static_cast<std::vector<std::string>*>(field)); break;
    default: throw std::logic_error("A column of a type that ColumnTypeOf doesn't give");
    }
}

} // namespace

void ReadColumns(TableReader& reader, std::span<const Column> columns, void* record) {
    // A column without an item keeps its default, and a list column has one item for each element.
    for (std::uint32_t tag = 0; reader.ReadTag(tag);) {
        const std::uint16_t index = IndexOfTag(tag);
        if (index < columns.size() && columns[index].Type == TypeOfTag(tag))
            ReadField(reader, columns[index].Type, static_cast<std::byte*>(record) + columns[index].Offset);
        else
            reader.SkipFiled(tag);
    }
}

} // namespace tabtoy
