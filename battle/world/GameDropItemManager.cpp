/*
 * Turns drops into pooled pickups and later sends them to the hero or to another target. `Execute`
 * splits an amount into instances, `CreateDropItem` spawns each one and gives it a landing cell,
 * and `m_DropItemList` tracks them until `DropItemReachPlayer` takes them off. `LevelEnemyClear`
 * starts a collection, either for the periodic timer of `FixedUpdate` (inner) or for another
 * caller (outer). `recycleType` tells which is running, and the first arrival ends it and runs its
 * callback. `Init` has to come before the drops, since spawning needs its templates.
 */
#include "battle/world/GameDropItemManager.h"

#include "battle/entities/HeroEntity.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/GameNode.h"
#include "battle/world/Quiltmap.h"
#include "engine/core/Assert.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/resources/LoadIfKnown.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/UIDropItemBase.h"
#include "protocol/Stage.pb.h"
#include "shell/game/ItemConst.h"
#include "shell/script/LuaHelper.h"
#include "tables/Tables.h"
#include "tables/lookups/MetaLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

// Rows of `Global`.
constexpr int ExperienceStackRow = 206;
constexpr int InGameGoldStackRow = 207;
constexpr int PeriodRow = 222;

/// How many cells from the drop a pickup may land.
constexpr int Reach = 3;
/// A coin trial drops so much that it spreads wider and collects sooner.
constexpr int CoinTrialReach = 8;
constexpr float CoinTrialPeriod = 5;
constexpr float CoinTrialScatter = 0.5f;

/// Seconds: before a boss level's collection, and from one pickup's start to the next.
constexpr float BossDelay = 1;
constexpr float Stagger = 0.012f;

/// The `Item::Type` whose drops are heard.
constexpr int AudibleItemType = 2;

bool IsCoinTrial() {
    return Battle().CurrentStageType() == StageType::DungeonCoin;
}

bool IsCoin(int itemId) {
    return itemId == ItemConst::Gold || ItemConst::IsInGameGold(itemId);
}

void PlayDropSound(int itemId) {
    if (IsCoin(itemId))
        LuaHelper::PlaySFX(ViewConst::ogg_sfx_CoinDrop);
    else if (const auto* row = Tables::Get<ItemBusinessDataList>().Get(itemId); row && row->Type == AudibleItemType)
        LuaHelper::PlaySFX(ViewConst::ogg_sfx_DropObjects);
}

/// An instance at the template's own scale; null without a template.
Transform* Spawn(std::string_view name, const std::shared_ptr<Template>& source, Vec3 position, Transform* parent) {
    if (!source)
        return nullptr;
    Transform& original = source->Root().GetTransform();
    // The pool takes a position relative to the parent, so a world position is converted first;
    // without a parent the two are the same.
    const Vec3 local = parent ? parent->InverseTransformPoint(position) : position;
    Transform* instance = InjectorFactory::Get<ObjectPoolManager>().Spawn(name, &original, local, {}, parent);
    if (instance)
        instance->SetLocalScale(original.LocalScale());
    return instance;
}

UIDropItemBase* ActiveView(const LifeHandle<UIDropItemBase>& pickup) {
    // A pickup can still exist and yet be inactive, so a live handle alone doesn't show that it is
    // on the field.
    UIDropItemBase* view = pickup.Get();
    return view && view->GetObject().ActiveInHierarchy() ? view : nullptr;
}

} // namespace

void GameDropItemManager::Init() {
    // A template that stays null isn't fatal: `Spawn` then returns null, and the drop is logged
    // and skipped.
    m_EnergyTemplate = LoadIfKnown<Template>(ViewConst::prefab_DropEnergyItem);
    m_ItemTemplate = LoadIfKnown<Template>(ViewConst::prefab_DropItem);
    m_InGameGoldTemplate = LoadIfKnown<Template>(ViewConst::prefab_DropCoinPurpleItem);
    m_GoldTemplate = LoadIfKnown<Template>(ViewConst::prefab_DropGoldItem);
    m_CollectEffectTemplate = LoadIfKnown<Template>(ViewConst::prefab_FX_CoinCollect);
}

void GameDropItemManager::Execute(DropItemBehaviorType action, const UIDropItemData& item) {
    if (action != DropItemBehaviorType::Create)
        return;
    needInnerRecycle = true;
    // Set again with each drop, but the time already counted is kept, so a steady stream of drops
    // can't put the periodic collection off.
    periodRecycleTime = IsCoinTrial() ? CoinTrialPeriod : static_cast<float>(Tables::GlobalInt(PeriodRow));
    PlayDropSound(item.m_ID);

    if (ItemConst::IsExperience(item.m_ID))
        PlaceStacks(item, Tables::GlobalInt(ExperienceStackRow));
    else if (ItemConst::IsInGameGold(item.m_ID))
        PlaceStacks(item, Tables::GlobalInt(InGameGoldStackRow));
    else
        PlaceSingles(item);
}

