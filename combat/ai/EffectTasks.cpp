// The actions that show something: effects, animations, parts of the model; and the plain wait.

#include "combat/ai/TaskBase.h"
#include "combat/ai/TaskTypes.h"
#include "engine/core/Random.h"
#include "engine/scene/Scene.h"
#include "framework/pools/SpawnFromPool.h"
#include "presentation/field/AnimatorControl.h"

using namespace Engine;
using namespace LumoFramework;

/// Spawns an effect at a point.
class EffectAction : public ActionBase {
public:
    static void Describe(TypeBuilder<EffectAction>& type) {
        type.Base<ActionBase>()
            .Field("EffectName", &EffectAction::EffectName)
            .Field("isSelfPlay", &EffectAction::isSelfPlay)
            .Field("pos", &EffectAction::pos);
    }

protected:
    bool HasPlace() const { return !isSelfPlay || m_Entity; }
    Vec3 Place() const { return isSelfPlay && m_Entity ? pos + Position() : pos; }

    /// The template.
    std::string EffectName;
    /// Whether `pos` counts from the owner's position.
    bool isSelfPlay = false;
    Vec3 pos;
};

/// Succeeds when the effect has arrived, or has turned out to be missing. It never takes the effect back.
class Action_PlayEffect final : public EffectAction {
    void OnExecute() override {
        if (!HasPlace())
            return Fail();
        SpawnFromPool({.Name = EffectName, .Position = Place()}, {this, [this](Transform*) { Succeed(); }});
    }
};

/// Shows the effect for some time from its arrival, and succeeds. Runs for ever when the template is missing.
class Action_PlayEffectWaitTime final : public EffectAction {
public:
    static void Describe(TypeBuilder<Action_PlayEffectWaitTime>& type) {
        type.Base<EffectAction>().Field("waitTime", &Action_PlayEffectWaitTime::waitTime);
    }
    std::string info() const override {
        // "succeeds only after so many seconds of the effect"
        return fmt::format("等待{0}秒特效播放完成才返回true", TextOf(waitTime));
    }

private:
    void OnExecute() override {
        if (EffectName.empty())
            return Succeed();
        if (!HasPlace())
            return Fail();
        SpawnFromPool({.Name = EffectName, .Position = pos}, LifeHandle(this),
                      [this](Transform& effect) { Show(effect); });
    }

    void Show(Transform& effect) {
        effect.GetObject().SetActive(true);
        effect.SetPosition(Place());
        m_Effect = &effect;
        m_EndTime = Read(waitTime) + ElapsedTime();
    }

    void OnUpdate() override {
        if (m_Effect.WasSet() && ElapsedTime() >= m_EndTime)
            Succeed();
    }

    void OnStop(bool) override { ReturnToPool(m_Effect); }

    /// Seconds.
    TaskParameter<float> waitTime{1, {}};

    /// The effect may also go back by itself.
    LifeHandle<Transform> m_Effect;
    float m_EndTime = 0;
};

/// Returns the active object of that name to its pool. Runs for ever when there is none at the start.
class Action_DeleteEffect final : public ActionBase {
public:
    static void Describe(TypeBuilder<Action_DeleteEffect>& type) {
        type.Base<ActionBase>().Field("EffectName", &Action_DeleteEffect::EffectName);
    }

private:
    void OnExecute() override {
        if (const SceneObject* effect = Scene::Find(EffectName)) {
            Post<DespawnToPoolSignal>(&effect->GetTransform());
            Succeed();
        }
    }

    /// That of the object in the scene, not of its template.
    std::string EffectName;
};

