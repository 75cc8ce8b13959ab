/*
 * Works out the headings and motions of the bullets for each kind of shot. An `EmitVolley` turns
 * the numbers of its table row into motions and passes them on to be fired, with `m_nowIndex`
 * telling the spirals how far they have turned. What must stay the same for a whole shot is
 * prepared in `OnShotStarted`. The fan kinds share `EmitFan`, which supplies one heading per way
 * and leaves the motion to a callback.
 */
#include "combat/patterns/ZorShots.h"

#include "battle/entities/Entity.h"
#include "combat/patterns/ZorShotCtrl.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "engine/core/Random.h"

#include <numeric>

using namespace Engine;

template <class KindRow>
const char* ZorFanShotOf<KindRow>::Refusal() const {
    // A later step relies on this: the spiral fans divide by `WayNum` as an integer, so zero must
    // not get through.
    const bool isSet = !ZorBaseShot::Refusal() && this->Row().WayNum >= 1;
    return isSet ? nullptr : " Cannot shot because BulletNum or BulletSpeed or WayNum is not set.";
}

template <class KindRow>
template <class FireAt>
void ZorFanShotOf<KindRow>::EmitFan(float centerAngle, FireAt fireAt) {
    const KindRow& row = this->Row();
    // An even fan has no middle way, so its base moves half a step aside to keep it symmetrical.
    // Four ways 10 apart round 0 start from -5 and go to -5, 5, -15 and 15.
    const float baseAngle = row.WayNum % 2 == 0 ? centerAngle - row.BetweenAngle / 2 : centerAngle;
    // The bullets are checked before each way, so the last fan may come out incomplete.
    for (int way = 0; way < row.WayNum && this->HasBulletsLeft(); ++way)
        if (!fireAt(ZorUtil::GetShiftedAngle(way, baseAngle, row.BetweenAngle)))
            return;
}

// The body of `Refusal` isn't in the header, so other translation units link against these
// instantiations. A fan over a new class of row needs its own line.
template class ZorFanShotOf<SkillBulletNwaysBusinessData>;
template class ZorFanShotOf<SkillBulletSinBusinessData>;
template class ZorFanShotOf<SkillBulletParabolaBusinessData>;
template class ZorFanShotOf<SkillBulletSpiralNwayBusinessData>;

bool ZorLinearShot::EmitVolley() {
    if (Fire(HomingMotionAt(0, Row().TrackingAngle, Row().TrackingTime)))
        return true;
    FinishedShot();
    return false;
}

// The single volley is the whole shot, so it is marked as fired and finished within the same call.
void ZorHoleCircleShot::Emit() {
    EmitVolley();
    FiredShot();
    FinishedShot();
}

bool ZorHoleCircleShot::EmitVolley() {
    // The ring's angles start at 0 and stay below 360, so the centre must be in the same terms:
    // -90 becomes 270.
    const float center = ZorUtil::GetNormalizedAngle(static_cast<float>(Row().HoleCenterAngle));
    const float halfHole = static_cast<float>(Row().HoleSize) / 2;
    const float step = 360 / static_cast<float>(Row().BulletNum);
    for (int i = 0; i < Row().BulletNum; ++i) {
        const float angle = step * static_cast<float>(i);
        // Both edges belong to the gap. With 12 bullets, 30 apart, a gap of 60 round 90 leaves out
        // 60, 90 and 120, and nine are fired.
        const bool isInHole = center - halfHole <= angle && angle <= center + halfHole;
        if (!isInHole && !Fire(MotionAt(angle)))
            break;
    }
    return true;
}

bool ZorNwayShot::EmitVolley() {
    EmitFan(Row().CenterAngle,
            [this](float angle) { return Fire(HomingMotionAt(angle, Row().TrackingAngle, Row().TrackingTime)); });
    return true;
}

void ZorRandomShot::Describe(TypeBuilder<ZorRandomShot>& type) {
    type.Base<ZorBaseShot>().Field("m_evenlyDistribute", &ZorRandomShot::m_evenlyDistribute);
}

const char* ZorRandomShot::Refusal() const {
    const bool isSet = Row().BulletNum >= 1 && Row().RandomSpeedMin > 0 && Row().RandomSpeedMax > 0;
    return isSet ? nullptr : " Cannot shot because BulletNum or RandomSpeedMin or RandomSpeedMax is not set.";
}

void ZorRandomShot::OnShotStarted() {
    // Filled anew at each start, so numbers left by a shot that was broken off don't carry over.
    m_numList.resize(static_cast<std::size_t>(Row().BulletNum));
    std::iota(m_numList.begin(), m_numList.end(), 0);
}

bool ZorRandomShot::EmitVolley() {
    // The bullet comes first: when there is none, no number has been used up.
    ZorBullet* bullet = GetBullet();
    if (!bullet)
        return false;
    TARN_ASSERT(!m_numList.empty(), Row().ID, Row().BulletNum);
    const auto picked = m_numList.begin() + Random::Range(0, static_cast<int>(m_numList.size()));
    const float angle = DrawAngle(*picked);
    m_numList.erase(picked);
    ShotBullet(*bullet, HomingMotionAt(angle, Row().TrackingAngle, Row().TrackingTime));
    return true;
}

