#pragma once

#include "engine/tween/Tween.h"

namespace Engine {
class Slider;
class Text;
} // namespace Engine

/// The level and experience of the battle's top bar, which owns it. It shows a gain level by level, and offers a skill
/// after each, with the game paused.
class ExperienceBar : public Engine::Object {
public:
    /// Finds its parts in `block`, and shows the present state.
    void InitPlayerExp(Engine::Transform& block);
    /// Goes from that state to the battle's present one. Animations that are running go on.
    void UpdatePlayerExp(int lastLevel, int lastExp);
    /// Ends the sequence wherever it is.
    void ClearExpAnim();

private:
    Engine::Tween Slide(float from, float to);
    void OnLevelFilled();
    void ShowRandomSkillDialog();
    void Show(int level, float value);

    Engine::Handle<Engine::Text> m_ExpLevelText;
    Engine::Handle<Engine::Slider> m_ExpSlider;
    /// The level that the bar has got to.
    int m_LastExpLevel = 0;
    /// Seconds of one slide.
    float m_ExpAnimTime = 0.5f;
    /// The slide to a full bar, and the last, partial one.
    Engine::Tween m_ExpTweener1;
    Engine::Tween m_ExpTweener2;
};
