/*
 * Gives the main thread a connection that it can poll, while a link works on the I/O thread. The
 * link reports to a `SocketState`, from which `Recv` and the queries read under its lock. The
 * phase moves from Unused through Connecting and Open to Ended, though an attempt may skip Open.
 * The state is shared with the link, so a link that is still closing can report after its
 * `WebSocket` has gone.
 */
#include "framework/network/WebSocket.h"

#include "engine/core/Assert.h"
#include "engine/core/Log.h"
#include "framework/network/SocketLink.h"

#include <deque>
#include <mutex>

namespace LumoFramework {

/// All that the I/O thread and the main thread share, under one lock.
class SocketState final : public SocketListener {
public:
    enum class Phase { Unused, Connecting, Open, Ended };

    void OnOpen() override {
        {
            const std::lock_guard lock(Lock);
            // The main thread may have ended the socket while the handshake was finishing. Then it
            // must stay ended.
            if (Now == Phase::Connecting)
                Now = Phase::Open;
        }
        Engine::Log::Info("ws: socket open...");
    }

    void OnMessage(std::string bytes) override {
        Engine::Log::Info("ws: socket receive message");
        const std::lock_guard lock(Lock);
        TARN_ASSERT(!HasClosed);
        // Messages are queued after `Close` too, since the link reads on until the closing is
        // done.
        Messages.push_back(std::move(bytes));
    }

    // `Connect` also calls this, on the main thread, for an address it can't parse. No link exists
    // then, so no `OnClose` follows.
    void OnError(const std::string& message) override {
        Engine::Log::Info("ws: socket receive error message " + message);
        const std::lock_guard lock(Lock);
        TARN_ASSERT(!HasClosed);
        Error = message;
        Now = Phase::Ended;
    }

    void OnClose() override {
        Engine::Log::Info("ws: socket closed");
        const std::lock_guard lock(Lock);
        TARN_ASSERT(!HasClosed);
        HasClosed = true;
        Now = Phase::Ended;
    }

    void Enter(Phase phase) {
        const std::lock_guard lock(Lock);
        Now = phase;
    }

    bool IsIn(Phase phase) {
        const std::lock_guard lock(Lock);
        return Now == phase;
    }

    std::mutex Lock;
    Phase Now = Phase::Unused;
    std::deque<std::string> Messages;
    std::string Error;
    /// The last call of the I/O thread has come.
    bool HasClosed = false;
};

using Phase = SocketState::Phase;

WebSocket::WebSocket(std::string url) : m_Uri(std::move(url)), m_State(std::make_shared<SocketState>()) {
    // Only logs; the attempt itself fails in `Connect`.
    if (const std::string scheme = SocketAddress::SchemeOf(m_Uri); scheme != "ws" && scheme != "wss")
        Engine::Log::Error("unsupported protocol: " + scheme);
}

WebSocket::~WebSocket() {
    Dispose();
}

void WebSocket::Connect() {
    if (!m_State->IsIn(Phase::Unused))
        return;
    // Must come before `Open`: the I/O thread may report at once, and `OnOpen` counts only while
    // connecting.
    m_State->Enter(Phase::Connecting);
    Engine::Log::Info("ws: connecting " + m_Uri + " ...");
    std::optional<SocketAddress> address = SocketAddress::Parse(m_Uri);
    if (!address)
        return m_State->OnError("the address can't be used");
    m_Thread = SocketThread::Share();
    m_Socket = m_Thread->Open(std::move(*address), m_State);
}

void WebSocket::Close() {
    if (IsConnected())
        End();
}

void WebSocket::End() {
    // Null before `Connect`, after an unusable address and after `Dispose`.
    if (!m_Socket)
        return;
    // Set here and not left to `OnClose`, so that `IsConnected` is false as soon as this returns.
    m_State->Enter(Phase::Ended);
    m_Socket->Close();
}

void WebSocket::Dispose() {
    End();
    // The link goes before the thread, which has to outlive it.
    m_Socket.reset();
    m_Thread.reset();
}

bool WebSocket::Send(std::string_view buffer) {
    if (!IsConnected())
        return false;
    // True means handed over, not delivered: if the connection drops now, the message is lost.
    m_Socket->Send(std::string(buffer));
    return true;
}

std::optional<std::string> WebSocket::Recv() {
    const std::lock_guard lock(m_State->Lock);
    if (m_State->Messages.empty())
        return std::nullopt;
    std::string oldest = std::move(m_State->Messages.front());
    m_State->Messages.pop_front();
    return oldest;
}

bool WebSocket::IsConnected() const {
    return m_State->IsIn(Phase::Open);
}

bool WebSocket::IsConnecting() const {
    return m_State->IsIn(Phase::Connecting);
}

bool WebSocket::HasEnded() const {
    const std::lock_guard lock(m_State->Lock);
    // Both are read under one lock. If the socket closes with two messages waiting, this stays
    // false until the second is taken.
    return m_State->Now == Phase::Ended && m_State->Messages.empty();
}

std::string WebSocket::Error() const {
    const std::lock_guard lock(m_State->Lock);
    return m_State->Error;
}

} // namespace LumoFramework
