/*
 * Runs a hero's passive skills in a battle built from table rows written as text, and checks when
 * they fire, when they end and what they leave on their targets. A test adds its rows first, then
 * calls Begin, which starts the arena and fills the pointers to heroes and enemies, and only then
 * adds skills by id. Tell turns a short phrase into a signal or event without doing what it names,
 * so a test can choose its triggers exactly. Outcomes are read from TriggerCount, Triggered, the
 * skill list and the buffs on the entities. Buffs set off by a buff's hit are queued and show only
 * after a buff step.
 */
#include "combat/roguelike/RoguelikeSkill.h"
#include "battle/state/BattleCommandEvent.h"
#include "combat/skills/AbilitySystem.h"
#include "combat/skills/SkillTimeLineSystem.h"
#include "engine/core/Random.h"
#include "tables/lookups/SkillLookups.h"
#include "tests/support/game/CombatArena.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

using Event = BattleCommandEvent;

class Roguelike : public CombatArena {
protected:
    // Numbers are shared on purpose of brevity between tables: A equals Initiative and B equals
    // Normal. So 900001 may be a passive skill, a buff, a time line or an ability, depending on
    // the call or column it stands in.
    static constexpr int A = 900001, B = 900002, C = 900003, Initiative = 900001, Normal = 900002;

    // Call it once the test's own rows are in, and before using any pointer below. The two Skill
    // rows give Tell its abilities, and the two hero rows allow Hero(900011) and Hero(900012).
    void Begin() {
        AddRow("Skill", "ID=900001 Kind=4");
        AddRow("Skill", "ID=900002 Kind=1");
        for (const int id : {900011, 900012})
            AddHeroRows(id);
        Start();
        m_Hero = &Hero();
        m_Mate = &Hero(900011);
        m_Foe = &Enemy();
        m_OtherFoe = &Enemy();
        // What sets the rune apart is its entity type: killing it must not fire code 2 as killing
        // an enemy does, and its casts fire code 30.
        m_Rune = &SceneObject::Create("Rune").AddComponent<Entity>();
        m_Rune->Init(9999, EnemyId, EntityType::Rune);
    }

    RoguelikeSkillSystem& Skills() const { return *m_Hero->RoguelikeSystem; }
    // The id must be among the hero's skills, as the result of the search is dereferenced without
    // a look at the end of the list.
    const RoguelikeSkill& Skill(int id) const {
        return **std::ranges::find(Skills().Skills(), id, [](const auto& skill) { return skill->SkillData().ID; });
    }

