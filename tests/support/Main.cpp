// The scene, the injector and the other singletons live as long as the process, so every test gets a process of its
// own, with an empty persistent folder. CTest starts them one by one; started by hand, the program does that itself.

#include "engine/core/Assert.h"
#include "engine/core/CoreTypes.h"
#include "engine/core/CrashStack.h"
#include "engine/core/Random.h"
#include "engine/core/System.h"
#include "engine/prefs/Preferences.h"
#include "engine/scene/SceneTypes.h"
#include "tests/support/TempFolder.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <ranges>

#include <fnmatch.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

int RunHere() {
    const TempFolder persistent;
    Engine::System::SetPersistentFolder(persistent.Path());
    Engine::RegisterCoreTypes();
    Engine::RegisterSceneTypes();
    Engine::Random::MakeRepeatable(std::mt19937::default_seed);
    const int result = RUN_ALL_TESTS();
    Engine::Preferences::Reload(); // nothing may be written into the folder while it goes, or afterwards
    const std::vector<std::string> failures = Engine::FailedAssertions();
    for (const std::string& failure : failures) // a test that captures the log has hidden them
        fmt::print("{0}\n", failure);
    return failures.empty() ? result : 1;
}

/// GoogleTest's own printer, even a brief one, also tells of every test that has passed.
struct FailurePrinter : testing::EmptyTestEventListener {
    void OnTestPartResult(const testing::TestPartResult& result) override {
        if (result.failed())
            fmt::print("{0}:{1}: {2}\n", result.file_name() ? result.file_name() : "?", result.line_number(),
                       result.message());
    }
};

bool PassesInChild(const std::string& name) {
    std::fflush(nullptr);
    const pid_t child = fork();
    if (child == 0) {
        GTEST_FLAG_SET(filter, name);
        testing::TestEventListeners& listeners = testing::UnitTest::GetInstance()->listeners();
        delete listeners.Release(listeners.default_result_printer());
        listeners.Append(new FailurePrinter);
        std::exit(RunHere());
    }
    int status = 0;
    return waitpid(child, &status, 0) == child && WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

/// Whether a filter of GoogleTest's names it: patterns with ":" between them, and behind a "-" those to leave out.
bool Selects(const std::string& filter, const std::string& name) {
    const auto fitsAny = [&](const std::string& patterns) {
        return std::ranges::any_of(patterns | std::views::split(':'), [&](auto part) {
            return fnmatch(std::string(part.begin(), part.end()).c_str(), name.c_str(), 0) == 0;
        });
    };
    const std::size_t dash = filter.find('-');
    return (dash == 0 || fitsAny(filter.substr(0, dash))) &&
           (dash == std::string::npos || !fitsAny(filter.substr(dash + 1)));
}

std::vector<std::string> TestsMatching(const std::string& filter) {
    std::vector<std::string> names;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    for (int s = 0; s < all.total_test_suite_count(); ++s) {
        const testing::TestSuite& suite = *all.GetTestSuite(s);
        for (int t = 0; t < suite.total_test_count(); ++t) {
            std::string name = fmt::format("{0}.{1}", suite.name(), suite.GetTestInfo(t)->name());
            if (Selects(filter, name))
                names.push_back(std::move(name));
        }
    }
    return names;
}

} // namespace

int main(int argc, char** argv) {
    Engine::PrintStackOnCrash();
    GTEST_FLAG_SET(brief, true);
    testing::InitGoogleTest(&argc, argv);
    const std::vector<std::string> names = TestsMatching(GTEST_FLAG_GET(filter));
    if (names.size() <= 1 || GTEST_FLAG_GET(list_tests))
        return RunHere();

    std::size_t failed = 0;
    for (const std::string& name : names) {
        if (PassesInChild(name))
            continue;
        ++failed;
        fmt::print("FAILED: {0}\n", name);
    }
    fmt::print("{0} passed, {1} failed\n", names.size() - failed, failed);
    return failed == 0 ? 0 : 1;
}
