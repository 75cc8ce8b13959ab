/*
 * Opens the two in-game guide panels and checks what they do to state outside themselves: the
 * pause, the battle state, a target button and a stored preference. A test starts the arena, opens
 * a panel through the fixture, which also keeps it in m_Panel, and then closes it directly or with
 * simulated clicks.
 */
#include "presentation/hud/Guides.h"

#include "battle/world/BattleVisit.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "tests/presentation/hud/Hud.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

using Guides = Hud;

// A panel that another one replaces hears `OnClose` then, and again when it is closed.
TEST_F(Guides, GiveBackOnlyTheirOwnPauseHoweverOftenTheyAreClosed) {
    Start();
    for (const char* name : {"prefab_UIInGameGuide", "prefab_UIInGameUpShootGuide"}) {
        SCOPED_TRACE(name);
        auto& guide = Open<UIBase>(name);
        EXPECT_TRUE(GameLogic::Paused());
        // The game now has two reasons to be paused. The guide is then closed twice, yet may take
        // back just its own pause: a second release would end the other dialog's, and no release
        // would leave the game paused after the single SetPause(false) below.
        GameLogic::SetPause(true); // another dialog's
        guide.OnClose();
        guide.Close(true);
        EXPECT_TRUE(GameLogic::Paused());
        GameLogic::SetPause(false);
        EXPECT_FALSE(GameLogic::Paused());
    }
}

TEST_F(Guides, APointerLiftsItsButtonAndOnlyThatClosesIt) {
    Start();
    SceneObject& object = RectTransform::Create("Target", UIManager::MainLayerParent()).GetObject();
    object.AddComponent<Image>();
    auto& button = object.AddComponent<Button>();
    int clicks = 0;
    button.OnClick.Add([&] { ++clicks; });
    Open<UIInGameGuide>("prefab_UIInGameGuide", {0, 125006, &button});
    EXPECT_EQ(object.GetComponent<Canvas>()->SortingOrder(), 280);
    EXPECT_EQ(Part("Content/ContentTips/ArrowNode").Position(), object.GetTransform().Position());

    // A click away from the target must leave the guide open.
    UIProbe::ClickAt({20, 20});
    EXPECT_TRUE(m_Panel);
    UIProbe::Click("Target");
    Steps();
    EXPECT_FALSE(m_Panel || object.GetComponent<Canvas>());
    UIProbe::Click("Target");
    // The click that closed the guide reached the button as well, so it counts along with the one
    // made afterwards.
    EXPECT_EQ(clicks, 2);
}

TEST_F(Guides, TheUpShootBattleStartsAfterTwoPagesUnlessAnotherTakesItsPlace) {
    Start();
    GameLogic::BattleState = EBattleState::Ready;
    auto& interrupted = Open<UIInGameUpShootGuide>("prefab_UIInGameUpShootGuide");
    // With the visit ended first, closing this guide must not start the battle; the state has to
    // stay Ready.
    BattleVisit::End();
    interrupted.Close(true);
    EXPECT_EQ(GameLogic::BattleState, EBattleState::Ready);

    Open<UIInGameUpShootGuide>("prefab_UIInGameUpShootGuide");
    for (const char* page : {"Page1", "Page2"}) {
        EXPECT_TRUE(IsShown(page));
        EXPECT_EQ(GameLogic::BattleState, EBattleState::Ready);
        UIProbe::ClickAt({20, 20});
    }
    EXPECT_EQ(GameLogic::BattleState, EBattleState::Fighting);
    EXPECT_TRUE(RunUntil([] { return UIManager::GetUI("prefab_UIGameTipsDialog"); }));
    EXPECT_EQ(UPlayerPrefs::GetInt(PrefsConst::UpShootGuide, 0), 2);
}

} // namespace
