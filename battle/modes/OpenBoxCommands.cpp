/*
 * Carries out the steps of the open-box copy: checking its configuration, placing boxes, starting
 * the clock and tidying up after a win. The commands share OpenBoxCopyManager, whose stage selects
 * the batch to place and whose boxesUnderWay counts the boxes still being spawned. A command that
 * takes the pause gives it back in a later callback.
 */
#include "battle/modes/OpenBoxCommands.h"

#include "battle/entities/TrapEntity.h"
#include "battle/flow/BattleTips.h"
#include "battle/flow/CurrentLevel.h"
#include "battle/flow/Teardown.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "engine/core/Random.h"
#include "framework/commands/CommandChannel.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/util/ViewConst.h"
#include "shell/script/Util.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"

using namespace Engine;
using namespace LumoFramework;

void OpenBoxCopyPrepareCommand::Execute() {
    // Abandoning instead of releasing keeps the later steps of the entry from running.
    if (!InjectorFactory::Get<OpenBoxCopyManager>().CheckConfig()) {
        Abandon();
        return Post<BattleClearInGameDataSignal>();
    }
    Battle().HeroCount = 1;
    Release();
}

void OpenBoxCopyCreateEnemyCommand::Act() {
    using Manager = OpenBoxCopyManager;
    if (m_Manager.stage == RoundStage::unknown)
        m_Manager.EnterNewRound();
    // Called for its effect: the first call of a round reads the level's boxes and sets the
    // current level to 1.
    m_Manager.GetDatas();
    switch (m_Manager.stage) {
    case RoundStage::init: PlaceBatch(Manager::SmallBoxId, m_Manager.InitBoxNumber()); break;
    case RoundStage::byTimeBigBox: PlaceBatch(Manager::BigBoxId, m_Manager.BigBoxNumberOneTime()); break;
    case RoundStage::byTimeMiddleBox: PlaceBatch(Manager::MiddleBoxId, m_Manager.MiddleBoxNumberOneTime()); break;
    case RoundStage::byTimeSmallBox: PlaceBatch(Manager::SmallBoxId, m_Manager.SmallBoxNumberOneTime()); break;
    default: break;
    }
    CurrentLevel::StretchMap();
    // The batch is placed, so a repeated signal finds byTime and places nothing until a counter
    // sets a new stage.
    m_Manager.stage = RoundStage::byTime;
}

void OpenBoxCopyCreateEnemyCommand::PlaceBatch(int boxId, int number) {
    for (const OpenBoxCopyManager::Placement& box : m_Manager.TakeBoxes(boxId, number))
        PlaceBox(box);
}

void OpenBoxCopyCreateEnemyCommand::PlaceBox(OpenBoxCopyManager::Placement box) {
    const Vec3 point = m_Manager.GetOnePosition();
    const ActorBusinessData* actor = Tables::Row<ActorBusinessDataList>(box.id);
    if (!actor)
        return;
    const auto setUp = [&manager = m_Manager, &battle = Battle(), box](Transform* instance) {
        // Lowered even when no instance came, or the field would never count as empty. The floor
        // of 0 covers a ClearData that reset the count while boxes were still on their way.
        manager.boxesUnderWay = std::max(0, manager.boxesUnderWay - 1);
        // A box that arrives after the end of the battle goes straight back to its pool.
        if (instance && battle.IsBattleOver())
            Post<DespawnToPoolSignal>(instance);
        else if (instance)
            Entity::TakeOrAdd<TrapEntity>(*instance).Init(box.serialId, box.id, EntityType::Trap);
    };
    // Counted before the spawn is asked for: should setUp run at once, it takes 1 back to 0.
    // Counting afterwards would leave the total at 1 with nothing under way.
    ++m_Manager.boxesUnderWay;
    SpawnFromPool({.Name = ModelOf(*actor),
                   .Parent = GameNode::EnemyRoot(),
                   .Position = point,
                   .Rotation = FromEuler(Vec3(0, Random::Range(0, 180), 0))},
                  BattleVisit::Current(), setUp);
}

void OpenBoxCopyEnterCommand::Execute() {
    TakePause();
    BattleTips::Show(BattleTips::OpenBox);
    Wait(2, [this] {
        Battle().SetBattleFinish(false);
        GameLogic::BattleState = EBattleState::Fighting;
        // The pause ends before the timer signal goes out, so the count-down starts in a running
        // game.
        GiveBackPause();
        Post<TrialStartTimerSignal>();
        Release();
    });
}

void OpenBoxCopyFinishCommand::Execute() {
    Post<TrialStopTimeSignal>();
    InjectorFactory::Get<OpenBoxCopyManager>().stage = RoundStage::finish;
    BattleVisit::ShowUI(ViewConst::prefab_UIGameTipsTextDialog, {BattleTips::BattleOver});
    TakePause();
    ClearFieldSoon();
}

// Gives back the pause that Execute took. Boxes are spawned as traps, so their group is despawned
// here, ahead of the base class's own clearing.
void OpenBoxCopyFinishCommand::ClearField() {
    GiveBackPause();
    Teardown::AutoDespawnGroup(EntityType::Trap);
    ClearFieldCommand::ClearField();
}

void OpenBoxCopyClearInGameDataCommand::Execute() {
    Teardown::UnloadPools();
    InjectorFactory::Get<OpenBoxCopyManager>().ClearData();
    Util::ClearMemory();
    ReleaseAfter(1.2f);
}
