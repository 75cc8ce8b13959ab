#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

/// The parameters of an event, in the order in which they were added. A value may be missing.
using TextPairs = std::vector<std::pair<std::string, std::optional<std::string>>>;
