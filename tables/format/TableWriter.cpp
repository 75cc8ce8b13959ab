/*
 * Turns tab-separated text into a table file that `TableReader` can read. `WriteTable` writes the
 * file header and the section's opening, then `RowEncoder` takes the first meaningful line as the
 * header row and encodes each later one as a record. Any faulty cell throws a `TableSourceError`
 * with its place in the source, so no partial file is returned.
 */
#include "tables/format/TableWriter.h"

#include "engine/core/Numbers.h"
#include "engine/core/Utf8.h"
#include "framework/util/Split.h"

#include <fmt/core.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace tabtoy {
namespace {

using LumoFramework::Split;

// Infinities and NaN count as unreadable too, not just malformed text.
template <class Number>
std::optional<Number> Parse(std::string_view text) {
    const std::optional<Number> value = Engine::ParseNumber<Number>(text);
    return value && std::isfinite(*value) ? value : std::nullopt;
}

// The type of `value` decides how many bytes are written, so callers must pass exactly the width
// that the reader takes.
void AppendNumber(std::string& bytes, auto value) {
    bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
}

void AppendCounted(std::string& bytes, std::string_view content) {
    AppendNumber(bytes, static_cast<std::uint32_t>(content.size()));
    bytes += content;
}

// Works because every list code is 101 or more and every other code is 12 or less.
bool IsList(FieldType type) {
    return type >= FieldType::Int16List;
}

/// Encodes the rows of one source, and knows where in it it is.
class RowEncoder {
public:
    RowEncoder(std::span<const Column> columns, std::string_view fileName)
        : m_Columns(columns), m_FileName(fileName), m_CellOfColumn(columns.size(), NoCell) {}

    /// The record count, then each record with its length.
    std::string Encode(std::string_view source) {
        // Collected apart from the result, because the count goes in front and is known only after
        // the last line.
        std::string records;
        std::uint32_t count = 0;
        for (std::string_view line : Split(source, '\n')) {
            // Counted before any line is skipped, so that messages give the line as an editor
            // shows it: with a header, a comment and then a faulty record, the message says row 3.
            ++m_Line;
            if (line.ends_with('\r'))
                line.remove_suffix(1);
            // A record whose first cell starts with `#` is dropped as a comment as well.
            if (line.find_first_not_of(" \t") == std::string_view::npos || line.starts_with('#'))
                continue;
            if (m_HeaderSize == 0) {
                ReadHeader(Split(line, '\t'));
                continue;
            }
            AppendCounted(records, Body(Split(line, '\t')));
            ++count;
        }
        if (m_HeaderSize == 0)
            throw TableSourceError(fmt::format("{0}: no header row", m_FileName));

        std::string bytes;
        AppendNumber(bytes, count);
        return bytes += records;
    }

private:
    // Becomes the largest `std::size_t`, so the test `cell >= cells.size()` in `Body` covers an
    // unnamed column together with a row that is too short.
    static constexpr std::size_t NoCell = -1;

    [[noreturn]] void Refuse(std::string_view column, std::string_view reason) const {
        throw TableSourceError(fmt::format("{0}, row {1}, column {2}: {3}", m_FileName, m_Line, column, reason));
    }

    // The source may have its columns in any order and leave out all but the table's first one.
    // Names must match exactly, and `m_Columns` must not be empty.
    void ReadHeader(const std::vector<std::string_view>& names) {
        for (std::string_view name : names) {
            const auto column = std::ranges::find(m_Columns, name, &Column::Name);
            if (column == m_Columns.end())
                Refuse(name, "the table has no such column");
            std::size_t& cell = m_CellOfColumn[column - m_Columns.begin()];
            if (cell != NoCell)
                Refuse(name, "named twice");
            cell = m_HeaderSize++;
        }
        if (m_CellOfColumn.front() == NoCell)
            Refuse(m_Columns.front().Name, "missing from the header");
    }

    std::string Body(const std::vector<std::string_view>& cells) const {
        // Empty cells past the header are accepted; only content there is refused, since it
        // belongs to no column.
        for (std::size_t cell = m_HeaderSize; cell < cells.size(); ++cell)
            if (!cells[cell].empty())
                Refuse(std::to_string(cell + 1), "a cell beyond the header");

        std::string body;
        // Goes by the table's columns, not the source's, so items are written in index order
        // however the source is arranged.
        for (std::uint16_t index = 0; index < m_Columns.size(); ++index) {
            const std::size_t cell = m_CellOfColumn[index];
            // Nothing is written for an empty cell, and the reader then leaves the field at its
            // default.
            if (cell >= cells.size() || cells[cell].empty())
                continue;
            if (!IsList(m_Columns[index].Type)) {
                AppendItem(body, index, cells[cell]);
                continue;
            }
            // `3|5` in an `Int32List` column of index 2 gives two items, each with the tag 102 <<
            // 16 | 2 = 6684674 and then 4 bytes for the number.
            for (std::string_view element : Split(cells[cell], '|'))
                AppendItem(body, index, element);
        }
        return body;
    }

    void AppendItem(std::string& body, std::uint16_t index, std::string_view text) const {
        const Column& column = m_Columns[index];
        AppendNumber(body, MakeTag(column.Type, index));
        switch (column.Type) {
        case FieldType::Int32:
        case FieldType::Int32List: AppendNumber(body, Parsed<int>(column, text, "a whole number of 32 bits")); break;
        case FieldType::Float:
        case FieldType::FloatList: AppendNumber(body, Parsed<float>(column, text, "a single-precision number")); break;
        default:
            // Refused here, as the reader would otherwise replace the bad bytes with U+FFFD
            // unnoticed.
            if (!Engine::Utf8::IsValid(text))
                Refuse(column.Name, "the text is not UTF-8");
            AppendCounted(body, text);
        }
    }

    template <class Number>
    Number Parsed(const Column& column, std::string_view text, std::string_view expected) const {
        const std::optional<Number> value = Parse<Number>(text);
        if (!value)
            Refuse(column.Name, fmt::format("\"{0}\" is not {1}", text, expected));
        return *value;
    }

    // This and the file name are only views, so what they refer to must outlive the encoder.
    std::span<const Column> m_Columns;
    std::string_view m_FileName;
    /// For each column, its position in the source's rows.
    std::vector<std::size_t> m_CellOfColumn;
    /// 0 until the header row has been read.
    std::size_t m_HeaderSize = 0;
    /// Counted from 1.
    std::size_t m_Line = 0;
};

} // namespace

std::string WriteTable(std::string_view tableName, std::span<const Column> columns, std::string_view source,
                       std::string_view fileName) {
    // Spreadsheet programs put a byte-order mark in front.
    if (constexpr std::string_view mark = "\uFEFF"; source.starts_with(mark))
        source.remove_prefix(mark.size());

    // The mark takes 4 + 6 bytes and the version 4, so the section tag starts at byte 14.
    std::string bytes;
    AppendCounted(bytes, FileMark);
    AppendNumber(bytes, TableReader::FileVersion);
    AppendNumber(bytes, SectionTag);
    AppendCounted(bytes, tableName);
    return bytes += RowEncoder(columns, fileName).Encode(source);
}

} // namespace tabtoy
