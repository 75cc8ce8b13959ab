/*
 * Serves a game client on the loopback address, over HTTP and WebSocket and with TLS if there is a
 * certificate, and can be told to misbehave. Requests and socket messages pass `Admit`, which
 * notes them and picks a fault; that fault may delay, drop, replace or damage what the services
 * answer. One thread runs the connections as coroutines, so services and sessions need no lock,
 * while faults, noted requests and the hook are shared with the callers' threads under one. The
 * state outlives a stop, the connections don't.
 */
#include "devserver/DevServer.h"

#include "devserver/GameService.h"
#include "devserver/ResourceService.h"
#include "protocol/ErrorConstants.h"

#include <utility> // Boost 1.74 uses std::exchange without including this

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <fmt/core.h>

#include <deque>
#include <map>
#include <mutex>
#include <thread>

namespace asio = boost::asio;
namespace http = boost::beast::http;
namespace websocket = boost::beast::websocket;
using asio::awaitable;
using asio::use_awaitable;
using asio::ip::tcp;
using Protocol::Frame;

namespace {

using HttpRequest = http::request<http::string_body>;
// In bytes, 65536; bounds both an HTTP body and a socket message.
constexpr std::size_t LongestRequest = 1 << 16;

// False without a fault, so callers needn't test for one first.
bool Is(const std::optional<Fault>& fault, Fault::Kind kind) {
    return fault && fault->What == kind;
}

// Socket messages and login bodies are told apart by their op code, written in decimal.
std::string TargetOfFrame(std::string_view bytes) {
    const auto frame = Frame::Parse(bytes);
    return frame ? std::to_string(frame->OpCode) : "no frame";
}

// The name under which a fault is looked up. An upgrade is "connect" whatever its path, and
// "/a/b/list.txt" becomes "list.txt". A path without a slash stays whole, because `npos + 1` is 0.
std::string TargetOf(const HttpRequest& request) {
    const std::string path(request.target());
    if (websocket::is_upgrade(request))
        return "connect";
    return path == "/login" ? TargetOfFrame(request.body()) : path.substr(path.rfind('/') + 1);
}

/// What the fault answers in place of the service, if it does.
std::optional<std::string> FalseAnswer(const std::optional<Fault>& fault, std::string_view bytes) {
    // Bytes that are no frame count as an empty one, so a notice can still be built.
    const Frame request = Frame::Parse(bytes).value_or(Frame{});
    if (Is(fault, Fault::ErrorNotice))
        return GameService::ErrorNotice(request, fault->ErrorId);
    if (Is(fault, Fault::NotLoggedIn))
        return GameService::NotLoggedIn(request);
    if (Is(fault, Fault::Replace))
        return fault->Bytes;
    return std::nullopt;
}

void DamageIfAsked(const std::optional<Fault>& fault, std::string& answer) {
    // Flips all bits of the last byte, such as 0x41 to 0xBE. The length stays the same, and an
    // empty answer has no last byte to flip.
    if (Is(fault, Fault::Damage) && !answer.empty())
        answer.back() = static_cast<char>(~answer.back());
}

// Suspends only the coroutine that waits; the other connections go on.
awaitable<void> WaitFor(const Fault& fault) {
    asio::steady_timer timer(co_await asio::this_coro::executor, fault.Wait);
    co_await timer.async_wait(use_awaitable);
}

awaitable<void> DelayIfAsked(const std::optional<Fault>& fault) {
    if (Is(fault, Fault::Delay))
        co_await WaitFor(*fault);
}

template <class Stream>
awaitable<void> WriteResponse(Stream& stream, std::string_view response, const std::optional<Fault>& fault) {
    // A slow response goes out in at most ten pieces, with a wait before each: 95 bytes make nine
    // pieces of 10 and one of 5. The added 1 keeps the piece above zero for fewer than 10 bytes,
    // where the loop would never end.
    const std::size_t piece = Is(fault, Fault::Slow) ? response.size() / 10 + 1 : response.size();
    for (; !response.empty(); response.remove_prefix(std::min(piece, response.size()))) {
        if (Is(fault, Fault::Slow))
            co_await WaitFor(*fault);
        co_await asio::async_write(stream, asio::buffer(response.substr(0, piece)), use_awaitable);
    }
}

/// An open WebSocket, whatever its stream.
class Session {
public:
    virtual ~Session() = default;
    /// Queues one binary message.
    virtual void Send(std::string bytes) = 0;

    /// 0 before the login.
    std::int64_t AccountId = 0;
};

// Beast allows one write at a time on a stream, so messages queue in the outbox. Its front is the
// message being written and stays there until the write is done. Runs on the server's thread only.
template <class Stream>
class SocketSession : public Session, public std::enable_shared_from_this<SocketSession<Stream>> {
public:
    explicit SocketSession(Stream stream) : Socket(std::move(stream)) {
        Socket.binary(true);
        Socket.read_message_max(LongestRequest);
    }

