/*
 * Plays a list of shots as a small state machine. `StartShotRoutine` checks the list and sets the
 * first step; `UpdateShot` then runs steps until one has to wait or the routine ends. The
 * controller only starts the shots and times the gaps between them, while the bullets are the
 * shots' own work. It is registered with `ShotManager` from `OnEnable` to `OnDisable`.
 */
#include "combat/patterns/ZorShotCtrl.h"

#include "battle/entities/Entity.h"
#include "combat/patterns/ShotManager.h"
#include "combat/patterns/ZorBaseShot.h"
#include "engine/core/Describe.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "framework/core/InjectorFactory.h"

using namespace Engine;
using namespace LumoFramework;

void ZorShotCtrl::ShotInfo::Describe(TypeBuilder<ShotInfo>& type) {
    type.Field("m_shotObj", &ShotInfo::m_shotObj).Field("m_afterDelay", &ShotInfo::m_afterDelay);
}

void ZorShotCtrl::ShotInfo::Relink(const Relinker& copies) {
    Engine::Relink(m_shotObj, copies);
}

void ZorShotCtrl::Describe(TypeBuilder<ZorShotCtrl>& type) {
    type.Base<View>()
        .Field("m_inheritAngle", &ZorShotCtrl::m_inheritAngle)
        .Field("m_startOnAwake", &ZorShotCtrl::m_startOnAwake)
        .Field("m_startOnAwakeDelay", &ZorShotCtrl::m_startOnAwakeDelay)
        .Field("m_startOnEnable", &ZorShotCtrl::m_startOnEnable)
        .Field("m_startOnEnableDelay", &ZorShotCtrl::m_startOnEnableDelay)
        .Field("m_loop", &ZorShotCtrl::m_loop)
        .Field("m_atRandom", &ZorShotCtrl::m_atRandom)
        .Field("m_shotList", &ZorShotCtrl::m_shotList);
}

void ZorShotCtrl::OnStart() {
    if (m_startOnAwake)
        StartShotRoutine(m_Target.Get(), m_startOnAwakeDelay);
}

void ZorShotCtrl::OnEnable() {
    InjectorFactory::Get<ShotManager>().AddShot(*this);
    if (m_startOnEnable)
        StartShotRoutine(m_Target.Get(), m_startOnEnableDelay);
}

void ZorShotCtrl::OnDisable() {
    // Without this, a routine cut off by disabling would make the next `StartShotRoutine` refuse
    // with "Already shooting". The finished event isn't raised here.
    m_shooting = false;
    if (auto* manager = InjectorFactory::Find<ShotManager>())
        manager->RemoveShot(*this);
}

void ZorShotCtrl::StartShotRoutine(Entity* target, float startDelay) {
    if (const char* refusal = Refusal())
        return ZorDebugLog::LogWarning(GetObject().Name() + refusal, this);
    m_Target = target;
    m_shooting = true;
    m_delayTimer = startDelay;
    m_updateStep = startDelay <= 0 ? UpdateStep::StartShot : UpdateStep::StartDelay;
    m_nowIndex = 0;
    if (m_atRandom) {
        // `PickNextShot` erases what has been played, so random order works on a copy and leaves
        // the template's list whole.
        m_randomShotList = m_shotList;
        m_nowIndex = Random::Range(0, static_cast<int>(m_randomShotList.size()));
    }
}

const char* ZorShotCtrl::Refusal() const {
    if (m_shotList.empty())
        return " Cannot shot because ShotList is null or empty.";
    if (std::ranges::none_of(m_shotList, [](const ShotInfo& shot) { return static_cast<bool>(shot.m_shotObj); }))
        return " Cannot shot because all ShotObj of ShotList is not set.";
    // A loop needs at least one real delay: otherwise no step would ever wait, and `UpdateShot`
    // would go round without returning.
    if (m_loop && std::ranges::none_of(m_shotList, [](const ShotInfo& shot) { return !IsTimeUp(shot.m_afterDelay); }))
        return " Cannot shot because loop is true and all AfterDelay of ShotList is zero.";
    return m_shooting ? " Already shooting." : nullptr;
}

void ZorShotCtrl::UpdateShot(float deltaTime) {
    while (m_shooting && Advance(deltaTime)) {
    }
}

bool ZorShotCtrl::Advance(float deltaTime) {
    switch (m_updateStep) {
    case UpdateStep::StartDelay:
        if (!IsTimeUp(m_delayTimer)) {
            m_delayTimer -= deltaTime;
            return false;
        }
        m_updateStep = UpdateStep::StartShot;
        break;
    case UpdateStep::StartShot:
        if (ZorBaseShot* shot = CurrentShot().m_shotObj.Get()) {
            shot->SetTarget(m_Target.Get());
            shot->SetShotCtrl(this);
            shot->Shot();
        }
        m_updateStep = UpdateStep::WaitDelay;
        break;
    case UpdateStep::WaitDelay:
        // The timer counts up here, but down in `StartDelay`. Waiting begins in the same call that
        // starts the shot: with a delay of 0.5 and steps of 0.2 it reads 0.2, 0.4 and 0.6 after
        // three calls, and the fourth moves on. The 0.1 too much is dropped by the reset below.
        if (!IsTimeUp(CurrentShot().m_afterDelay - m_delayTimer)) {
            m_delayTimer += deltaTime;
            return false;
        }
        m_updateStep = UpdateStep::UpdateIndex;
        break;
    case UpdateStep::UpdateIndex: m_updateStep = PickNextShot() ? UpdateStep::StartShot : UpdateStep::FinishShot; break;
    case UpdateStep::FinishShot:
        // Cleared before the event, so that a listener may start the routine again without being
        // refused. Returning at once also skips the timer reset, which would wipe out the new
        // start's delay.
        m_shooting = false;
        m_shotRoutineFinishedCallbackEvents();
        return false;
    }
    m_delayTimer = 0;
    return true;
}

const ZorShotCtrl::ShotInfo& ZorShotCtrl::CurrentShot() const {
    return (m_atRandom ? m_randomShotList : m_shotList).at(static_cast<std::size_t>(m_nowIndex));
}

bool ZorShotCtrl::PickNextShot() {
    if (!m_atRandom) {
        // With three shots the index goes 0, 1, 2 and back to 0. Coming back to 0 marks the end
        // unless the list loops; a single shot does so at once.
        m_nowIndex = (m_nowIndex + 1) % static_cast<int>(m_shotList.size());
        return m_loop || m_nowIndex > 0;
    }
    // The index still points at the shot just played. When a loop refills the empty list, that
    // shot is in the draw again, so it can end one round and open the next.
    m_randomShotList.erase(m_randomShotList.begin() + m_nowIndex);
    if (m_loop && m_randomShotList.empty())
        m_randomShotList = m_shotList;
    if (m_randomShotList.empty())
        return false;
    m_nowIndex = Random::Range(0, static_cast<int>(m_randomShotList.size()));
    return true;
}

void ZorShotCtrl::StopShotRoutineAndPlayingShot() {
    m_shooting = false;
    for (const ShotInfo& shot : m_shotList)
        if (shot.m_shotObj)
            shot.m_shotObj->FinishedShot();
}
