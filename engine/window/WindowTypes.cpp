/*
 * Describes the static properties of `Screen` and `Input` to the type registry, through pointers
 * to their accessors.
 */
#include "engine/window/WindowTypes.h"

#include "engine/core/Describe.h"
#include "engine/window/Input.h"
#include "engine/window/Screen.h"

namespace Engine {

void RegisterWindowTypes() {
    // A property with one accessor is given no setter here: the size can't be set through this
    // description, while the frame rate can.
    Describe<Screen>([](TypeBuilder<Screen>& type) {
        type.StaticProperty("Width", &Screen::Width)
            .StaticProperty("Height", &Screen::Height)
            .StaticProperty("TargetFrameRate", &Screen::TargetFrameRate, &Screen::SetTargetFrameRate);
    });
    Describe<Input>([](TypeBuilder<Input>& type) {
        type.StaticProperty("MousePosition", &Input::MousePosition)
            .StaticProperty("TouchCount", &Input::TouchCount)
            .StaticProperty("WasBackPressed", &Input::WasBackPressed)
            .StaticProperty("MultiTouchEnabled", &Input::MultiTouchEnabled, &Input::SetMultiTouchEnabled);
    });
}

} // namespace Engine
