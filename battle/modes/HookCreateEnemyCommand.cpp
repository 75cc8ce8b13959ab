/*
 * Brings one wave of idle enemies onto the field. Walk goes round the chapter's monster list from
 * where the last wave stopped, shows a warning for each accepted monster and schedules its birth.
 * CreateEnemy and SetUpEnemy run later, from the tween and from the pool, when the mode may have
 * ended; being static, they ask HookManager afresh and don't touch the command, which has been
 * released by then. The place in the list and the elite and boss flags live in HookManager and
 * carry over between waves.
 */
#include "battle/modes/HookCreateEnemyCommand.h"

#include "battle/entities/EnemyCommands.h"
#include "battle/entities/EntityManager.h"
#include "battle/modes/HookEntities.h"
#include "battle/state/BattleManager.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameNode.h"
#include "combat/attributes/AttributeConst.h"
#include "combat/effects/AutoDespawnView.h"
#include "engine/tween/Tween.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/util/ViewConst.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// So that a wave ends, even when no monster may appear.
constexpr int MaxLooks = 99;
/// Seconds from the warning to the enemy.
constexpr float BirthDelay = 1.2f;

} // namespace

void HookCreateEnemyCommand::Act() {
    if (m_Manager.count >= m_Manager.StopNumber() || m_Manager.hasBoss)
        return;
    if (m_Manager.GetDatas().empty()) {
        LoggerHelper::ErrorFormat("Chapter {0} has no Monster rows for the idle mode", Battle().CurrentChapter());
        return;
    }
    Walk(m_Manager.GetDatas());
    m_Manager.CheckNextWaveMessage();
}

void HookCreateEnemyCommand::Walk(const std::vector<const MonsterBusinessData*>& monsters) {
    HookManager& manager = m_Manager;
    // lastNode has to be a valid index into this list. After a boss the walk starts over from the
    // first monster.
    const bool afterBoss =
        manager.lastNode && IsBoss(Tables::Get<ActorBusinessDataList>().Get(monsters[*manager.lastNode]->ActorId));
    std::size_t next = afterBoss ? 0 : manager.currentNode.value_or(0);
    const std::vector<Vec3> points = manager.GetRandomEnemyPositions(manager.RefreshNumber());
    const Tween births = Tween::Sequence();

    std::size_t accepted = 0;
    for (int looks = 0; looks < MaxLooks && accepted < points.size() && !manager.hasBoss; ++looks) {
        if (!manager.hooking)
            Log::Error("挂机停止了1 False"); // "the idle mode has stopped"
        // With five monsters, a next of 5 wraps to 0. If the last boss stood at 4, a next of 4 is
        // moved on to 0, so that boss isn't repeated; a list of one has nowhere to move and keeps
        // its monster.
        std::size_t node = next % monsters.size();
        if (node == manager.lastBossNode)
            node = (node + 1) % monsters.size();
        manager.lastNode = node;
        next = node + 1;

        const ActorBusinessData* actor = Tables::Row<ActorBusinessDataList>(monsters[node]->ActorId);
        if (!actor || !MayAppear(*actor))
            continue;
        // A rejected monster costs a look but no place.
        const Vec3 point = points[accepted++];
        // Counted at the warning, so enemies not yet born already weigh against the stop number.
        ++manager.count;
        ShowWarning(point);
        // The delay runs from the start of the sequence, so the whole wave is due together. The
        // row is kept by pointer and must outlive the delay.
        births.InsertCallback(BirthDelay, BattleVisit::Bind([actor, point] { CreateEnemy(*actor, point); }));
        if (actor->ActorType == AttributeConst::EliteNpc) {
            manager.lastEliteNode = node;
            manager.hasElite = true;
        } else if (IsBoss(actor)) {
            manager.lastBossNode = node;
            manager.hasBoss = true;
        }
    }
    // next can equal the list's size: after node 4 of five it is 5, and the following wave begins
    // at the first monster.
    manager.currentNode = next < monsters.size() ? HookManager::Node(next) : std::nullopt;
}

bool HookCreateEnemyCommand::MayAppear(const ActorBusinessData& actor) const {
    // While an elite is flagged, neither another elite nor a boss may appear.
    const bool isStrong = actor.ActorType == AttributeConst::EliteNpc || IsBoss(&actor);
    return actor.HangUpActor == 1 && !(isStrong && m_Manager.hasElite);
}

void HookCreateEnemyCommand::ShowWarning(Vec3 point) {
    const auto place = [point](Transform& warning) {
        warning.SetPosition(point);
        AutoDespawnView::Attach(warning, 20);
    };
    SpawnFromPool({.Name = ViewConst::prefab_Effect_Common_WarningRange_015, .Parent = m_Manager.EffectRoot()},
                  BattleVisit::Current(), place);
}

void HookCreateEnemyCommand::CreateEnemy(const ActorBusinessData& actor, Vec3 point) {
    auto& manager = InjectorFactory::Get<HookManager>();
    // The stay may have ended or changed chapter during the delay.
    if (!manager.hooking || !EnemyPlacingCommand::FindMonster(manager.CurrentChapter(), actor.ID))
        return;
    const auto onArrival = [&actor, visit = BattleVisit::Current()](Transform* instance) {
        if (!instance)
            return;
        // Once the mode is unloaded, the field may be that of another stay, or of a battle.
        if (!visit && !InjectorFactory::Get<HookManager>().isClearPending)
            return Post<DespawnToPoolSignal>(instance);
        SetUpEnemy(*instance, actor);
    };
    SpawnFromPool({.Name = ModelOf(actor), .Parent = GameNode::EnemyRoot(), .Position = point}, onArrival);
}

void HookCreateEnemyCommand::SetUpEnemy(Transform& instance, const ActorBusinessData& actor) {
    auto& manager = InjectorFactory::Get<HookManager>();
    // This only logs. The enemy is still set up, and the check at the end withdraws it.
    if (!manager.hooking)
        Log::Error("挂机停止了 False"); // "the idle mode has stopped"
    auto& enemy = Entity::TakeOrAdd<HookEnemyEntity>(instance);
    if (!enemy.Init(EntityManager::GenerateSerialId(), actor.ID, EntityType::Enemy))
        return;
    enemy.AttachHealthBar();
    if (IsBoss(&actor))
        EnemyPlacingCommand::AnnounceBosses();
    if (manager.hooking)
        return manager.OneBorn(&enemy);
    Log::Error("挂机停止了3 False"); // "the idle mode has stopped"
    enemy.Withdraw();
}
