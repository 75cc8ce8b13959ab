#pragma once

#include "engine/core/Callback.h"
#include "framework/network/MessageHelper.h"

namespace LumoFramework {

/// A received frame, or a peer's own answer in place of one. It lives only while its handlers run.
class IncommingMessage : public Engine::Object {
public:
    static void Describe(Engine::TypeBuilder<IncommingMessage>& type);

    IncommingMessage(std::int16_t opCode, std::string data, IPeer* peer)
        : m_Data(std::move(data)), m_OpCode(opCode), m_Peer(peer) {}

    std::int16_t OpCode() const { return m_OpCode; }
    IPeer* Peer() const { return m_Peer; }
    /// Frames have no such field.
    std::int32_t AckResponseId() const { return 0; }
    /// The id of the request that this answers.
    std::int32_t AckRequestId() const { return m_AckRequestId; }
    void SetAckRequestId(std::int32_t id) { m_AckRequestId = id; }
    /// `Success` for a frame; `Timeout` or `Error` for a peer's own answer.
    ResponseStatus Status() const { return m_Status; }
    void SetStatus(ResponseStatus status) { m_Status = status; }

    bool HasData() const { return !m_Data.empty(); }
    const std::string& AsBytes() const { return m_Data; }
    std::string AsString(std::string_view defaultValue = {}) const {
        return HasData() ? m_Data : std::string(defaultValue);
    }
    /// The first four bytes, big-endian. Throws `std::invalid_argument` when there are fewer.
    std::int32_t AsInt() const;
    std::string ToString() const { return AsString("LumoFramework.IncommingMessage"); }

    /// Nothing when the body is malformed, which is logged.
    template <class T>
    std::optional<T> Deserialize2Message() const {
        return MessageHelper::Deserialize2Message<T>(m_Data);
    }
    template <class T>
    SerializablePacket<T> Deserialize() const {
        return MessageHelper::Deserialize<T>(m_Data);
    }

    /// Sends a reply through the peer; unless it is a whole message, under this one's opcode.
    void Respond(Message message, ResponseStatus statusCode) const;
    void Respond(std::string data, ResponseStatus statusCode) const;
    void Respond(std::int32_t response, ResponseStatus statusCode) const;
    void Respond(ResponseStatus statusCode) const { Respond(std::string(), statusCode); }

private:
    std::string m_Data;
    std::int16_t m_OpCode;
    IPeer* m_Peer;
    std::int32_t m_AckRequestId = 0;
    ResponseStatus m_Status = ResponseStatus::Default;
};

using IncommingMessageHandler = Engine::Callback<void(const IncommingMessage&)>;

} // namespace LumoFramework
