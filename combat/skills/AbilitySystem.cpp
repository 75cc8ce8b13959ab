/*
 * Keeps one entity's abilities in a full list and in lists by kind, and decides which of them may
 * be cast. The public cast methods look an ability up and pass it to the private `Execute`, which
 * compares weights and then replaces the current ability, hands it the target or refuses. `Update`
 * drives the current ability and announces its end, while replaced ones wait in `m_Replaced` for
 * the next step. Casts and end listeners can call back into the system, so shared pointers are
 * copied before such calls and the state is compared again after them.
 */
#include "combat/skills/AbilitySystem.h"

#include "battle/entities/Entity.h"
#include "combat/skills/Ability.h"
#include "combat/skills/SkillSeconds.h"
#include "engine/core/Assert.h"
#include "framework/util/ScopeExit.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/SkillLookups.h"

#include <algorithm>

using namespace LumoFramework;

namespace {

// Level 1 is index 0, so with three abilities levels 1 to 3 are found, while 0 and 4 give null.
// `std::ssize` is signed, which keeps the comparison with a negative level correct.
Ability* AtLevel(const AbilitySystem::Abilities& abilities, int level) {
    return level >= 1 && level <= std::ssize(abilities) ? abilities[level - 1].get() : nullptr;
}

// Accepts null, so that the result of `Create` can be passed straight in.
bool Is(const std::shared_ptr<Ability>& ability, AbilityType kind) {
    return ability && ability->GetAbilityType() == kind;
}

} // namespace

AbilitySystem::AbilitySystem(Entity& owner) : m_Owner(&owner) {
    if (!owner.ActorData)
        return;
    // An ability of another kind in this list is made too, but stays in `m_AllAbility` alone
    // unless the second list names it. The order of ids in the row decides the levels.
    for (const int id : owner.ActorData->CommonAtk) {
        const auto ability = Create(id);
        if (Is(ability, AbilityType::Skill))
            m_SkillAbility.push_back(ability);
        else if (Is(ability, AbilityType::Normal))
            m_NormalAbility.push_back(ability);
    }
    for (const int id : owner.ActorData->TankSkill) {
        Create(id); // unless the first list has named it too
        // Searches by id rather than using what `Create` returns, which is null for an ability
        // that the first list has already made. The count below keeps an id that comes twice from
        // taking two levels.
        const auto ability = std::ranges::find(m_AllAbility, id, [](const auto& each) { return each->SkillData->ID; });
        if (ability != m_AllAbility.end() && Is(*ability, AbilityType::Initiative) &&
            std::ranges::count(m_InitiativeAbility, *ability) == 0)
            m_InitiativeAbility.push_back(*ability);
    }
}

std::shared_ptr<Ability> AbilitySystem::Create(int skillDataId) {
    const SkillBusinessData* row = Tables::Get<SkillBusinessDataList>().Get(skillDataId);
    if (!row || !m_Owner || GetAbility(skillDataId))
        return nullptr;
    return m_AllAbility.emplace_back(std::make_shared<Ability>(*m_Owner, *row));
}

void AbilitySystem::AddAbility(int skillDataId) {
    const auto ability = Create(skillDataId);
    if (Is(ability, AbilityType::Normal))
        m_NormalAbility.push_back(ability);
    else if (Is(ability, AbilityType::Skill))
        m_SkillAbility.push_back(ability);
    else if (Is(ability, AbilityType::Initiative))
        m_InitiativeAbility.push_back(ability);
}

// Later abilities of the same kind move down a level: after level 1 of three is removed, the old
// level 2 answers to level 1. The cool-down goes first, while the list still keeps the ability
// alive.
void AbilitySystem::RemoveAbility(int skillDataId) {
    if (Ability* ability = GetAbility(skillDataId))
        ability->RemoveCooldown();
    for (Abilities* abilities : {&m_AllAbility, &m_NormalAbility, &m_InitiativeAbility, &m_SkillAbility})
        std::erase_if(*abilities, [&](const auto& ability) { return ability->SkillData->ID == skillDataId; });
}

Ability* AbilitySystem::GetNormalAbility(int normalSkillLevel) const {
    return AtLevel(m_NormalAbility, normalSkillLevel);
}

Ability* AbilitySystem::GetInitiativeAbility(int initiativeSkillLevel) const {
    return AtLevel(m_InitiativeAbility, initiativeSkillLevel);
}

Ability* AbilitySystem::GetAbility(int id) const {
    for (const auto& ability : m_AllAbility)
        if (ability->SkillData->ID == id)
            return ability.get();
    return nullptr;
}

Ability* AbilitySystem::GetAbility(AbilityType kind) const {
    for (const auto& ability : m_AllAbility)
        if (Is(ability, kind))
            return ability.get();
    return nullptr;
}

