#pragma once

#include "engine/trees/BehaviourTree.h"
#include "engine/trees/Task.h"

namespace Engine {

/// One owner's private copy of a tree: its tasks and the state of its nodes. Once dropped it stays in memory
/// until the end of the frame, since a task may make the owner drop it in the middle of any call.
class TreeRun {
public:
    TreeRun(std::shared_ptr<const BehaviourTree> tree, SceneObject& agent, Blackboard& board);

    void InitTasks();
    /// The root's result; `Resting` when the run was stopped meanwhile.
    NodeStatus Tick(float deltaTime);
    /// Interrupts everything; a tick under way unwinds, and the next begins at the root.
    void Stop();
    /// A tick under way reaches no further action: each counts as running, and has its turn after the pause.
    void Pause();
    void Resume() { m_IsPaused = false; }
    void ResetTime() { m_Time = 0; }
    /// From now on no callback that is bound to one of its tasks runs.
    void ExpireTasks();

    double TreeTime() const { return m_Time; }
    SceneObject& Agent() const { return m_Agent; }
    Blackboard& Board() const { return *m_Board; }

private:
    struct NodeState {
        NodeStatus Status = NodeStatus::Resting;
        /// The running child of a sequence or selector; the finished runs of a repeating node.
        std::uint32_t Progress = 0;
        std::unique_ptr<Task> Leaf;
    };

    NodeStatus Execute(std::uint32_t node);
    NodeStatus ExecuteInTurn(std::uint32_t node, NodeStatus goOn);
    NodeStatus ExecuteParallel(std::uint32_t node);
    NodeStatus ExecuteRepeat(std::uint32_t node);
    /// Resets the nodes from `first` up to `end`.
    void Reset(std::uint32_t first, std::uint32_t end);

    std::shared_ptr<const BehaviourTree> m_Tree;
    std::span<const BehaviourTree::Node> m_Nodes;
    std::vector<NodeState> m_States;
    SceneObject& m_Agent;
    Handle<Blackboard> m_Board;
    double m_Time = 0;
    /// Since this tick began: every node then returns at once, touching no other.
    bool m_WasStopped = false;
    bool m_IsPaused = false;
};

} // namespace Engine
