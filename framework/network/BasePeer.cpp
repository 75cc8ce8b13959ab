/*
 * Numbers outgoing messages, keeps deadlines for those that expect an answer, and sorts what comes
 * in. A request leaves the deadline queue either through `Update`, which delivers a time-out and
 * remembers its id, or through `HandleDataReceived`, which cancels it by opcode. The remembered
 * ids are what lets a late answer be recognised and dropped.
 */
#include "framework/network/BasePeer.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "framework/network/OpCodeConst.h"
#include "framework/util/AppConst.h"
#include "framework/util/LoggerHelper.h"

namespace LumoFramework {

void BasePeer::SendMessage(Message message, int timeoutSecs) {
    // The deadline comes first, so that the waiting mask closes even when the message can't be sent.
    RegisterAck(message, timeoutSecs);
    try {
        SendServerMessage(message);
    } catch (const std::length_error& tooLong) {
        Engine::Log::Error(tooLong.what());
    }
}

void BasePeer::RegisterAck(Message& message, int timeoutSecs) {
    // The counter is shared by all peers, so ids don't repeat between them; the first is 20001.
    // Messages outside `OpcodeMap` are numbered too, but get no deadline.
    message.AckRequestId = ++m_PeerIdGenerator;
    // The cast cuts off the fraction of the current second, and the added 1 makes up for it. At
    // 100.7 with a time-out of 15 the deadline is 116, a wait of 15.3 seconds; without the 1 it
    // would be 14.3.
    if (OpCodeConst::OpcodeMap().ContainsKey(message.OpCode))
        m_AckTimeoutQueue.push_back({message.OpCode, message.AckRequestId,
                                     static_cast<std::int64_t>(Engine::Time::GameTime()) + timeoutSecs + 1});
}

void BasePeer::Update(float) {
    const auto isDue = [now = Engine::Time::GameTime()](const Deadline& deadline) {
        return static_cast<float>(deadline.Second) <= now;
    };
    // Taken out first, since their handlers may send.
    std::vector<Deadline> due;
    std::ranges::copy_if(m_AckTimeoutQueue, std::back_inserter(due), isDue);
    std::erase_if(m_AckTimeoutQueue, isDue);
    // Guarded one by one: these deadlines have already left the queue, so a handler that throws
    // must not cost the others their time-out.
    for (const Deadline& deadline : due)
        Engine::Log::Guard([&] { TriggerTimeOutAck(deadline.RequestId); });
}

void BasePeer::TriggerTimeOutAck(std::int32_t requestId) {
    IncommingMessage timeout(OpCodeConst::CS_TIMEOUT, "Time out", this);
    timeout.SetStatus(ResponseStatus::Timeout);
    timeout.SetAckRequestId(requestId);
    // Noted before the handlers run, so that the late answer is dropped even if one of them
    // throws. The message goes out under `CS_TIMEOUT`, so only its request id tells which request
    // it ends.
    m_TimeOutRequestId.push_back(requestId);
    HandleMessage(timeout);
}

void BasePeer::CancleTimeOutAck(std::int16_t requestOpCode) {
    std::erase_if(m_AckTimeoutQueue, [&](const Deadline& deadline) { return deadline.OpCode == requestOpCode; });
}

void BasePeer::HandleDataReceived(std::string_view buffer, int start) {
    try {
        const std::optional<IncommingMessage> message = MessageHelper::FromBytes(buffer, start, this);
        if (!message)
            throw std::runtime_error("it is no frame");
        if (AppConst::DebugMode)
            LoggerHelper::LogFormat("rev socket msg: {0}", message->OpCode());
        NoteArrival(*message);

        // `OpcodeMap` leads from request to answer, so this looks up the request by its answer.
        // Messages that answer nothing skip the late check.
        if (std::int16_t request = 0; OpCodeConst::OpcodeMap().TryGetKey(message->OpCode(), request)) {
            CancleTimeOutAck(request);
            if (std::ranges::find(m_TimeOutRequestId, message->AckRequestId()) != m_TimeOutRequestId.end()) {
                LoggerHelper::LogFormat("receive time out message:{0}", message->OpCode());
                return;
            }
        }
        HandleMessage(*message);
    } catch (const std::exception& error) {
        Engine::Log::Error(std::string("Failed parsing an incomming message: ") + error.what());
    }
}

} // namespace LumoFramework
