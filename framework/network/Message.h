#pragma once

#include <cstdint>
#include <string>

namespace LumoFramework {

enum class ResponseStatus { Default, Success, Timeout, Error, Unauthorized, Invalid, Failed, NotConnected, NotHandled };

/// A message on its way out. Only `OpCode`, `AckRequestId` and `Data` go into its frame.
struct Message {
    std::int16_t OpCode = 0;
    std::string Data;
    /// Given by the peer that sends it.
    std::int32_t AckRequestId = 0;
    std::int32_t AckResponseId = 0;
    std::int32_t ReceiverId = 0;
    std::uint8_t Flags = 0;
    ResponseStatus Status = ResponseStatus::Default;

    bool HasData() const { return !Data.empty(); }
    Message& SetBinary(std::string data) {
        Data = std::move(data);
        return *this;
    }
    /// The frame. Throws `std::length_error` for a body that the header can't describe.
    std::string ToBytes() const;
};

} // namespace LumoFramework
