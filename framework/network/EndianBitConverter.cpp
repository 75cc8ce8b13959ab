/*
 * Converts 16-bit and 32-bit integers to and from bytes in a chosen order, independent of the
 * machine's own. `PlaceOf` holds both the bounds check and the order, so `Write` and `Read` count
 * only in significance. The reader cuts its bytes off the front with `Take` and lets a converter
 * decode them.
 */
#include "framework/network/EndianBitConverter.h"

#include <fmt/core.h>

#include <stdexcept>

namespace LumoFramework {
namespace {

/// Where the `n`th least significant byte of an `Integer` at `index` lies, in a buffer of `size` bytes.
template <class Integer>
std::size_t PlaceOf(std::size_t n, Endianness order, std::size_t index, std::size_t size) {
    // The first test protects the subtraction, which is unsigned: with size 4 and index 6 it would
    // wrap to a huge number and pass.
    if (index > size || size - index < sizeof(Integer))
        throw std::invalid_argument(
            fmt::format("{0} bytes hold no number of {1} at {2}", size, sizeof(Integer), index));
    // For a four-byte number at index 2, the lowest byte lies at 5 in big-endian order and at 2 in
    // little-endian.
    return index + (order == Endianness::BigEndian ? sizeof(Integer) - 1 - n : n);
}

template <class Integer>
void Write(Integer value, Endianness order, std::span<char> buffer, std::size_t index) {
    // The bounds check doesn't depend on `n`, so a number that doesn't fit throws before any byte
    // is written.
    for (std::size_t n = 0; n < sizeof(Integer); ++n)
        buffer[PlaceOf<Integer>(n, order, index, buffer.size())] = static_cast<char>(value >> 8 * n);
}

template <class Integer>
Integer Read(Endianness order, std::string_view bytes, std::size_t index) {
    std::uint32_t value = 0;
    // Runs from the most significant byte down. The cast to `unsigned char` matters where `char`
    // is signed: a byte 0xFF would otherwise become -1 and set all the higher bits.
    for (std::size_t n = sizeof(Integer); n-- > 0;)
        value = value << 8 | static_cast<unsigned char>(bytes[PlaceOf<Integer>(n, order, index, bytes.size())]);
    return static_cast<Integer>(value);
}

} // namespace

const EndianBitConverter EndianBitConverter::Little(Endianness::LittleEndian);
const EndianBitConverter EndianBitConverter::Big(Endianness::BigEndian);

void EndianBitConverter::CopyBytes(std::int16_t value, std::span<char> buffer, std::size_t index) const {
    Write(value, m_Endianness, buffer, index);
}

void EndianBitConverter::CopyBytes(std::int32_t value, std::span<char> buffer, std::size_t index) const {
    Write(value, m_Endianness, buffer, index);
}

std::int16_t EndianBitConverter::ToInt16(std::string_view bytes, std::size_t index) const {
    return Read<std::int16_t>(m_Endianness, bytes, index);
}

std::int32_t EndianBitConverter::ToInt32(std::string_view bytes, std::size_t index) const {
    return Read<std::int32_t>(m_Endianness, bytes, index);
}

std::string_view EndianBinaryReader::Take(std::size_t count) {
    // Checked before anything is taken, so a failed read leaves the reader where it was. The text
    // names the shortfall: four wanted with one left reports 3 bytes.
    if (m_Rest.size() < count) {
        const std::size_t missing = count - m_Rest.size();
        throw std::out_of_range(
            fmt::format("End of stream reached with {0} byte{1} left to read.", missing, missing == 1 ? "" : "s"));
    }
    const std::string_view taken = m_Rest.substr(0, count);
    m_Rest.remove_prefix(count);
    return taken;
}

} // namespace LumoFramework
