#pragma once

#include "engine/core/Object.h"

#include <vector>

class Entity;
class RoguelikeExit;
class RoguelikeTrigger;
struct PassiveSkillBusinessData;

/// A `PassiveSkill` row at work for one hero: its trigger fires it, and its exit takes back the buffs and skills that
/// the last firing gave. The hero's `RoguelikeSkillSystem` owns it.
///
/// Whatever it does may fire it again, or release it. A firing stops when it is released; an exit still finishes.
class RoguelikeSkill : public Engine::Object {
public:
    RoguelikeSkill(Entity& owner, const PassiveSkillBusinessData& skillData);
    RoguelikeSkill(const RoguelikeSkill&) = delete;
    ~RoguelikeSkill() override;

    /// Makes trigger and exit, and lets the trigger fire if the row says so.
    void Start();
    /// Stops listening, and takes nothing back.
    void Release();

    /// Fires, if chance, cool-down and the level's limit allow. `target` is the trigger's, and may be null. With
    /// `fromBuff`, here and in `Exit`, buffs come and go in their bearers' own step.
    void Trigger(Entity* target, bool fromBuff);
    void Exit(bool fromBuff);
    /// One fixed step of its trigger.
    void OnUpdate();
    void OnEnterNextLevel() { m_TriggerCount = 0; }

    /// Draws a number.
    bool CheckProbability() const;
    bool CheckInterval() const;
    bool CheckMaxCount() const;

    const PassiveSkillBusinessData& SkillData() const { return m_SkillData; }
    /// Firings in this level.
    int TriggerCount() const { return m_TriggerCount; }

    /// Null once released.
    Entity* Owner;
    /// From a firing to the next exit.
    bool Triggered = false;
    /// Whether the skill's trigger counts time.
    bool NeedUpdate = false;

private:
    void ChooseTargets(Entity* supplied);
    void ApplyResult(bool fromBuff);
    template <class Work>
    void ForEachTargetAndId(Work work);

    const PassiveSkillBusinessData& m_SkillData;
    std::unique_ptr<RoguelikeTrigger> m_Trigger;
    std::unique_ptr<RoguelikeExit> m_Exit;
    /// Whom the last firing reached.
    std::vector<Engine::LifeHandle<Entity>> m_Targets;
    /// A stack of copies of `m_Targets`, one for each walk under way: a firing inside a walk refills the list itself.
    std::vector<Engine::LifeHandle<Entity>> m_Walked;
    /// Game time, in seconds.
    double m_LastTriggerTime = -999;
    int m_TriggerCount = 0;
    /// How many firings are under way, one inside the other.
    int m_Firings = 0;
    /// That it fires without end was logged.
    bool m_IsEndless = false;
};
