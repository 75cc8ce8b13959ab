#pragma once

#include "combat/patterns/ZorPatterns.h"
#include "combat/skills/SkillTimingLine.h"

class SkillBulletBaseView;
struct SkillBulletCommonBusinessData;

/// Fires the skill bullet `Num`, and passes a stop or a new target on to it.
class SkillTimingLineCreateBullet : public SkillTimingLine {
public:
    void UpdateData(Entity* target, const AttributeBaseData& attributes) override;
    void Clear() override;

protected:
    void OnStartTimer() override;
    void OnTrigger() override;
    void OnStop() override;
    virtual SkillBulletBaseView* Fire(const SkillBulletCommonBusinessData& data);

private:
    const SkillBulletCommonBusinessData* m_BulletData = nullptr;
    Engine::LifeHandle<SkillBulletBaseView> m_SkillBulletView;
};

/// Fires its bullet as a beam. While this step runs, its time line gives it new targets instead of making another.
class SkillTimingLineCreateLinkBullet final : public SkillTimingLineCreateBullet {
    SkillBulletBaseView* Fire(const SkillBulletCommonBusinessData& data) override;
};

/// Fires row `Num` of a pattern's table. The controller is the owner's, so all casts of that row fire and stop the
/// same.
class SkillTimingLineZorBase : public SkillTimingLine {
public:
    /// The name of the pattern's template.
    std::string_view BHName() const { return ZorPatterns::TemplateName(Pattern()); }
    void Clear() override { m_BulletHellData = nullptr; }

private:
    virtual ZorPattern Pattern() const = 0;
    void OnStartTimer() override;
    void OnTrigger() override;
    void OnStop() override;

    const SkillBulletBaseBusinessData* m_BulletHellData = nullptr;
};

template <ZorPattern Kind>
class PatternStep : public SkillTimingLineZorBase {
    ZorPattern Pattern() const final { return Kind; }
};

class SkillTimingLineBulletLinear final : public PatternStep<ZorPattern::Linear> {};
class SkillTimingLineBulletHole final : public PatternStep<ZorPattern::HoleCircle> {};
class SkillTimingLineBulletNways final : public PatternStep<ZorPattern::Nway> {};
class SkillTimingLineBulletRandom final : public PatternStep<ZorPattern::Random> {};
class SkillTimingLineBulletSin final : public PatternStep<ZorPattern::SinWave> {};
class SkillTimingLineBulletSpiral final : public PatternStep<ZorPattern::Spiral> {};
class SkillTimingLineBulletParabola final : public PatternStep<ZorPattern::Parabola> {};
class SkillTimingLineBulletSpiralNway final : public PatternStep<ZorPattern::SpiralMultiNway> {};
