/*
 * Starts a program with a filter for the running test, hands it an enlarged environment, and waits
 * for it to end.
 */
#include "tests/app/SecondProcess.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

int RunThisTestAgain(std::vector<std::string> settings, const std::filesystem::path& program) {
    const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
    // Resolves the default link to a real path, since in the new process "/proc/self/exe" would
    // mean that process.
    std::string name = std::filesystem::canonical(program), brief = "--gtest_brief=1";
    std::string filter = fmt::format("--gtest_filter={0}.{1}", test.test_suite_name(), test.name());
    char* const arguments[] = {name.data(), filter.data(), brief.data(), nullptr};

    std::vector<char*> environment;
    // Pointers into `settings`, which lives until the return. They come before the inherited
    // entries, so a usual lookup finds them first.
    for (std::string& setting : settings)
        environment.push_back(setting.data());
    for (char** inherited = environ; *inherited; ++inherited)
        environment.push_back(*inherited);
    environment.push_back(nullptr);

    // Empties the buffers so that earlier output comes before the child's.
    std::fflush(nullptr);
    pid_t child = 0;
    // posix_spawn returns its error instead of setting errno.
    if (const int error = posix_spawn(&child, name.c_str(), nullptr, nullptr, arguments, environment.data()))
        throw std::system_error(error, std::generic_category(), name);
    int status = 0;
    if (waitpid(child, &status, 0) != child)
        throw std::system_error(errno, std::generic_category(), name);
    return status;
}
