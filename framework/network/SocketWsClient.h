#pragma once

#include "framework/network/BaseClient.h"
#include "framework/network/PeerSocketWs.h"

namespace LumoFramework {

enum class ConnectionStatus { None, Connecting, Connected, Disconnected };

/// The client of the game session. What the socket has received and what became of the connection is told in
/// `Update`, on the main thread. It never reconnects by itself.
class SocketWsClient : public BaseClient {
public:
    static void Describe(Engine::TypeBuilder<SocketWsClient>& type);

    SocketWsClient();

    /// One status for the whole process.
    static ConnectionStatus Status() { return m_Status; }
    static Engine::Event<ConnectionStatus>& StatusChanged();
    Engine::Event<> Connected;
    /// Only for a connection that was open; a failed attempt only changes the status.
    Engine::Event<> Disconnected;
    /// The socket of the last `Connect` has failed or closed. Unlike the status, this never speaks of one it replaced.
    Engine::Event<> SocketEnded;

    /// As of the last `Update`.
    bool IsConnected() const { return m_IsConnected; }
    bool IsConnecting() const { return m_Status == ConnectionStatus::Connecting; }
    /// Null before the first `Connect`.
    PeerSocketWs* Peer() const { return m_Peer.get(); }

    /// Replaces the connection. Deadlines and queued frames carry over; frames not yet handled are dropped.
    void Connect(std::string url);
    /// Does nothing; the peer's `Disconnect` closes the socket.
    void Disconnect() {}

    using BaseClient::SendMessage;
    /// Before the first `Connect` the message is logged and dropped.
    void SendMessage(Message message, int timeoutSecs) override;
    /// Sends under the waiting mask.
    void SendSocketMessage(std::int16_t opCode, std::string data, int timeoutSecs);
    /// Sends what was queued while the socket was down.
    void SendDelayedMessages();

    void Update(float deltaTime) override;
    /// Closes the socket and waits for its thread.
    void Shut() override;

protected:
    /// Whether the last `Connect` is still under way. The status can't tell: it may speak of the connection that was
    /// replaced.
    bool IsOpening() const { return m_Socket && m_Socket->IsConnecting(); }

    /// Before each `SendSocketMessage`.
    virtual void StartNetLoading(std::int16_t /*CSOpcode*/) {}
    /// Before the handlers of each message.
    virtual void EndNetLoading(std::int16_t /*SCOpcode*/) {}

private:
    void HandleMessage(const IncommingMessage& message);
    void OnHandlerFailed(const IncommingMessage& message, const std::exception& error) override;
    void CheckConnection();
    /// False when it was that already.
    static bool SetStatus(ConnectionStatus status);

    static inline ConnectionStatus m_Status = ConnectionStatus::None;

    std::string m_Url;
    std::unique_ptr<WebSocket> m_Socket;
    std::unique_ptr<PeerSocketWs> m_Peer;
    bool m_IsConnected = false;
    /// The connection that `m_IsConnected` speaks of was given up for a new one, which may well open within the frame.
    bool m_WasReplaced = false;
    bool m_HasEnded = false;
};

} // namespace LumoFramework
