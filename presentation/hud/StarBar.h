#pragma once

#include "engine/core/Object.h"

#include <array>

namespace Engine {
class Animator;
class Image;
class RectTransform;
class Transform;
} // namespace Engine
struct StageData;

/// The bar under a trial's count-down, with the three stars that go out as the time passes the stage's thresholds.
class StarBar {
public:
    /// Finds its parts under the count-down's block.
    void Find(Engine::Transform& block);
    void SetShown(bool shown);
    /// Fills the bar, and puts the stars at their thresholds.
    void InitStarSlider(const StageData& stage);
    void Update(const StageData& stage, int leftMs);

private:
    struct Star {
        Engine::Handle<Engine::RectTransform> Mark;
        Engine::Handle<Engine::Animator> Animator;
        bool IsActive = false;

        /// Tells the animator of a change only.
        void SetActive(bool active);
    };

    Engine::Handle<Engine::RectTransform> starNode;
    Engine::Handle<Engine::Image> starSlider;
    std::array<Star, 3> m_Stars;
    float starSliderWidth = 0;
};
