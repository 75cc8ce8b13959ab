#pragma once

#include "engine/core/Value.h"

#include <optional>

/// The parameters of an event; the services get them in this order. A value may be missing.
using TextPairs = std::vector<std::pair<std::string, std::optional<std::string>>>;

Engine::ValueMap ToValueMap(const TextPairs& pairs);
