#pragma once

#include "framework/network/BaseClient.h"
#include "framework/network/PeerHttp.h"

namespace LumoFramework {

/// The client of the login service. A request that fails, or whose answer nobody handles, ends with a message under
/// the request's own opcode.
class HttpClient final : public BaseClient {
public:
    explicit HttpClient(std::string url = {});
    ~HttpClient() override { Shut(); }

    void SetUrl(std::string url) { m_Url = std::move(url); }
    const std::string& GetUrL() const { return m_Url; }

    /// Before each answer is handled, with its peer's `blockUI`.
    Engine::Event<bool> PeerShut;
    /// Replaces all listeners of `PeerShut`.
    void SetShutPeerListener(Engine::Callback<void(bool)> target);

    using BaseClient::SendMessage;
    /// Every request waits `PeerHttp::TimeoutSecs`, whatever the argument. A login that finds all places taken gets
    /// that of the oldest login: a service that hangs would otherwise keep them, and its later answers would go
    /// unheard.
    void SendMessage(Message message, int timeoutSecs) override;
    /// Whether a request still waits for its end.
    bool IsBusy() const { return !m_HttpTasks.WaitTasks().empty() || !m_HttpTasks.WorkingTasks().empty(); }
    void Update(float deltaTime) override { m_HttpTasks.Update(deltaTime); }
    void Shut() override { m_HttpTasks.ClearAllTask(); }

private:
    void GiveUpOldestLogin();
    void HandleMessage(const IncommingMessage& message);
    /// False when the opcode has no handler.
    bool Deliver(const IncommingMessage& message);
    void OnHandlerFailed(const IncommingMessage& message, const std::exception& error) override;

    std::string m_Url;
    TaskPool<PeerHttp> m_HttpTasks;
    bool m_HandlerFailed = false;
};

} // namespace LumoFramework
