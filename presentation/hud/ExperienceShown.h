#pragma once

#include <string>

/// What the top bar's experience display last showed. The pause dialog inherits these, and shows the same.
struct ExperienceShown {
    static inline std::string expLevel;
    /// From 0 to 1.
    static inline float expValue = 0;
};
