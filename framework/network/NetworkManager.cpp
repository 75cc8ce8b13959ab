/*
 * Passes calls from the game and its scripts to an HTTP client and a WebSocket client, and keeps
 * no messages or handlers itself. `Init` subscribes to the socket's connection events, `Execute`
 * ticks both clients on each call, and `Shut` stops them and unsubscribes. Protobuf messages are
 * encoded first and then take the same path as the raw bytes that scripts send. The HTTP client
 * exists from construction on, whereas the socket client has to be installed.
 */
#include "framework/network/NetworkManager.h"

#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "framework/network/HttpClient.h"
#include "framework/util/LoggerHelper.h"

namespace LumoFramework {

void NetworkManager::Describe(Engine::TypeBuilder<NetworkManager>& type) {
    // Scripts encode their messages themselves, so they get the overloads that take bytes.
    using SendBytes = void (NetworkManager::*)(std::int16_t, std::string, int);
    // Scripts find the members by these strings, so renaming a C++ method doesn't rename it for
    // them, and changing a string breaks the scripts that use it. A new method stays unknown to
    // scripts until it is listed here.
    type.Base<IModule>()
        .Property("SwsClient", &NetworkManager::SwsClient, &NetworkManager::SetSwsClient)
        .Method("SetHttpClient", &NetworkManager::SetHttpClient)
        .Method("SetHttpUrl", &NetworkManager::SetHttpUrl)
        .Method("SendHttpMessage", static_cast<SendBytes>(&NetworkManager::SendHttpMessage))
        .Method("SetHttpHandler", &NetworkManager::SetHttpHandler)
        .Method("SetHttpResponseHandler", &NetworkManager::SetHttpResponseHandler)
        .Method("RemoveHttpHandler", &NetworkManager::RemoveHttpHandler)
        .Method("Connect", &NetworkManager::Connect)
        .Method("Reconnect", &NetworkManager::Reconnect)
        .Method("WSDisconnect", &NetworkManager::WSDisconnect)
        .Method("SetSocketHandler", &NetworkManager::SetSocketHandler)
        .Method("RemoveSocketHandle", &NetworkManager::RemoveSocketHandle)
        .Method("SetSocketResponseHandler", &NetworkManager::SetSocketResponseHandler)
        .Method("SendSocketMessage", static_cast<SendBytes>(&NetworkManager::SendSocketMessage))
        .Method("SendDelayedMessages", &NetworkManager::SendDelayedMessages)
        .Method("SetConnectedCallback", &NetworkManager::SetConnectedCallback);
}

NetworkManager::NetworkManager() : m_HttpClient(std::make_shared<HttpClient>()) {}

// Nothing else subscribes to the events. A socket client that is installed after this has run can
// connect and send, but the connected callback never hears of it.
void NetworkManager::Init() {
    if (!m_SocketWsClient)
        return;
    m_SocketWsClient->Connected.Add({this, &NetworkManager::OnSocketConnected});
    m_SocketWsClient->Disconnected.Add({this, &NetworkManager::OnSocketDisConnected});
}

void NetworkManager::Execute(float deltaTime) {
    // Held, since a handler may replace its own client.
    if (const auto client = m_HttpClient)
        client->Update(deltaTime);
    // Read only now, after the HTTP client's tick: when an HTTP handler has installed another
    // socket client, the new one is ticked.
    if (const auto client = m_SocketWsClient)
        client->Update(deltaTime);
}

void NetworkManager::Shut() {
    if (m_HttpClient)
        m_HttpClient->Shut();
    if (!m_SocketWsClient)
        return;
    // Shut down before the handlers are removed, so a disconnection that is reported on the way
    // still reaches the log. The pairs of object and method must be the same as in `Init` to be
    // found. Both clients stay owned by the module afterwards.
    m_SocketWsClient->Shut();
    m_SocketWsClient->Connected.Remove({this, &NetworkManager::OnSocketConnected});
    m_SocketWsClient->Disconnected.Remove({this, &NetworkManager::OnSocketDisConnected});
}

void NetworkManager::OnSocketConnected() {
    Engine::Log::Info("游戏服务器已连接"); // "the game server is connected"
    LoggerHelper::Guard(m_ConnectedCallback);
    // A later connection finds nothing to run, unless a new callback has been set by then.
    m_ConnectedCallback = nullptr;
}

void NetworkManager::OnSocketDisConnected() {
    Engine::Log::Info("游戏服务器已断开连接"); // "the game server is disconnected"
}

void NetworkManager::SetHttpUrl(std::string url) {
    // `SendMessage` and the handlers go through `BaseClient`, but the address needs the concrete
    // class. The cast is to a reference, so a client of another class ends in `std::bad_cast`
    // instead of being passed over.
    if (m_HttpClient)
        dynamic_cast<HttpClient&>(*m_HttpClient).SetUrl(std::move(url));
}

void NetworkManager::SendHttpMessage(std::int16_t opCode, const Protocol::AnyMessage& imessage, int timeoutSecs) {
    SendHttpMessage(opCode, Protocol::Encode(imessage), timeoutSecs);
}

void NetworkManager::SendHttpMessage(std::int16_t opCode, std::string data, int timeoutSecs) {
    if (m_HttpClient)
        m_HttpClient->SendMessage(opCode, std::move(data), timeoutSecs);
}

// The handler lives in the client, not in the module. After `SetHttpClient` the new client knows
// none of the handlers that were set here before, and they have to be set again.
void NetworkManager::SetHttpHandler(std::int16_t opCode, IncommingMessageHandler handlerMethod) {
    if (m_HttpClient)
        m_HttpClient->SetHandler(opCode, std::move(handlerMethod));
}

void NetworkManager::SetHttpResponseHandler(IncommingMessageHandler messageHandler) {
    if (m_HttpClient)
        m_HttpClient->SetResponseHandler(std::move(messageHandler));
}

void NetworkManager::RemoveHttpHandler(std::int16_t opCode) {
    if (m_HttpClient)
        m_HttpClient->RemoveHandler(opCode);
}

void NetworkManager::Connect(std::string url) {
    if (m_SocketWsClient)
        m_SocketWsClient->Connect(std::move(url));
}

void NetworkManager::SendSocketMessage(std::int16_t CSOpcode, const Protocol::AnyMessage& imessage, int timeoutSecs) {
    SendSocketMessage(CSOpcode, Protocol::Encode(imessage), timeoutSecs);
}

// Queueing is the client's work. With no client installed the message is dropped, and a client
// that is installed later won't send it.
void NetworkManager::SendSocketMessage(std::int16_t CSOpcode, std::string data, int timeoutSecs) {
    if (m_SocketWsClient)
        m_SocketWsClient->SendSocketMessage(CSOpcode, std::move(data), timeoutSecs);
}

void NetworkManager::SendDelayedMessages() {
    if (m_SocketWsClient)
        m_SocketWsClient->SendDelayedMessages();
}

// The same holds for handlers: one that is set before the socket client is installed is lost, so
// the client has to come first.
void NetworkManager::SetSocketHandler(std::int16_t opCode, IncommingMessageHandler handlerMethod) {
    if (m_SocketWsClient)
        m_SocketWsClient->SetHandler(opCode, std::move(handlerMethod));
}

void NetworkManager::SetSocketResponseHandler(IncommingMessageHandler handlerMethod) {
    if (m_SocketWsClient)
        m_SocketWsClient->SetResponseHandler(std::move(handlerMethod));
}

void NetworkManager::RemoveSocketHandle(std::int16_t opCode) {
    if (m_SocketWsClient)
        m_SocketWsClient->RemoveHandler(opCode);
}

} // namespace LumoFramework
