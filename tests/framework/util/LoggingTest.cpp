/*
 * Exercises logging from both ends: LoggerHelper's calls are caught by a LogCapture and compared
 * level by level, and LogFileWriter's lines are read back from the persistent folder. The file
 * tests count on that folder holding no other files when they start.
 */
#include "engine/core/Files.h"
#include "engine/core/Object.h"
#include "engine/core/System.h"
#include "framework/util/LogFileWriter.h"
#include "framework/util/LoggerHelper.h"
#include "framework/util/PathUtils.h"
#include "tests/support/LogCapture.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;
using testing::MatchesRegex;

namespace {

TEST(LoggerHelper, OnlyLogHasTheTimeAndTheSwitchSilencesAll) {
    const LogCapture log;
    const Object concerned;
    // One capture spans both passes, so the single set of lines expected below also shows that the
    // pass with false added nothing.
    for (const bool on : {true, false}) {
        LoggerHelper::Init(on);
        LoggerHelper::Log("plain {0}");
        LoggerHelper::LogFormat("{1} {0}", 1, "two");
        LoggerHelper::Warning("warning");
        LoggerHelper::WarningFormat(&concerned, "{0}", 3);
        LoggerHelper::Error("error");
        LoggerHelper::ErrorFormat("{0}", 4);
        LoggerHelper::Exception(std::runtime_error("thrown"));
    }
    // Log leaves {0} as it stands, while LogFormat fills places by index, so "{1} {0}" with 1 and
    // "two" gives "two 1".
    EXPECT_THAT(log.Lines(LogLevel::Info),
                ElementsAre(MatchesRegex("[0-2][0-9]:[0-5][0-9]:[0-5][0-9],[0-9]{3} plain [{]0[}]"), "two 1"));
    EXPECT_THAT(log.Lines(LogLevel::Warning), ElementsAre("warning", "3"));
    EXPECT_THAT(log.Errors(), ElementsAre("error", "4", "thrown"));
}

TEST(LogFileWriter, WritersOfOneDayAppendToOneFile) {
    LogFileWriter first, second;
    first.WriteLog("a");
    second.WriteLog("b");
    first.WriteLog("c");
    first.Release();
    first.WriteLog("dropped");

    const auto files = PathUtils::GetDirectoryFilePath(System::PersistentFolder());
    ASSERT_THAT(files, ElementsAre(MatchesRegex(".*/logs/log_[0-9]{8}[.]txt")));
    EXPECT_EQ(ReadFile(files[0]), "a\nb\nc\n");
}

TEST(LogFileWriter, AFileThatCantBeOpenedIsReportedOnce) {
    const LogCapture log;
    // A plain file takes the name of the log folder, so no log file can be made beneath it.
    WriteFile(System::PersistentFolder() / "logs", "in the way");
    LogFileWriter().WriteLog("lost");
    EXPECT_THAT(log.Errors(), ElementsAre(testing::HasSubstr("logs/log_")));
}

} // namespace
