#pragma once

#include "battle/entities/WalkingEntity.h"

class RoguelikeSkillSystem;

/// What the player's heroes and the arena's tanks have in common: talents, roguelike skills and energy.
class TankEntity : public WalkingEntity {
public:
    static void Describe(Engine::TypeBuilder<TankEntity>& type);

    /// After `Init`. Adds the listed skills, then the two of the actor row that the passive levels choose.
    void InitTalentData(int normalSkillLevel, int initiativeSkillLevel, int passiveSkill1Level, int passiveSkill2Level,
                        std::span<const int> passiveSkills = {}, std::span<const int> equipSkills = {});

    /// Null while it isn't in play.
    std::shared_ptr<RoguelikeSkillSystem> RoguelikeSystem;

protected:
    TankEntity() = default;

    /// Tag, roguelike skills, energy, physics body and path agent of a new life.
    void PrepareTank();
    void ReleaseRoguelikeSystem();
    /// Gives its actor a record in the battle's statistics, unless it has one.
    void OpenCombatData();
    /// Sets the local rotations of hull and turret.
    void TurnBodyAndTurret(Engine::Quat rotation);
    /// The turret follows the hull only while there is no target.
    void OnAstarMove() override;
};
