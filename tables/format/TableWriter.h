#pragma once

#include "tables/format/Record.h"

namespace tabtoy {

/// A table source that can't be written. The text names the file, the row (its line) and the column.
struct TableSourceError : std::runtime_error {
    using runtime_error::runtime_error;
};

/// Turns a readable source into the bytes of a table file with the one section `tableName`.
///
/// A source is UTF-8 text with one row a line and tabs between the cells. The first row names the columns, in any
/// order; only the table's first column must be among them. An empty or missing cell is the default, "|" separates the
/// elements of a list, and texts are taken as they stand. Empty lines and lines that start with "#" are passed over.
/// `fileName` is for the texts of errors.
std::string WriteTable(std::string_view tableName, std::span<const Column> columns, std::string_view source,
                       std::string_view fileName);

} // namespace tabtoy