    /// Announces something, without doing it. Hits are "begin", "taken" and "dealt", followed by what marks them.
    /// With "mate's" in it, it is about the other hero; with "other", about the other enemy.
    void Tell(std::string_view what) const {
        // Words are found anywhere in the phrase, so their order is free except for the event
        // name, which must come first. Adding " mate's" at the end therefore changes whom a phrase
        // is about and not what happens.
        const auto says = [what](std::string_view word) { return what.find(word) != std::string_view::npos; };
        Entity* hero = says("mate's") ? m_Mate : m_Hero;
        Entity* foe = says("other") ? m_OtherFoe : m_Foe;
        // A heal is negative damage and wins over a miss, which is 0; all else is a hit of 5. The
        // marks are set independently, so "heal crit" gives -5 with Crit set.
        DamageResult hit(says("heal") ? -5 : says("miss") ? 0 : 5);
        hit.Miss = says("miss"), hit.Crit = says("crit"), hit.Parry = says("parry"), hit.FromBuff = says("buff");
        hit.DamageType = says("initiative") ? DamageType::Initiative
                         : says("skill")    ? DamageType::Skill
                                            : DamageType::Normal;
        const int ability = says("initiative") ? Initiative : Normal;
        // The hero must own the ability before "cast" can look it up. This runs for the other
        // phrases too, so the hero has the ability after whatever is told.
        hero->GetAbilitySystem()->AddAbility(ability);

        // In the damage signals the one who is hit comes first, so "taken" and "dealt" differ only
        // in the order of hero and foe. For an attack the attacker comes first, and for a death
        // the dead one, followed by the killer or null.
        if (says("begin"))
            Post<EntityBeHitSignal>(hero, foe, hit);
        else if (says("taken"))
            Post<EntityApplyDamageSignal>(hero, foe, hit);
        else if (says("dealt"))
            Post<EntityApplyDamageSignal>(foe, hero, hit);
        else if (says("perform"))
            Post<EntityPerformDamageSignal>(foe, hero);
        else if (says("attack"))
            Post<HeroAttackSignal>(hero, foe);
        else if (what.starts_with("kill"))
            Post<EntityDeadSignal>(says("rune") ? m_Rune : foe, hero);
        else if (says("death"))
            Post<EntityDeadSignal>(hero, nullptr);
        else if (says("cast"))
            Post<EntityUseSkillSignal>(says("rune") ? m_Rune : hero, hero->GetAbilitySystem()->GetAbility(ability));
        else if (says("finish"))
            Post<EntityAttackFinishSignal>(hero, says("initiative") ? AbilityType::Initiative : AbilityType::Normal);
        else if (!what.empty())
            Events().Dispatch(what.substr(0, what.find(' ')), says("foe")    ? Value(foe)
                                                              : says("text") ? "x"
                                                                             : Value(hero));
    }

    // Filled by Begin. An enemy's pointer may later stand for a new enemy, as a despawned one can
    // be replaced at the same address.
    HeroEntity *m_Hero, *m_Mate;
    Entity *m_Foe, *m_OtherFoe, *m_Rune;
};

TEST_F(Roguelike, EachEventFiresItsTriggersAndNoOthers) {
    // For each code, one skill buffs its owner and one the trigger's target.
    constexpr int Own = 900100, Aimed = 900200, Codes = 38;
    // Skill and buff share an id, so a buff tells which skill fired. Code 4 gives skill 900104
    // with Target=1, which puts buff 900104 on the owner, and skill 900204 with Target=3, which
    // puts buff 900204 on the enemy.
    for (int code = 1; code <= Codes; ++code) {
        for (const int first : {Own, Aimed}) {
            BuffRow(first + code);
            PassiveRow(first + code, fmt::format("Method={0}|1 Result=2 ResultNum={1} Target={2}", code, first + code,
                                                 first == Own ? 1 : 3));
        }
    }
    Begin();
    // "t": with the enemy as target. "q": its buffs are queued.
    const std::pair<std::string, std::string> cases[] = {
        {"kill", "2t"},
        {"kill rune", ""},
        {"death", "15"},
        {"attack", "3 21"},
        {"perform", "25t"},
        {"begin", "4t"},
        {"begin heal", ""},
        {"begin miss buff", "16q"},
        {"begin miss crit", ""},
        {"begin parry buff", "4tq 17q"},
        {"taken", "19"},
        {"taken crit buff", "5tq 19q"},
        {"taken heal buff", "19q 28q"},
        {"taken miss", ""},
        {"dealt", "6t 26t 34t"},
        {"dealt crit buff", "6tq 7tq 26tq 34tq 35tq 36tq"},
        {"dealt initiative", "32t 34t"},
        {"dealt initiative crit buff", "32tq 33tq 34tq 35tq 36tq"},
        {"dealt skill", ""},
        {"dealt skill crit", "36t"},
        {"dealt heal crit", ""},
        {"finish", "27"},
        {"finish initiative", ""},
        {"cast", ""},
        {"cast initiative", "31q"},
        {"cast rune", "30"},
        {"EnterNewLevel", "8"},
        {"BattleGoldChange", "20"},
        {"ClearEnemy", "24"},
        {"AddEntity foe", "22t"},
        {"AddEntity", ""},
        {"RoguelikeSkillCountChange", "23"},
        {"AddShield", "29"},
        {"AddShield text", ""},
        {"GetBackBullet", "37"},
    };
    // Adds all the skills afresh, tells one event and returns the codes that fired in the notation
    // of the table. What it added is removed again at the end, so that no case sees the buffs of
    // the one before.
    const auto fired = [&](const std::string& what) {
        for (int code = 1; code <= Codes; ++code)
            Skills().AddSkill(Own + code), Skills().AddSkill(Aimed + code);
        Tell(what);
        // Starts with one unused entry, so that the index is the code itself.
        std::vector<bool> cameAtOnce(1);
        for (int code = 1; code <= Codes; ++code)
            cameAtOnce.push_back(Has(*m_Hero, Own + code));
        // Queued buffs arrive here. A buff that is there now but was missing in cameAtOnce gets
        // its "q".
        StepBuffs(*m_Hero), StepBuffs(*m_Foe);
        std::vector<std::string> codes;
        for (int code = 1; code <= Codes; ++code) {
            if (Has(*m_Hero, Own + code))
                codes.push_back(
                    fmt::format("{0}{1}{2}", code, Has(*m_Foe, Aimed + code) ? "t" : "", cameAtOnce[code] ? "" : "q"));
            Skills().RemoveSkill(Own + code), Skills().RemoveSkill(Aimed + code);
            m_Hero->GetBuffSystem()->RemoveBuff(Own + code), m_Foe->GetBuffSystem()->RemoveBuff(Aimed + code);
        }
        return fmt::format("{0}", fmt::join(codes, " "));
    };
    for (const auto& [what, codes] : cases) {
        EXPECT_EQ(fired(what), codes) << what;
        // These codes do not ask which hero an event is about, so the same phrase with "mate's"
        // must give the same result. The others must stay silent when it is the other hero's
        // event.
        const bool isForAll = codes == "8" || codes == "20" || codes == "22t" || codes == "24" || codes == "30";
        EXPECT_EQ(fired(what + " mate's"), isForAll ? codes : "") << what << " of the other hero";
    }
}

