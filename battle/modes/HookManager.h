#pragma once

#include "engine/core/Math.h"
#include "framework/core/IModule.h"

#include <deque>
#include <optional>
#include <vector>

namespace Engine {
class Transform;
}
class Entity;
struct MonsterBusinessData;

/// Something that the idle mode has put off.
struct HookMessage {
    static constexpr std::string_view CreateWave = "create wave";

    /// Seconds until it is due.
    float time = 0;
    std::string_view messageType = CreateWave;
};

/// The module of the idle mode: it times the waves and the collection of the drops, and knows where enemies and heroes
/// stand. The mode's commands do the spawning.
class HookManager : public LumoFramework::IModule {
public:
    /// A place in the list of `GetDatas`.
    using Node = std::optional<std::size_t>;

    /// The field, in cells.
    static constexpr Engine::Rect Field{5, 5, 13, 17};
    /// The rows of the heroes' band, and those at the bottom of the field that no enemy is born in.
    static constexpr int HeroPositionHeight = 4;
    static constexpr int EnemyPositionHeight = 8;

    static void Describe(Engine::TypeBuilder<HookManager>& type);

    void Execute(float deltaTime) override;

    /// The player's furthest chapter. Reading it also makes it the battle module's current chapter.
    int CurrentChapter();
    /// The monsters of that chapter, as they were at the first call of this stay.
    const std::vector<const MonsterBusinessData*>& GetDatas();

    /// No wave starts while so many enemies count.
    int StopNumber() const;
    /// A death that leaves no more than so many asks for a wave.
    int BeginNumber() const;
    /// Seconds between waves.
    int RefreshCD() const;
    /// Draws the size of a wave.
    int RefreshNumber() const;

    /// The parent of the warning effects; null when the scene has none.
    Engine::Transform* EffectRoot();

    /// Queues the wave after this one, unless a boss lives or the field is full.
    void CheckNextWaveMessage();
    void CreateNewEnemy();
    void OneBorn(Entity* entity);
    void OneDead(Entity* entity);

    /// Spread over the four quarters of the upper field; points may repeat.
    std::vector<Engine::Vec3> GetRandomEnemyPositions(int number) const;
    /// Side by side along the bottom of the field.
    std::vector<Engine::Vec3> GetHeroPositions(int number) const;

    /// The idle top bar has opened: drops fly to its box from now on.
    void EnterNewHook();
    void ClearData();
    void RemoveMap();
    /// The end of a stay: takes away what of it still stands, releases what it loaded, and clears the data.
    void Unload();

    /// Where the next wave starts to walk, and what the waves have last looked at and accepted.
    Node currentNode;
    Node lastNode;
    Node lastBossNode;
    Node lastEliteNode;
    /// Enemies that a wave has accepted and that haven't died, also those not yet born.
    int count = 0;
    bool hasBoss = false;
    bool hasElite = false;
    std::deque<HookMessage> messageQueue;
    /// Drops lie on the field, and are collected in `recycleTime` seconds.
    bool needRecycle = false;
    float recycleTime = 0;
    bool hooking = false;
    Engine::Handle<Engine::Transform> hookMap;

    /// The actor ids of the heroes that are asked for and haven't arrived.
    std::vector<int> heroesUnderWay;
    /// The mode was left, and what it loaded isn't released yet.
    bool isClearPending = false;

private:
    void CollectDropsWhenDue(float deltaTime);

    std::optional<std::vector<const MonsterBusinessData*>> m_nodes;
    Engine::Handle<Engine::Transform> m_EffectRoot;
};
