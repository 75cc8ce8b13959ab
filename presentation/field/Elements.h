#pragma once

#include "engine/core/Asset.h"
#include "engine/scene/SceneObject.h"

// How views find the parts of their templates. They do so once, and keep handles.

/// The component of that class on `element`; null when there is none, or no element.
template <class T>
T* ComponentOf(const Engine::Transform* element) {
    return element ? element->GetComponent<T>() : nullptr;
}

/// The component at a path below `root`. Throws `ContentError` when the template lacks it.
template <class T = Engine::Transform>
T* RequireElement(Engine::Transform& root, std::string_view path) {
    if (T* component = ComponentOf<T>(root.Find(path)))
        return component;
    throw Engine::ContentError(root.GetObject().Name() + " has no " + std::string(Engine::TypeOf<T>().Name()) +
                               " at \"" + std::string(path) + '"');
}
