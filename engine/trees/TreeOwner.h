#pragma once

#include "engine/trees/BehaviourTree.h"

namespace Engine {

class TreeRun;

/// Runs a behaviour tree on its object, after the components' steps. A running tree ticks also while its object is
/// inactive, unless `WhenDisabled` says otherwise. Its tasks may call all of these operations in the middle of a tick.
class TreeOwner : public Component {
public:
    enum class EnableAction { Start, Nothing };
    enum class DisableAction { Stop, Pause, Nothing };
    enum class UpdateMode { Frame, FixedStep };

    static void Describe(TypeBuilder<TreeOwner>& type);

    const std::shared_ptr<BehaviourTree>& Tree() const { return m_Tree; }
    bool HasTree() const { return m_Tree != nullptr; }
    /// Stops and drops the private copy of the tree before.
    void SetTree(std::shared_ptr<BehaviourTree> tree);
    /// The object's blackboard, added when it is missing.
    Blackboard& Board();

    /// Stops the tree and makes a new private copy of it: new tasks, bound to this object. The tree's own variables
    /// join the blackboard where they are missing. Does nothing without a tree.
    void Initialise();
    /// Begins at the root when stopped (initialising first if that is still to do), resumes when paused.
    void Start();
    void Stop();
    void Pause();
    /// False when stopped or paused.
    bool IsRunning() const { return m_State == State::Running; }
    bool IsPaused() const { return m_State == State::Paused; }
    /// The sum of the ticked steps' lengths since it began at the root, in seconds.
    float TreeTime() const;

    EnableAction WhenEnabled = EnableAction::Nothing;
    DisableAction WhenDisabled = DisableAction::Nothing;
    UpdateMode Mode = UpdateMode::FixedStep;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override { DropRun(); }

private:
    friend class ConditionTask;
    class Ticker;
    enum class State : std::uint8_t { Stopped, Running, Paused };

    /// The number of the last frame whose frame steps are over.
    static std::int64_t LastPassedFrame();
    void Tick(float deltaTime);
    /// Stops the private copy and lets go of it.
    void DropRun();

    std::shared_ptr<BehaviourTree> m_Tree;
    std::shared_ptr<TreeRun> m_Run;
    State m_State = State::Stopped;
    /// Whether the ticker has it.
    bool m_IsListed = false;
};

void RegisterTreeTypes();

} // namespace Engine
