#pragma once

#include "engine/web/WebRequest.h"
#include "framework/network/IPeer.h"
#include "framework/threads/TaskPool.h"

namespace LumoFramework {

/// One request of the `HttpClient`: a frame sent by PUT, and sent again when the transport fails. It ends with the
/// server's frame or with an answer of its own, which has the request's opcode and a JSON text as its body.
class PeerHttp final : public Engine::Object, public IPeer, public ITask, public IReference {
public:
    /// Of scaled time, from the first attempt on.
    static constexpr int TimeoutSecs = 1500;
    static constexpr int MaxResends = 5;

    void Init(std::string url, std::int16_t opCode);
    /// -1 when idle.
    std::int16_t OpCode() const { return m_OpCode; }
    void SetOpCode(std::int16_t opCode) { m_OpCode = opCode; }

    using IPeer::SendMessage;
    /// The PUT starts at once; its end is noticed only while the task runs.
    void SendMessage(Message message, int timeoutSecs) override;
    /// The answer to a request that has failed.
    IncommingMessage NetErrorMessage();

    void Start() override {}
    void Stop() override { Shut(); }
    void Update(float deltaTime) override;
    void Clear() override;
    /// Aborts the PUT that is under way.
    void Shut();
    /// Like `Shut`. The time-out goes on running, so the request still gets its one answer.
    void Dispose() { Shut(); }
    /// Ends the request with that answer.
    void HandleMessage(const IncommingMessage& message);

    /// What `HttpClient::PeerShut` is told.
    bool blockUI = false;

private:
    int DefaultTimeoutSecs() const override { return TimeoutSecs; }
    void RegisterAck(Message message, int timeoutSecs);
    void SendServerMessage();
    void HandleDataReceived(std::string_view buffer, int start);
    void TriggerTimeOutAck();

    static inline std::int32_t m_PeerIdGenerator = 10000;

    std::string m_Url;
    std::int16_t m_OpCode = -1;
    Message m_Message;
    std::optional<Engine::WebRequest> m_MotorWebRequest;
    /// Failed attempts so far.
    int m_RetryCnt = 0;
    /// The address or the body made a PUT impossible.
    bool m_IsUnsendable = false;
};

} // namespace LumoFramework
