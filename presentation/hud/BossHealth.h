#pragma once

#include "engine/core/Callback.h"

#include <string_view>
#include <vector>

class Entity;

/// The health of a level's bosses as one sum, with that of the copies they are yet to split into. A top bar owns it.
class BossHealth : public Engine::Object {
public:
    /// The living enemies that are bosses.
    static std::vector<Entity*> FindBosses();

    void Init(const std::vector<Entity*>& bosses);
    /// Hears the hits of those bosses too; once each, however often they are given.
    void NewSplitEnemyCreated(const std::vector<Entity*>& entities);
    void LostHP(int actorId, std::int64_t lostHp);

    /// The health of all copies: `calls` has a `SkillCall` row for each generation, joined by "|", and each generation
    /// is called twice as often as the one before.
    static std::int64_t SplitBossHp(std::string_view calls);
    /// What that monster of the current chapter would be born with in this level; 0 unless it is a boss.
    static std::int64_t GetMonsterHp(int monsterId);

    float FullHP() const { return static_cast<float>(m_FullHP); }
    float CurHP() const { return static_cast<float>(m_CurHP); }

    /// Runs after `CurHP` has been lowered, and may destroy this object.
    Engine::Callback<void(int actorId, std::int64_t lostHp)> lostHPListener;

private:
    std::int64_t m_FullHP = 0;
    std::int64_t m_CurHP = 0;
};
