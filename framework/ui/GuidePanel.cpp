/*
 * Collectors enter their elements under a step id in the panel's `targets`, and `ShowGuide` turns
 * an id into a masked screen, a listener on the target's button and a text box beside it. The
 * panel registers with the controller in `OnAwake`, because collectors look for it in `OnStart`. A
 * change of step first takes the listener off the last target; hiding is the change to step 0.
 */
#include "framework/ui/GuidePanel.h"

#include "engine/core/Describe.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/window/Screen.h"
#include "framework/core/InjectorFactory.h"
#include "framework/ui/GuideController.h"

#include <algorithm>

namespace LumoFramework {

using namespace Engine;

namespace {

constexpr float FirstStepDelay = 0.5f;
/// Between the target and the text box.
constexpr float TextGap = 40;

GuideController& Controller() {
    return *InjectorFactory::ToSingleton<GuideController>();
}

Button* ButtonOf(const Handle<RectTransform>& target) {
    return target ? target->GetComponent<Button>() : nullptr;
}

} // namespace

void GuideConfig_SO::Describe(TypeBuilder<GuideConfig_SO>& type) {
    type.Base<Asset>()
        .Field("id", &GuideConfig_SO::id)
        .Field("desText", &GuideConfig_SO::desText)
        .Field("nextId", &GuideConfig_SO::nextId);
}

void GuideItemCollector::Describe(TypeBuilder<GuideItemCollector>& type) {
    type.Base<Component>().Field("guideId", &GuideItemCollector::guideId);
}

void GuideItemCollector::OnStart() {
    GuidePanel* panel = Controller().guidePanel.Get();
    // The first element to start keeps the step id; a later one takes over only if that element is
    // gone by then.
    if (panel && !panel->targets[guideId])
        panel->targets[guideId] = RectTransform::Of(&GetTransform());
}

void GuidePanel::Describe(TypeBuilder<GuidePanel>& type) {
    type.Base<Component>()
        .Field("maskImage", &GuidePanel::maskImage)
        .Field("displayText", &GuidePanel::displayText)
        .Field("displayMsgTransform", &GuidePanel::displayMsgTransform)
        .Field("datas", &GuidePanel::datas)
        .Field("dependOns", &GuidePanel::dependOns)
        .Property("currentId", &GuidePanel::currentId)
        .Property("targetOne", &GuidePanel::targetOne)
        .Method("ShowGuide", &GuidePanel::ShowGuide)
        .Method("Test", &GuidePanel::Test)
        .Method("ClickTarget", &GuidePanel::ClickTarget);
}

void GuidePanel::OnAwake() {
    Controller().guidePanel = this;
}

void GuidePanel::OnStart() {
    TakeMask();
    // Collectors that start within the delay still count. If step 1 has no target by then,
    // `ShowGuide` hides the panel.
    CallLater(*this, "Test", FirstStepDelay);
}

void GuidePanel::TakeMask() {
    rectMask = GetComponent<RectMask>();
    maskFilter = maskImage->GetComponent<MaskFilter>();
    rectMask->mat = maskImage->GetMaterial();
}

void GuidePanel::Test() {
    Controller().ShowGuide(1);
}

void GuidePanel::ShowGuide(int guideId) {
    if (guideId == currentId)
        return;
    // Empties `targetOne` in the same move, so a hidden guide has no target. A listener left
    // behind would let the old button go on hiding `dependOns`.
    if (Button* button = ButtonOf(std::exchange(targetOne, nullptr)))
        button->OnClick.Remove({this, &GuidePanel::ClickTarget});
    currentId = guideId;
    if (guideId == 0)
        return GetObject().SetActive(false);
    const auto target = targets.find(guideId);
    // `currentId` already holds the failed id, so the inner call gets past the equality check and
    // resets it to 0. The same step can then be asked for again.
    if (target == targets.end() || !target->second)
        return ShowGuide(0);

    GetObject().SetActive(true);
    const auto step = std::ranges::find_if(datas, [&](const auto& data) { return data && data->id == guideId; });
    displayText->SetText(step != datas.end() ? (*step)->desText : "");

    if (!rectMask) // it hasn't started yet
        TakeMask();
    // The mask and the text box are placed by the target's rectangle, so the layout has to be up
    // to date first.
    UIComponent::UpdateLayout();
    targetOne = target->second;
    maskFilter->target = targetOne;
    rectMask->Mask(*targetOne);
    if (Button* button = ButtonOf(targetOne))
        button->OnClick.Add({this, &GuidePanel::ClickTarget});
    PlaceTextBox(*targetOne);
}

void GuidePanel::PlaceTextBox(RectTransform& target) const {
    const Canvas* canvas = Canvas::Above(&target);
    if (!canvas)
        return;
    const Camera* camera = canvas->EventCamera();
    const float y = RectTransform::WorldToScreen(target.Position(), camera).y;
    const float halfTarget = target.Size().y * 0.5f, halfBox = displayMsgTransform->Size().y * 0.5f;
    // On a screen 1080 high, a target at y 800 with height 100 and a box of height 200 put the
    // box's centre at 800 - 50 - 100 - 40 = 610. A target at y 300 has it above, at 490.
    const bool goesBelow = y > static_cast<float>(Screen::Height() / 2);
    const Vec2 point(Screen::Width() / 2,
                     goesBelow ? y - halfTarget - halfBox - TextGap : y + halfTarget + halfBox + TextGap);
    displayMsgTransform->SetAnchoredPosition(canvas->GetRectTransform().ScreenToLocal(point, camera).value_or(Vec2(0)));
}

void GuidePanel::ClickTarget() {
    for (const Handle<SceneObject>& object : dependOns)
        if (object)
            object->SetActive(false);
}

} // namespace LumoFramework
