/*
 * Answers questions about the machine and its user from environment variables, `uname`, `/proc`
 * and the C library. The two folders are worked out when first asked for and then kept, unless a
 * setter came before. `Quit` only raises a flag, which has to be polled through `IsQuitRequested`.
 */
#include "engine/core/System.h"

#include "engine/core/Immortal.h"
#include "engine/core/Log.h"

#include <fmt/core.h>

#include <atomic>
#include <ctime>
#include <sys/utsname.h>
#include <unistd.h>

namespace Engine::System {

namespace fs = std::filesystem;

namespace {

struct State {
    fs::path Persistent;
    fs::path Data;
    std::function<void(const std::string&)> Opener;
};

// Atomic, so that any thread may ask for the end. Nothing here lowers it again.
std::atomic<bool> quitRequested;

// An unset variable reads like an empty one, so callers test only for empty.
std::string Environment(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

utsname Machine() {
    // Zeroed first, so that its texts are empty if `uname` fails.
    utsname machine{};
    uname(&machine);
    return machine;
}

} // namespace

const fs::path& PersistentFolder() {
    if (Immortal<State>().Persistent.empty()) {
        const fs::path chosen = Environment("XDG_DATA_HOME");
        SetPersistentFolder((chosen.empty() ? fs::path(Environment("HOME")) / ".local/share" : chosen) / "tarn");
    }
    return Immortal<State>().Persistent;
}

void SetPersistentFolder(const fs::path& folder) {
    Immortal<State>().Persistent = fs::absolute(folder);
    std::error_code error;
    // A failure is only logged: the path stays set, and later writes into it will fail.
    if (fs::create_directories(folder, error); error)
        Log::Error(fmt::format("Can't create the folder {0}: {1}", folder.string(), error.message()));
}

const fs::path& DataFolder() {
    if (Immortal<State>().Data.empty())
        SetDataFolder(fs::read_symlink("/proc/self/exe").parent_path().parent_path() / "data");
    return Immortal<State>().Data;
}

void SetDataFolder(const fs::path& folder) {
    Immortal<State>().Data = fs::absolute(folder);
}

fs::path StreamingFolder() {
    return DataFolder() / "streaming";
}

std::string Language() {
    // The order is that of POSIX: the first variable that yields a name wins. "zh_CN.UTF-8" gives
    // "zh_CN", "de_DE@euro" gives "de_DE", and "C.UTF-8" is cut to "C" and so gives "en".
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const std::string locale = Environment(variable);
        const std::string name = locale.substr(0, locale.find_first_of(".@"));
        if (!name.empty())
            return name == "C" || name == "POSIX" ? "en" : name;
    }
    return "en";
}

std::string DeviceName() {
    return Machine().nodename;
}

std::string SystemText() {
    const utsname machine = Machine();
    return fmt::format("{0} {1} {2}", machine.sysname, machine.release, machine.machine);
}

std::string TimeZone() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    return localtime_r(&now, &local) && local.tm_zone ? local.tm_zone : "UTC";
}

bool IsMainThread() {
    // Nothing here is set at start-up: other sources' statics may ask before ours are made.
    thread_local const bool isMain = getpid() == gettid();
    // On Linux the first thread's id equals the process id. Each thread works this out once.
    return isMain;
}

void OpenUrl(const std::string& url) {
    Log::Info("Opening " + url);
    if (const auto& opener = Immortal<State>().Opener)
        opener(url);
}

void SetUrlOpener(std::function<void(const std::string&)> opener) {
    Immortal<State>().Opener = std::move(opener);
}

void Quit() {
    quitRequested = true;
}

bool IsQuitRequested() {
    return quitRequested;
}

} // namespace Engine::System