TEST_F(Roguelike, ADirectFiringReachesAllButTheKindsThatNeedAnEntity) {
    // The last row, 38, is no code of its own: it repeats method 1 without the "|1". Method 1 with
    // its number fires directly, and without it does not, which is why 38 is expected among the
    // silent ones.
    for (int code = 0; code <= 37; ++code)
        PassiveRow(A + code, fmt::format("Method={0}|1 OrTriggerDirectly=1", code));
    PassiveRow(A + 38, "Method=1 OrTriggerDirectly=1");
    Begin();
    std::vector<int> silent;
    for (int code = 0; code <= 38; ++code) {
        Skills().AddSkill(A + code);
        if (Skill(A + code).TriggerCount() != 1)
            silent.push_back(code);
    }
    EXPECT_EQ(silent, (std::vector{22, 23, 29, 37, 38}));
}

// Plays a string of events against a single skill at a time and draws the outcome, one sign for
// one letter.
TEST_F(Roguelike, TriggersAndExitsCountEventsAndTime) {
    // A letter is an event, and then comes a step. In the picture, "x" is a firing and "-" an exit.
    const std::map<char, const char*> events{{'.', ""},
                                             {'a', "attack"},
                                             {'b', "attack other"},
                                             {'A', "attack other mate's"},
                                             {'m', "HeroMoveStart"},
                                             {'M', "HeroMoveStart mate's"},
                                             {'s', "HeroMoveStop"},
                                             {'d', "dealt"},
                                             {'k', "dealt skill"},
                                             {'t', "taken"},
                                             {'T', "taken mate's"},
                                             {'h', "taken heal"},
                                             {'i', "begin"},
                                             {'o', "begin miss"},
                                             {'f', "finish initiative"},
                                             {'n', "finish"},
                                             {'r', "RemoveShield"},
                                             {'R', "RemoveShield mate's"},
                                             {'L', "EnterNewLevel"},
                                             {'g', "BattleGoldChange"}};
    // Before "<" the owner has 30 % of its health, before ">" 31 %; both are hits on it.
    // clang-format off
    const struct {
        // The signs of Events and Picture pair up by position. With "Method=26|3" and "ddkdddd",
        // the skill hit "k" does not count, so the third "d" fires at position 4 and the sixth at
        // 7. With "RemoveCondition=3|2" the two hits before the firing count as well, so one more
        // hit ends it, while after the second firing it takes two.
        const char *Row, *Events, *Picture;
    } cases[] = {
        {"Method=10|55", "..........",
                         "...x..x..x"},
        {"Method=10|100", "............",
                          ".....x....x."},
        {"Method=11|55", "....s.M..m....s...",
                         ".......x.........x"},
        {"Method=13|55", "M...m....s....m...",
                         ".......x.........x"},
        {"Method=12|55", "....a.Aa.b......",
                         ".......x....x..x"},
        {"Method=14|55", "..t..h..T",
                         "........x"},
        {"Method=18|55", "..a..a..A",
                         "........x"},
        {"Method=26|3", "ddkdddd",
                        "...x..x"},
        {"Method=21|2 OrTriggerDirectly=1", "aAaa",
                                            "x..x"},
        {"Method=26|2 Condition=3|300", "ddd<ddd",
                                        "....x.x"},
        {"Method=20|0 Times=2", "gggLgg",
                                "xx..xx"},
        {"Method=20|0 Rate=0", "ggg",
                               "..."},
        {"Method=20|0 RemoveCondition=1|0", "mgMmm",
                                            ".x.-."},
        {"Method=20|0 RemoveCondition=2|0", "gaAabagab",
                                            "x...-.x.-"},
        {"Method=20|0 RemoveCondition=3|2", "ttgtgtThit",
                                            "..x-x....-"},
        {"Method=20|0 RemoveCondition=4|0", "gio",
                                            "x.-"},
        {"Method=20|0 RemoveCondition=5|300", "g>T<",
                                              "x..-"},
        {"Method=20|0 RemoveCondition=6|310", "g<>",
                                              "x.-"},
        {"Method=20|0 RemoveCondition=7|2", "gaAagaa",
                                            "x..-x.-"},
        {"Method=20|0 RemoveCondition=8|0", "gL",
                                            "x-"},
        {"Method=20|0 RemoveCondition=9|2", "gioti",
                                            "x...-"},
        {"Method=20|0 RemoveCondition=10|0", "gtk",
                                             "x.-"},
        {"Method=20|0 RemoveCondition=11|0", "gRr",
                                             "x.-"},
        {"Method=20|0 RemoveCondition=12|2", "gfnf",
                                             "x..-"},
        {"Method=20|0 RemoveCondition=13|0", "gamtdL",
                                             "x....."},
    };
    // clang-format on
    for (int id = A; const auto& test : cases)
        PassiveRow(id++, test.Row);
    Begin();
    for (int id = A; const auto& test : cases) {
        // An earlier case may have left the hero at 300 or 310, which would decide a health
        // condition here.
        SetHp(*m_Hero, 1000);
        Skills().AddSkill(id);
        const RoguelikeSkill& skill = Skill(id);
        std::string picture;
        for (const char letter : std::string_view(test.Events)) {
            // Taken before the event, so that the comparison below shows only what this letter and
            // its update did.
            const auto [count, wasTriggered] = std::pair(skill.TriggerCount(), skill.Triggered);
            if (letter == '<' || letter == '>')
                SetHp(*m_Hero, letter == '<' ? 300 : 310);
            // "<" and ">" are not in the map and so fall back to "taken"; the health has to change
            // first for that hit to see it.
            Tell(events.contains(letter) ? events.at(letter) : "taken");
            Skills().Update();
            // A firing is looked at before an exit, so a skill that does both in one step shows
            // "x".
            picture += skill.TriggerCount() > count ? 'x' : wasTriggered && !skill.Triggered ? '-' : '.';
        }
        EXPECT_EQ(picture, test.Picture) << test.Row;
        Skills().RemoveSkill(id++);
    }
}

