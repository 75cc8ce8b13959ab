#pragma once

#include <filesystem>
#include <string>

namespace Engine {

/// The whole file. Throws `std::system_error`, naming the file.
std::string ReadFile(const std::filesystem::path& file);

/// Replaces the file, so that a crash or a full disk leaves either the old content or the new; creates its folder.
/// Throws `std::system_error`, naming the file.
void WriteFile(const std::filesystem::path& file, std::string_view bytes);
/// Like `WriteFile`; nobody but the file's owner may read it, at any moment.
void WritePrivateFile(const std::filesystem::path& file, std::string_view bytes);

} // namespace Engine
