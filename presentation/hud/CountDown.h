#pragma once

#include "engine/core/Callback.h"

#include <optional>

namespace Engine {
class Animator;
class SceneObject;
class Text;
class Transform;
} // namespace Engine

/// The count-down of a top bar, which owns it. It runs in real time, so that a slow motion doesn't stretch it, but
/// stands while the game is paused or the program is in the background, and ends with the battle. What is left is also
/// kept in `BattleManager::TrialTimeLeftMs`.
class CountDown : public Engine::Object {
public:
    /// Finds its parts under "Content/But-Time".
    void Find(Engine::Transform& panel);
    Engine::SceneObject& Block() const { return *topTime; }

    /// Shows the full time; it runs from `Start` on.
    void Prepare(int seconds, Engine::Action timeRanOut);
    /// From the full time, also when it is running.
    void Start();
    void Stop();
    /// Never more than the full time is left.
    void GiveBack(float seconds);

    /// Hears `GamePauseClickSignal`.
    void OnGamePause(bool goesOn);
    void OnBackground(bool inBackground);

    /// Runs after each change of the text.
    Engine::Action OnShown;

private:
    void UpdateTopTime();
    void UpdateTimeText();
    /// Opens or closes the span that isn't counted.
    void UpdatePause();
    /// The real time; while it stands, the moment at which it stopped.
    float Now() const;

    Engine::Handle<Engine::SceneObject> topTime;
    Engine::Handle<Engine::Animator> toptimeAni;
    Engine::Handle<Engine::Text> topTimeText;
    /// The count-down's length and what is left, in milliseconds.
    int totalTimeDown = 0;
    int timeDown = 0;
    Engine::Action copyTimeRanOutAction;
    /// The real time of its start, moved on by every span in which it stood.
    float deltaTime = 0;
    /// The real time since which it stands.
    std::optional<float> pauseTime;
    bool m_IsGamePaused = false;
    bool m_IsInBackground = false;
};
