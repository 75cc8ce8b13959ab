/*
 * Pins down how a bundle manifest is written, parsed, validated and compared, and how the digest
 * and file helpers behave on good and failing input. Manifests are built in memory and then go
 * through a temporary folder or a string stream. Expected texts are compared character by
 * character.
 */
#include "engine/core/Files.h"
#include "framework/resources/download/FileUtils.h"
#include "framework/resources/download/MD5Tool.h"
#include "framework/resources/download/ResourcesManifest.h"
#include "framework/util/LoggerHelper.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempFolder.h"

#include <gmock/gmock.h>

#include <sstream>

using namespace LumoFramework;
using Engine::ReadFile;
using Engine::WriteFile;
using testing::ElementsAre;
namespace fs = std::filesystem;

namespace {

ResourcesManifest Manifest(int version, const std::vector<AssetBundleInfo>& bundles) {
    ResourcesManifest manifest(version);
    for (const AssetBundleInfo& bundle : bundles)
        manifest.AddBundle(bundle);
    return manifest;
}

TEST(ResourcesManifest, IsSavedInItsExactFormAndReadBack) {
    const TempFolder folder;
    // The first size needs more than 32 bits. AddBundle keeps the first of two equal names, so the
    // second z is missing from the saved text.
    const ResourcesManifest saved = Manifest(7, {{"z", "ff", 5'000'000'000}, {"a", "1", 0}, {"z", "second", 1}});
    saved.Save(folder / "info");
    EXPECT_EQ(ReadFile(folder / "info"), "ManifestVersion:7\nAssetBundleInfos:\n"
                                         "  Info_0\n    Name: z\n    Hash: ff\n    Size: 5000000000\n"
                                         "  Info_1\n    Name: a\n    Hash: 1\n    Size: 0\n");
    ResourcesManifest loaded;
    loaded.Load(folder / "info");
    EXPECT_EQ(loaded.Version(), 7);
    EXPECT_EQ(loaded.ListBundles(), saved.ListBundles());

    loaded.RemoveBundle("z");
    EXPECT_EQ(loaded.GetBundle("z"), nullptr);
    EXPECT_EQ(loaded.GetBundle("a")->Hash, "1");
    WriteFile(folder / "empty", "");
    // By path an empty file is an error, while an empty stream is accepted below. Save does not
    // create missing folders.
    EXPECT_ANY_THROW(loaded.Load(folder / "empty"));
    EXPECT_ANY_THROW(loaded.Load(folder / "missing"));
    EXPECT_ANY_THROW(loaded.Save(folder / "missing/info"));
}

// Keys are skipped by length, not compared: 16 characters before the version, 10 before a name,
// hash or size. In the second case 16 dots follow the byte order mark and " +12 " gives 12; later
// 0123456789a gives the name a. The hash there is empty and the size -1.
TEST(ResourcesManifest, IsReadByPositionAndKeepsWhatCameBeforeAFault) {
    const std::string head = "ManifestVersion:3\n\n";
    const std::string entry = "x\n    Name: a\n    Hash: h\n    Size: 1\n";
    // The version is set before the entries, and an entry is stored once its size is read, so a
    // stays when b is cut off. A blank line in place of an entry's first line ends the reading
    // without an error. The two large numbers are one above the 32-bit and 64-bit signed ranges.
    const struct {
        std::string Text;
        bool Throws;
        int Version;
        std::size_t Entries;
    } cases[] = {
        {"", false, -1, 0},
        {"\xEF\xBB\xBF................ +12 \r\nanything\rx\r\n0123456789a\r0123456789\n0123456789 -1", false, 12, 1},
        {head + entry + entry, false, 3, 1},
        {head + "\n" + entry, false, 3, 0},
        {"ManifestVersion", true, -1, 0},
        {"ManifestVersion:2147483648\n", true, -1, 0},
        {"ManifestVersion:1.5\n", true, -1, 0},
        {head + entry + "x\n    Name: b\n", true, 3, 1},
        {head + entry + "x\n    Name: b\nshort\n    Size: 1\n", true, 3, 1},
        {head + "x\n    Name: b\n    Hash: h\n    Size: 9223372036854775808\n", true, 3, 0},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.Text);
        const LogCapture log;
        ResourcesManifest manifest;
        std::istringstream stream(expected.Text);
        EXPECT_EQ(!LoggerHelper::Guard([&] { manifest.Load(&stream); }), expected.Throws);
        EXPECT_EQ(manifest.Version(), expected.Version);
        EXPECT_EQ(manifest.ListBundles().size(), expected.Entries);
    }
}

TEST(ResourcesManifest, OnlyPlainBundleNamesAndSizesFromZeroAreValid) {
    EXPECT_NO_THROW(Manifest(1, {{"Android", "", 0}, {"lua_ui.motor3d", "", 1}}).Validate());
    EXPECT_ANY_THROW(Manifest(1, {{"a.motor3d", "", -1}}).Validate());
    // The length of 16 keeps the NUL and the 8 characters after it; a plain literal would end at
    // Batting.
    for (const std::string& name :
         std::vector<std::string>{"", "..", "../a.motor3d", "/a.motor3d", "a\\b.motor3d", "Batting", "AssetbundleInfo",
                                  std::string("Batting\0.motor3d", 16)})
        EXPECT_ANY_THROW(Manifest(1, {{name, "", 1}}).Validate()) << name;
}

TEST(ResourcesManifest, DiffersFromAnOlderOneByDigestAlone) {
    const ResourcesManifest old = Manifest(1, {{"dropped", "d", 1}, {"changed", "ab", 2}, {"resized", "r", 4}});
    ResourcesManifest newer = Manifest(2, {{"new", "n", 10}, {"resized", "r", 20}, {"changed", "AB", 40}});
    // new gives 10 and changed gives 40. resized has the same digest, so its new size does not
    // count, while ab and AB already differ by case.
    EXPECT_EQ(newer.CompareDifference(old), 50);
    // With equal versions the result is 0 despite the three missing bundles, and the lists and
    // total of the first comparison stay.
    EXPECT_EQ(newer.CompareDifference(ResourcesManifest(2)), 0);
    EXPECT_THAT(newer.UpdateFiles(), ElementsAre("new", "changed"));
    EXPECT_THAT(newer.RemoveFiles(), ElementsAre("changed", "dropped"));
    EXPECT_EQ(newer.TotalDiffSize, 50);
}

TEST(MD5Tool, DropsTheLeadingZeroOfEveryByte) {
    const TempFolder folder;
    const std::string large(200'001, 'x');
    WriteFile(folder / "empty", "");
    WriteFile(folder / "large", large);
    // The digest begins with the bytes 90 01 50, written here as 90150, so it has 31 characters
    // instead of 32.
    EXPECT_EQ(MD5Tool::GetMD5("abc"), "90150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(MD5Tool::GetFileMD5(folder / "empty"), "d41d8cd98f0b24e980998ecf8427e");
    EXPECT_EQ(FileUtils::GetFileMD5(folder / "large"), MD5Tool::GetMD5(large));
    EXPECT_EQ(MD5Tool::GetFileMD5(folder / "missing"), "");
    EXPECT_EQ(MD5Tool::GetFileMD5(folder.Path()), "");
}

TEST(FileUtils, MovesByCopyingAndSwallowsFailures) {
    const TempFolder folder;
    LogCapture log;
    FileUtils::MoveFile(folder / "missing", folder / "to", true);
    EXPECT_FALSE(log.Has(""));

    FileUtils::CreateFile(folder / "from", "new");
    FileUtils::CreateFile(folder / "deep/to", "old");
    // These two moves log one error between them and do not throw. The source keeps its text,
    // which the next move needs.
    FileUtils::MoveFile(folder / "from", folder / "from", true);
    FileUtils::MoveFile(folder / "from", folder / "deep/to", false);
    EXPECT_EQ(log.Errors().size(), 1u);
    EXPECT_EQ(ReadFile(folder / "deep/to"), "old");
    FileUtils::MoveFile(folder / "from", folder / "deep/to", true);
    EXPECT_EQ(ReadFile(folder / "deep/to"), "new");
    EXPECT_FALSE(fs::exists(folder / "from"));

    FileUtils::CopyDirectory(folder / "deep", folder / "copy/of", false);
    EXPECT_EQ(ReadFile(folder / "copy/of/to"), "new");
    // Unlike MoveFile, this lets the failure out once the target exists.
    EXPECT_ANY_THROW(FileUtils::CopyDirectory(folder / "deep", folder / "copy/of", false));
}

TEST(FileUtils, ReadsLinesAndLogsPastTheSwitch) {
    const TempFolder folder;
    LogCapture log;
    LoggerHelper::Init(false);
    const std::string missing = folder / "missing";
    EXPECT_TRUE(FileUtils::CreateTextFile(folder / "text", "a\r\n\nb\n"));
    EXPECT_EQ(FileUtils::LoadTextFileByPath(folder / "text"), "ab");
    EXPECT_THAT(*FileUtils::LoadTextFileLineByPath(folder / "text"), ElementsAre("a", "", "b"));
    EXPECT_FALSE(FileUtils::LoadByteFileByPath(missing));
    // Deleting a missing file counts as success. Both messages are logged although Init was given
    // false.
    EXPECT_TRUE(FileUtils::DeleteFile(missing));
    EXPECT_THAT(log.Lines(Engine::LogLevel::Info),
                ElementsAre("path dont exists ! : " + missing, "File Delete: " + missing));

    EXPECT_FALSE(FileUtils::CreateFile("", "x"));
    EXPECT_FALSE(FileUtils::CreateFile(folder / "text/below", "x"));
    EXPECT_THAT(log.Errors(),
                ElementsAre(testing::StartsWith("File written fail: " + (folder / "text/below").string() + "  ---:")));
}

} // namespace
