/*
 * Describes a received message to the engine's type system, decodes its body as a number and sends
 * replies. The overloads for text and numbers build a message under the received opcode and end in
 * the one that takes a whole `Message`.
 */
#include "framework/network/IncommingMessage.h"

#include "engine/core/Describe.h"
#include "framework/network/EndianBitConverter.h"
#include "framework/network/IPeer.h"

namespace LumoFramework {

void IncommingMessage::Describe(Engine::TypeBuilder<IncommingMessage>& type) {
    type.Property("OpCode", &IncommingMessage::OpCode)
        .Property("AckRequestId", &IncommingMessage::AckRequestId)
        .Property("Status", &IncommingMessage::Status)
        .Property("HasData", &IncommingMessage::HasData)
        .Method("AsBytes", &IncommingMessage::AsBytes)
        .Method("AsString", &IncommingMessage::AsString)
        .Method("AsInt", &IncommingMessage::AsInt)
        .Method("ToString", &IncommingMessage::ToString);
}

std::int32_t IncommingMessage::AsInt() const {
    // The bytes 00 00 01 02 give 258; anything after the fourth byte is ignored.
    return EndianBitConverter::Big.ToInt32(m_Data, 0);
}

void IncommingMessage::Respond(Message message, ResponseStatus statusCode) const {
    if (!m_Peer)
        throw std::logic_error("The message has no peer to respond through");
    // Overwrites whatever status the message was built with, so `statusCode` decides. The message
    // was passed by value, so a caller's own copy stays as it was.
    message.Status = statusCode;
    message.AckResponseId = AckResponseId();
    m_Peer->SendMessage(std::move(message), IMsgDispatcher::UsualTimeoutSecs);
}

void IncommingMessage::Respond(std::string data, ResponseStatus statusCode) const {
    Respond(MessageHelper::Create(m_OpCode, std::move(data)), statusCode);
}

void IncommingMessage::Respond(std::int32_t response, ResponseStatus statusCode) const {
    Respond(MessageHelper::Create(m_OpCode, response), statusCode);
}

} // namespace LumoFramework
