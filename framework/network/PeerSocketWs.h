#pragma once

#include "framework/network/BasePeer.h"
#include "framework/network/WebSocket.h"

#include <deque>

namespace LumoFramework {

/// Sends at once while its socket is connected and queues while it isn't. It outlasts its sockets, which its client
/// owns.
class PeerSocketWs final : public BasePeer {
public:
    explicit PeerSocketWs(WebSocket& socket) : m_Socket(&socket) {}

    void SetWebSocket(WebSocket& socket) { m_Socket = &socket; }
    bool IsConnected() const override { return m_Socket->IsConnected(); }
    void Disconnect(std::string_view) override { m_Socket->Close(); }
    /// Sends the queued frames in order. When the connection breaks half way, the rest stays queued.
    void SendDelayedMessages();

private:
    void SendServerMessage(const Message& message) override;

    WebSocket* m_Socket;
    std::deque<std::string> m_DelayedMessages;
};

} // namespace LumoFramework
