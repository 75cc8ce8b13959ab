/*
 * Packs opcode, request id and body into a frame; status and response id stay out. A body of
 * exactly `MaxBodySize` still fits, and a longer one throws before any packing.
 */
#include "framework/network/Message.h"

#include "protocol/Frame.h"

#include <fmt/core.h>

#include <stdexcept>

namespace LumoFramework {

std::string Message::ToBytes() const {
    if (Data.size() > Protocol::Frame::MaxBodySize)
        throw std::length_error(fmt::format("Message {0} is not sent: its body has {1} bytes, and a frame holds {2}",
                                            OpCode, Data.size(), Protocol::Frame::MaxBodySize));
    return Protocol::Frame{OpCode, AckRequestId, Data}.ToBytes();
}

} // namespace LumoFramework
