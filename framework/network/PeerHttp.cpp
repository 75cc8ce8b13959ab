/*
 * Carries one HTTP request from its PUT to a single answer. `SendMessage` numbers and keeps the
 * message, starts the time-out and sends; `Update` then polls the transfer and sends the kept
 * message again after a failure. A server frame, a final failure and the time-out all end in
 * `HandleMessage`, which stops the transfer and the timer before it tells the receiver. `Clear`
 * readies the object for its next request.
 */
#include "framework/network/PeerHttp.h"

#include "engine/core/Log.h"
#include "framework/timers/TimersManager.h"

namespace LumoFramework {

void PeerHttp::Init(std::string url, std::int16_t opCode) {
    m_Url = std::move(url);
    m_OpCode = opCode;
}

void PeerHttp::SendMessage(Message message, int timeoutSecs) {
    RegisterAck(std::move(message), timeoutSecs);
    SendServerMessage();
}

void PeerHttp::RegisterAck(Message message, int timeoutSecs) {
    m_Message = std::move(message);
    // Shared by all peers, so the first id is 10001. It is given once per message, and a resend
    // carries the same one.
    m_Message.AckRequestId = ++m_PeerIdGenerator;
    TimersManager::SetTimer(static_cast<float>(timeoutSecs), {this, &PeerHttp::TriggerTimeOutAck}, TIME::DELTA_TIME);
}

void PeerHttp::SendServerMessage() {
    Shut();
    try {
        m_MotorWebRequest = Engine::WebRequest::Put(m_Url, m_Message.ToBytes());
        m_MotorWebRequest->Send();
    } catch (const std::exception& error) {
        Engine::Log::Error(error.what());
        // Only noted here; the next `Update` answers. The receiver is thus never called from
        // inside `SendMessage`.
        m_IsUnsendable = true;
    }
}

void PeerHttp::Update(float) {
    using Result = Engine::WebRequest::Result;
    if (m_IsUnsendable)
        return HandleMessage(NetErrorMessage());
    if (!m_MotorWebRequest)
        return;

    // The first attempt and five resends may fail: the sixth failure raises the count to 6, above
    // `MaxResends`, and gives the error answer.
    const Result result = m_MotorWebRequest->Poll();
    if (result == Result::InProgress)
        return;
    if (result == Result::Success)
        HandleDataReceived(m_MotorWebRequest->Bytes(), 0);
    else if (++m_RetryCnt > MaxResends)
        HandleMessage(NetErrorMessage());
    else
        SendServerMessage();
}

// `buffer` points into the web request, which `HandleMessage` destroys, so the factory must copy
// the body. A frame that can't be read isn't requested again.
void PeerHttp::HandleDataReceived(std::string_view buffer, int start) {
    if (const std::optional<IncommingMessage> message = MessageHelper::FromBytes(buffer, start, this))
        HandleMessage(*message);
    else
        HandleMessage(NetErrorMessage());
}

void PeerHttp::HandleMessage(const IncommingMessage& message) {
    // The receiver gives this task back to the pool, which may let go of it.
    const std::shared_ptr<Object> self = KeepAlive();
    Shut();
    TimersManager::ClearTimer({this, &PeerHttp::TriggerTimeOutAck});
    MessageReceived(message);
}

void PeerHttp::TriggerTimeOutAck() {
    IncommingMessage timeout(m_OpCode, R"({"code":501})", this);
    timeout.SetStatus(ResponseStatus::Timeout);
    HandleMessage(timeout);
}

IncommingMessage PeerHttp::NetErrorMessage() {
    IncommingMessage error(m_OpCode, R"({"code":500})", this);
    error.SetStatus(ResponseStatus::Error);
    return error;
}

void PeerHttp::Shut() {
    m_MotorWebRequest.reset();
    m_IsUnsendable = false;
}

void PeerHttp::Clear() {
    Shut();
    TimersManager::ClearTimer({this, &PeerHttp::TriggerTimeOutAck});
    // Otherwise the next request's answer would also go to this one's receiver.
    MessageReceived.Clear();
    Init({}, -1);
    m_Message = {};
    m_RetryCnt = 0;
}

} // namespace LumoFramework
