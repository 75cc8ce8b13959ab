/*
 * Draws skill offers from weighted pools and keeps the list of what was learned in a run.
 * `InitSkillPool` must come first, since the draws depend on its store, chapter and pool level. A
 * draw goes through the pools of a store, drops what can't be offered and picks one entry by
 * weight. Learning changes the list, then the heroes' own roguelike systems, then the saved
 * preference, from which `InitLocalLearnedSkill` can rebuild the first two. The table rows are
 * used through pointers and aren't copied.
 */
#include "combat/roguelike/SkillManager.h"

#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/state/BattleManager.h"
#include "battle/state/EntitySignals.h"
#include "combat/roguelike/RoguelikeSkillSystem.h"
#include "engine/core/Describe.h"
#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "framework/commands/CommandChannel.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/SkillLookups.h"

#include <fmt/core.h>

#include <algorithm>
#include <climits>
#include <ranges>

using namespace Engine;
using namespace LumoFramework;

namespace {

// The `TankSkillLevel` that waives the level test in `TankQualifies`.
constexpr int NoSkillLevelNeeded = -1;

// The result may be null for an id without a row, and the callers test for that.
const PassiveSkillBusinessData* SkillRow(int skillId) {
    return Tables::Get<PassiveSkillBusinessDataList>().Get(skillId);
}

const EntityManager::Entities& Heroes() {
    return InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Hero);
}

/// The heroes whom a skill is for: all, or the one tank that it names. One that names several reaches nobody.
std::vector<LifeHandle<HeroEntity>> ReceiversOf(const PassiveSkillBusinessData& skill) {
    // Handles are collected before anything is done to the heroes, so callers can test each one
    // again at its turn. An entry may be empty: the named tank may not be in the battle, or the
    // cast may fail.
    std::vector<LifeHandle<HeroEntity>> heroes;
    if (skill.UnlockRole.size() == 1)
        heroes.emplace_back(InjectorFactory::Get<EntityManager>().GetEntityByID<HeroEntity>(skill.UnlockRole[0]));
    if (skill.UnlockRole.empty())
        for (Entity* entity : Heroes())
            heroes.emplace_back(dynamic_cast<HeroEntity*>(entity));
    return heroes;
}

/// A test of skill ids: whether that hero has it.
auto IsSkillOf(const HeroEntity& hero) {
    // The lambda holds the hero by reference, so it must not outlive the hero. A hero without a
    // roguelike system has no skills.
    return [&hero](int skillId) { return hero.RoguelikeSystem && hero.RoguelikeSystem->HasSkill(skillId); };
}

/// A skill for all needs one hero with every skill that it builds on.
bool TeamQualifies(const PassiveSkillBusinessData& skill) {
    // The skills can't be spread over the team: if A and B are needed, one hero with A and another
    // with B don't qualify. A skill that builds on nothing passes with any hero, but an empty team
    // fails.
    return std::ranges::any_of(Heroes(), [&](const Entity* entity) {
        const auto* hero = dynamic_cast<const HeroEntity*>(entity);
        return hero && std::ranges::all_of(skill.UnlockSkill, IsSkillOf(*hero));
    });
}

/// A skill for certain tanks asks the first of them in the team, and one of the skills that it builds on is enough.
bool TankQualifies(const PassiveSkillBusinessData& skill) {
    // The order of the hero group decides, not the order in `UnlockRole`. Later tanks that match
    // aren't asked, even when this one fails.
    const auto tank = std::ranges::find_if(
        Heroes(), [&](const Entity* entity) { return std::ranges::count(skill.UnlockRole, entity->ActorData->ID); });
    if (tank == Heroes().end())
        return false;
    const auto* hero = dynamic_cast<const HeroEntity*>(*tank);
    if (!hero)
        return true;
    if (skill.TankSkillLevel != NoSkillLevelNeeded && hero->InitiativeSkillLevel < skill.TankSkillLevel)
        return false;
    // The empty list needs its own test, because `any_of` over nothing is false and would lock a
    // skill that builds on nothing.
    return skill.UnlockSkill.empty() || std::ranges::any_of(skill.UnlockSkill, IsSkillOf(*hero));
}

