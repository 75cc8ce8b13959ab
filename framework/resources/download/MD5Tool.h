#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

namespace Engine {
class Value;
}

namespace LumoFramework {

/// Digests as bundle manifests spell them: MD5 in small hex digits, where a byte below 16 takes *one digit only*.
/// The length therefore varies, and published manifests rely on that.
class MD5Tool {
public:
    static std::string GetMD5(std::string_view data);
    /// Empty when there is no file. Throws `std::system_error` for one that can't be read.
    static std::string GetFileMD5(const std::filesystem::path& filePath);
    /// `report` gets the message of a file that vanished just before it was opened.
    static std::string GetFileMD5(const std::filesystem::path& filePath, void (*report)(const char* message));

    /// Of the value's text form; for none an error line and the empty text.
    static std::string GetObjectMD5(const Engine::Value& obj);
    /// The digest's four little-endian words, joined by exclusive or.
    static std::int32_t ToHash(std::string_view content);
    static std::int32_t GetStringToHash(std::string_view content) { return ToHash(content); }
};

} // namespace LumoFramework
