#pragma once

#include <string>
#include <string_view>

namespace tabtoy {

bool IsUtf8(std::string_view bytes);

/// `bytes` with U+FFFD in place of every ill-formed sequence (one for each longest start of a well-formed one).
std::string RepairUtf8(std::string_view bytes);

} // namespace tabtoy
