/*
 * Brings a level from its opening to the fight through two commands. BattleStartCommond shows
 * guides and one-time tips, resets the level's statistics and starts the count-down where the mode
 * has one. EnterGameOptionCommond holds a pause while dialogs and the skill choice are open, then
 * announces the new level and gives the pause back. Both may finish in a callback long after
 * Execute has returned, so every path has to reach Release, and in the second command
 * GiveBackPause before it. BattleState turns to Fighting in the first command, except in a talent
 * chapter, where the second sets it.
 */
#include "battle/flow/StartCommands.h"

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/flow/BattleTips.h"
#include "battle/flow/CurrentLevel.h"
#include "battle/flow/GameBattle.h"
#include "battle/state/BattleCommandEvent.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/GuideSteps.h"
#include "battle/state/RunAnalytics.h"
#include "battle/world/BattleTopBar.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "battle/world/MapManager.h"
#include "framework/commands/CommandChannel.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/sound/SoundSignals.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/CameraFollow.h"
#include "presentation/field/VariableJoystick.h"
#include "shell/game/LevelConst.h"
#include "tables/Tables.h"
#include "tables/lookups/MetaLookups.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

// The tutorial's buffs: one fills the energy, the other protects the hero while an ally fights.
constexpr int EnergyBuff = 101;
constexpr int ImmunityBuff = 103;

/// By then a skill that acts at once has done so, also through a time line and a buff.
constexpr float SecondsForSkillsToAct = 0.1f;

// The `Global` rows of what a special level's barriers leave behind, as shares of 1.
constexpr int DropSkillRow = 226;
constexpr int DropEnemyRow = 227;

/// A page of explanation that one level shows, once in the life of an install.
struct FirstTimeTip {
    int Chapter;
    int Level;
    const char* ShownKey;
    const char* Picture;
    int LanguageId;
};
constexpr FirstTimeTip FirstTimeTips[] = {
    {LevelConst::NewbieChapter_Rune_ID, LevelConst::NewbieLevel_Rune, PrefsConst::Newbie_Rune_Tips, "Guide_Rune",
     170001},
    {LevelConst::NewbieChapter_NPC_ID, LevelConst::NewbieLevel_NPC, PrefsConst::Newbie_NPC_Tips, "Guide_NPC", 170002},
    {LevelConst::NewbieChapter_Trap_ID, LevelConst::NewbieLevel_Trap, PrefsConst::Newbie_Trap_Tips, "Guide_Trap",
     170003},
};

/// The player only watches, while the camera shows an ally at work.
void HandOverToAlly() {
    if (VariableJoystick* joystick = GameNode::JoyStick()) {
        // The release is called by hand before the joystick is switched off, so a finger still on
        // it counts as lifted.
        joystick->OnPointerUp();
        joystick->GetObject().SetActive(false);
    }
    UIManager::CloseUI(ViewConst::prefab_UIGameSkill, /*recoveryLast=*/true);
    const auto& allies = InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::SubHero);
    // Without an ally the camera stays where it is, but the hero is still protected.
    if (CameraFollow* camera = GameNode::GetCameraFollow(); camera && !allies.empty())
        camera->GuideCameraZoomIn(&allies.front()->GetTransform());
    GameBattle::BuffMainHero(ImmunityBuff);
}

void StartCountDown() {
    if (GameNode::GameTop)
        GameNode::GameTop->StartTopTimer();
}

} // namespace

void BattleStartCommond::Execute() {
    LoggerHelper::Log("BattleStartCommond start");
    const StageData* stage = Battle().GetCurrentConfigData();
    if (stage && stage->WorldId == 1 && stage->ID == LevelConst::NewbieChapter_Rune_ID)
        GuideSteps::Record(26);
    InjectorFactory::Get<MapManager>().SetTeleportEnable(true);
    if (!GuideSteps::IsTutorialDone() && Battle().CurrentChapter() == StageIds::Tutorial)
        GuideTutorial();
    ShowFirstTimeTip();

    Battle().CurLevelStartTime = Time::GameTime();
    Battle().BeginBattleHp = Battle().HerosCurHealth();
    Battle().ClearLevelBattleData();

    // An up-shoot stage finishes on its own, possibly only after its guide has closed, so it must
    // not reach the Finish below.
    if (Battle().CurrentStageType() == StageType::DungeonJeDiShoots)
        return StartUpShoot();
    const StageLevelType levelType = Battle().CurrentLevelType();
    if (levelType == StageLevelType::eFirstLevel || levelType == StageLevelType::eNPCLevel)
        RunAnalytics::LogMainlineLevelPass(RunAnalytics::Result::Won); // there is no fight to wait for
    else if (levelType == StageLevelType::eSpecialLevel && !Battle().LevelFinish())
        StartSpecialLevel();
    Finish();
}

