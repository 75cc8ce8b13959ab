#pragma once

#include "battle/world/Vec2Int.h"
#include "engine/core/Callback.h"
#include "framework/core/IModule.h"

namespace Engine {
class Template;
class Transform;
} // namespace Engine

class UIDropItemBase;
struct UIDropItemData;

/// Only `Create` does anything.
enum class DropItemBehaviorType { Reset, NextLevel, Create, HitBoom, Recycle, ForceDestroy, ReachPlayer };

/// The module that turns drops into pickups, spreads them over the free cells, and calls them in: every few seconds,
/// and when the level is cleared.
class GameDropItemManager : public LumoFramework::IModule {
public:
    /// The collection that waits for its first arrival: none, the periodic one, or a level's last.
    enum class RecycleType { Unknown, inner, outer };

    /// The most pickups that a drop of anything but coins and experience makes.
    static constexpr int PropsMaxCountOnce = 9;
    /// The most that a drop of coins or experience makes. Beyond it the stacks grow.
    static constexpr int MaxStacksOnce = 1000;

    void Init() override;
    void FixedUpdate(float fixedDeltaTime) override;

    using IModule::Execute;
    /// Plays the drop's sound and splits it into pickups.
    void Execute(DropItemBehaviorType action, const UIDropItemData& item);
    /// One pickup for all of it, without a sound.
    void CreateDropItem(const UIDropItemData& item);
    /// Drops what the current gate pays for that entity id, if anything: coins, experience, then its rewards.
    void DropGateRewards(int entityId, Engine::Vec3 position);

    /// A pickup has arrived: credits it and forgets it.
    void DropItemReachPlayer(UIDropItemBase& view);
    /// Where pickups fly: to the main hero, unless this names something of the UI.
    Engine::Transform* RecycleTarget() const;
    void SetRecycleTarget(Engine::Transform* target);
    Engine::Vec3 GetRecycleTargetPosition() const;
    /// Calls every pickup in. `callback` runs when the first arrives, or at once when there is none; never, when a
    /// level's last collection is running already.
    void LevelEnemyClear(Engine::Action callback);

    /// Sends the pickups back to their pools.
    void BattleFinish();
    /// Also forgets them, the target, the collection and the run's coins.
    void StageFinish();

    /// On the ground or on their way, oldest first.
    const std::vector<Engine::LifeHandle<UIDropItemBase>>& DropItems() const { return m_DropItemList; }
    RecycleType GetRecycleType() const { return recycleType; }

    /// Collections start a second later.
    bool IsBossLevel = false;

private:
    void PlaceStacks(UIDropItemData item, int stackSize);
    void PlaceSingles(UIDropItemData item);
    Engine::Vec3 ChooseLanding(Engine::Vec3 origin, int reach);
    Engine::Transform* DropRoot();
    void PlayCollectEffect();
    void StartCollectionRun();
    void OnPeriodicCollected();

    std::shared_ptr<Engine::Template> m_EnergyTemplate;
    std::shared_ptr<Engine::Template> m_ItemTemplate;
    std::shared_ptr<Engine::Template> m_InGameGoldTemplate;
    std::shared_ptr<Engine::Template> m_GoldTemplate;
    std::shared_ptr<Engine::Template> m_CollectEffectTemplate;
    Engine::Handle<Engine::Transform> m_DropRoot;
    Engine::Handle<Engine::Transform> m_RecycleTarget;
    std::vector<Engine::LifeHandle<UIDropItemBase>> m_DropItemList;
    /// A copy of that list to walk while pickups leave it.
    std::vector<Engine::LifeHandle<UIDropItemBase>> m_Walked;
    /// The landing places since the last collection.
    std::vector<Vec2Int> usedCells;
    /// The present batch of coins has had its collection effect.
    bool m_IsCoinFirstReached = false;

    /// The periodic collection: whether anything has dropped yet, its period, and the seconds since the last.
    bool needInnerRecycle = false;
    float periodRecycleTime = 10;
    float periodRecycleTimeCounter = 0;
    RecycleType recycleType = RecycleType::Unknown;
    Engine::Action levelFinishInnerCallBack;
    Engine::Action levelFinishOuterCallBack;
};
