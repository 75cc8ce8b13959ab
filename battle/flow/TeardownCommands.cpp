/*
 * Takes a battle apart and leads the player back to the home screen, in commands that share the
 * Battle() state and the Teardown steps. BattleFinishCommand empties scene and screen, while
 * BattleClearAssetCommand does a smaller round between levels and leaves the heroes' root alone.
 * BattleEnterHomeOptionCommand turns the finished stage's type into a home page and queues panels
 * to open there. It reads the stage and TestTankID from Battle(), so both must still be set when
 * it runs.
 */
#include "battle/flow/TeardownCommands.h"

#include "battle/entities/EntityManager.h"
#include "battle/flow/BattleFlow.h"
#include "battle/flow/Teardown.h"
#include "battle/modes/HookManager.h"
#include "battle/modes/OpenBoxCopyManager.h"
#include "battle/state/BattleManager.h"
#include "battle/state/ReviveHistory.h"
#include "battle/world/GameDropItemManager.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "combat/bullets/BulletManager.h"
#include "combat/roguelike/SkillSignals.h"
#include "framework/commands/CommandChannel.h"
#include "framework/sound/SoundSignals.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/VariableJoystick.h"
#include "shell/script/LuaManager.h"
#include "shell/script/Util.h"
#include "shell/session/GameClient.h"
#include "shell/session/GameMessages.h"
#include "tables/Tables.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

// The pages of the home screen.
constexpr int TanksPage = 1;
constexpr int ChapterPage = 2;
constexpr int ModesPage = 4;

// The tanks that the two offers on the chapter page let the player try.
constexpr int FirstPayTank = 1011;
constexpr int PackageTank = 1007;

void ShowHome() {
    UIManager::ShowUI(ViewConst::prefab_UIHome, UIOpenType::Replace);
}

void ShowHomeAt(int page) {
    UIManager::AutoSwitchPage = page;
    ShowHome();
}

void RequestStars(StageType type) {
    Protocol::DungeonStarListRequest request;
    request.set_dungeontype(static_cast<int>(type));
    if (GameClient::SendDungeonListMessage)
        GameClient::SendDungeonListMessage->SendMessage(request);
}

/// The stage that the scripts have unlocked last, if that has opened a world.
const StageData* StageOfNewWorld() {
    const auto* scripts = InjectorFactory::Find<LuaManager>();
    // Missing scripts, a missing model and an unset flag count alike as no new world. The row
    // lookup can come back null as well, so callers must test the result.
    const ScriptTablePtr player = scripts ? scripts->GetLuaModelTable("PlayerModel") : nullptr;
    if (!player || !player->Get<std::optional<bool>>("IsUnlockNewWorld").value_or(false))
        return nullptr;
    return Tables::Get<StageWorldData>().GetStageData(Util::Int(player->Get("mainStageId")));
}

} // namespace

void BattleClearInGameDataCommand::Act() {
    BattleFlow::Leave();
    // That has also ended an idle stay, or the entry into one, which nothing else would now take down.
    if (auto& idle = InjectorFactory::Get<HookManager>(); idle.hooking)
        idle.Unload();
    GameLogic::BattleState = EBattleState::Over;
    // The revives, the skills, the drops and the box copy keep state outside Battle(), so clearing
    // that alone would carry them into the next run.
    ReviveHistory::ChapterFinish();
    Battle().Clear();
    Post<RecycleSkillAllSignal>();
    InjectorFactory::Get<GameDropItemManager>().StageFinish();
    InjectorFactory::Get<OpenBoxCopyManager>().ClearData();
}

void BattleFinishCommand::Act() {
    Post<StopBGMSignal>();
    Teardown::RemoveLevelLayer();
    Teardown::RemoveMap();
    Teardown::RemoveFighters();
    if (const VariableJoystick* joystick = GameNode::JoyStick())
        Post<DespawnToPoolSignal>(&joystick->GetTransform());
    // This follows the fighters' removal and picks up what still hangs under the two roots.
    Teardown::EmptyRoots();
    Teardown::ResumeTime();

    for (const char* panel :
         {ViewConst::prefab_UIInGameGuide, ViewConst::prefab_UIInGameUpShootGuide,
          ViewConst::prefab_Guide_Variable_Joystick, ViewConst::prefab_UIBattleBottom, ViewConst::prefab_UIBattleTop,
          ViewConst::prefab_UIGameTop, ViewConst::prefab_UITalentGameTop, ViewConst::prefab_UIGameSkill})
        UIManager::CloseUI(panel, /*recoveryLast=*/true);
    UIManager::ClearPopUI();
    Teardown::ForgetMainHero();
}

