#pragma once

#include "engine/core/Value.h"

namespace Engine {

/// Reads JSON, with comments allowed, into lists and maps that keep their order. Throws `ContentError` with line and
/// column.
Value ParseJson(std::string_view text);

} // namespace Engine
