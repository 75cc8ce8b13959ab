/*
 * Lets one finger scroll and two fingers zoom. The drag handlers hold the scrolling back during a
 * pinch and restart it when the number of fingers changes, while OnFrame measures the fingers and
 * scales the content.
 */
#include "framework/ui/TouchScrollRect.h"

#include "engine/core/Describe.h"
#include "engine/window/Input.h"

namespace LumoFramework {

using namespace Engine;

namespace {

// Spreading the fingers by 100 pixels adds 0.2 to the scale.
constexpr float ScalePerPixel = 0.002f;
constexpr float MinScale = 0.4f;
constexpr float MaxScale = 1.5f;

} // namespace

void TouchScrollRect::Describe(TypeBuilder<TouchScrollRect>& type) {
    type.Base<ScrollView>().Field("curScale", &TouchScrollRect::curScale);
}

void TouchScrollRect::OnBeginDrag(const PointerEvent& event) {
    if (Input::TouchCount() < 2)
        ScrollView::OnBeginDrag(event);
}

void TouchScrollRect::OnDrag(const PointerEvent& event) {
    const int count = Input::TouchCount();
    if (count >= 2) {
        // True only when a second finger returns after the drag went back to one; the first pinch
        // leaves the scrolling untouched.
        if (std::exchange(touchNum, count) == 1)
            ScrollView::OnBeginDrag(event);
    } else if (count == 1 && touchNum >= 2) {
        touchNum = 1;
        ScrollView::OnBeginDrag(event); // from where the remaining finger is, so that the content doesn't jump
    } else {
        ScrollView::OnDrag(event);
    }
}

void TouchScrollRect::OnFrame(float) {
    if (curScale < 0)
        return;
    if (Input::TouchCount() != 2) {
        lastDis = -1;
        return;
    }
    const float distance = glm::distance(Input::Touches()[0].Position, Input::Touches()[1].Position);
    // The first frame of a pinch has nothing to compare with, so it changes nothing. After that,
    // going from 300 to 350 pixels takes a scale of 1 to 1.1.
    if (lastDis < 0)
        lastDis = distance;
    curScale = std::clamp(curScale + (distance - lastDis) * ScalePerPixel, MinScale, MaxScale);
    lastDis = distance;
    if (Content())
        Content()->SetLocalScale(Vec3(curScale));
}

} // namespace LumoFramework
