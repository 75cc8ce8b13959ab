#pragma once

#include "devserver/Faults.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <vector>

/// Stands in for the game's servers, all on one loopback port and on a thread of its own:
///
///     PUT /versionCheck                                  version check and install report
///     GET /<any>/Android/<any>/v<any>/<version>/<file>   the file <ResourceFolder>/<version>/<file>
///     PUT /login                                         account login
///     WebSocket /game                                    game session
///
/// Its operations are for the one thread that owns it.
class DevServer {
public:
    struct Options {
        /// 0 takes any free port, and keeps it for later starts.
        std::uint16_t Port = 0;
        /// Holds one folder per resource version, named by its number, with "AssetbundleInfo" and the bundles. It is
        /// read at every request, so a version can be added while the server runs. Empty offers no updates.
        std::filesystem::path ResourceFolder;
        /// Empty keeps the players in memory only.
        std::filesystem::path PlayersFile;
        /// With these two PEM files the server speaks https and wss, and nothing else.
        std::filesystem::path CertificateFile;
        std::filesystem::path KeyFile;
        /// Whether new players still have the tutorial battle before them.
        bool Tutorial = false;
        /// The sources of the game's tables. Without them a stage has no levels, and nothing is for sale.
        std::filesystem::path TablesFolder;
        /// Whether to keep every request for `Requests`.
        bool KeepRequests = false;
        /// Gets a line per request, on the server's thread.
        std::function<void(const std::string&)> Log;
    };

    /// Throws when the players' file exists and can't be read.
    explicit DevServer(Options options);
    DevServer();
    ~DevServer();

    /// Listens when it returns. Throws when the port is taken or the certificate can't be used.
    void Start();
    /// Drops every connection without a goodbye, as a crash would. Players, faults and kept requests stay.
    void Stop();

    std::uint16_t Port() const;
    /// "http://127.0.0.1:<port>", or https.
    std::string Url() const;
    std::string LoginUrl() const { return Url() + "/login"; }
    std::string SocketUrl() const;
    /// What the client puts before "/Android/Release/v".
    std::string ResourceUrl() const { return Url() + "/tarn"; }

    /// Makes the requests of a target fail, in place of its earlier fault. A target is an opcode, "versionCheck",
    /// "connect" (the opening of a WebSocket) or the name of a resource file.
    void Misbehave(const std::string& target, Fault fault);
    void Misbehave(int opCode, Fault fault) { Misbehave(std::to_string(opCode), std::move(fault)); }
    /// Ends all faults.
    void Behave();
    /// Has `hook` called with the target of each later request, on the server's thread, before its fault is looked up.
    /// The whole server stands still until it returns.
    void BeforeEachRequest(std::function<void(const std::string& target)> hook);

    /// Sends `bytes`, whatever they are, as one message on every open WebSocket.
    void Push(std::string bytes);

    struct Request {
        std::string Target;
        /// The whole frame or JSON text; the path for a resource file.
        std::string Bytes;
    };
    /// What came in, oldest first: of one target, or of all.
    std::vector<Request> Requests(std::string_view target = {}) const;

private:
    struct State;
    class Listener;

    std::unique_ptr<State> m_State;
    std::unique_ptr<Listener> m_Listener;
};