/// What a script's card shows of a skill that would be learned once more; none for an unknown id.
Value LookOf(const SkillManager& skills, int skillId) {
    const PassiveSkillBusinessData* skill = Tables::Row<PassiveSkillBusinessDataList>(skillId);
    if (!skill)
        return {};
    const auto learned = static_cast<std::size_t>(skills.GetLearnedSkillCount(skillId));
    // The count so far is the index of the next description, held at the last one. With three
    // descriptions, a skill not yet learned shows index 0, and one learned five times shows index
    // 2. Emptiness is tested first, since `size() - 1` would wrap around.
    const int description = skill->Des.empty() ? -1 : skill->Des[std::min(learned, skill->Des.size() - 1)];
    return Value(
        ValueMap{{"Name", skill->Name}, {"Des", description}, {"Icon", skill->Icon}, {"Quality", skill->Quality}});
}

} // namespace

// The quoted names are what callers by name use, so they must stay when a C++ method is renamed.
// `GetLearnedSkill` hands out a map built from the list, so changes to it don't reach the manager.
void SkillManager::Describe(TypeBuilder<SkillManager>& type) {
    type.Base<IModule>()
        .Method("InitSkillPool", &SkillManager::InitSkillPool)
        .Method("RandomNormalSkill", &SkillManager::RandomNormalSkill)
        .Method("RandomNpcSkill", &SkillManager::RandomNpcSkill)
        .Method("RandomStoreSkill", &SkillManager::RandomStoreSkill)
        .Method("LearnSkill", &SkillManager::LearnSkill)
        .Method("SaveLearnedSkill", &SkillManager::SaveLearnedSkill)
        .Method("InitLocalLearnedSkill", &SkillManager::InitLocalLearnedSkill)
        .Method(
            "GetLearnedSkill",
            [](const SkillManager& self) { return ValueMap(self.m_LearnedSkill.begin(), self.m_LearnedSkill.end()); })
        .Method("GetLearnedSkillCount", &SkillManager::GetLearnedSkillCount)
        .Method("GetSkillLook", [](const SkillManager& self, int skillId) { return LookOf(self, skillId); })
        .Method("GetPoolLv", &SkillManager::GetPoolLv)
        .Method("ClearLearnedSkill", &SkillManager::ClearLearnedSkill)
        .Method("RecycleSkills", &SkillManager::RecycleSkills)
        .Property("EntityMgr", &SkillManager::EntityMgr);
}

void SkillManager::InitSkillPool(int storeId, int chapterId, int /*tankId*/, int poolLevel) {
    m_StoreId = storeId;
    m_ChapterId = chapterId;
    m_PoolLevel = poolLevel;
    m_LearnedSkill.clear();
    Random::SeedFromClock();
    // Needs `m_StoreId` to be set already, because it looks up the store by that field.
    InitNormalSkillPool();
}

void SkillManager::InitNormalSkillPool() {
    m_NormalStoreData = Tables::Get<StoreBusinessDataList>().Get(m_StoreId);
}

SkillManager::PoolEntries SkillManager::RandomNormalSkill() const {
    return RandomStoreSkill(m_NormalStoreData);
}

SkillManager::PoolEntries SkillManager::RandomNpcSkill(int storeId) const {
    return RandomStoreSkill(Tables::Get<StoreBusinessDataList>().Get(storeId));
}

// Pools are handled in the store's order, and earlier offers are passed to the filter, so two
// pools that share a skill can't both offer it. A pool with nothing left is passed over, which
// makes the result shorter than the list of pools.
SkillManager::PoolEntries SkillManager::RandomStoreSkill(const StoreBusinessData* store) const {
    PoolEntries offers;
    if (!store)
        return offers;
    for (const int poolId : store->PassiveSkillPool) {
        const auto* entries = Tables::Get<PassiveSkillPoolBusinessDataList>().Get(poolId, m_PoolLevel);
        PoolEntries candidates = entries ? GetTempSkillPool(*entries) : PoolEntries();
        FilterSkill(candidates, offers);
        if (candidates.empty())
            continue;
        if (const PassiveSkillPoolBusinessData* drawn = GetRandomSkillWithWeight(candidates))
            offers.push_back(drawn);
    }
    return offers;
}

