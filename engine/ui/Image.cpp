/*
 * Builds the mesh of a picture in its rectangle, whole, in nine slices, or partly filled.
 * `BuildMesh` first fits the picture to the sprite's proportions if asked, then takes one of two
 * ways. Straight fills and plain images cut both axes into three slices and trim them to the
 * filled part; round fills make a fan of triangles about the centre. The setters only mark the
 * graphic as changed, so several changes cost one build.
 */
#include "engine/ui/Image.h"

#include "engine/core/Describe.h"

#include <algorithm>
#include <numbers>

namespace Engine {

namespace {

/// Where the slices along one axis begin and end, and their texture coordinates there.
struct Cuts {
    // Slice i lies between entries i and i + 1.
    std::array<float, 4> Place, Uv;
};

// `axis` picks the near border and `axis + 2` the far one. Without a usable border the outer
// slices are empty and the middle one spans everything.
Cuts CutAxis(int axis, const Rect& rect, const Sprite* sprite, float borderScale) {
    const float min = rect.Min()[axis], max = rect.Max()[axis];
    if (!sprite || !sprite->HasBorder() || borderScale <= 0)
        return {{min, min, max, max}, {0, 0, 1, 1}};
    // Corners that don't fit shrink along both axes alike, so that round ones stay round.
    const Vec4 border = sprite->Border();
    // The lower limit avoids a division by zero when an axis has no border. With borders of 10 and
    // 10 in a width of 10, the scale is 0.5 and the cuts fall at 0, 5, 5 and 10.
    const Vec2 needed = glm::max(Vec2(border.x + border.z, border.y + border.w), Vec2(1e-6f));
    const float scale = std::min({borderScale, rect.width / needed.x, rect.height / needed.y});
    const Rect inner = sprite->InnerUv();
    return {{min, min + border[axis] * scale, max - border[axis + 2] * scale, max},
            {0, inner.Min()[axis], inner.Max()[axis], 1}};
}

/// Moves the cuts outside [from, to] onto its ends.
Cuts Limited(const Cuts& cuts, float from, float to) {
    Cuts limited = cuts;
    for (int i = 0; i < 4; ++i) {
        const float place = limited.Place[i] = std::clamp(cuts.Place[i], from, to);
        // A cut that moved takes the texture coordinate of the point it landed on. Cuts 0, 0, 100,
        // 100 with coordinates 0, 0, 1, 1, limited to 25, become 0, 0, 25, 25 with 0, 0, 0.25,
        // 0.25. Empty slices are passed over, as they would divide by zero.
        for (int slice = 0; slice < 3 && place != cuts.Place[i]; ++slice) {
            const float start = cuts.Place[slice], end = cuts.Place[slice + 1];
            if (start <= place && place <= end && start < end)
                limited.Uv[i] = std::lerp(cuts.Uv[slice], cuts.Uv[slice + 1], (place - start) / (end - start));
        }
    }
    return limited;
}

} // namespace

void Image::Describe(TypeBuilder<Image>& type) {
    type.Base<Graphic>()
        .Field("Sprite", &Image::m_Sprite, &Image::SetSprite)
        .Field("KeepAspect", &Image::m_KeepAspect, &Image::SetKeepAspect)
        .Field("BorderScale", &Image::m_BorderScale, &Image::SetBorderScale)
        .Field("Fill", &Image::m_Fill, &Image::SetFill)
        .Field("FillAmount", &Image::m_FillAmount, &Image::SetFillAmount)
        .Method("SetNativeSize", &Image::SetNativeSize);
}

void Image::SetSprite(std::shared_ptr<Sprite> sprite) {
    if (sprite == m_Sprite)
        return;
    m_Sprite = std::move(sprite);
    MarkChanged();
}

void Image::SetNativeSize() {
    if (m_Sprite)
        GetRectTransform().SetSize(m_Sprite->Size());
}

void Image::SetKeepAspect(bool keep) {
    m_KeepAspect = keep;
    MarkChanged();
}

void Image::SetBorderScale(float scale) {
    m_BorderScale = scale;
    MarkChanged();
}

void Image::SetFill(ImageFill fill) {
    m_Fill = fill;
    MarkChanged();
}

void Image::SetFillAmount(float amount) {
    amount = amount > 0 ? std::min(amount, 1.0f) : 0; // also for 0 / 0
    if (std::exchange(m_FillAmount, amount) != amount)
        MarkChanged();
}

void Image::BuildMesh(UIMesh& mesh) {
    const Rect rect = PictureRect();
    // Written as a negation so that a NaN size also gives an empty mesh, which `Draw` then skips.
    if (!(rect.width > 0 && rect.height > 0) || (m_Fill != ImageFill::None && m_FillAmount == 0))
        return;
    if (m_Fill == ImageFill::Clockwise || m_Fill == ImageFill::CounterClockwise)
        BuildSector(mesh, rect);
    else
        BuildSlices(mesh, rect);
}

Rect Image::PictureRect() const {
    const RectTransform& transform = GetRectTransform();
    if (!m_KeepAspect || !m_Sprite)
        return transform.GetRect();
    // The tighter side decides. A 50 by 50 sprite in 200 by 100 has room for 4 and 2, so it
    // becomes 100 by 100; with the pivot in the middle it starts at -50, -50.
    const Vec2 room = transform.Size() / m_Sprite->Size();
    const Vec2 size = m_Sprite->Size() * std::min(room.x, room.y);
    return {-size.x * transform.Pivot().x, -size.y * transform.Pivot().y, size.x, size.y};
}

Rect Image::FilledPart(Rect rect) const {
    const Vec2 left = rect.Size() * m_FillAmount;
    switch (m_Fill) {
    case ImageFill::LeftToRight: return {rect.x, rect.y, left.x, rect.height};
    case ImageFill::RightToLeft: return {rect.Max().x - left.x, rect.y, left.x, rect.height};
    case ImageFill::BottomToTop: return {rect.x, rect.y, rect.width, left.y};
    case ImageFill::TopToBottom: return {rect.x, rect.Max().y - left.y, rect.width, left.y};
    default: return rect;
    }
}

// Cuts the whole rectangle before trimming it, so the borders keep their place and size while the
// fill amount changes.
void Image::BuildSlices(UIMesh& mesh, const Rect& rect) const {
    const Rect part = FilledPart(rect);
    const Cuts x = Limited(CutAxis(0, rect, m_Sprite.get(), m_BorderScale), part.x, part.Max().x);
    const Cuts y = Limited(CutAxis(1, rect, m_Sprite.get(), m_BorderScale), part.y, part.Max().y);
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Rect slice{x.Place[column], y.Place[row], x.Place[column + 1] - x.Place[column],
                             y.Place[row + 1] - y.Place[row]};
            if (slice.width > 0 && slice.height > 0)
                mesh.AddRect(slice, GetColor(),
                             {x.Uv[column], y.Uv[row], x.Uv[column + 1] - x.Uv[column], y.Uv[row + 1] - y.Uv[row]});
        }
    }
}

void Image::BuildSector(UIMesh& mesh, const Rect& rect) const {
    const auto add = [&](Vec2 share) { mesh.AddVertex(rect.Min() + share * rect.Size(), GetColor(), share); };
    const auto addRim = [&](float turns) {
        const float angle = turns * 2 * std::numbers::pi_v<float>;
        // Zero turns points up, and a quarter points right, or left when counter-clockwise.
        // Dividing by the longer component pushes the point out to the edge: an eighth clockwise
        // gives the share (1, 1), the top right corner.
        const Vec2 way(std::sin(m_Fill == ImageFill::Clockwise ? angle : -angle), std::cos(angle));
        add(0.5f + 0.5f * way / std::max(std::abs(way.x), std::abs(way.y)));
    };
    add(Vec2(0.5f));
    addRim(0);
    // Corners already passed need their own vertex, or the fan would cut straight across them. A
    // fill of 0.5 gives the centre, the top, two corners and the bottom: three triangles.
    for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f})
        if (corner < m_FillAmount)
            addRim(corner);
    addRim(m_FillAmount);
    for (std::uint32_t i = 2; i < mesh.Vertices.size(); ++i)
        mesh.AddTriangle(0, i - 1, i);
}

} // namespace Engine
