/*
 * Turns frames into bytes and back, with the header fields in the same order both ways.
 */
#include "protocol/Frame.h"

namespace Protocol {

std::optional<Frame> Frame::Parse(std::string_view bytes) {
    if (bytes.size() < HeaderSize)
        return std::nullopt;
    // The opcode is at 0 and the request id at 2; the length at 6 is skipped.
    return Frame{ReadBigEndian<std::int16_t>(bytes), ReadBigEndian<std::int32_t>(bytes.substr(2)),
                 bytes.substr(HeaderSize)};
}

std::string Frame::ToBytes() const {
    std::string bytes;
    bytes.reserve(HeaderSize + Body.size());
    AppendBigEndian(bytes, OpCode);
    AppendBigEndian(bytes, RequestId);
    AppendBigEndian(bytes, static_cast<std::int16_t>(Body.size()));
    bytes += Body;
    return bytes;
}

} // namespace Protocol
