#pragma once

#include "framework/core/IModule.h"
#include "framework/network/SocketWsClient.h"

namespace LumoFramework {

/// The module through which code and scripts reach the network. It owns the HTTP client and the WebSocket client and
/// ticks them; an operation on a client that isn't there does nothing. Time-outs are whole seconds.
class NetworkManager : public IModule {
public:
    static void Describe(Engine::TypeBuilder<NetworkManager>& type);

    NetworkManager();

    void Init() override;
    void Execute(float deltaTime) override;
    void Shut() override;

    void SetHttpClient(std::shared_ptr<BaseClient> client) { m_HttpClient = std::move(client); }
    /// Throws when the client is no `HttpClient`.
    void SetHttpUrl(std::string url);
    /// The HTTP client waits 1500 s, whatever the time-out.
    void SendHttpMessage(std::int16_t opCode, const Protocol::AnyMessage& imessage, int timeoutSecs);
    void SendHttpMessage(std::int16_t opCode, std::string data, int timeoutSecs);
    void SetHttpHandler(std::int16_t opCode, IncommingMessageHandler handlerMethod);
    void SetHttpResponseHandler(IncommingMessageHandler messageHandler);
    void RemoveHttpHandler(std::int16_t opCode);

    /// Null until the game installs its own, which it must do before `Init`.
    SocketWsClient* SwsClient() const { return m_SocketWsClient.get(); }
    void SetSwsClient(std::shared_ptr<SocketWsClient> client) { m_SocketWsClient = std::move(client); }
    void Connect(std::string url);
    /// Does nothing, like the next: to reconnect is to `Connect` again.
    void Reconnect() {}
    void WSDisconnect() {}
    /// Runs once, at the next connection.
    void SetConnectedCallback(Engine::Action callback) { m_ConnectedCallback = std::move(callback); }

    /// Queued while the socket is down, until `SendDelayedMessages`.
    void SendSocketMessage(std::int16_t CSOpcode, const Protocol::AnyMessage& imessage, int timeoutSecs);
    void SendSocketMessage(std::int16_t CSOpcode, std::string data, int timeoutSecs);
    void SendDelayedMessages();
    void SetSocketHandler(std::int16_t opCode, IncommingMessageHandler handlerMethod);
    void SetSocketResponseHandler(IncommingMessageHandler handlerMethod);
    void RemoveSocketHandle(std::int16_t opCode);

private:
    void OnSocketConnected();
    void OnSocketDisConnected();

    std::shared_ptr<BaseClient> m_HttpClient;
    std::shared_ptr<SocketWsClient> m_SocketWsClient;
    Engine::Action m_ConnectedCallback;
};

} // namespace LumoFramework
