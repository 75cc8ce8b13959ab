/*
 * Local position, rotation and scale are the stored state; the world matrix and rotation are
 * derived from them and the parent when read, then cached until marked stale. World setters
 * convert their value through the parent and end in the local setters, which mark the subtree
 * stale and tell its watchers. A change of parent goes through Unlink and then Link, which keep
 * the sibling lists, the parent pointer and the detached flag in step.
 */
#include "engine/scene/Transform.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneLock.h"

#include <algorithm>

namespace Engine {

namespace {

Vec3 DivideOrZero(Vec3 v, Vec3 by) {
    return {by.x != 0 ? v.x / by.x : 0, by.y != 0 ? v.y / by.y : 0, by.z != 0 ? v.z / by.z : 0};
}

/// For scripts and templates. What is no place would spread to all below it, and into the fight.
template <void (Transform::*Set)(Vec3)>
void PlaceChecked(Transform& self, Vec3 position) {
    // A refused position leaves the old one in place, and OnPositionWritten isn't called.
    if (IsFinite(position))
        (self.*Set)(position);
    else
        Log::Error(Value(position).ToString() + " is no place", &self);
}

} // namespace

void Transform::Describe(TypeBuilder<Transform>& type) {
    type.Base<Component>()
        .Field("LocalPosition", &Transform::m_LocalPosition, &PlaceChecked<&Transform::SetLocalPosition>)
        .Field("LocalRotation", &Transform::m_LocalRotation, &Transform::SetLocalRotation)
        .Field("LocalScale", &Transform::m_LocalScale, &Transform::SetLocalScale)
        .Property("LocalEulerAngles", &Transform::LocalEulerAngles, &Transform::SetLocalEulerAngles)
        .Property("Position", &Transform::Position, &PlaceChecked<&Transform::SetPosition>)
        .Property("Rotation", &Transform::Rotation, &Transform::SetRotation)
        .Property("EulerAngles", &Transform::EulerAngles, &Transform::SetEulerAngles)
        .Property("Forward", &Transform::Forward, &Transform::SetForward)
        .Property("Right", &Transform::Right)
        .Property("Up", &Transform::Up)
        .Property("Parent", &Transform::Parent)
        .Property("ChildCount", &Transform::ChildCount)
        .Property("SiblingIndex", &Transform::SiblingIndex, &Transform::SetSiblingIndex)
        .Method("SetParent", [](Transform& self, Transform* parent,
                                std::optional<bool> keepWorld) { self.SetParent(parent, keepWorld.value_or(true)); })
        .Method("GetChild", &Transform::GetChild)
        .Method("Find", &Transform::Find)
        .Method("FindDescendant", &Transform::FindDescendant)
        .Method("SetAsFirstSibling", &Transform::SetAsFirstSibling)
        .Method("SetAsLastSibling", &Transform::SetAsLastSibling)
        .Method("LookAt", &Transform::LookAt)
        .Method("TransformPoint", &Transform::TransformPoint)
        .Method("InverseTransformPoint", &Transform::InverseTransformPoint)
        .Method("TransformDirection", &Transform::TransformDirection);
}

void Transform::Update() const {
    const glm::mat3 axes = glm::mat3_cast(m_LocalRotation);
    // The columns of translation * rotation * scale: a point is scaled, then turned, then moved.
    // InverseTransformPoint undoes these steps in reverse, so the two must change together.
    const Mat4 local{Vec4(axes[0] * m_LocalScale.x, 0), Vec4(axes[1] * m_LocalScale.y, 0),
                     Vec4(axes[2] * m_LocalScale.z, 0), Vec4(m_LocalPosition, 1)};
    m_LocalToWorld = m_Parent ? m_Parent->LocalToWorld() * local : local;
    // Reads the parent's field directly; it is fresh only because LocalToWorld() has just updated
    // the parent.
    m_WorldRotation = m_Parent ? m_Parent->m_WorldRotation * m_LocalRotation : m_LocalRotation;
    m_Stale = false;
}

void Transform::MarkStale() {
    // Descendants of a stale transform are stale already, so the walk can stop. Watchers therefore
    // hear of one change, then of no more until a world value is read again.
    if (std::exchange(m_Stale, true))
        return;
    TellWatchers();
    for (Transform* child : Children())
        child->MarkStale();
}

void Transform::TellWatchers() {
    // Link and Unlink assert that this lock isn't held: a watcher must not change the hierarchy
    // while MarkStale iterates over children.
    const SceneLock lock;
    for (Component* watcher : m_Watchers)
        watcher->OnTransformChanged();
}

void Transform::PlaceAt(Vec3 localPosition) {
    if (std::exchange(m_LocalPosition, localPosition) != localPosition)
        MarkStale();
}

void Transform::SetLocalPosition(Vec3 position) {
    PlaceAt(position);
    OnPositionWritten();
}

void Transform::SetLocalRotation(Quat rotation) {
    // Conjugates are used as inverses in this class, which holds only for unit quaternions.
    m_LocalRotation = glm::normalize(rotation);
    MarkStale();
}

void Transform::SetLocalScale(Vec3 scale) {
    if (std::exchange(m_LocalScale, scale) != scale)
        MarkStale();
}

Vec3 Transform::WorldScale() const {
    if (!m_Parent)
        return m_LocalScale;
    const glm::mat3 axes = glm::mat3_cast(Rotation());
    const glm::mat3 stretched(LocalToWorld());
    // Measures each stretched axis along its unshared direction. Turned 45 degrees about z under a
    // parent scaled (2, 1, 1), the x axis becomes about (1.41, 0.71, 0), which gives 1.5 along
    // (0.71, 0.71, 0).
    return {glm::dot(axes[0], stretched[0]), glm::dot(axes[1], stretched[1]), glm::dot(axes[2], stretched[2])};
}

void Transform::SetPosition(Vec3 position) {
    SetLocalPosition(m_Parent ? m_Parent->InverseTransformPoint(position) : position);
}

void Transform::SetRotation(Quat rotation) {
    // Solves parent * local = rotation for local, matching the order of the product in Update.
    SetLocalRotation(m_Parent ? glm::conjugate(m_Parent->Rotation()) * rotation : rotation);
}

Vec3 Transform::InverseTransformPoint(Vec3 world) const {
    // The outermost ancestor is undone first. With position 10 and scale 2 on one axis, 16 in the
    // parent becomes (16 - 10) / 2 = 3.
    const Vec3 inParent = m_Parent ? m_Parent->InverseTransformPoint(world) : world;
    // Most parents only hold things, and every bullet comes through them in every step.
    if (m_LocalRotation == Quat(1, 0, 0, 0) && m_LocalScale == Vec3(1))
        return inParent - m_LocalPosition;
    return DivideOrZero(glm::conjugate(m_LocalRotation) * (inParent - m_LocalPosition), m_LocalScale);
}

Transform& Transform::Root() {
    return m_Parent ? m_Parent->Root() : *this;
}

bool Transform::IsChildOf(const Transform& ancestor) const {
    return this == &ancestor || (m_Parent && m_Parent->IsChildOf(ancestor));
}

Transform& Transform::GetChild(int index) const {
    if (index < 0 || index >= ChildCount())
        throw std::out_of_range(GetObject().Path() + " has no child " + std::to_string(index));
    return *Children()[static_cast<std::size_t>(index)];
}

SiblingList& Transform::Siblings() const {
    return m_Parent ? m_Parent->m_Children : Scene::RootList();
}

void Transform::Link(Transform* parent) {
    TARN_ASSERT(!SceneLock::IsHeld(), this);
    // Siblings() picks the list by m_Parent, so this comes before Append; Unlink likewise removes
    // before it clears the pointer.
    m_Parent = parent;
    Siblings().Append(*this);
    GetObject().m_Detached = false;
    // Marked before the hooks run, so that they read world values under the new parent.
    MarkStale();
    OnParentChanged();
    if (parent)
        parent->OnChildrenChanged();
}

void Transform::Unlink() {
    // A second call does nothing, as a detached object is in no sibling list.
    if (std::exchange(GetObject().m_Detached, true))
        return;
    TARN_ASSERT(!SceneLock::IsHeld(), this);
    Siblings().Remove(*this);
    if (Transform* parent = std::exchange(m_Parent, nullptr))
        parent->OnChildrenChanged();
}

void Transform::SetParent(Transform* parent, bool keepWorldPlacement) {
    if (parent == m_Parent || GetObject().m_Destroyed)
        return;
    if (GetObject().m_Detached)
        throw std::invalid_argument("The template " + GetObject().Name() + " can't be given a parent");
    // IsChildOf counts the object itself, so this refuses it as its own parent as well as any
    // descendant.
    if (parent && (parent->IsChildOf(*this) || parent->GetObject().m_Destroyed))
        throw std::invalid_argument(GetObject().Path() + " can't be put under " + parent->GetObject().Path());

    if (keepWorldPlacement) {
        // World values must be read while the old parent is still linked.
        const Vec3 position = Position();
        const Quat rotation = Rotation();
        const Vec3 scale = WorldScale();
        Unlink();
        Link(parent);
        SetRotation(rotation);
        SetLocalScale(Vec3(1)); // to measure what the new parent alone does
        // If the wanted scale is 6 and the parent alone gives 2, the local scale becomes 3. The
        // rotation has to be set before this, because WorldScale measures along the object's own
        // axes.
        SetLocalScale(DivideOrZero(scale, WorldScale()));
        SetPosition(position);
    } else {
        Unlink();
        Link(parent);
    }
    GetObject().RefreshActive();
}

Transform* Transform::Find(std::string_view path) {
    if (path.empty())
        return this;
    const std::size_t slash = path.find('/');
    // "Canvas/Title" looks for "Title" under each child named "Canvas". If the first such child
    // lacks it, the loop tries the next of the same name.
    const std::string_view rest = slash == path.npos ? "" : path.substr(slash + 1);
    for (Transform* child : Children())
        if (child->GetObject().Name() == path.substr(0, slash))
            if (Transform* found = child->Find(rest))
                return found;
    return nullptr;
}

Transform* Transform::FindDescendant(std::string_view name) const {
    for (Transform* child : Children()) {
        if (child->GetObject().Name() == name)
            return child;
        // A match deep below the first child wins over a direct child that comes later.
        if (Transform* found = child->FindDescendant(name))
            return found;
    }
    return nullptr;
}

int Transform::SiblingIndex() const {
    return GetObject().m_Detached ? 0 : Siblings().IndexOf(*this);
}

void Transform::SetSiblingIndex(int index) {
    if (GetObject().m_Detached)
        return;
    // An attached object is in its own list, so the upper bound is at least 0. Among five
    // siblings, the largest int becomes 4.
    const int to = std::clamp(index, 0, Siblings().Count() - 1);
    if (to == SiblingIndex())
        return;
    Siblings().Move(*this, to);
    if (m_Parent)
        m_Parent->OnChildrenChanged();
}

} // namespace Engine