/// Sets a flag of the animator. It never clears one.
class Action_AnimatorSetBool final : public ActionBase {
public:
    static void Describe(TypeBuilder<Action_AnimatorSetBool>& type) {
        type.Base<ActionBase>()
            .Field("AnimatorBoolName", &Action_AnimatorSetBool::AnimatorBoolName)
            .Field("Play", &Action_AnimatorSetBool::Play);
    }
    std::string info() const override { return "播放动画Bool"; } // play an animation by its flag

private:
    void OnExecute() override {
        if (!m_Entity)
            return Fail();
        const std::string_view name = ReadText(AnimatorBoolName);
        if (AnimatorControl* animator = Animator(); animator && !animator->GetBool(name))
            animator->SetBool(name, Read(Play));
        Succeed();
    }

    TaskParameter<std::string> AnimatorBoolName;
    TaskParameter<bool> Play;
};

/// Sets a trigger of the animator, unless the state of that name is playing.
class TriggerAction : public ActionBase {
public:
    static void Describe(TypeBuilder<TriggerAction>& type) {
        type.Base<ActionBase>().Field("AnimatorTriggerName", &TriggerAction::AnimatorTriggerName);
    }

protected:
    /// False without an animator.
    bool Trigger() const {
        const std::string_view name = ReadText(AnimatorTriggerName);
        if (Animator() && !Animator()->IsPlaying(name))
            SetTrigger(name);
        return Animator() != nullptr;
    }

    TaskParameter<std::string> AnimatorTriggerName;
};

class Action_AnimatorSetTrigger final : public TriggerAction {
    std::string info() const override { return "播放动画Trigger"; } // play an animation by its trigger
    void OnExecute() override { EndAction(Trigger()); }
};

/// Then waits for the length of that animation's clip.
class Action_TriggerAnimatorWaitEnd final : public TriggerAction {
    static constexpr float LeastSeconds = 0.3f;

    std::string info() const override { return "播放动画Trigger并等待动画结束"; } // trigger an animation, await its end

    void OnExecute() override {
        if (!Trigger())
            return Fail();
        m_Length = std::max(LeastSeconds, Animator()->GetAnimatorLength(ReadText(AnimatorTriggerName)));
    }

    void OnUpdate() override {
        if (!m_Entity)
            Fail();
        else if (ElapsedTime() >= m_Length)
            Succeed();
    }

    float m_Length = 0;
};

class Action_WaitTime final : public ActionBase {
public:
    static void Describe(TypeBuilder<Action_WaitTime>& type) {
        type.Base<ActionBase>().Field("Min", &Action_WaitTime::Min).Field("Max", &Action_WaitTime::Max);
    }
    std::string info() const override { return "等待一段时间"; } // wait a while

private:
    void OnExecute() override { m_Random = Random::Range(Read(Min), Read(Max)); }

    void OnUpdate() override {
        if (ElapsedTime() >= m_Random)
            Succeed();
    }

    // The wait is drawn between these, in seconds.
    TaskParameter<float> Min;
    TaskParameter<float> Max;
    float m_Random = 0;
};

/// Shows or hides the owner's descendant of that name.
class Action_SetActive final : public ActionBase {
public:
    static void Describe(TypeBuilder<Action_SetActive>& type) {
        type.Base<ActionBase>()
            .Field("Gameobject", &Action_SetActive::Gameobject)
            .Field("Active", &Action_SetActive::Active);
    }
    std::string info() const override { return "设置Active"; } // set active

private:
    void OnExecute() override {
        const std::string_view name = ReadText(Gameobject);
        const Transform* part = m_Entity && !name.empty() ? Root().FindDescendant(name) : nullptr;
        if (!part)
            return Fail();
        part->GetObject().SetActive(Read(Active));
        Succeed();
    }

    TaskParameter<std::string> Gameobject;
    TaskParameter<bool> Active;
};

void RegisterEffectTasks() {
    Register<Action_PlayEffect, Action_PlayEffectWaitTime, Action_DeleteEffect, Action_AnimatorSetBool,
             Action_AnimatorSetTrigger, Action_TriggerAnimatorWaitEnd, Action_WaitTime, Action_SetActive>();
}
