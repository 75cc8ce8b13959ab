/*
 * Checks the global switches of a battle: the counted pause, the resolution that is drawn, the
 * lookup of scene objects, slow motion and camera shakes. Pause and slow motion both act on Time's
 * scale, so their order decides which of them has an effect. The first two tests set static values
 * and need no battle; those on GameScene start one, because they look for its objects or run its
 * time.
 */
#include "battle/world/GameLogic.h"

#include "battle/state/BattleSignals.h"
#include "battle/world/GameNode.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/window/Screen.h"
#include "framework/commands/CommandChannel.h"
#include "tests/support/game/Arena.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;

namespace {

TEST(GameLogic, ThePauseIsCountedAndTellsOnlyItsChanges) {
    std::vector<bool> told;
    SignalOf<GamePauseClickSignal>().AddListener([&](bool goesOn) { told.push_back(goesOn); });
    GameLogic::GameState = GameLogic::EGameState::Gaming;
    // A scale other than 1 shows that the end of the pause restores the battle's own speed.
    GameLogic::TimeScale = 0.2f;

    std::vector<float> scales;
    // The first false meets a count of 0 and must not take it below. Two pauses then need two
    // resumes, so the fourth scale is still 0 and the fifth is 0.2 again.
    for (const bool pause : {false, true, true, false, false}) {
        GameLogic::SetPause(pause);
        scales.push_back(Time::TimeScale());
    }
    EXPECT_THAT(scales, ElementsAre(0.2f, 0, 0, 0, 0.2f));

    // Once the battle is over a pause still stops the time, but it neither replaces the state nor
    // sends a signal.
    GameLogic::GameState = GameLogic::EGameState::Over;
    GameLogic::SetPause(true);
    EXPECT_EQ(Time::TimeScale(), 0);
    EXPECT_EQ(GameLogic::GameState, GameLogic::EGameState::Over);
    // The signal carries whether the battle goes on: false at the first pause, true at the last
    // resume. The calls in between and the leading false send nothing.
    EXPECT_THAT(told, ElementsAre(false, true));
}

TEST(GameLogic, AScreenThatIsLargerBothWaysIsDrawnAtTheDesignsWidth) {
    // The drawn width becomes 720 only where the screen exceeds 720 by 1280 in both directions,
    // and the height keeps the shape: 2340 * 720 / 1080 = 1560. A screen that is larger in just
    // one direction is drawn as it is.
    const std::pair<Vec2, Vec2> cases[] = {{{720, 1600}, {720, 1600}},
                                           {{1440, 1280}, {1440, 1280}},
                                           {{1080, 2340}, {720, 1560}},
                                           {{1080, 1920}, {720, 1280}}};
    for (const auto& [screen, drawn] : cases) {
        Screen::SetSize(static_cast<int>(screen.x), static_cast<int>(screen.y));
        GameLogic::SetDesignResolutionSize();
        EXPECT_EQ(Screen::Size(), drawn) << screen.x << " by " << screen.y;
    }
    // The same rule holds for a later size: 2000 * 720 / 900 = 1600.
    EXPECT_EQ(Screen::ResolutionFor({900, 2000}), glm::ivec2(720, 1600)) << "after the window was resized";
    EXPECT_EQ(Screen::ResolutionFor({360, 640}), glm::ivec2(360, 640));
}

using GameScene = Arena;

TEST_F(GameScene, HoldsEverythingThatTheBattleLooksFor) {
    Screen::SetSize(360, 720);
    Start();
    const void* found[] = {
        GameNode::UI3DRoot(),        GameNode::EnemyRoot(),          GameNode::HeroRoot(), GameNode::NPCRoot(),
        GameNode::MainCamera(),      GameNode::BlackCamera(),        GameNode::UICamera(), GameNode::BossDieVolume(),
        GameNode::GetCameraFollow(), GameNode::GetUILoadingDialog(), GameNode::Astar()};
    EXPECT_THAT(found, testing::Each(testing::NotNull()));
    // Both coordinates are scaled by 720 / 360 = 2. After the change of shape below the factor
    // stays 2, while the height of the screen differs.
    EXPECT_EQ(GameLogic::ConvertScreenResolution(90, 360), Vec2(180, 720));
    Screen::SetSize(360, 640); // the window changes its shape
    Loop::Frames();
    EXPECT_EQ(GameLogic::ConvertScreenResolution(90, 320), Vec2(180, 640));

    // A destroyed object must be reported as null, and a new one of the same name must be found in
    // its place, so no stale pointer may be handed out.
    GameNode::EnemyRoot()->GetObject().DestroyNow();
    EXPECT_EQ(GameNode::EnemyRoot(), nullptr);
    const SceneObject& another = SceneObject::Create("EnemyRoot");
    EXPECT_EQ(GameNode::EnemyRoot(), &another.GetTransform());
}

TEST_F(GameScene, SlowsDownForABossUnlessPausedAndShakesOnlyForACriticalHit) {
    // Row 204 gives the seconds and row 205 the strength of the shake that the signal carries.
    AddRow("Global", "ID=204 ValueFloat=0.25");
    AddRow("Global", "ID=205 ValueFloat=2");
    Start();
    std::vector<Vec2> shakes;
    SignalOf<PlayCameraShakeSingal>().AddListener(
        [&](float seconds, float strength) { shakes.emplace_back(seconds, strength); });
    GameLogic::CameraShake(CameraShakeType::BossBoom);
    GameLogic::CameraShake(CameraShakeType::Crit);
    EXPECT_THAT(shakes, ElementsAre(Vec2(0.25f, 2)));

    GameLogic::SetPause(true);
    // Asked for during a pause, the slow motion is dropped and not put off: after the resume the
    // scale is 1, not 0.2.
    GameLogic::PlaySlowMotion(GameNode::EnemyRoot(), 0.2f);
    GameLogic::SetPause(false);
    EXPECT_EQ(Time::TimeScale(), 1);
    GameLogic::PlaySlowMotion(GameNode::EnemyRoot(), 0.2f);
    EXPECT_EQ(Time::TimeScale(), 0.2f);
    // The slow motion ends by itself and brings the scale back to 1.
    EXPECT_TRUE(RunUntil([] { return Time::TimeScale() == 1; }, 30));
}

} // namespace
