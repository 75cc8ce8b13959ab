#pragma once

#include "engine/render/gl/MeshPainter.h"

namespace Engine {

/// The picture of a `GroundPlan` with its depths, kept from frame to frame: a software renderer copies a screenful in a
/// twentieth of the time that it takes to shade it. Only what the view has reached is ever drawn, so a ground that
/// changes in every frame costs little more than one that isn't kept.
class KeptGround {
public:
    explicit KeptGround(MeshPainter& meshes) : m_Meshes(meshes) {}

    /// Fills the main view's target, colour and depth, with its part of the plan's ground.
    void CopyTo(const Gl::Target& target, const FramePlan& plan);

private:
    /// Left, bottom, right and top, in pixels.
    using Box = glm::ivec4;

    /// Draws what is missing of it, and a little more.
    void Reach(Box wanted);
    void Draw(Box part);

    MeshPainter& m_Meshes;
    Gl::Target m_Picture;
    // What the picture is of:
    GroundPlan m_Ground;
    ShadowPlan m_Shadows;
    Color m_Background;
    /// The part of it that has been drawn.
    Box m_Drawn{0};
};

} // namespace Engine
