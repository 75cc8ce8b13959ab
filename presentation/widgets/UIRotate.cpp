/*
 * Turns a wheel at constant speed until a deadline, then hands it to a tween that brings it to
 * rest. Go sets the sector, callback and deadline, and OnFrame does the rest.
 */
#include "presentation/widgets/UIRotate.h"

#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "engine/tween/Tween.h"

using namespace Engine;

namespace {

constexpr float SectorDegrees = 60;
// The same resting angle as sector 5: -360 - 60 * 5.
constexpr float BigWinDegrees = -660;
constexpr float BrakeSeconds = 1.5f;
constexpr float SettleSeconds = 0.5f;

} // namespace

void UIRotate::Describe(TypeBuilder<UIRotate>& type) {
    type.Base<Component>()
        .Field("RotTrans", &UIRotate::RotTrans)
        .Field("m_Speed", &UIRotate::m_Speed)
        .Field("m_ContinuousTime", &UIRotate::m_ContinuousTime)
        .Field("m_TenthAddTime", &UIRotate::m_TenthAddTime)
        .Field("m_IsBigWin", &UIRotate::m_IsBigWin)
        .Method("Go", &UIRotate::Go);
}

// A call during the spin replaces sector, callback and deadline; the earlier callback is then
// never called.
void UIRotate::Go(float index, Action callback) {
    RotCallback = std::move(callback);
    m_FinIndex = index;
    m_RealTime = Time::RealTime() + m_ContinuousTime;
    m_IsRotate = true;
}

void UIRotate::OnFrame(float) {
    if (!m_IsRotate || !RotTrans)
        return;
    const bool hasSector = m_FinIndex != NoSector;
    // By default this is 1.3 seconds with a sector and 2.8 without.
    if (Time::RealTime() < m_RealTime + (hasSector ? 0 : m_TenthAddTime)) {
        RotTrans->SetLocalRotation(RotTrans->LocalRotation() *
                                   AngleAxis(-m_Speed * Time::UnscaledDeltaTime(), AxisForward));
        return;
    }

    // Before the callback, which may start the next spin.
    m_IsRotate = false;
    const float sector = std::exchange(m_FinIndex, NoSector);
    const Action callback = std::exchange(RotCallback, {});
    if (hasSector) {
        // Sector 2 gives -480, a whole turn and 120 degrees more.
        Tween::Rotate(*RotTrans, {0, 0, -360 - SectorDegrees * sector}, BrakeSeconds, Tween::Turn::Full)
            .SetUnscaled()
            .OnComplete(callback);
        return;
    }
    Tween::Rotate(*RotTrans, {0, 0, m_IsBigWin ? BigWinDegrees : 0}, SettleSeconds);
    if (callback)
        callback();
}
