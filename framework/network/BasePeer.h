#pragma once

#include "framework/network/IPeer.h"

namespace LumoFramework {

/// A peer of the game session. It watches the requests of `OpcodeMap`: one that isn't answered in time gets the
/// answer `CS_TIMEOUT`, and its real answer is dropped should it still come.
class BasePeer : public IPeer {
public:
    virtual ~BasePeer() = default;

    /// Grows with every message that any peer is given.
    static std::int32_t LastRequestId() { return m_PeerIdGenerator; }

    using IPeer::SendMessage;
    void SendMessage(Message message, int timeoutSecs) override;
    void HandleDataReceived(std::string_view buffer, int start);
    virtual void HandleMessage(const IncommingMessage& message) { MessageReceived(message); }
    /// Fires the time-outs that are due. They count the engine's scaled time, not the argument.
    virtual void Update(float elapseSeconds);
    /// From now on, answers to requests that have timed out are delivered.
    void ClearTimeRequestList() { m_TimeOutRequestId.clear(); }

    virtual bool IsConnected() const = 0;
    virtual void Disconnect(std::string_view reason) = 0;

protected:
    virtual void SendServerMessage(const Message& message) = 0;
    /// Sees every frame before its receivers do, also an answer that is dropped because it comes too late.
    virtual void NoteArrival(const IncommingMessage& /*message*/) {}

private:
    struct Deadline {
        std::int16_t OpCode;
        std::int32_t RequestId;
        /// Of scaled game time.
        std::int64_t Second;
    };

    void RegisterAck(Message& message, int timeoutSecs);
    void TriggerTimeOutAck(std::int32_t requestId);
    /// By opcode: one answer clears the deadlines of all requests of its kind.
    void CancleTimeOutAck(std::int16_t requestOpCode);

    static inline std::int32_t m_PeerIdGenerator = 20000;

    std::vector<Deadline> m_AckTimeoutQueue;
    std::vector<std::int32_t> m_TimeOutRequestId;
};

} // namespace LumoFramework
