/*
 * Keeps a list of the enabled canvases, fits the root ones to the screen or camera ahead of
 * layout, and flattens the tree below a canvas into elements that drawing and touch testing share.
 * Submit cuts the elements into batches and rebuilds those whose entries changed, while CastAll
 * walks the same elements backwards to find hits. Canvases find the one round them through the
 * OwnCanvas part, which OnEnable sets, and the root's mode and space apply to the whole nest.
 */
#include "engine/ui/Canvas.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/core/Loop.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Graphic.h"
#include "engine/window/Screen.h"

#include <algorithm>

namespace Engine {

namespace {

/// Elements to a batch: few enough that a change is cheap, enough that a panel is a handful of them.
constexpr std::size_t BatchSize = 32;

// The comparisons are strict, so rectangles that merely share an edge do not overlap: 0 to 10 and
// 10 to 20 give false.
bool Overlap(const Rect& a, const Rect& b) {
    return a.x < b.Max().x && b.x < a.Max().x && a.y < b.Max().y && b.y < a.Max().y;
}

// Disjoint rectangles give an empty one instead of a negative size: for 0 to 10 and 20 to 30 the
// minimum is 20 and the size 10 - 20 is raised to 0.
Rect Intersection(const Rect& a, const Rect& b) {
    const Vec2 min = glm::max(a.Min(), b.Min());
    const Vec2 size = glm::max(glm::min(a.Max(), b.Max()) - min, Vec2(0));
    return {min.x, min.y, size.x, size.y};
}

/// A camera's place in the order of drawing. The screen itself comes last.
std::ptrdiff_t RankOf(const Camera* camera) {
    const Camera* main = Camera::Main();
    if (!camera)
        return std::numeric_limits<std::ptrdiff_t>::max();
    // With no main camera, all cameras share rank 0 and the later sort keys decide.
    if (!main || camera == main)
        return 0;
    // The first stacked camera gets 1, the second 2. One that is not in the stack is found at the
    // end, so it ranks behind all stacked ones.
    return 1 + (std::ranges::find(main->Stack(), camera, &Handle<Camera>::Get) - main->Stack().begin());
}

bool PassesFilters(const Graphic& graphic, Vec2 screenPoint, const Camera* camera, const Canvas& canvas) {
    // Stops at the parent of the canvas's object, so filters on that object itself still count.
    for (const Transform* at = &graphic.GetTransform(); at != canvas.GetTransform().Parent(); at = at->Parent())
        for (const auto& component : at->GetObject().Components())
            if (const auto* filter = dynamic_cast<const TouchFilter*>(component.get()))
                if (component->IsActiveAndEnabled() && !filter->TakesTouch(screenPoint, camera))
                    return false;
    return true;
}

} // namespace

void Canvas::Describe(TypeBuilder<Canvas>& type) {
    type.Base<UIComponent>()
        .Field("Mode", &Canvas::m_Mode, &Canvas::SetMode)
        .Field("Camera", &Canvas::m_Camera, &Canvas::FitToScreen)
        .Field("PlaneDistance", &Canvas::m_PlaneDistance, &Canvas::FitToScreen)
        .Field("SortingOrder", &Canvas::m_SortingOrder)
        .Field("OverrideSorting", &Canvas::m_OverrideSorting)
        .Property("EventCamera", &Canvas::EventCamera)
        .Property("ScaleFactor", &Canvas::ScaleFactor);
}

std::vector<Canvas*>& Canvas::Live() {
    struct Canvases {
        Canvases() {
            // Registered along with the list's construction. Fitting comes before UpdateLayout, so
            // that layout works from the canvases' current sizes.
            Loop::Add(Phase::Layout, [this] {
                for (Canvas* canvas : List)
                    canvas->FitToScreen();
                UpdateLayout();
            });
        }
        std::vector<Canvas*> List;
    };
    return Immortal<Canvases>().List;
}

Canvas* Canvas::Above(Transform* transform) {
    for (Transform* at = transform; at; at = at->Parent())
        if (RectTransform* rect = RectTransform::Of(at); rect && rect->LiveParts().OwnCanvas)
            return rect->LiveParts().OwnCanvas;
    return nullptr;
}

Canvas& Canvas::Root() const {
    const Canvas* outer = Outer();
    return outer ? outer->Root() : const_cast<Canvas&>(*this);
}

void Canvas::SetMode(CanvasMode mode) {
    m_Mode = mode;
    FitToScreen();
}

Camera* Canvas::GetCamera() const {
    const Canvas* outer = Outer();
    return m_Camera || !outer ? m_Camera.Get() : outer->GetCamera();
}

void Canvas::SetCamera(Camera* camera) {
    m_Camera = camera;
    FitToScreen();
}

// The root's mode decides, even for a nested canvas with a camera of its own: under a Screen root,
// or a Camera root that has none, the result is null.
Camera* Canvas::EventCamera() const {
    const Canvas& root = Root();
    if (root.m_Mode == CanvasMode::World)
        return GetCamera() ? GetCamera() : Camera::Main();
    return root.m_Mode == CanvasMode::Camera && root.m_Camera ? GetCamera() : nullptr;
}

float Canvas::ScaleFactor() const {
    return Mode() == CanvasMode::World ? 1 : Screen::Size().x / Width;
}

int Canvas::SortingOrder() const {
    const Canvas* outer = Outer();
    return m_OverrideSorting || !outer ? m_SortingOrder : outer->SortingOrder();
}

void Canvas::OnEnable() {
    UIComponent::OnEnable();
    GetRectTransform().LiveParts().OwnCanvas = this;
    Live().push_back(this);
    SetShown(true);
    // A canvas that is meant to be nested may be made without a parent and get it a moment later.
    if (!m_OverrideSorting)
        FitToScreen();
}

void Canvas::OnDisable() {
    SetShown(false);
    std::erase(Live(), this);
    GiveUp(&RectTransform::Parts::OwnCanvas);
    UIComponent::OnDisable();
}

// Runs in each layout phase and after changes of mode or camera. Nested and world canvases return
// early and keep the size and place they were given.
void Canvas::FitToScreen() {
    if (!IsActiveAndEnabled() || m_Mode == CanvasMode::World || Outer())
        return;
    // The width is fixed and the height follows the screen's shape: 1080 by 2160 pixels give a
    // factor of 1.5 and a size of 720 by 1440 units.
    const Vec2 size(Width, Screen::Size().y / ScaleFactor());
    Vec3 position(Screen::Size() / 2.0f, 0);
    Quat rotation;
    float scale = ScaleFactor();
    if (const Camera* camera = EventCamera()) {
        position = camera->GetTransform().Position() + camera->GetTransform().Forward() * m_PlaneDistance;
        rotation = camera->GetTransform().Rotation();
        // Twice the half height is the full height of the view at that distance. If it is 144 and
        // the canvas is 1440 units high, each unit becomes 0.1 in the world.
        scale = 2 * camera->HalfExtentsAt(m_PlaneDistance).y / size.y;
    }

    RectTransform& rect = GetRectTransform();
    if (rect.Pivot() != Vec2(0.5f) || rect.Size() != size) {
        rect.SetPivot(Vec2(0.5f));
        rect.SetSize(size);
    }
    rect.SetPosition(position);
    // Compares with the last fitted rotation, not the current one. The optional starts empty, so
    // the first fit does set it.
    if (std::exchange(m_FittedRotation, rotation) != rotation)
        rect.SetRotation(rotation);
    // Divides out the parent's scale, so that the world scale comes to the wanted one: 2 under a
    // parent scaled by 4 is stored as 0.5.
    rect.SetLocalScale(scale / (rect.Parent() ? rect.Parent()->WorldScale() : Vec3(1)));
}

std::span<Canvas* const> Canvas::InOrder() {
    struct Sorted {
        std::vector<Canvas*> List;
    };
    // Sorts by camera, then order, then distance. Depth is negated so that the farther canvas
    // comes first: -10 sorts before -5. It is measured at the root, so a nest shares one depth per
    // camera.
    const auto keyOf = [](const Canvas* canvas) {
        const Camera* camera = canvas->EventCamera();
        const float depth = camera ? camera->WorldToViewportPoint(canvas->Root().GetTransform().Position()).z : 0;
        return std::tuple(RankOf(camera), canvas->SortingOrder(), -depth);
    };
    std::vector<Canvas*>& sorted = Immortal<Sorted>().List;
    sorted.clear();
    // Inserting at the upper bound puts equal keys in the order of the live list, where the canvas
    // enabled later lies in front.
    for (Canvas* canvas : Live())
        if (canvas->IsDrawnApart())
            sorted.insert(std::ranges::upper_bound(sorted, keyOf(canvas), {}, keyOf), canvas);
    return sorted;
}

std::span<const Canvas::Element> Canvas::Elements() {
    m_Elements.clear();
    Transform* parent = GetTransform().Parent();
    // The walk starts at this canvas, so groups further up have to be collected beforehand, or a
    // nested canvas drawn apart would not fade with its surroundings. Clips from above are not
    // carried over.
    const CanvasGroup::Effect groups = parent ? CanvasGroup::Above(*parent) : CanvasGroup::Effect{};
    Gather(GetTransform(), {&Root().GetTransform(), groups, std::nullopt, false});
    return m_Elements;
}

// Walks depth first, adding a parent before its children. The inherited state is passed by value,
// so what one child changes does not leak to its siblings.
void Canvas::Gather(Transform& transform, Inherited inherited) {
    if (RectTransform* rect = RectTransform::Of(&transform)) {
        const RectTransform::Parts& parts = rect->LiveParts();
        if (parts.OwnCanvas) {
            // A nested canvas that is drawn apart gathers its own elements, and going on here
            // would draw them twice. Another nested canvas is merged into this one, but its own
            // raycaster decides about touches from there on.
            if (parts.OwnCanvas != this && parts.OwnCanvas->IsDrawnApart())
                return;
            const auto* caster = rect->GetComponent<CanvasRaycaster>();
            inherited.TakesInput = caster && caster->IsActiveAndEnabled();
        }
        inherited.Groups = inherited.Groups.Then(parts.Group);
        if (Graphic* graphic = parts.Drawn) {
            graphic->PlaceIn(*inherited.Root);
            if (!inherited.Clip || Overlap(*inherited.Clip, graphic->m_Bounds))
                m_Elements.push_back({graphic, inherited.Groups.Alpha, inherited.Clip,
                                      inherited.TakesInput && inherited.Groups.CatchesRays && graphic->CatchesRays()});
        }
        // Comes after the object's own graphic was added, so a clip cuts only what lies below it.
        // Nested clips shrink to their common part.
        if (parts.Clip) {
            const Rect own = rect->RectIn(*inherited.Root);
            inherited.Clip = inherited.Clip ? Intersection(*inherited.Clip, own) : own;
        }
    }
    for (Transform* child : transform.Children())
        if (child->GetObject().ActiveSelf())
            Gather(*child, inherited);
}

void Canvas::CastAll(Vec2 screenPoint, std::vector<PointerHit>& hits) {
    const std::span<Canvas* const> canvases = InOrder();
    // Both loops run backwards, because drawing order is back to front and the hits are wanted
    // front first.
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
        Camera* camera = (*canvas)->EventCamera();
        if (!camera && (*canvas)->Mode() == CanvasMode::World)
            continue;
        const std::optional<Vec2> inRoot = (*canvas)->Root().GetRectTransform().ScreenToLocal(screenPoint, camera);
        const std::span<const Element> elements = (*canvas)->Elements();
        for (auto element = elements.rbegin(); element != elements.rend(); ++element) {
            // Clips are in the root's space, so the point is tested there. If it has no place in
            // that space, clipped elements are skipped and unclipped ones are still tried.
            if (!element->TakesTouches || (element->Clip && !(inRoot && element->Clip->Contains(*inRoot))))
                continue;
            const RectTransform& rect = element->Drawn->GetRectTransform();
            const std::optional<Vec2> point = rect.ScreenToLocal(screenPoint, camera);
            if (point && rect.GetRect().Contains(*point) &&
                PassesFilters(*element->Drawn, screenPoint, camera, **canvas))
                hits.push_back({&rect.GetObject(), camera, rect.TransformPoint({*point, 0})});
        }
    }
}