void GameDropItemManager::DropGateRewards(int entityId, Vec3 position) {
    const Protocol::StageGateMonster* monster = Battle().FindGateMonster(entityId);
    if (!monster)
        return;
    if (monster->gold() > 0)
        Execute(DropItemBehaviorType::Create, {position, ItemConst::InGameGold, monster->gold()});
    if (monster->exp() > 0)
        Execute(DropItemBehaviorType::Create, {position, ItemConst::Experience, monster->exp()});
    for (const Protocol::RewardInfo& reward : monster->rewardlist())
        Execute(DropItemBehaviorType::Create, {position, reward.rewardid(), reward.rewardnum()});
}

void GameDropItemManager::PlaceStacks(UIDropItemData item, int stackSize) {
    // A table value of zero or less means one stack for everything. It also keeps the loop below
    // moving, which a size of 0 would not.
    if (stackSize <= 0)
        stackSize = item.m_Count;
    // The quotient rounded up is the smallest stack that keeps the number of pickups within
    // `MaxStacksOnce`. If that were 20, 50 items at a stack size of 1 would get 3 per stack: 16
    // stacks of 3 and one of 2.
    const int leastSize = item.m_Count / MaxStacksOnce + (item.m_Count % MaxStacksOnce > 0 ? 1 : 0);
    stackSize = std::max(stackSize, leastSize);
    // The step subtracts what the body has just placed, so the last stack takes the remainder and
    // the total is kept. An amount of zero or less places nothing.
    for (int left = item.m_Count; left > 0; left -= item.m_Count) {
        item.m_Count = std::min(left, stackSize);
        CreateDropItem(item);
    }
}

void GameDropItemManager::PlaceSingles(UIDropItemData item) {
    for (int left = item.m_Count, number = 1; left > 0; left -= item.m_Count, ++number) {
        // Pickups carry one item each until the limit, and the last one carries the rest. With a
        // limit of 5, 8 items become 1, 1, 1, 1 and 4.
        item.m_Count = number < PropsMaxCountOnce ? 1 : left;
        CreateDropItem(item);
    }
}

void GameDropItemManager::CreateDropItem(const UIDropItemData& item) {
    // Each new drop arms the collect effect again, so it plays for the next coin that arrives and
    // not for those right after it.
    m_IsCoinFirstReached = false;
    const auto spawn = [&](std::string_view name, const std::shared_ptr<Template>& source) {
        return Spawn(name, source, item.m_BasePos, DropRoot());
    };
    Transform* instance = ItemConst::IsExperience(item.m_ID) ? spawn(ViewConst::prefab_DropEnergyItem, m_EnergyTemplate)
                          : item.m_ID == ItemConst::Gold     ? spawn(ViewConst::prefab_DropGoldItem, m_GoldTemplate)
                          : ItemConst::IsInGameGold(item.m_ID)
                              ? spawn(ViewConst::prefab_DropCoinPurpleItem, m_InGameGoldTemplate)
                              : spawn(ViewConst::prefab_DropItem, m_ItemTemplate);
    UIDropItemBase* view = instance ? instance->GetComponent<UIDropItemBase>() : nullptr;
    if (!view) {
        LoggerHelper::ErrorFormat("There is no pickup for item {0}", item.m_ID);
        // An instance without the component goes back to the pool. It never enters the list, so no
        // collection counts on it.
        if (instance)
            Post<DespawnToPoolSignal>(instance);
        return;
    }

    const bool isCoinTrial = IsCoinTrial();
    view->m_TargetPos = ChooseLanding(item.m_BasePos, isCoinTrial ? CoinTrialReach : Reach);
    if (isCoinTrial && (IsCoin(item.m_ID) || ItemConst::IsExperience(item.m_ID))) {
        // Coins and experience of a trial get up to half a unit added on each axis, so those that
        // share a cell don't lie on one spot.
        view->m_TargetPos.x += Random::Range(0.0f, CoinTrialScatter);
        view->m_TargetPos.z += Random::Range(0.0f, CoinTrialScatter);
    }
    view->SetData(item, DropRoot(), /*index=*/0, /*isRecyleImmediately=*/false);
    m_DropItemList.emplace_back(view);
}

