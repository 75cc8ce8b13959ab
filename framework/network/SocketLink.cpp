/*
 * Carries WebSocket connections, plain or over TLS, on one background thread. `Start` launches the
 * coroutine `Run`, which resolves, connects, shakes hands and then reads messages until an
 * operation throws. `Send` and `Close` post their work to that same thread, so a link's state
 * needs no lock. `Drop` ends a link by closing its socket, which makes the pending operation fail
 * inside `Run`; `Run` then tells the listener that the link has closed.
 */
#include "framework/network/SocketLink.h"

#include <utility> // Boost 1.74 uses std::exchange without including this

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include <algorithm>
#include <array>
#include <deque>
#include <thread>

namespace LumoFramework {
namespace {

namespace asio = boost::asio;
namespace websocket = boost::beast::websocket;
using asio::awaitable;
using asio::use_awaitable;
using asio::ip::tcp;
using boost::system::error_code;
using SecureStream = asio::ssl::stream<tcp::socket>;

/// A stream that is given up at once when its WebSocket session ends. The library would wait for the server to close
/// its half, which that needn't ever do.
template <class Stream>
struct Abrupt : Stream {
    using Stream::Stream;

    // Beast finds this overload by argument-dependent lookup when it ends a session, and prefers
    // it to the library's own for the base stream.
    template <class Handler>
    friend void async_teardown(boost::beast::role_type, Abrupt& stream, Handler&& handler) {
        // Posted, because an asynchronous operation must not call its handler from within the call
        // that starts it.
        asio::post(stream.get_executor(),
                   boost::beast::bind_front_handler(std::forward<Handler>(handler), error_code()));
    }
};

// `Stream` is a bare TCP socket or a TLS stream over one. Pending handlers hold a shared pointer
// to the link, so it outlives them.
template <class Stream>
class Link final : public SocketLink, public std::enable_shared_from_this<Link<Stream>> {
public:
    // `tls` is empty for a plain socket and holds the one TLS context for a secure one.
    template <class... Tls>
    Link(SocketAddress address, std::shared_ptr<SocketListener> listener, asio::io_context& io, Tls&... tls)
        : m_Address(std::move(address)), m_Listener(std::move(listener)), m_Resolver(io), m_Deadline(io),
          m_Socket(io, tls...) {}

    /// The whole life of the link; `self` keeps it alive that long.
    static awaitable<void> Run(std::shared_ptr<Link> self) {
        try {
            co_await self->Open();
            self->m_Listener->OnOpen();
            for (;;) {
                // Piece by piece: the length that a frame announces is only the server's word.
                std::string bytes;
                // A message of 40,000 bytes takes at least three rounds, as a piece holds 16,384.
                do {
                    const std::size_t size =
                        co_await self->m_Socket.async_read_some(asio::buffer(self->m_Piece), use_awaitable);
                    bytes.append(self->m_Piece.data(), size);
                } while (!self->m_Socket.is_message_done());
                self->m_Listener->OnMessage(std::move(bytes));
            }
        } catch (const boost::system::system_error& error) {
            // A close that either side asked for is no error. After a `Drop` the failed operation
            // would merely say that it was cancelled, so the stored reason is told instead.
            if (!self->m_IsClosing && error.code() != websocket::error::closed)
                self->m_Listener->OnError(self->m_IsDropped ? self->m_DropReason : error.code().message());
        } catch (const std::exception& error) {
            self->m_Listener->OnError(error.what());
        }
        // Also cancels the timer and any write still pending, whose handlers would otherwise keep
        // the link alive. A reason given earlier stays.
        self->Drop({});
        self->m_Listener->OnClose();
    }

    void Send(std::string bytes) override {
        asio::post(m_Socket.get_executor(), [self = this->shared_from_this(), bytes = std::move(bytes)]() mutable {
            self->m_Outbox.push_back(std::move(bytes));
            // A size of 1 means that no write is under way. With more, the handler of the current
            // write goes on to the new message by itself.
            if (self->m_Outbox.size() == 1)
                self->WriteNext();
        });
    }

    void Close() override {
        asio::post(m_Socket.get_executor(), [self = this->shared_from_this()] {
            // A second call must not start a second goodbye.
            if (std::exchange(self->m_IsClosing, true))
                return;
            // Before the handshake is done there is no session to say goodbye in, so the attempt
            // is simply cut off.
            if (!self->m_Socket.is_open())
                return self->Drop({});
            // Bounds the goodbye, including what is still queued before it.
            self->ArmDeadline();
            // Otherwise the write under way reaches the goodbye once the outbox is empty.
            if (self->m_Outbox.empty())
                self->WriteNext();
        });
    }

private:
    tcp::socket& Tcp() { return boost::beast::get_lowest_layer(m_Socket); }

