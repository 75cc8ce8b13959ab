/*
 * Takes a battle apart in separate steps that callers combine: fighters, level layer, map, scene
 * roots, time, hero references, path object and pools. Entities are withdrawn before the objects
 * that hold them are pooled or destroyed. Most steps tolerate a scene that is already partly gone
 * and then simply do nothing.
 */
#include "battle/flow/Teardown.h"

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/flow/CurrentLevel.h"
#include "battle/state/BattleManager.h"
#include "battle/world/GameDropItemManager.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "battle/world/Quiltmap.h"
#include "combat/bullets/BulletManager.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/util/ViewConst.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

void WithdrawAllUnder(Transform& root) {
    // Collected into a list first, so that withdrawing an entity cannot disturb the search through
    // the hierarchy.
    std::vector<Entity*> entities;
    root.GetObject().GetComponentsInChildren(entities, /*includeInactive=*/true);
    for (Entity* entity : entities)
        if (entity->IsInPlay())
            entity->Withdraw();
}

} // namespace

void Teardown::AutoDespawnGroup(EntityType type) {
    const EntityManager::Entities& group = InjectorFactory::Get<EntityManager>().GetEntityGroup(type);
    // Despawning may shrink the group during the loop, so it runs backwards and checks the size
    // again. If five entities drop to two after index 4, indices 3 and 2 are skipped and the loop
    // resumes at 1.
    for (std::size_t i = group.size(); i-- > 0;)
        if (i < group.size())
            group[i]->AutoDespawn();
}

void Teardown::DespawnChildren(Transform* parent) {
    if (!parent)
        return;
    WithdrawAllUnder(*parent);
    // The handles are copied because despawning can change the parent's children. A child that has
    // died in the meantime tests false and is skipped.
    const std::vector<LifeHandle<Transform>> children(parent->Children().begin(), parent->Children().end());
    for (const LifeHandle<Transform>& child : children)
        if (child)
            Post<DespawnToPoolSignal>(child.Get());
}

void Teardown::RemoveLevelLayer() {
    if (Transform* layer = GameNode::QmCreator() ? CurrentLevel::Layer() : nullptr) {
        // The children go to the pool first, as destroying the layer would take along whatever is
        // still under it.
        DespawnChildren(layer);
        layer->GetObject().DestroyNow();
    }
}

void Teardown::RemoveMap() {
    // Cleared even if there is no builder, so the name never refers to a map that has been
    // removed.
    Battle().m_CurMapResName.clear();
    Quiltmap* builder = GameNode::QmCreator();
    if (!builder || !builder->qmcAsset())
        return;
    WithdrawAllUnder(builder->WorldRoot());
    for (const auto& layer : builder->qmcAsset()->MapBuildLayers)
        builder->DestroyLayerObjects(layer.Id);
    for (const auto& layer : builder->qmcAsset()->MapBlueprintLayers)
        builder->DestroyLayerObjects(layer.Id);
}

void Teardown::RemoveFighters() {
    InjectorFactory::Get<BulletManager>().RemoveAllBullets();
    InjectorFactory::Get<EntityManager>().ClearEntity();
    InjectorFactory::Get<GameDropItemManager>().BattleFinish();
}

void Teardown::EmptyRoots() {
    DespawnChildren(GameNode::EnemyRoot());
    DespawnChildren(GameNode::HeroRoot());
}

void Teardown::ResumeTime() {
    // Scale and pause are separate, so both have to be reset before time runs normally.
    GameLogic::TimeScale = 1;
    GameLogic::SetPause(false);
}

void Teardown::ForgetMainHero() {
    GameNode::SetMainHero(nullptr);
    GameNode::SetHeroEntityScript(nullptr);
}

void Teardown::UnloadPathObject() {
    SceneObject* scanner = GameNode::Astar();
    if (!scanner)
        return;
    InjectorFactory::Get<ResourcesManager>().UnloadViewConstBundle(ViewConst::prefab_AStar, /*isUnloadResident=*/false,
                                                                   /*bDependencies=*/false);
    scanner->DestroyNow(); // its successor may be made in this very frame
    // Cleared last, so GameNode does not keep pointing at the destroyed object.
    GameNode::SetAstar(nullptr);
}

void Teardown::UnloadPools() {
    // The pools let go of their assets first, so that bundles only they were using can be unloaded
    // next.
    InjectorFactory::Get<ObjectPoolManager>().UnloadAllAssets();
    InjectorFactory::Get<ResourcesManager>().UnloadUnusedAssetBundle();
}
