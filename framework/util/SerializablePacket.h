#pragma once

#include "protocol/Messages.h"

#include <stdexcept>

namespace LumoFramework {

/// Something that can be the body of a frame.
class ISerializablePacket {
public:
    virtual ~ISerializablePacket() = default;
    virtual std::string ToBytes() const = 0;
};

/// The packet that is a protocol message of type `T`.
template <class T>
class SerializablePacket final : public ISerializablePacket {
public:
    explicit SerializablePacket(T message = {}) : Message(std::move(message)) {}

    /// Throws for malformed bytes.
    static SerializablePacket FromBytes(std::string_view data) {
        SerializablePacket packet;
        if (!Protocol::Decode(packet.Message, data))
            throw std::runtime_error("The bytes are no " + packet.Message.GetTypeName());
        return packet;
    }
    std::string ToBytes() const override { return Protocol::Encode(Message); }

    T Message;
};

struct SerializationExtensions {
    /// The text's UTF-8 bytes, which are how it is held anyway.
    static std::string ToBytes(std::string_view text) { return std::string(text); }
};

} // namespace LumoFramework
