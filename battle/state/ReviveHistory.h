#pragma once

#include <vector>

/// The revives of the run, which outlive a restart, and the revive that waits for its skill. The revive dialog inherits
/// these.
class ReviveHistory {
public:
    /// The kinds: the dialog's left button, and its dearer right one.
    static constexpr int LowRevive = 1;
    static constexpr int HighRevive = 2;

    /// One kind for each revive, oldest first. Valid until the next call of any function here.
    static const std::vector<int>& GetReborns();
    static int getRebornTimesByType(int kind);
    /// Appends one revive.
    static void SetReborns(int kind);
    static void ClearReborns();
    static void ChapterFinish() { ClearReborns(); }

    static bool CheckReborn() { return rebornSkill > 0; }
    static void ResetReborn() { rebornSkill = 0; }

    /// The `Global` row that names the skill to cast on the revived heroes: 200 after a low revive, 201 after a high
    /// one, 0 when none waits.
    static inline int rebornSkill = 0;
};
