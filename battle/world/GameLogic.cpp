/*
 * Keeps the game's counted pause, its speed of time and its canvas size in static variables, and
 * opens them to scripts. Time runs at `TimeScale` while no pause is held and stands still
 * otherwise, so a change of speed has to go both into that variable and to `Time`. Conversions
 * from screen pixels rest on the canvas size that was last read: `ConvertScreenResolution` reads
 * it afresh, `ConvertScreenResolutionX` does not.
 */
#include "battle/world/GameLogic.h"

#include "battle/entities/HeroEntity.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameNode.h"
#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "framework/commands/CommandChannel.h"
#include "framework/sound/SoundSignals.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/CameraFollow.h"
#include "presentation/field/VariableJoystick.h"
#include "tables/Tables.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

// Rows of `Global`.
constexpr int CritShakeSecondsRow = 204;
constexpr int CritShakeStrengthRow = 205;

} // namespace

// Counts in 64 bits, so that one more pause at the largest int is clamped rather than overflowing.
// From `Gaming`, two pauses and two resumes take the count through 1, 2, 1, 0, and only the first
// and last of these calls change the state and post a signal.
void GameLogic::SetPause(bool pause) {
    const std::int64_t count = std::int64_t{bPause} + (pause ? 1 : -1);
    bPause = static_cast<int>(std::clamp<std::int64_t>(count, 0, std::numeric_limits<int>::max()));
    Time::SetTimeScale(Paused() ? 0 : TimeScale);

    // In other states, such as `Loading`, the count and the time scale still change, but nothing
    // is posted.
    if (GameState == EGameState::Gaming && Paused()) {
        Post<GamePauseClickSignal>(false);
        GameState = EGameState::Pause;
    }
    if (GameState == EGameState::Pause && !Paused()) {
        Post<GamePauseClickSignal>(true);
        GameState = EGameState::Gaming;
    }
}

void GameLogic::CameraShake(CameraShakeType type) {
    if (type == CameraShakeType::Crit)
        Post<PlayCameraShakeSingal>(Tables::GlobalFloat(CritShakeSecondsRow),
                                    Tables::GlobalFloat(CritShakeStrengthRow));
}

void GameLogic::PlaySlowMotion(Transform* target, float speed) {
    // Setting the speed below would start time again under a pause that is still held.
    if (Paused())
        return;
    Post<PlaySFXSignal>(ViewConst::ogg_sfx_Boss_Die);
    // Only the rig ends a slow motion.
    CameraFollow* rig = GameNode::GetCameraFollow();
    // Checked before the joystick goes, since without a rig nothing would end the slow motion. The
    // sound has been posted by then.
    if (!rig)
        return;

    if (VariableJoystick* joystick = GameNode::JoyStick()) {
        joystick->OnPointerUp();
        joystick->SetEnabled(false);
    }
    if (HeroEntity* hero = GameNode::HeroEntityScript())
        hero->ClearMoving();
    // Kept as well as applied, so that a pause during the slow motion resumes at this speed.
    TimeScale = speed;
    Time::SetTimeScale(TimeScale);
    rig->PlaySlowMotion(target);
}

void GameLogic::SetResolutionSize() {
    // Without a canvas the last size stays, which is zero at the start.
    if (const auto* root = dynamic_cast<RectTransform*>(GameNode::UI3DRoot())) {
        k_Width = root->SizeDelta().x;
        k_Height = root->SizeDelta().y;
    }
}

Vec2 GameLogic::ConvertScreenResolution(float width, float height) {
    SetResolutionSize(); // the window may have changed its shape
    return {ConvertScreenResolutionX(width), height / Screen::Size().y * k_Height};
}

// With a screen 1080 pixels wide and a canvas 720 wide, 540 becomes 540 / 1080 * 720 = 360.
float GameLogic::ConvertScreenResolutionX(float width) {
    return width / Screen::Size().x * k_Width;
}

void GameLogic::SetDesignResolutionSize() {
    // The height follows the screen's shape: 1440 by 3200 becomes 720 by 720 * 3200 / 1440 = 1600.
    if (Screen::Width() > k_DesignWidth && Screen::Height() > k_DesignHeight)
        Screen::SetResolution(k_DesignWidth, k_DesignWidth * Screen::Height() / Screen::Width());
}

void GameLogic::Describe(TypeBuilder<GameLogic>& type) {
    DescribeEnum<EGameState>({{"Main", EGameState::Main},
                              {"Loading", EGameState::Loading},
                              {"Gaming", EGameState::Gaming},
                              {"Pause", EGameState::Pause},
                              {"Exiting", EGameState::Exiting},
                              {"Over", EGameState::Over}});
    DescribeEnum<EBattleState>(
        {{"Ready", EBattleState::Ready}, {"Fighting", EBattleState::Fighting}, {"Over", EBattleState::Over}});
    DescribeEnum<CameraShakeType>({{"Crit", CameraShakeType::Crit},
                                   {"LevelUp", CameraShakeType::LevelUp},
                                   {"BossBoom", CameraShakeType::BossBoom},
                                   {"Boom", CameraShakeType::Boom},
                                   {"Boom401", CameraShakeType::Boom401}});
    using Self = GameLogic;
    // Captures the variable's address, which stays valid because these are static. Writing
    // `bPause` or `TimeScale` this way changes only the value; `Time` learns of it when `SetPause`
    // next runs.
    const auto variable = [&type](const char* name, auto* value) {
        type.StaticProperty(
            name, [value] { return *value; },
            [value](std::remove_pointer_t<decltype(value)> given) { *value = given; });
    };
    variable("k_Width", &Self::k_Width);
    variable("k_Height", &Self::k_Height);
    variable("bPause", &Self::bPause);
    variable("TimeScale", &Self::TimeScale);
    variable("BattleState", &Self::BattleState);
    variable("GameState", &Self::GameState);
    variable("isOpenDoor", &Self::isOpenDoor);
    variable("IsInIslandUI", &Self::IsInIslandUI);
    type.Constant("Hight_Fix", Self::Hight_Fix)
        .Constant("k_DesignWidth", Self::k_DesignWidth)
        .Constant("k_DesignHeight", Self::k_DesignHeight)
        .StaticProperty("Paused", &Self::Paused)
        .StaticProperty("Width", &Self::Width)
        .StaticProperty("Height", &Self::Height)
        .StaticProperty("CanAttackHero", &Self::CanAttackHero)
        .Static("SetPause", &Self::SetPause)
        .Static("CameraShake", &Self::CameraShake)
        .Static("PlaySlowMotion", &Self::PlaySlowMotion)
        .Static("SetResolutionSize", &Self::SetResolutionSize)
        .Static("ConvertScreenResolution", &Self::ConvertScreenResolution)
        .Static("ConvertScreenResolutionX", &Self::ConvertScreenResolutionX)
        .Static("SetDesignResolutionSize", &Self::SetDesignResolutionSize)
        .Static("ScaleZ", &Self::ScaleZ)
        .Static("InCameraRange", &Self::InCameraRange)
        .Static("SetChangeSceneAni", &Self::SetChangeSceneAni);
}
