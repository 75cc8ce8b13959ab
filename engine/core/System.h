#pragma once

#include <filesystem>
#include <functional>
#include <string>

/// The machine that the program runs on.
namespace Engine::System {

/// Where the game keeps its own files: "tarn" in the user's data folder, unless set. It exists.
const std::filesystem::path& PersistentFolder();
void SetPersistentFolder(const std::filesystem::path& folder);
/// The program's read-only files: "data" beside the folder of its executable, unless set.
const std::filesystem::path& DataFolder();
void SetDataFolder(const std::filesystem::path& folder);
/// The bundles that are built into the program: "streaming" in the data folder.
std::filesystem::path StreamingFolder();

/// The user's language as a locale name without its encoding: "en_US", "zh_CN"; "en" when none is set.
std::string Language();
std::string DeviceName();
/// The operating system and its version.
std::string SystemText();
/// The time zone's short name: "CET".
std::string TimeZone();
/// The name by which stores know the program.
inline constexpr std::string_view AppIdentifier = "com.orvanta.tarn";

/// Whether the caller runs on the thread that began the program.
bool IsMainThread();

/// Hands the address to the opener; without one (no window) it is only logged.
void OpenUrl(const std::string& url);
void SetUrlOpener(std::function<void(const std::string& url)> opener);

/// Asks the program to end after this frame.
void Quit();
bool IsQuitRequested();

} // namespace Engine::System
