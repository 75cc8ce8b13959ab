#include "tables/TableConfigManager.h"

#include "engine/core/Log.h"

void TableConfigManager::LoadTable(std::string_view tableName, std::string_view bytes) {
    try {
        tabtoy::TableReader reader(bytes);
        MainTable.Deserialize(reader);
    } catch (const tabtoy::TableError& error) {
        // Straight to the engine, so that it is written even while the application's logging is off.
        Engine::Log::Exception(error);
        throw;
    }
    MainTable.IndexData(tableName);
}
