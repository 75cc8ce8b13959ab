#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Math.h"

namespace Engine {
class Transform;
}

enum class EBattleState { Ready, Fighting, Over };
enum class CameraShakeType { Crit, LevelUp, BossBoom, Boom, Boom401 };

/// What the whole game is doing, its counted pause and its speed, and the size of its screen.
class GameLogic {
public:
    enum class EGameState { Main, Loading, Gaming, Pause, Exiting, Over };

    /// How much deeper than wide a map's cell is.
    static constexpr float Hight_Fix = 1.23f;
    /// In pixels.
    static constexpr int k_DesignWidth = 720;
    static constexpr int k_DesignHeight = 1280;

    static void Describe(Engine::TypeBuilder<GameLogic>& type);

    static bool Paused() { return bPause > 0; }
    /// Takes one count of the pause, or gives one back; time stands while any is held. A surplus resume is ignored.
    /// Whoever takes one gives it back, but for three:
    /// - at a level's exit, `Teleport` or `BattleAddExpCommand` takes one for the next level's `BattleScanAStarPath`;
    /// - at a chapter's, the same two, and after any other win BattleOutcome.lua, for `Teardown::ResumeTime`;
    /// - before a skill choice, `SkillSelectCommand` takes one for UIInGameTrialSkillSelect.lua.
    static void SetPause(bool pause);
    /// Only `Crit` shakes.
    static void CameraShake(CameraShakeType type);
    /// A boss's death: takes the joystick away, and has the camera close in at that speed. Nothing while paused.
    static void PlaySlowMotion(Engine::Transform* target, float speed);

    /// Reads the size of "UI3DRoot" into `Width` and `Height`.
    static void SetResolutionSize();
    static float Width() { return k_Width; }
    static float Height() { return k_Height; }
    /// From screen pixels to the units of "UI3DRoot".
    static Engine::Vec2 ConvertScreenResolution(float width, float height);
    static float ConvertScreenResolutionX(float width);
    /// Has a screen that is larger than the design both ways drawn at the design's width.
    static void SetDesignResolutionSize();
    static Engine::Vec2 ScaleZ(Engine::Vec2 direction) { return {direction.x, direction.y * Hight_Fix}; }

    // Scripts still call these three.
    static bool CanAttackHero() { return true; }
    static bool InCameraRange(Engine::Vec3) { return true; }
    static void SetChangeSceneAni(bool /*isClose*/, const Engine::Action&, bool /*isJump*/) {}

    static inline float k_Width = 0;
    static inline float k_Height = 0;
    /// The counts of the pause that are held.
    static inline int bPause = 0;
    /// The speed of time while it isn't paused.
    static inline float TimeScale = 1;
    static inline EBattleState BattleState = EBattleState::Ready;
    static inline EGameState GameState = EGameState::Main;
    // For scripts to use.
    static inline bool isOpenDoor = false;
    static inline bool IsInIslandUI = false;
};
