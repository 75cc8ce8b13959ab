#pragma once

#include "combat/roguelike/RoguelikeListener.h"

/// Tells its skill when to take back what it has done. The skill owns it. This base never does.
class RoguelikeExit : public RoguelikeListener {
public:
    void Init(RoguelikeSkill& skill, int param) { Bind(skill, param); }
    /// Whether it has acted, which it does only once after a firing.
    bool Exit();
    /// What one of its events does. The kinds for moving, attacks and finished skills have it.
    virtual void Trigger() {}

protected:
    /// For the kinds that act at the parameter's count of events. Those before a firing count too.
    void CountEvent();

private:
    int m_Index = 0;
};
