#pragma once

#include "engine/physics/Convex.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// A solid that queries (Physics.h) and contacts (ContactListener.h) find while it is active and enabled. It follows
/// its transform and lies on its object's layer; a query sees every change made before it.
class Collider : public Component {
public:
    static void Describe(TypeBuilder<Collider>& type);

    /// In the object's own space.
    Vec3 Center() const { return m_Center; }
    void SetCenter(Vec3 center);
    /// A trigger makes contacts, and queries can leave it out.
    bool IsTrigger() const { return m_IsTrigger; }
    void SetIsTrigger(bool isTrigger) { m_IsTrigger = isTrigger; }

    virtual Convex WorldShape() const = 0;
    Bounds GetBounds() const { return WorldShape().GetBounds(); }
    /// The point itself when it lies inside.
    Vec3 ClosestPoint(Vec3 point) const { return WorldShape().ClosestPoint(point); }

    /// Rises with every enabling of any collider, so it tells the lives of a pooled one apart; 0 while disabled.
    std::uint64_t Serial() const { return m_Serial; }

    /// Whom a hit on it concerns, for a game that wants to know without searching the object. The engine leaves it
    /// alone.
    Handle<Component> Holder;

protected:
    void OnAwake() override { WatchTransform(); }
    void OnEnable() override;
    void OnDisable() override;
    void OnTransformChanged() override { ShapeChanged(); }
    void ShapeChanged();

private:
    friend class ColliderIndex;

    Vec3 m_Center;
    bool m_IsTrigger = false;
    std::uint64_t m_Serial = 0;
    /// The collider's place in the index, while it is enabled.
    int m_IndexLayer = 0;
    std::uint32_t m_IndexSlot = 0;
};

class BoxCollider final : public Collider {
public:
    static void Describe(TypeBuilder<BoxCollider>& type);

    /// Whole edge lengths, before the object's scale.
    Vec3 Size() const { return m_Size; }
    void SetSize(Vec3 size);

    Convex WorldShape() const override;

private:
    Vec3 m_Size{1};
};

/// Stands along its object's y axis. The radius grows with the larger of the x and z scales.
class CapsuleCollider final : public Collider {
public:
    static void Describe(TypeBuilder<CapsuleCollider>& type);

    float Radius() const { return m_Radius; }
    void SetRadius(float radius);
    /// From tip to tip; at most twice the radius makes a sphere.
    float Height() const { return m_Height; }
    void SetHeight(float height);

    Convex WorldShape() const override;

private:
    float m_Radius = 0.5f;
    float m_Height = 2;
};

} // namespace Engine
