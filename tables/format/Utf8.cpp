/*
 * Checks and repairs UTF-8 with one shared step, which measures the sequence at the front of the
 * bytes and tells whether it is well formed. Both loops then cut that many bytes off until none
 * are left. The size is at least 1 even for an ill-formed sequence, so the loops always end.
 */
#include "tables/format/Utf8.h"

namespace tabtoy {
namespace {

struct Sequence {
    std::size_t Size;
    bool WellFormed;
};

/// The sequence that `bytes`, which is not empty, starts with.
inline Sequence FirstSequence(std::string_view bytes) {
    const auto lead = static_cast<unsigned char>(bytes[0]);
    if (lead < 0x80)
        return {1, true};
    // 0x80 to 0xC1 are continuation bytes or would start overlong two-byte forms, and a lead above
    // 0xF4 would pass U+10FFFF.
    if (lead < 0xC2 || lead > 0xF4)
        return {1, false};

    const std::size_t size = lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
    // The range of the second byte rules out overlong forms, surrogates and values above U+10FFFF.
    unsigned char lowest = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    unsigned char highest = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    for (std::size_t i = 1; i < size; ++i) {
        if (i == bytes.size())
            return {i, false};
        const auto next = static_cast<unsigned char>(bytes[i]);
        // The size leaves out the byte that failed, so the next step reads it as a possible lead:
        // E2 82 41 is repaired to one U+FFFD and then "A".
        if (next < lowest || next > highest)
            return {i, false};
        // Only the second byte has a narrowed range.
        lowest = 0x80;
        highest = 0xBF;
    }
    return {size, true};
}

} // namespace

bool IsUtf8(std::string_view bytes) {
    while (!bytes.empty()) {
        const Sequence sequence = FirstSequence(bytes);
        if (!sequence.WellFormed)
            return false;
        bytes.remove_prefix(sequence.Size);
    }
    return true;
}

std::string RepairUtf8(std::string_view bytes) {
    std::string text;
    text.reserve(bytes.size());
    while (!bytes.empty()) {
        const Sequence sequence = FirstSequence(bytes);
        text += sequence.WellFormed ? bytes.substr(0, sequence.Size) : "\uFFFD";
        bytes.remove_prefix(sequence.Size);
    }
    return text;
}

} // namespace tabtoy
