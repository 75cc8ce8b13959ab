#pragma once

#include "engine/core/Object.h"
#include "tables/records/Table.h"

/// Holds the master table. The model centre owns it.
class TableConfigManager : public Engine::Object {
public:
    /// Appends the records of one table file to the master table and indexes the table `tableName`. A
    /// `tabtoy::TableError` is logged and thrown on.
    void LoadTable(std::string_view tableName, std::string_view bytes);

    main::Table MainTable;
};
