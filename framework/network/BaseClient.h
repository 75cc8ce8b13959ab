#pragma once

#include "framework/network/IPeer.h"

#include <unordered_map>

namespace LumoFramework {

/// The handler of one opcode.
class PacketHandler {
public:
    PacketHandler(std::int16_t opCode, IncommingMessageHandler handler)
        : m_Handler(std::move(handler)), m_OpCode(opCode) {}

    std::int16_t OpCode() const { return m_OpCode; }
    void SetOpCode(std::int16_t opCode) { m_OpCode = opCode; }
    void Handle(const IncommingMessage& message) const { m_Handler(message); }

private:
    IncommingMessageHandler m_Handler;
    std::int16_t m_OpCode;
};

/// The game's side of one connection: it sends, and gives what arrives to the response handler and then to the
/// handler of its opcode.
class BaseClient : public Engine::Object, public IMsgDispatcher {
public:
    /// Replaces the opcode's handler.
    void SetHandler(std::shared_ptr<PacketHandler> handler);
    void SetHandler(std::int16_t opCode, IncommingMessageHandler handlerMethod);
    void SetResponseHandler(IncommingMessageHandler handlerMethod) { m_ResponseHandler = std::move(handlerMethod); }
    /// Only when that very object is the opcode's handler.
    void RemoveHandler(const PacketHandler& handler);
    void RemoveHandler(std::int16_t opCode) { m_Handlers.erase(opCode); }

    /// Once per rendered frame.
    virtual void Update(float deltaTime) = 0;
    /// Ends all that is under way.
    virtual void Shut() = 0;

protected:
    /// Gives the message to its receivers; one that throws costs the other nothing. The opcode's handler is the one
    /// that was set when the message came. False when there was none.
    bool Dispatch(const IncommingMessage& message);
    virtual void OnHandlerFailed(const IncommingMessage& message, const std::exception& error) = 0;

    template <class Step>
    void Guard(const IncommingMessage& message, Step&& step) {
        try {
            step();
        } catch (const std::exception& error) {
            OnHandlerFailed(message, error);
        }
    }

private:
    std::unordered_map<std::int16_t, std::shared_ptr<PacketHandler>> m_Handlers;
    IncommingMessageHandler m_ResponseHandler;
};

} // namespace LumoFramework
