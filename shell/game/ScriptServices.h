#pragma once

#include <optional>
#include <string>
#include <vector>

// What the functions for scripts need of the rooms after the shell.

/// Implemented by a singleton of the injector. Without one there is no hero and no run.
class IScriptBattle {
public:
    /// With the main hero as its own caster; nothing when there is none.
    virtual void AttachBuffToMainHero(int buffId) = 0;
    /// Of the run record; none without one.
    virtual std::optional<int> SkillRollAdNum() const = 0;

protected:
    ~IScriptBattle() = default;
};

/// Implemented by the panel "prefab_UIGetItemTips".
class IItemTips {
public:
    virtual void InsertItemTips(const std::vector<std::string>& entries) = 0;

protected:
    ~IItemTips() = default;
};
