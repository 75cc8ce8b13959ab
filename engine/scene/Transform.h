#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/SiblingList.h"

namespace Engine {

/// Where a scene object is, and its place in the hierarchy. Every object has exactly one, as its first component.
/// World values are worked out when they are read, and kept until something moves.
class Transform : public Component {
public:
    static void Describe(TypeBuilder<Transform>& type);

    Vec3 LocalPosition() const { return m_LocalPosition; }
    Quat LocalRotation() const { return m_LocalRotation; }
    Vec3 LocalEulerAngles() const { return ToEuler(m_LocalRotation); }
    Vec3 LocalScale() const { return m_LocalScale; }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(Quat rotation);
    void SetLocalEulerAngles(Vec3 degrees) { SetLocalRotation(FromEuler(degrees)); }
    void SetLocalScale(Vec3 scale);

    Vec3 Position() const { return LocalToWorld()[3]; }
    Quat Rotation() const { return Updated().m_WorldRotation; }
    Vec3 EulerAngles() const { return ToEuler(Rotation()); }
    /// The stretch along its own axes; a shear (turned under an unevenly scaled parent) is left out.
    Vec3 WorldScale() const;
    void SetPosition(Vec3 position);
    void SetRotation(Quat rotation);
    void SetEulerAngles(Vec3 degrees) { SetRotation(FromEuler(degrees)); }

    Vec3 Forward() const { return Rotation() * AxisForward; }
    Vec3 Right() const { return Rotation() * AxisRight; }
    Vec3 Up() const { return Rotation() * AxisUp; }
    void SetForward(Vec3 direction) { SetRotation(LookRotation(direction)); }
    void LookAt(Vec3 point) { SetForward(point - Position()); }

    const Mat4& LocalToWorld() const { return Updated().m_LocalToWorld; }
    Vec3 TransformPoint(Vec3 local) const { return LocalToWorld() * Vec4(local, 1); }
    /// Along an axis of scale 0 the answer is 0.
    Vec3 InverseTransformPoint(Vec3 world) const;
    /// Turns only; scale doesn't count.
    Vec3 TransformDirection(Vec3 local) const { return Rotation() * local; }
    Vec3 InverseTransformDirection(Vec3 world) const { return glm::conjugate(Rotation()) * world; }

    Transform* Parent() const { return m_Parent; }
    Transform& Root();
    /// Becomes the last child of `parent`, or a root for null; nothing happens when it is there already. Keeps its
    /// place in the world, or else its local values. Throws for a parent below itself, and for the root of a template.
    void SetParent(Transform* parent, bool keepWorldPlacement = true);
    /// Whether it is `ancestor` or lies below it.
    bool IsChildOf(const Transform& ancestor) const;

    /// Valid until the hierarchy changes.
    std::span<Transform* const> Children() const { return m_Children.All(); }
    int ChildCount() const { return m_Children.Count(); }
    /// Throws for an index out of range.
    Transform& GetChild(int index) const;
    /// The child at a path like "Canvas/Title", inactive ones too; itself for the empty path. Null when there is none.
    Transform* Find(std::string_view path);
    /// The first descendant of that name: a child, then its subtree, then its sibling.
    Transform* FindDescendant(std::string_view name) const;

    int SiblingIndex() const;
    /// The index is clamped.
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling() { SetSiblingIndex(std::numeric_limits<int>::max()); }

protected:
    // For a subclass that works out its position from other values. These run in templates too, and in a copy after its
    // fields were copied.
    virtual void OnParentChanged() {}
    /// A child came, went, changed its place among its siblings, or was switched on or off.
    virtual void OnChildrenChanged() {}
    /// Somebody set the local or world position.
    virtual void OnPositionWritten() {}
    /// Sets the local position without `OnPositionWritten`.
    void PlaceAt(Vec3 localPosition);

private:
    friend class Component;
    friend class Scene;
    friend class SceneObject;
    friend class SiblingList;
    friend class TemplateReader;

    const Transform& Updated() const {
        if (m_Stale)
            Update();
        return *this;
    }
    void Update() const;
    void MarkStale();
    void TellWatchers();
    SiblingList& Siblings() const;
    /// Enters and leaves the parent's children, or the scene's roots.
    void Link(Transform* parent);
    void Unlink();

    Vec3 m_LocalPosition;
    Quat m_LocalRotation;
    Vec3 m_LocalScale{1};
    /// When set, it is set in all descendants too.
    mutable bool m_Stale = true;
    mutable Quat m_WorldRotation;
    mutable Mat4 m_LocalToWorld;
    Transform* m_Parent = nullptr;
    /// Where its siblings' list holds it.
    std::uint32_t m_SiblingSlot = 0;
    SiblingList m_Children;
    std::vector<Component*> m_Watchers;
};

} // namespace Engine
