/*
 * Fills, indexes and empties the master table through one constant array, which holds a row of
 * functions for each table of the set. A section's name in the input picks the row whose reader
 * appends to the matching list. The indexes hold pointers into those lists, so indexing has to
 * follow reading, and an index entry is good only while its record stays where it is.
 */
#include "tables/records/Table.h"

#include <algorithm>

namespace main {
namespace {

/// The operations on one table's members of the master table.
struct Section {
    std::string_view Name;
    std::span<const tabtoy::Column> (*Columns)();
    void (*Read)(Table&, tabtoy::TableReader&);
    void (*Index)(Table&);
    void (*Reset)(Table&);
};

template <auto List>
void ReadList(Table& table, tabtoy::TableReader& reader) {
    reader.ReadStruct(table.*List);
}

// Goes over the whole list, not just the newest records, so a second call after more reading sets
// the earlier entries again and adds the rest.
template <auto List, auto Index, auto Key>
void FillIndex(Table& table) {
    (table.*Index).reserve((table.*List).size());
    for (const auto& record : table.*List)
        (table.*Index)[record.*Key] = &record;
}

template <auto... Members>
void Empty(Table& table) {
    // Unlike `clear`, this frees the buckets and blocks too.
    (std::remove_reference_t<decltype(table.*Members)>().swap(table.*Members), ...);
}

// From `INDEXED(Npc, NpcId)` comes a row named "Npc" that reads into `Table::Npc` and fills
// `Table::NpcByNpcId` from `Npc::NpcId`.
#define INDEXED(table, key)                                                                                            \
    {#table, table::Columns, ReadList<&Table::table>, FillIndex<&Table::table, &Table::table##By##key, &table::key>,   \
     Empty<&Table::table, &Table::table##By##key>},
#define PLAIN(table) {#table, table::Columns, ReadList<&Table::table>, [](Table&) {}, Empty<&Table::table>},
constexpr Section Sections[] = {TABLE_SET(INDEXED, PLAIN)};

const Section* FindSection(std::string_view name) {
    const Section* section = std::ranges::find(Sections, name, &Section::Name);
    return section == std::end(Sections) ? nullptr : section;
}

} // namespace

void Table::Deserialize(tabtoy::TableReader& reader) {
    reader.ReadHeader();
    for (std::uint32_t tag = 0; reader.ReadTag(tag);) {
        // Any other tag is taken to have no value.
        if (tag != tabtoy::SectionTag)
            continue;
        std::string name;
        reader.ReadString(name);
        // The name is already consumed here, so one of the two branches has to take the section's
        // body, or the next tag would be read from the middle of it.
        if (const Section* section = FindSection(name))
            section->Read(*this, reader);
        else
            reader.SkipFiled(tag);
    }
}

void Table::IndexData(std::string_view tabName) {
    const auto named = [tabName](std::string_view name) { return tabName.empty() || tabName == name; };
    for (const Section& section : Sections)
        if (named(section.Name))
            section.Index(*this);
    // `Global` has a second index, by its `Type`, which `TABLE_SET` can't express; the loop above
    // has filled only `GlobalByID`.
    if (named("Global"))
        FillIndex<&Table::Global, &Table::GlobalByType, &main::Global::Type>(*this);
}

void Table::ResetData() {
    for (const Section& section : Sections)
        section.Reset(*this);
    // No row of `Sections` covers this index, and without this step it would keep pointers to
    // records that are gone.
    Empty<&Table::GlobalByType>(*this);
}

std::span<const tabtoy::Column> Table::ColumnsOf(std::string_view tabName) {
    const Section* section = FindSection(tabName);
    return section ? section->Columns() : std::span<const tabtoy::Column>();
}

} // namespace main