// Health bounds are in thousandths of the maximum. At 700 of 1,000 the owner meets both "2|700",
// at least, and "3|700", at most, while "2|701" and "3|699" each miss by one.
TEST_F(Roguelike, ConditionsIncludeTheirBounds) {
    // The owner has 70 % of its health, the target a quarter, and burns.
    const std::pair<const char*, bool> cases[] = {{"2|700", true}, {"2|701", false}, {"3|700", true}, {"3|699", false},
                                                  {"4|250", true}, {"4|251", false}, {"5|250", true}, {"5|249", false},
                                                  {"6|0", true},   {"7|1", true},    {"7|2", false},  {"1|0", true},
                                                  {"3", true}};
    // The last case has no number after the condition. It is expected to let the skill fire.
    for (int id = A; const auto& [condition, holds] : cases)
        PassiveRow(id++, fmt::format("Method=25|0 Condition={0}", condition));
    PassiveRow(900050, "Method=20|0 Condition=5|1000");
    PassiveRow(900051, "Method=20|0 Condition=6|0");
    BuffRow(A, "StatusMark=1");
    Begin();
    SetHp(*m_Hero, 700), SetHp(*m_Foe, 250);
    Attach(*m_Foe, A);
    // Earlier skills stay and hear "perform" again, but only the newest one is asked.
    for (int id = A; const auto& [condition, holds] : cases) {
        Skills().AddSkill(id);
        Tell("perform");
        EXPECT_EQ(Skill(id++).Triggered, holds) << condition;
    }

    // Both use method 20, whose event brings no target along. "5|1000" would be met by any target
    // at full health or below, so a refusal can only come from having none.
    Skills().AddSkill(900050), Skills().AddSkill(900051);
    m_Foe->Despawn(), m_OtherFoe->Despawn();
    Events().Dispatch(Event::BattleGoldChange);
    EXPECT_FALSE(Skill(900050).Triggered) << "there has never been a target";
    EXPECT_FALSE(Skill(900051).Triggered) << "there is no enemy";
}

