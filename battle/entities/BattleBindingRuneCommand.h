#pragma once

#include "battle/flow/BattleCommand.h"

struct SceneLevelData;

/// Seeds the level's chance, and draws which of its enemies, in all waves, will drop a rune or a blood bag.
class BattleBindingRuneCommand : public InstantCommand {
    void Act() override;
    void BindingRune(const SceneLevelData& level);
    void BindingBlood(const SceneLevelData& level);
    /// Indices of `m_EnemyList`, in the order drawn.
    std::vector<int> DrawCarriers(int number) const;

    /// The entity ids that the level's enemies will get.
    std::vector<int> m_EnemyList;
};
