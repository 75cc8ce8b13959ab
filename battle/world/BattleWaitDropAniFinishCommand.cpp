/*
 * Starts the collection of the pickups and releases the command after two events: the end of
 * `Execute` itself and the callback of the collection. Both go through `ReleaseCommand`, which
 * counts them down, so their order doesn't matter.
 */
#include "battle/world/BattleWaitDropAniFinishCommand.h"

#include "battle/state/BattleManager.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameDropItemManager.h"
#include "battle/world/GameNode.h"
#include "battle/world/QMChapterData.h"
#include "battle/world/Quiltmap.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/util/ViewConst.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

void PointToTheExit() {
    const Quiltmap* map = GameNode::QmCreator();
    QMCLevelData* level = map ? map->levelData() : nullptr;
    if (level && GameNode::PlayerBronPos)
        SpawnFromPool({.Name = ViewConst::prefab_Guide_BeginnerTips_Arrow,
                       .Parent = &level->GetLevelLayer().GetTransform(),
                       .Position = GameNode::PlayerBronPos->Position()},
                      BattleVisit::Current(), [](Transform&) {});
}

} // namespace

void BattleWaitDropAniFinishCommand::Execute() {
    // Set before the call below, because without pickups the callback runs at once: 2 becomes 1
    // there, and the last line of `Execute` makes it 0. A count of 1 would release the command
    // before the tutorial step.
    AllFinishCount = 2;
    InjectorFactory::Get<GameDropItemManager>().LevelEnemyClear(
        BattleVisit::Bind(Owning([this] { ReleaseCommand(); })));
    if (Battle().CurrentChapter() == StageIds::Tutorial)
        PointToTheExit();
    ReleaseCommand();
}

void BattleWaitDropAniFinishCommand::ReleaseCommand() {
    if (--AllFinishCount == 0)
        Release();
}