// Two attacks make one attempt, and the attempt draws once even if the cooldown then refuses it.
// Were the count kept after a refusal, the next pair would draw twice and use up the 777.
TEST_F(Roguelike, ChanceIsDrawnFirstAndARefusalRestartsTheCount) {
    PassiveRow(A, "Method=21|2 Rate=300 CD=1500");
    Begin();
    Skills().AddSkill(A);
    const auto firings = [&](double draw) {
        // The second number is a marker. If the range call below gets it, the two attacks have
        // taken exactly one draw.
        Random::Script({draw, 777});
        Tell("attack"), Tell("attack");
        EXPECT_EQ(Random::Range(0, 1), 777);
        return Skill(A).TriggerCount();
    };
    // The draw must be below the rate: 300 against Rate=300 fails and 299 passes.
    EXPECT_EQ(firings(300), 0);
    EXPECT_EQ(firings(299), 1);
    m_Foe->Despawn(), m_OtherFoe->Despawn(); // or the hero would attack by itself
    // With CD=1500, 1.4 seconds after the firing is too early even for a draw of 0. The further
    // 0.2 seconds make 1.6, and the next pair fires.
    Run(1.4f);
    EXPECT_EQ(firings(0), 1);
    Run(0.2f);
    EXPECT_EQ(firings(0), 2);
}

