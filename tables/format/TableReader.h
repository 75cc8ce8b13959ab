#pragma once

#include "tables/format/FieldType.h"

#include <bit>
#include <cstring>
#include <deque>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

namespace tabtoy {

static_assert(std::endian::native == std::endian::little, "table files are read and written without swapping bytes");

/// Bytes that break the table format.
struct TableError : std::runtime_error {
    using runtime_error::runtime_error;
};

class TableReader;

/// A record: it starts with its defaults and reads its own body.
template <class T>
concept ITableSerializable = requires(T record, TableReader& reader) {
    T{};
    record.Deserialize(reader);
};

/// Records in file order. They never move, so a list grows without trusting a file's count, and indexes may point in.
template <class Record>
using RecordList = std::deque<Record>;

/// Reads one table file, or one record body in it, in a single forward pass. Every read checks its size against the
/// reader's end first; every failure is a `TableError`. A read overwrites a scalar and appends one element to a list.
class TableReader {
public:
    static constexpr std::uint32_t FileVersion = 4;

    /// The bytes must outlive the reader.
    explicit TableReader(std::string_view stream) : m_Data(stream.data()), m_BoundPos(stream.size()) {}
    /// A sub-reader: it advances the position of `reader` and ends at the absolute position `boundpos`, which must lie
    /// within what is left to `reader`.
    TableReader(TableReader& reader, std::size_t boundpos)
        : ConvertNewLine(reader.ConvertNewLine), m_Data(reader.m_Data), m_BoundPos(boundpos),
          m_Position(reader.m_Position) {
        if (boundpos < m_Position || boundpos > reader.m_BoundPos)
            FailOutOfBound();
    }
    TableReader(const TableReader&) = delete;
    TableReader& operator=(const TableReader&) = delete;

    /// Whether a backslash followed by "n" in a text is read as a line feed.
    bool ConvertNewLine = false;

    /// Bytes from the start of the file.
    std::size_t Position() const { return m_Position; }
    bool IsDataEnough(std::uint32_t size) const { return std::uint64_t{m_Position} + size <= m_BoundPos; }
    void ValidateDataBound(std::uint32_t size) const {
        if (!IsDataEnough(size))
            FailOutOfBound();
    }
    void ConsumeData(std::uint32_t size) { TakeBytes(size); }

    void ReadHeader();
    /// False, with nothing read, when fewer than 4 bytes are left.
    bool ReadTag(std::uint32_t& v) {
        if (!IsDataEnough(sizeof v))
            return false;
        v = Take<std::uint32_t>();
        return true;
    }

    void ReadInt16(auto& v) { Store(v, Take<std::int16_t>()); }
    void ReadUInt16(auto& v) { Store(v, Take<std::uint16_t>()); }
    void ReadInt32(auto& v) { Store(v, Take<std::int32_t>()); }
    void ReadUInt32(auto& v) { Store(v, Take<std::uint32_t>()); }
    void ReadInt64(auto& v) { Store(v, Take<std::int64_t>()); }
    void ReadUInt64(auto& v) { Store(v, Take<std::uint64_t>()); }
    void ReadFloat(auto& v) { Store(v, Take<float>()); }
    void ReadDouble(auto& v) { Store(v, Take<double>()); }
    void ReadBool(auto& v) { Store(v, Take<std::uint8_t>() != 0); }
    /// What isn't UTF-8 becomes U+FFFD.
    void ReadString(auto& v) { Store(v, TakeString()); }

    /// Any number is accepted.
    template <class Enum>
    void ReadEnum(Enum& v) {
        v = static_cast<Enum>(Take<std::int32_t>());
    }
    template <class Enum>
    void ReadEnum(std::vector<Enum>& v) {
        v.push_back(static_cast<Enum>(Take<std::int32_t>()));
    }

    /// Replaces `v` by a new record and goes on at the body's declared end, whatever the record left unread.
    template <ITableSerializable Record>
    void ReadStruct(Record& v) {
        v = Record{};
        ReadBody(v);
    }
    /// Appends a counted run of records. After a failure the list holds those that were complete.
    template <ITableSerializable Record>
    void ReadStruct(RecordList<Record>& v) {
        for (auto count = Take<std::uint32_t>(); count > 0; --count) {
            Record& record = v.emplace_back();
            try {
                ReadBody(record);
            } catch (...) {
                v.pop_back();
                throw;
            }
        }
    }

    /// Passes over the value of an item that the record doesn't know. A single nested record can't be skipped.
    void SkipFiled(std::uint32_t tag);

private:
    [[noreturn]] static void FailOutOfBound();

    template <class T>
    static void Store(T& scalar, T value) {
        scalar = std::move(value);
    }
    template <class T>
    static void Store(std::vector<T>& list, T value) {
        list.push_back(std::move(value));
    }

    std::string_view TakeBytes(std::uint32_t size) {
        ValidateDataBound(size);
        const std::string_view bytes(m_Data + m_Position, size);
        m_Position += size;
        return bytes;
    }
    template <class T>
    T Take() {
        T value;
        std::memcpy(&value, TakeBytes(sizeof value).data(), sizeof value);
        return value;
    }
    std::string_view TakeCounted() { return TakeBytes(Take<std::uint32_t>()); }
    std::string TakeString();

    void ReadBody(ITableSerializable auto& record) {
        const auto length = Take<std::uint32_t>();
        TableReader body(*this, m_Position + length);
        record.Deserialize(body);
        m_Position = body.m_BoundPos;
    }

    const char* m_Data;
    std::size_t m_BoundPos;
    /// Used by the top-level reader only; its sub-readers refer to it.
    std::size_t m_OwnPosition = 0;
    std::size_t& m_Position = m_OwnPosition;
};

} // namespace tabtoy
