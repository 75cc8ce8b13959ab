/*
 * Checks how table files are decoded, from whole files down to single values. The fixture tests
 * pass bytes through Read into one main::Table and inspect its rows and indexes, while the last
 * three tests drive a TableReader directly. A file is a counted mark and a version, then sections
 * that hold a row count and length-prefixed rows of tagged items. A tag keeps the type in its
 * upper 16 bits and the column in its lower 16, so 0x00080001 is a text for column 1.
 */
#include "tables/records/Table.h"
#include "tests/tables/TableBytes.h"

#include <gmock/gmock.h>

using namespace std::string_literals;
using tabtoy::TableError;
using tabtoy::TableReader;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StrEq;
using testing::ThrowsMessage;

namespace {

struct TableReading : testing::Test {
    // Uses the same table on each call and lets a TableError escape, so a test can look at what
    // was stored before the failure.
    void Read(std::string_view bytes) {
        TableReader reader(bytes);
        table.Deserialize(reader);
    }
    std::vector<int> ActorIds() const {
        std::vector<int> ids;
        for (const main::Actor& actor : table.Actor)
            ids.push_back(actor.ID);
        return ids;
    }

    main::Table table;
};

} // namespace

TEST_F(TableReading, ReadsAFileByteForByte) {
    // Spelled out by hand to pin the layout without the helpers. The row size 0x19 is 25: 8 bytes
    // for the ID item, 9 for the text "A" and 8 for the float. The s suffix keeps the embedded
    // zeros; a plain literal would end at the first one.
    Read("\x06\0\0\0TABTOY\x04\0\0\0\0\0\x6F\0\x06\0\0\0Global\x01\0\0\0\x19\0\0\0"
         "\0\0\x02\0\x0D\0\0\0\x01\0\x08\0\x01\0\0\0\x41\x03\0\x07\0\0\0\0\x3F"s);
    ASSERT_EQ(table.Global.size(), 1u);
    const main::Global& row = table.Global[0];
    EXPECT_EQ(std::tie(row.ID, row.Type, row.ValueInt, row.ValueFloat, row.ValueString),
              std::make_tuple(13, "A"s, 0, 0.5f, ""s));
}

TEST_F(TableReading, ScalarsTakeTheLaterItemAndListsAppend) {
    // Type 0x66 is 102, one element for a list of type 2, and 0x6C is 108, the same for type 8.
    // The elements 3 and 1 gather in CommonAtk although an ID stands between them. The second row
    // has no bytes and still counts, with ID 0.
    Read(Header() + Section("Actor", {IntItem(0x0066000A, 3) + Id(1) + IntItem(0x0066000A, 1) + Id(2) +
                                          TextItem(0x006C0012, "1&5") + TextItem(0x006C0012, ""),
                                      ""}));
    ASSERT_THAT(ActorIds(), ElementsAre(2, 0));
    EXPECT_THAT(table.Actor[0].CommonAtk, ElementsAre(3, 1));
    EXPECT_THAT(table.Actor[0].BaseAttri, ElementsAre("1&5", ""));
    EXPECT_THAT(table.Actor[1].CommonAtk, IsEmpty());
}

TEST_F(TableReading, ItemsOfAnotherTypeAreSkippedByTheirSize) {
    const auto filler = [](std::size_t size) { return std::string(size, '\x7F'); };
    const std::string values[] = {filler(2), filler(4), filler(8),      filler(2), filler(4),
                                  filler(8), filler(4), Counted("abc"), filler(1), filler(4)};
    // Type 111 is a count followed by that many length-prefixed records, here one of five bytes
    // and an empty one.
    std::vector<std::pair<std::uint32_t, std::string>> items = {{12, filler(8)},
                                                                {111, Bytes(2) + Counted("abcde") + Counted("")}};
    // Codes 101 to 110 carry a single element as large as the value of 1 to 10, so both share an
    // entry.
    for (std::uint32_t code = 1; code <= 10; ++code) {
        items.emplace_back(code, values[code - 1]);
        items.emplace_back(code + 100, values[code - 1]);
    }
    for (const auto& [code, value] : items) {
        // At `Repel`, a float, or for a float just past the last column.
        Read(Header() + Section("Actor", {Bytes(code << 16 | (code == 7 ? 27 : 16)) + value + Id(9)}));
        // The ID comes after the foreign value, so it reads as 9 when exactly that value's bytes
        // were skipped. Code 107 stays at column 16, because a list element does not match a plain
        // float column.
        EXPECT_EQ(table.Actor.back().ID, 9) << "type " << code;
        EXPECT_EQ(table.Actor.back().Repel, 0) << "type " << code;
    }
}

