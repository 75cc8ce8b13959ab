#pragma once

#include "framework/network/BaseClient.h"

/// Binds an opcode of a client to the handler `OnRevMsg` of its message type. A body that doesn't decode is logged and
/// never reaches the handler.
template <class T>
class GameBaseRevMessage : public Engine::Object {
public:
    GameBaseRevMessage(LumoFramework::BaseClient& client, std::int16_t opCode) {
        client.SetHandler(opCode, {this, &GameBaseRevMessage::OnHandleMsg});
    }

    void OnHandleMsg(const LumoFramework::IncommingMessage& message) {
        if (const std::optional<T> body = message.Deserialize2Message<T>())
            OnRevMsg(*body);
    }

protected:
    virtual void OnRevMsg(const T&) {}
};

/// Sends one type of message under one opcode: with the usual time-out, and never under the waiting mask.
template <class T>
class GameBaseSendMessage {
public:
    GameBaseSendMessage(LumoFramework::BaseClient& client, std::int16_t opCode) : m_Client(&client), m_Opcode(opCode) {}

    void SendMessage(const T& message) const { m_Client->SendMessage(m_Opcode, Protocol::Encode(message)); }

private:
    Engine::Handle<LumoFramework::BaseClient> m_Client;
    std::int16_t m_Opcode;
};
