#pragma once

#include "engine/tween/Tween.h"

namespace Engine {
class Slider;
class Text;
} // namespace Engine

/// The level and experience of the battle's top bar, which owns it. It shows a gain level by level, and offers a skill
/// after each, with the game paused. A pick that is still owed after that, because the program ended before it was
/// made, is offered in the next level that the player enters.
class ExperienceBar : public Engine::Object {
public:
    /// Finds its parts in `block`, and shows the present state.
    void InitPlayerExp(Engine::Transform& block);
    /// Goes from that state to the battle's present one. A climb that is under way goes on, and reaches it as well.
    void UpdatePlayerExp(int lastLevel, int lastExp);
    void OfferOwedPicks();
    /// Ends the sequence wherever it is.
    void ClearExpAnim();

private:
    /// One more level, or the rest of the present one.
    void Climb(float from);
    Engine::Tween Slide(float from, float to);
    void OnLevelFilled();
    void ShowRandomSkillDialog();
    void OnPickClosed();
    void Show(int level, float value);

    Engine::Handle<Engine::Text> m_ExpLevelText;
    Engine::Handle<Engine::Slider> m_ExpSlider;
    /// The level that the bar has got to.
    int m_LastExpLevel = 0;
    /// From the first slide to a full bar, or the first owed pick, until the last pick is closed.
    bool m_IsClimbing = false;
    /// Seconds of one slide.
    float m_ExpAnimTime = 0.5f;
    /// The slide to a full bar, and the last, partial one.
    Engine::Tween m_ExpTweener1;
    Engine::Tween m_ExpTweener2;
};
