#include "engine/core/CrashStack.h"

#include <csignal>
#include <cstdint>
#include <cstring>
#include <initializer_list>

#include <fmt/core.h>
#include <sys/wait.h>
#include <unistd.h>

#if __has_include(<backtrace.h>) // it comes with GCC; clang serves the fuzzer alone, which reports crashes itself
#include <backtrace.h>

// The crashed thread may hold any lock, that of the heap too, so nothing here allocates. Readable names need memory:
// they are left to a process of their own.
namespace Engine {

namespace {

backtrace_state* symbols = nullptr;

struct Report {
    int Output = STDERR_FILENO;
    int LinesLeft = 50; ///< endless recursion has no end to show

    template <class... Args>
    void Write(fmt::format_string<const Args&...> format, const Args&... args) {
        char line[2000];
        const auto end = fmt::format_to_n(line, sizeof(line), format, args...).out;
        [[maybe_unused]] const auto written = write(Output, line, static_cast<std::size_t>(end - line));
    }
};

void Ignore(void*, const char*, int) {}

void WriteName(void* report, std::uintptr_t, const char* name, std::uintptr_t, std::uintptr_t) {
    static_cast<Report*>(report)->Write("  {0}\n", name ? name : "?");
}

/// Not 0 ends the walk.
int WriteCall(void* data, std::uintptr_t address, const char* file, int line, const char* function) {
    auto& report = *static_cast<Report*>(data);
    if (function && file)
        report.Write("  {0}  {1}:{2}\n", function, file, line);
    else
        backtrace_syminfo(symbols, address, WriteName, Ignore, data);
    return --report.LinesLeft == 0;
}

/// A process that writes what it is sent to the standard error stream, with readable names if it can.
pid_t StartWriter(int& output) {
    int ends[2];
    if (pipe(ends) != 0)
        return -1;
    const pid_t writer = _Fork(); // unlike fork, it takes no locks
    if (writer == 0) {
        dup2(ends[0], STDIN_FILENO);
        dup2(STDERR_FILENO, STDOUT_FILENO);
        close(ends[1]);
        execlp("c++filt", "c++filt", nullptr);
        execlp("cat", "cat", nullptr);
        _exit(1);
    }
    close(ends[0]);
    output = ends[1];
    return writer;
}

void OnCrash(int signal) {
    Report report;
    const pid_t writer = StartWriter(report.Output);
    report.Write("crashed: {0}. The last calls, innermost first:\n", sigdescr_np(signal));
    backtrace_full(symbols, 2, WriteCall, Ignore, &report); // without this function and the system's call of it
    if (writer > 0) {
        close(report.Output);
        waitpid(writer, nullptr, 0);
    }
    std::raise(signal); // which now ends the program
}

} // namespace

void PrintStackOnCrash() {
    symbols = backtrace_create_state(nullptr, /*threaded=*/1, Ignore, nullptr);
    // Of its own, for a crash that has used up the thread's.
    static char stack[1 << 18];
    const stack_t own{.ss_sp = stack, .ss_flags = 0, .ss_size = sizeof(stack)};
    sigaltstack(&own, nullptr);
    for (const int crash : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) {
        struct sigaction action{};
        if (sigaction(crash, nullptr, &action) != 0 || action.sa_handler != SIG_DFL)
            continue;
        action.sa_handler = OnCrash;
        action.sa_flags = static_cast<int>(SA_RESETHAND | SA_ONSTACK);
        sigaction(crash, &action, nullptr);
    }
}

} // namespace Engine

#else
void Engine::PrintStackOnCrash() {}
#endif
