/*
 * Ties the battle, the combat rules and the services to the shell, which knows them only through
 * an interface. One class holds the lists of signals, command groups and modules, and two helper
 * templates walk such a list in its written order. `InstallGameRooms` makes that class a
 * singleton, so it has to run before anything asks for the interface.
 */
#include "app/GameRooms.h"

#include "battle/entities/EntityManager.h"
#include "battle/flow/BattleCommandGroup.h"
#include "battle/flow/GameBattle.h"
#include "battle/modes/HookManager.h"
#include "battle/modes/ModeCommandGroups.h"
#include "battle/modes/OpenBoxCopyManager.h"
#include "battle/state/BattleManager.h"
#include "battle/state/SignalTypes.h"
#include "battle/world/GameDropItemManager.h"
#include "battle/world/MapManager.h"
#include "battle/world/PathFindingManager.h"
#include "combat/bullets/BulletManager.h"
#include "combat/effects/EffectManager.h"
#include "combat/patterns/ShotManager.h"
#include "combat/roguelike/SkillCommandGroup.h"
#include "combat/roguelike/SkillManager.h"
#include "framework/mvc/BaseControllerCenter.h"
#include "presentation/field/UIToEntityUseSkillSignal.h"
#include "services/account/BinderCommandGroup.h"
#include "services/analytics/GameDllWrapperManager.h"
#include "services/store/IapCommandGroup.h"
#include "services/store/PurchaseManager.h"
#include "shell/game/IGameRooms.h"

using namespace LumoFramework;

namespace {

// Builds each group as a temporary on the centre's own channel and registers it there. The fold
// over the comma operator runs from left to right, so the groups are registered in the order of
// the template arguments.
template <class... Groups>
void RegisterGroups(BaseControllerCenter& center, BaseModelCenter& modelCenter, BaseViewCenter& viewCenter) {
    BaseCommandChannel& channel = center.Channel();
    (channel.RegCommandGroup(Groups(channel, center, modelCenter, viewCenter)), ...);
}

template <class... Modules>
void RegisterInOrder(BaseControllerCenter& center) {
    (center.Registered<Modules>(), ...);
}

/// The one list of the game's signals, command groups and modules. Modules start and tick in its order.
class GameRooms : public Engine::Object, public IGameRooms {
public:
    // Signals are made apart from the groups and modules, so a caller can have them ready before a
    // group or module that uses them is registered.
    void CreateSignals() override {
        CreateBattleSignals();
        InjectorFactory::ToSingleton<UIToEntityUseSkillSignal>();
    }

    void RegisterMainGroups(BaseControllerCenter& center, BaseModelCenter& models, BaseViewCenter& views) override {
        RegisterGroups<BattleCommandGroup, BinderCommandGroup, SkillCommandGroup, IapCommandGroup>(center, models,
                                                                                                   views);
    }

    void RegisterModeGroups(BaseControllerCenter& center, BaseModelCenter& models, BaseViewCenter& views) override {
        RegisterGroups<TrialBattleCommandGroup, DefenseBattleCommandGroup, OpenBoxBattleCommandGroup>(center, models,
                                                                                                      views);
    }

    void RegisterModules(BaseControllerCenter& center) override {
        // A module's place decides when it starts and ticks: `MapManager` stands before
        // `BattleManager`, so it has its turn first. Inserting a module moves all those behind it
        // one turn back.
        RegisterInOrder<GameDllWrapperManager, EntityManager, MapManager, BattleManager, BulletManager, ShotManager,
                        GameDropItemManager, SkillManager, EffectManager, PathFindingManager, PurchaseManager,
                        HookManager, OpenBoxCopyManager>(center);
    }
};

} // namespace

// `GameRooms` is in an unnamed namespace, so other files can reach it only through `IGameRooms`,
// and a new list needs a method there first.
void InstallGameRooms() {
    InjectorFactory::ToSingleton<GameRooms>();
    InjectorFactory::ToSingleton<GameBattle>();
}