// The result points into `entries`, so that vector must outlive it and stay unchanged. Filtering
// then removes pointers and leaves the table as it is.
SkillManager::PoolEntries SkillManager::GetTempSkillPool(const std::vector<PassiveSkillPoolBusinessData>& entries) {
    PoolEntries pool;
    for (const PassiveSkillPoolBusinessData& entry : entries)
        pool.push_back(&entry);
    return pool;
}

void SkillManager::FilterSkill(PoolEntries& candidates, const PoolEntries& offers) const {
    std::erase_if(candidates, [&](const PassiveSkillPoolBusinessData* candidate) {
        const int skillId = candidate->PassiveSkillID;
        const PassiveSkillBusinessData* skill = SkillRow(skillId);
        // The row test must come first, as the two last tests dereference `skill`.
        return !skill || std::ranges::count(offers, skillId, &PassiveSkillPoolBusinessData::PassiveSkillID) ||
               !IsUnlocked(*skill) || IsExhausted(*skill);
    });
}

bool SkillManager::IsUnlocked(const PassiveSkillBusinessData& skill) const {
    return m_ChapterId >= skill.UnlockChapter &&
           (skill.UnlockRole.empty() ? TeamQualifies(skill) : TankQualifies(skill));
}

// Tells whether a skill can't be offered again, either because it was learned `MaxNum` times or
// because a higher level of its `KindID` is in the list.
bool SkillManager::IsExhausted(const PassiveSkillBusinessData& skill) const {
    bool isOutgrown = false;
    for (const auto& [skillId, count] : m_LearnedSkill) {
        // Its own entry decides alone, even if a higher level was met before. With a `MaxNum` of
        // 3, a count of 2 still allows an offer and a count of 3 doesn't.
        if (skillId == skill.ID)
            return count >= skill.MaxNum;
        const PassiveSkillBusinessData* learned = SkillRow(skillId);
        isOutgrown |= learned && learned->KindID == skill.KindID && learned->KindLv > skill.KindLv;
    }
    return isOutgrown;
}

const PassiveSkillPoolBusinessData* SkillManager::GetRandomSkillWithWeight(const PoolEntries& candidates) {
    // Summed in 64 bits, so that many large weights can't overflow before the clamp brings the
    // bound back into `int`.
    std::int64_t sum = 0;
    for (const PassiveSkillPoolBusinessData* candidate : candidates)
        sum += candidate->Weight;
    const int draw = Random::Range(1, static_cast<int>(std::clamp<std::int64_t>(sum + 1, 1, INT_MAX)));

    // The first running total that reaches the draw wins. With weights 10, 30 and 60 and a draw of
    // 35, the totals are 10 and then 40, so the second entry is taken. As the draw starts at 1, a
    // weight of 0 can't win.
    std::int64_t reached = 0;
    for (const PassiveSkillPoolBusinessData* candidate : candidates) {
        reached += candidate->Weight;
        if (reached >= draw)
            return candidate;
    }
    return nullptr;
}

void SkillManager::LearnSkill(int skillId) {
    Battle().IsTeamRestored = false; // a new skill heals
    ++LearnedCountOf(skillId);
    // If level 1 of a kind is in the list and level 2 is learned, level 1 leaves the list and the
    // heroes before level 2 is added. Learning the same skill again replaces nothing, as its level
    // isn't lower than itself.
    if (const PassiveSkillBusinessData* replaced = GetLearnnedSkill(skillId)) {
        std::erase_if(m_LearnedSkill, [replaced](const auto& entry) { return entry.first == replaced->ID; });
        // `replaced` points to a table row, not into the list, so it is still valid after the
        // erasure.
        RemoveSkill(*replaced);
    }
    AddSkill(skillId);
    SaveLearnedSkill();
}

