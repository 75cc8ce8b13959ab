/*
 * Turns the text of a table's source into the bytes of its table file. The table's name selects
 * the columns, and these guide the writer.
 */
#include "tables/records/TableSource.h"

#include "tables/format/TableWriter.h"
#include "tables/records/Table.h"

#include <fmt/core.h>

#include <fstream>
#include <sstream>

namespace {

std::string Compile(std::string_view tableName, std::string_view source, std::string_view fileName) {
    const std::span<const tabtoy::Column> columns = main::Table::ColumnsOf(tableName);
    if (columns.empty())
        throw tabtoy::TableSourceError(fmt::format("{0}: there is no table \"{1}\"", fileName, tableName));
    return tabtoy::WriteTable(tableName, columns, source, fileName);
}

} // namespace

// The file name without its extension is the table name: "Stage.tsv" is compiled with the columns
// of `Stage`.
std::string CompileTableFile(const std::filesystem::path& source) {
    const std::ifstream file(source, std::ios::binary);
    if (!file)
        throw tabtoy::TableSourceError(fmt::format("{0}: can't be read", source.string()));
    std::ostringstream text;
    text << file.rdbuf();
    return Compile(source.stem().string(), text.view(), source.string());
}

std::string CompileTable(std::string_view tableName, std::string_view source) {
    // With no file to name, error messages carry the table name in its place.
    return Compile(tableName, source, tableName);
}
