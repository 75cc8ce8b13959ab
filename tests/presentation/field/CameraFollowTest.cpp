/*
 * Checks how the camera rig follows the hero, stays inside the map, shakes, and zooms for slow
 * motion and scripted scenes. A plain scene object plays the hero and is announced by signal,
 * after which the tests move it and compare the rig's place and the orthographic size. Start has
 * to come before Follow, because the rig is taken from the running scene.
 */
#include "presentation/field/CameraFollow.h"

#include "battle/modes/HookManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "engine/core/Time.h"
#include "engine/effects/Volume.h"
#include "engine/render/Camera.h"
#include "framework/commands/CommandChannel.h"
#include "tests/support/game/Arena.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

class CameraRig : public Arena {
protected:
    /// The field is 13 by 17, so x ranges over 10.5 to 12.5 and z over 1.6 to 11.
    void Follow(Vec3 position) {
        m_Rig = GameNode::GetCameraFollow();
        m_Hero = &SceneObject::Create("Hero").GetTransform();
        m_Hero->SetPosition(position);
        // The rig takes its target and its place while this signal is handled, so callers may
        // check Place without running a step.
        Post<GameCreatePlayerSignal>(m_Hero);
    }
    Vec3 Place() { return m_Rig->GetTransform().Position(); }
    static float Size() { return GameNode::MainCamera()->OrthographicSize(); }

    CameraFollow* m_Rig = nullptr;
    Transform* m_Hero = nullptr;
};

TEST_F(CameraRig, FollowsWithinTheMapsBounds) {
    Start();
    Follow({5, 0, 5});
    EXPECT_EQ(Place(), Vec3(10.5f, 16.4f, 1.6f));
    EXPECT_FLOAT_EQ(Size(), 12);
    m_Hero->SetPosition({11.5f, 0, 19});
    Steps();
    // One step covers 12% of the way. The goal is x 11.5 and z 19 - 9 = 10, so x goes from 10.5 to
    // 10.62 and z from 1.6 by 0.12 * 8.4 to 2.608.
    EXPECT_LT(glm::distance(Place(), Vec3(10.62f, 16.4f, 2.608f)), 1e-4f);
    m_Hero->SetPosition({30, 0, 40});
    // This signal skips the easing: the rig is at the upper bounds at once.
    Post<GamePlayerPositionChangeSignal>();
    EXPECT_EQ(Place(), Vec3(12.5f, 16.4f, 11));

    m_Rig->PVPMapInit();
    m_Rig->PlayerPositionChange();
    EXPECT_EQ(Place(), Vec3(-0.5f, 16.4f, -6));
}

TEST_F(CameraRig, StandsStillInUpShootStagesAndTheIdleMode) {
    AddRow("Stage", "ID=900000 Type=6");
    Start();
    Follow({11, 0, 20});
    m_Hero->SetPosition({12, 0, 5});
    Run(0.5f);
    EXPECT_EQ(Place(), Vec3(11, 16.4f, 4));

    InjectorFactory::Get<HookManager>().hooking = true;
    Follow({11, 0, 20});
    EXPECT_EQ(Place(), Vec3(11.45f, 16.4f, 4.1f));
}

TEST_F(CameraRig, ShakesOnceAtATimeAndEndsWhereItBegan) {
    Start();
    const Transform& camera = GameNode::MainCamera()->GetTransform();
    Post<PlayCameraShakeSingal>(0.3f, 1.0f);
    Run(0.1f);
    EXPECT_NEAR(glm::length(camera.LocalPosition()), 1, 0.05f);
    // Had this longer shake replaced the running one, the camera would still be off its place 0.34
    // s after the start.
    Post<PlayCameraShakeSingal>(5.0f, 1.0f);
    Run(0.24f);
    EXPECT_EQ(camera.LocalPosition(), Vec3(0));
}

TEST_F(CameraRig, ASlowMotionThatEndsInAPauseLeavesTimeStanding) {
    Start();
    Follow(Middle);
    GameLogic::PlaySlowMotion(m_Hero, 0.3f);
    Run(2.2f); // 0.3 s of moving and 0.3 s of pulling, slowed
    EXPECT_EQ(Size(), 8);
    EXPECT_GT(GameNode::BossDieVolume()->Weight(), 0);
    // The slow motion now runs out during the pause. It must not put the time scale back to 1, yet
    // the zoom still returns from 8 to 12.
    GameLogic::SetPause(true);
    Run(1.5f);
    EXPECT_EQ(Time::TimeScale(), 0);
    EXPECT_FLOAT_EQ(Size(), 12);

    GameLogic::SetPause(false);
    EXPECT_EQ(Time::TimeScale(), 1);
    Run(2);
    EXPECT_EQ(GameNode::BossDieVolume()->Weight(), 0);
    EXPECT_FALSE(GameNode::BossDieVolume()->Enabled());
}

TEST_F(CameraRig, ASlowMotionWithoutDurationEndsWithItsPull) {
    // With this value at 0 the slow motion does not hold after the pull, so speed and size are
    // back within 1.3 s.
    AddRow("Global", "ID=216 ValueFloat=0");
    Start();
    Follow(Middle);
    GameLogic::PlaySlowMotion(m_Hero, 0.5f);
    Run(1.3f);
    EXPECT_EQ(Time::TimeScale(), 1);
    EXPECT_FLOAT_EQ(Size(), 12);
}

TEST_F(CameraRig, ScriptedMovesComeBack) {
    Start();
    Follow({11, 0, 10});
    const Vec3 home = Place();
    Transform& sight = SceneObject::Create("Sight").GetTransform();
    sight.SetPosition({12, 0, 18});
    m_Rig->PvpCameraZoomOut(); // nothing is remembered yet
    m_Rig->GuideCameraZoomIn(&sight);
    Run(3);
    // The rig stops 9 short of the sight in z: 18 - 9 = 9.
    EXPECT_EQ(Place(), Vec3(12, 16.4f, 9));
    m_Rig->GuideCameraZoomOut();
    Run(1.1f);
    EXPECT_LT(glm::distance(Place(), home), 1e-4f);

    m_Rig->Target = nullptr;
    m_Rig->PvpSetCameraPosition();
    EXPECT_EQ(Place(), Vec3(10.5f, 27, 0));
    m_Rig->PvpCameraZoomIn();
    Run(2.1f);
    EXPECT_EQ(Vec4(Place(), Size()), Vec4(10.5f, 15, 13, 11));
    m_Rig->PvpCameraZoomOut();
    // No time passes after the call, so this return is a jump. It leads to the place held before
    // PvpSetCameraPosition, not to the one that call set.
    EXPECT_LT(glm::distance(Vec4(Place(), Size()), Vec4(home, 12)), 1e-4f);
}

} // namespace
