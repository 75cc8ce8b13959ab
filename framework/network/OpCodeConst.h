#pragma once

#include "framework/util/BidirectionalDictionary.h"
#include "protocol/ErrorConstants.h"
#include "protocol/OpCodes.h"

namespace LumoFramework {

using Protocol::ErrorConstants;

struct OpCodeConst : Protocol::OpCodes {
    /// Request opcode to answer opcode, for the requests that time out and show the waiting mask.
    static const BidirectionalDictionary<std::int16_t, std::int16_t>& OpcodeMap();
};

} // namespace LumoFramework