float AbilitySystem::GetInitiativeSkillCD(int initiativeSkillLevel) const {
    const Ability* ability = GetInitiativeAbility(initiativeSkillLevel);
    return ability ? SkillSeconds(ability->SkillData->CD) : 0;
}

bool AbilitySystem::ExecuteNormalAbility(Entity* target, int normalSkillLevel) {
    return Execute(GetNormalAbility(normalSkillLevel), target);
}

bool AbilitySystem::ExecuteInitiativeAbility(Entity* target, int initiativeSkillLevel) {
    return Execute(GetInitiativeAbility(initiativeSkillLevel), target);
}

bool AbilitySystem::ExecuteAbility(int id, Entity* target) {
    return Execute(GetAbility(id), target);
}

// A current weight of 5 blocks a new 5 or 3, and only 6 or more gets through. A negative
// `ActDuration` marks the open-ended cast that takes the new target instead.
bool AbilitySystem::Execute(Ability* ability, Entity* target) {
    if (!ability)
        return false;
    if (m_CurAbility && m_CurAbility->SkillData->Weight >= ability->SkillData->Weight) {
        if (m_CurAbility->SkillData->ActDuration >= 0)
            return false;
        m_CurAbility->UpdateAbilityData(target);
        return true;
    }

    // Holds the ability through the whole cast, because a listener may remove it from the lists.
    // When `Begin` fails, the current cast has not been touched.
    const auto cast = std::static_pointer_cast<Ability>(ability->shared_from_this());
    if (!cast->Begin(target))
        return false;
    // Read only after `Begin`, which may itself have changed the current ability. Casting the same
    // ability again replaces nothing, and the one in `m_Ending` is left out because `Update` is
    // already ending it; queued as well, it would end twice.
    if (const auto replaced = m_CurAbility; replaced && replaced != cast) {
        if (replaced->SkillData->OrInterrupted == 1)
            replaced->StopAbility();
        if (m_Owner && replaced->Status() == AbilityStatus::Stopped && replaced.get() != m_Ending)
            m_Replaced.push_back(replaced);
    }
    if (m_Owner) // else the cast has despawned its caster
        m_CurAbility = cast;
    cast->StartTimeLine();
    return true;
}

void AbilitySystem::StopNormalAbility(int normalSkillLevel) {
    // With no such level and nothing current both sides are null, and the interrupt then does
    // nothing.
    if (GetNormalAbility(normalSkillLevel) == CurAbility())
        InterruptAbility();
}

void AbilitySystem::InterruptAbility() {
    if (m_CurAbility)
        m_CurAbility->StopAbility();
}

void AbilitySystem::Update() {
    // Comes before the early return, so that replaced abilities end even when nothing is current.
    EndReplaced();
    if (!m_CurAbility)
        return;
    TARN_ASSERT(m_Owner && m_Owner->IsInPlay(), m_CurAbility->SkillData->ID, m_Owner);
    const auto current = m_CurAbility;
    current->Update();
    const AbilityStatus status = current->Status();
    // If the step has put another ability in its place, `Execute` has already dealt with this one,
    // so its end must not be announced here.
    if (current != m_CurAbility || (status != AbilityStatus::Completed && status != AbilityStatus::Stopped))
        return;

    m_Ending = current.get();
    // The current ability is cleared only after `OnEnd`, so listeners still see it as current.
    const ScopeExit clear([&] {
        m_Ending = nullptr;
        if (m_CurAbility == current) // else a listener of the end has cast another
            m_CurAbility = nullptr;
    });
    current->OnEnd();
}

void AbilitySystem::EndReplaced() {
    // Listeners may replace further ones, which wait a step, or release the system.
    for (std::size_t left = m_Replaced.size(); left > 0 && !m_Replaced.empty(); --left) {
        // Copied and taken out before the call, because a listener may change the list. With two
        // waiting, a third added by the first one's listener stays for the next step, as `left`
        // started at 2.
        const auto ability = m_Replaced.front();
        m_Replaced.erase(m_Replaced.begin());
        ability->OnReplacedEnd();
    }
}

void AbilitySystem::Release() {
    // Clearing the owner first makes a nested or second call return at once. It also keeps a cast
    // started by a listener of the stop from becoming current or adding to the lists.
    if (!std::exchange(m_Owner, nullptr))
        return;
    InterruptAbility();
    m_CurAbility = nullptr;
    for (const auto& ability : m_AllAbility)
        ability->RemoveCooldown();
    for (Abilities* abilities : {&m_AllAbility, &m_NormalAbility, &m_InitiativeAbility, &m_SkillAbility, &m_Replaced})
        abilities->clear();
}
