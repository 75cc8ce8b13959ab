/*
 * Works out where a mask's hole lies and which touches the mask takes. RectMask turns its target's
 * corners into shader values on each call of Mask, while GuideMask keeps the hole as two corners
 * and builds its mesh from them. Both touch filters share one test, which looks at the target
 * itself and not at the hole that is drawn.
 */
#include "framework/ui/Masks.h"

#include "engine/core/Describe.h"
#include "engine/ui/Canvas.h"

namespace LumoFramework {

using namespace Engine;

namespace {

// An empty handle counts as outside, so a filter without a target takes every touch.
bool IsOutside(const Handle<RectTransform>& target, Vec2 screenPosition, const Camera* camera) {
    return !target || !target->Contains(screenPosition, camera);
}

} // namespace

void RectMask::Describe(TypeBuilder<RectMask>& type) {
    type.Base<Component>()
        .Field("mat", &RectMask::mat)
        .Property("corners", [](const RectMask& mask) { return std::span<const Vec3>(mask.corners); })
        .Method("Mask", &RectMask::Mask);
}

void RectMask::Mask(RectTransform& target) {
    const Canvas* canvas = Canvas::Above(&target);
    if (!canvas)
        return;
    const Camera* camera = canvas->EventCamera();
    corners = target.WorldCorners();
    for (Vec3& corner : corners) {
        const Vec2 onScreen = RectTransform::WorldToScreen(corner, camera);
        // A corner that has no place on the canvas falls back to the local origin.
        corner = Vec3(canvas->GetRectTransform().ScreenToLocal(onScreen, camera).value_or(Vec2(0)), 0);
    }
    if (!mat)
        return;
    // With the left at 100, the right at 300, the bottom at 40 and the top at 100, the half size
    // is (100, 30) and the centre (200, 70).
    const Vec2 half((corners[3].x - corners[0].x) * 0.5f, (corners[1].y - corners[0].y) * 0.5f);
    mat->SetVector("_Center", Vec4(Vec2(corners[0]) + half, 0, 0));
    mat->SetFloat("_SliderX", half.x);
    mat->SetFloat("_SliderY", half.y);
}

void MaskFilter::Describe(TypeBuilder<MaskFilter>& type) {
    type.Base<Component>().Field("target", &MaskFilter::target).Method("TakesTouch", &MaskFilter::TakesTouch);
}

bool MaskFilter::TakesTouch(Vec2 screenPosition, const Camera* eventCamera) const {
    return IsOutside(target, screenPosition, eventCamera);
}

void GuideMask::Describe(TypeBuilder<GuideMask>& type) {
    type.Base<Graphic>().Method("SetTarget", &GuideMask::SetTarget).Method("TakesTouch", &GuideMask::TakesTouch);
}

void GuideMask::SetTarget(RectTransform* target) {
    _target = target;
    if (!target) {
        SetHole(Vec2(0), Vec2(0));
        // SetHole does nothing when the hole was closed already, so the change is marked here in
        // any case.
        return MarkChanged();
    }
    UpdateLayout();
    const Rect bounds = target->BoundsIn(GetTransform());
    SetHole(bounds.Min(), bounds.Max());
}

void GuideMask::SetHole(Vec2 min, Vec2 max) {
    if (min == _targetMin && max == _targetMax)
        return;
    _targetMin = min;
    _targetMax = max;
    MarkChanged();
}

bool GuideMask::TakesTouch(Vec2 screenPosition, const Camera* eventCamera) const {
    return IsOutside(_target, screenPosition, eventCamera);
}

void GuideMask::BuildMesh(UIMesh& mesh) {
    if (_targetMin == Vec2(0) && _targetMax == Vec2(0))
        return Graphic::BuildMesh(mesh);
    const auto addCorners = [&](Vec2 min, Vec2 max) {
        for (const Vec2& corner : {Vec2(min.x, max.y), max, Vec2(max.x, min.y), min})
            mesh.AddVertex(corner, GetColor());
    };
    const Rect& outer = GetRectTransform().GetRect();
    addCorners(outer.Min(), outer.Max());
    addCorners(_targetMin, _targetMax);
    // Vertices 0 to 3 are the outer corners and 4 to 7 the hole's, both clockwise from the top
    // left. Six indices make one side of the frame: 4, 0, 1 and 4, 1, 5 are the top, then come the
    // right, the bottom and the left.
    mesh.Indices = {4, 0, 1, 4, 1, 5, 5, 1, 2, 5, 2, 6, 6, 2, 3, 6, 3, 7, 7, 3, 0, 7, 0, 4};
}

} // namespace LumoFramework
