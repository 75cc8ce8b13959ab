#pragma once

#include "engine/core/Convert.h"
#include "engine/trees/Blackboard.h"

namespace Engine {

class TreeRun;

enum class NodeStatus : std::uint8_t { Resting, Running, Success, Failure };

/// How a condition compares what it measured with its parameter.
enum class Comparison { Equal, Greater, Less, GreaterOrEqual, LessOrEqual };

/// `tolerance` counts for `Equal` only. A kind that isn't one of the five is always true.
bool Compare(float a, float b, Comparison kind, float tolerance = 0);

/// A task's field that a tree either sets to a constant or binds to a variable, with `{"var": "Name"}`.
template <class T>
struct TaskParameter {
    T Constant{};
    BlackboardKey Variable;
};

/// A leaf of a behaviour tree. Each tree owner has its own task objects; the tree's file names the class and sets its
/// described fields.
class Task : public Object {
protected:
    /// Once, before its first use, with agent and fields set.
    virtual void OnInit() {}

    /// The object that the tree runs on.
    SceneObject& Agent() const;
    Blackboard& Board() const;
    /// The parameter's value at this moment.
    template <class T>
    T Read(const TaskParameter<T>& parameter) const {
        return parameter.Variable ? Board().Get<T>(parameter.Variable) : parameter.Constant;
    }
    /// `Read` without the copy; see `Blackboard::GetText`.
    std::string_view ReadText(const TaskParameter<std::string>& parameter) const {
        return parameter.Variable ? Board().GetText(parameter.Variable) : parameter.Constant;
    }

private:
    friend class ActionTask;
    friend class TreeRun;

    TreeRun* m_Run = nullptr;
};

/// A task that does something, and runs until it ends itself or is interrupted. Each run is a life of its own.
class ActionTask : public Task {
public:
    /// Does nothing unless it is running. A result set between two ticks is kept for the next one.
    void EndAction(bool success);
    bool IsRunning() const { return m_Status == NodeStatus::Running; }
    /// Seconds of tree time since it started; 0 in its first tick, and while it isn't running.
    float ElapsedTime() const;

protected:
    /// The task starts. When it still runs afterwards, `OnUpdate` follows in the same tick.
    virtual void OnExecute() {}
    virtual void OnUpdate() {}
    /// The task has ended itself or was interrupted; then `OnStop()` follows.
    virtual void OnStop(bool /*interrupted*/) {}
    virtual void OnStop() {}
    virtual void OnPause() {}
    /// In the first tick after a pause.
    virtual void OnResume() {}

private:
    friend class TreeRun;

    NodeStatus Execute();
    void Finish(NodeStatus status);
    void Reset();
    void Pause();

    double m_StartTime = 0;
    /// A result stays here only until a tick has taken it.
    NodeStatus m_Status = NodeStatus::Resting;
    bool m_IsPaused = false;
};

/// A task that answers a question. It is enabled from its first evaluation until its node is reset.
class ConditionTask : public Task {
public:
    /// Posts the answer of the next evaluation, in place of `OnCheck`. It lapses once a rendered frame has passed. Does
    /// nothing unless the condition is enabled.
    void YieldReturn(bool answer);

protected:
    virtual void OnEnable() {}
    virtual void OnDisable() {}
    virtual bool OnCheck() = 0;

private:
    friend class TreeRun;

    bool Check();
    void Reset();

    std::optional<bool> m_Pending;
    std::int64_t m_PostedInFrame = 0;
    bool m_IsEnabled = false;
};

template <class T>
struct Convert<TaskParameter<T>> {
    static Value To(const TaskParameter<T>& parameter) {
        return parameter.Variable ? Value(ValueMap{{"var", parameter.Variable.Name()}}) : ToValue(parameter.Constant);
    }

    static bool From(const Value& value, TaskParameter<T>& result) {
        const Value* name = value.AsMap() ? FindEntry(*value.AsMap(), "var") : nullptr;
        if (!name)
            return TryValueAs(value, result.Constant);
        result.Variable = BlackboardKey(ValueAs<std::string_view>(*name));
        return static_cast<bool>(result.Variable);
    }
};

} // namespace Engine
