/*
 * Reads whole files into strings and replaces whole files by way of a neighbour: the bytes go to
 * "<name>.new", are forced to disk, and only then take the file's name. Both writing functions
 * share `Replace` and differ only in the permissions they pass. Failed system calls become
 * exceptions built from `errno`.
 */
#include "engine/core/Files.h"

#include <cstdio>
#include <fcntl.h>
#include <memory>
#include <unistd.h>

namespace Engine {

namespace fs = std::filesystem;

namespace {

// Permissions, before the process's mask.
constexpr mode_t Everybody = 0666;
constexpr mode_t OwnerOnly = 0600;

struct CloseFile {
    void operator()(std::FILE* file) const { std::fclose(file); }
};
using File = std::unique_ptr<std::FILE, CloseFile>;

std::system_error LastError(std::string_view what, const fs::path& file) {
    return {errno, std::generic_category(), std::string(what) + file.string()};
}

void Replace(const fs::path& file, std::string_view bytes, mode_t permissions) {
    if (file.has_parent_path())
        fs::create_directories(file.parent_path());
    // The neighbour lies in the same folder, hence on the same file system, where `rename` can
    // swap it in as one step.
    const fs::path beside = file.string() + ".new";
    if (permissions == OwnerOnly)
        unlink(beside.c_str()); // what a crash has left there would keep its permissions
    const int descriptor = open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, permissions);
    const File stream(descriptor < 0 ? nullptr : fdopen(descriptor, "wb"));
    // Written as one item, so a partial write counts as 0; no bytes would also give 0, hence the
    // separate test. `fflush` must precede `fsync`, which sees only what has left the stream's
    // buffer.
    const bool written = stream && (bytes.empty() || std::fwrite(bytes.data(), bytes.size(), 1, stream.get()) == 1) &&
                         std::fflush(stream.get()) == 0 && fsync(descriptor) == 0;
    if (written && std::rename(beside.c_str(), file.c_str()) == 0)
        return;
    // Taken before the clean-up, since `remove` may change `errno`.
    const std::system_error error = LastError("Can't write ", file);
    std::remove(beside.c_str());
    throw error;
}

} // namespace

std::string ReadFile(const fs::path& file) {
    const File stream(std::fopen(file.c_str(), "rb"));
    if (!stream)
        throw LastError("Can't read ", file);
    std::string bytes(fs::file_size(file), '\0');
    // The file may have shrunk since its size was asked; the string keeps just the bytes read.
    bytes.resize(std::fread(bytes.data(), 1, bytes.size(), stream.get()));
    if (std::ferror(stream.get()))
        throw LastError("Can't read ", file);
    return bytes;
}

void WriteFile(const fs::path& file, std::string_view bytes) {
    Replace(file, bytes, Everybody);
}

void WritePrivateFile(const fs::path& file, std::string_view bytes) {
    Replace(file, bytes, OwnerOnly);
}

} // namespace Engine