TEST_F(TableReading, BrokenFilesFailWithTheirText) {
    const auto actor = [](const std::string& body) { return Header() + Section("Actor", {body}); };
    // Stops after the row count, so a case can promise more rows or bytes than follow.
    const auto counted = [](std::string_view name, int count) {
        return Header() + Bytes(0x006F0000) + Counted(name) + Bytes(count);
    };
    // The "cd" behind a row makes the file long enough for the read, so it is the row's own end
    // that must refuse it: the text claims 3 bytes and its row holds 2. A count or size of -1 is
    // read as 4294967295.
    const std::tuple<const char*, std::string, const char*> cases[] = {
        {"empty", "", "Out of struct bound"},
        {"cut in the mark", Header().substr(0, 7), "Out of struct bound"},
        {"cut in the version", Header().substr(0, 13), "Out of struct bound"},
        {"other case", Counted("TABTOy") + Bytes(4), "Invalid tabtoy file"},
        {"older", Counted("TABTOY") + Bytes(3), "Invalid tabtoy version"},
        {"newer", Counted("TABTOY") + Bytes(5), "Invalid tabtoy version"},
        {"text beyond its row", actor(Bytes(0x00080002) + Bytes(3) + "ab") + "cd", "Out of struct bound"},
        {"number beyond its row", actor(Bytes(0x00020000) + "ab") + "cd", "Out of struct bound"},
        {"row beyond the file", counted("Actor", 1) + Bytes(9) + Id(1), "Out of struct bound"},
        {"row of 4 GB", counted("Actor", 1) + Bytes(-1), "Out of struct bound"},
        {"four billion rows", counted("Actor", -1), "Out of struct bound"},
        {"four billion unknown rows", counted("Other", -1), "Out of struct bound"},
        {"type 0", actor(IntItem(0, 0)), "Invalid tag type"},
        {"nested record", actor(IntItem(11 << 16, 0)), "Invalid tag type"},
        {"type 13", actor(IntItem(13 << 16, 0)), "Invalid tag type"},
        {"type 100", actor(IntItem(100 << 16, 0)), "Invalid tag type"},
        {"list of doubles", actor(Bytes(112 << 16) + Bytes(0.0)), "Invalid tag type"},
    };
    for (const auto& broken : cases)
        EXPECT_THAT([&] { Read(std::get<1>(broken)); }, ThrowsMessage<TableError>(StrEq(std::get<2>(broken))))
            << std::get<0>(broken);
    EXPECT_THAT(ActorIds(), IsEmpty());
}

TEST_F(TableReading, RowsBeforeAFailureStay) {
    // Row 2 has its ID before the type 0 tag breaks it, yet it is dropped whole, and the throw
    // ends reading before row 3.
    EXPECT_THROW(Read(Header() + Section("Actor", {Id(1), Id(2) + IntItem(0, 0), Id(3)})), TableError);
    EXPECT_THAT(ActorIds(), ElementsAre(1));
}

TEST_F(TableReading, StrayBytesInARowDoNotShiftTheNextRows) {
    // One or three bytes are too few for a four-byte tag, so the next row has to start at the
    // declared end of this one.
    Read(Header() + Section("Actor", {Id(1) + "a", Id(2) + "abc", Id(3)}));
    EXPECT_THAT(ActorIds(), ElementsAre(1, 2, 3));
}

TEST_F(TableReading, UnknownSectionsTagsAndATailArePassedOver) {
    Read(Header());
    // Names match by case, so "actor" is skipped by its row sizes, even the row "x" that holds no
    // complete tag. The lone tag is dropped without a value; skipping four more bytes would
    // swallow the tag of the Monster section.
    Read(Header() + Section("Actor", {Id(1)}) + Section("actor", {Id(2), "x"}) + Bytes(0x00020000) +
         Section("Monster", {Id(3)}) + Section("Actor", {Id(4)}) + "abc");
    EXPECT_THAT(ActorIds(), ElementsAre(1, 4));
    EXPECT_EQ(table.Monster.size(), 1u);
}

