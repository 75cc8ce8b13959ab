/*
 * Closes a level whose enemies are gone and settles what follows. One command ends the fight,
 * marks the level as finished and opens the door, unless NPCs wait at the gate. The other pays out
 * the experience, spawns those NPCs and, after a chapter's last level or a special one, leads on
 * without the player using the door. Both read the gate record and the level from BattleManager,
 * so the payout must be done before the level changes.
 */
#include "battle/flow/LevelClearCommands.h"

#include "battle/entities/EntityManager.h"
#include "battle/entities/GateNpcs.h"
#include "battle/entities/HeroEntity.h"
#include "battle/flow/BattleTips.h"
#include "battle/flow/Outcome.h"
#include "battle/state/BattleCommandEvent.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/GuideSteps.h"
#include "battle/state/RunAnalytics.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameNode.h"
#include "battle/world/MapManager.h"
#include "framework/commands/CommandChannel.h"
#include "framework/ui/LanguageManager.h"
#include "framework/util/ViewConst.h"
#include "protocol/Stage.pb.h"
#include "tables/Tables.h"
#include "tables/lookups/MetaLookups.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// The `Global` row of the highest experience level.
constexpr int MaxExpLevelRow = 210;

// Also guards MakeNPC, which reads the record without a check of its own.
bool GateHasNpcs(const BattleManager& battle) {
    return battle.m_StageGateRecord && battle.m_StageGateRecord->npclist_size() > 0;
}

void EndLastLevel() {
    for (Entity* hero : InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Hero))
        hero->SetTailEffectActive(false);
    GameLogic::SetPause(true); // until the teardown
    Outcome::ChapterFinish();
}

} // namespace

void BattleClearEnemyCommand::Act() {
    GameLogic::BattleState = EBattleState::Over;
    if (Battle().CurrentStageType() == StageType::Normal)
        BattleVisit::ShowUI(ViewConst::prefab_UICommonTipsSmall, {LanguageManager::Get(BattleTips::Cleared)});
    // With NPCs at the gate the door isn't opened here.
    if (!GateHasNpcs(Battle()))
        OpenDoorSoon();
    Battle().SetLevelFinish(true);
    if (!GuideSteps::IsTutorialDone() && Battle().CurrentChapter() == StageIds::Tutorial)
        GuideTutorial();
    Events().Dispatch(BattleCommandEvent::ClearEnemy);
    RunAnalytics::LogMainlineLevelPass(RunAnalytics::Result::Won);
}

void BattleClearEnemyCommand::OpenDoorSoon() {
    // The level is noted now and compared half a second later: if 4 was cleared and 5 is current
    // by then, nothing opens.
    BattleVisit::Delay(0.5f, [&battle = Battle(), level = Battle().CurrentLevel()] {
        // After a special level the next one stands by now, and its door must stay shut.
        if (battle.CurrentLevel() == level)
            InjectorFactory::Get<MapManager>().SetGameDoor(/*close=*/false);
    });
}

void BattleClearEnemyCommand::GuideTutorial() {
    // Levels count from 0. One without a case records nothing here, and step 14 is recorded in
    // SetNextStep.
    switch (Battle().CurrentLevel()) {
    case 0: GuideSteps::Record(2); break;
    case 1: GuideSteps::Record(5); break;
    case 2:
        BattleTips::WriteOnGround(BattleTips::TeamJoined);
        GuideSteps::Record(7);
        break;
    case 3: GuideSteps::Record(9); break;
    }
}

void BattleAddExpCommand::Execute() {
    // The team may have fallen while the drops were collected: then no skill choice opens, and no level follows.
    if (Battle().IsBattleOver())
        return Release();
    if (LeadsOnByItself()) {
        InjectorFactory::Get<MapManager>().SetTeleportEnable(false); // or the level could be left twice
        // Tries again every 0.1 seconds from the top, so a team that falls in the meantime is
        // still noticed. Nothing has been paid out at this point, so the repeats can't pay twice.
        if (GameLogic::Paused() || Battle().IsReviveOnOffer())
            return Wait(0.1f, [this] { Execute(); });
    }
    // Has to come before SetNextStep, because the reward is looked up by the current level, which
    // leading on may change.
    AddExperience();
    if (GateHasNpcs(Battle()))
        MakeNPC();
    const StageData* stage = Battle().GetCurrentConfigData();
    if (stage && IsChapter(static_cast<StageType>(stage->Type)))
        SetNextStep(*stage);
    Release();
}

