/*
 * Throws outside the template, so `KeyedRows.h` itself needs no fmt.
 */
#include "tables/lookups/KeyedRows.h"

#include <fmt/core.h>

void ThrowDuplicateKey(std::string_view tableName, int key) {
    throw std::runtime_error(fmt::format("Table {0} has two rows with the key {1}", tableName, key));
}
