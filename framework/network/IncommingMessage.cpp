#include "framework/network/IncommingMessage.h"

#include "engine/core/Describe.h"
#include "framework/network/IPeer.h"
#include "protocol/Frame.h"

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
    if (m_Data.size() < sizeof(std::int32_t))
        throw std::invalid_argument("The body is too short for a number");
    return Protocol::ReadBigEndian<std::int32_t>(m_Data);
}

void IncommingMessage::Respond(Message message, ResponseStatus statusCode) const {
    if (!m_Peer)
        throw std::logic_error("The message has no peer to respond through");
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
