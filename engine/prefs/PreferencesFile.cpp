#include "engine/prefs/PreferencesFile.h"

#include "engine/core/Numbers.h"

#include <fmt/core.h>

namespace Engine::Preferences {

namespace {

constexpr std::string_view Title = "preferences 1\n";
/// By the index of the variant.
constexpr char Kinds[] = "ifs";

/// The 64-bit FNV-1a hash, as a line of fixed length.
class ChecksumLine {
public:
    static constexpr std::size_t Length = 17;

    explicit ChecksumLine(std::string_view bytes) {
        std::uint64_t hash = 0xcbf29ce484222325;
        for (const unsigned char byte : bytes)
            hash = (hash ^ byte) * 0x100000001b3;
        fmt::format_to(m_Text, "{0:016x}\n", hash);
    }

    std::string_view Text() const { return {m_Text, Length}; }

private:
    char m_Text[Length];
};

/// Takes length, ":", bytes and the separator after them off the front of `bytes`.
bool TakeField(std::string_view& bytes, std::string_view& field) {
    const std::size_t colon = bytes.find(':');
    std::size_t length = 0;
    if (colon == bytes.npos || !TryParseNumber(bytes.substr(0, colon), length) || length >= bytes.size() - colon - 1)
        return false;
    field = bytes.substr(colon + 1, length);
    bytes.remove_prefix(colon + length + 2);
    return true;
}

bool TakeEntry(std::string_view& bytes, Entries& entries) {
    const char kind = bytes.front();
    bytes.remove_prefix(std::min<std::size_t>(2, bytes.size()));
    std::string_view key, text;
    if (!TakeField(bytes, key) || !TakeField(bytes, text))
        return false;
    auto& value = entries[std::string(key)];
    switch (kind) {
    case Kinds[0]: return TryParseNumber(text, value.emplace<int>());
    case Kinds[1]: return TryParseNumber(text, value.emplace<float>());
    case Kinds[2]: value = std::string(text); return true;
    default: return false;
    }
}

} // namespace

std::string Encode(const Entries& entries, std::string room) {
    std::string bytes = std::move(room.assign(Title));
    for (const auto& [key, value] : entries) {
        const auto addLine = [&](const auto& content) {
            fmt::format_to(std::back_inserter(bytes), "{0} {1}:{2} {3}:{4}\n", Kinds[value.index()], key.size(), key,
                           fmt::formatted_size("{0}", content), content);
        };
        std::visit(addLine, value);
    }
    const ChecksumLine checksum(bytes);
    bytes += checksum.Text();
    return bytes;
}

std::optional<Entries> Decode(std::string_view bytes) {
    std::string_view body = bytes.substr(0, bytes.size() - ChecksumLine::Length);
    if (!body.starts_with(Title) || bytes.substr(body.size()) != ChecksumLine(body).Text())
        return std::nullopt;
    Entries entries;
    for (body.remove_prefix(Title.size()); !body.empty();)
        if (!TakeEntry(body, entries))
            return std::nullopt;
    return entries;
}

} // namespace Engine::Preferences