void BattleEnterHomeOptionCommand::Act() {
    const StageData* stage = Battle().GetCurrentConfigData();
    if (!stage)
        return;

    const auto type = static_cast<StageType>(stage->Type);
    // The panels are queued before the home screen is shown, and a type that matches no branch
    // opens nothing.
    if (type == StageType::Normal) {
        QueueChapterPanel(*stage);
        ShowHomeAt(ChapterPage);
    } else if (type == StageType::Guide) {
        ShowHomeAt(ChapterPage);
    } else if (IsDungeon(type)) {
        ShowHomeAt(ModesPage);
        RequestStars(type);
    } else if (type == StageType::TalentChapter) {
        ShowHomeAt(ModesPage);
        UIManager::ShowUI(ViewConst::prefab_UIDungeonTianFu, UIOpenType::Replace);
    } else if (type == StageType::DemoPlay) {
        QueueTestDrivePanel();
        // The id is reset after the queueing has read it. ShowHome takes no page here, because
        // QueueTestDrivePanel has set or kept AutoSwitchPage itself.
        Battle().TestTankID = -1;
        ShowHome();
    }
}

// Here and below, a script's error must not keep the player under the cover.
void BattleEnterHomeOptionCommand::QueueChapterPanel(const StageData& played) {
    // Stays null when the script call fails, which leads to the chapter map. Having played world 3
    // with world 4 unlocked queues the world pass with 3 and 4; replaying world 4 then queues the
    // chapter map of 4.
    const StageData* unlocked = nullptr;
    LoggerHelper::Guard([&] { unlocked = StageOfNewWorld(); });
    if (unlocked && played.WorldId < unlocked->WorldId)
        UIManager::AddAutoOpenPanel(ViewConst::prefab_UIWorldPass, {played.WorldId, unlocked->WorldId});
    else
        UIManager::AddAutoOpenPanel(ViewConst::prefab_UIChapterMap, {played.WorldId});
}

void BattleEnterHomeOptionCommand::QueueTestDrivePanel() {
    const int tankId = Battle().TestTankID;
    // An offer comes up only for its own tank and while AutoSwitchPage is still the chapter page.
    // Tank 1011 with page 2 gets the first-pay package; the same tank with page 1 gets its
    // equipment panel on the tanks page.
    if ((tankId != FirstPayTank && tankId != PackageTank) || UIManager::AutoSwitchPage != ChapterPage) {
        UIManager::AutoSwitchPage = TanksPage;
        return UIManager::AddAutoOpenPanel(ViewConst::prefab_UITankEquipment, {tankId, false});
    }
    if (const auto* scripts = InjectorFactory::Find<LuaManager>())
        LoggerHelper::Guard([&] { scripts->CallFunction("AutoPopManager.CheckAutoPopPanel"); });
    UIManager::AddAutoOpenPanel(tankId == FirstPayTank ? ViewConst::prefab_UIFirstPayPackage
                                                       : ViewConst::prefab_UITankPackage);
}

void BattleUnloadAssetCommand::Act() {
    Teardown::UnloadPathObject();
    Teardown::UnloadPools();
    // Memory is cleared last, once the path object and the pools have let go of what they held.
    Util::ClearMemory();
}

void BattleClearAssetCommand::Act() {
    LoggerHelper::Log("cmd:BattleClearAssetCommand");
    Teardown::RemoveLevelLayer();
    // Chapter and level must already be those of the new level, since the row found here is
    // compared with the map that still stands.
    const SceneLevelData* level =
        Tables::Get<WorldBusinesssData>().GetSceneLevel(Battle().CurrentChapter(), Battle().CurrentLevel());
    Battle().SceneLevelData = level;
    if (!level || level->MapResource != Battle().m_CurMapResName)
        Teardown::RemoveMap();
    InjectorFactory::Get<BulletManager>().OnEnterNextLevel();
    InjectorFactory::Get<EntityManager>().OnEnterNextLevel();
    Teardown::DespawnChildren(GameNode::EnemyRoot());
}
