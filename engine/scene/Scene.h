#pragma once

#include "engine/scene/SceneObject.h"

namespace Engine {

/// The one world of scene objects: it owns them and steps their components. Main thread only.
class Scene {
public:
    static void Describe(TypeBuilder<Scene>& type);

    /// In order of arrival. Valid until the hierarchy changes.
    static std::span<Transform* const> Roots();

    // Only active objects are found, the first in hierarchy order; null when there is none.
    /// By exact name, or by a path like "UIRoot/UICamera" that may begin at any object ("/UIRoot": at a root).
    static SceneObject* Find(std::string_view nameOrPath);
    static SceneObject* FindWithTag(std::string_view tag);
    static Component* FindComponent(const Type& type);
    template <class T>
    static T* FindComponent() {
        return SceneObject::As<T>(FindComponent(TypeOf<T>()));
    }

    /// Destroys every root that isn't kept across scenes; then the children of an instance of `content` become roots.
    static void Replace(const Template& content);
    /// The name of the template that the scene was last made of.
    static const std::string& Name();
    /// Destroys every object, also those kept across scenes.
    static void Clear();

    /// Tells every active component that the program was sent to the background, or came back.
    static void NotifyBackground(bool inBackground);
    static void NotifyFocus(bool hasFocus);
    static void NotifyQuit();

private:
    friend class Component;
    friend class SceneObject;
    friend class Transform;

    struct State;
    static State& Get();

    static SiblingList& RootList();
    /// Scratch space that walks which run hooks use as a stack, so that they may nest.
    static std::vector<Component*>& Worklist();
    /// Runs the due hooks of the components from `first` on, and takes them off the stack.
    static void RefreshWorklist(std::size_t first);
    static void Own(std::unique_ptr<SceneObject> object);
    static void Bury(SceneObject& object);
    static void Bury(std::unique_ptr<Component> component);
    static void DestroyLater(Object& objectOrComponent);
    static void Enlist(Component& component);
    static void Delist(Component& component, Component::Step step);
    static void Compact(Component::Step step);
    template <class Hook>
    static void RunList(Component::Step step, Hook hook);
    template <class... Args>
    static void Notify(void (Component::*hook)(Args...), Args... args);
    static void RunStep(Component::Step step);
    static void RunDestruction();
    static void DestroyRoots(bool alsoKept);
};

} // namespace Engine
