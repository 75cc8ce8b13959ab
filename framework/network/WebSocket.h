#pragma once

#include <memory>
#include <optional>
#include <string>

namespace LumoFramework {

class SocketState;
class SocketLink;
class SocketThread;

/// One connection to a ws or wss address, used once. Its work is done on an I/O thread that all living sockets share;
/// nothing here waits for the network. A wss server must have a certificate that the system trusts.
class WebSocket {
public:
    explicit WebSocket(std::string url);
    virtual ~WebSocket();

    void Connect();
    /// Closes an open connection after what was sent before; does nothing to any other.
    void Close();
    /// Closes, or gives up the attempt, and lets go of the I/O thread. The last socket to do so ends the thread, and
    /// waits for it.
    void Dispose();

    /// Queues one binary message. False, and nothing is sent, when the socket isn't connected.
    virtual bool Send(std::string_view buffer);
    bool SendString(std::string_view str) { return Send(str); }
    /// Takes the oldest received message.
    std::optional<std::string> Recv();
    std::optional<std::string> RecvString() { return Recv(); }

    bool IsConnected() const;
    /// From `Connect` until it opens or fails.
    bool IsConnecting() const;
    /// Whether it has failed or closed, and all that it received has been taken.
    bool HasEnded() const;
    static bool SupportsThreads() { return true; }
    /// The last error; empty without any.
    std::string Error() const;

private:
    void End();

    std::string m_Uri;
    std::shared_ptr<SocketThread> m_Thread;
    std::shared_ptr<SocketState> m_State;
    std::shared_ptr<SocketLink> m_Socket;
};

} // namespace LumoFramework
