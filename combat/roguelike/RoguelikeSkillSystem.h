#pragma once

#include "engine/core/Object.h"

#include <vector>

class Entity;
class RoguelikeSkill;

/// The passive skills of one hero, at most one for each id, in the order in which they came.
///
/// A skill may add and remove skills, itself too. A removed one stops at once; its memory stays until the next
/// `Update`.
class RoguelikeSkillSystem : public Engine::Object {
public:
    explicit RoguelikeSkillSystem(Entity& owner);
    RoguelikeSkillSystem(const RoguelikeSkillSystem&) = delete;
    ~RoguelikeSkillSystem() override;

    /// An id without a `PassiveSkill` row is ignored. One that is there already only counts as learned once more.
    void AddSkill(int skillId);
    /// What the skill has done stays: its exit isn't run.
    void RemoveSkill(int skillId);
    /// One fixed step of the triggers that count time. A skill that is added meanwhile starts with the next.
    void Update();
    /// Stops every skill; after that none can be added. Harmless a second time.
    void Release();

    const std::vector<std::unique_ptr<RoguelikeSkill>>& Skills() const { return m_Skills; }
    std::vector<int> SkillIds() const;
    bool HasSkill(int skillId) const;
    /// Additions less removals of the skills whose row has `OrRLSkill`.
    int LearnedRLCount() const { return m_LearnedRLCount; }

private:
    using SkillList = std::vector<std::unique_ptr<RoguelikeSkill>>;

    void ChangeLearnedCount(int change);

    /// Null after `Release`.
    Entity* m_Owner;
    SkillList m_Skills;
    /// The skills whose first firing is still under way; they join `m_Skills` after it.
    SkillList m_Starting;
    SkillList m_Removed;
    /// The members of `m_Skills` that need `Update`, and the removed ones among them until the next.
    std::vector<RoguelikeSkill*> m_Timed;
    int m_LearnedRLCount = 0;
};
