/*
 * Turns the table rows of a triggered time line into pooled steps and drives them one fixed step
 * at a time. Triggering appends to a single list, and the update walks that list and hands
 * finished steps back to their pools. A running step may call back into the same system, so visits
 * go through a counted walk: a step that goes leaves a null, and only the end of the outermost
 * walk shrinks the list. A release uses the same walk, which is why it also works from inside a
 * step.
 */
#include "combat/skills/SkillTimeLineSystem.h"

#include "battle/entities/Entity.h"
#include "combat/skills/BuffSteps.h"
#include "combat/skills/BulletSteps.h"
#include "combat/skills/CountdownSteps.h"
#include "combat/skills/MotionSteps.h"
#include "combat/skills/SkillTimingLineCall.h"
#include "engine/core/Assert.h"
#include "engine/core/Random.h"
#include "framework/core/RefPool.h"
#include "framework/util/LoggerHelper.h"
#include "framework/util/ScopeExit.h"
#include "tables/Tables.h"
#include "tables/lookups/SkillLookups.h"

#include <algorithm>

using namespace Engine;
using namespace LumoFramework;

namespace {

using Step = std::shared_ptr<SkillTimingLine>;
using Kind = SkillTimeLineTriggerType;

/// A time line can trigger itself, through a buff or a roguelike skill. Steps beyond this many wait a fixed step.
constexpr std::size_t MostAddedInOneUpdate = 100;

// The cast is unchecked, so the result may be a number that no enumerator has.
Kind KindOf(const SkillTimeLineBusinessData& row) {
    return static_cast<Kind>(row.Type);
}

} // namespace

SkillTimeLineSystem::SkillTimeLineSystem(Entity& owner) : m_Owner(owner) {}

SkillTimeLineSystem::~SkillTimeLineSystem() {
    TARN_ASSERT(m_TimingLineList.empty()); // whoever drops a system releases it
}

std::shared_ptr<SkillTimingLine> SkillTimeLineSystem::AcquireStep(Kind kind) {
    switch (kind) {
    case Kind::CreateBullet: return RefPool::Acquire<SkillTimingLineCreateBullet>();
    case Kind::ForceMove: return RefPool::Acquire<SkillTimingLineSkillMove>();
    case Kind::BulletLinear: return RefPool::Acquire<SkillTimingLineBulletLinear>();
    case Kind::BulletHole: return RefPool::Acquire<SkillTimingLineBulletHole>();
    case Kind::BulletNways: return RefPool::Acquire<SkillTimingLineBulletNways>();
    case Kind::BulletRandom: return RefPool::Acquire<SkillTimingLineBulletRandom>();
    case Kind::BulletSin: return RefPool::Acquire<SkillTimingLineBulletSin>();
    case Kind::BulletSpiral: return RefPool::Acquire<SkillTimingLineBulletSpiral>();
    case Kind::BulletParabola: return RefPool::Acquire<SkillTimingLineBulletParabola>();
    case Kind::CreateLinkBullet: return RefPool::Acquire<SkillTimingLineCreateLinkBullet>();
    case Kind::AddBuff: return RefPool::Acquire<SkillTimingLineAddBuff>();
    case Kind::RemoveBuff: return RefPool::Acquire<SkillTimingLineRemoveBuff>();
    case Kind::FacingTarget: return RefPool::Acquire<SkillTimingLineFacingTarget>();
    case Kind::Call: return RefPool::Acquire<SkillTimingLineCall>();
    case Kind::BulletSpiralNway: return RefPool::Acquire<SkillTimingLineBulletSpiralNway>();
    case Kind::LimitRotateSpeed: return RefPool::Acquire<SkillTimingLineLimitRotateSpeed>();
    case Kind::ResetRotateSpeed: return RefPool::Acquire<SkillTimingLineResetRotateSpeed>();
    case Kind::AllTeamAddBuff: return RefPool::Acquire<SkillTimingTeamAddBuff>();
    case Kind::TeammateAddBuff: return RefPool::Acquire<SkillTimingTeammateAddBuff>();
    case Kind::CameraBlack: return RefPool::Acquire<SkillTimingLineCameraBlack>();
    case Kind::UnlockRotateTarget: return RefPool::Acquire<SkillTimingLineUnlockRotateTarget>();
    case Kind::TankScale: return RefPool::Acquire<SkillTimingLineTankScale>();
    }
    // Reached only by a number outside the enum, as each enumerator has its case.
    return nullptr;
}

int SkillTimeLineSystem::StepCount() const {
    // Leaves out the nulls of a walk under way: 5 entries with 2 nulls count as 3.
    return static_cast<int>(std::ssize(m_TimingLineList) - std::ranges::count(m_TimingLineList, Step()));
}

