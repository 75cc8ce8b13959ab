#include "framework/network/PeerSocketWs.h"

#include "engine/core/Log.h"
#include "framework/util/AppConst.h"
#include "framework/util/LoggerHelper.h"

namespace LumoFramework {

void PeerSocketWs::SendServerMessage(const Message& message) {
    std::string frame = message.ToBytes();
    if (m_Socket->Send(frame))
        return;
    LogInDebugMode("缓存消息...."); // "queueing a message"
    m_DelayedMessages.push_back(std::move(frame));
}

void PeerSocketWs::SendDelayedMessages() {
    if (AppConst::DebugMode)
        Engine::Log::Info("消息长度：" + std::to_string(m_DelayedMessages.size())); // "messages in the queue"
    // A request leaves the queue as it is sent: sent twice, it would open a box twice.
    while (!m_DelayedMessages.empty() && m_Socket->Send(m_DelayedMessages.front()))
        m_DelayedMessages.pop_front();
}

} // namespace LumoFramework
