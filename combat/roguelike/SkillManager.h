#pragma once

#include "framework/core/IModule.h"

class EntityManager;
struct PassiveSkillBusinessData;
struct PassiveSkillPoolBusinessData;
struct StoreBusinessData;

/// The picks of a run: draws the offers that the scripts' screens show, gives what is picked to the heroes, and keeps
/// it in a preference for a revived team or a resumed run.
class SkillManager : public LumoFramework::IModule {
public:
    using PoolEntries = std::vector<const PassiveSkillPoolBusinessData*>;
    /// Passive-skill ids, each with how often it was learned, in the order of their first learning.
    using LearnedSkills = std::vector<std::pair<int, int>>;

    static void Describe(Engine::TypeBuilder<SkillManager>& type);

    /// Begins a run: empties the learned list, but not its preference, and reseeds the game's chance. `chapterId` is
    /// the player's progress, which unlocks skills. `tankId` isn't used.
    void InitSkillPool(int storeId, int chapterId, int tankId, int poolLevel);
    void InitNormalSkillPool();
    int GetPoolLv() const { return m_PoolLevel; }

    // Offers, at most one from each pool of a store: the run's, that of an id, or the one given, which may be null.
    PoolEntries RandomNormalSkill() const;
    PoolEntries RandomNpcSkill(int storeId) const;
    PoolEntries RandomStoreSkill(const StoreBusinessData* store) const;
    static PoolEntries GetTempSkillPool(const std::vector<PassiveSkillPoolBusinessData>& entries);
    /// Removes the candidates that are among the offers, locked or exhausted.
    void FilterSkill(PoolEntries& candidates, const PoolEntries& offers) const;
    /// Null when nothing has any weight.
    static const PassiveSkillPoolBusinessData* GetRandomSkillWithWeight(const PoolEntries& candidates);

    /// Counts it, lets it replace a lower level of its family, gives it to the heroes, and saves.
    void LearnSkill(int skillId);
    /// The learned skill that this one would replace, or null.
    const PassiveSkillBusinessData* GetLearnnedSkill(int skillId) const;
    /// Adding and removing only reach the heroes whom the skill is for; the learned list stays as it is.
    void AddSkill(int skillId);
    void RemoveSkill(const PassiveSkillBusinessData& skill);

    const LearnedSkills& GetLearnedSkill() const { return m_LearnedSkill; }
    int GetLearnedSkillCount(int skillId) const;
    void SaveLearnedSkill() const;
    /// Reads the preference, and gives all that is learned to the heroes again.
    void InitLocalLearnedSkill();
    /// Empties only the preference.
    void ClearLearnedSkill();
    /// Empties the list too.
    void RecycleSkills();

    EntityManager* EntityMgr() const;

private:
    bool IsUnlocked(const PassiveSkillBusinessData& skill) const;
    bool IsExhausted(const PassiveSkillBusinessData& skill) const;
    /// Adds the entry, at 0, when there is none.
    int& LearnedCountOf(int skillId);

    int m_StoreId = 0;
    int m_ChapterId = 0;
    int m_PoolLevel = 0;
    const StoreBusinessData* m_NormalStoreData = nullptr;
    LearnedSkills m_LearnedSkill;
};
