/*
 * Keeps the passive skills of one hero while those skills may add and remove others in mid-call. A
 * skill waits in `m_Starting` during its `Start`, then moves to `m_Skills`, and goes to
 * `m_Removed` once it is released. Objects are moved between lists by their `unique_ptr`, so their
 * addresses stay valid for callers further up the stack and for `m_Timed`. `Update` frees removed
 * skills before it steps the timed ones.
 */
#include "combat/roguelike/RoguelikeSkillSystem.h"

#include "battle/entities/Entity.h"
#include "battle/state/BattleCommandEvent.h"
#include "combat/roguelike/RoguelikeSkill.h"
#include "engine/core/Assert.h"
#include "framework/commands/CommandChannel.h"
#include "framework/util/ScopeExit.h"
#include "tables/Tables.h"
#include "tables/lookups/SkillLookups.h"

#include <algorithm>

using namespace LumoFramework;

namespace {

auto FindSkill(auto& skills, int skillId) {
    return std::ranges::find(skills, skillId, [](const auto& skill) { return skill->SkillData().ID; });
}

} // namespace

RoguelikeSkillSystem::RoguelikeSkillSystem(Entity& owner) : m_Owner(&owner) {}

RoguelikeSkillSystem::~RoguelikeSkillSystem() {
    Release(); // scripts may drop a tank's
}

void RoguelikeSkillSystem::AddSkill(int skillId) {
    const PassiveSkillBusinessData* row = Tables::Get<PassiveSkillBusinessDataList>().Get(skillId);
    if (!row || !m_Owner)
        return;
    // Looks in `m_Starting` too, or a skill whose first firing adds its own id would start another
    // copy without end.
    if (!HasSkill(skillId) && FindSkill(m_Starting, skillId) == m_Starting.end()) {
        RoguelikeSkill& skill = *m_Starting.emplace_back(std::make_unique<RoguelikeSkill>(*m_Owner, *row));
        // Runs after `Start`. Starts nest, so this skill is the last in the list again by then.
        // One that was removed meanwhile has no owner and goes to `m_Removed`.
        const ScopeExit started([&] {
            TARN_ASSERT(m_Starting.back().get() == &skill, skillId);
            (skill.Owner ? m_Skills : m_Removed).push_back(std::move(m_Starting.back()));
            m_Starting.pop_back();
            if (skill.Owner && skill.NeedUpdate)
                m_Timed.push_back(&skill);
        });
        skill.Start();
    }
    if (row->OrRLSkill == 1)
        ChangeLearnedCount(1);
}

void RoguelikeSkillSystem::RemoveSkill(int skillId) {
    RoguelikeSkill* skill = nullptr;
    // The skill may be the caller, so it is moved and not destroyed. One that is still starting
    // stays in place, and the end of `AddSkill` moves it.
    if (const auto place = FindSkill(m_Skills, skillId); place != m_Skills.end()) {
        skill = m_Removed.emplace_back(std::move(*place)).get();
        m_Skills.erase(place);
    } else if (const auto starting = FindSkill(m_Starting, skillId); starting != m_Starting.end()) {
        skill = starting->get();
    }
    // A starting skill may be removed twice; the second time changes no count.
    if (!skill || !skill->Owner)
        return;
    skill->Release();
    if (skill->SkillData().OrRLSkill == 1)
        ChangeLearnedCount(-1);
}

void RoguelikeSkillSystem::ChangeLearnedCount(int change) {
    m_LearnedRLCount += change;
    if (m_Owner)
        Events().Dispatch(BattleCommandEvent::RoguelikeSkillCountChange, m_Owner);
}

void RoguelikeSkillSystem::Update() {
    if (!m_Removed.empty()) {
        // Must come before the clearing, because it reads `Owner` through pointers to the skills
        // freed next.
        std::erase_if(m_Timed, [](const RoguelikeSkill* skill) { return !skill->Owner; });
        m_Removed.clear();
    }
    // The count is taken beforehand and the access goes by index, since a step may append to
    // `m_Timed`. A skill removed during the loop still exists, and its `OnUpdate` does nothing.
    for (std::size_t i = 0, count = m_Timed.size(); i < count; ++i)
        m_Timed[i]->OnUpdate();
}

void RoguelikeSkillSystem::Release() {
    // Cleared first, so that `AddSkill` refuses from here on.
    m_Owner = nullptr;
    for (const auto& skill : m_Starting)
        skill->Release();
    for (auto& skill : m_Skills)
        m_Removed.emplace_back(std::move(skill))->Release();
    m_Skills.clear();
}

std::vector<int> RoguelikeSkillSystem::SkillIds() const {
    std::vector<int> ids;
    for (const auto& skill : m_Skills)
        ids.push_back(skill->SkillData().ID);
    return ids;
}

bool RoguelikeSkillSystem::HasSkill(int skillId) const {
    return FindSkill(m_Skills, skillId) != m_Skills.end();
}
