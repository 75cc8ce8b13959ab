/*
 * Draws the scenery into a picture of the whole ground and copies the visible part of it to the
 * target. A change of ground, shadows or background starts over with just what is seen; otherwise
 * `Reach` adds strips where the view has passed the drawn edge. What has been drawn stays one
 * rectangle throughout.
 */
#include "engine/render/gl/KeptGround.h"

#include <algorithm>

namespace Engine {

namespace {

/// The ground grows in strips of so many pixels, since each takes all the scenery's triangles however thin it is.
constexpr int Strip = 128;

} // namespace

void KeptGround::CopyTo(const Gl::Target& target, const FramePlan& plan) {
    const ShadowPlan& shadows = plan.Views.front().Shadows;
    const Box seen(plan.PlaceOnGround, plan.PlaceOnGround + plan.MainSize);
    if (plan.Ground != m_Ground || shadows != m_Shadows || plan.Background != m_Background) {
        m_Picture.Resize(plan.Ground.Size);
        m_Ground = plan.Ground;
        m_Shadows = shadows;
        m_Background = plan.Background;
        m_Drawn = seen;
        Draw(seen);
    }
    Reach(seen);
    m_Picture.CopyPartTo(target, plan.PlaceOnGround);
}

void KeptGround::Reach(Box wanted) {
    for (int side = 0; side < 4; ++side) {
        const bool isLow = side < 2;
        if (isLow ? wanted[side] >= m_Drawn[side] : wanted[side] <= m_Drawn[side])
            continue;
        // The strip runs from the old edge to 128 pixels past the wanted one: with 300 drawn and
        // 290 wanted on the left, from 162 to 300. `m_Drawn` grows before the next side's turn, so
        // later strips take in the corners.
        Box strip = m_Drawn;
        strip[side ^ 2] = m_Drawn[side];
        strip[side] = m_Drawn[side] = std::clamp(wanted[side] + (isLow ? -Strip : Strip), 0, m_Ground.Size[side % 2]);
        Draw(strip);
    }
}

void KeptGround::Draw(Box part) {
    // Has to come before `Use`, since it may leave the shadow map's target bound.
    m_Meshes.Begin(m_Ground.Seen, m_Shadows);
    m_Picture.Use();
    Gl::Scissor(part);
    Gl::Clear(m_Background);
    Gl::BeginOpaque();
    glClear(GL_DEPTH_BUFFER_BIT);
    m_Meshes.Draw(m_Ground.Scenery);
    glDisable(GL_SCISSOR_TEST);
}

} // namespace Engine
