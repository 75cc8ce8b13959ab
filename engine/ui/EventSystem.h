#pragma once

#include "engine/core/Log.h"
#include "engine/ui/PointerEvents.h"

namespace Engine {

/// Turns the input of each frame into UI events (PointerEvents.h). It runs once a ray caster has been enabled: a
/// `CanvasRaycaster` or a `PhysicsRaycaster`. An exception that leaves a handler is logged.
///
/// On a press: deselect, select, down. On a release: up, click, drop, end drag.
class EventSystem {
public:
    static void Describe(TypeBuilder<EventSystem>& type);

    /// Appends everything under a screen point, front to back: UI elements, then colliders.
    static void CastAll(Vec2 screenPoint, std::vector<PointerHit>& hits);
    /// Whether that pointer lay over an element or a cast collider in this frame's events; without an id, any pointer.
    static bool IsPointerOverUI(std::optional<int> pointerId = {});

    static SceneObject* Selected();
    static void SetSelected(SceneObject* object);

    /// Calls `method` on every enabled handler of that very object. False when it has none.
    template <class Handler, class... Parameters, class... Args>
    static bool Send(SceneObject* object, void (Handler::*method)(Parameters...), const Args&... args) {
        bool handled = false;
        // By index, because a handler may add or remove components.
        for (std::size_t i = 0; object && i < object->Components().size(); ++i) {
            Component& component = *object->Components()[i];
            if (auto* handler = component.IsActiveAndEnabled() ? dynamic_cast<Handler*>(&component) : nullptr) {
                handled = true;
                Log::Guard([&] { (handler->*method)(args...); }, object);
            }
        }
        return handled;
    }

    /// `object` or its nearest ancestor with an enabled component that is one of these handlers; else null. What is
    /// about to be destroyed still covers what lies behind it, but begins nothing any more: a panel that one finger has
    /// closed doesn't take the click of another in the same frame.
    template <class... Handlers>
    static SceneObject* FindHandler(SceneObject* object) {
        for (Transform* at = object ? &object->GetTransform() : nullptr; at; at = at->Parent())
            for (const auto& component : at->GetObject().Components())
                if (component->IsActiveAndEnabled() && (dynamic_cast<Handlers*>(component.get()) || ...))
                    return component->IsDestroyRequested() ? nullptr : &at->GetObject();
        return nullptr;
    }

    /// Joins the frame loop, the first time. For the ray casters.
    static void Start();
};

} // namespace Engine
