#pragma once

#include "framework/util/BidirectionalDictionary.h"
#include "protocol/ErrorConstants.h"
#include "protocol/OpCodes.h"

namespace LumoFramework {

using Protocol::ErrorConstants;

struct OpCodeConst : Protocol::OpCodes {
    /// From each request that gets an answer time-out and the waiting mask to its answer.
    static const BidirectionalDictionary<std::int16_t, std::int16_t>& OpcodeMap();
};

} // namespace LumoFramework
