#pragma once

#include "engine/render/Quality.h"
#include "engine/render/plan/Stock.h"

namespace Engine {

/// Writes down the scene as a plan: the main camera, the overlays of its stack, then the screen's own canvases. It
/// needs no OpenGL. The `Display` owns it.
class Planner {
public:
    /// A `frugal` one plans for a software renderer that must keep up with the game: one sample a pixel, hard shadows,
    /// and a kept ground.
    explicit Planner(bool frugal) : m_Frugal(frugal) {}

    /// For a picture of the screen's size. It allocates nothing once the plan has grown.
    void Plan(FramePlan& plan);
    /// What the plans so far need; whoever passes them on empties it.
    Supplies& Needed() { return m_Stock.Needed(); }

private:
    void PlanViews(FramePlan& plan);
    void PlanMain(const Camera& camera, FramePlan& plan);
    /// Of the collected list. A null camera is the screen itself.
    void BeginView(const Camera* camera, ViewPlan& view) const;
    /// Moves the main view onto whole pixels of the ground.
    void PlanGround(FramePlan& plan);
    void PlanShadows(const ShadowFit::Corners& seen, ShadowPlan& shadows);
    void PlanItems(ViewPlan& view, glm::ivec2 size, bool withScenery);
    /// Joins the batch's last call if it can, and `mayJoin`.
    void AddMesh(const DrawList::Item& item, MeshBatch& batch, bool mayJoin = true);

    bool m_Frugal;
    Stock m_Stock;
    DrawList m_List;
};

} // namespace Engine
