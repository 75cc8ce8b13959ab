#pragma once

#include "battle/flow/BattleCommand.h"
#include "engine/script/ScriptTable.h"

class HeroEntity;

/// Spawns the player's team, at the start of a battle and after a revive, and waits for all of it. The first tank to
/// arrive is the main hero.
class BattleCreateHeroCommand : public BattleCommand {
public:
    void Execute() override;

private:
    /// What a tank brings into the battle.
    struct Talents {
        int AttackLevel, ActiveSkillLevel, PassiveSkill1Level, PassiveSkill2Level;
        std::vector<int> PassiveSkills, EquipSkills;
    };

    bool TakesPart(int tankId) const;
    Engine::Vec3 PlaceOf(Engine::Vec3 offset) const;
    void CreateHero(const Engine::ScriptTable& tank, Engine::Vec3 offset);
    void SetUpHero(Engine::Transform& instance, int actorId, const Talents& talents);
    void CreateTestHero();
    static void MakeMainHero(HeroEntity& hero);
    void OnFinished();

    /// The heroes that have arrived in this run, and the spawns that haven't.
    int m_Index = 0;
    int m_UnderWay = 0;
};

/// Spawns the allies that the level places.
class BattleCreateSubHeroCommand : public BattleCommand {
public:
    void Execute() override;

private:
    void CreateAlly(int actorId, Engine::Vec3 position);
    void FinishCommand();

    int m_TotalCount = 0;
    int m_CreateCount = 0;
};

/// Has the new heroes cast the skill of the revive that was chosen, and holds the game for a moment.
class BattleCheckHerosRebornCommand : public BattleCommand {
public:
    void Execute() override;
};
