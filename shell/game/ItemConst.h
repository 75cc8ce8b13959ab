#pragma once

/// Item ids with a meaning of their own, and the quality grades.
struct ItemConst {
    static constexpr int Gold = 1;
    /// The ingots of the player record.
    static constexpr int Diamond = 2;
    /// Stamina.
    static constexpr int ActionForce = 3;
    static constexpr int Experience = 4;
    /// Of the battle pass.
    static constexpr int BPExperience = 5;
    /// These two are dropped in battle.
    static constexpr int InGameGold = 6;
    static constexpr int InGameBox = 10451;

    static constexpr int BaiQuaility = 1;   ///< white
    static constexpr int lvQuaility = 2;    ///< green
    static constexpr int lanQuaility = 3;   ///< blue
    static constexpr int ziQuaility = 4;    ///< purple
    static constexpr int chengQuaility = 5; ///< orange
    static constexpr int hongQuaility = 6;  ///< red

    static constexpr bool IsInGameGold(int itemId) { return itemId == InGameGold; }
    static constexpr bool IsExperience(int itemId) { return itemId == Experience; }
    static constexpr bool IsProps(int itemId) { return !IsInGameGold(itemId) && !IsExperience(itemId); }
};