Vec3 GameDropItemManager::ChooseLanding(Vec3 origin, int reach) {
    const Quiltmap* map = GameNode::QmCreator();
    if (!map)
        return origin;
    const std::vector<Vec2Int>& cells = map->GetRoundEmptyCells(origin, 0, reach, /*containPos=*/false);
    if (cells.empty())
        return origin;

    // Starts at a random cell and walks round the list once: with 5 cells and a start of 3 the
    // order is 3, 4, 0, 1, 2. The first unclaimed cell is taken and recorded. When all are
    // claimed, the starting cell is shared.
    const std::size_t start = Random::Range(0, static_cast<int>(cells.size()));
    for (std::size_t i = 0; i < cells.size(); ++i) {
        const Vec2Int cell = cells[(start + i) % cells.size()];
        if (std::ranges::find(usedCells, cell) == usedCells.end())
            return map->GetWorldPosition(usedCells.emplace_back(cell));
    }
    return map->GetWorldPosition(cells[start]);
}

Transform* GameDropItemManager::DropRoot() {
    // The handle empties when its object is destroyed, and the root is then looked up again. The
    // result may still be null, which `Spawn` accepts.
    if (!m_DropRoot)
        if (const SceneObject* root = Scene::FindWithTag("DropRoot"))
            m_DropRoot = &root->GetTransform();
    return m_DropRoot.Get();
}

void GameDropItemManager::DropItemReachPlayer(UIDropItemBase& view) {
    const UIDropItemData item = view.m_Data;
    if (ItemConst::IsInGameGold(item.m_ID))
        Battle().SetCurGold(Battle().CurGold() + item.m_Count);
    if (IsCoin(item.m_ID)) {
        Post<PlayerUpdateDropCoinSignal>();
        if (!std::exchange(m_IsCoinFirstReached, true))
            PlayCollectEffect();
    }
    // Has to come before the callback below, which may start another collection: that one must not
    // count the pickup that has just arrived. Handles of destroyed pickups go too.
    std::erase_if(m_DropItemList, [&](const auto& pickup) { return !pickup || pickup.Get() == &view; });

    // Each callback is taken out first, because it may start the next collection.
    switch (std::exchange(recycleType, RecycleType::Unknown)) {
    // Only the first arrival finds a collection running. Later pickups of the same run see
    // `Unknown` and merely leave the list.
    case RecycleType::inner: return std::exchange(levelFinishInnerCallBack, nullptr)();
    case RecycleType::outer: return std::exchange(levelFinishOuterCallBack, nullptr)();
    case RecycleType::Unknown: return;
    }
}

void GameDropItemManager::PlayCollectEffect() {
    const HeroEntity* hero = GameNode::HeroEntityScript();
    if (!hero || !m_CollectEffectTemplate)
        return;
    LuaHelper::PlaySFX(ViewConst::ogg_sfx_CoinGet);
    Spawn(ViewConst::prefab_FX_CoinCollect, m_CollectEffectTemplate, hero->TopOrSelf().Position(), DropRoot());
}

Transform* GameDropItemManager::RecycleTarget() const {
    // Falls back to the hero both when no target was set and when the one that was set has been
    // destroyed.
    return m_RecycleTarget ? m_RecycleTarget.Get() : GameNode::MainHero();
}

void GameDropItemManager::SetRecycleTarget(Transform* target) {
    m_RecycleTarget = target;
}

Vec3 GameDropItemManager::GetRecycleTargetPosition() const {
    const Transform* target = RecycleTarget();
    // The hero stands in the world, so the position serves as it is. A null target can only mean
    // that there is no hero either, so past this branch the target exists.
    if (target == GameNode::MainHero())
        return target ? target->Position() : Vec3();

    const Camera* uiCamera = GameNode::UICamera();
    const Camera* camera = GameNode::MainCamera();
    if (!uiCamera || !camera)
        return {};
    // Any other target is seen by the UI camera, so its place is carried over through screen
    // coordinates into the world of the main camera.
    const Vec2 onScreen(uiCamera->WorldToScreenPoint(target->Position()));
    const Vec3 atLens = camera->ScreenToWorldPoint(Vec3(onScreen, 0));
    const Vec3 belowLens(atLens.x, 0, atLens.z);
    const ScreenRay ray = camera->ScreenPointToRay(onScreen);
    // A ray that is level or points upwards never comes down to the ground. Leaving here also
    // keeps the division below from meeting a zero.
    if (CommonUtility::InCameraRange(belowLens) || ray.Direction.y >= 0)
        return belowLens;
    // A slanted camera doesn't see the ground below itself: take the ground that the target covers.
    const Vec3 covered = ray.Origin - ray.Direction * (ray.Origin.y / ray.Direction.y);
    // The ray is followed to height 0: from a height of 10 with a direction y of -0.5 it goes 20
    // times the direction. The y is written as exactly 0, free of rounding.
    return {covered.x, 0, covered.z};
}

