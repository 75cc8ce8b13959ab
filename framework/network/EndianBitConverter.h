#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace LumoFramework {

enum class Endianness { LittleEndian, BigEndian };

/// Turns numbers into bytes of one order and back. Throws `std::invalid_argument` when a number doesn't lie wholly
/// inside the buffer.
class EndianBitConverter {
public:
    static const EndianBitConverter Little;
    static const EndianBitConverter Big;

    constexpr explicit EndianBitConverter(Endianness endianness) : m_Endianness(endianness) {}

    void CopyBytes(std::int16_t value, std::span<char> buffer, std::size_t index) const;
    void CopyBytes(std::int32_t value, std::span<char> buffer, std::size_t index) const;
    std::int16_t ToInt16(std::string_view bytes, std::size_t index) const;
    std::int32_t ToInt32(std::string_view bytes, std::size_t index) const;

private:
    Endianness m_Endianness;
};

/// Reads numbers one after the other from bytes that it doesn't own. Throws `std::out_of_range` when too few are left.
class EndianBinaryReader {
public:
    EndianBinaryReader(EndianBitConverter converter, std::string_view stream)
        : m_Converter(converter), m_Rest(stream) {}

    std::int16_t ReadInt16() { return m_Converter.ToInt16(Take(sizeof(std::int16_t)), 0); }
    std::int32_t ReadInt32() { return m_Converter.ToInt32(Take(sizeof(std::int32_t)), 0); }
    /// What hasn't been read yet.
    std::string_view Rest() const { return m_Rest; }

private:
    std::string_view Take(std::size_t count);

    EndianBitConverter m_Converter;
    std::string_view m_Rest;
};

} // namespace LumoFramework
