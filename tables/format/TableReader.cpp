/*
 * Holds the less frequent parts of reading a table file: the header check, the passing over of
 * unknown items and the clean-up of texts. All of them move the reader's position through the
 * bounds-checked `Take` functions.
 */
#include "tables/format/TableReader.h"

#include "engine/core/Utf8.h"

namespace tabtoy {
namespace {

// The four characters `a\nb` become three, with a line feed in the middle.
std::string WithLineFeeds(std::string_view text) {
    constexpr std::string_view escape = "\\n";
    std::string converted;
    for (std::size_t at = text.find(escape); at != std::string_view::npos; at = text.find(escape)) {
        converted.append(text.substr(0, at)).push_back('\n');
        text.remove_prefix(at + escape.size());
    }
    return converted.append(text);
}

} // namespace

void TableReader::ReadHeader() {
    if (TakeCounted() != FileMark)
        throw TableError("Invalid tabtoy file");
    if (Take<std::uint32_t>() != FileVersion)
        throw TableError("Invalid tabtoy version");
}

// Apart from `StructList`, a list tag stands before one element and not before a counted run, so a
// list type takes the same size as its scalar.
void TableReader::SkipFiled(std::uint32_t tag) {
    using enum FieldType;
    switch (TypeOfTag(tag)) {
    case Bool:
    case BoolList: ConsumeData(1); return;
    case Int16:
    case Int16List:
    case UInt16:
    case UInt16List: ConsumeData(2); return;
    case Int32:
    case Int32List:
    case UInt32:
    case UInt32List:
    case Float:
    case FloatList:
    case Enum:
    case EnumList: ConsumeData(4); return;
    case Int64:
    case Int64List:
    case UInt64:
    case UInt64List:
    case Double: ConsumeData(8); return;
    case String:
    case StringList: TakeCounted(); return;
    case StructList:
        // Each record starts with its byte length, so it is passed over without knowing its
        // columns.
        for (auto count = Take<std::uint32_t>(); count > 0; --count)
            TakeCounted();
        return;
    default: throw TableError("Invalid tag type");
    }
}

void TableReader::FailOutOfBound() {
    throw TableError("Out of struct bound");
}

std::string TableReader::TakeString() {
    const std::string_view bytes = TakeCounted();
    // Repair comes first, so the line-feed conversion works on valid UTF-8.
    std::string text = Engine::Utf8::IsValid(bytes) ? std::string(bytes) : Engine::Utf8::Repaired(bytes);
    if (ConvertNewLine)
        text = WithLineFeeds(text);
    return text;
}

} // namespace tabtoy
