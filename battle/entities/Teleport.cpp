#include "battle/entities/Teleport.h"

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/flow/Outcome.h"
#include "battle/state/BattleManager.h"
#include "battle/state/GuideSteps.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "framework/core/InjectorFactory.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// A hero this near in front of the door has arrived.
constexpr float ArrivalDistance = 0.05f;
constexpr int TutorialExitStep = 14;

} // namespace

void Teleport::OnFrame(float /*deltaTime*/) {
    // The next level would sweep away the dialog that has paused the game.
    if (!Enable || Time::FrameCount() % 10 != 0 || GameLogic::Paused())
        return;
    const Transform* hero = GameNode::MainHero();
    if (!hero || GetTransform().Position().z - hero->Position().z > ArrivalDistance)
        return;
    Enable = false;
    if (!Battle().LevelFinish() || Battle().IsBattleOver())
        return;
    for (Entity* tank : InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Hero))
        tank->SetTailEffectActive(false);
    GameLogic::SetPause(true); // until the next level's scan, or the teardown
    SetNextStep();
}

void Teleport::SetNextStep() {
    BattleManager& battle = Battle();
    const StageData* stage = battle.GetCurrentConfigData();
    if (stage && battle.CurrentLevel() < stage->MaxLevel)
        Outcome::GotoNextLevel();
    else if (battle.EndBattle())
        Outcome::ChapterFinish();
    if (battle.CurrentChapter() == StageIds::Tutorial && battle.CurrentLevel() == StageIds::TutorialBossLevel)
        GuideSteps::Record(TutorialExitStep);
}

void Teleport::Describe(TypeBuilder<Teleport>& type) {
    type.Base<View>().Field("Enable", &Teleport::Enable);
}
