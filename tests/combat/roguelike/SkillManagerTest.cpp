/*
 * Checks how SkillManager draws passive skills from weighted pools, leaves out those that are
 * locked or used up, and turns a pick into a saved count and a skill on the heroes. Each test
 * first adds its table rows and then calls Begin(), which starts the game with two heroes and
 * opens the pools for chapter 5 at pool level 1. After that the manager is driven by direct calls,
 * signals or Lua, and the outcome is read from the offers, the heroes' RoguelikeSystem and the
 * stored string.
 */
#include "combat/roguelike/SkillManager.h"

#include "combat/roguelike/SkillSignals.h"
#include "engine/core/Random.h"
#include "engine/script/ScriptState.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "shell/script/LuaManager.h"
#include "tables/lookups/SkillLookups.h"
#include "tests/support/game/CombatArena.h"

#include <set>

using namespace Engine;
using namespace LumoFramework;

namespace {

class Picks : public CombatArena {
protected:
    // A and Store may share a number because one is the ID of a skill and the other the ID of a
    // Store row.
    static constexpr int A = 900001, B = 900002, C = 900003, Store = 900001, MateId = 900011;
    // The string under this key is a run of "id,count;" entries, in the order in which the skills
    // were first learned.
    static constexpr char Key[] = "Skill_LearnedSkills";

    void Offer(int poolId, int skillId, int weight = 1, int level = 1) {
        AddRow("PassiveSkillPool", fmt::format("ID={0} PoolID={1} Lv={2} PassiveSkillID={3} Weight={4}", m_NextEntry++,
                                               poolId, level, skillId, weight));
    }
    // m_Hero and m_Mate are unset until this has run, so a test must not touch them earlier.
    void Begin() {
        AddHeroRows(MateId);
        Start();
        m_Hero = &Hero();
        m_Mate = &Hero(MateId);
        Manager().InitSkillPool(Store, /*chapterId=*/5, /*tankId=*/0, /*poolLevel=*/1);
    }
    static SkillManager& Manager() { return InjectorFactory::Get<SkillManager>(); }
    static std::vector<int> Ids(const SkillManager::PoolEntries& entries) {
        std::vector<int> ids;
        for (const PassiveSkillPoolBusinessData* entry : entries)
            ids.push_back(entry->PassiveSkillID);
        return ids;
    }

