/*
 * Publishes the battle's signal classes and event names to scripts, and makes the signals'
 * singletons. One type list, BattleSignalList, drives both jobs: Publish describes the typed base
 * of the signals and registers the classes, and Create hands the same classes to the injector. The
 * two public functions are separate, so the caller decides when the instances come to be.
 */
#include "battle/state/SignalTypes.h"

#include "battle/state/BattleCommandEvent.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/EntitySignals.h"
#include "engine/core/Describe.h"
#include "framework/core/InjectorFactory.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// Lets scripts at the typed side of all signals with those arguments. The framework does so for those without any.
template <class... Args>
void DescribeTypedSide(const Signal<Args...>*) {
    using S = Signal<Args...>;
    // For a signal without arguments the body is discarded at compile time and the call does
    // nothing.
    if constexpr (sizeof...(Args) > 0) {
        // Signals with equal arguments share one Signal type, so this point can be reached several
        // times for it. Methods that are already there show that an earlier signal has described
        // it, and they aren't added again.
        if (!TypeOf<S>().Methods().empty())
            return;
        // TypeOf gives a const reference, but the builder has to change the type, hence the cast.
        TypeBuilder<S>(const_cast<Type&>(TypeOf<S>()))
            .Method("AddListener", &S::AddListener)
            .Method("AddOnce", &S::AddOnce)
            .Method("RemoveListener", &S::RemoveListener)
            .Method("Dispatch", &S::Dispatch);
    }
}

// Holds the signals as a pack of types, so that a signal added to the list is both published and
// created.
template <class... S>
struct SignalList {
    // The null pointer serves only for template deduction: a class derived from Signal<int>
    // converts to that base, which yields int as Args. The comma fold handles the signals from
    // left to right.
    static void Publish() {
        (DescribeTypedSide(static_cast<S*>(nullptr)), ...);
        Register<S...>();
    }
    // The injector takes the runtime type here, so the fold passes TypeOf for each class in list
    // order.
    static void Create() { (InjectorFactory::ToSingleton(TypeOf<S>()), ...); }
};

using BattleSignalList =
    SignalList<BattleClearInGameDataSignal, EnterHookSignal, HookRefreshSceneSignal, BattleEnterWorldSignal,
               BattleEnterNextLevelSignal, BattleClearEnemySignal, BattleRoundEnemySignal, BattleHeroRebornSignal,
               BattleWinSignal, BattleFaileSignal, BossStageBattleWinSignal, BattleUpShotWinSignal, BattleFinishSignal,
               BattleEnterArenaSignal, TrialBattleTimeOutSignal, TrialBattleEnterWorldSignal,
               TrialBattleClearEnemySignal, TrialStartTimerSignal, TrialStopTimeSignal, CopyShowTimeSignal,
               DefenseBattleEnterWorldSignal, DefenseBattleWinSignal, DefenseNPCDeadSignal, EnterOpenBoxCopySignal,
               OpenBoxCopyCreateEnemySignal, OpenBoxCopyWinSignal, OpenBoxCopyFaileSignal, OpenBoxCopyOpened,
               HookCreateEnemySignal, HookCreateHeroSignal, HookFinishSignal, HeroDeadSignal, HeroMoveSignal,
               GamePlayerPositionChangeSignal, GameCreatePlayerSignal, PlayerAddExpSignal, PlayerUpdataEcceftSignal,
               UpdateSkillEnergySignal, GamePauseClickSignal, PlayCameraShakeSingal, PlayerReturnHomeSignal,
               PlayerUpdateDropCoinSignal, CreateBossHPSignal, CreateBossStageHPSignal, CreateEnemyFromTimeLineSignal,
               OpenBoxCopyFinishSignal, OpenBoxCopyRefreshTopSignal, MapCreateFinishSignal, PlayerRebornSignal,
               EntityDeadSignal, EntityPerformDamageSignal, EntityBeHitSignal, EntityApplyDamageSignal,
               EntityUseSkillSignal, EntityAttackFinishSignal, HeroAttackSignal, GameEnemyBeAimedSignal,
               PlayerLearnSkillEffectSignal>;

} // namespace

void RegisterBattleSignalTypes() {
    BattleSignalList::Publish();
    Describe<BattleCommandEvent>([](TypeBuilder<BattleCommandEvent>& type) {
        using Self = BattleCommandEvent;
        // The strings are what scripts look up. Renaming a C++ constant doesn't change them, so
        // edit both together.
        type.Constant("HeroFSMChanged", Self::HeroFSMChanged)
            .Constant("HeroAddSearchEntity", Self::HeroAddSearchEntity)
            .Constant("HeroRemoveSearchEntity", Self::HeroRemoveSearchEntity)
            .Constant("EnterNewLevel", Self::EnterNewLevel)
            .Constant("HeroMoveStart", Self::HeroMoveStart)
            .Constant("HeroMoveStop", Self::HeroMoveStop)
            .Constant("BattleGoldChange", Self::BattleGoldChange)
            .Constant("RoguelikeSkillCountChange", Self::RoguelikeSkillCountChange)
            .Constant("AddEntity", Self::AddEntity)
            .Constant("RemoveEntity", Self::RemoveEntity)
            .Constant("ClearEnemy", Self::ClearEnemy)
            .Constant("AddShield", Self::AddShield)
            .Constant("RemoveShield", Self::RemoveShield)
            .Constant("GetBackBullet", Self::GetBackBullet)
            .Constant("BattleFinish", Self::BattleFinish)
            .Constant("BattleFail", Self::BattleFail)
            .Constant("EnterPickUp", Self::EnterPickUp)
            .Constant("ExistPickUp", Self::ExistPickUp)
            .Constant("PickingUp", Self::PickingUp)
            .Constant("Throw", Self::Throw)
            .Constant("StartRoundTime", Self::StartRoundTime);
    });
}

void CreateBattleSignals() {
    BattleSignalList::Create();
}
