#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/state/BattleManager.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "combat/roguelike/SkillManager.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UIProbe.h"
#include "framework/core/InjectorFactory.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/ui/UIManager.h"
#include "framework/util/AppConst.h"
#include "tests/support/game/Driver.h"
#include "tests/support/game/RunningGame.h"

#include <fmt/ranges.h>
#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

/// The sample game from a click at home until it is home again. The tanks take no damage, since the driver can't dodge.
struct Playthrough : RunningGame {
    Playthrough() { Random::MakeRepeatable(1); }

    static BattleManager& Battle() { return InjectorFactory::Get<BattleManager>(); }

    void AwaitHero() {
        Await([] { return GameNode::MainHero() != nullptr; }, "a hero");
        AppConst::DebugMode = AppConst::HeroInvincible = true;
    }

    /// Drives until the battle is decided, and leaves by the dialog that follows. True for a win.
    bool PlayToTheEnd() {
        AwaitHero();
        Driver driver;
        for (int step = 0; !Battle().IsBattleOver(); ++step) {
            if (step > 12000 || !m_Log.Errors().empty())
                throw std::runtime_error(fmt::format("Stuck in level {0}. Errors:\n{1}\nOn the screen:\n{2}",
                                                     Battle().CurrentLevel(), fmt::join(m_Log.Errors(), "\n"),
                                                     fmt::join(UIProbe::Texts(), "\n")));
            driver.Step();
        }
        driver.LetGo();
        Await([] { return UIProbe::Shows("Victory!") || UIProbe::Shows("Defeated"); }, "the outcome");
        const bool won = UIProbe::Shows("Victory!");
        Click(won ? "Window/Collect" : "Window/Home");
        ExpectHome(/*reports=*/++m_Battles);
        return won;
    }

    void ExpectHome(std::size_t reports) {
        AwaitPanel("prefab_UIHome");
        Loop::Frames(60);
        EXPECT_FALSE(GameLogic::Paused());
        EXPECT_EQ(InjectorFactory::Get<EntityManager>().EntityCount(), 0);
        EXPECT_EQ(m_Server->Requests("1112").size(), reports);
        EXPECT_THAT(m_Log.Errors(), testing::ElementsAre());
    }

    std::size_t m_Battles = 0;
};

TEST_F(Playthrough, TheTutorialEndsAtHomeWithATeam) {
    UPlayerPrefs::SetBool("PrivacyPolicy", true);
    Start(/*tutorial=*/true);
    EXPECT_TRUE(PlayToTheEnd());
    Click("UIHome/Bar/Tanks");
    Await([] { return UIProbe::Shows("3 of 5 collected"); }, "the team");
}

TEST_F(Playthrough, EachChapterOpensTheNext) {
    StartAtHome();
    for (const char* next : {"Chapter 1-2", "Chapter 2-1", "Chapter 2-1"}) {
        Click("UIHome/Battle");
        ASSERT_TRUE(PlayToTheEnd());
        EXPECT_TRUE(UIProbe::Shows(next));
        if (UIProbe::Shows("Continue"))
            Click("Window/Ok");
    }
}

TEST_F(Playthrough, ThePauseLeadsToItsDialogsAndHomeWithoutAReport) {
    StartAtHome();
    Click("UIHome/Battle");
    AwaitHero();
    Loop::Frames(120);
    InjectorFactory::Get<SkillManager>().LearnSkill(101);
    UIProbe::PressKey(Key::Escape);
    Await([] { return UIProbe::Shows("Heavy shells I"); }, "the learned skill");
    for (const char* button :
         {"Window/Info", "UIAttribute/Window/Close", "Window/Joystick", "Window/SizeLess", "Window/Sure"})
        Click(button);
    EXPECT_EQ(UPlayerPrefs::GetInt("User_Setting_JS_Size", 0) / 10, 8);
    Click("Window/Home");
    Click("Window/Ok");
    ExpectHome(/*reports=*/0);
}

TEST_F(Playthrough, AFallenTeamIsRevivedAtTheSalePriceAndThenGivesUp) {
    const EntityManager* entities = nullptr;
    const auto loseTheTeam = [&] {
        Await([&] { return entities->GetSelfGroupCount(EntityType::Hero) == 3; }, "the team");
        Loop::Frames(120);
        for (Entity* hero : EntityManager::Entities(entities->GetEntityGroup(EntityType::Hero))) {
            hero->Die(nullptr);
            Loop::Frames(10);
        }
        AwaitPanel("prefab_UIReBornPlayerDialog");
    };
    StartAtHome();
    entities = &InjectorFactory::Get<EntityManager>();
    Click("UIHome/Battle");
    loseTheTeam();
    EXPECT_THAT(UIProbe::Texts("Window/Left"), testing::ElementsAre("24")); // 30, less a fifth
    Click("Window/Left");
    loseTheTeam();
    Click("Window/Close"); // too early
    EXPECT_FALSE(Battle().IsBattleOver());
    Loop::Frames(180);
    Click("Window/Close");
    Click("Window/Home");
    ExpectHome(/*reports=*/1);
    EXPECT_THAT(UIProbe::Texts("UIHome/Ingots"), testing::ElementsAre("96"));
}

struct Mode : Playthrough, testing::WithParamInterface<int> {};

TEST_P(Mode, IsPlayedFromTheListToItsEnd) {
    StartAtHome();
    
    ChooseMode(GetParam());
    PlayToTheEnd();
}

INSTANTIATE_TEST_SUITE_P(Playthrough, Mode, testing::Range(1, 8));

} // namespace
