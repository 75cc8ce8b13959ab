/*
 * Holds the non-template part of the table access: the two failure reports and the short reads of
 * the `Global` table. The reads go through `Row`, so a missing row is logged there and the
 * fallback value is chosen here.
 */
#include "tables/Tables.h"

#include "framework/util/LoggerHelper.h"
#include "tables/lookups/MetaLookups.h"

namespace Tables {

void Detail::ThrowNotLoaded(int id) {
    throw std::runtime_error(fmt::format("The look-up with the id {0} isn't loaded", id));
}

void LogMissingRow(std::string_view tableName, int id) {
    LumoFramework::LoggerHelper::ErrorFormat("The table {0} has no row {1}", tableName, id);
}

// Still throws, through `Get`, when the table itself isn't loaded.
const GlobalBusinessData* FindGlobal(int id) {
    return Get<GlobalBusinessDataList>().Get(id);
}

int GlobalInt(int id) {
    const GlobalBusinessData* row = Row<GlobalBusinessDataList>(id);
    return row ? row->ValueInt : 0;
}

float GlobalFloat(int id) {
    const GlobalBusinessData* row = Row<GlobalBusinessDataList>(id);
    return row ? row->ValueFloat : 0;
}

std::string_view GlobalString(int id) {
    const GlobalBusinessData* row = Row<GlobalBusinessDataList>(id);
    return row ? row->ValueString : std::string_view();
}

} // namespace Tables
