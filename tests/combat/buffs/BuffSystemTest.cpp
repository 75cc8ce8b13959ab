/*
 * Checks the rules that hold for buffs of any kind: which may be attached together, how long they
 * live, where their effects sit, and what happens when a buff changes the buffs of its own owner.
 * Rows go in before Start, then Attach and StepBuffs drive the owner, and Held and Draw turn its
 * state into short strings to compare. Removal often takes two stages, since a finished buff stays
 * held until the next step.
 */
#include "battle/state/BattleCommandEvent.h"
#include "tests/support/game/CombatArena.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

class Buffs : public CombatArena {
protected:
    // Ids run from `Base`, so that Held can name a buff by its offset. `Base` itself also serves
    // as the id of a damage row.
    static constexpr int Base = 900000, A = Base + 1, B = Base + 2, C = Base + 3;

    /// The last digits of the ids in order, with "x" and the layers where there are several.
    static std::string Held(const Entity& owner) {
        std::string text;
        // Looks at twenty ids, so a row from `Base` + 20 on would go unseen.
        for (int id = Base; id < Base + 20; ++id)
            if (const BuffBase* buff = owner.GetBuffSystem()->GetBuff(id))
                text += fmt::format("{0}{1}{2}", text.empty() ? "" : " ", id - Base,
                                    buff->OverlayNum() > 1 ? fmt::format("x{0}", buff->OverlayNum()) : "");
        return text;
    }

    /// After each step: "a" while the buff is active, "f" while it is finished, "." when it is gone.
    static std::string Draw(Entity& owner, int buffId, int steps) {
        std::string picture;
        while (steps-- > 0) {
            StepBuffs(owner);
            const BuffBase* buff = owner.GetBuffSystem()->GetBuff(buffId);
            // A missing buff must be tested for first, as the flag is read through the pointer.
            picture += !buff ? '.' : buff->NeedRemove ? 'f' : 'a';
        }
        return picture;
    }
};

// Method 1 adds layers up to its limit, while 2 and 3 keep a single one. Within family 7, a lower
// or equal level is refused and a higher one replaces: 5 turns away 4 and 6 but yields to 7. Row 8
// is of the same family without OrAddSameKindBuff=2, so it sits beside 5, and when it comes first
// 5 and 7 both stay.
TEST_F(Buffs, AttachFollowsTheRulesOfIdFamilyAndBoss) {
    BuffRow(Base + 1, "AddMethod=1 AddMaxLayer=3");
    BuffRow(Base + 2, "AddMethod=2 AddMaxLayer=3");
    BuffRow(Base + 3, "AddMethod=3 AddMaxLayer=3");
    BuffRow(Base + 4, "KindID=7 KindLv=1 OrAddSameKindBuff=2");
    BuffRow(Base + 5, "KindID=7 KindLv=2 OrAddSameKindBuff=2");
    BuffRow(Base + 6, "KindID=7 KindLv=2 OrAddSameKindBuff=2");
    BuffRow(Base + 7, "KindID=7 KindLv=3 OrAddSameKindBuff=2");
    BuffRow(Base + 8, "KindID=7 KindLv=1");
    BuffRow(Base + 9, "OrWorkForBoss=0");
    // Neither this kind nor id 11, which has no row, may leave anything on the owner.
    BuffRow(Base + 10, "AttriID=15");
    constexpr int Boss = 900010;
    AddEnemyRows(Boss, "ActorType=4");
    Start();
    const struct {
        std::vector<int> Attached;
        const char* Held;
        // Row 9 has OrWorkForBoss=0, so the boss refuses it while a common enemy takes it.
        int Actor = EnemyId;
    } cases[] = {{{1, 1, 1, 1}, "1x3"}, {{2, 2}, "2"},        {{3, 3}, "3"},       {{5, 4, 6}, "5"}, {{5, 7}, "7"},
                 {{5, 8}, "5 8"},       {{8, 5, 7}, "5 7 8"}, {{9, 1}, "1", Boss}, {{9}, "9"},       {{10, 11}, ""}};
    for (const auto& test : cases) {
        Entity& owner = Enemy(test.Actor);
        for (const int id : test.Attached)
            Attach(owner, Base + id);
        EXPECT_EQ(Held(owner), test.Held) << "case " << &test - cases;
    }

    Entity& dead = Enemy();
    dead.Die(nullptr);
    Attach(dead, A);
    EXPECT_EQ(Held(dead), "");
}

