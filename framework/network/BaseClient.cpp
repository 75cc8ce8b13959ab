/*
 * Keeps one handler for each opcode and passes a message first to the response handler, then to
 * the opcode's own.
 */
#include "framework/network/BaseClient.h"

namespace LumoFramework {

void BaseClient::SetHandler(std::shared_ptr<PacketHandler> handler) {
    // The map key is fixed here. A later `SetOpCode` on the handler doesn't move its entry.
    const std::int16_t opCode = handler->OpCode();
    m_Handlers[opCode] = std::move(handler);
}

void BaseClient::SetHandler(std::int16_t opCode, IncommingMessageHandler handlerMethod) {
    SetHandler(std::make_shared<PacketHandler>(opCode, std::move(handlerMethod)));
}

void BaseClient::RemoveHandler(const PacketHandler& handler) {
    const auto found = m_Handlers.find(handler.OpCode());
    if (found != m_Handlers.end() && found->second.get() == &handler)
        m_Handlers.erase(found);
}

bool BaseClient::Dispatch(const IncommingMessage& message) {
    const auto found = m_Handlers.find(message.OpCode());
    // The copied pointer keeps the handler alive even if the response handler replaces or removes
    // it.
    const std::shared_ptr<PacketHandler> handler = found == m_Handlers.end() ? nullptr : found->second;
    Guard(message, [&] { m_ResponseHandler(message); });
    if (handler)
        Guard(message, [&] { handler->Handle(message); });
    // Also true when the handler threw; that is reported through `OnHandlerFailed` alone.
    return handler != nullptr;
}

} // namespace LumoFramework