void BattleStartCommond::GuideTutorial() {
    const int level = Battle().CurrentLevel();
    // This level returns early because the code below closes the very guide that it opens.
    if (level == LevelConst::NewbieLevel_Move) {
        BattleVisit::ShowUI(ViewConst::prefab_Guide_Variable_Joystick, {}, {}, {}, UIOpenType::Replace);
        GuideSteps::Record(1);
        return;
    }
    // Reached on every other tutorial level, so the joystick guide does not outlive the level that
    // it belongs to.
    UIManager::CloseUI(ViewConst::prefab_Guide_Variable_Joystick, /*recoveryLast=*/true);
    if (level == LevelConst::NewbieLevel_AutoSkill) {
        GuideSteps::Record(3);
        BattleVisit::ShowUI(ViewConst::prefab_UIGameSkill);
        GameBattle::BuffMainHero(EnergyBuff);
    } else if (level == LevelConst::NewbieLevel_Team) {
        GuideSteps::Record(6);
        HandOverToAlly();
    } else if (level == 3) {
        GuideSteps::Record(8);
    }
}

void BattleStartCommond::ShowFirstTimeTip() {
    for (const FirstTimeTip& tip : FirstTimeTips) {
        // Chapter and level must both match, and the key must still be unset. There is no break
        // after a match, so two rows for the same level would both be shown.
        if (tip.Chapter != Battle().CurrentChapter() || tip.Level != Battle().CurrentLevel() ||
            UPlayerPrefs::GetBool(tip.ShownKey))
            continue;
        BattleVisit::ShowUI(ViewConst::prefab_UIInGameGuide, {1, tip.Picture, tip.LanguageId});
        // Stored as soon as the page has been requested, not when it is closed, so leaving the
        // game while reading does not bring it back.
        UPlayerPrefs::SetBool(tip.ShownKey, true);
    }
}

// Makes the timer first, as both ways on need it. With the guide, Finish waits for the guide to
// close; if the guide could not be shown, the level starts as if it had been seen, so the command
// is still released.
void BattleStartCommond::StartUpShoot() {
    Battle().MakeGameTimer();
    const auto startUnguided = [this] {
        BattleTips::Show(BattleTips::UpShoot);
        StartCountDown();
        Finish();
    };
    // Any stored value but 0 skips the guide.
    if (UPlayerPrefs::GetInt(PrefsConst::UpShootGuide) != 0)
        return startUnguided();

    // The guide shows the tip and starts the count-down when it closes.
    ShowThen(ViewConst::prefab_UIInGameUpShootGuide, {}, InThisRun([this, startUnguided](UIBase* guide) {
                 if (guide)
                     guide->AddCloseCallback(InThisRun([this] { Finish(); }));
                 else
                     startUnguided();
             }));
}

void BattleStartCommond::StartSpecialLevel() {
    if (GameNode::GameTop)
        GameNode::GameTop->ShowSpecialTimeTop(BattleVisit::Bind(&OnSpecialTimeOut));
    BattleTips::Show(BattleTips::SpecialLevelStart);
    StartCountDown();
    // The rows hold shares of 1 and the rates are percentages, so 0.25 becomes 25. A missing row
    // leaves the rate as it was.
    if (const GlobalBusinessData* row = Tables::FindGlobal(DropSkillRow))
        Battle().DropRLSkillRate = row->ValueFloat * 100;
    if (const GlobalBusinessData* row = Tables::FindGlobal(DropEnemyRow))
        Battle().DropEnemyRate = row->ValueFloat * 100;
}

