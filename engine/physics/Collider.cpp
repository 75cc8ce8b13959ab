/*
 * Ties each collider's life and shape to the `ColliderIndex`. Enabling adds it under a new serial,
 * disabling removes it, and setters and transform changes only mark it, while `WorldShape`
 * computes the solid from the transform whenever it is asked.
 */
#include "engine/physics/Collider.h"

#include "engine/core/Describe.h"
#include "engine/physics/ColliderIndex.h"

namespace Engine {

void Collider::Describe(TypeBuilder<Collider>& type) {
    type.Base<Component>()
        .Field("Center", &Collider::m_Center, &Collider::SetCenter)
        .Field("IsTrigger", &Collider::m_IsTrigger)
        .Method("ClosestPoint", &Collider::ClosestPoint);
}

void Collider::SetCenter(Vec3 center) {
    m_Center = center;
    ShapeChanged();
}

void Collider::OnEnable() {
    static std::uint64_t lastSerial = 0;
    m_Serial = ++lastSerial;
    ColliderIndex::Get().Add(*this);
}

void Collider::OnDisable() {
    // A serial of 0 means that it is not in the index, so a repeated disabling removes nothing
    // twice.
    if (std::exchange(m_Serial, 0) != 0)
        ColliderIndex::Get().Remove(*this);
}

void Collider::ShapeChanged() {
    // A disabled collider needs no mark, since `Add` marks it when it is enabled.
    if (m_Serial != 0)
        ColliderIndex::Get().MarkChanged(*this);
}

void BoxCollider::Describe(TypeBuilder<BoxCollider>& type) {
    type.Base<Collider>().Field("Size", &BoxCollider::m_Size, &BoxCollider::SetSize);
}

void BoxCollider::SetSize(Vec3 size) {
    m_Size = size;
    ShapeChanged();
}

Convex BoxCollider::WorldShape() const {
    const Transform& transform = GetTransform();
    return Convex::Box(transform.TransformPoint(Center()), m_Size * transform.WorldScale() * 0.5f,
                       transform.Rotation());
}

void CapsuleCollider::Describe(TypeBuilder<CapsuleCollider>& type) {
    type.Base<Collider>()
        .Field("Radius", &CapsuleCollider::m_Radius, &CapsuleCollider::SetRadius)
        .Field("Height", &CapsuleCollider::m_Height, &CapsuleCollider::SetHeight);
}

void CapsuleCollider::SetRadius(float radius) {
    m_Radius = radius;
    ShapeChanged();
}

void CapsuleCollider::SetHeight(float height) {
    m_Height = height;
    ShapeChanged();
}

Convex CapsuleCollider::WorldShape() const {
    const Transform& transform = GetTransform();
    const Vec3 scale = glm::abs(transform.WorldScale());
    Convex shape = Convex::Sphere(transform.TransformPoint(Center()), m_Radius * std::max(scale.x, scale.z));
    shape.Axes = glm::mat3_cast(transform.Rotation());
    // A capsule is a sphere stretched along y: radius 0.5 and height 2 leave a half extent of 0.5,
    // which puts the tips 1 from the centre. A height of up to twice the radius gives 0, a plain
    // sphere.
    shape.HalfExtents.y = std::max(m_Height * scale.y / 2 - shape.Radius, 0.0f);
    return shape;
}

} // namespace Engine