TEST_F(TableReading, IndexesHoldTheLaterRowOfTheNamedTable) {
    const std::string type = TextItem(0x00080001, "Speed");
    // Rows 0 and 1 share an ID and rows 0 and 2 share a type, so the two indexes must settle on
    // different rows.
    Read(Header() + Section("Global", {Id(1) + type, Id(1), Id(2) + type}) + Section("Npc", {Id(7)}));
    table.IndexData("global");
    EXPECT_THAT(table.GlobalByID, IsEmpty());

    table.IndexData("Global");
    // The indexes hold addresses of the table's own rows, not copies, so rows have to be read
    // before they are indexed.
    EXPECT_EQ(table.GlobalByID.at(1), &table.Global[1]);
    EXPECT_EQ(table.GlobalByType.at("Speed"), &table.Global[2]);
    EXPECT_THAT(table.NpcByNpcId, IsEmpty());

    table.IndexData("");
    EXPECT_EQ(table.NpcByNpcId.at(7), &table.Npc[0]);

    // The indexes must go together with the rows they point to.
    table.ResetData();
    EXPECT_EQ(table.Global.size() + table.GlobalByID.size() + table.GlobalByType.size() + table.NpcByNpcId.size(), 0u);
}

TEST(TableReader, TextsAreKeptAsStoredButForBadUtf8) {
    // A cut-off sequence becomes one U+FFFD, as E5 9D does before z. Bytes that cannot form a
    // sequence are replaced singly: the surrogate ED A0 80 gives three, and F4 90, which would
    // pass U+10FFFF, gives two.
    const std::pair<std::string, std::string> cases[] = {
        {"a\\nb", "a\\nb"},           {"\uFEFF坦克\U0001F600", "\uFEFF坦克\U0001F600"},
        {"a\xFFz", "a\uFFFDz"},       {"\xE5\x9Dz\xE5", "\uFFFDz\uFFFD"},
        {"\xC0\x80", "\uFFFD\uFFFD"}, {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},
        {"\xF4\x90", "\uFFFD\uFFFD"},
    };
    for (const auto& [stored, expected] : cases) {
        const std::string bytes = Counted(stored);
        std::string text;
        TableReader(bytes).ReadString(text);
        EXPECT_EQ(text, expected);
    }
}

TEST(TableReader, ASubReaderSharesThePositionAndConvertsNewLinesLikeItsParent) {
    const std::string bytes = Counted("a\\nb\\n") + Bytes(7);
    TableReader reader(bytes);
    reader.ConvertNewLine = true;
    // The text takes 4 + 6 = 10 bytes, so a limit of 12 leaves two, too few for a tag.
    TableReader sub(reader, 12);
    std::string text;
    sub.ReadString(text);
    EXPECT_EQ(text, "a\nb\n");

    std::uint32_t tag = 1;
    // A failed ReadTag consumes nothing and leaves its argument alone, so the parent finds the 7
    // at byte 10.
    EXPECT_FALSE(sub.ReadTag(tag));
    EXPECT_EQ(tag, 1u);
    EXPECT_TRUE(reader.ReadTag(tag));
    EXPECT_EQ(tag, 7u);
}

TEST(TableReader, ReadsTheTypesThatNoColumnUses) {
    enum class Kind {};
    // These values have no tags, so the reads below must keep this order. FE FF is -2 when signed
    // and 65534 when unsigned, and a bool byte of 2 counts as true.
    const std::string bytes = "\xFE\xFF\xFE\xFF"s + Bytes(-1) + Bytes(std::int64_t{-3}) + Bytes(~std::uint64_t{}) +
                              Bytes(0.1) + "\x02\0"s + Bytes(99) + Counted(Id(5));
    std::tuple<std::int16_t, std::uint16_t, std::uint32_t, std::int64_t, std::uint64_t, double, Kind> values;
    std::vector<bool> flags;
    // ActorId is preset to show that ReadStruct replaces the record: the bytes bring just an ID,
    // and ActorId ends as 0.
    main::Npc nested{.ActorId = 8};

    TableReader reader(bytes);
    reader.ReadInt16(std::get<0>(values));
    reader.ReadUInt16(std::get<1>(values));
    reader.ReadUInt32(std::get<2>(values));
    reader.ReadInt64(std::get<3>(values));
    reader.ReadUInt64(std::get<4>(values));
    reader.ReadDouble(std::get<5>(values));
    reader.ReadBool(flags);
    reader.ReadBool(flags);
    reader.ReadEnum(std::get<6>(values));
    reader.ReadStruct(nested);

    EXPECT_EQ(values, decltype(values)(-2, 65534, 4294967295u, -3, ~std::uint64_t{}, 0.1, Kind{99}));
    EXPECT_THAT(flags, ElementsAre(true, false));
    EXPECT_EQ(nested.NpcId, 5);
    EXPECT_EQ(nested.ActorId, 0);
}
