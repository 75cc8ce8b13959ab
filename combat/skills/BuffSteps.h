#pragma once

#include "combat/skills/SkillTimingLine.h"

#include <vector>

/// Gives its owner the buff `Num`.
class SkillTimingLineAddBuff final : public SkillTimingLine {
    void OnTrigger() override;
};

/// Takes the buff `Num` from its owner.
class SkillTimingLineRemoveBuff final : public SkillTimingLine {
    void OnTrigger() override;
};

/// Gives the buff `Num` to all entities of its owner's type.
class SkillTimingTeamAddBuff : public SkillTimingLine {
    void OnTrigger() override;
    virtual bool Receives(const Entity& /*member*/) const { return true; }

    /// A copy of the group, which a buff may change while it is walked.
    std::vector<Engine::LifeHandle<Entity>> m_Team;
};

/// Gives the buff to the owner's team, but not to the owner.
class SkillTimingTeammateAddBuff final : public SkillTimingTeamAddBuff {
    bool Receives(const Entity& member) const override;
};
