/*
 * Ticks a behaviour tree that lies flat in an array, each node directly before its descendants:
 * the first child of `node` is `node + 1`, and a node's `End` is the index after its subtree,
 * where its next sibling begins. Execute hands a node to the method of its kind, which calls
 * Execute for children, and then stores the result as the node's status. Until that write the
 * status is still the one from the tick before, which tells a method whether it begins or goes on.
 */
#include "engine/trees/TreeRun.h"

namespace Engine {

namespace {

using Kind = BehaviourTree::Kind;
using Until = BehaviourTree::Until;
using enum NodeStatus;

NodeStatus Inverted(NodeStatus status) {
    return status == Success ? Failure : status == Failure ? Success : status;
}

bool Meets(NodeStatus status, Until until) {
    return (status == Success && (until == Until::Success || until == Until::End)) ||
           (status == Failure && (until == Until::Failure || until == Until::End));
}

} // namespace

// `tree` is already moved from when `m_Nodes` is set, which therefore reads `m_Tree`; the members
// must stay declared in this order.
TreeRun::TreeRun(std::shared_ptr<const BehaviourTree> tree, SceneObject& agent, Blackboard& board)
    : m_Tree(std::move(tree)), m_Nodes(m_Tree->Nodes()), m_States(m_Nodes.size()), m_Agent(agent), m_Board(&board) {
    for (const BehaviourTree::Leaf& leaf : m_Tree->Leaves()) {
        std::unique_ptr<Task>& task = m_States[leaf.NodeIndex].Leaf;
        task.reset(static_cast<Task*>(leaf.Class->Create().release()));
        leaf.Class->Fill(static_cast<Object*>(task.get()), leaf.Fields);
        task->m_Run = this;
    }
}

void TreeRun::InitTasks() {
    for (const NodeState& state : m_States)
        if (state.Leaf)
            state.Leaf->OnInit();
}

NodeStatus TreeRun::Tick(float deltaTime) {
    m_WasStopped = false;
    m_Time += std::round(deltaTime * 1e6) / 1e6; // a step of 0.02f is a little short, which would lengthen every wait
    // A root that isn't running has finished, was stopped or never ran, so all nodes are put to
    // rest before it begins.
    if (m_States[0].Status != Running)
        Reset(0, m_Nodes[0].End);
    return Execute(0);
}

void TreeRun::Stop() {
    m_WasStopped = true;
    Reset(0, m_Nodes[0].End);
}

void TreeRun::ExpireTasks() {
    for (const NodeState& state : m_States)
        if (state.Leaf)
            state.Leaf->Expire();
}

void TreeRun::Pause() {
    m_IsPaused = true;
    for (std::size_t node = 0; node < m_Nodes.size(); ++node)
        if (m_Nodes[node].What == Kind::Action)
            static_cast<ActionTask&>(*m_States[node].Leaf).Pause();
}

// Progress may keep its old value, since it counts only while a node is running.
void TreeRun::Reset(std::uint32_t first, std::uint32_t end) {
    for (std::uint32_t node = first; node < end; ++node) {
        NodeState& state = m_States[node];
        state.Status = Resting;
        if (m_Nodes[node].What == Kind::Action)
            static_cast<ActionTask&>(*state.Leaf).Reset();
        else if (m_Nodes[node].What == Kind::Condition)
            static_cast<ConditionTask&>(*state.Leaf).Reset();
    }
}

NodeStatus TreeRun::Execute(std::uint32_t node) {
    if (m_WasStopped)
        return Resting;
    NodeState& state = m_States[node];
    NodeStatus status = Resting;
    switch (m_Nodes[node].What) {
    case Kind::Sequence: status = ExecuteInTurn(node, Success); break;
    case Kind::Selector: status = ExecuteInTurn(node, Failure); break;
    case Kind::Parallel: status = ExecuteParallel(node); break;
    case Kind::Repeat: status = ExecuteRepeat(node); break;
    case Kind::Invert: status = Inverted(Execute(node + 1)); break;
    case Kind::Action: status = m_IsPaused ? Running : static_cast<ActionTask&>(*state.Leaf).Execute(); break;
    case Kind::Condition: status = static_cast<ConditionTask&>(*state.Leaf).Check() ? Success : Failure; break;
    }
    // A task may have stopped the run just now. Stop has put all nodes to rest, and storing a
    // result here would undo that for this one.
    if (m_WasStopped)
        return Resting;
    return state.Status = m_Nodes[node].IsInverted ? Inverted(status) : status;
}

// A dynamic node asks its children from the first one in each tick, others go on at the running
// child. With children A, B and C and C running, a dynamic sequence whose A now fails resets B and
// C and fails itself.
NodeStatus TreeRun::ExecuteInTurn(std::uint32_t node, NodeStatus goOn) {
    NodeState& state = m_States[node];
    const std::uint32_t ranLast = state.Status == Running ? state.Progress : node + 1;
    const std::uint32_t first = m_Nodes[node].IsDynamic ? node + 1 : ranLast;
    for (std::uint32_t child = first; child < m_Nodes[node].End; child = m_Nodes[child].End) {
        const NodeStatus status = Execute(child);
        if (status == goOn)
            continue;
        if (!m_WasStopped && child < ranLast)
            Reset(m_Nodes[child].End, m_Nodes[ranLast].End);
        state.Progress = child;
        return status;
    }
    return goOn;
}

NodeStatus TreeRun::ExecuteParallel(std::uint32_t node) {
    const BehaviourTree::Node& parallel = m_Nodes[node];
    const bool begins = m_States[node].Status != Running;
    bool anyRuns = false;
    for (std::uint32_t child = node + 1; child < parallel.End && !m_WasStopped; child = m_Nodes[child].End) {
        if (!begins && m_States[child].Status != Running)
            continue;
        const NodeStatus status = Execute(child);
        anyRuns |= status == Running;
        if (!Meets(status, parallel.EndsOn))
            continue;
        for (std::uint32_t other = node + 1; other < parallel.End; other = m_Nodes[other].End)
            if (m_States[other].Status == Running)
                Reset(other, m_Nodes[other].End);
        return status;
    }
    if (anyRuns)
        return Running;
    // All have finished without the awaited result: where none succeeded that is a failure, where
    // none failed a success.
    return parallel.EndsOn == Until::Success ? Failure : Success;
}

NodeStatus TreeRun::ExecuteRepeat(std::uint32_t node) {
    NodeState& state = m_States[node];
    if (state.Status != Running)
        state.Progress = 0;
    if (m_States[node + 1].Status != Running)
        Reset(node + 1, m_Nodes[node].End);
    const NodeStatus status = Execute(node + 1);
    if (status == Running)
        return Running;
    // At most one run ends in a tick. With a count of 3 the first two ends give `Running` and the
    // third the child's own result; a count of 0 sets no limit.
    const bool wasLast = m_Nodes[node].Count != 0 && ++state.Progress == m_Nodes[node].Count;
    return wasLast || Meets(status, m_Nodes[node].EndsOn) ? status : Running;
}

} // namespace Engine