const PassiveSkillBusinessData* SkillManager::GetLearnnedSkill(int skillId) const {
    const PassiveSkillBusinessData* skill = SkillRow(skillId);
    if (!skill)
        return nullptr;
    // Searched from the end, so among several lower levels the one that entered the list last is
    // returned, and just that one.
    for (const auto& entry : std::views::reverse(m_LearnedSkill)) {
        const PassiveSkillBusinessData* learned = SkillRow(entry.first);
        if (learned && learned->KindID == skill->KindID && learned->KindLv < skill->KindLv)
            return learned;
    }
    return nullptr;
}

void SkillManager::AddSkill(int skillId) {
    const PassiveSkillBusinessData* skill = SkillRow(skillId);
    if (!skill)
        return;
    // The signal is posted for each receiver that still exists, also for one without a roguelike
    // system. The second test of the handle covers a hero that went while the skill was being
    // added.
    for (const LifeHandle<HeroEntity>& hero : ReceiversOf(*skill)) {
        if (hero && hero->RoguelikeSystem)
            hero->RoguelikeSystem->AddSkill(skillId);
        if (hero)
            Post<PlayerLearnSkillEffectSignal>(hero.Get());
    }
}

void SkillManager::RemoveSkill(const PassiveSkillBusinessData& skill) {
    for (const LifeHandle<HeroEntity>& hero : ReceiversOf(skill))
        if (hero && hero->RoguelikeSystem)
            hero->RoguelikeSystem->RemoveSkill(skill.ID);
}

int SkillManager::GetLearnedSkillCount(int skillId) const {
    const auto entry = std::ranges::find(m_LearnedSkill, skillId, &LearnedSkills::value_type::first);
    return entry != m_LearnedSkill.end() ? entry->second : 0;
}

// The reference points into the vector, so use it at once: adding or erasing an entry may
// invalidate it.
int& SkillManager::LearnedCountOf(int skillId) {
    const auto entry = std::ranges::find(m_LearnedSkill, skillId, &LearnedSkills::value_type::first);
    return entry != m_LearnedSkill.end() ? entry->second : m_LearnedSkill.emplace_back(skillId, 0).second;
}

// Writes `id,count;` for each entry in list order, such as `101,2;205,1;`. `InitLocalLearnedSkill`
// reads this format, so the two must change together.
void SkillManager::SaveLearnedSkill() const {
    std::string text;
    for (const auto& [skillId, count] : m_LearnedSkill)
        text += fmt::format("{},{};", skillId, count);
    UPlayerPrefs::SetString(PrefsConst::Skill_LearnedSkills, text);
}

void SkillManager::InitLocalLearnedSkill() {
    const std::string text = UPlayerPrefs::GetString(PrefsConst::Skill_LearnedSkills);
    if (text.empty())
        return;
    for (const auto part : std::views::split(text, ';')) {
        const std::string_view piece(part.begin(), part.end());
        // The last `;` leaves an empty piece at the end, which has no comma and is skipped here.
        // Pieces whose numbers can't be parsed are skipped below.
        const std::size_t comma = piece.find(',');
        if (comma == std::string_view::npos)
            continue;
        const std::optional skillId = ParsePaddedNumber<int>(piece.substr(0, comma));
        const std::optional count = ParsePaddedNumber<int>(piece.substr(comma + 1));
        // Sets the count instead of adding to it, so reading the same text twice doesn't double
        // the list.
        if (skillId && count)
            LearnedCountOf(*skillId) = *count;
    }
    // A copy: a script that hears of a new skill may learn or forget others.
    for (const auto& [skillId, count] : LearnedSkills(m_LearnedSkill))
        for (int i = 0; i < count; ++i)
            AddSkill(skillId);
}

void SkillManager::ClearLearnedSkill() {
    UPlayerPrefs::SetString(PrefsConst::Skill_LearnedSkills, "");
}

void SkillManager::RecycleSkills() {
    // Works on the list and the preference only; the heroes' roguelike systems aren't told.
    m_LearnedSkill.clear();
    ClearLearnedSkill();
}

EntityManager* SkillManager::EntityMgr() const {
    return &InjectorFactory::Get<EntityManager>();
}