    // Throws on failure, which `Run` reports. Name lookup, connecting and the two handshakes are
    // timed separately.
    awaitable<void> Open() {
        ArmDeadline();
        const auto endpoints = co_await m_Resolver.async_resolve(m_Address.Host, m_Address.Port, use_awaitable);
        // The lookup may have succeeded just before `Drop` cancelled it. Going on would open a
        // socket that `Drop` has already closed.
        if (m_IsDropped)
            throw boost::system::system_error(asio::error::operation_aborted);
        co_await ConnectToOneOf(endpoints);
        // Replaces the shorter deadline of the last connection attempt; this one covers both
        // handshakes.
        ArmDeadline();
        Tcp().set_option(tcp::no_delay(true));
        if constexpr (std::same_as<Stream, SecureStream>) {
            SecureStream& secure = m_Socket.next_layer();
            // Names the host in the TLS greeting, so that a server with several certificates can
            // choose the right one.
            SSL_set_tlsext_host_name(secure.native_handle(), m_Address.Host.c_str());
            secure.set_verify_mode(asio::ssl::verify_peer);
            // A valid chain isn't enough: the certificate must also be made out to this host. Both
            // checks have to be set before the handshake.
            secure.set_verify_callback(asio::ssl::host_name_verification(m_Address.Host));
            co_await secure.async_handshake(asio::ssl::stream_base::client, use_awaitable);
        }
        m_Socket.binary(true);
        // Sends each message as a single frame.
        m_Socket.auto_fragment(false);
        m_Socket.read_message_max(0); // no limit
        co_await m_Socket.async_handshake(m_Address.Authority, m_Address.Target, use_awaitable);
        m_Deadline.cancel();
        // Or a line that swallows everything would never end.
        m_Socket.set_option(websocket::stream_base::timeout{
            .handshake_timeout = Patience, .idle_timeout = Patience, .keep_alive_pings = true});
    }

    /// Each address gets its share of the time, or one that is silent would take it all. A third is the least: a slow
    /// line needs seconds, however many addresses there are.
    awaitable<void> ConnectToOneOf(const tcp::resolver::results_type& endpoints) {
        // Stands as the error when the list of addresses is empty.
        error_code failure = asio::error::host_not_found, ignored;
        for (const tcp::endpoint endpoint : endpoints) {
            // With a patience of 15 s, two addresses get 7.5 s each, and three or more get 5 s
            // each.
            m_Deadline.expires_after(Patience / std::min<std::size_t>(endpoints.size(), 3));
            m_Deadline.async_wait([self = this->shared_from_this()](error_code) {
                error_code ignored;
                // Looks at the clock and not at the error code: a handler already queued when the
                // timer was set anew must not close the next attempt's socket.
                if (self->m_Deadline.expiry() <= asio::steady_timer::clock_type::now())
                    self->Tcp().close(ignored);
            });
            Tcp().close(ignored); // the next may be of another family
            co_await Tcp().async_connect(endpoint, asio::redirect_error(use_awaitable, failure));
            if (!failure)
                co_return;
            // A dropped link must not go on to the next address.
            if (m_IsDropped)
                break;
        }
        // The timer closed the socket, or `Drop` did. In the latter case its first reason is kept.
        if (failure == asio::error::operation_aborted)
            Drop("the server doesn't answer");
        throw boost::system::system_error(failure);
    }

    /// Writes the outbox, and after it the goodbye of a closing link.
    void WriteNext() {
        // Ends the chain of writes: the handler of a failed write comes back here after `Drop`.
        if (m_IsDropped)
            return;
        const auto self = this->shared_from_this();
        if (!m_Outbox.empty()) {
            // The buffer points into the front string, which must stay in place until the handler
            // pops it. Adding to the back of a deque doesn't move it.
            m_Socket.async_write(asio::buffer(m_Outbox.front()), [self](error_code error, std::size_t) {
                self->m_Outbox.pop_front();
                if (error)
                    self->Drop(error.message());
                self->WriteNext();
            });
        } else if (m_IsClosing) {
            // Whether or not the server answers the goodbye, the socket is closed afterwards.
            m_Socket.async_close(websocket::close_code::normal, [self](error_code) { self->Drop({}); });
        }
    }

    // Setting the expiry cancels the wait before it, whose handler then gets an error and does
    // nothing. So each call starts the full time again.
    void ArmDeadline() {
        m_Deadline.expires_after(Patience);
        m_Deadline.async_wait([self = this->shared_from_this()](error_code cancelled) {
            if (!cancelled)
                self->Drop("the server doesn't answer");
        });
    }