TEST_F(Roguelike, TargetsAreChosenAndTheExitTakesTheirBuffsBack) {
    // The heroes have 500 of 1,000, 300 of 1,000 and 300 of 3,000.
    const std::pair<int, const char*> cases[] = {{1, "x...."}, {2, "....x"}, {3, "...x."}, {6, "xxx.."},
                                                 {7, ".xx.."}, {8, ".x..."}, {9, "..x.."}};
    BuffRow(A), BuffRow(B);
    for (const auto& [kind, picture] : cases)
        PassiveRow(A + kind,
                   fmt::format("Method=25|0 Result=2 ResultNum=900001|900002 RemoveCondition=10|0 Target={0}", kind));
    Begin();
    Entity* const all[] = {m_Hero, m_Mate, &Hero(900012), m_Foe, m_OtherFoe};
    // This is the maximum; SetHp on the next line sets the current health.
    all[2]->AttributeData.Hp = 3000;
    SetHp(*all[0], 500), SetHp(*all[1], 300), SetHp(*all[2], 300);
    m_Hero->SetAttackingEnemy(m_OtherFoe);
    const auto buffed = [&] {
        std::string picture;
        // Both buffs of the row must come and go together, so an entity with just one of them
        // shows "?" and fails the comparison.
        for (const Entity* entity : all)
            picture += Has(*entity, A) != Has(*entity, B) ? '?' : Has(*entity, A) ? 'x' : '.';
        return picture;
    };
    for (const auto& [kind, picture] : cases) {
        SCOPED_TRACE(kind);
        Skills().AddSkill(A + kind);
        Tell("perform");
        EXPECT_EQ(buffed(), picture);
        Tell("dealt");
        EXPECT_EQ(buffed(), ".....");

        // Here the exit is caused by a buff's hit, so taking the buffs back is queued: they are
        // still there right after it and gone after the buff step.
        Tell("perform"), Tell("dealt buff");
        EXPECT_EQ(buffed(), picture);
        for (Entity* entity : all)
            StepBuffs(*entity);
        EXPECT_EQ(buffed(), ".....");
        Skills().RemoveSkill(A + kind);
    }
}

TEST_F(Roguelike, ResultsStartTimeLinesAddAbilitiesAndGrantSkills) {
    AddRow("SkillTimeLine", "ID=900001 SkillTimeLineID=900001 Time=1000 Type=1 Rate=1000");
    PassiveRow(A, "Method=20|0 Result=1 ResultNum=900001|900001");
    PassiveRow(B, "Method=20|0 Result=1 ResultNum=900001 Target=3");
    PassiveRow(C, "Method=20|0 Result=3 ResultNum=900001 Target=7");
    PassiveRow(900004, "Method=20|0 Result=4 ResultNum=900005 Target=6 RemoveCondition=8|0");
    PassiveRow(900005, "OrRLSkill=1");
    Begin();
    for (const int id : {A, B, C, 900004})
        Skills().AddSkill(id);
    Events().Dispatch(Event::BattleGoldChange);
    // Both come from A, which names the same time line twice. B aims at the trigger's target, and
    // this event has none.
    EXPECT_EQ(m_Hero->GetSkillTimeLineSystem()->StepCount(), 2);
    EXPECT_TRUE(Skill(B).Triggered) << "without a target it starts nothing, and still counts";
    EXPECT_TRUE(m_Mate->GetAbilitySystem()->GetAbility(Initiative));
    EXPECT_FALSE(m_Hero->GetAbilitySystem()->GetAbility(Initiative));
    // Target=6 takes in the owner as well as the other heroes, and the exit on a new level must
    // take the skill back from all of them.
    EXPECT_TRUE(Skills().HasSkill(900005) && m_Mate->RoguelikeSystem->HasSkill(900005));
    Tell("EnterNewLevel");
    EXPECT_FALSE(Skills().HasSkill(900005) || m_Mate->RoguelikeSystem->HasSkill(900005));
    EXPECT_EQ(Skills().LearnedRLCount(), 0);
}

