#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

namespace Engine {
class Value;
}

namespace LumoFramework {

/// Makes the digest texts of the bundle manifests: the MD5 digest in lower-case hexadecimal, every byte *without its
/// leading zero*, so 16 to 32 characters. Published manifests rely on that form.
class MD5Tool {
public:
    static std::string GetMD5(std::string_view data);
    /// Empty when there is no file. Throws `std::system_error` for one that can't be read.
    static std::string GetFileMD5(const std::filesystem::path& filePath);
    /// The same; `report` gets the message of a file that vanished just before it was opened.
    static std::string GetFileMD5(const std::filesystem::path& filePath, void (*report)(const char* message));

    /// Of the value's text form; for none an error line and the empty text.
    static std::string GetObjectMD5(const Engine::Value& obj);
    /// The digest's four little-endian words, joined by exclusive or.
    static std::int32_t ToHash(std::string_view content);
    static std::int32_t GetStringToHash(std::string_view content) { return ToHash(content); }
};

} // namespace LumoFramework