    /// Ends whatever `Run` waits for.
    void Drop(std::string reason) {
        // The first reason wins; the clean-up call at the end of `Run` can't wipe it.
        if (!std::exchange(m_IsDropped, true))
            m_DropReason = std::move(reason);
        error_code ignored;
        m_Resolver.cancel();
        m_Deadline.cancel();
        Tcp().close(ignored);
    }

    SocketAddress m_Address;
    std::shared_ptr<SocketListener> m_Listener;
    tcp::resolver m_Resolver;
    asio::steady_timer m_Deadline;
    websocket::stream<Abrupt<Stream>> m_Socket;
    // Reused for each read, which works because `Run` has one read under way at a time.
    std::array<char, 16 * 1024> m_Piece;
    /// The first message is being written.
    std::deque<std::string> m_Outbox;
    bool m_IsClosing = false;
    bool m_IsDropped = false;
    std::string m_DropReason;
};

// Owns the I/O context and the thread that runs it; the links share both.
class IoThread final : public SocketThread {
public:
    ~IoThread() override {
        // The work guard keeps `run` from returning by itself, so `join` would wait forever
        // without this.
        m_Io.stop();
        m_Thread.join();
    }

    std::shared_ptr<SocketLink> Open(SocketAddress address, std::shared_ptr<SocketListener> listener) override {
        if (address.IsSecure)
            return Start(std::make_shared<Link<SecureStream>>(std::move(address), std::move(listener), m_Io, Tls()));
        return Start(std::make_shared<Link<tcp::socket>>(std::move(address), std::move(listener), m_Io));
    }

private:
    // The coroutine holds its own reference, so a link can finish its goodbye after the caller has
    // let go of it.
    template <class Stream>
    std::shared_ptr<SocketLink> Start(std::shared_ptr<Link<Stream>> link) {
        asio::co_spawn(m_Io, Link<Stream>::Run(link), asio::detached);
        return link;
    }

    /// Made on demand: reading the system's certificates takes a while.
    asio::ssl::context& Tls() {
        // No lock guards this, so `Open` must not be called from two threads at once.
        if (!m_Tls) {
            m_Tls.emplace(asio::ssl::context::tls_client);
            m_Tls->set_default_verify_paths();
        }
        return *m_Tls;
    }

    std::optional<asio::ssl::context> m_Tls;
    // Its destruction also destroys coroutines and handlers that are still pending, and their
    // references to links.
    asio::io_context m_Io;
    // Without it `run` would return as soon as there was no link to serve.
    asio::executor_work_guard<asio::io_context::executor_type> m_KeepRunning{m_Io.get_executor()};
    // Declared last, because the thread starts at once and uses the members above.
    std::thread m_Thread{[this] { m_Io.run(); }};
};

} // namespace

std::shared_ptr<SocketThread> SocketThread::Share() {
    // Weak, so that the thread ends with its last holder and not with the process.
    static std::weak_ptr<SocketThread> running;
    std::shared_ptr<SocketThread> thread = running.lock();
    if (!thread)
        running = thread = std::make_shared<IoThread>();
    return thread;
}

std::string SocketAddress::SchemeOf(std::string_view url) {
    const std::size_t end = url.find("://");
    std::string scheme(url.substr(0, end == url.npos ? 0 : end));
    std::ranges::transform(scheme, scheme.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return scheme;
}

std::optional<SocketAddress> SocketAddress::Parse(std::string_view url) {
    const std::string scheme = SchemeOf(url);
    // The target goes into the handshake's request line as it stands, where a space or line break
    // would split it.
    if ((scheme != "ws" && scheme != "wss") || std::ranges::any_of(url, [](unsigned char c) { return c <= ' '; }))
        return std::nullopt;
    // The fragment isn't sent to a server. The 3 skips "://".
    url = url.substr(0, url.find('#')).substr(scheme.size() + 3);

    SocketAddress address{.IsSecure = scheme == "wss"};
    address.Authority = url.substr(0, url.find_first_of("/?"));
    address.Target = url.substr(address.Authority.size());
    if (!address.Target.starts_with('/'))
        address.Target.insert(0, 1, '/');

    // The colons of a bare "[::1]" are no port separator, hence the look at the last character.
    // "[::1]:90" has port 90.
    const std::size_t colon = address.Authority.rfind(':');
    const bool hasPort = colon != std::string::npos && !address.Authority.ends_with(']');
    address.Port = hasPort ? address.Authority.substr(colon + 1) : address.IsSecure ? "443" : "80";
    address.Host = hasPort ? address.Authority.substr(0, colon) : address.Authority;
    // The brackets belong to the URL; the resolver wants "::1".
    if (address.Host.starts_with('[') && address.Host.ends_with(']'))
        address.Host = address.Host.substr(1, address.Host.size() - 2);
    if (address.Host.empty() || address.Port.empty())
        return std::nullopt;
    return address;
}

} // namespace LumoFramework
