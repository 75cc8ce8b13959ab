/*
 * Turns drags and wheel notches into changes of the content's anchored position, and lets it glide
 * or spring back when no drag is running. The limits on drag, wheel and glide come from WayBack,
 * which measures how far a given move would take the content past its ends. OnDrag only places the
 * content; the late frame step, once layout has settled, derives the velocity that Glide later
 * uses up. That step also compares positions between frames, so moves from several sources in one
 * frame are reported together.
 */
#include "engine/ui/ScrollView.h"

#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"

namespace Engine {

namespace {

/// The share of its speed that gliding content keeps after one second.
constexpr float SpeedKept = 0.135f;
/// Units a second below which it stops.
constexpr float RestSpeed = 2;
/// How fast it springs back, per second.
constexpr float Stiffness = 18;
/// Units that count as no distance.
constexpr float Slack = 0.01f;

/// How far the content follows a pull beyond its end: less and less, never a whole view.
float Resisted(float pull, float viewSize) {
    // Small pulls are roughly halved, huge ones approach viewSize. With a view of 100, a pull of
    // 30 gives 13 and a pull of 100 gives 33. The sign is kept, and Slack keeps the divisor above
    // zero when pull and view are both zero.
    return pull * viewSize / (std::abs(pull) + 2 * viewSize + Slack);
}

} // namespace

void ScrollView::Describe(TypeBuilder<ScrollView>& type) {
    type.Base<UIComponent>()
        .Field("Content", &ScrollView::m_Content)
        .Field("Viewport", &ScrollView::m_Viewport)
        .Field("Horizontal", &ScrollView::m_Horizontal)
        .Field("Vertical", &ScrollView::m_Vertical)
        .Field("Inertia", &ScrollView::m_Inertia)
        .Field("Ends", &ScrollView::m_Ends)
        .Field("WheelStep", &ScrollView::m_WheelStep)
        .Property("NormalizedPosition", &ScrollView::NormalizedPosition, &ScrollView::SetNormalizedPosition)
        .Property("HorizontalNormalizedPosition", &ScrollView::HorizontalNormalizedPosition,
                  &ScrollView::SetHorizontalNormalizedPosition)
        .Property("VerticalNormalizedPosition", &ScrollView::VerticalNormalizedPosition,
                  &ScrollView::SetVerticalNormalizedPosition)
        .Property("Velocity", &ScrollView::Velocity, &ScrollView::SetVelocity)
        .Property("IsDragging", &ScrollView::IsDragging)
        .Method("StopMovement", &ScrollView::StopMovement)
        .Method("OnBeginDrag", &ScrollView::OnBeginDrag)
        .Method("OnDrag", &ScrollView::OnDrag)
        .Method("OnEndDrag", &ScrollView::OnEndDrag);
    DescribeEvent(type, "OnValueChanged", &ScrollView::OnValueChanged);
}

void ScrollView::OnAwake() {
    if (!m_Viewport)
        m_Viewport = RectTransform::Of(GetTransform().Find("Viewport"));
    // Searched under Viewport(), so the viewport has to be settled first.
    if (!m_Content)
        m_Content = RectTransform::Of(Viewport().Find("Content"));
}

void ScrollView::OnDisable() {
    // A drag whose end never arrived would otherwise keep Glide switched off after the view is
    // enabled again.
    m_Dragging = false;
    StopMovement();
    UIComponent::OnDisable();
}

Rect ScrollView::ContentBounds() const {
    const Rect bounds = m_Content->RectIn(Viewport());
    // Content smaller than the viewport is grown to its size, the gap being shared out by the
    // pivot. In a viewport 100 high, content of 60 with its pivot at the top gains 40 below and
    // none above, so it rests against the top.
    const Vec2 missing = glm::max(Viewport().Size() - bounds.Size(), Vec2(0));
    const Vec2 min = bounds.Min() - missing * m_Content->Pivot();
    return {min.x, min.y, bounds.width + missing.x, bounds.height + missing.y};
}

Vec2 ScrollView::WayBack(Vec2 move) const {
    if (m_Ends == ScrollEnds::Free)
        return Vec2(0);
    const Rect view = Viewport().GetRect(), content = ContentBounds();
    // The first term is negative when a gap opens at the left or bottom, the second positive when
    // one opens at the right or top. With a view from 0 to 100, content that would start at 30
    // gives -30.
    const Vec2 back =
        glm::min(view.Min() - content.Min() - move, Vec2(0)) + glm::max(view.Max() - content.Max() - move, Vec2(0));
    // Rounding leftovers become exactly 0, which Glide relies on to tell content at rest from
    // content that must spring back.
    return back * Vec2(glm::greaterThan(glm::abs(back), Vec2(Slack))) * Axes();
}

Vec2 ScrollView::NormalizedPosition() const {
    Vec2 position(0, 1);
    if (!m_Content)
        return position;
    const Rect view = Viewport().GetRect(), content = ContentBounds();
    const Vec2 hidden = content.Size() - view.Size();
    // With a view from 0 to 100 and content from -50 to 250, 200 units are hidden and the result
    // is 50 / 200 = 0.25. An axis with nothing hidden keeps its default, so nothing is divided by
    // zero.
    for (int axis : {0, 1})
        if (hidden[axis] > Slack)
            position[axis] = (view.Min() - content.Min())[axis] / hidden[axis];
    return position;
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
    SetNormalized(0, position.x);
    SetNormalized(1, position.y);
}

void ScrollView::SetNormalized(int axis, float position) {
    UpdateLayout(); // the content may just have been filled
    if (!m_Content || !std::isfinite(position))
        return;
    const Rect view = Viewport().GetRect(), content = ContentBounds();
    Vec2 place = m_Content->AnchoredPosition();
    // The inverse of NormalizedPosition: 0.25 with 200 units hidden puts the content's lower edge
    // 50 units before the view's.
    place[axis] += (view.Min() - position * (content.Size() - view.Size()) - content.Min())[axis];
    m_Content->SetAnchoredPosition(place);
    m_Velocity[axis] = 0;
}

void ScrollView::OnInitializePotentialDrag(const PointerEvent& event) {
    if (event.Button == PointerButton::Left)
        StopMovement();
}

void ScrollView::OnBeginDrag(const PointerEvent& event) {
    if (event.Button != PointerButton::Left || !IsActiveAndEnabled() || !m_Content)
        return;
    m_DragPointer = Viewport().ScreenToLocal(event.Position, event.PressHit.EventCamera.Get()).value_or(Vec2(0));
    // OnDrag measures from these starting points, not from event to event, so its resistance
    // doesn't pile up.
    m_DragContent = m_Content->AnchoredPosition();
    m_DragId = event.PointerId;
    m_Dragging = true;
}

void ScrollView::OnDrag(const PointerEvent& event) {
    if (!m_Dragging || event.PointerId != m_DragId || !m_Content)
        return;
    const std::optional<Vec2> pointer = Viewport().ScreenToLocal(event.Position, event.PressHit.EventCamera.Get());
    if (!pointer)
        return;
    Vec2 place = m_DragContent + (*pointer - m_DragPointer) * Axes();
    // WayBack expects a move from the present place. Adding its result clamps to the end; the
    // elastic case then lets the content out again by the resisted share.
    const Vec2 back = WayBack(place - m_Content->AnchoredPosition());
    place += back;
    if (m_Ends == ScrollEnds::Elastic)
        place -= Vec2(Resisted(back.x, Viewport().Size().x), Resisted(back.y, Viewport().Size().y));
    m_Content->SetAnchoredPosition(place);
}

void ScrollView::OnEndDrag(const PointerEvent& event) {
    if (event.PointerId == m_DragId)
        m_Dragging = false;
}

void ScrollView::OnScroll(const PointerEvent& event) {
    if (!m_Content)
        return;
    const Vec2 notches = event.ScrollDelta;
    // Most mice have one wheel, which then serves a view that only scrolls sideways.
    const Vec2 move = Vec2(m_Vertical ? -notches.x : notches.y - notches.x, -notches.y) * m_WheelStep * Axes();
    // Any glide would otherwise carry on after the step. WayBack cuts the step at the ends, in the
    // elastic case too.
    StopMovement();
    m_Content->SetAnchoredPosition(m_Content->AnchoredPosition() + move + WayBack(move));
}

void ScrollView::Glide(float seconds) {
    const Vec2 back = WayBack(Vec2(0));
    Vec2 move(0);
    for (int axis : {0, 1}) {
        float& speed = m_Velocity[axis];
        if (m_Ends == ScrollEnds::Elastic && back[axis] != 0) {
            // One exact step of a critically damped spring.
            const float swing = (speed - Stiffness * back[axis]) * seconds;
            const float decay = std::exp(-Stiffness * seconds);
            speed = (speed - Stiffness * swing) * decay;
            move[axis] = back[axis] + (swing - back[axis]) * decay;
            // The spring only ever approaches its end, so the last bit is jumped.
            if (std::abs(speed) < RestSpeed && std::abs(back[axis] - move[axis]) < 0.5f) {
                speed = 0;
                move[axis] = back[axis];
            }
        } else {
            // The power makes two short frames slow it as much as one long one: at 1/60 s, 1000
            // becomes about 967. Without inertia, or on an axis that doesn't scroll, the speed
            // drops to 0 at once.
            speed *= m_Inertia ? std::pow(SpeedKept, seconds) * Axes()[axis] : 0;
            if (std::abs(speed) < RestSpeed)
                speed = 0;
            move[axis] = speed * seconds;
        }
    }
    if (m_Ends == ScrollEnds::Clamped) {
        // The move is cut at the end, and an axis that hit it loses its speed.
        const Vec2 excess = WayBack(move);
        move += excess;
        m_Velocity *= Vec2(glm::equal(excess, Vec2(0)));
    }
    m_Content->SetAnchoredPosition(m_Content->AnchoredPosition() + move);
}

void ScrollView::OnLateFrame(float) {
    UpdateLayout(); // the ends are those of the content as it will be drawn
    if (!m_Content)
        return;
    const float seconds = Time::UnscaledDeltaTime();
    if (!m_Dragging)
        Glide(seconds);
    const Vec2 position = m_Content->AnchoredPosition();
    // In the first frame there is no earlier position, so nothing counts as moved.
    const Vec2 moved = position - m_LastPosition.value_or(position);
    m_LastPosition = position;
    // At 1/60 s a quarter of the newest speed is blended in, from 1/15 s on all of it, so a single
    // uneven short frame doesn't decide the glide. While the pointer rests, the speed fades.
    if (m_Dragging && m_Inertia && seconds > 0)
        m_Velocity = glm::mix(m_Velocity, moved / seconds, std::min(seconds * 15, 1.0f));
    if (moved != Vec2(0))
        OnMoved();
}

void ScrollView::OnMoved() {
    OnValueChanged(NormalizedPosition());
}

} // namespace Engine
