/*
 * Computes MD5 digests with OpenSSL, for data in memory and for files, and gives them as text or
 * as a folded integer. Both ways feed a `Hasher`, in one piece or in many, and finish it once. A
 * refusal by the library becomes an exception, so callers never get a half-made digest.
 */
#include "framework/resources/download/MD5Tool.h"

#include "engine/core/Log.h"
#include "engine/core/Value.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <array>
#include <cstdio>

namespace LumoFramework {

namespace {

using Digest = std::array<unsigned char, 16>;

// Good for one digest: after `Finish` the context takes no more data.
class Hasher {
public:
    Hasher() { Require(m_Context && EVP_DigestInit_ex(m_Context.get(), EVP_md5(), nullptr)); }

    Hasher& Add(std::string_view data) {
        Require(EVP_DigestUpdate(m_Context.get(), data.data(), data.size()));
        return *this;
    }

    Digest Finish() {
        Digest digest{};
        Require(EVP_DigestFinal_ex(m_Context.get(), digest.data(), nullptr));
        return digest;
    }

private:
    static void Require(bool succeeded) {
        if (!succeeded)
            throw std::runtime_error("MD5 is not available");
    }

    std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> m_Context{EVP_MD_CTX_new(), EVP_MD_CTX_free};
};

std::string TextOf(const Digest& digest) {
    // There is no padding: the bytes 0x0a and 0xbc become "abc", not "0abc".
    return fmt::format("{0:x}", fmt::join(digest, ""));
}

} // namespace

std::string MD5Tool::GetMD5(std::string_view data) {
    return TextOf(Hasher().Add(data).Finish());
}

std::string MD5Tool::GetFileMD5(const std::filesystem::path& filePath) {
    return GetFileMD5(filePath, [](const char* message) { Engine::Log::Info(message); });
}

std::string MD5Tool::GetFileMD5(const std::filesystem::path& filePath, void (*report)(const char*)) {
    if (std::error_code error; !std::filesystem::is_regular_file(filePath, error))
        return {};
    const auto lastError = [&] {
        // `errno` is taken first, since building the message could change it.
        const int code = errno;
        return std::system_error(code, std::generic_category(), "Can't read " + filePath.string());
    };
    const auto close = [](std::FILE* file) { std::fclose(file); };
    const std::unique_ptr<std::FILE, decltype(close)> file(std::fopen(filePath.c_str(), "rb"));
    if (!file) {
        // ENOENT here means that the file vanished after the check above, which counts as missing;
        // other errors throw.
        if (errno != ENOENT)
            throw lastError();
        report(lastError().what());
        return {};
    }

    Hasher hasher;
    std::array<char, 64 * 1024> piece;
    while (const std::size_t size = std::fread(piece.data(), 1, piece.size(), file.get()))
        hasher.Add({piece.data(), size});
    // `fread` answers 0 both at the end and on an error. Without this check, a broken read would
    // pass as the digest of a shorter file.
    if (std::ferror(file.get()))
        throw lastError();
    return TextOf(hasher.Finish());
}

std::string MD5Tool::GetObjectMD5(const Engine::Value& obj) {
    if (obj.IsNone()) {
        Engine::Log::Error("obj is Null !");
        return {};
    }
    return GetMD5(obj.ToString());
}

std::int32_t MD5Tool::ToHash(std::string_view content) {
    const Digest digest = Hasher().Add(content).Finish();
    std::uint32_t folded = 0;
    for (std::size_t i = 0; i < digest.size(); ++i)
        folded ^= std::uint32_t{digest[i]} << (i % 4 * 8);
    return static_cast<std::int32_t>(folded);
}

} // namespace LumoFramework