    void Send(std::string bytes) override {
        m_Outbox.push_back(std::move(bytes));
        // A size of 1 means that no write is under way; otherwise the handler of the current write
        // comes to this message by itself. Before the handshake is done, messages only queue.
        if (m_IsOpen && m_Outbox.size() == 1)
            WriteNext();
    }

    awaitable<void> Accept(const HttpRequest& upgrade) {
        co_await Socket.async_accept(upgrade, use_awaitable);
        m_IsOpen = true;
        // Starts on what was queued during the handshake.
        if (!m_Outbox.empty())
            WriteNext();
    }

    websocket::stream<Stream> Socket;

private:
    void WriteNext() {
        // The buffer points into the front message, which a deque leaves in place when more are
        // appended. The handler's `self` keeps the session alive until the write ends.
        Socket.async_write(asio::buffer(m_Outbox.front()),
                           [self = this->shared_from_this()](boost::system::error_code error, std::size_t) {
                               self->m_Outbox.pop_front();
                               if (!error && !self->m_Outbox.empty())
                                   self->WriteNext();
                           });
    }

    bool m_IsOpen = false;
    std::deque<std::string> m_Outbox;
};

} // namespace

/// What outlasts a stop. The services belong to the server's thread; faults and requests are shared under the lock.
struct DevServer::State {
    explicit State(Options options)
        : Settings(std::move(options)),
          Game(Settings.PlayersFile, Settings.Tutorial, ServerTables(Settings.TablesFolder)),
          Resources(Settings.ResourceFolder) {}

    bool IsSecure() const { return !Settings.CertificateFile.empty(); }
    std::string SocketUrl() const {
        return fmt::format("{0}://127.0.0.1:{1}/game", IsSecure() ? "wss" : "ws", Settings.Port);
    }

    void Log(const std::string& line) const {
        if (Settings.Log)
            Settings.Log(line);
    }

    /// Notes a request, and tells which fault it meets.
    std::optional<Fault> Admit(const std::string& target, std::string_view bytes) {
        Log(fmt::format("request {0}, {1} bytes", target, bytes.size()));
        std::unique_lock lock(Lock);
        // The hook runs on a copy and without the lock, so it may call `Misbehave` or `Behave`
        // without a deadlock. The fault is looked up afterwards, so a hook can still set one for
        // this very request.
        if (const auto hook = Hook) {
            lock.unlock();
            hook(target);
            lock.lock();
        }
        if (Settings.KeepRequests)
            Requests.push_back({target, std::string(bytes)});
        const auto found = Faults.find(target);
        // Counts down from a positive number: with 2, two requests meet the fault and the third
        // doesn't. A negative number never runs out.
        if (found == Faults.end() || found->second.Times == 0)
            return std::nullopt;
        if (found->second.Times > 0)
            --found->second.Times;
        return found->second;
    }

    // Must stay ahead of the services, which are built from it.
    Options Settings;
    GameService Game;
    ResourceService Resources;

    std::mutex Lock;
    std::map<std::string, Fault> Faults;
    std::vector<Request> Requests;
    std::function<void(const std::string&)> Hook;
};

/// The server from a start to the next stop: its port, its connections and the thread that serves them.
class DevServer::Listener {
public:
    // Throws when the port can't be bound.
    explicit Listener(State& state)
        : m_State(state), m_Acceptor(m_Io, {asio::ip::address_v4::loopback(), state.Settings.Port}) {
        if (state.IsSecure()) {
            m_Tls.emplace(asio::ssl::context::tls_server);
            m_Tls->use_certificate_chain_file(state.Settings.CertificateFile);
            m_Tls->use_private_key_file(state.Settings.KeyFile, asio::ssl::context::pem);
        }
        // With port 0 the system picks one. It is written back, so that the URLs name it and the
        // next start asks for the same port.
        state.Settings.Port = m_Acceptor.local_endpoint().port();
        // Only queued here; it begins once the thread runs the context.
        asio::co_spawn(m_Io, Accept(), asio::detached);
        // Comes last, when all that the thread uses is ready.
        m_Thread = std::thread([this] { m_Io.run(); });
    }

    ~Listener() {
        // Drops the pending work instead of finishing it. The join must follow before the members
        // go, since the thread still uses them.
        m_Io.stop();
        m_Thread.join();
    }