bool Canvas::IsSeenBy(const DrawList& list) const {
    // A world canvas without a camera may go into several lists, one for each that sees its layer.
    // Any other goes only where the list's camera equals its event camera, both being null for the
    // screen itself.
    if (Mode() == CanvasMode::World && !GetCamera())
        return list.Sees(GetObject().Layer());
    return list.GetCamera() == EventCamera();
}

void Canvas::Submit(DrawList& list) {
    if (!IsDrawnApart() || !IsSeenBy(list))
        return;
    const std::span<const Element> elements = Elements();
    // Rounds up: 70 elements make (70 + 31) / 32 = 3 batches, of 32, 32 and 6. The vector never
    // shrinks, and batches beyond the count are kept but not submitted.
    const std::size_t count = (elements.size() + BatchSize - 1) / BatchSize;
    if (m_Batches.size() < count)
        m_Batches.resize(count);
    const Mat4& toWorld = Root().GetTransform().LocalToWorld();
    const int order = SortingOrder();
    for (std::size_t i = 0; i < count; ++i) {
        Batch& batch = m_Batches[i];
        Refill(batch, elements.subspan(i * BatchSize, std::min(BatchSize, elements.size() - i * BatchSize)));
        if (!batch.Triangles.IsEmpty())
            list.Add(batch.Triangles, toWorld, order);
    }
}

