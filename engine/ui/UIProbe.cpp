/*
 * Plays the mouse and keyboard for a UI that runs without a display. Reading functions bring the
 * layout up to date, then walk the elements the canvases draw. Acting functions queue events in
 * `Input` and advance the loop, so each change of a button, key or position gets a frame of its
 * own. `Click` and `ClickAt` end in `Drag`, which is itself built from `Press`, `MoveTo` and
 * `LetGo`.
 */
#include "engine/ui/UIProbe.h"

#include "engine/core/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Text.h"

#include <fmt/core.h>

#include <algorithm>

namespace Engine::UIProbe {

namespace {

SceneObject& Find(std::string_view path) {
    UIComponent::UpdateLayout();
    SceneObject* object = Scene::Find(path);
    if (!object)
        throw std::runtime_error(fmt::format("No active object \"{0}\"", path));
    return *object;
}

void SetButton(bool down) {
    Input::FeedMouseButton(MouseButton::Left, down);
    Loop::Advance();
}

} // namespace

std::vector<std::string> Texts(std::string_view path) {
    UIComponent::UpdateLayout();
    // An empty path leaves `top` null, which lets the texts of all canvases through.
    const Transform* top = path.empty() ? nullptr : &Find(path).GetTransform();
    std::vector<std::string> texts;
    for (Canvas* canvas : Canvas::InOrder()) {
        for (const Canvas::Element& element : canvas->Elements()) {
            const auto* text = dynamic_cast<const Text*>(element.Drawn);
            if (!text || text->GetText().empty() || element.Alpha * text->Alpha() <= 0)
                continue;
            if (!top || text->GetTransform().IsChildOf(*top))
                texts.push_back(text->Style().Marks ? TextLayout::WithoutMarks(text->GetText()) : text->GetText());
        }
    }
    return texts;
}

// Several drawn elements can lead to the same control, such as a background and its label, so a
// name is added once. Different controls that share a name also give one entry.
std::vector<std::string> Controls() {
    UIComponent::UpdateLayout();
    std::vector<std::string> names;
    for (Canvas* canvas : Canvas::InOrder())
        for (const Canvas::Element& element : canvas->Elements())
            if (const SceneObject* control = EventSystem::FindHandler<PointerClickHandler>(&element.Drawn->GetObject());
                control && std::ranges::find(names, control->Name()) == names.end())
                names.push_back(control->Name());
    return names;
}

bool Shows(std::string_view text) {
    const std::vector<std::string> texts = Texts();
    return std::ranges::find(texts, text) != texts.end();
}

Vec2 PointOf(std::string_view path) {
    RectTransform* rect = RectTransform::Of(&Find(path).GetTransform());
    const Canvas* canvas = Canvas::Above(rect);
    if (!canvas)
        throw std::runtime_error(fmt::format("\"{0}\" is no element of a canvas", path));
    return RectTransform::WorldToScreen(rect->TransformPoint({rect->GetRect().Center(), 0}), canvas->EventCamera());
}

void Click(std::string_view path) {
    const Vec2 point = PointOf(path);
    std::vector<PointerHit> hits;
    EventSystem::CastAll(point, hits);
    if (hits.empty())
        throw std::runtime_error(fmt::format("Nothing takes a touch on \"{0}\"", path));
    // The front hit may lie outside the wanted element and still do: for a label whose button is
    // hit instead, both lead to the same click handler.
    SceneObject &wanted = Find(path), &front = *hits.front().Target;
    const SceneObject* control = EventSystem::FindHandler<PointerClickHandler>(&wanted);
    if (!front.GetTransform().IsChildOf(wanted.GetTransform()) &&
        !(control && control == EventSystem::FindHandler<PointerClickHandler>(&front)))
        throw std::runtime_error(fmt::format("A touch on \"{0}\" goes to \"{1}\"", path, front.Path()));
    ClickAt(point);
}

void ClickAt(Vec2 screenPoint) {
    // With 0 steps the loop in `Drag` doesn't run, so nothing is divided by zero and only the
    // press and the release remain.
    Drag(screenPoint, screenPoint, 0);
}

void Drag(Vec2 from, Vec2 to, int steps) {
    Press(from);
    // The last step lands exactly on `to`: from 0 to 100 in 4 steps gives 25, 50, 75 and 100.
    for (int step = 1; step <= steps; ++step)
        MoveTo(glm::mix(from, to, static_cast<float>(step) / static_cast<float>(steps)));
    LetGo();
}

void Press(Vec2 screenPoint) {
    // The move goes first: `Input` holds back a move that follows a button change, but takes both
    // in one frame in this order.
    Input::FeedMouseMove(screenPoint);
    SetButton(true);
}

void MoveTo(Vec2 screenPoint) {
    Input::FeedMouseMove(screenPoint);
    Loop::Advance();
}

void LetGo() {
    SetButton(false);
}

void PressKey(Key key) {
    for (const bool down : {true, false}) {
        Input::FeedKey(key, down);
        Loop::Advance();
    }
}

} // namespace Engine::UIProbe
