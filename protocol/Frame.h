#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Protocol {

/// A message as it travels, by HTTP or WebSocket alike: int16 opcode, int32 request id and int16 body
/// length, all big-endian, then the body.
struct Frame {
    static constexpr std::size_t HeaderSize = 8;
    /// The most that the length field can say. It binds only the client's frames, since no reader looks at the field.
    static constexpr std::size_t MaxBodySize = 32767;

    std::int16_t OpCode = 0;
    /// An answer repeats its request's; a push has 0.
    std::int32_t RequestId = 0;
    std::string_view Body;

    /// Nothing when `bytes` is shorter than a header. The body is all that follows the header, and points into `bytes`.
    static std::optional<Frame> Parse(std::string_view bytes);
    std::string ToBytes() const;
};

/// Appends `value` with its most significant byte first.
template <class Integer>
void AppendBigEndian(std::string& bytes, Integer value) {
    for (int shift = 8 * (sizeof value - 1); shift >= 0; shift -= 8)
        bytes.push_back(static_cast<char>(value >> shift));
}

/// The number in the first bytes of `bytes`, which must be long enough.
template <class Integer>
Integer ReadBigEndian(std::string_view bytes) {
    std::uint64_t value = 0;
    for (std::size_t i = 0; i < sizeof(Integer); ++i)
        value = value << 8 | static_cast<unsigned char>(bytes[i]);
    return static_cast<Integer>(value);
}

} // namespace Protocol