// A life time of 60 ms shows three active steps and then a finished one.
TEST_F(Buffs, ALayerOrAReplacementRestartsTheLifeTimeAndAFinishedBuffStaysAStep) {
    BuffRow(A, "Duration=60 AddMethod=1 AddMaxLayer=2 StatusMark=1");
    BuffRow(B, "Duration=60 AddMethod=2");
    BuffRow(C);
    Start();
    Entity& owner = Enemy();
    Attach(owner, C);
    Attach(owner, A);
    EXPECT_EQ(Draw(owner, A, 2), "aa");
    Attach(owner, A);
    // Without a restart the second of these steps would show "f".
    EXPECT_EQ(Draw(owner, A, 2), "aa");
    Attach(owner, A); // at the limit
    // No restart this time: the two steps are the third and fourth since the last layer.
    EXPECT_EQ(Draw(owner, A, 2), "af");
    // The status lasts as long as the finished buff is held, so both go in the same later step.
    EXPECT_TRUE(owner.GetBuffSystem()->HaveBuffStatus(BuffStatus::Burnning));
    Attach(owner, A); // swallowed
    EXPECT_EQ(Draw(owner, A, 1), ".");
    EXPECT_FALSE(owner.GetBuffSystem()->HaveBuffStatus(BuffStatus::Burnning));

    Attach(owner, B);
    EXPECT_EQ(Draw(owner, B, 4), "aaaf");
    Attach(owner, B);
    // Unlike the layered buff above, a replacing one gets a fresh life even while the old one is
    // finished.
    EXPECT_EQ(Draw(owner, B, 5), "aaaf.");

    owner.GetBuffSystem()->AddNeedRemoveBuff(C);
    EXPECT_EQ(Held(owner), "3");
    EXPECT_EQ(Draw(owner, C, 1), ".");
}

TEST_F(Buffs, AnEffectSitsOnItsBoneAndGoesWithItsBuffEvenWhenItComesLate) {
    AddAsset("TestGlow.prefab", R"({"scale": [2, 2, 2], "children": [{"name": "Glow"}]})");
    BuffRow(A, "EffectRes=prefab_TestGlow Bone=MainBone Offset=1|2|3");
    BuffRow(B, "EffectRes=prefab_TestGlow Bone=Nowhere");
    Start();
    Entity& owner = Enemy();
    const auto effect = [&] {
        // The steps give the prefab time to load. `Glow` is a child in it, so the parent returned
        // is the root of the effect, and the parent of that is the bone.
        Steps(3);
        const Transform* glow = owner.GetTransform().FindDescendant("Glow");
        return glow && glow->GetObject().ActiveInHierarchy() ? glow->Parent() : nullptr;
    };

    Attach(owner, A);
    ASSERT_TRUE(effect());
    EXPECT_EQ(effect()->Parent(), owner.GetTransform().FindDescendant("MainBone"));
    EXPECT_EQ(effect()->LocalPosition(), Vec3(1, 2, 3));
    // The scale of 2 in the prefab is overwritten.
    EXPECT_EQ(effect()->LocalScale(), Vec3(1));
    owner.GetBuffSystem()->RemoveBuff(A);
    EXPECT_FALSE(effect());

    Attach(owner, A);
    // Removed before any game step has run, so the effect arrives when its buff is already gone
    // and must not appear.
    owner.GetBuffSystem()->RemoveBuff(A);
    StepBuffs(owner);
    Attach(owner, B); // the same object, in a new life
    ASSERT_TRUE(effect());
    // A bone that is not found leaves the effect on the owner itself, and no offset may remain
    // from the first use.
    EXPECT_EQ(effect()->Parent(), &owner.GetTransform());
    EXPECT_EQ(effect()->LocalPosition(), Vec3());
    owner.GetBuffSystem()->RemoveBuff(B);
    EXPECT_FALSE(effect());
}

