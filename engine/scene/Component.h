#pragma once

#include "engine/core/Type.h"

namespace Engine {

class SceneObject;
class Transform;

/// A part of a scene object, which owns it. Include SceneObject.h to work with one.
///
/// Its hooks come in this order, and only once its object has been active: `OnAwake` (once), `OnEnable`, `OnStart`
/// (once, before its first step), the steps, `OnDisable`, `OnDestroy`. Fields from a template are filled before
/// `OnAwake`; the constructor must not touch the scene. An exception that leaves a hook is logged.
class Component : public Object {
public:
    static void Describe(TypeBuilder<Component>& type);

    Component() = default;
    Component(const Component&) = delete;

    SceneObject& GetObject() const { return *m_Object; }
    Transform& GetTransform() const { return *m_Transform; }
    /// The first component of that class, base class or interface on the same object; null when there is none.
    template <class T>
    T* GetComponent() const;

    /// The component's own switch, whatever its object's.
    bool Enabled() const { return m_Enabled; }
    void SetEnabled(bool enabled);
    /// Between `OnEnable` and `OnDisable`.
    bool IsActiveAndEnabled() const { return m_Live; }
    /// Whether `OnAwake` has begun. Never true in a template.
    bool IsAwake() const { return m_Awake; }

    /// Removes this component at the end of the frame. A transform goes only with its object.
    void Destroy();
    /// Removes it at once. Handles read as none from here on; the memory stays until the end of the frame, so a
    /// component may do this to itself.
    void DestroyNow();
    bool IsDestroyRequested() const;
    /// For code that still holds a pointer in the frame of the destruction.
    bool IsDestroyed() const { return m_Destroyed; }

    // A component has no lives of its own: this is the `Life` of its scene object.
    std::uint32_t Life() const;
    void BeginNewLife() = delete;
    void EndLife() = delete;

    std::string ToString() const override;
    std::shared_ptr<Object> KeepAlive() override;
    Object* PartOfType(const Type& type) override;

protected:
    virtual void OnAwake() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    /// The program was sent to the background, or came back.
    virtual void OnBackground(bool /*inBackground*/) {}
    /// The program's window got the keyboard, or lost it.
    virtual void OnFocus(bool /*hasFocus*/) {}
    /// The program is about to end; the scene still stands.
    virtual void OnQuit() {}

    /// Has `OnTransformChanged` called from now on.
    void WatchTransform();
    /// The object's world placement or layer has changed. Comes once, and again only after the placement has been read.
    /// Must not change the scene.
    virtual void OnTransformChanged() {}

private:
    friend class Scene;
    friend class SceneObject;
    friend class Transform;

    enum Step : std::uint8_t { Start, Fixed, Frame, Late, StepCount };
    static constexpr std::uint32_t Unlisted = ~0u;

    // Override these like the others. The empty ones here take the component off that step's list, which is why a
    // subclass can't call them. Components step in the order in which they were enabled.
    virtual void OnFixedStep(float deltaTime);
    /// `deltaTime` is scaled: 0 while the game is paused.
    virtual void OnFrame(float deltaTime);
    virtual void OnLateFrame(float deltaTime);

    /// Runs the hooks that its own and its object's switches now call for.
    void Refresh();
    void DropStep(Step step);
    void Finish();

    SceneObject* m_Object = nullptr;
    Transform* m_Transform = nullptr;
    const Type* m_Type = nullptr;
    std::uint32_t m_ListIndex[StepCount] = {Unlisted, Unlisted, Unlisted, Unlisted};
    bool m_HasStep[StepCount] = {true, true, true, true};
    bool m_Enabled = true;
    bool m_Awake = false;
    bool m_Live = false;
    bool m_DestroyRequested = false;
    bool m_Destroyed = false;
};

} // namespace Engine
