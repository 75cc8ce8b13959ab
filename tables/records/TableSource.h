#pragma once

#include <filesystem>
#include <string>
#include <string_view>

/// The bytes of the table file for the source `<table name>.tsv`, whose form tables/format/TableWriter.h tells. Throws
/// a `std::runtime_error` that names the file, and the row and column of a cell that doesn't fit.
std::string CompileTableFile(const std::filesystem::path& source);

/// The same for a source in memory.
std::string CompileTable(std::string_view tableName, std::string_view source);
