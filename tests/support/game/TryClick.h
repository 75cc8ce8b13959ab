#pragma once

#include "engine/ui/UIProbe.h"

#include <stdexcept>

/// False while the element is missing or can't be clicked.
inline bool TryClick(std::string_view path) {
    try {
        Engine::UIProbe::Click(path);
        return true;
    } catch (const std::runtime_error&) {
        return false;
    }
}
