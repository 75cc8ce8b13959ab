/*
 * Checks that preferences outlast restarts, damage, a full disk and a kill. Reload() plays the
 * restart: it drops what is in memory, unsaved changes included, and the next getter reads the
 * files again, repairing them if needed. Getters after it therefore show what really reached the
 * disk.
 */
#include "engine/prefs/Preferences.h"
#include "engine/core/Files.h"
#include "engine/core/Loop.h"
#include "engine/core/System.h"
#include "engine/prefs/PreferencesFile.h"
#include "tests/support/LogCapture.h"

#include <gmock/gmock.h>

#include <csignal>
#include <sys/resource.h>
#include <sys/wait.h>
#include <thread>

using namespace Engine;
using namespace Engine::Preferences;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::filesystem::path File(const std::string& ending = {}) {
    return System::PersistentFolder() / ("preferences" + ending);
}

// Limits files to 10 bytes while the work runs. Ignoring SIGXFSZ turns a longer write into an
// error instead of the end of the process, and keeping the hard limit allows the soft one to be
// raised again. The work must return normally, since the limit is restored only after it.
template <class Work>
void OnAFullDisk(Work work) {
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit full{10, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    work();
    setrlimit(RLIMIT_FSIZE, &usual);
}

TEST(Preferences, WhatWasSavedComesBackExactlyAndOnlyAsItsKind) {
    // The length is given because the text holds a zero byte, at which it would otherwise end
    // after four characters.
    const std::string odd("3:a\n\0\xff b", 8);
    SetInt("int", INT32_MIN);
    SetFloat("float", 0.1f);
    SetString(odd, odd);
    SetString("", "");
    SetInt("deleted", 1);
    DeleteKey("deleted");
    EXPECT_TRUE(Save());
    SetInt("unsaved", 1);
    Reload();

    EXPECT_EQ(GetInt("int"), INT32_MIN);
    EXPECT_EQ(GetFloat("float"), 0.1f);
    EXPECT_EQ(GetString(odd), odd);
    EXPECT_EQ(GetString("int", "fallback"), "fallback");
    EXPECT_TRUE(HasKey(""));
    EXPECT_FALSE(HasKey("deleted") || HasKey("unsaved"));
}

TEST(Preferences, ChangesAreSavedByThemselvesAfterAWhile) {
    SetInt("coins", 5);
    // One second is too soon for the automatic save; the second frame brings it to two, and the
    // file appears.
    Loop::Frames(1, 1);
    EXPECT_FALSE(exists(File()));
    Loop::Frames(1, 1);
    Reload();
    EXPECT_EQ(GetInt("coins"), 5);

    SetInt("coins", 6);
    Loop::Frames(1, 0);
    Reload();
    EXPECT_EQ(GetInt("coins"), 6) << "a minimised window's frame";

    remove(File());
    SetInt("coins", 6);
    Save();
    EXPECT_FALSE(exists(File())) << "the same value is no change";
}

TEST(Preferences, ARegularExitSaves) {
    // The exit happens in a child process, so this process never set the value and can only get it
    // from the file.
    EXPECT_EXIT((SetInt("coins", 5), std::exit(0)), testing::ExitedWithCode(0), "");
    EXPECT_EQ(GetInt("coins"), 5);
}

TEST(Preferences, EveryCutAndEveryChangedByteIsNoticed) {
    const std::string bytes = Encode({{"a", 1}, {"b", 2.5f}, {"c", "text"}});
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        std::string changed = bytes;
        // Flips the lowest bit of each byte in turn, and also tries each shorter beginning, the
        // empty one included.
        changed[i] ^= 1;
        EXPECT_FALSE(Decode(changed)) << i;
        EXPECT_FALSE(Decode(bytes.substr(0, i))) << i;
    }
}

TEST(Preferences, ADamagedFileIsSetAsideAndItsCopyTakesItsPlace) {
    const LogCapture log;
    SetInt("coins", 5);
    Save();
    WriteFile(File(), "rubbish");
    // The second restart must find a repaired file, which is why just one error is expected in the
    // log.
    for (int restart = 0; restart < 2; ++restart) {
        Reload();
        EXPECT_EQ(GetInt("coins"), 5);
    }
    EXPECT_EQ(ReadFile(File(".damaged")), "rubbish");
    EXPECT_THAT(log.Errors(), ElementsAre(HasSubstr(File().string())));

    WriteFile(File(), "");
    WriteFile(File(".copy"), "");
    Reload();
    EXPECT_FALSE(HasKey("coins"));
}

TEST(Preferences, AFullDiskKeepsTheOldFileAndTheChangesForTheNextTry) {
    const LogCapture log;
    SetInt("coins", 5);
    Save();
    const std::string before = ReadFile(File());

    SetInt("coins", 6);
    bool saved = true;
    // The failed save must leave the old bytes in place and 6 in memory, so that the next Save()
    // can write it.
    OnAFullDisk([&] { saved = Save(); });

    EXPECT_FALSE(saved);
    EXPECT_THAT(log.Errors(), ElementsAre(HasSubstr(File().string())));
    EXPECT_EQ(ReadFile(File()), before);
    EXPECT_TRUE(Save());
    Reload();
    EXPECT_EQ(GetInt("coins"), 6);
}

TEST(Preferences, ARepairThatFailsIsMadeAgainInTheNextRun) {
    const LogCapture log;
    SetInt("coins", 5);
    Save();
    WriteFile(File(), "rubbish");
    Reload();
    // The getter starts the repair, which can't be written under the limit; the copy must survive
    // that for the next attempt.
    OnAFullDisk([] { GetInt("coins"); });
    Reload();
    EXPECT_EQ(GetInt("coins"), 5);
}

TEST(Preferences, AKillAtAnyMomentLeavesAWholeState) {
    const LogCapture log;
    for (int round = 1; round <= 10; ++round) {
        const pid_t writer = fork();
        ASSERT_GE(writer, 0);
        // Only the child enters this loop, and it stays there until killed. The long text between
        // the two numbers makes a half-written state likely to show as a difference between them.
        for (int i = 0; writer == 0; ++i) {
            SetInt("first", i);
            SetString("bulk", std::string(100000, 'x'));
            SetInt("last", i);
            Save();
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(3 * round));
        kill(writer, SIGKILL);
        // Waiting for the child's end ensures that it writes nothing more while the files are
        // read.
        waitpid(writer, nullptr, 0);
        Reload();
        EXPECT_EQ(GetInt("first"), GetInt("last"));
    }
    EXPECT_THAT(log.Errors(), ElementsAre());
}

} // namespace
