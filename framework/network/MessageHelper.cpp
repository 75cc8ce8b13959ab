/*
 * Turns opcodes and bodies into outgoing messages and received frames into incoming ones. The
 * static functions pass their work to one shared factory, so replacing it changes every later
 * message. The overloads for a number and a packet first make bytes of their argument and then
 * join the path for bytes.
 */
#include "framework/network/MessageHelper.h"

#include "engine/core/Log.h"
#include "framework/network/EndianBitConverter.h"
#include "framework/network/IncommingMessage.h"
#include "framework/util/LoggerHelper.h"

#include <fmt/core.h>
#include <google/protobuf/message.h>

namespace LumoFramework {
namespace {

// A local static is made at its first use, so the factory is there even for calls during static
// initialisation. The reference lets `SetFactory` replace the pointer itself.
std::unique_ptr<MessageFactory>& Factory() {
    static auto factory = std::make_unique<MessageFactory>();
    return factory;
}

} // namespace

Message MessageFactory::Create(std::int16_t opCode, std::string data) const {
    return {opCode, std::move(data)};
}

// The header takes 8 bytes: opcode 2, request id 4, length 2. A buffer of 12 bytes thus has a body
// of 4, which is copied, so the message outlives the buffer.
std::optional<IncommingMessage> MessageFactory::FromBytes(std::string_view buffer, int, IPeer* peer) const {
    try {
        EndianBinaryReader reader(EndianBitConverter::Big, buffer);
        const std::int16_t opCode = reader.ReadInt16();
        const std::int32_t requestId = reader.ReadInt32();
        reader.ReadInt16(); // the body's length, which the buffer's own end tells as well
        std::optional<IncommingMessage> message(std::in_place, opCode, std::string(reader.Rest()), peer);
        message->SetAckRequestId(requestId);
        message->SetStatus(ResponseStatus::Success);
        return message;
    } catch (const std::out_of_range& tooShort) {
        Engine::Log::Error(std::string("WS Failed parsing an incoming message ") + tooShort.what());
        return std::nullopt;
    }
}

void MessageHelper::SetFactory(std::unique_ptr<MessageFactory> factory) {
    Factory() = std::move(factory);
}

Message MessageHelper::Create(std::int16_t opCode, std::string data) {
    return Factory()->Create(opCode, std::move(data));
}

Message MessageHelper::Create(std::int16_t opCode, std::int32_t value) {
    // Parentheses matter: this makes four zero bytes to write into, where braces would make a
    // string of two characters. The value 258 becomes 00 00 01 02.
    std::string data(sizeof value, 0);
    EndianBitConverter::Big.CopyBytes(value, data, 0);
    return Create(opCode, std::move(data));
}

Message MessageHelper::Create(std::int16_t opCode, const ISerializablePacket& packet) {
    return Create(opCode, packet.ToBytes());
}

std::optional<IncommingMessage> MessageHelper::FromBytes(std::string_view buffer, int start, IPeer* peer) {
    return Factory()->FromBytes(buffer, start, peer);
}

bool MessageHelper::DecodeOrLog(Protocol::AnyMessage& message, std::string_view data) {
    if (Protocol::Decode(message, data))
        return true;
    LoggerHelper::Exception(
        std::runtime_error(fmt::format("A body of {0} bytes is no valid {1}", data.size(), message.GetTypeName())));
    return false;
}

} // namespace LumoFramework
