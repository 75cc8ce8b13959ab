#pragma once

#include "battle/entities/WalkingEntity.h"

namespace LumoFramework {
enum class TIME;
}
struct MonsterBusinessData;

/// What enemies and traps have in common: a row of the `Monster` table in the running chapter, and the tree that it
/// names. Without that row, `Init` fails.
class MonsterEntity : public WalkingEntity {
public:
    static void Describe(Engine::TypeBuilder<MonsterEntity>& type);

    /// Set from `Init` on.
    const MonsterBusinessData* MonsterData() const { return m_MonsterData; }

protected:
    MonsterEntity() = default;

    bool FindRows(const ActorBusinessData& actor) override;
    /// Gives it the tree, which starts after a delay on that clock.
    void InitBehaviourTree(LumoFramework::TIME clock);
    /// Tells the heroes to aim at it no more.
    void LeaveHeroSearch();

private:
    void StartTree();

    const MonsterBusinessData* m_MonsterData = nullptr;
};
