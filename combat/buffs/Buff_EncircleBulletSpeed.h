#pragma once

#include "combat/buffs/BuffBase.h"

/// Speeds up one ring of the bullets that circle its owner. Values: the ring's radius in thousandths, the rate that a
/// layer adds.
class Buff_EncircleBulletSpeed final : public BuffBase {
public:
    static constexpr BuffEffectKind Kind = BuffEffectKind::EncircleBulletSpeed;
    std::size_t ValueCount() const override { return 2; }

    /// In units, to one decimal.
    float GetRadius() const { return m_Radius; }
    /// The sum over all layers.
    int GetSpeedRate() const { return m_SpeedRate; }

private:
    void OnStart() override;
    void OnOverlay() override;
    void OnClear() override;

    int m_SpeedRate = 0;
    float m_Radius = 0;
};
