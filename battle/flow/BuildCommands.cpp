/*
 * Puts a level up in small steps: cover the scene, count the level on, read the team, open the
 * controls, start the run's skills and records, and uncover. Most steps do their work at once in
 * Act, while the cover and the joystick override Execute and release later, so that the sequence
 * waits for them. They hand their results on through BattleManager, such as the HeroCount by which
 * BattleCreateHeroCommand limits its spawns.
 */
#include "battle/flow/BuildCommands.h"

#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/state/BattleManager.h"
#include "battle/state/RunAnalytics.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "combat/roguelike/SkillManager.h"
#include "combat/roguelike/SkillSignals.h"
#include "engine/ui/RectTransform.h"
#include "framework/commands/CommandChannel.h"
#include "framework/sound/SoundSignals.h"
#include "framework/util/ViewConst.h"
#include "shell/script/Util.h"
#include "shell/session/PlayerData.h"
#include "shell/session/SessionSupport.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

// The cover may be missing from the scene, and then both calls do nothing.
void ShowCover(bool show) {
    if (Transform* cover = GameNode::GetUILoadingDialog())
        cover->GetObject().SetActive(show);
}

} // namespace

void BattleSceneCloseCommand::Execute() {
    ShowCover(true);
    UIManager::ClearPopUI();
    ReleaseAfter(0.02f);
}

void BattleEneterNextLevelCommand::Act() {
    LoggerHelper::Log("BattleEneterNextLevelCommand");
    BattleManager& battle = Battle();
    // Progress moves only in the chapter that is being unlocked, and never backwards. With level 3
    // unlocked, leaving level 4 stores 4, while replaying level 2 changes nothing. It has to be
    // stored before the count goes up, or the level just entered would count as reached.
    if (battle.CurrentChapter() == battle.UnlockChapter() && battle.CurrentLevel() >= battle.UnlockLevel())
        battle.SetUnlockLevel(battle.CurrentLevel());
    battle.SetCurrentLevel(battle.CurrentLevel() + 1);
    battle.SetWaitingNpcs({});
    // Comes after the count, so that the current level is already the new one.
    RunAnalytics::LogMainlineLevelEnter();
}

void BattleGetTankTeamDataCommand::Act() {
    PlayerData& player = Session::Player();
    const StageType type = Battle().CurrentStageType();
    // A stage of another type reads nothing here and plays with the tanks that PlayerData already
    // holds. HeroCount is taken afterwards, because the reading may change the size of the team.
    if (IsDungeon(type))
        player.GetDungeonTankTeamData();
    else if (IsChapter(type) || type == StageType::TalentChapter)
        player.GetTankTeamData();
    // The open-box copy is played with the main tank alone.
    Battle().HeroCount = type == StageType::DungeonOpenBox ? 1 : static_cast<int>(player.TankDatas.size());
}

void BattleCreateJoyStickCommand::Execute() {
    GameLogic::SetResolutionSize();
    Spawn(ViewConst::prefab_Variable_Joystick, UIManager::MainLayerParent(), Vec3(0),
          {this, &BattleCreateJoyStickCommand::OnJoystick});
}

void BattleCreateJoyStickCommand::OnJoystick(Transform* joystick) {
    // A joystick that didn't load doesn't hold the sequence up: the top bar is opened all the
    // same, and its callback releases the step.
    if (joystick) {
        joystick->SetAsLastSibling();
        if (RectTransform* rect = RectTransform::Of(joystick))
            rect->Stretch();
        joystick->SetLocalScale(Vec3(1));
    }
    const bool isTalent = Battle().CurrentStageType() == StageType::TalentChapter;
    ShowThen(isTalent ? ViewConst::prefab_UITalentGameTop : ViewConst::prefab_UIGameTop, {},
             InThisRun([this](UIBase*) { Release(); }));
}

void BattleInitSkillCommand::Act() {
    Post<InitSkillSignal>();
    InjectorFactory::Get<SkillManager>().InitLocalLearnedSkill();
    // A run that already has a mark keeps it. Otherwise the account and the time make one: account
    // 42 at a time of 5000 gives "42a5".
    if (Battle().StageMark().empty())
        Battle().SetStageMark(fmt::format("{0}a{1}", Session::Player().AccountID, Util::GetTime() / 1000));
    Battle().CurWordStartTime = Time::GameTime();

    const StageType type = Battle().CurrentStageType();
    if (IsDungeon(type)) {
        RunAnalytics::LogStageEnter();
    } else if (IsChapter(type)) {
        RunAnalytics::LogMainlineEnter();
        RunAnalytics::LogMainlineLevelEnter();
    }
    // A stage without a row or a Bgm posts nothing, so the music stays as it was.
    if (const StageData* stage = Battle().GetCurrentConfigData(); stage && !stage->Bgm.empty())
        Post<PlayBGMSignal>("ogg_" + stage->Bgm);
}

void BattleSceneOpenCommand::Act() {
    LoggerHelper::Log("cmd:BattleSceneOpenCommand start");
    ShowCover(false);
}

void BattleSetHeroPositionCommand::Act() {
    LoggerHelper::Log("cmd:BattleSetHeroPositionCommand");
    // The group holds plain entities, and those that aren't a HeroEntity are passed over.
    for (Entity* entity : InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Hero))
        if (auto* hero = dynamic_cast<HeroEntity*>(entity))
            hero->ResetPos();
}

void BattleShowGameSkillCommand::Act() {
    if (Battle().CurrentChapter() != StageIds::Tutorial) {
        LoggerHelper::Log("Show game skill ui");
        BattleVisit::ShowUI(ViewConst::prefab_UIGameSkill);
    }
}
