#pragma once

#include <map>
#include <optional>
#include <string>
#include <variant>

namespace Engine::Preferences {

using Entries = std::map<std::string, std::variant<int, float, std::string>, std::less<>>;

/// The stored form: a title line; for each entry a line of its kind ("i", "f" or "s"), key and value, these two each as
/// length, ":" and bytes; and a last line with the checksum of all before it.
/// An earlier result may be handed in as `room`, whose memory is then used again.
std::string Encode(const Entries& entries, std::string room = {});
/// Nothing when the bytes are damaged.
std::optional<Entries> Decode(std::string_view bytes);

} // namespace Engine::Preferences
