/*
 * Gives names to the error numbers, so that code can compare an id with a name instead of a bare
 * number. They are plain 32-bit constants and not an enum, so an id compares with them without a
 * cast.
 */
#pragma once

#include <cstdint>

namespace Protocol {

/// What `NetDownError.errorId` can hold. The language table explains each under the same number.
struct ErrorConstants {
    static constexpr std::int32_t PARAM_ERROE = 600000;
    static constexpr std::int32_t ONLINE_MAX_PLAYER_COUNT = 600001;
    static constexpr std::int32_t CHARACTER_NOT_ALTER = 600002;
    static constexpr std::int32_t MESSAGE_DECORD_ERROR = 600003;
    static constexpr std::int32_t SERVER_CLOSE = 600004;
    static constexpr std::int32_t CURRENT_STATE_ERROR_ACTION = 600005;
    static constexpr std::int32_t SERVER_INNER_ERROR = 600006;
    static constexpr std::int32_t SERVER_END = 600007;
    static constexpr std::int32_t CLIENT_VERSION_LOWER = 600008;
    static constexpr std::int32_t NOT_KNOW_MESSAGE = 600009;
    static constexpr std::int32_t NOT_KNOW_HANDLER = 600010;
    static constexpr std::int32_t ACCOUNT_CLOSE = 600011;
    static constexpr std::int32_t FUNCTION_LOCK = 600012;
    static constexpr std::int32_t CHECK_NEW_USER = 600013;
    static constexpr std::int32_t ILLEGAL_CHAT = 600014;
    static constexpr std::int32_t FUNCTION_TEMP_CLOSE_ = 600015;
    static constexpr std::int32_t ACCOUNT_DEVICE_LOGIN = 600016;
    // The ids above run without a gap from 600000 to 600016. This one stands apart, so the set
    // can't be treated as one range.
    static constexpr std::int32_t BATTLE_REPORT_ERROR = 600152;
};

} // namespace Protocol
