/*
 * Checks the three top panels that go with bosses and idling: the layered boss bar, the bar that
 * earns boxes at damage thresholds, and the idle panel fed by scripts. Each fixture or test writes
 * its table rows before Start, opens the panel and then works through hits, signals and script
 * values. Expected numbers come from those rows, so a changed row changes the expectations as
 * well.
 */
#include "battle/world/GameDropItemManager.h"
#include "engine/script/ScriptState.h"
#include "engine/trees/TreeOwner.h"
#include "engine/ui/CanvasGroup.h"
#include "presentation/hud/BossHealth.h"
#include "presentation/hud/BossHealthView.h"
#include "presentation/hud/UIGameTop.h"
#include "presentation/hud/UIHookGameTop.h"
#include "presentation/hud/UITalentTop.h"
#include "shell/script/LuaManager.h"
#include "tests/presentation/hud/Hud.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

class BossLines : public Hud {
protected:
    BossLines() {
        // 7000 points over seven lines make 1000 points a line.
        AddRow("BossHpNum", "ID=900000 HpRange=7000 HpNumber=7");
        AddEnemyRows(900011, "ActorType=4");
        AddEnemyRows(900012, "ActorType=4 BaseAttri=1&400");
        AddRow("SkillCall", "CallID=900007 Monster=900011|900002");
        AddRow("SkillCall", "CallID=900008 Monster=900012");
    }
    BossHealthView& View() { return Part<BossHealthView>("Content/BossHpParent/BossHP"); }
    float Alpha() { return View().GetComponent<CanvasGroup>()->Alpha(); }
    /// The lines that are switched on, from the top: their colours' numbers.
    std::string Stack() {
        std::string colours;
        // Later children are drawn above earlier ones, so inserting at the front makes the string
        // read from the top. The white trailing line is left out.
        for (const Transform* line : Part("Content/BossHpParent/BossHP/Bars").Children())
            if (line->GetObject().ActiveSelf() && !BossHealthView::AdjustIsWhite(line))
                colours.insert(0, 1, line->GetObject().Name().back());
        return colours;
    }
};

TEST_F(BossLines, RunDownThroughTheColoursAndEndOnTheFifth) {
    Start();
    EnemyEntity& boss = AddEnemy(Middle, BossId);
    UIGameTop& top = Open<UIGameTop>("prefab_UIGameTop");
    EXPECT_TRUE(InjectorFactory::Get<GameDropItemManager>().IsBossLevel);
    EXPECT_EQ(Stack(), "45");
    const struct {
        int Damage;
        const char *Count, *Lines;
        float Fill, Total;
    } hits[] = {{250, "x7", "45", 0.75f, 0.96f},
                {1000, "x6", "51", 0.75f, 0.82f},
                {3000, "x3", "34", 0.75f, 0.39f},
                {1875, "x1", "5", 0.88f, 0.12f}};
    for (const auto& hit : hits) {
        Hit(boss, hit.Damage);
        EXPECT_EQ(View().bloodBarCountTxt->GetText(), hit.Count);
        EXPECT_EQ(Stack(), hit.Lines);
        EXPECT_FLOAT_EQ(top.m_Boss_Process()->FillAmount(), hit.Fill);
        EXPECT_FLOAT_EQ(View().bottomSliderImg->FillAmount(), hit.Total);
        // Each hit leaves the white line full and directly beneath the top line, even after the
        // top line has changed.
        EXPECT_EQ(top.m_Boss_Process_W()->FillAmount(), 1);
        EXPECT_EQ(top.m_Boss_Process_W()->GetTransform().SiblingIndex() + 1,
                  top.m_Boss_Process()->GetTransform().SiblingIndex());
    }
    Run(1.1f);
    EXPECT_FLOAT_EQ(top.m_Boss_Process_W()->FillAmount(), 0.88f);
    EXPECT_FALSE(top.m_Boss_Process_W()->GetObject().ActiveSelf());
    // These are the last 875 points; an emptied bar is hidden.
    Hit(boss, 875);
    EXPECT_EQ(Alpha(), 0);
}

TEST_F(BossLines, CountCopiesAheadAndForgetThoseThatNeverCame) {
    Start();
    // Pieces that name no call, such as x or the empty one at the end, add nothing.
    EXPECT_EQ(BossHealth::SplitBossHp("x|900008|"), 800);
    EnemyEntity& boss = AddEnemy(Middle, BossId);
    ASSERT_TRUE(RunUntil([&] { return boss.GetTreeOwner(); }));
    // The calls must be on the board before the panel opens, because it adds up the expected
    // copies then.
    boss.GetTreeOwner()->Board().Set("SkillCall", std::string("900007|900008"));
    UIGameTop& top = Open<UIGameTop>("prefab_UIGameTop");
    // 7000 for the boss, 1000 for monster 900011 and 800 for the second call. Monster 900002 is
    // not set up as a boss here and adds nothing.
    EXPECT_EQ(top.m_FullHP(), 8800);

    Hit(boss, 7000);
    EnemyEntity& copy = AddEnemy(Middle, 900011);
    // Two signals for a single copy must not count it twice. With the boss and this copy gone, the
    // 800 of the copy still awaited remain.
    Post<CreateEnemyFromTimeLineSignal>();
    Post<CreateEnemyFromTimeLineSignal>();
    Hit(copy, 1000);
    EXPECT_EQ(top.m_CurHP(), 800);

    // In the next level the awaited 800 are dropped, leaving the 1000 of the new enemy.
    Battle().SetCurrentLevel(1);
    AddEnemy(Middle, 900011);
    Post<CreateBossHPSignal>();
    EXPECT_EQ(top.m_CurHP(), 1000);
    EXPECT_EQ(Alpha(), 1);
}

