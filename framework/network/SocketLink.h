#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <string>

namespace LumoFramework {

struct SocketAddress {
    bool IsSecure = false;
    /// The host with its port, as written.
    std::string Authority;
    std::string Host;
    std::string Port;
    /// Path and query.
    std::string Target;

    /// The part before "://" in lower case; empty when there is none.
    static std::string SchemeOf(std::string_view url);
    /// Nothing unless it is a ws or wss address with a host.
    static std::optional<SocketAddress> Parse(std::string_view url);
};

/// What happens on a `SocketLink`, told on the I/O thread. `OnClose` is always the last call, also for an attempt that
/// never opened.
class SocketListener {
public:
    virtual ~SocketListener() = default;
    virtual void OnOpen() = 0;
    virtual void OnMessage(std::string bytes) = 0;
    virtual void OnError(const std::string& message) = 0;
    virtual void OnClose() = 0;
};

/// The WebSocket protocol underneath `WebSocket`. Its operations only hand work to the I/O thread.
class SocketLink {
public:
    /// How long reaching a server, opening and closing may each take, and how long it may be silent, even to pings,
    /// before the connection is dropped. Tests shorten it before their first connection.
    static inline std::chrono::milliseconds Patience{15'000};

    virtual ~SocketLink() = default;
    virtual void Send(std::string bytes) = 0;
    virtual void Close() = 0;
};

/// Runs links. It must outlive them; when it goes, those still at work are dropped.
class SocketThread {
public:
    /// The running one, or a new one when nobody holds any. Main thread only.
    static std::shared_ptr<SocketThread> Share();

    virtual ~SocketThread() = default;
    virtual std::shared_ptr<SocketLink> Open(SocketAddress address, std::shared_ptr<SocketListener> listener) = 0;
};

} // namespace LumoFramework
