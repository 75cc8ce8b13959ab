#pragma once

#include "combat/bullets/LiveList.h"
#include "combat/patterns/ZorUtil.h"
#include "engine/core/Event.h"
#include "framework/ui/View.h"

class Entity;
class ZorBaseShot;

/// The root of a pattern's template: starts its shots one after the other. It belongs to the entity that fires it, and
/// `ShotManager` steps it while it is enabled. The public fields are the template's.
class ZorShotCtrl final : public LumoFramework::View, public LiveListMember {
public:
    struct ShotInfo {
        static void Describe(Engine::TypeBuilder<ShotInfo>& type);
        void Relink(const Engine::Relinker& copies);

        Engine::Handle<ZorBaseShot> m_shotObj;
        /// Seconds from this shot's start to the next one's.
        float m_afterDelay = 0;
    };

    static void Describe(Engine::TypeBuilder<ZorShotCtrl>& type);

    /// `target` may be null. Refuses, with a warning, while it is running or when the list can't be played.
    void StartShotRoutine(Entity* target, float startDelay = 0);
    void UpdateShot(float deltaTime);
    /// A shot that has begun goes on.
    void StopShotRoutine() { m_shooting = false; }
    void StopShotRoutineAndPlayingShot();
    bool shooting() const { return m_shooting; }

    ZorUtil::AXIS m_axisMove = ZorUtil::AXIS::X_AND_Z;
    /// Headings count from this object's yaw, not from the world's.
    bool m_inheritAngle = false;
    bool m_startOnAwake = true;
    float m_startOnAwakeDelay = 1;
    bool m_startOnEnable = false;
    float m_startOnEnableDelay = 1;
    bool m_loop = true;
    /// In random order, each shot once before any comes again.
    bool m_atRandom = false;
    std::vector<ShotInfo> m_shotList;
    Engine::Event<> m_shotRoutineFinishedCallbackEvents;

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    enum class UpdateStep { StartDelay, StartShot, WaitDelay, UpdateIndex, FinishShot };

    /// Why it can't start now; null when it can.
    const char* Refusal() const;
    const ShotInfo& CurrentShot() const;
    /// Takes one `UpdateStep`; false when it has to wait.
    bool Advance(float deltaTime);
    /// False when the list is played out.
    bool PickNextShot();

    bool m_shooting = false;
    UpdateStep m_updateStep = UpdateStep::StartDelay;
    int m_nowIndex = 0;
    float m_delayTimer = 0;
    /// The shots that this round has left.
    std::vector<ShotInfo> m_randomShotList;
    Engine::LifeHandle<Entity> m_Target;
};
