/*
 * Holds the tests that decide whether a condition is met, and makes the right one from its number.
 * The caller gets a bare object and has to call `Init` before `Check`, since the parameter and the
 * owner come from there. Tests on the target also need `SetTarget`.
 */
#include "battle/entities/EntityManager.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/damage/HealthBound.h"
#include "combat/roguelike/RoguelikeCondition.h"
#include "combat/roguelike/RoguelikeExtension.h"

namespace {

struct RoguelikeCondition_None final : RoguelikeCondition {
    bool Check() const override { return true; }
};

// For these two the parameter is per mille of the full health.
template <HealthBound Bound>
struct OwnerHealth final : RoguelikeCondition {
    // A parameter of 500 puts the bound at half the full health. The owner may be null here and is
    // passed on as it is.
    bool Check() const override { return IsHealth(Owner(), Bound, m_Param); }
};
template <HealthBound Bound>
struct TargetHealth final : RoguelikeCondition {
    bool Check() const override { return IsHealth(Target(), Bound, m_Param); }
};
using RoguelikeCondition_OwnerHealthMore = OwnerHealth<HealthBound::AtLeast>;
using RoguelikeCondition_OwnerHealthLess = OwnerHealth<HealthBound::AtMost>;
using RoguelikeCondition_TargetHealthMore = TargetHealth<HealthBound::AtLeast>;
using RoguelikeCondition_TargetHealthLess = TargetHealth<HealthBound::AtMost>;

struct RoguelikeCondition_HasEnemy final : RoguelikeCondition {
    // Without an owner there is no entity manager to ask, so the test fails.
    bool Check() const override { return Owner() && !Owner()->EntityMgr().GetEntityGroup(EntityType::Enemy).empty(); }
};

/// The parameter is a `BuffStatus`.
struct RoguelikeCondition_HasBuff final : RoguelikeCondition {
    bool Check() const override {
        // No target, or one without a buff system, counts as not having the buff.
        const BuffSystem* buffs = Target() ? Target()->GetBuffSystem() : nullptr;
        return buffs && buffs->HaveBuffStatus(static_cast<BuffStatus>(m_Param));
    }
};

} // namespace

std::unique_ptr<RoguelikeCondition> RoguelikeExtension::GetRoguelikeCondition(int conditionType) {
    // clang-format off
    switch (conditionType) {
    case 2: return std::make_unique<RoguelikeCondition_OwnerHealthMore>();
    case 3: return std::make_unique<RoguelikeCondition_OwnerHealthLess>();
    case 4: return std::make_unique<RoguelikeCondition_TargetHealthMore>();
    case 5: return std::make_unique<RoguelikeCondition_TargetHealthLess>();
    case 6: return std::make_unique<RoguelikeCondition_HasEnemy>();
    case 7: return std::make_unique<RoguelikeCondition_HasBuff>();
    // Numbers without a case of their own, 1 and 0 included, get the condition that holds every
    // time, so an unknown number lets the report through.
    default: return std::make_unique<RoguelikeCondition_None>();
    }
    // clang-format on
}
