/*
 * Draws the disc as a triangle fan round vertex 0, which lies on the pivot, and maps the sprite's
 * outer UV rectangle so that its centre falls there too.
 */
#include "framework/ui/CircleImage.h"

#include "engine/core/Describe.h"

namespace LumoFramework {

using namespace Engine;

void CircleImage::Describe(TypeBuilder<CircleImage>& type) {
    type.Base<Image>()
        .Field("segementCount", &CircleImage::segementCount, &CircleImage::MarkChanged)
        .Field("beginRadian", &CircleImage::beginRadian, &CircleImage::MarkChanged)
        .Property("circleVertexCount", &CircleImage::circleVertexCount);
}

void CircleImage::BuildMesh(UIMesh& mesh) {
    // The centre plus one rim vertex more than there are segments, as the circle closes on a
    // second vertex at the starting angle: 100 segments make 102.
    circleVertexCount = segementCount + 2;
    const Vec2 size = GetRectTransform().Size();
    if (segementCount <= 0 || size.x == 0 || size.y == 0)
        return;
    const Rect uv = GetSprite() ? GetSprite()->OuterUv() : Rect{};
    const float radius = Radius();

    mesh.AddVertex(Vec2(0), GetColor(), uv.Center());
    float angle = beginRadian * 0.017453292f;
    for (int i = 0; i <= segementCount; ++i) {
        const Vec2 rim(radius * std::cos(angle), radius * std::sin(angle));
        // In a rect 200 wide, a rim point at x = 100 lies half the UV width from the centre.
        mesh.AddVertex(rim, GetColor(), uv.Center() + uv.Size() / size * rim);
        angle += 6.2831855f / static_cast<float>(segementCount);
    }
    for (std::uint32_t i = 1; i <= static_cast<std::uint32_t>(segementCount); ++i)
        mesh.AddTriangle(i, 0, i + 1);
}

Rect CircleImage::Reach() {
    const float radius = std::abs(Radius());
    // A pivot x below 0 makes the radius negative, but not this size.
    return {-radius, -radius, 2 * radius, 2 * radius};
}

float CircleImage::Radius() const {
    return GetRectTransform().Size().x * GetRectTransform().Pivot().x;
}

} // namespace LumoFramework
