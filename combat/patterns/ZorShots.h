#pragma once

#include "combat/patterns/ZorBaseShot.h"
#include "tables/lookups/ShotLookups.h"

// The kinds of shot. Each stands on the child "Shot" of its pattern's template, and reads a row of its own table.

/// A shot whose rows are of that class.
template <class KindRow>
class ZorShotOf : public ZorBaseShot {
protected:
    const KindRow& Row() const { return static_cast<const KindRow&>(*Data()); }
};

/// A shot whose volleys are fans: its rows have `WayNum`, `BetweenAngle` and `NextLineDelay`.
template <class KindRow>
class ZorFanShotOf : public ZorShotOf<KindRow> {
protected:
    const char* Refusal() const override;
    float NextDelay() const override { return this->Row().NextLineDelay; }
    /// Calls `fireAt` with the heading of each way round `centerAngle`, until that fails or the bullets are spent.
    template <class FireAt>
    void EmitFan(float centerAngle, FireAt fireAt);
};

/// One bullet after the other, straight ahead; they may home.
class ZorLinearShot final : public ZorShotOf<SkillBulletLinearBusinessData> {
    bool EmitVolley() override;
    float NextDelay() const override { return Row().BetweenDelay; }
};

/// A whole ring at once, but for a gap.
class ZorHoleCircleShot final : public ZorShotOf<SkillBulletHoleBusinessData> {
    void Emit() override;
    bool EmitVolley() override;
    float NextDelay() const override { return 0; }
};

/// Fans, whose bullets may home.
class ZorNwayShot final : public ZorFanShotOf<SkillBulletNwaysBusinessData> {
    bool EmitVolley() override;
};

/// One bullet after the other, at random headings and delays; they may home.
class ZorRandomShot final : public ZorShotOf<SkillBulletRandomBusinessData> {
public:
    static void Describe(Engine::TypeBuilder<ZorRandomShot>& type);

    /// Each quarter of the range gets a quarter of the bullets; what that leaves over goes beyond the range.
    bool m_evenlyDistribute = true;

private:
    const char* Refusal() const override;
    void OnShotStarted() override;
    bool EmitVolley() override;
    float NextDelay() const override;
    float DrawAngle(int bulletNumber) const;

    /// The numbers of the bullets that haven't been fired.
    std::vector<int> m_numList;
};

/// Fans whose bullets swing from side to side.
class ZorSinWaveBulletNwayShot final : public ZorFanShotOf<SkillBulletSinBusinessData> {
public:
    static void Describe(Engine::TypeBuilder<ZorSinWaveBulletNwayShot>& type);

    /// They swing to the right first.
    bool m_waveInverse = false;

private:
    bool EmitVolley() override;
};

/// One bullet after the other, each turned a little further.
class ZorSpiralShot final : public ZorShotOf<SkillBulletSpiralBusinessData> {
    bool EmitVolley() override;
    float NextDelay() const override { return Row().BetweenDelay; }
};

/// Fans of lobbed bullets, which come down as far away as the target was at the start.
class ZorParabolaNwaysShot final : public ZorFanShotOf<SkillBulletParabolaBusinessData> {
public:
    static void Describe(Engine::TypeBuilder<ZorParabolaNwaysShot>& type);

    /// Without it they fly level.
    bool m_UseGrivaty = true;

private:
    void OnShotStarted() override;
    bool EmitVolley() override;

    float m_AccelYSpeed = 0;
    ZorAlert m_Alert;
};

/// Several spiral arms, each of which fires fans.
class ZorSpiralMultiNwayShot final : public ZorFanShotOf<SkillBulletSpiralNwayBusinessData> {
    const char* Refusal() const override;
    bool EmitVolley() override;
};