void BattleStartCommond::OnSpecialTimeOut() {
    auto& battle = Battle();
    // If EndLevel refuses, the level has been ended some other way, and neither the tip nor the
    // signal may follow.
    if (!battle.EndLevel()) // which also hides the count-down
        return;
    BattleTips::Show(BattleTips::SpecialLevelEnd);
    // The battle may end during this second, so that is checked again before the clear is posted.
    // The signal is posted directly, since ClearLevel would call EndLevel a second time.
    BattleVisit::Delay(1, [&battle] {
        if (!battle.IsBattleOver())
            Post<BattleClearEnemySignal>();
    });
}

void BattleStartCommond::Finish() {
    // A talent chapter is left out because IntroduceTalentChapter sets the state itself.
    if (Battle().CurrentStageType() != StageType::TalentChapter)
        GameLogic::BattleState = EBattleState::Fighting;
    Release();
}

// Takes the pause before anything is shown; the ways below all lead to Finish, which gives it
// back. The skill choice is offered only above the last level it was made on: with 4 stored, level
// 5 asks, and once 5 is stored it does not ask again.
void EnterGameOptionCommond::Execute() {
    TakePause();
    if (Battle().CurrentStageType() == StageType::TalentChapter)
        IntroduceTalentChapter();
    else if (Battle().CurrentLevelType() == StageLevelType::eSkillSelectXperimentLevel &&
             Battle().CurrentLevel() > Battle().SkillChoiceLevel())
        SelectSkill();
    else
        Finish();
}

void EnterGameOptionCommond::IntroduceTalentChapter() {
    GameLogic::BattleState = EBattleState::Fighting;
    Battle().MakeGameTimer();
    // Each step starts from the callback of the one before: the boss dialog, a short gap, the hint
    // about skills, then the choice itself. SelectSkill leads on to Finish.
    ShowAndWait(ViewConst::prefab_UIGameTipsDialog, {BattleTips::TalentBoss}, [this] {
        Wait(0.1f, [this] {
            ShowAndWait(ViewConst::prefab_UIGameTipsDialog, {BattleTips::ChooseSkill}, [this] { SelectSkill(); });
        });
    });
}

void EnterGameOptionCommond::SelectSkill() {
    ShowAndWait(ViewConst::prefab_UIInGameTrialSkillSelect, {CurrentLevel::SkillPoolStore()}, [this] {
        // Stored before Finish, so entering the same level again goes straight on.
        Battle().SetSkillChoiceLevel(Battle().CurrentLevel());
        Finish();
    });
}

void EnterGameOptionCommond::Finish() {
    Events().Dispatch(BattleCommandEvent::EnterNewLevel);
    // The flag outlasts the dispatch above by a moment, so that skills set off by the new level
    // can still see that the team was restored.
    if (Battle().IsTeamRestored)
        BattleVisit::Delay(
            SecondsForSkillsToAct, [&battle = Battle()] { battle.IsTeamRestored = false; }, TIME::DELTA_TIME);
    Battle().SetBattleFinish(false);
    if (Battle().CurrentLevelType() == StageLevelType::eBossLevel) {
        // The talent boss keeps the game paused for two more seconds, and the trial timer starts
        // only after the pause is given back. The return keeps the close-up and the second release
        // below from running as well.
        if (Battle().CurrentStageType() == StageType::TalentChapter)
            return Wait(2, [this] {
                GiveBackPause();
                Post<TrialStartTimerSignal>();
                Release();
            });
        // Nothing waits for the close-up: the pause is given back and the command released right
        // after it is requested.
        ShowBossCloseUp();
    }
    GiveBackPause();
    Release();
}

void EnterGameOptionCommond::ShowBossCloseUp() {
    const bool isSmall = Battle().CurrentStageType() == StageType::DungeonJeDiShoots;
    const bool keepsMusic = Battle().CurrentChapter() == StageIds::Tutorial;
    // The level data is captured at the request, so the music belongs to this boss even if the
    // current level has changed by the time the dialog is up. If the dialog does not open, the
    // music stays.
    ShowThen(isSmall ? ViewConst::prefab_UIBossCloseUpSmallDialog : ViewConst::prefab_UIBossCloseUpDialog, {},
             [keepsMusic, level = Battle().SceneLevelData](UIBase* closeUp) {
                 if (closeUp && !keepsMusic)
                     Post<ChangeBGMSignal>("ogg_" + level->BossBgm);
             });
}
