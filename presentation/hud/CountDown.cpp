/*
 * Works out the time left from two moments of real time, the start and the present, instead of
 * adding up ticks. A pause moves the start on by its own length and so drops out of the
 * difference. `Find` comes first, then `Prepare` with the length and the callback, then `Start`,
 * whose timer drives the text, the animation and the end.
 */
#include "presentation/hud/CountDown.h"

#include "battle/state/BattleManager.h"
#include "battle/world/GameLogic.h"
#include "engine/animation/Animator.h"
#include "engine/core/Time.h"
#include "engine/ui/Text.h"
#include "framework/timers/TimersManager.h"
#include "presentation/field/Elements.h"

#include <fmt/core.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

/// In seconds of game time, so that no tick comes during a pause.
constexpr float TickInterval = 0.02f;
constexpr int HurryBelowMs = 10'000;

} // namespace

void CountDown::Find(Transform& panel) {
    Transform& block = *RequireElement(panel, "Content/But-Time");
    topTime = &block.GetObject();
    toptimeAni = RequireElement<Animator>(block, "TimeNode");
    topTimeText = RequireElement<Text>(block, "TimeNode/Time");
}

void CountDown::Prepare(int seconds, Action timeRanOut) {
    copyTimeRanOutAction = std::move(timeRanOut);
    topTime->SetActive(true);
    totalTimeDown = timeDown = seconds * 1000;
    UpdateTimeText();
}

void CountDown::Start() {
    deltaTime = Time::RealTime();
    // The end of a door's pause is never reported.
    m_IsGamePaused = GameLogic::Paused();
    pauseTime.reset();
    UpdatePause();
    TimersManager::SetLoopableTimer(TickInterval, {this, &CountDown::UpdateTopTime}, TIME::DELTA_TIME);
}

void CountDown::Stop() {
    TimersManager::ClearTimer({this, &CountDown::UpdateTopTime});
}

void CountDown::GiveBack(float seconds) {
    // A later start means more time left. Started at 100 and now at 103, 5 seconds given back stop
    // at 103, which is the full time.
    deltaTime = std::min(deltaTime + seconds, Now());
    UpdateTimeText();
}

void CountDown::UpdateTopTime() {
    if (Battle().IsBattleOver())
        return Stop();
    // The span has to be closed before the time is worked out below, or the tick would still use
    // the moment of the pause.
    if (m_IsGamePaused && !GameLogic::Paused())
        OnGamePause(/*goesOn=*/true);
    timeDown = static_cast<int>(std::max(static_cast<float>(totalTimeDown) - (Now() - deltaTime) * 1000, 0.0f));
    UpdateTimeText();
    const bool hurries = timeDown < HurryBelowMs;
    toptimeAni->ResetTrigger(hurries ? "idle" : "hurry"); // one that no transition took would wait for its chance
    toptimeAni->SetTrigger(hurries ? "hurry" : "idle");
    if (timeDown > 0)
        return;
    // Stopping comes first because the callback may start a new run, which a later `Stop` would
    // end.
    Stop();
    copyTimeRanOutAction();
}

void CountDown::UpdateTimeText() {
    Battle().TrialTimeLeftMs = timeDown;
    // Seconds and hundredths: 83,456 ms reads "83:45".
    topTimeText->SetText(fmt::format("{0:02}:{1:02}", timeDown / 1000, timeDown % 1000 / 10));
    OnShown();
}

void CountDown::OnGamePause(bool goesOn) {
    m_IsGamePaused = !goesOn;
    UpdatePause();
}

void CountDown::OnBackground(bool inBackground) {
    m_IsInBackground = inBackground;
    UpdatePause();
}

void CountDown::UpdatePause() {
    if (m_IsGamePaused || m_IsInBackground) {
        // While it already stands, `Now` returns the stored moment, so overlapping causes count as
        // one span from the first on.
        pauseTime = Now();
    } else {
        // Started at 100 and standing from 130 to 150, the start becomes 120. This must precede
        // the reset, after which `Now` no longer knows when it stopped.
        deltaTime += Time::RealTime() - Now();
        pauseTime.reset();
    }
}

float CountDown::Now() const {
    return pauseTime.value_or(Time::RealTime());
}
