/*
 * Turns the touches of one pointer into a direction and tells listeners about it. A press records
 * the pointer's id, drags and releases count only with that id, and the release centres the stick
 * and frees it. In between, `StartMove` measures the touch against the background, lets
 * `HandleInput` trim the result, and places handle and arrow from it.
 */
#include "presentation/field/Joystick.h"

#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/ui/Canvas.h"
#include "framework/util/ScopeExit.h"
#include "presentation/field/JoystickEventPassObj.h"

using namespace Engine;

namespace {

/// The squared length up to which an input is told to nobody.
constexpr float LeastReported = 0.01f;

} // namespace

void Joystick::Describe(TypeBuilder<Joystick>& type) {
    type.Base<Component>()
        .Field("handleRange", &Joystick::handleRange)
        .Field("deadZone", &Joystick::deadZone)
        .Field("snapX", &Joystick::SnapX)
        .Field("snapY", &Joystick::SnapY)
        .Field("background", &Joystick::background)
        .Field("handle", &Joystick::handle)
        .Field("arrow", &Joystick::arrow);
}

void Joystick::OnStart() {
    // Passing the fields through their own setters makes negative described values positive.
    SetHandleRange(handleRange);
    SetDeadZone(deadZone);
    canvas = Canvas::Above(&GetTransform());
    if (!canvas)
        Log::Error("The Joystick is not placed inside a canvas", this);

    const Vec2 middle(0.5f);
    // `StartMove` takes the background's position as its centre, which holds only with the pivot
    // in the middle.
    background->SetPivot(middle);
    handle->SetAnchors(middle, middle);
    handle->SetPivot(middle);
    handle->SetAnchoredPosition(Vec2(0));
}

void Joystick::OnPointerDown(const PointerEvent& event) {
    m_PointDown = true;
    m_PointId = event.PointerId;
    // Raised first, so listeners hear of the start before any direction.
    OnMoveStart();
    StartMove(event.Position);
}

void Joystick::OnDrag(const PointerEvent& event) {
    if (IsHeldBy(event))
        StartMove(event.Position);
}

void Joystick::OnPointerUp(const PointerEvent& event) {
    if (IsHeldBy(event))
        Release();
}

void Joystick::StartMove(Vec2 touch) {
    const Vec2 centre = RectTransform::WorldToScreen(background->Position(), EventCamera());
    const Vec2 radius = background->Size() / 2.0f;
    // A background 200 wide at scale 1.5 has a radius of 150 pixels, so a touch 75 to the right
    // gives 0.5.
    input = (touch - centre) / (radius * (canvas ? canvas->ScaleFactor() : 1));
    // Changes `input` itself, so the lines below work with the trimmed value.
    HandleInput(glm::length(input), Normalized(Vec3(input, 0)));
    handle->SetAnchoredPosition(input * radius * handleRange);
    if (glm::dot(input, input) <= LeastReported)
        return;

    const float fromUp = AngleBetween(Vec3(input, 0), AxisUp);
    // The angle has no sign, so the right side is mirrored: straight right is 90 from up and
    // becomes 270.
    if (arrow)
        arrow->SetLocalEulerAngles({0, 0, input.x > 0 ? 360 - fromUp : fromUp});
    OnMoveSpeed(input);
}

void Joystick::HandleInput(float magnitude, Vec2 normalised) {
    if (magnitude <= deadZone)
        input = Vec2(0);
    else if (magnitude > 1)
        input = normalised;
}

void Joystick::Release() {
    input = Vec2(0);
    if (handle)
        handle->SetAnchoredPosition(Vec2(0));
    if (arrow)
        arrow->SetLocalEulerAngles(Vec3(0));
    m_PointDown = false;
    m_PointId = NoPointer;
    // Raised last, when the stick is already free and centred.
    OnMoveEnd();
}

Camera* Joystick::EventCamera() const {
    return canvas ? canvas->EventCamera() : nullptr;
}

Vec2 Joystick::ScreenPointToAnchoredPosition(Vec2 screenPoint) const {
    const RectTransform* area = RectTransform::Of(&GetTransform());
    const auto local = area ? area->ScreenToLocal(screenPoint, EventCamera()) : std::nullopt;
    return local ? *local - area->GetRect().Min() : Vec2(0);
}

void Joystick::Pass(const PointerEvent& event, const EventFunction& function) {
    // A handler called below may come back into `Pass`; the nested call returns at once instead of
    // recursing.
    if (std::exchange(m_HasPassedEvent, true))
        return;
    // Clears the flag on every way out, including the early return.
    const LumoFramework::ScopeExit done([this] { m_HasPassedEvent = false; });
    std::vector<PointerHit> hits;
    Canvas::CastAll(event.Position, hits);
    for (const PointerHit& hit : hits) {
        const bool isCandidate =
            hit.Target && hit.Target != event.Hovered.Target && hit.Target->GetComponent<JoystickEventPassObj>();
        if (isCandidate && function(*hit.Target, event))
            return;
    }
}