template <class Visit>
void SkillTimeLineSystem::ForEachStep(std::size_t mostAdded, Visit visit) {
    // Counted before the first visit, so that a walk started by `visit` can't shrink the list
    // under this one's indices.
    ++m_Walks;
    const ScopeExit end([this] { EndWalk(); });
    // Fixed before the first visit. With 3 steps and `mostAdded` 100 the walk ends at index 102 at
    // the latest; with 0 it leaves out whatever is added meanwhile.
    const std::size_t limit = m_TimingLineList.size() + mostAdded;
    // The size is read afresh and the steps are reached by index, because a visit may append and
    // so move the list's storage.
    for (std::size_t i = 0; i < std::min(m_TimingLineList.size(), limit); ++i)
        if (SkillTimingLine* step = m_TimingLineList[i].get())
            visit(*step, i);
}

// A release inside a walk leaves the steps to this, because one of them is still running.
void SkillTimeLineSystem::EndWalk() {
    TARN_ASSERT(m_Walks > 0, &m_Owner);
    // An inner walk leaves the nulls in place, since the outer one still counts on its indices.
    if (--m_Walks > 0)
        return;
    if (m_Released)
        for (Step& step : m_TimingLineList)
            RefPool::Release(std::exchange(step, nullptr));
    std::erase(m_TimingLineList, nullptr);
}

// May run during a walk, hence the test for null. A beam that has finished but is still listed
// doesn't count, so a new one can start.
SkillTimingLine* SkillTimeLineSystem::FindRunningBeam(int id) const {
    for (const Step& step : m_TimingLineList)
        if (step && step->TimeLineID() == id && KindOf(*step->SkillTimelineData()) == Kind::CreateLinkBullet &&
            !step->Finished())
            return step.get();
    return nullptr;
}

void SkillTimeLineSystem::TriggerTimeLine(int id, const AttributeBaseData& attributeData, Entity* target) {
    const auto* rows = Tables::Get<SkillTimeLineBusinessDataList>().Get(id);
    if (!rows) {
        LoggerHelper::Error("技能时间轴表缺少对应的id："); // the time-line table lacks this id
        return;
    }
    for (const SkillTimeLineBusinessData& row : *rows) {
        // Asked again for each row, because starting the previous step may have released the
        // system.
        if (m_Released)
            return;
        // Each row rolls for itself, from 0 to 999: a `Rate` of 1000 always passes, 0 never, and
        // 250 in a quarter of the cases.
        if (Random::Range(0, 1000) >= row.Rate)
            continue;
        // A beam that still runs is refreshed instead of doubled. This comes after the roll, so a
        // row that fails its roll refreshes nothing.
        if (SkillTimingLine* beam = KindOf(row) == Kind::CreateLinkBullet ? FindRunningBeam(id) : nullptr) {
            beam->UpdateData(target, attributeData);
            continue;
        }
        Step step = AcquireStep(KindOf(row));
        if (!step)
            step = RefPool::Acquire<SkillTimingLine>(); // only counts its time
        // Started before it joins the list, so a walk never meets a step without its row and
        // owner.
        step->StartTimeLine(row, attributeData, m_Owner, target);
        m_TimingLineList.push_back(std::move(step));
    }
}

void SkillTimeLineSystem::UpdateTimeLine() {
    if (m_TimingLineList.empty())
        return;
    ForEachStep(MostAddedInOneUpdate, [this](SkillTimingLine& step, std::size_t index) {
        step.Update();
        // The slot becomes null instead of being erased, which keeps the indices of all current
        // walks valid.
        if (step.Finished())
            RefPool::Release(std::exchange(m_TimingLineList[index], nullptr));
    });
}

// Only marks the steps as finished; the next update returns them to their pools. Steps that
// `OnStop` adds under the same id keep running.
void SkillTimeLineSystem::StopTimeLine(int id) {
    ForEachStep(/*mostAdded=*/0, [id](SkillTimingLine& step, std::size_t) {
        if (step.TimeLineID() == id)
            step.Stop();
    });
}

void SkillTimeLineSystem::UpdateTimeLineData(int id, const AttributeBaseData& attributeBaseData, Entity* target) {
    ForEachStep(/*mostAdded=*/0, [&](SkillTimingLine& step, std::size_t) {
        if (step.TimeLineID() == id)
            step.UpdateData(target, attributeBaseData);
    });
}

void SkillTimeLineSystem::Release() {
    // Set before the steps stop, so that `OnStop` can't trigger new ones and the end of the
    // outermost walk empties the list.
    m_Released = true;
    ForEachStep(/*mostAdded=*/0, [](SkillTimingLine& step, std::size_t) { step.Stop(); });
}
