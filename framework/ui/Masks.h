#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/PointerEvents.h"

// Ways to cover the screen but for one element.
namespace LumoFramework {

/// Cuts a hole into a mask image through its material, whose shader is "RectMask".
class RectMask : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<RectMask>& type);

    /// Puts the hole where the target is now. Nothing happens for a target outside any canvas.
    void Mask(Engine::RectTransform& target);

    std::shared_ptr<Engine::Material> mat;
    /// The last target's, in its canvas's space: bottom left, top left, top right, bottom right.
    std::array<Engine::Vec3, 4> corners;
};

/// On a mask image: lets the touches inside the target through. Without a target it takes all.
class MaskFilter : public Engine::Component, public Engine::TouchFilter {
public:
    static void Describe(Engine::TypeBuilder<MaskFilter>& type);

    bool TakesTouch(Engine::Vec2 screenPosition, const Engine::Camera* eventCamera) const override;

    Engine::Handle<Engine::RectTransform> target;
};

/// Mask and touch filter in one graphic, which draws a frame round the hole and needs no material.
class GuideMask : public Engine::Graphic, public Engine::TouchFilter {
public:
    static void Describe(Engine::TypeBuilder<GuideMask>& type);

    /// Puts the hole round the target and its descendants, as they are now; null closes it.
    void SetTarget(Engine::RectTransform* target);

    bool TakesTouch(Engine::Vec2 screenPosition, const Engine::Camera* eventCamera) const override;

protected:
    void BuildMesh(Engine::UIMesh& mesh) override;

private:
    void SetHole(Engine::Vec2 min, Engine::Vec2 max);

    Engine::Handle<Engine::RectTransform> _target;
    /// The hole's corners in its own space; both zero for none.
    Engine::Vec2 _targetMin;
    Engine::Vec2 _targetMax;
};

} // namespace LumoFramework