TEST_F(Roguelike, ASkillAddedTwiceIsOneThatCountsTwiceAndARemovedOneTakesNothingBack) {
    BuffRow(A);
    PassiveRow(A, "OrRLSkill=1 Method=23|0 Result=2 ResultNum=900001 RemoveCondition=8|0");
    Begin();
    // B has no passive row, so adding it must leave both the list and the count alone.
    Skills().AddSkill(A), Skills().AddSkill(A), Skills().AddSkill(B);
    EXPECT_EQ(Skills().SkillIds(), std::vector{A});
    EXPECT_EQ(std::pair(Skills().LearnedRLCount(), Skill(A).TriggerCount()), std::pair(2, 2));
    // The first removal takes the skill away and lowers the count from 2 to 1; the second finds
    // nothing and must not lower it again.
    Skills().RemoveSkill(A), Skills().RemoveSkill(A);
    EXPECT_EQ(Skills().LearnedRLCount(), 1);
    // The skill would exit on this event if it were still there. As it is gone, its buff stays.
    Tell("EnterNewLevel");
    EXPECT_TRUE(Has(*m_Hero, A));
}

TEST_F(Roguelike, ASystemThatAScriptDropsTakesItsSkillsAlong) {
    BuffRow(A);
    PassiveRow(A, "Method=20|0 Result=2 ResultNum=900001 Target=1");
    Begin();
    Skills().AddSkill(A);
    // Skills() must not be called from here on, since it dereferences this pointer.
    m_Hero->RoguelikeSystem = nullptr;
    Events().Dispatch(Event::BattleGoldChange);
    // Gives a queued buff the time to arrive, so that its absence means that nothing fired.
    Steps();
    EXPECT_FALSE(Has(*m_Hero, A));
}

TEST_F(Roguelike, ANewLevelFiresThenExitsThenResetsTheCount) {
    BuffRow(A, "AddMethod=1 AddMaxLayer=9");
    PassiveRow(A, "Method=8|0 OrTriggerDirectly=1 Times=1 Result=2 ResultNum=900001");
    PassiveRow(B, "Method=8|0 RemoveCondition=8|0");
    Begin();
    Skills().AddSkill(A), Skills().AddSkill(B);
    // Adding A fires it directly, which makes one layer and uses up Times=1. The first new level
    // finds the limit reached and only then resets the count, so there is still one layer; the
    // second fires and makes two. B shows the other half of the order: were the exit first, B
    // would remain triggered.
    for (const int layers : {1, 2}) {
        Tell("EnterNewLevel");
        EXPECT_EQ(m_Hero->GetBuffSystem()->GetBuff(A)->OverlayNum(), layers);
        EXPECT_FALSE(Skill(B).Triggered);
    }
}

TEST_F(Roguelike, ANewEnemyHasHealthToAskForAndKeepsWhatABuffAdds) {
    BuffRow(A, "AttriID=3 AttriNum=2|50 Duration=9000");
    PassiveRow(A, "Method=22|0 Condition=4|1000 Target=3 Result=2 ResultNum=900001");
    Begin();
    Skills().AddSkill(A);
    // The skill fires while this enemy is being added. Its health must already be full for
    // "4|1000", and what is set up afterwards must not wipe out the 50 attack from the buff.
    EXPECT_EQ(Enemy().AttributeData.TotalAtk(), 150);
}

TEST_F(Roguelike, NoSkillFeedsItselfForEver) {
    PassiveRow(A, "Method=1|0 OrTriggerDirectly=1 Result=4 ResultNum=900001|900003");
    PassiveRow(B, "Method=23|0 Result=4 ResultNum=900003");
    PassiveRow(C, "OrRLSkill=1");
    Begin();
    Skills().AddSkill(A);
    // A's direct firing grants A itself and C. The grant of itself must neither list A twice nor
    // fire it again, and C is expected ahead of A.
    EXPECT_EQ(Skills().SkillIds(), (std::vector{C, A}));
    EXPECT_EQ(Skill(A).TriggerCount(), 1);

    // Every firing of B grants C, which counts as a roguelike skill, and the changed count fires B
    // again. The chain is cut at 8 firings and logged.
    Skills().AddSkill(B);
    Tell("RoguelikeSkillCountChange");
    EXPECT_EQ(Skill(B).TriggerCount(), 8);
    EXPECT_TRUE(m_Log.Has("900002 keeps firing itself"));
}

