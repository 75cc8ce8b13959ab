#pragma once

#include "engine/window/Input.h"

#include <optional>

/// Where the mouse or the first finger went down in this frame.
inline std::optional<Engine::Vec2> NewPress() {
    using namespace Engine;
    if (Input::WasPressed(MouseButton::Left))
        return Input::MousePosition();
    if (Input::TouchCount() > 0 && Input::Touches().front().Phase == TouchPhase::Began)
        return Input::Touches().front().Position;
    return std::nullopt;
}
