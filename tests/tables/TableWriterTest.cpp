/*
 * Checks the way from tab-separated text to table bytes, and the messages for text that is
 * refused. Expected bytes are built with the same helpers as in the reader's tests, so both sides
 * are held to one layout.
 */
#include "tables/format/TableWriter.h"
#include "tables/records/TableSource.h"
#include "tests/support/TempFolder.h"
#include "tests/tables/TableBytes.h"

#include <gmock/gmock.h>

#include <fstream>

using tabtoy::TableSourceError;
using testing::EndsWith;
using testing::StartsWith;
using testing::ThrowsMessage;

TEST(TableWriter, WritesTheCellsInColumnOrder) {
    // The source puts NewBullet first, but items come out by column number: 0, 1, 11, 16. The byte
    // order mark, the # line and the blank line add no row, and an empty or absent cell writes no
    // item. A bar splits list cells, while the plain text "a|b\\n" keeps it.
    const std::string bytes = CompileTable("SkillBulletCommon", "\uFEFF# shells\r\n"
                                                                "NewBullet\tID\tBulletRes\tPosOffset\r\n"
                                                                "7&0|8&250\t-1\ta|b\\n\t0|0.5\r\n"
                                                                "\r\n"
                                                                "\t2");
    const std::string offset = Bytes(0x6B000B) + Bytes(0.0f) + Bytes(0x6B000B) + Bytes(0.5f);
    const std::string children = TextItem(0x6C0010, "7&0") + TextItem(0x6C0010, "8&250");
    EXPECT_EQ(bytes, Header() + Section("SkillBulletCommon",
                                        {Id(-1) + TextItem(0x80001, "a|b\\n") + offset + children, Id(2)}));
}

TEST(TableWriter, RefusesWhatDoesNotFitAndSaysWhere) {
    // Row numbers count the header and blank lines, which puts "1.5" in row 4. 2147483648 is one
    // above the largest 32-bit int, and 1e39 exceeds a float. A cell without a header is named by
    // its position.
    const std::pair<const char*, const char*> cases[] = {
        {"ID\n1\n\n1.5", "Actor, row 4, column ID: \"1.5\" is not a whole number"},
        {"ID\n2147483648", "Actor, row 2, column ID: "},
        {"ID\tCommonAtk\n1\t2||3", "Actor, row 2, column CommonAtk: "},
        {"ID\tRepel\n1\t1,5", "Actor, row 2, column Repel: "},
        {"ID\tRepel\n1\t1e39", "Actor, row 2, column Repel: "},
        {"ID\tRepel\n1\tnan", "Actor, row 2, column Repel: "},
        {"ID\tModelPath\n1\t\xFF", "Actor, row 2, column ModelPath: "},
        {"ID\n1\t2", "Actor, row 2, column 2: "},
        {"ID\tradius", "Actor, row 1, column radius: "},
        {"ID\tID", "Actor, row 1, column ID: named twice"},
        {"Radius", "Actor, row 1, column ID: missing"},
        {"# nothing", "Actor: no header row"},
    };
    for (const auto& refused : cases)
        EXPECT_THAT([&] { CompileTable("Actor", refused.first); },
                    ThrowsMessage<TableSourceError>(StartsWith(refused.second)));
}

TEST(TableWriter, AFileNamesItsTable) {
    const TempFolder folder;
    // The temporary stream closes at the end of the statement, so the text is on disk before it is
    // compiled.
    std::ofstream(folder / "Sound.tsv") << "ID\n3\n";
    std::ofstream(folder / "Noise.tsv") << "ID\n3\n";

    EXPECT_EQ(CompileTableFile(folder / "Sound.tsv"), Header() + Section("Sound", {Id(3)}));
    // The message begins with the folder's changing path, so its end is compared.
    EXPECT_THAT([&] { CompileTableFile(folder / "Noise.tsv"); },
                ThrowsMessage<TableSourceError>(EndsWith("Noise.tsv: there is no table \"Noise\"")));
    EXPECT_THAT([&] { CompileTableFile(folder / "Item.tsv"); },
                ThrowsMessage<TableSourceError>(EndsWith("Item.tsv: can't be read")));
}