// A firing grants two counting skills, and both changes reach A and B, so one firing can lead to
// four more. A limit on depth alone would let that grow to 16, 64 and so on. The total is 402
// after the first event and 804 after the second, so the limit starts anew with an event.
TEST_F(Roguelike, TwoSkillsThatFireEachOtherTwiceStopSoon) {
    for (const int id : {A, B})
        PassiveRow(id, "Method=23|0 Result=4 ResultNum=900003|900004");
    for (const int id : {C, 900004})
        PassiveRow(id, "OrRLSkill=1");
    Begin();
    Skills().AddSkill(A), Skills().AddSkill(B);
    for (int event = 1; event <= 2; ++event) {
        Tell("RoguelikeSkillCountChange"); // to the one, and then to the other
        EXPECT_EQ(Skill(A).TriggerCount() + Skill(B).TriggerCount(), 2 * 201 * event);
    }
}

TEST_F(Roguelike, ASkillMayEndItselfOrOthersWhileItRuns) {
    BuffRow(A, "AttriID=5 AttriNum=2|10|0"), BuffRow(B);
    PassiveRow(A, "Method=10|0 Result=2 ResultNum=900001|900002");
    PassiveRow(B, "Method=10|0 Result=2 ResultNum=900002");
    PassiveRow(C, "Method=10|0");
    PassiveRow(900004, "Method=20|0 Result=4 ResultNum=900004|900005 RemoveCondition=7|1");
    PassiveRow(900005);
    Begin();
    // Runs in the middle of the update, when the shield from A's first buff is added. It removes
    // the skill that is just running and the one due after it, and adds another to the list being
    // walked.
    Events().AddListener(Event::AddShield, EmptyCallback([&] {
                             Skills().RemoveSkill(A), Skills().RemoveSkill(B);
                             Skills().AddSkill(C);
                         }));
    Skills().AddSkill(A), Skills().AddSkill(B);
    Skills().Update();
    // Neither A's second result nor B's own firing may happen after the removal, though both would
    // give this buff.
    EXPECT_FALSE(Has(*m_Hero, B));
    // A skill added during an update has to wait for the next one.
    EXPECT_EQ(Skill(C).TriggerCount(), 0);
    Skills().Update();
    EXPECT_EQ(Skill(C).TriggerCount(), 1);

    // This one grants itself along with 900005, so its exit after one attack takes back the very
    // skill that is exiting. Only C remains.
    Skills().AddSkill(900004);
    Tell("BattleGoldChange"), Tell("attack");
    EXPECT_EQ(Skills().SkillIds(), std::vector{C});
}

TEST_F(Roguelike, AnExitLeavesAloneWhoeverHasTakenItsTargetsPlace) {
    BuffRow(A);
    PassiveRow(A, "Method=25|0 Result=2 ResultNum=900001 Target=3 RemoveCondition=2|0");
    Begin();
    Skills().AddSkill(A);
    // The attack makes this enemy the current target, from which the exit condition notices a
    // change; "perform" then fires the skill and gives the enemy the buff.
    Tell("attack"), Tell("perform");
    m_Foe->Despawn();
    // The test rests on the new enemy having the old one's address. A comparison of pointers alone
    // would take it for the same target.
    ASSERT_EQ(&Enemy(), m_Foe);
    // The new enemy has the same buff from elsewhere, and the exit must not take it for the one
    // the skill gave.
    Attach(*m_Foe, A);
    Tell("attack");
    EXPECT_FALSE(Skill(A).Triggered) << "it is another target";
    EXPECT_TRUE(Has(*m_Foe, A));
}

} // namespace