    void Push(std::string bytes) {
        // Posted, because the sessions and their outboxes belong to the server's thread. Each open
        // session gets its own copy, logged in or not.
        asio::post(m_Io, [this, bytes = std::move(bytes)] {
            for (const auto& entry : m_Sessions)
                if (const auto session = entry.lock())
                    session->Send(bytes);
        });
    }

private:
    awaitable<void> Accept() {
        for (;;) {
            try {
                tcp::socket socket = co_await m_Acceptor.async_accept(use_awaitable);
                // Each connection has its own coroutine, so the loop can accept the next one at
                // once.
                asio::co_spawn(m_Io, Serve(std::move(socket)), asio::detached);
            } catch (const boost::system::system_error& error) {
                m_State.Log(fmt::format("can't accept a connection: {0}", error.what()));
            }
        }
    }

    awaitable<void> Serve(tcp::socket socket) {
        try {
            socket.set_option(tcp::no_delay(true));
            if (m_Tls) {
                asio::ssl::stream<tcp::socket> stream(std::move(socket), *m_Tls);
                co_await stream.async_handshake(asio::ssl::stream_base::server, use_awaitable);
                co_await ServeHttp(stream);
            } else {
                co_await ServeHttp(socket);
            }
        } catch (const boost::system::system_error&) {
            // The client has gone, or speaks no HTTP: the usual end of a connection.
        } catch (const std::exception& error) {
            m_State.Log(fmt::format("connection dropped: {0}", error.what()));
        }
    }

    template <class Stream>
    awaitable<void> ServeHttp(Stream& stream) {
        // Kept across requests, because a read may already take in the start of the next one.
        boost::beast::flat_buffer buffer;
        for (;;) {
            // A parser reads a single message, so each request needs a new one.
            http::request_parser<http::string_body> parser;
            parser.body_limit(LongestRequest);
            co_await http::async_read(stream, buffer, parser, use_awaitable);
            const HttpRequest& request = parser.get();
            // A GET has its target noted, any other request its body.
            const std::string bytes =
                request.method() == http::verb::get ? std::string(request.target()) : request.body();
            const std::optional<Fault> fault = m_State.Admit(TargetOf(request), bytes);

            co_await DelayIfAsked(fault);
            // Returning destroys the stream and so closes the connection. A withheld answer keeps
            // it open and goes on to the next request.
            if (Is(fault, Fault::Close))
                co_return;
            if (Is(fault, Fault::Withhold))
                continue;
            // Delay is the only fault that still lets the socket open. With another, the upgrade
            // gets a plain HTTP response.
            if (websocket::is_upgrade(request) && request.target() == "/game" && (!fault || Is(fault, Fault::Delay))) {
                // The stream moves into the session, so this loop can't go on with it. `request`
                // stays valid, as its parser lives in this suspended frame.
                co_await ServeSession(std::make_shared<SocketSession<Stream>>(std::move(stream)), request);
                co_return;
            }

            const std::string response = Respond(request, fault);
            co_await WriteResponse(stream, response, fault);
            // After a body that was cut short, the close shows the client that no more will come.
            if (Is(fault, Fault::CutShort) || !request.keep_alive())
                co_return;
        }
    }

    /// The response with its header, as it goes on the wire.
    std::string Respond(const HttpRequest& request, const std::optional<Fault>& fault) {
        std::optional<std::string> answer = FalseAnswer(fault, request.body());
        // Neither a false answer nor a refusal reaches the services, so their state stays as it
        // was.
        if (!answer && !Is(fault, Fault::Refuse))
            answer = Route(request);
        const char* status = answer ? "200 OK" : Is(fault, Fault::Refuse) ? "503 Service Unavailable" : "404 Not Found";

        std::string body = std::move(answer).value_or("");
        DamageIfAsked(fault, body);
        // States the full length even when the body is cut short: for 100 bytes it says 100, and
        // 50 follow.
        std::string response = fmt::format("HTTP/1.1 {0}\r\nContent-Length: {1}\r\n\r\n", status, body.size());
        response.append(body, 0, Is(fault, Fault::CutShort) ? body.size() / 2 : body.size());
        return response;
    }

    // Any GET is a file request. No value means that nothing answers, which becomes a 404.
    std::optional<std::string> Route(const HttpRequest& request) {
        if (request.method() == http::verb::get)
            return m_State.Resources.ReadFile(std::string(request.target()));
        if (request.method() == http::verb::put && request.target() == "/versionCheck")
            return m_State.Resources.AnswerVersionCheck(request.body());
        if (request.method() == http::verb::put && request.target() == "/login")
            return m_State.Game.AnswerLogin(request.body(), m_State.SocketUrl());
        return std::nullopt;
    }

