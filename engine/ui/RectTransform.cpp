/*
 * Keeps each rectangle and local position in step with anchors, pivot, offsets and the parent's
 * rectangle. The setters store their values and end in Resolve, which goes down to the children
 * only if the rectangle changed, and then tells the object's UI components and the parent. A
 * position written directly takes the opposite way, through OnPositionWritten. The conversions
 * between spaces and the screen tests read the rectangle that Resolve left behind.
 */
#include "engine/ui/RectTransform.h"

#include "engine/core/Describe.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneLock.h"
#include "engine/ui/UIComponent.h"

namespace Engine {

namespace {

Rect Between(Vec2 min, Vec2 max) {
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

// A plain transform adds no rectangle of its own, but its children still count. An inactive child
// is left out with its whole subtree.
void GrowByTree(Rect& bounds, Transform& transform, const Transform& space) {
    if (const RectTransform* rect = RectTransform::Of(&transform)) {
        const Rect own = rect->RectIn(space);
        bounds = Between(glm::min(bounds.Min(), own.Min()), glm::max(bounds.Max(), own.Max()));
    }
    for (Transform* child : transform.Children())
        if (child->GetObject().ActiveSelf())
            GrowByTree(bounds, *child, space);
}

} // namespace

void RectTransform::Describe(TypeBuilder<RectTransform>& type) {
    type.Base<Transform>()
        .Field("AnchorMin", &RectTransform::m_AnchorMin, &RectTransform::Resolve)
        .Field("AnchorMax", &RectTransform::m_AnchorMax, &RectTransform::Resolve)
        .Field("Pivot", &RectTransform::m_Pivot, &RectTransform::Resolve)
        .Field("AnchoredPosition", &RectTransform::m_AnchoredPosition, &RectTransform::Resolve)
        .Field("SizeDelta", &RectTransform::m_SizeDelta, &RectTransform::Resolve)
        .Property("OffsetMin", &RectTransform::OffsetMin, &RectTransform::SetOffsetMin)
        .Property("OffsetMax", &RectTransform::OffsetMax, &RectTransform::SetOffsetMax)
        .Property("Rect", &RectTransform::GetRect)
        .Property("Size", &RectTransform::Size, &RectTransform::SetSize)
        .Method("Stretch", &RectTransform::Stretch)
        .Method("WorldCorners",
                [](const RectTransform& rect) {
                    const auto corners = rect.WorldCorners();
                    return std::vector<Vec3>(corners.begin(), corners.end());
                })
        .Method("BoundsIn", &RectTransform::BoundsIn)
        .Method("ScreenToLocal", &RectTransform::ScreenToLocal)
        .Method("Contains", &RectTransform::Contains)
        .Static("WorldToScreen", &RectTransform::WorldToScreen)
        .Static("Create", &RectTransform::Create);
}

RectTransform& RectTransform::Create(std::string name, Transform* parent) {
    SceneObject& object = SceneObject::Create(std::move(name), parent, TypeOf<RectTransform>());
    if (parent)
        object.SetLayer(parent->GetObject().Layer());
    // The cast holds because the object was created with this transform type.
    return static_cast<RectTransform&>(object.GetTransform());
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
    m_AnchorMin = min;
    m_AnchorMax = max;
    Resolve();
}

void RectTransform::SetPivot(Vec2 pivot) {
    m_Pivot = pivot;
    Resolve();
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
    m_AnchoredPosition = position;
    Resolve();
}

void RectTransform::SetSizeDelta(Vec2 delta) {
    m_SizeDelta = delta;
    Resolve();
}

// Solves the two offset formulas for size delta and anchored position. With pivot 0.5, offsets
// (10, 20) and (110, 70) give a size delta of (100, 50) and a position of (60, 45).
void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
    m_SizeDelta = max - min;
    m_AnchoredPosition = min + m_SizeDelta * m_Pivot;
    Resolve();
}

void RectTransform::Stretch() {
    // The anchors are written directly, so that only SetOffsets resolves, once and with all values
    // in place.
    m_AnchorMin = Vec2(0);
    m_AnchorMax = Vec2(1);
    SetOffsets(Vec2(0), Vec2(0));
}

std::array<Vec3, 4> RectTransform::WorldCorners() const {
    const Vec2 min = m_Rect.Min(), max = m_Rect.Max();
    return {TransformPoint({min.x, min.y, 0}), TransformPoint({min.x, max.y, 0}), TransformPoint({max.x, max.y, 0}),
            TransformPoint({max.x, min.y, 0})};
}

Mat4 RectTransform::ToSpaceOf(const Transform& other) const {
    if (!IsChildOf(other))
        return glm::inverse(other.LocalToWorld()) * LocalToWorld();
    // Up the tree, which is exact however the canvas is placed and scaled in the world.
    Mat4 matrix(1);
    // Each level applies its scale, then its rotation, then its position to what has been gathered
    // below it; another order would give another matrix. Levels without scale or rotation just add
    // up: (10, 5) under (20, 0) gives (30, 5).
    for (const Transform* at = this; at != &other; at = at->Parent()) {
        const Quat rotation = at->LocalRotation();
        if (at->LocalScale() != Vec3(1) || rotation != Quat())
            for (int column = 0; column < 4; ++column)
                matrix[column] = Vec4(rotation * (Vec3(matrix[column]) * at->LocalScale()), matrix[column].w);
        matrix[3] += Vec4(at->LocalPosition(), 0);
    }
    return matrix;
}

Rect RectTransform::Enclose(const Rect& rect, const Mat4& matrix) {
    const Vec2 corner = matrix * Vec4(rect.Min(), 0, 1);
    // The two edges as vectors; adding their negative parts to the corner gives the minimum, and
    // their positive parts the maximum. A 100 by 50 rectangle at the origin, turned left by 90
    // degrees, has edges (0, 100) and (-50, 0) and so spans (-50, 0) to (0, 100).
    const Vec2 right = Vec2(matrix[0]) * rect.width, up = Vec2(matrix[1]) * rect.height;
    return Between(corner + glm::min(right, Vec2(0)) + glm::min(up, Vec2(0)),
                   corner + glm::max(right, Vec2(0)) + glm::max(up, Vec2(0)));
}

Rect RectTransform::BoundsIn(const Transform& other) const {
    Rect bounds = RectIn(other);
    GrowByTree(bounds, GetTransform(), other);
    return bounds;
}

std::optional<Vec2> RectTransform::ScreenToLocal(Vec2 screenPoint, const Camera* camera) const {
    const ScreenRay ray = camera ? camera->ScreenPointToRay(screenPoint) : ScreenRay{Vec3(screenPoint, 0), AxisForward};
    // Solves pivot + x * right + y * up = origin + t * direction.
    const Mat4& matrix = LocalToWorld();
    const Vec3 right = matrix[0], up = matrix[1], toOrigin = ray.Origin - Vec3(matrix[3]);
    const Vec3 normal = glm::cross(right, up);
    const float facing = glm::dot(normal, ray.Direction);
    // Zero means that the ray runs along the plane or that the element is scaled flat. The
    // quotient is -t, so a positive one puts the plane behind the camera; without a camera the
    // side doesn't matter.
    if (facing == 0 || (camera && glm::dot(normal, toOrigin) / facing > 0))
        return std::nullopt;
    // Cramer's rule. Right and up keep their scale, so the result is in local units: 20 world
    // units along a right axis of length 2 give x = 10.
    return Vec2(glm::dot(glm::cross(toOrigin, up), ray.Direction),
                glm::dot(glm::cross(right, toOrigin), ray.Direction)) /
           facing;
}

bool RectTransform::Contains(Vec2 screenPoint, const Camera* camera) const {
    const std::optional<Vec2> point = ScreenToLocal(screenPoint, camera);
    return point && m_Rect.Contains(*point);
}

Vec2 RectTransform::WorldToScreen(Vec3 point, const Camera* camera) {
    return camera ? camera->WorldToScreenPoint(point) : point;
}

void RectTransform::OnParentChanged() {
    Resolve();
    Tell(&UIComponent::OnParentChanged);
}

void RectTransform::OnChildrenChanged() {
    Tell(&UIComponent::OnChildrenChanged);
}

void RectTransform::OnPositionWritten() {
    // The inverse of the position step in Resolve. If the reference point is (-100, -50), a local
    // position of (-80, -40) gives (20, 10). The size doesn't depend on it, so nothing is
    // resolved.
    m_AnchoredPosition = Vec2(LocalPosition()) - Reference(ParentRect());
}

Rect RectTransform::ParentRect() const {
    const RectTransform* parent = Of(Parent());
    // Under a plain transform or none, the rectangle is zero: anchors have no effect and the size
    // is the size delta alone.
    return parent ? parent->m_Rect : Rect{};
}

Vec2 RectTransform::Reference(const Rect& parent) const {
    return parent.Min() + (m_AnchorMin + (m_AnchorMax - m_AnchorMin) * m_Pivot) * parent.Size();
}

void RectTransform::Resolve() {
    const Rect parent = ParentRect();
    // z is kept as it is, and an unchanged position is not written again.
    if (const Vec3 position(Reference(parent) + m_AnchoredPosition, LocalPosition().z); position != LocalPosition())
        PlaceAt(position);

    // With anchors 0 and 1 in a parent 200 wide, a size delta of -20 gives 180; pivot 0.5 then
    // puts the edges at -90 and 90.
    const Vec2 size = (m_AnchorMax - m_AnchorMin) * parent.Size() + m_SizeDelta;
    const Rect rect{-m_Pivot.x * size.x, -m_Pivot.y * size.y, size.x, size.y};
    // Children depend on this rectangle and not on the position, so a mere move ends here, without
    // a walk down the tree or any hooks.
    if (rect == m_Rect)
        return;
    m_Rect = rect;
    // The new rectangle is already stored, as the children read it through ParentRect. They go
    // first, so that the hooks below find them resolved.
    for (Transform* child : Children())
        if (RectTransform* childRect = Of(child))
            childRect->Resolve();
    Tell(&UIComponent::OnRectChanged);
    // A child's new size can change its parent's layout, so the parent's components hear of it
    // too.
    if (RectTransform* parentRect = Of(Parent()))
        parentRect->OnChildrenChanged();
}

void RectTransform::Tell(void (UIComponent::*hook)()) {
    const SceneLock lock;
    // The next link is read after the hook has run, so a listener must still exist then; the lock
    // spans the whole walk.
    for (UIComponent* listener = m_FirstListener; listener; listener = listener->m_NextListener)
        (listener->*hook)();
}

} // namespace Engine
