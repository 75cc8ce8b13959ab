#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// A way for the stand-in server to misbehave on a request.
struct Fault {
    enum Kind {
        /// Answers after `Wait`. Later requests of the same connection wait behind it.
        Delay,
        /// Never answers, and keeps the connection.
        Withhold,
        /// HTTP status 503; on an open WebSocket the same as `Close`.
        Refuse,
        /// Drops the connection.
        Close,
        /// Answers with the error notice `ErrorId`.
        ErrorNotice,
        /// Answers with the opcode -2.
        NotLoggedIn,
        /// Changes the last byte of the answer.
        Damage,
        /// Sends half of the answer; over HTTP it then drops the connection.
        CutShort,
        /// Answers with `Bytes`.
        Replace,
        /// Sends an HTTP answer in ten pieces, each after `Wait`.
        Slow,
    };

    Kind What = Delay;
    /// How many requests fail before the server behaves again; negative for all.
    int Times = -1;
    std::chrono::milliseconds Wait{};
    std::int32_t ErrorId = 0;
    std::string Bytes;

    /// From the command line's form: delay:<ms>, slow:<ms>, withhold, refuse, close, error:<id>, not-logged-in, damage,
    /// cut or replace:<text>.
    static std::optional<Fault> Parse(std::string_view text);
};