void Canvas::Refill(Batch& batch, std::span<const Element> elements) {
    const auto entryOf = [](const Element& element) {
        return Batch::Entry{element.Drawn->m_Stamp, element.Alpha, element.Clip};
    };
    // Same length, stamps, alphas and clips mean that the old triangles still hold. Whatever
    // alters a graphic's look must therefore show in one of these.
    if (std::ranges::equal(batch.Entries, elements, {}, {}, entryOf))
        return;
    batch.Entries.clear();
    batch.Triangles.Clear();
    for (const Element& element : elements) {
        Graphic& graphic = *element.Drawn;
        // Recorded even for elements that are skipped as invisible below; otherwise the entries
        // would be shorter than the elements and the batch would be refilled at each submit.
        batch.Entries.push_back(entryOf(element));
        const Color tint = graphic.m_Tint * Color{1, 1, 1, element.Alpha};
        if (tint.a * graphic.Alpha() <= 0)
            continue;
        batch.Triangles.SetTransform(graphic.m_ToCanvas);
        batch.Triangles.SetClip(element.Clip);
        Log::Guard([&] { graphic.Draw(batch.Triangles, tint); }, &graphic);
    }
}

void CanvasRaycaster::OnEnable() {
    EventSystem::Start();
}

} // namespace Engine
