#pragma once

#include "engine/core/Event.h"
#include "framework/network/IncommingMessage.h"

namespace LumoFramework {

/// The ways to send. A body is bytes or a text; time-outs are whole seconds.
class IMsgDispatcher {
public:
    static constexpr int UsualTimeoutSecs = 15;

    virtual void SendMessage(Message message, int timeoutSecs) = 0;
    void SendMessage(std::int16_t opCode, std::string data, int timeoutSecs) {
        SendMessage(MessageHelper::Create(opCode, std::move(data)), timeoutSecs);
    }
    void SendMessage(std::int16_t opCode, std::string data = {}) {
        SendMessage(opCode, std::move(data), DefaultTimeoutSecs());
    }

protected:
    ~IMsgDispatcher() = default;
    virtual int DefaultTimeoutSecs() const { return UsualTimeoutSecs; }
};

/// Numbers a client's requests, moves their frames and hands on what comes back.
class IPeer : public IMsgDispatcher {
public:
    /// Frames, and the peer's own answers to requests that failed.
    Engine::Event<const IncommingMessage&> MessageReceived;

protected:
    ~IPeer() = default;
};

} // namespace LumoFramework
