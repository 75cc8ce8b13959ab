#pragma once

/// The kind of a skill: column `Kind` of its row.
enum class AbilityType {
    None,
    /// The automatic attack.
    Normal,
    Skill,
    /// Cast once on a revived hero.
    Reborn,
    /// Fired by the skill button.
    Initiative,
};

enum class AbilityStatus { Ready, Running, Completed, Stopped };