TEST_F(Buffs, ATickMayRemoveReplaceOrReleaseAnyBuff) {
    DamageRow(Base, "Dmg=100");
    BuffRow(A, "AttriID=6 AttriNum=900000|0|1000 AddMethod=2");
    BuffRow(B, "AttriID=6 AttriNum=900000|0|1000");
    BuffRow(C, "AttriID=3 AttriNum=12|50");
    Start();
    std::function<void(Entity&)> deed;
    int ticks = 0;
    // The listener runs in the middle of a tick, so each deed changes the buffs while they are
    // being stepped.
    SignalOf<EntityApplyDamageSignal>().AddListener([&](Entity* victim, Entity*, const DamageResult&) {
        ++ticks;
        deed(*victim);
    });
    const auto step = [&](std::function<void(Entity&)> during) {
        Entity& owner = Enemy();
        for (const int id : {A, B, C})
            Attach(owner, id);
        // Set before the step, because calling an empty std::function throws.
        deed = std::move(during);
        ticks = 0;
        StepBuffs(owner);
        return fmt::format("{0} ticks, {1}, +{2}", ticks, owner.IsInPlay() ? Held(owner) : "gone",
                           owner.AttributeData.DmgRate);
    };
    EXPECT_EQ(step([](Entity& owner) { owner.GetBuffSystem()->RemoveBuff(A); }), "2 ticks, 2 3, +50");
    // `A` ticks first and removes `B`, which then must not tick in the same step.
    EXPECT_EQ(step([](Entity& owner) { owner.GetBuffSystem()->RemoveBuff(B); }), "1 ticks, 1 3, +50");
    // Both ticks replace `A`, and the new one waits for a later step, so the count stays at 2.
    EXPECT_EQ(step([](Entity& owner) { Attach(owner, A); }), "2 ticks, 1 2 3, +50");
    // Leaving play stops the remaining ticks and takes back the 50 of the third buff.
    EXPECT_EQ(step([](Entity& owner) { owner.Despawn(); }), "1 ticks, gone, +0");
}

TEST_F(Buffs, NoBuffFeedsItselfForEver) {
    BuffRow(A, "AttriID=14 AttriNum=1|900002");
    BuffRow(B, "AttriID=14 AttriNum=1|900001");
    BuffRow(C, "AttriID=5 AttriNum=2|10|0 AddMethod=2");
    Start();
    Entity& owner = Enemy();
    Attach(owner, A);
    // Each brings the other with its first layer, and the circle closes after one round.
    EXPECT_EQ(Held(owner), "1 2");

    int started = 0, ended = 0;
    // From within a start, the same buff is both attached and queued. The attach is refused, which
    // keeps the count at 1 below, and the queued one waits for a step.
    Events().AddListener(BattleCommandEvent::AddShield, EmptyCallback([&] {
                             ++started;
                             Attach(owner, C);
                             owner.GetBuffSystem()->AddNeedAddBuff(C, &owner);
                         }));
    Events().AddListener(BattleCommandEvent::RemoveShield, EmptyCallback([&] {
                             ++ended;
                             owner.GetBuffSystem()->RemoveBuff(C);
                             Attach(owner, C);
                         }));
    Attach(owner, C);
    EXPECT_EQ(started, 1);
    StepBuffs(owner);
    // A step cuts the chain off after 101 starts, and the next one goes on from there.
    EXPECT_EQ(started, 1 + 101);
    StepBuffs(owner);
    EXPECT_EQ(started, 1 + 202);
    owner.Despawn();
    // Each start is paired with an end, and the listener cannot bring the buff back while its
    // owner leaves.
    EXPECT_EQ(ended, started);
}

TEST_F(Buffs, ABuffWhoseStartDespawnsItsOwnerEndsAtOnce) {
    BuffRow(A, "AttriID=3 AttriNum=14|500");
    Start();
    // Health gained goes through this signal as well, so the larger maximum makes the owner leave
    // while Attach is still running.
    SignalOf<EntityApplyDamageSignal>().AddListener(
        [](Entity* victim, Entity*, const DamageResult&) { victim->Despawn(); });
    Entity& owner = Enemy();
    Attach(owner, A);
    EXPECT_FALSE(owner.IsInPlay());
    // The 500 must be taken back although the owner left before the start was over.
    EXPECT_EQ(owner.AttributeData.HpRate, 0);
}

} // namespace
