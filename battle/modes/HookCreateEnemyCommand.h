#pragma once

#include "battle/flow/BattleCommand.h"
#include "battle/modes/HookManager.h"

struct ActorBusinessData;

/// One wave of the idle mode, taken from the chapter's monsters in turn. It releases while the warnings are shown,
/// before its enemies appear.
class HookCreateEnemyCommand : public InstantCommand {
    void Act() override;
    void Walk(const std::vector<const MonsterBusinessData*>& monsters);
    bool MayAppear(const ActorBusinessData& actor) const;
    void ShowWarning(Engine::Vec3 point);
    static void CreateEnemy(const ActorBusinessData& actor, Engine::Vec3 point);
    static void SetUpEnemy(Engine::Transform& instance, const ActorBusinessData& actor);

    HookManager& m_Manager = LumoFramework::InjectorFactory::Get<HookManager>();
};