class BossStage : public Hud {
protected:
    void SetUp() override {
        for (const char* cells :
             {"ID=900001 Group=1 BossHp=1000 AtkRatio=1.2", "ID=900002 Group=2 BossHp=3000 AtkRatio=1.5",
              "ID=900003 Group=3 BossHp=6000 AtkRatio=2"})
            AddRow("BossStage", fmt::format("{} StageId=900000 ActorId=900010", cells));
        Start();
        m_Boss = &AddEnemy(Middle, BossId);
        m_Top = &Open<UITalentTop>("prefab_UITalentGameTop");
        Post<CreateBossStageHPSignal>();
    }
    const std::string& Boxes() { return TextOf("Content/BossStageHpParent/Box/box_count"); }

    EnemyEntity* m_Boss = nullptr;
    UITalentTop* m_Top = nullptr;
};

TEST_F(BossStage, EachThresholdPassedEarnsABoxAndStrengthensTheBoss) {
    // A threshold must be exceeded: a sum of 1000 fills the bar but earns nothing. At 1250 the bar
    // covers 1000 to 3000, so 250/2000 = 0.125 shows as 0.12. The hit of 4751 passes two
    // thresholds at once and earns two boxes. Beyond 6000 the sum goes on, while bar, attack and
    // boxes stay.
    const struct {
        int Damage, Sum;
        float Fill, Attack;
        const char* Boxes;
    } hits[] = {{500, 500, 0.5f, 1, "x0"}, {500, 1000, 1, 1, "x0"}, {250, 1250, 0.12f, 1.2f, "x1"},
                {4751, 6001, 1, 2, "x3"},  {1, 6002, 1, 2, "x3"},   {1, 6003, 1, 2, "x3"}};
    for (const auto& hit : hits) {
        Hit(*m_Boss, hit.Damage);
        // Damage during the filling is not added, as the sums show. The wait after it must outlast
        // the filling, or the next case would be dropped as well.
        Hit(*m_Boss, 10); // while the bar fills
        Run(2.1f);
        EXPECT_EQ(Battle().CurBossStageAttackHP, hit.Sum);
        EXPECT_FLOAT_EQ(m_Top->m_Boss_Process()->FillAmount(), hit.Fill) << hit.Sum;
        EXPECT_FLOAT_EQ(m_Boss->AttributeData.ExtraAtkRate, hit.Attack) << hit.Sum;
        EXPECT_EQ(Boxes(), hit.Boxes);
    }
    EXPECT_EQ(m_Log.Lines(LogLevel::Error).size(), m_Log.Errors().size() + 4) << "the progress lines";
}

TEST_F(BossStage, BoxesFlyWhenTheBossIsGoneAndInTheNextBattle) {
    for (int battle = 0; battle < 2; ++battle) {
        // 7000 passes all three thresholds. The boss leaves before the boxes have landed, and they
        // must still be counted.
        Hit(*m_Boss, 7000);
        m_Boss->Despawn();
        Run(2.1f);
        EXPECT_EQ(Boxes(), "x3");
        m_Top->Close(true);
        Steps();
        // Closing the panel clears the sum, so the second round starts from nothing.
        EXPECT_EQ(Battle().CurBossStageAttackHP, 0);

        m_Boss = &AddEnemy(Middle, BossId);
        m_Top = &Open<UITalentTop>("prefab_UITalentGameTop");
        Post<CreateBossStageHPSignal>();
    }
}

using IdleTop = Hud;

TEST_F(IdleTop, ShowsTheScriptsModelAndAsksForTheHeroes) {
    Start();
    int requests = 0;
    // Clearing these keeps the game's own reaction from running; the listener added next only
    // counts the requests.
    SignalOf<HookCreateHeroSignal>().BaseListener.Clear(); // the commands
    SignalOf<HookCreateHeroSignal>().AddListener([&] { ++requests; });
    ScriptState& scripts = InjectorFactory::Get<LuaManager>().State();
    // With both script tables gone the panel must still open and only log what it could not find.
    scripts.DoString("HookModel = nil HookManagerLua = nil");
    Open<UIHookGameTop>("prefab_UIHookGameTop");
    EXPECT_TRUE(m_Log.Has("HookModel") && m_Log.Has("HookManagerLua.FastTaskFinish"));
    EXPECT_EQ(InjectorFactory::Get<GameDropItemManager>().RecycleTarget(), &Part("Content/BottomBox/BoxRoot"));

    GameLogic::SetPause(true);
    scripts.DoString("HookManagerLua = {FastTaskFinish = function() return true end, "
                     "CaoweiTaskFinish = function() return false end}");
    // The upper limits belong to the lower piece: 3600 still shows the first, 3601 the second,
    // 86400 the third and 86401 the fourth.
    for (const auto& [seconds, piece] : {std::pair{3600, 1}, {3601, 2}, {86400, 3}, {86401, 4}}) {
        scripts.DoString(fmt::format("HookModel = {{time = {}, additionValue = 12.5}}", seconds));
        Post<HookRefreshSceneSignal>();
        for (int art = 1; art <= 4; ++art)
            EXPECT_EQ(IsShown(fmt::format("Content/BottomBox/Hoard{}", art)), art == piece) << seconds;
    }
    EXPECT_EQ(TextOf("Content/BottomBox/Bonus/Text"), "Idle bonus <#7df82c>+12.5%</color>");
    EXPECT_TRUE(IsShown("Content/BottomBox/Quick/Red"));
    EXPECT_FALSE(IsShown("Content/BottomBox/Team/Red"));
    Run(1);
    // Requests wait for the end of the pause, and then five are made within a tenth of a second.
    EXPECT_EQ(requests, 0);
    GameLogic::SetPause(false);
    Run(0.1f);
    EXPECT_EQ(requests, 5);
}

} // namespace