bool BattleAddExpCommand::LeadsOnByItself() const {
    const StageData* stage = Battle().GetCurrentConfigData();
    return stage && IsChapter(static_cast<StageType>(stage->Type)) &&
           (Battle().CurrentLevel() >= stage->MaxLevel || Battle().CurrentLevelType() == StageLevelType::eSpecialLevel);
}

void BattleAddExpCommand::AddExperience() {
    BattleManager& battle = Battle();
    const GlobalBusinessData* capRow = Tables::FindGlobal(MaxExpLevelRow);
    // A missing row gives a cap of 0, and then no experience is added.
    const int cap = capRow ? capRow->ValueInt : 0;
    const int oldLevel = battle.ExpLevel(), oldExperience = battle.CurExperience();
    if (oldLevel >= cap)
        return;

    const SceneLevelData* row =
        Tables::Get<WorldBusinesssData>().GetSceneLevel(battle.CurrentChapter(), battle.CurrentLevel());
    const HeroEntity* hero = GameNode::HeroEntityScript();
    // The hero's rate comes on top of the full amount. A rate of 0.25 and a row of 30 give 37.5,
    // which is rounded down to 37.
    const float factor = (hero ? hero->AttributeData.TotalBattleExpRate() : 0) + 1;
    const int gain = row ? static_cast<int>(std::floor(factor * row->Experience)) : 0;

    const auto& needs = Tables::Get<StageLevelUpDataList>();
    int experience = battle.CalculateExp(gain), level = oldLevel;
    // One gain may be worth several levels. At level 1 with 30 experience and needs of 10, 15 and
    // 20, the loop takes 10 and 15 and stops at level 3 with 5 left. At the cap the remainder is
    // kept but buys nothing.
    while (level < cap && experience >= needs.GetNeedExp(level))
        experience -= needs.GetNeedExp(level++);
    battle.SetCurExperience(experience);
    battle.SetExpLevel(level);
    // One pick is owed for each level gained, on top of those still open: 1 owed and a rise from 3
    // to 5 make 3.
    battle.SetSkillPicksOwed(battle.SkillPicksOwed() + level - oldLevel);
    // The new values are already stored, so the signal carries the old ones for listeners that
    // need the difference.
    Post<PlayerAddExpSignal>(oldLevel, oldExperience);
}

void BattleAddExpCommand::MakeNPC() {
    std::vector<int> npcIds;
    for (const auto& npc : Battle().m_StageGateRecord->npclist())
        npcIds.push_back(npc.npcid());
    GateNpcs npcs;
    npcs.Gather(npcIds);
    npcs.Spawn();
}

void BattleAddExpCommand::SetNextStep(const StageData& stage) {
    const int level = Battle().CurrentLevel();
    // Tested first, so that a last level which is also a special one ends the chapter and doesn't
    // lead on.
    if (level >= stage.MaxLevel) {
        // The battle is ended at once, and the finish follows after half a second. The result of
        // EndBattle is kept, so that the win stays due in between.
        Battle().IsWinDue = Battle().EndBattle(); // whatever hits the team from here on
        BattleVisit::Delay(0.5f, &EndLastLevel);
    } else if (Battle().CurrentLevelType() == StageLevelType::eSpecialLevel) {
        GameLogic::SetPause(true); // until the next level's scan, as behind a door
        Outcome::GotoNextLevel();
    }
    // Uses the level noted at the top, because leading on may have changed the current one.
    if (stage.ID == StageIds::Tutorial && level == StageIds::TutorialBossLevel)
        GuideSteps::Record(14);
}
