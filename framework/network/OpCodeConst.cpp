/*
 * Pairs each awaited request with the opcode one above it, its answer, so 100 gives 101. The first
 * call builds the table.
 */
#include "framework/network/OpCodeConst.h"

namespace LumoFramework {

const BidirectionalDictionary<std::int16_t, std::int16_t>& OpCodeConst::OpcodeMap() {
    static const auto map = [] {
        BidirectionalDictionary<std::int16_t, std::int16_t> pairs;
        for (const std::int16_t request : AwaitedRequests)
            pairs.Add(request, static_cast<std::int16_t>(request + 1));
        return pairs;
    }();
    return map;
}

} // namespace LumoFramework
