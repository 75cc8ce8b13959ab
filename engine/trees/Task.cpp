/*
 * Holds the life cycle of tasks as a tree run drives it. An action goes from resting to running to
 * a result, which the next `Execute` hands over before it rests again. A condition is enabled by
 * its first check and may have its answer posted in advance.
 */
#include "engine/trees/Task.h"

#include "engine/core/Time.h"
#include "engine/trees/TreeOwner.h"
#include "engine/trees/TreeRun.h"

#include <cmath>

namespace Engine {

bool Compare(float a, float b, Comparison kind, float tolerance) {
    switch (kind) {
    case Comparison::Equal: return std::abs(a - b) <= tolerance;
    case Comparison::Greater: return a > b;
    case Comparison::Less: return a < b;
    case Comparison::GreaterOrEqual: return a >= b;
    case Comparison::LessOrEqual: return a <= b;
    }
    return true;
}

SceneObject& Task::Agent() const {
    return m_Run->Agent();
}

Blackboard& Task::Board() const {
    return m_Run->Board();
}

float ActionTask::ElapsedTime() const {
    // Subtracted as double, so that small differences survive a long tree time.
    return IsRunning() ? static_cast<float>(m_Run->TreeTime() - m_StartTime) : 0;
}

NodeStatus ActionTask::Execute() {
    if (m_Status == NodeStatus::Resting) {
        m_StartTime = m_Run->TreeTime();
        m_Status = NodeStatus::Running;
        OnExecute();
    } else if (std::exchange(m_IsPaused, false)) {
        OnResume();
    }
    // Asked again because `OnExecute` or `OnResume` may have ended the task. A result set between
    // two ticks skips all hooks and is returned right away.
    if (IsRunning())
        OnUpdate();
    return IsRunning() ? NodeStatus::Running : std::exchange(m_Status, NodeStatus::Resting);
}

void ActionTask::Finish(NodeStatus status) {
    BeginNewLife();
    // Set before the hooks, so that `EndAction` called within them does nothing.
    m_Status = status;
    m_IsPaused = false;
    OnStop(status == NodeStatus::Resting);
    OnStop();
}

void ActionTask::EndAction(bool success) {
    if (IsRunning())
        Finish(success ? NodeStatus::Success : NodeStatus::Failure);
}

void ActionTask::Reset() {
    if (IsRunning())
        Finish(NodeStatus::Resting);
    // Also discards a result that no tick has taken.
    m_Status = NodeStatus::Resting;
}

void ActionTask::Pause() {
    if (IsRunning() && !std::exchange(m_IsPaused, true))
        OnPause();
}

void ConditionTask::YieldReturn(bool answer) {
    if (!m_IsEnabled)
        return;
    m_Pending = answer;
    m_PostedInFrame = Time::FrameCount();
}

bool ConditionTask::Check() {
    if (!std::exchange(m_IsEnabled, true))
        OnEnable();
    // Taken out in any case, so a lapsed answer can't come back later. One posted in frame 7 holds
    // until the last passed frame is 8.
    const std::optional<bool> pending = std::exchange(m_Pending, std::nullopt);
    return pending && TreeOwner::LastPassedFrame() <= m_PostedInFrame ? *pending : OnCheck();
}

void ConditionTask::Reset() {
    if (std::exchange(m_IsEnabled, false))
        OnDisable();
}

} // namespace Engine
