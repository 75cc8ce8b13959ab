/*
 * Fills a frame plan with the main camera's view, those of its active overlays and the screen's
 * own, in drawing order. For each view the one shared draw list is collected anew, the view is
 * reset, and then shadows and items are planned from that list, so a view must be finished before
 * the next is collected. The main view may also split its scenery off into a larger ground
 * picture. That step adjusts the view's projection and so comes before its shadows.
 */
#include "engine/render/plan/Planner.h"

#include "engine/render/Camera.h"
#include "engine/render/plan/FlatPlanner.h"
#include "engine/scene/Transform.h"
#include "engine/window/Screen.h"

#include <glm/ext/matrix_transform.hpp>

#include <algorithm>

namespace Engine {

namespace {

constexpr Color WithoutCamera{0.11f, 0.15f, 0.23f};
constexpr float SmallestRenderScale = 0.25f;
constexpr int SmallestShadowMap = 256, LargestShadowMap = 4096;

/// The ground's picture is so many pixels wider and higher than the view, and moves in steps of as many.
constexpr int GroundSlack = 512;
/// The depths move in steps of this much of clip space, whose range grows by as much so that nothing is cut off.
constexpr float GroundDepthStep = 1;

// A negative determinant means an odd number of mirrored axes, which reverses the winding of
// triangles. Scaling by (-1, 1, 1) counts as mirrored, by (-1, -1, 1) it does not.
bool IsMirrored(const DrawList::Item& item) {
    return glm::determinant(glm::mat3(item.Placed.ToWorld)) < 0;
}

// A call's instances are one unbroken range, so an instance can join the last call but no earlier
// one. The comparison leaves out the range itself, which differs between calls of the same look.
void Append(MeshBatch& batch, MeshCall call, const DrawList::Instance& instance, bool mayJoin) {
    const auto lookOf = [](const MeshCall& c) { return std::tie(c.Solid, c.Cover, c.Shading, c.Additive, c.Mirrored); };
    if (!mayJoin || batch.Calls.empty() || lookOf(batch.Calls.back()) != lookOf(call)) {
        call.FirstInstance = static_cast<std::uint32_t>(batch.Instances.size());
        batch.Calls.push_back(call);
    }
    ++batch.Calls.back().InstanceCount;
    batch.Instances.push_back(instance);
}

} // namespace

// The second pass simply overwrites the first, which works because `PlanViews` resets all that it
// fills.
void Planner::Plan(FramePlan& plan) {
    m_Stock.Tidy();
    PlanViews(plan);
    if (m_Stock.MakeRoom())
        PlanViews(plan);
}

void Planner::PlanViews(FramePlan& plan) {
    plan.Size = plan.MainSize = {Screen::Width(), Screen::Height()};
    plan.Samples = 1;
    plan.Background = WithoutCamera;
    plan.Ground.Size = plan.PlaceOnGround = {};
    plan.Ground.Seen = {};
    plan.Ground.Scenery.Clear();

    const Camera* main = Camera::Main();
    const auto isDrawn = [](const Handle<Camera>& overlay) { return overlay && overlay->IsActiveAndEnabled(); };
    // Two views are there even without a camera: the main one, then left empty, and the screen's.
    // The count uses the same test as the loop below, so the iterator can't run past the end.
    // Three overlays with one disabled make four views.
    plan.Views.resize(2 + (main ? std::ranges::count_if(main->Stack(), isDrawn) : 0));
    auto view = plan.Views.begin();
    const auto planOverlay = [&](const Camera* camera) {
        m_List.Collect(camera);
        BeginView(camera, *++view);
        if (camera)
            PlanShadows(ShadowFit::SeenBy(*camera, Quality::Settings().ShadowDistance), view->Shadows);
        PlanItems(*view, plan.Size, /*withScenery=*/true);
    };

    if (main) {
        PlanMain(*main, plan);
        for (const Handle<Camera>& overlay : main->Stack())
            if (isDrawn(overlay))
                planOverlay(overlay.Get());
    } else {
        *view = {};
    }
    planOverlay(nullptr);
}

void Planner::PlanMain(const Camera& camera, FramePlan& plan) {
    m_List.Collect(&camera);
    ViewPlan& view = plan.Views.front();
    BeginView(&camera, view);
    plan.Background = camera.Background();

    // Flat geometry gains nothing from more samples, and its text would suffer from fewer pixels.
    const RenderSettings& settings = Quality::Settings();
    // Without opaque meshes the main view keeps the full screen size and one sample.
    if (!m_List.Opaque().empty()) {
        const float scale = std::clamp(settings.RenderScale, SmallestRenderScale, 1.0f);
        plan.MainSize = glm::max(glm::ivec2(Screen::Size() * scale), 1);
        plan.Samples = m_Frugal ? 1 : std::max(settings.Samples, 1);
    }
    const bool keepsGround =
        m_Frugal && camera.Orthographic() && std::ranges::any_of(m_List.Opaque(), &DrawList::Item::IsScenery);
    if (keepsGround)
        PlanGround(plan);
    // The ground is drawn with these shadows too, so they must then reach over its whole picture
    // and not just the view.
    PlanShadows(keepsGround ? ShadowFit::SeenThrough(plan.Ground.Seen.ViewProjection)
                            : ShadowFit::SeenBy(camera, settings.ShadowDistance),
                view.Shadows);
    PlanItems(view, plan.MainSize, /*withScenery=*/!keepsGround);
}

// Clears the batches one by one instead of assigning a new view, which keeps their memory for the
// next frame.
void Planner::BeginView(const Camera* camera, ViewPlan& view) const {
    view.Seen = {};
    view.Effect = m_List.Effect();
    view.Shadows.Fit.reset();
    view.Shadows.Resolution = 0;
    view.Shadows.Soft = false;
    view.Shadows.Casters.Clear();
    view.Opaque.Clear();
    view.Blended.Clear();
    view.Flats.Clear();
    if (m_List.IsEmpty())
        return;
    // Turns y over, because pictures are drawn with their top row first.
    view.Seen.ViewProjection = glm::scale(Mat4(1), {1, -1, 1}) * m_List.ViewProjection();
    if (camera) {
        const Transform& eye = camera->GetTransform();
        view.Seen.Eye = camera->Orthographic() ? Vec4(-eye.Forward(), 0) : Vec4(eye.Position(), 1);
        view.Seen.Light = Light::Current();
    }
}

// Rounds the view to whole pixels, so that the kept picture can be copied without resampling.
// `MainSize` must be final by now.
void Planner::PlanGround(FramePlan& plan) {
    // An orthographic camera that slides changes only the last column: where the world's origin is seen.
    Mat4& view = plan.Views.front().Seen.ViewProjection;
    const Vec2 half = Vec2(plan.MainSize) / 2.0f;
    const Vec2 origin = glm::round(Vec2(view[3]) * half);
    // With the origin at pixel 700, the ground's snaps to 512, and the place below is 512 - 700 +
    // 256 = 68. Rounding is off by at most half a step, so the place stays between 0 and the slack
    // and the view inside the picture.
    const Vec2 groundOrigin = glm::round(origin / float{GroundSlack}) * float{GroundSlack};
    view[3] = {origin / half, std::round(view[3].z / GroundDepthStep) * GroundDepthStep, 1};
    // Rounding shifts depths by up to 0.5, so they may reach 1.5; dividing by 1.5 brings them back
    // into clip space.
    view = glm::scale(Mat4(1), {1, 1, 1 / (1 + GroundDepthStep / 2)}) * view;

    GroundPlan& ground = plan.Ground;
    ground.Size = plan.MainSize + GroundSlack;
    ground.Seen = plan.Views.front().Seen;
    Mat4& whole = ground.Seen.ViewProjection;
    whole[3] = {groundOrigin / half, view[3].z, 1};
    // Shrinks clip space by as much as the picture is larger, so a pixel covers the same piece of
    // the world in both.
    whole = glm::scale(Mat4(1), {Vec2(plan.MainSize) / Vec2(ground.Size), 1}) * whole;
    plan.PlaceOnGround = glm::ivec2(groundOrigin - origin) + GroundSlack / 2;
    for (const DrawList::Item* item : m_List.Scenery())
        AddMesh(*item, ground.Scenery);
}

// Returning early means no shadows, since `BeginView` has already emptied the fit.
void Planner::PlanShadows(const ShadowFit::Corners& seen, ShadowPlan& shadows) {
    const RenderSettings& settings = Quality::Settings();
    const Lighting light = Light::Current();
    if (m_List.IsEmpty() || settings.ShadowResolution <= 0 || light.ShadowStrength <= 0)
        return;
    const int resolution = std::clamp(settings.ShadowResolution, SmallestShadowMap, LargestShadowMap);
    shadows.Fit = ShadowFit::For(m_List.ShadowCasters(), seen, light.Direction, resolution);
    if (!shadows.Fit)
        return;
    shadows.Resolution = resolution;
    shadows.Soft = settings.SoftShadows && !m_Frugal;
    // Texture and shading stay at their defaults, so neighbouring casters of one mesh join even if
    // their materials differ.
    for (const DrawList::Item* item : m_List.ShadowCasters())
        Append(shadows.Casters, {.Solid = m_Stock.Of(*item->Solid), .Mirrored = IsMirrored(*item)},
               {item->Placed.ToWorld, {}}, /*mayJoin=*/true);
}

void Planner::PlanItems(ViewPlan& view, glm::ivec2 size, bool withScenery) {
    for (const DrawList::Item* item : m_List.Opaque())
        if (withScenery || !item->IsScenery)
            AddMesh(*item, view.Opaque);

    FlatPlanner flats(m_Stock, view, size, m_Frugal);
    // A mesh may join the last call only if the item before it was a mesh too. Mesh, sprite, mesh
    // must stay two mesh calls, or the second would be drawn beneath the sprite.
    bool followsMesh = false;
    for (const DrawList::Item* item : m_List.Blended()) {
        if (item->Solid)
            AddMesh(*item, view.Blended, followsMesh);
        else
            flats.Add(*item);
        followsMesh = item->Solid != nullptr;
    }
}

void Planner::AddMesh(const DrawList::Item& item, MeshBatch& batch, bool mayJoin) {
    const Material& material = *item.Look;
    const MeshCall call{m_Stock.Of(*item.Solid),
                        material.GetTexture() ? m_Stock.Single(*material.GetTexture(), 0).Cover : 0,
                        material.GetShader(), material.GetBlend() == Blend::Additive, IsMirrored(item)};
    Append(batch, call, item.Placed, mayJoin);
}

} // namespace Engine
