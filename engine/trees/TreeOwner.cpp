/*
 * Runs the behaviour trees of scene objects. Each owner has a state and a `TreeRun`, which is made
 * at the first start, kept through stop and pause, and replaced when the tree changes. A single
 * ticker, shared by all owners, hooks into the phases of the loop and ticks those that are running
 * in their chosen mode. Task hooks may call back into their owner at nearly every point, which is
 * why the order of steps matters here.
 */
#include "engine/trees/TreeOwner.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/trees/TreeRun.h"

namespace Engine {

/// Ticks the owners in the order in which they were started.
class TreeOwner::Ticker {
public:
    Ticker() {
        Loop::Add(Phase::FixedStep, [this] { Tick(UpdateMode::FixedStep); });
        Loop::Add(Phase::Frame, [this] { Tick(UpdateMode::Frame); });
        // `ConditionTask::Check` compares this with the frame of a posted answer to see whether
        // that has lapsed.
        Loop::Add(Phase::Routines, [this] { LastPassedFrame = Time::FrameCount(); });
        // The list is emptied before the old runs are destroyed, so a run that is dropped by their
        // destructors goes into a fresh one.
        Loop::Add(Phase::Destruction, [this] { std::exchange(Dropped, {}); });
    }

    void Add(TreeOwner& owner) {
        // The flag keeps an owner that is stopped and started again from being listed, and ticked,
        // twice.
        if (!std::exchange(owner.m_IsListed, true))
            m_Owners.emplace_back(&owner);
    }

    std::int64_t LastPassedFrame = 0;
    /// Kept until the end of the frame: their tasks may still be in the middle of a call.
    std::vector<std::shared_ptr<TreeRun>> Dropped;

private:
    void Tick(UpdateMode mode) {
        // By index, because an owner that is started during a tick may make the vector move.
        for (std::size_t i = 0, count = m_Owners.size(); i < count; ++i) // those started meanwhile tick next time
            if (TreeOwner* owner = m_Owners[i].Get(); owner && owner->IsRunning() && owner->Mode == mode)
                Log::Guard([owner] { owner->Tick(Time::DeltaTime()); }, owner);
        // Stopped owners leave only here, as `Stop` may be called in the middle of the loop above.
        // Paused ones keep their place, and so does one that was stopped and started again before
        // this point.
        std::erase_if(m_Owners, [](const Handle<TreeOwner>& owner) {
            if (owner && owner->m_State == State::Stopped)
                owner->m_IsListed = false;
            return !owner || !owner->m_IsListed;
        });
    }

    std::vector<Handle<TreeOwner>> m_Owners;
};

void TreeOwner::Describe(TypeBuilder<TreeOwner>& type) {
    type.Base<Component>()
        .Field("Tree", &TreeOwner::m_Tree, &TreeOwner::SetTree)
        .Field("WhenEnabled", &TreeOwner::WhenEnabled)
        .Field("WhenDisabled", &TreeOwner::WhenDisabled)
        .Field("Mode", &TreeOwner::Mode)
        .Property("IsRunning", &TreeOwner::IsRunning)
        .Method("Start", &TreeOwner::Start)
        .Method("Stop", &TreeOwner::Stop)
        .Method("Pause", &TreeOwner::Pause);
}

std::int64_t TreeOwner::LastPassedFrame() {
    return Immortal<Ticker>().LastPassedFrame;
}

void TreeOwner::DropRun() {
    Stop();
    m_State = State::Stopped; // also when a task that was just interrupted started it again
    if (!m_Run)
        return;
    m_Run->ExpireTasks();
    // Handed over and not destroyed, since the caller may be a task of this very run.
    Immortal<Ticker>().Dropped.push_back(std::move(m_Run));
}

void TreeOwner::SetTree(std::shared_ptr<BehaviourTree> tree) {
    // Leaves the owner stopped; the new tree runs only after another `Start`.
    DropRun();
    m_Tree = std::move(tree);
}

Blackboard& TreeOwner::Board() {
    return GetObject().GetOrAddComponent<Blackboard>();
}

void TreeOwner::Initialise() {
    DropRun();
    // Asked after `DropRun`, because the hooks of interrupted tasks may destroy the owner.
    if (!m_Tree || IsDestroyed())
        return;
    // Comes before the tasks are set up, so that they find the tree's variables on the board. What
    // the game has set there already is kept.
    Board().Merge(m_Tree->Variables());
    m_Run = std::make_shared<TreeRun>(m_Tree, GetObject(), Board());
    m_Run->InitTasks();
}

void TreeOwner::Start() {
    if (!m_Run)
        Initialise();
    // There is still no run when no tree is set, and setting up the tasks may have destroyed the
    // owner.
    if (!m_Run || IsDestroyed())
        return;
    // Only a start from the stopped state sets the time back; after a pause the tree goes on with
    // the time it had.
    if (std::exchange(m_State, State::Running) == State::Stopped)
        m_Run->ResetTime();
    m_Run->Resume();
    Immortal<Ticker>().Add(*this);
}

void TreeOwner::Stop() {
    // The state changes first, so a task that calls `Stop` while it is interrupted doesn't get
    // here twice. Any state but `Stopped` implies that there is a run.
    if (std::exchange(m_State, State::Stopped) != State::Stopped)
        m_Run->Stop();
}

void TreeOwner::Pause() {
    if (!IsRunning())
        return;
    m_State = State::Paused;
    m_Run->Pause();
}

float TreeOwner::TreeTime() const {
    return m_Run ? static_cast<float>(m_Run->TreeTime()) : 0;
}

void TreeOwner::Tick(float deltaTime) {
    const NodeStatus status = m_Run->Tick(deltaTime);
    if ((status == NodeStatus::Success || status == NodeStatus::Failure) && !m_Tree->Repeats())
        Stop();
}

void TreeOwner::OnEnable() {
    if (WhenEnabled == EnableAction::Start)
        Start();
}

// With `Nothing` the state stays as it is.
void TreeOwner::OnDisable() {
    if (WhenDisabled == DisableAction::Stop)
        Stop();
    else if (WhenDisabled == DisableAction::Pause)
        Pause();
}

void RegisterTreeTypes() {
    Register<BehaviourTree, Blackboard, TreeOwner>();
    Describe<glm::ivec2>([](TypeBuilder<glm::ivec2>& type) {
        type.Name("Engine.IntVec2").Field("x", &glm::ivec2::x).Field("y", &glm::ivec2::y);
    });
    // Trees refer to these constants by their texts, as `ReadEnumerator` looks them up by name, so
    // renaming one breaks stored content.
    DescribeEnum<Comparison>({{"Equal", Comparison::Equal},
                              {"Greater", Comparison::Greater},
                              {"Less", Comparison::Less},
                              {"GreaterOrEqual", Comparison::GreaterOrEqual},
                              {"LessOrEqual", Comparison::LessOrEqual}});
    using Enable = TreeOwner::EnableAction;
    using Disable = TreeOwner::DisableAction;
    using Mode = TreeOwner::UpdateMode;
    DescribeEnum<Enable>({{"Start", Enable::Start}, {"Nothing", Enable::Nothing}});
    DescribeEnum<Disable>({{"Stop", Disable::Stop}, {"Pause", Disable::Pause}, {"Nothing", Disable::Nothing}});
    DescribeEnum<Mode>({{"Frame", Mode::Frame}, {"FixedStep", Mode::FixedStep}});
}

} // namespace Engine
