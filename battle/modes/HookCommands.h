#pragma once

#include "battle/flow/BattleCommand.h"
#include "battle/modes/HookManager.h"

// The idle mode's way in and out, and its team.

/// Puts the map of the player's world in the place of the home screen. Without one the mode isn't entered.
class HookCreateMapCommand : public BattleCommand {
public:
    void Execute() override;

private:
    /// Empty, and logged, when the tables or the scripts name none.
    std::string FindMapName();
    void OnMap(Engine::Transform* map);
    static void HideDoorSigns();
    void GiveUp();

    HookManager& m_Manager = LumoFramework::InjectorFactory::Get<HookManager>();
};

/// Makes the heroes on the field those of the scripts' list, and waits for the new ones.
class HookCreateHeroCommand : public BattleCommand {
public:
    void Execute() override;

private:
    void RemoveUnlisted(const std::vector<int>& team);
    std::vector<Engine::Vec3> FindPlaces(int number) const;
    void CreateHero(int actorId, Engine::Vec3 point);
    void SetUpHero(Engine::Transform& instance, int actorId, int normalSkillLevel, int initiativeSkillLevel);

    HookManager& m_Manager = LumoFramework::InjectorFactory::Get<HookManager>();
    /// The spawns of this run that haven't arrived.
    int m_UnderWay = 0;
};

/// Empties the field and shows the home screen.
class HookFinishCommand : public BattleCommand {
public:
    void Execute() override;
};

class HookClearInGameDataCommand : public BattleCommand {
public:
    void Execute() override;
};
