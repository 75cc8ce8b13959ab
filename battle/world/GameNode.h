#pragma once

#include "engine/core/Object.h"

namespace Engine {
class Camera;
class SceneObject;
class Transform;
class Volume;
} // namespace Engine

class BattleTopBar;
class CameraFollow;
class HeroEntity;
class Quiltmap;
class VariableJoystick;

/// The scene objects that the battle works with. Each reads as null while there is none, or once it is destroyed.
class GameNode {
public:
    static void Describe(Engine::TypeBuilder<GameNode>& type);

    // These are looked for in the scene, and remembered as long as they live.
    /// The canvas of health bars and floating texts.
    static Engine::Transform* UI3DRoot();
    static Engine::Transform* EnemyRoot();
    static Engine::Transform* HeroRoot();
    static Engine::Transform* NPCRoot();
    static ::CameraFollow* GetCameraFollow();
    static Engine::Camera* MainCamera();
    static Engine::SceneObject* BlackCamera();
    static Engine::Camera* UICamera();
    /// The scene cover's place under the UI root.
    static Engine::Transform* GetUILoadingDialog();
    static Engine::Volume* BossDieVolume();
    static VariableJoystick* JoyStick();

    // The battle sets these.
    static Engine::Transform* MainHero();
    static void SetMainHero(Engine::Transform* hero);
    static HeroEntity* HeroEntityScript();
    static void SetHeroEntityScript(HeroEntity* hero);
    static Quiltmap* QmCreator();
    static void SetQmCreator(Quiltmap* builder);
    /// The door "DoorAni", which is looked for in the scene when none is set.
    static Engine::SceneObject* GetTeleport();
    static void SetTeleport(Engine::SceneObject* door);
    /// Sets the start point and the door of a new map, and gives the door its portal.
    static void FindMarkers();
    /// The object of the path scanner.
    static Engine::SceneObject* Astar();
    static void SetAstar(Engine::SceneObject* scanner);
    /// Makes `Astar` from its template, unless there is one.
    static void EnsureAstar();

    /// Where the heroes start the level.
    static inline Engine::Handle<Engine::Transform> PlayerBronPos;
    /// Set by the bar itself. Talent chapters and the idle mode have none.
    static inline Engine::Handle<BattleTopBar> GameTop;
};