    template <class Stream>
    awaitable<void> ServeSession(std::shared_ptr<SocketSession<Stream>> session, const HttpRequest& upgrade) {
        // Listed first, so that no push is lost once the client has seen the socket open.
        std::erase_if(m_Sessions, [](const auto& entry) { return entry.expired(); });
        m_Sessions.push_back(session);
        co_await session->Accept(upgrade);

        for (;;) {
            std::string bytes;
            auto buffer = asio::dynamic_buffer(bytes);
            // Throws when the client has gone, which ends the session in `Serve`.
            co_await session->Socket.async_read(buffer, use_awaitable);
            const std::optional<Fault> fault = m_State.Admit(TargetOfFrame(bytes), bytes);

            co_await DelayIfAsked(fault);
            // A socket message has no status line to refuse with, so Refuse closes the connection
            // like Close.
            if (Is(fault, Fault::Close) || Is(fault, Fault::Refuse))
                co_return;
            if (!Is(fault, Fault::Withhold))
                Answer(*session, bytes, fault);
        }
    }

    void Answer(Session& session, const std::string& bytes, const std::optional<Fault>& fault) {
        // The service never sees the message, so a false answer to a login logs nobody in.
        if (auto answer = FalseAnswer(fault, bytes))
            return session.Send(std::move(*answer));

        // The service gets the session's account id along with the message; a different id
        // afterwards means that another account is now on this session.
        const std::int64_t before = session.AccountId;
        for (std::string& answer : m_State.Game.AnswerSession(bytes, session.AccountId)) {
            DamageIfAsked(fault, answer);
            // Halves are rounded down: 9 bytes become 4.
            if (Is(fault, Fault::CutShort))
                answer.resize(answer.size() / 2);
            session.Send(std::move(answer));
        }
        if (session.AccountId != before)
            LogOutOthers(session);
    }

    /// An account has one session: the older ones are told so, and count as not logged in from then on.
    void LogOutOthers(const Session& newest) {
        for (const auto& entry : m_Sessions) {
            const auto session = entry.lock();
            if (!session || session.get() == &newest || session->AccountId != newest.AccountId)
                continue;
            session->AccountId = 0;
            session->Send(GameService::ErrorNotice({}, Protocol::ErrorConstants::ACCOUNT_DEVICE_LOGIN));
        }
    }

    State& m_State;
    // Empty without a certificate. Declared before `m_Io`, so it outlives the connections that use
    // it.
    std::optional<asio::ssl::context> m_Tls;
    /// Owns the connections: their coroutines go when it does.
    asio::io_context m_Io;
    // Declared after `m_Io`, because it has to go before its context does.
    tcp::acceptor m_Acceptor;
    // Weak, since a session belongs to its coroutine and its pending writes. Entries of closed
    // connections expire, and the next session to open sweeps them out.
    std::vector<std::weak_ptr<Session>> m_Sessions;
    std::thread m_Thread;
};

// Builds the state only; nothing listens before `Start`.
DevServer::DevServer(Options options) : m_State(std::make_unique<State>(std::move(options))) {}
DevServer::DevServer() : DevServer(Options{}) {}
DevServer::~DevServer() = default;

// Does nothing while the server runs. After a stop it serves the same state again.
void DevServer::Start() {
    if (!m_Listener)
        m_Listener = std::make_unique<Listener>(*m_State);
}

// Waits for the server's thread to end, so it must not be called from the hook, which runs on that
// thread.
void DevServer::Stop() {
    m_Listener.reset();
}

// If the options ask for port 0, the real number is known only after the first start.
std::uint16_t DevServer::Port() const {
    return m_State->Settings.Port;
}

std::string DevServer::Url() const {
    return fmt::format("{0}://127.0.0.1:{1}", m_State->IsSecure() ? "https" : "http", Port());
}

std::string DevServer::SocketUrl() const {
    return m_State->SocketUrl();
}

// Replaces an earlier fault for the same target, along with what was left of its count. The target
// is a name as `TargetOf` or `TargetOfFrame` makes it.
void DevServer::Misbehave(const std::string& target, Fault fault) {
    const std::lock_guard lock(m_State->Lock);
    m_State->Faults[target] = std::move(fault);
}

// The noted requests and the hook stay.
void DevServer::Behave() {
    const std::lock_guard lock(m_State->Lock);
    m_State->Faults.clear();
}

// The hook is called on the server's thread, which answers nobody until it returns. An empty
// function removes it.
void DevServer::BeforeEachRequest(std::function<void(const std::string&)> hook) {
    const std::lock_guard lock(m_State->Lock);
    m_State->Hook = std::move(hook);
}

// Dropped when the server is stopped; it isn't kept for the next start.
void DevServer::Push(std::string bytes) {
    if (m_Listener)
        m_Listener->Push(std::move(bytes));
}

// Returns a copy made under the lock, in the order of arrival. An empty target selects all
// requests, and without `KeepRequests` there are none.
std::vector<DevServer::Request> DevServer::Requests(std::string_view target) const {
    const std::lock_guard lock(m_State->Lock);
    std::vector<Request> requests;
    std::ranges::copy_if(m_State->Requests, std::back_inserter(requests),
                         [&](const Request& request) { return target.empty() || request.Target == target; });
    return requests;
}
