/*
 * Gathers what one camera, or the screen itself, draws in a frame. `Collect` sets up the view
 * first, since the `Add` calls made from each drawable's `Submit` measure depth and visibility by
 * it. Every `Add` of an item appends to `m_Items` and `m_Uses` in step, and `Sort` then fills the
 * lists with pointers into `m_Items`, which hold only until the next `Collect`.
 */
#include "engine/render/DrawList.h"

#include "engine/core/Immortal.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/window/Screen.h"

#include <glm/ext/matrix_clip_space.hpp>

#include <algorithm>
#include <utility>

namespace Engine {

namespace {

/// How far a canvas on the screen may reach in front of it and behind it, in pixels.
constexpr float ScreenDepth = 100000;
/// A mesh that reaches so far from its middle is scenery, in world units.
constexpr float FloorRadius = 4;

/// In the order of their showing, with a null for each that was hidden since the last tidying.
struct Shown : std::vector<Drawable*> {
    // How many entries are null; it decides when tidying pays.
    std::size_t Holes = 0;
};

float LongestAxis(const Mat4& m) {
    return std::sqrt(std::max({glm::dot(m[0], m[0]), glm::dot(m[1], m[1]), glm::dot(m[2], m[2])}));
}

} // namespace

void Drawable::SetShown(bool shown) {
    // Also lets the destructor hide a drawable that was never shown.
    if (shown == (m_ShownIndex != Hidden))
        return;
    Shown& all = Immortal<Shown>();
    if (!shown) {
        // A hole instead of an erasure keeps the order and the indices of all others valid.
        all[std::exchange(m_ShownIndex, Hidden)] = nullptr;
        ++all.Holes;
        return;
    }
    // With 10 entries, 6 holes lead to tidying and 5 don't. The survivors move, so each must learn
    // its new index.
    if (all.Holes * 2 > all.size()) {
        std::erase(all, nullptr);
        all.Holes = 0;
        for (std::size_t i = 0; i < all.size(); ++i)
            all[i]->m_ShownIndex = i;
    }
    m_ShownIndex = all.size();
    all.push_back(this);
}

void DrawList::Collect(const Camera* camera) {
    LookThrough(camera);
    m_Items.clear();
    m_Uses.clear();
    m_Effect = {};
    // Showing a drawable inside this loop could reallocate the list it walks.
    for (Drawable* drawable : Immortal<Shown>())
        if (drawable)
            Log::Guard([&] { drawable->Submit(*this); });
    // Only now, as a growing `m_Items` would move the items pointed to. `IsEmpty` below reads the
    // sorted lists.
    Sort();
    if (camera && camera->Overlay() && !IsEmpty())
        Add(ScreenEffect{.Blur = camera->Blur()});
}

bool DrawList::Sees(Vec3 center, float radius) const {
    // With radius 2, a center 1.5 behind a plane still passes and one 2.5 behind fails. Near a
    // corner, a ball that is out of view may pass.
    return std::ranges::all_of(m_Planes,
                               [&](const Vec4& plane) { return glm::dot(plane, Vec4(center, 1)) >= -radius; });
}

void DrawList::Add(const Geometry& geometry, const Mat4& toWorld, int sortingOrder, Color tint) {
    const float depth = glm::dot(m_DepthPlane, toWorld[3]);
    // A depth that is no number would break the ordering that the sort relies on.
    if (geometry.IsEmpty() || std::isnan(depth))
        return;
    m_Items.push_back({.Flat = &geometry, .Placed = {toWorld, tint}, .Order = sortingOrder, .Depth = depth});
    m_Uses.push_back(IsBlended);
}

void DrawList::Add(Mesh& mesh, Material& material, const Instance& instance, int sortingOrder, bool castsShadow) {
    // The ball round the mesh's box: a box of 2 × 2 × 1 has the diagonal 3, so at scale 2 the
    // radius is 3.
    const Vec4 center = instance.ToWorld * Vec4((mesh.Min() + mesh.Max()) / 2.0f, 1);
    const float radius = glm::distance(mesh.Min(), mesh.Max()) / 2 * LongestAxis(instance.ToWorld);
    const bool opaque = material.GetBlend() == Blend::Opaque && instance.Tint.a >= 1;
    // A caster counts even out of view, because its shadow may fall into it.
    const int uses =
        (Sees(center, radius) ? opaque ? IsOpaque : IsBlended : 0) | (opaque && castsShadow ? IsCaster : 0);
    const bool isScenery = opaque && (castsShadow || radius >= FloorRadius);
    // The negated comparison also turns away a radius that is no number.
    if ((uses == 0 && !isScenery) || mesh.Indices().empty() || !(radius > 0) || instance.Tint.a <= 0)
        return;
    m_Items.push_back(
        {&mesh, &material, nullptr, instance, sortingOrder, glm::dot(m_DepthPlane, instance.ToWorld[3]), isScenery});
    m_Uses.push_back(static_cast<std::uint8_t>(uses));
}

void DrawList::Add(const ScreenEffect& effect) {
    // Tints multiply, but the strongest blur wins: 0.3 and 0.6 give 0.6.
    m_Effect = {m_Effect.Tint * effect.Tint, std::max(m_Effect.Blur, std::min(effect.Blur, 1.0f))};
}

void DrawList::LookThrough(const Camera* camera) {
    m_Camera = camera;
    if (camera) {
        const Vec3 forward = camera->GetTransform().Forward();
        m_Layers = static_cast<std::uint32_t>(camera->CullingMask());
        m_ViewProjection = camera->ViewProjection();
        // For a camera at z = −10 that looks along +z, a point at z = 5 gets the depth 15.
        m_DepthPlane = {forward, -glm::dot(forward, camera->GetTransform().Position())};
    } else {
        // Without layers `Sees` denies each one, and with all depths 0 only order and addition
        // sort the items.
        m_Layers = 0;
        m_ViewProjection = glm::orthoLH_NO(0.0f, Screen::Size().x, 0.0f, Screen::Size().y, -ScreenDepth, ScreenDepth);
        m_DepthPlane = {};
    }
    const Mat4 rows = glm::transpose(m_ViewProjection);
    // Left, right, bottom, top, near, far: a point is in view while each clip coordinate lies
    // between −w and w.
    for (int i = 0; i < 6; ++i) {
        const Vec4 plane = i % 2 == 0 ? rows[3] + rows[i / 2] : rows[3] - rows[i / 2];
        m_Planes[i] = plane / glm::length(Vec3(plane));
    }
}

void DrawList::Sort() {
    m_Opaque.clear();
    m_Blended.clear();
    m_Casters.clear();
    m_Scenery.clear();
    for (std::size_t i = 0; i < m_Items.size(); ++i) {
        if (m_Uses[i] & IsOpaque)
            m_Opaque.push_back(&m_Items[i]);
        if (m_Uses[i] & IsBlended)
            m_Blended.push_back(&m_Items[i]);
        if (m_Items[i].IsScenery)
            m_Scenery.push_back(&m_Items[i]);
    }
    // An item's address stands for the order of addition: a stable sort would allocate.
    const auto address = [](const void* pointer) { return reinterpret_cast<std::uintptr_t>(pointer); };
    const auto byMesh = [&](const Item* item) { return std::tuple(address(item->Solid), address(item->Look), item); };
    std::ranges::sort(m_Opaque, {}, byMesh);
    std::ranges::sort(m_Scenery, {}, byMesh);
    // Every caster is scenery too, so picking from the sorted list keeps meshes together.
    for (const Item* item : m_Scenery)
        if (m_Uses[static_cast<std::size_t>(item - m_Items.data())] & IsCaster)
            m_Casters.push_back(item);
    // The negated depth puts 8 before 3.
    std::ranges::sort(m_Blended, {}, [](const Item* item) { return std::tuple(item->Order, -item->Depth, item); });
}

} // namespace Engine
