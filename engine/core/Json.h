#pragma once

#include "engine/core/Value.h"

namespace Engine {

/// Reads JSON, with comments allowed, into lists and maps that keep their order. Throws `ContentError` with line and
/// column.
Value ParseJson(std::string_view text);

/// JSON without blanks, members in their order. What JSON has no form for is written as its text, and bytes that are no
/// UTF-8 as U+FFFD.
std::string ToJson(const Value& value);

} // namespace Engine