float ZorRandomShot::DrawAngle(int bulletNumber) const {
    const float low = Row().RandomCenterAngle - Row().RandomRangeSize / 2;
    const float high = Row().RandomCenterAngle + Row().RandomRangeSize / 2;
    if (!m_evenlyDistribute)
        return Random::Range(low, high);
    const float width = std::abs(high - low) / 4;
    // Ten bullets over 80 degrees round 0 make quarters 20 wide with two numbers each: 0 and 1
    // fall in -40 to -20, 6 and 7 in 20 to 40, and 8 and 9 in 40 to 60. The `max` keeps fewer than
    // four bullets from dividing by zero.
    const auto quarter = static_cast<float>(bulletNumber / std::max(Row().BulletNum / 4, 1));
    return Random::Range(low + width * quarter, low + width * (quarter + 1));
}

float ZorRandomShot::NextDelay() const {
    return Random::Range(Row().RandomDelayMin, Row().RandomDelayMax);
}

void ZorSinWaveBulletNwayShot::Describe(TypeBuilder<ZorSinWaveBulletNwayShot>& type) {
    type.Base<ZorBaseShot>().Field("m_waveInverse", &ZorSinWaveBulletNwayShot::m_waveInverse);
}

bool ZorSinWaveBulletNwayShot::EmitVolley() {
    EmitFan(Row().CenterAngle, [this](float angle) {
        ZorMotion motion = MotionAt(angle);
        motion.SinWave = true;
        motion.SinWaveSpeed = Row().WaveSpeed;
        motion.SinWaveRangeSize = Row().WaveRangeSize;
        motion.SinWaveInverse = m_waveInverse;
        return Fire(motion);
    });
    return true;
}

bool ZorSpiralShot::EmitVolley() {
    // With a `StartAngle` of 90 and a `ShiftAngle` of 10, index 3 gives 120.
    if (Fire(MotionAt(Row().StartAngle + Row().ShiftAngle * static_cast<float>(m_nowIndex))))
        return true;
    FinishedShot();
    return false;
}

void ZorParabolaNwaysShot::Describe(TypeBuilder<ZorParabolaNwaysShot>& type) {
    type.Base<ZorBaseShot>().Field("m_UseGrivaty", &ZorParabolaNwaysShot::m_UseGrivaty);
}

void ZorParabolaNwaysShot::OnShotStarted() {
    // The row's own value and an empty alert stand when there is no target, instead of those of an
    // earlier shot.
    m_AccelYSpeed = Row().AccelYSpeed;
    m_Alert = {};
    const Entity* target = Target();
    if (!target)
        return;
    const Transform& muzzle = shotCtrl() ? shotCtrl()->GetTransform() : GetTransform();
    const float distance = ZorTransformExtention::DistanceXZ(muzzle, target->GetTransform());
    m_Alert = {.Resource = Row().AlertResource, .Scale = Row().AlertScale, .Distance = distance};
    const float time = distance / static_cast<float>(Row().BulletSpeed);
    // Solves height + FallSpeed * time + accel * time² / 2 = 0, so the bullet reaches height 0
    // after covering the distance. For distance 10, speed 5, FallSpeed 3 and height 1, time is 2
    // and the result -3.5: 1 + 6 - 7 = 0. A time of 0 would divide by zero, so the row's value
    // stays.
    if (time > 0)
        m_AccelYSpeed = (time * (Row().FallSpeed * -2) - muzzle.Position().y * 2) / time / time;
}

bool ZorParabolaNwaysShot::EmitVolley() {
    EmitFan(Row().CenterAngle, [this](float angle) {
        ZorMotion motion = MotionAt(angle);
        if (m_UseGrivaty) {
            motion.FallSpeed = Row().FallSpeed;
            motion.AccelYSpeed = m_AccelYSpeed;
        }
        return Fire(motion, m_Alert);
    });
    return true;
}

const char* ZorSpiralMultiNwayShot::Refusal() const {
    const bool isSet = !ZorFanShotOf::Refusal() && Row().SpiralWayNum >= 1;
    return isSet ? nullptr : " Cannot shot because BulletNum or BulletSpeed or WayNum or SpiralWayNum is not set.";
}

bool ZorSpiralMultiNwayShot::EmitVolley() {
    const SkillBulletSpiralNwayBusinessData& row = Row();
    const float betweenArms = 360 / static_cast<float>(row.SpiralWayNum);
    for (int arm = 0; arm < row.SpiralWayNum; ++arm) {
        // Every fan shifts the next, also that of another arm.
        const auto fansSoFar = static_cast<float>(m_nowIndex / row.WayNum);
        // The index is read again for each arm because the fan before has moved it on. With two
        // arms, three ways and a shift of 10 from 0, the fans centre on 0, 190, 20 and 210.
        EmitFan(row.StartAngle + betweenArms * static_cast<float>(arm) + row.ShiftAngle * fansSoFar,
                [this](float angle) { return Fire(MotionAt(angle)); });
    }
    return true;
}
