#pragma once

#include "engine/scene/Transform.h"

namespace Engine {

class Template;

/// A named thing in the scene, made of components. The scene owns it; keep a `Handle` to it beyond a frame.
class SceneObject final : public Object {
public:
    static void Describe(TypeBuilder<SceneObject>& type);

    /// A new empty object: active, at the origin of `parent` or of the world. `transformType` is `Transform` or a
    /// subclass.
    static SceneObject& Create(std::string name, Transform* parent = nullptr,
                               const Type& transformType = TypeOf<Transform>());

    /// A copy of this object with its descendants, named with "(Clone)" appended, under `parent` with the same local
    /// values. Stored fields are copied, and references into the original lead into the copy. The creation hooks run
    /// before this returns.
    SceneObject& Instantiate(Transform* parent = nullptr) const;
    /// Puts the copy at a position and rotation in the world.
    SceneObject& Instantiate(Vec3 position, Quat rotation, Transform* parent = nullptr) const;

    const std::string& Name() const { return m_Name; }
    void SetName(std::string_view name) { m_Name = name; }
    /// The names from its root down to itself, joined by "/".
    std::string Path() const;
    const std::string& Tag() const { return m_Tag; }
    void SetTag(std::string_view tag) { m_Tag = tag; }
    /// From 0 to 31; others throw.
    int Layer() const { return m_Layer; }
    void SetLayer(int layer);
    /// Of this object and all its active descendants.
    void SetLayerWithDescendants(int layer);

    /// The object's own switch, whatever its ancestors'.
    bool ActiveSelf() const { return m_ActiveSelf; }
    /// Whether it and all its ancestors are switched on. Never true in a template.
    bool ActiveInHierarchy() const { return m_Active; }
    void SetActive(bool active);

    Transform& GetTransform() const { return *m_Transform; }

    /// Adds a component; on an active object its creation and enable hooks run before this returns.
    template <std::derived_from<Component> T>
    T& AddComponent() {
        return static_cast<T&>(AddComponent(TypeOf<T>()));
    }
    /// Throws for a class that is no component, or is a transform.
    Component& AddComponent(const Type& type);
    template <std::derived_from<Component> T>
    T& GetOrAddComponent() {
        T* component = GetComponent<T>();
        return component ? *component : AddComponent<T>();
    }

    // Look-ups take a class, a base class or an interface, and answer null when there is none.
    Component* GetComponent(const Type& type) const {
        for (const auto& component : m_Components)
            if (component->m_Type->Is(type, *component))
                return component.get();
        return nullptr;
    }
    /// On this object, then its descendants in hierarchy order. Descendants that are switched off are left out unless
    /// asked for.
    Component* GetComponentInChildren(const Type& type, bool includeInactive = false) const;
    /// On this object, then its nearest ancestor that has one.
    Component* GetComponentInParent(const Type& type) const;

    template <class T>
    T* GetComponent() const {
        return As<T>(GetComponent(TypeOf<T>()));
    }
    template <class T>
    T* GetComponentInChildren(bool includeInactive = false) const {
        return As<T>(GetComponentInChildren(TypeOf<T>(), includeInactive));
    }
    template <class T>
    T* GetComponentInParent() const {
        return As<T>(GetComponentInParent(TypeOf<T>()));
    }
    /// Appends all of this object to `found`.
    template <class T>
    void GetComponents(std::vector<T*>& found) const {
        for (const auto& component : m_Components)
            if (component->m_Type->Is(TypeOf<T>(), *component))
                found.push_back(As<T>(component.get()));
    }
    /// Appends all of this object and its descendants to `found`, in hierarchy order.
    template <class T>
    void GetComponentsInChildren(std::vector<T*>& found, bool includeInactive = false) const {
        GetComponents(found);
        for (const Transform* child : m_Transform->Children())
            if (includeInactive || child->GetObject().m_ActiveSelf)
                child->GetObject().GetComponentsInChildren(found, includeInactive);
    }
    /// In order of addition, the transform first. Valid until one is added or removed.
    std::span<const std::unique_ptr<Component>> Components() const { return m_Components; }

    /// Destroys it, with its descendants, at the end of the frame.
    void Destroy();
    /// Destroys it at once. Handles read as none from here on; the memory stays until the end of the frame, so a
    /// component may do this to its own object.
    void DestroyNow();
    /// Whether `Destroy` was called on it or an ancestor.
    bool IsDestroyRequested() const;
    /// For code that still holds a pointer in the frame of the destruction.
    bool IsDestroyed() const { return m_Destroyed; }
    /// Lets a root object outlive the loading of another scene.
    void KeepAcrossScenes() { m_Kept = true; }

    /// A pool made it: when it hangs under another pooled object, its lives don't follow that one's.
    bool IsPoolInstance() const { return m_IsPoolInstance; }
    void MarkPoolInstance() { m_IsPoolInstance = true; }

    /// Whether it belongs to a template and not to the scene.
    bool IsInTemplate() const;

    std::string ToString() const override { return Path(); }
    /// Holding a part of a template holds the template.
    std::shared_ptr<Object> KeepAlive() override;
    Object* PartOfType(const Type& type) override { return GetComponent(type); }

private:
    friend class Component;
    friend class Scene;
    friend class Template;
    friend class TemplateReader;
    friend class Transform;

    SceneObject() = default;

    template <class T>
    static T* As(Component* component) {
        if constexpr (std::derived_from<T, Component>)
            return static_cast<T*>(component);
        else
            return dynamic_cast<T*>(component);
    }

    /// A new root that is outside the scene, and so inactive, until its transform is linked.
    static SceneObject& CreateDetached(std::string name, const Type& transformType);
    /// A detached copy.
    SceneObject& Copy() const;
    SceneObject& CopyTree(Transform* parent, std::vector<Component*>& originals) const;
    /// A copy under `parent`, or among the scene's roots, whose hooks wait for `RefreshActive`.
    SceneObject& PlaceCopy(Transform* parent) const;
    Component& Adopt(const Type& type);
    void RefreshActive();
    void UpdateActiveFlags();

    std::string m_Name;
    std::string m_Tag;
    std::vector<std::unique_ptr<Component>> m_Components;
    Transform* m_Transform = nullptr;
    /// Set on the root of a template.
    Template* m_Template = nullptr;
    /// Only while this object is being copied.
    mutable SceneObject* m_Copy = nullptr;
    /// The place in the scene's list of all objects.
    std::uint32_t m_Index = 0;
    std::uint8_t m_Layer = 0;
    bool m_ActiveSelf = true;
    bool m_Active = false;
    bool m_Detached = false;
    bool m_Kept = false;
    bool m_IsPoolInstance = false;
    bool m_DestroyRequested = false;
    bool m_Destroyed = false;
};

template <class T>
T* Component::GetComponent() const {
    return m_Object->GetComponent<T>();
}

} // namespace Engine