    HeroEntity *m_Hero, *m_Mate;

private:
    int m_NextEntry = 900000;
};

// Of the four pools only 900011 and 900013 can offer something. 900012 holds a level 2 entry while
// the pool level is 1, and 900014 holds only weight 0. 900013 must skip the skill that the first
// pool gave and also 900099, which has no skill row, so it is left with exactly one candidate.
TEST_F(Picks, EachPoolOffersOneSkillByWeightAndNoneTwice) {
    for (const int id : {A, B, C})
        PassiveRow(id);
    AddRow("Store", "ID=900001 PassiveSkillPool=900011|900012|900013|900014");
    Offer(900011, A, 0), Offer(900011, B, 5), Offer(900011, C, 5);
    Offer(900012, A, 1, /*level=*/2);
    Offer(900013, B), Offer(900013, C), Offer(900013, 900099);
    Offer(900014, A, 0);
    Begin();
    // The weights 5 and 5 are summed in row order: the draws 1 to 5 give B and 6 to 10 give C. A,
    // with weight 0, takes no share of the range.
    for (const auto& [draw, offers] : {std::pair(1, std::vector{B, C}), {5, {B, C}}, {6, {C, B}}, {10, {C, B}}}) {
        Random::Script({static_cast<double>(draw)});
        EXPECT_EQ(Ids(Manager().RandomNormalSkill()), offers) << "draw " << draw;
    }
    EXPECT_TRUE(Manager().RandomNpcSkill(Store + 1).empty());

    std::set<int> firstOffers;
    for (int i = 0; i < 200; ++i) {
        const std::vector<int> offers = Ids(Manager().RandomNpcSkill(Store));
        ASSERT_EQ(offers.size(), 2u);
        firstOffers.insert(offers[0]);
    }
    EXPECT_EQ(firstOffers, (std::set{B, C}));
}

// Without UnlockRole one hero must hold all the UnlockSkill ids: 900101 and 900102 pass, 900101
// and 900103 are split between the two heroes and fail. With a role named, the mate passes with
// 900103 alone, but naming 900001 too fails because that hero lacks it. TankSkillLevel counts only
// beside a role, so 9 on its own locks nothing.
TEST_F(Picks, LockedAndExhaustedSkillsAreNotOffered) {
    // The first hero has the skills 900101 and 900102, the second 900103; both have an initiative skill of level 2.
    const struct {
        const char* Row;
        bool IsOffered;
        int Learned = 0;
    } cases[] = {{"UnlockChapter=5", true},
                 {"UnlockChapter=6", false},
                 {"UnlockSkill=900101|900102", true},
                 {"UnlockSkill=900101|900103", false},
                 {"TankSkillLevel=9", true},
                 {"UnlockRole=900011", true},
                 {"UnlockRole=900012", false},
                 {"UnlockRole=900011 TankSkillLevel=2", true},
                 {"UnlockRole=900011 TankSkillLevel=3", false},
                 {"UnlockRole=900011 UnlockSkill=900101|900103", true},
                 {"UnlockRole=900011|900001 UnlockSkill=900103", false},
                 {"MaxNum=2", true, 1},
                 {"MaxNum=2", false, 2},
                 {"KindID=7 KindLv=1", false},
                 {"KindID=7 KindLv=2", true},
                 {"KindID=7 KindLv=3", true}};
    for (int id = A; const auto& test : cases)
        PassiveRow(id++, test.Row);
    for (const int id : {900101, 900102, 900103})
        PassiveRow(id);
    PassiveRow(900104, "KindID=7 KindLv=2");
    Begin();
    m_Hero->RoguelikeSystem->AddSkill(900101), m_Hero->RoguelikeSystem->AddSkill(900102);
    m_Mate->RoguelikeSystem->AddSkill(900103);
    m_Hero->InitiativeSkillLevel = m_Mate->InitiativeSkillLevel = 2;
    // 900199 has no row, so the filter has to cope with a learned id that it can't look up. 900104
    // sets the learned level of kind 7 to 2, which rules out level 1 but neither 2 nor 3.
    Manager().LearnSkill(900199), Manager().LearnSkill(900104);
    for (int id = A; const auto& test : cases) {
        for (int i = 0; i < test.Learned; ++i)
            Manager().LearnSkill(id);
        PassiveSkillPoolBusinessData entry;
        entry.PassiveSkillID = id++;
        SkillManager::PoolEntries candidates{&entry};
        Manager().FilterSkill(candidates, {});
        EXPECT_EQ(!candidates.empty(), test.IsOffered) << test.Row;
    }
}

// Learning B, level 2 of kind 7, drops A from the heroes and from the saved string, although A had
// been learned twice. Ids that reach no hero are still saved: 900099 without a row, 900004 with
// two roles and 900005 with an absent one. The effect signals are therefore "hm" for each A, "m"
// for C and "hm" for B.
TEST_F(Picks, APickReplacesItsLowerLevelAndReachesTheHeroesThatItIsFor) {
    PassiveRow(A, "KindID=7 KindLv=1");
    PassiveRow(B, "KindID=7 KindLv=2");
    PassiveRow(C, "UnlockRole=900011");
    PassiveRow(900004, "UnlockRole=900001|900011");
    PassiveRow(900005, "UnlockRole=900012");
    Begin();
    std::string shown;
    SignalOf<PlayerLearnSkillEffectSignal>().AddListener([&](Entity* hero) { shown += hero == m_Hero ? 'h' : 'm'; });
    for (const int id : {A, A, 900099, C, 900004, 900005})
        Manager().LearnSkill(id);
    Post<LearnSkillSignal>(B);

    EXPECT_EQ(UPlayerPrefs::GetString(Key), "900099,1;900003,1;900004,1;900005,1;900002,1;");
    EXPECT_EQ(m_Hero->RoguelikeSystem->SkillIds(), std::vector{B});
    EXPECT_EQ(m_Mate->RoguelikeSystem->SkillIds(), (std::vector{C, B}));
    EXPECT_EQ(shown, "hmhmmhm");

    Post<RecycleSkillAllSignal>();
    EXPECT_EQ(UPlayerPrefs::GetString(Key), "");
    EXPECT_EQ(Manager().GetLearnedSkillCount(B), 0);
}

TEST_F(Picks, SavedPicksComeBackAndScriptsPickFromTheStagesStore) {
    PassiveRow(A), PassiveRow(B, "OrRLSkill=1"), PassiveRow(C);
    AddRow("Stage", "ID=900000 SkillPoolStore=900002");
    AddRow("Store", "ID=900002 PassiveSkillPool=900011");
    Offer(900011, C, 1, /*level=*/3);
    Begin();
    // Loading must skip the empty entry, the one without a comma and the one whose count is no
    // number, and keep the two good ones. B counts twice towards LearnedRLCount() but is listed
    // once.
    UPlayerPrefs::SetString(Key, "900001,1;;junk;900003,x;900002,2;");
    Battle().SetSkillPoolLevel(3);
    Post<InitSkillSignal>();
    Manager().InitLocalLearnedSkill();
    EXPECT_EQ(m_Mate->RoguelikeSystem->SkillIds(), (std::vector{A, B}));
    EXPECT_EQ(m_Mate->RoguelikeSystem->LearnedRLCount(), 2);

    // Begin() left the pool level at 1 and the store at 900001, so the level 3 and the offer of C
    // show that InitSkillSignal took both from the battle and its stage. The script then learns C
    // once and A a second time.
    InjectorFactory::Get<LuaManager>().State().DoString(R"(
        local manager = LumoFramework.InjectorFactory.GetInstanceInLua("SkillManager")
        assert(manager:GetLearnedSkill()[900002] == 2 and manager:GetPoolLv() == 3)
        assert(#manager:RandomStoreSkill(nil) == 0 and manager:RandomNpcSkill(900002)[1].Cost == 0)
        manager:LearnSkill(manager:RandomNormalSkill()[1].PassiveSkillID)
        LumoFramework.InjectorFactory.GetInstanceInLua("LearnSkillSignal"):Dispatch(900001))",
                                                        "test");
    EXPECT_EQ(UPlayerPrefs::GetString(Key), "900001,2;900002,2;900003,1;");
}

} // namespace
