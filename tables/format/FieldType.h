#pragma once

#include <cstdint>
#include <string_view>

namespace tabtoy {

/// What follows a tag in a table file. A list has the code of its element plus 100; there is no list of `Double`.
enum class FieldType : std::uint16_t {
    None = 0,
    Int16 = 1,
    Int32 = 2,
    Int64 = 3,
    UInt16 = 4,
    UInt32 = 5,
    UInt64 = 6,
    Float = 7,
    String = 8,
    Bool = 9,
    Enum = 10,
    Struct = 11,
    Double = 12,
    Int16List = 101,
    Int32List = 102,
    Int64List = 103,
    UInt16List = 104,
    UInt32List = 105,
    UInt64List = 106,
    FloatList = 107,
    StringList = 108,
    BoolList = 109,
    EnumList = 110,
    StructList = 111,
};

/// `index` is the field's position among the columns of its record, from 0.
constexpr std::uint32_t MakeTag(FieldType type, std::uint16_t index) {
    return static_cast<std::uint32_t>(type) << 16 | index;
}

constexpr FieldType TypeOfTag(std::uint32_t tag) {
    return static_cast<FieldType>(tag >> 16);
}

constexpr std::uint16_t IndexOfTag(std::uint32_t tag) {
    return static_cast<std::uint16_t>(tag);
}

/// The text that opens every table file.
inline constexpr std::string_view FileMark = "TABTOY";
/// Opens a table section: its name, its record count and its records follow.
inline constexpr std::uint32_t SectionTag = MakeTag(FieldType::StructList, 0);

} // namespace tabtoy
