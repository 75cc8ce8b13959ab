#pragma once

#include "battle/flow/BattleCommand.h"

namespace QMC {
struct EntityData;
}
class QMChapterData;
struct MonsterBusinessData;
struct QMCLevelData;
struct SceneLevelData;

/// The base of the two commands that turn a level's placements into enemies, and wait until each is there or skipped.
class EnemyPlacingCommand : public BattleCommand {
public:
    /// Null when that actor has no row in the chapter, which only debug mode logs.
    static const MonsterBusinessData* FindMonster(int chapter, int actorId);
    /// Has the top bars make their boss bars.
    static void AnnounceBosses();

protected:
    /// Counts the enemy placements of `level`, and answers them.
    std::vector<QMC::EntityData> BeginPlacing(const QMCLevelData& level);
    void CreateEnemy(const QMC::EntityData& placement);

    /// Asked before each spawn, and again at its arrival.
    virtual bool MayPlace() const { return true; }
    virtual void OnBoss() {}
    virtual void OnAllPlaced() = 0;

    int m_TotalEnemyCount = 0;
    /// The placements that are done, and those of them that gave no enemy.
    int m_CreateCount = 0;
    int m_SkippedCount = 0;

private:
    bool SetUpEnemy(Engine::Transform& instance, const QMC::EntityData& placement, const MonsterBusinessData& monster);
    void CountPlacement(bool isPlaced);
};

/// Sets the level up on its map and places its enemies; on a level of waves it calls the first one instead. Its end
/// closes the screens that the battle was started from.
class BattleCreateEnemyCommand : public EnemyPlacingCommand {
public:
    void Execute() override;

private:
    /// Throws when something is missing. `progress` then tells how far it got.
    const QMCLevelData& PrepareLevel(const std::shared_ptr<QMChapterData>& chapter, std::string& progress);
    void StartWaves(const SceneLevelData& row);
    void NewbieChapter();
    void OnBoss() override;
    void OnAllPlaced() override;
    void FinishCommand();
};

/// Places one wave, each enemy after its birth effect, and sets the clock for the next.
class BattleCreateRoundEnemyCommand : public EnemyPlacingCommand {
public:
    void Execute() override;

private:
    static std::string_view GetEffect(int actorType);
    void CreateEnemyEffect(const QMC::EntityData& placement);
    void MakeNextRound(const SceneLevelData& row);
    bool MayPlace() const override;
    void OnAllPlaced() override;
    /// The field may be empty although all are placed, and then no death is left to call what follows.
    void CheckField();
    void FinishCommand();

    /// Among the births so far.
    bool hasBoss = false;
};
