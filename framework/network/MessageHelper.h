#pragma once

#include "framework/network/Message.h"
#include "framework/util/SerializablePacket.h"

#include <memory>
#include <optional>

namespace LumoFramework {

class IncommingMessage;
class IPeer;

/// Makes outgoing messages, and incoming ones of frames.
class MessageFactory {
public:
    virtual ~MessageFactory() = default;

    virtual Message Create(std::int16_t opCode, std::string data = {}) const;
    /// Nothing, and an error line, when the buffer is no frame. The whole buffer is read, whatever `start` says.
    virtual std::optional<IncommingMessage> FromBytes(std::string_view buffer, int start, IPeer* peer) const;
};

/// Builds and parses messages through the factory in use.
class MessageHelper {
public:
    static void SetFactory(std::unique_ptr<MessageFactory> factory);

    /// With bytes or a text as the body.
    static Message Create(std::int16_t opCode, std::string data = {});
    /// With four bytes as the body, big-endian.
    static Message Create(std::int16_t opCode, std::int32_t value);
    static Message Create(std::int16_t opCode, const ISerializablePacket& packet);
    static std::optional<IncommingMessage> FromBytes(std::string_view buffer, int start, IPeer* peer);

    /// The protobuf message in `data`. Nothing when it is malformed, which is logged: a half-read message would say
    /// things that the server never did.
    template <class T>
    static std::optional<T> Deserialize2Message(std::string_view data) {
        std::optional<T> message(std::in_place);
        if (!DecodeOrLog(*message, data))
            message.reset();
        return message;
    }
    /// Reads a packet; throws when it is malformed.
    template <class T>
    static SerializablePacket<T> Deserialize(std::string_view data) {
        return SerializablePacket<T>::FromBytes(data);
    }

private:
    static bool DecodeOrLog(Protocol::AnyMessage& message, std::string_view data);
};

} // namespace LumoFramework
