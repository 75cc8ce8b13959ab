#include "framework/network/PeerSocketWs.h"

#include "engine/core/Log.h"
#include "framework/network/OpCodeConst.h"
#include "framework/util/AppConst.h"
#include "framework/util/LoggerHelper.h"
#include "protocol/Messages.h"
#include "protocol/NetDownError.pb.h"

#include <algorithm>
#include <ranges>

namespace LumoFramework {
namespace {

/// The messages that a server refuses when it has them already: such a report ends a running stage or a challenge.
bool IsReport(std::int16_t opCode) {
    return opCode == OpCodeConst::CS_BATTLE_REPORT_MSG || opCode == OpCodeConst::CS_ARENA_REPORT_MSG;
}

/// Whether reports of that opcode must not be sent again after this message.
bool Settles(const IncommingMessage& message, std::int16_t report) {
    switch (message.OpCode()) {
    // A report doesn't name its stage, so it would end this one.
    case OpCodeConst::SC_CHALLENGE_MSG: return true;
    case OpCodeConst::SC_ERROR_MSG: {
        Protocol::NetDownError refusal;
        return Protocol::Decode(refusal, message.AsBytes()) && refusal.requestid() == report;
    }
    default: return message.OpCode() == report + 1;
    }
}

} // namespace

void PeerSocketWs::SetWebSocket(WebSocket& socket) {
    m_Socket = &socket;
    RepeatReports();
}

void PeerSocketWs::SendServerMessage(const Message& message) {
    Frame frame{message.OpCode, message.ToBytes()};
    if (Send(frame))
        return;
    LogInDebugMode("缓存消息...."); // "queueing a message"
    m_DelayedMessages.push_back(std::move(frame));
}

void PeerSocketWs::SendDelayedMessages() {
    if (AppConst::DebugMode)
        Engine::Log::Info("消息长度：" + std::to_string(m_DelayedMessages.size())); // "messages in the queue"
    // A request leaves the queue as it is sent: sent twice, it would open a box twice.
    while (!m_DelayedMessages.empty() && Send(m_DelayedMessages.front()))
        m_DelayedMessages.pop_front();
}

bool PeerSocketWs::Send(const Frame& frame) {
    if (!m_Socket->Send(frame.Bytes))
        return false;
    if (IsReport(frame.OpCode) && !frame.IsRepeated)
        m_OpenReports.push_back(frame);
    return true;
}

void PeerSocketWs::NoteArrival(const IncommingMessage& message) {
    // A server that doesn't know the player hasn't taken the report either. It goes out after the next login.
    if (message.OpCode() == OpCodeConst::CS_NOT_LOGIN)
        return RepeatReports();
    std::erase_if(m_OpenReports, [&](const Frame& report) { return Settles(message, report.OpCode); });
    std::erase_if(m_DelayedMessages,
                  [&](const Frame& frame) { return frame.IsRepeated && Settles(message, frame.OpCode); });
}

void PeerSocketWs::RepeatReports() {
    for (Frame& report : m_OpenReports | std::views::reverse) {
        report.IsRepeated = true;
        m_DelayedMessages.push_front(std::move(report));
    }
    m_OpenReports.clear();
}

} // namespace LumoFramework