void GameDropItemManager::LevelEnemyClear(Action callback) {
    // The periodic caller is recognised by its callback alone; any other action, even an empty
    // one, makes the collection an outer one.
    const bool isPeriodic = callback == Action(this, &GameDropItemManager::OnPeriodicCollected);
    // While an outer collection runs, a further request is dropped together with its callback.
    if (recycleType == RecycleType::outer)
        return;
    if (recycleType == RecycleType::inner) {
        // A level's end that waits here must keep its place, or its sequence would never go on.
        if (!levelFinishOuterCallBack || (callback && !isPeriodic))
            levelFinishOuterCallBack = std::move(callback);
        return;
    }

    std::erase_if(m_DropItemList, [](const auto& pickup) { return !pickup; });
    // With nothing to collect the callback runs before this call returns, so callers must have
    // their own state ready beforehand.
    if (m_DropItemList.empty())
        return callback();

    // Set before the boss delay, so that requests made during that second already find a
    // collection running.
    recycleType = isPeriodic ? RecycleType::inner : RecycleType::outer;
    Action& whenArrived = isPeriodic ? levelFinishInnerCallBack : levelFinishOuterCallBack;
    TARN_ASSERT(!whenArrived); // the sequence that waits for it would never go on
    whenArrived = std::move(callback);
    if (IsBossLevel)
        BattleVisit::Delay(BossDelay, {this, &GameDropItemManager::StartCollectionRun});
    else
        StartCollectionRun();
}

void GameDropItemManager::StartCollectionRun() {
    const Tween run = Tween::Sequence();
    for (std::size_t i = 0; i < m_DropItemList.size(); ++i) {
        // Each callback holds its own handle and looks at it only when its turn comes, as the
        // pickup may be gone by then. The starts are staggered: with 100 pickups the last one is
        // at 99 * 0.012 = 1.188 seconds.
        run.InsertCallback(static_cast<float>(i) * Stagger, [pickup = m_DropItemList[i]] {
            if (UIDropItemBase* view = ActiveView(pickup)) {
                view->KillMoveAni();
                view->Recycle(/*immediately=*/false);
            }
        });
    }
    // The landing cells become free once the last pickup has been started, whether or not it has
    // arrived.
    run.OnComplete({this, [this] { usedCells.clear(); }});
}

void GameDropItemManager::OnPeriodicCollected() {
    // The slot is emptied before the call, because `LevelEnemyClear` stores the callback there
    // again and asserts that it is free. `recycleType` is already `Unknown` at this point, so the
    // waiting request can start.
    if (levelFinishOuterCallBack)
        LevelEnemyClear(std::exchange(levelFinishOuterCallBack, nullptr));
}

void GameDropItemManager::FixedUpdate(float fixedDeltaTime) {
    // Walks over a copy, so that a `SelfUpdate` that leads to pickups being added or erased can't
    // invalidate the loop.
    m_Walked = m_DropItemList;
    for (const LifeHandle<UIDropItemBase>& pickup : m_Walked)
        if (UIDropItemBase* view = ActiveView(pickup))
            view->SelfUpdate();

    if (!needInnerRecycle)
        return;
    periodRecycleTimeCounter += fixedDeltaTime;
    if (!IsTimeUp(periodRecycleTime - periodRecycleTimeCounter))
        return;
    // Reset before the request, so a new period begins even if a running collection turns it away.
    periodRecycleTimeCounter = 0;
    LevelEnemyClear({this, &GameDropItemManager::OnPeriodicCollected});
}

void GameDropItemManager::BattleFinish() {
    for (std::size_t i = 0; i < m_DropItemList.size(); ++i)
        if (const UIDropItemBase* view = m_DropItemList[i].Get())
            Post<DespawnToPoolSignal>(&view->GetTransform());
    // Nothing is left to arrive, so a running collection would never end.
    recycleType = RecycleType::Unknown;
    // Waiting callbacks are dropped without being called.
    levelFinishInnerCallBack = levelFinishOuterCallBack = nullptr;
    usedCells.clear();
}

void GameDropItemManager::StageFinish() {
    m_RecycleTarget = nullptr;
    needInnerRecycle = IsBossLevel = false;
    periodRecycleTimeCounter = 0;
    Battle().SetCurGold(0);
    // Must come before the list is cleared, since it walks that list to send the pickups back to
    // the pool.
    BattleFinish();
    m_DropItemList.clear();
}
