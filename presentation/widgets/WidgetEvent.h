#pragma once

#include "engine/core/Event.h"
#include "engine/core/Object.h"

/// An event without arguments that scripts reach as an object: `button.onLongPress:AddListener(f)`.
struct WidgetEvent : Engine::Object, Engine::Event<> {
    static void Describe(Engine::TypeBuilder<WidgetEvent>& type);
};
