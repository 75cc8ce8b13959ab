#pragma once

#include "engine/core/Math.h"

#include <algorithm>
#include <span>

namespace Engine {

/// The colour at `share`, from 0 to 1, of evenly spaced colours; white without any.
inline Color GradientAt(std::span<const Color> colors, float share) {
    if (colors.empty())
        return {};
    const float place = (share > 0 ? std::min(share, 1.0f) : 0) * (colors.size() - 1);
    const auto index = static_cast<std::size_t>(place);
    return Lerp(colors[index], colors[std::min(index + 1, colors.size() - 1)], place - index);
}

} // namespace Engine
