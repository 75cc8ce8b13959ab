/*
 * Holds one connection at a time and turns what its socket went through into events, on the thread
 * that calls `Update`. `Connect` puts a new socket under a peer that stays the same. `Update` runs
 * the peer, feeds it the received frames and then has `CheckConnection` compare the socket with
 * the flags of the last round. Messages come back from the peer through `HandleMessage`. The
 * status is shared by all clients, the flags are not.
 */
#include "framework/network/SocketWsClient.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/core/Log.h"
#include "framework/util/LoggerHelper.h"

#include <fmt/core.h>

namespace LumoFramework {

void SocketWsClient::Describe(Engine::TypeBuilder<SocketWsClient>& type) {
    type.StaticProperty("Status", &SocketWsClient::Status)
        .Property("IsConnected", &SocketWsClient::IsConnected)
        .Property("IsConnecting", &SocketWsClient::IsConnecting);
}

SocketWsClient::SocketWsClient() {
    // This resets the status of the whole process, not just of this client.
    SetStatus(ConnectionStatus::Disconnected);
}

Engine::Event<ConnectionStatus>& SocketWsClient::StatusChanged() {
    return Engine::Immortal<Engine::Event<ConnectionStatus>>();
}

bool SocketWsClient::SetStatus(ConnectionStatus status) {
    // Stored before the event, so listeners that ask for the status see the new one.
    if (std::exchange(m_Status, status) == status)
        return false;
    StatusChanged()(status);
    return true;
}

void SocketWsClient::Connect(std::string url) {
    m_Url = std::move(url);
    if (m_Socket)
        m_Socket->Close();
    // `m_IsConnected` still speaks of the old socket; the next check tells its loss.
    m_WasReplaced = m_IsConnected;
    m_HasEnded = false;
    SetStatus(ConnectionStatus::Connecting);

    // The old one stays until the new one runs, so that the I/O thread passes from one to the other.
    const std::unique_ptr<WebSocket> old = std::exchange(m_Socket, std::make_unique<WebSocket>(m_Url));
    // The handler is added once, with the peer. Adding it at each `Connect` would handle messages
    // several times over.
    if (m_Peer) {
        m_Peer->SetWebSocket(*m_Socket);
    } else {
        m_Peer = std::make_unique<PeerSocketWs>(*m_Socket);
        m_Peer->MessageReceived.Add({this, &SocketWsClient::HandleMessage});
    }
    m_Socket->Connect();
}

void SocketWsClient::SendMessage(Message message, int timeoutSecs) {
    if (!m_Peer)
        return Engine::Log::Error(fmt::format("Message {0} is not sent: there was no connection yet", message.OpCode));
    m_Peer->SendMessage(std::move(message), timeoutSecs);
}

void SocketWsClient::SendSocketMessage(std::int16_t opCode, std::string data, int timeoutSecs) {
    // Without a peer no time-out would ever close the mask.
    if (m_Peer)
        StartNetLoading(opCode);
    SendMessage(opCode, std::move(data), timeoutSecs);
}

void SocketWsClient::SendDelayedMessages() {
    LogInDebugMode("发送缓存消息"); // "sending the queued messages"
    if (m_Peer)
        m_Peer->SendDelayedMessages();
}

void SocketWsClient::Update(float deltaTime) {
    if (!m_Socket)
        return;
    // `Connect` makes the peer along with the socket, so it needs no check of its own.
    m_Peer->Update(deltaTime);
    // `m_Socket` is read anew in each round, so the loop goes on with the new socket if a handler
    // calls `Connect`.
    while (const std::optional<std::string> frame = m_Socket->Recv())
        m_Peer->HandleDataReceived(*frame, 0);
    CheckConnection();
}

void SocketWsClient::CheckConnection() {
    // A connection counts as lost only once its last words have been handled.
    const bool hasEnded = m_Socket->HasEnded();
    const bool hadEnded = std::exchange(m_HasEnded, hasEnded);
    // When an open connection is replaced, this update tells `Disconnected` and a later one
    // `Connected`, even if the new socket is open already.
    if (m_IsConnected && (m_WasReplaced || hasEnded)) {
        m_IsConnected = m_WasReplaced = false;
        if (SetStatus(ConnectionStatus::Disconnected))
            Disconnected();
    } else if (!m_IsConnected && m_Socket->IsConnected()) {
        m_IsConnected = true;
        if (SetStatus(ConnectionStatus::Connected)) {
            Connected();
            m_Peer->ClearTimeRequestList();
        }
    } else if (hasEnded) {
        SetStatus(ConnectionStatus::Disconnected);
    }
    // Reads the member again on purpose: a handler above may have called `Connect`, which resets
    // it, and the new socket hasn't ended. `hadEnded` makes the event fire once per socket.
    if (m_HasEnded && !hadEnded)
        SocketEnded();
}

// The socket object stays, so a later `Update` can still take what had arrived.
void SocketWsClient::Shut() {
    if (m_Socket)
        m_Socket->Dispose();
}

void SocketWsClient::HandleMessage(const IncommingMessage& message) {
    // Comes before the handlers, or it would end the loading that one of them has just started.
    Guard(message, [&] { EndNetLoading(message.OpCode()); });
    Dispatch(message);
}

void SocketWsClient::OnHandlerFailed(const IncommingMessage& message, const std::exception& error) {
    Engine::Log::Error(fmt::format("Failed to handle a message. OpCode: {0}", message.OpCode()));
    Engine::Log::Exception(error);
}

} // namespace LumoFramework
