#pragma once

#include "framework/network/BasePeer.h"
#include "framework/network/WebSocket.h"

#include <deque>

namespace LumoFramework {

/// Sends at once while its socket is connected and queues while it isn't. It outlasts its sockets, which its client
/// owns.
///
/// A battle sends little, so its report is often the first thing that is written into a connection that has died
/// unnoticed. The peer keeps it until the server has said what became of it, and queues it once more for the next
/// connection. Nothing else is sent twice: a box would open twice.
class PeerSocketWs final : public BasePeer {
public:
    explicit PeerSocketWs(WebSocket& socket) : m_Socket(&socket) {}

    void SetWebSocket(WebSocket& socket);
    bool IsConnected() const override { return m_Socket->IsConnected(); }
    void Disconnect(std::string_view) override { m_Socket->Close(); }
    /// Sends the queued frames in order. When the connection breaks half way, the rest stays queued.
    void SendDelayedMessages();
    bool HasDelayedMessages() const { return !m_DelayedMessages.empty(); }

private:
    struct Frame {
        std::int16_t OpCode;
        std::string Bytes;
        /// A report that has been sent before.
        bool IsRepeated = false;
    };

    void SendServerMessage(const Message& message) override;
    void NoteArrival(const IncommingMessage& message) override;
    /// False when the socket isn't connected.
    bool Send(const Frame& frame);
    /// Queues the reports that may be lost, in front of what waits there.
    void RepeatReports();

    WebSocket* m_Socket;
    std::deque<Frame> m_DelayedMessages;
    /// Sent once, and not settled yet.
    std::vector<Frame> m_OpenReports;
};

} // namespace LumoFramework
