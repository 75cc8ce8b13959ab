#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"

namespace Engine {
class Camera;
class Volume;
} // namespace Engine
class VariableJoystick;

/// The camera rig, on the parent of the main camera. It follows the main hero within the map's bounds, shakes, and
/// plays the moves of a boss's death, the tutorial and the arena. It lives across battles.
class CameraFollow : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<CameraFollow>& type);

    /// Takes the main hero as its target, and jumps to it.
    void OnCreatePlayer(Engine::Transform* player);
    /// Jumps to its target.
    void PlayerPositionChange();
    /// Fits its bounds to the map that has just been built.
    void MapFinish();
    /// Goes to the idle mode's view.
    void FixedPosition();
    /// Dropped while another shake runs.
    void CameraShake(float duration, float strength);
    /// A boss's death. Its end restores the time scale, the joystick and the view.
    void PlaySlowMotion(Engine::Transform* target);

    /// Goes to the target, and follows nothing until it has come back.
    void GuideCameraZoomIn(Engine::Transform* target);
    void GuideCameraZoomOut();

    void PVPMapInit();
    void PvpSetCameraPosition();
    void PvpCameraZoomIn();
    void PvpCameraZoomOut();

    /// The share of the way to its target that it covers in a second.
    float m_Smooth = 6;
    Engine::Handle<Engine::Transform> Target;
    /// The rig's bounds. A maximum below its minimum is meant: see `FollowPoint`.
    float m_MinZ = 0;
    float m_MaxZ = 5;
    /// The maxima on a map of the standard size.
    float Initm_MaxX = 10.5f;
    float Initm_MaxZ = 5;
    float m_MinX = 10.5f;
    float m_MaxX = 10.5f;
    /// The visible width, in world units.
    float m_ProjectionSize = 13.5f;
    Engine::Rect standardRect{5, 5, 11, 11};

protected:
    void OnAwake() override;
    void OnEnable() override { Listen(true); }
    void OnDisable() override { Listen(false); }

private:
    /// The `Global` rows of a boss's death; times in seconds.
    struct SlowMotion {
        float ShakeStrength = 0, MoveTime = 0, PullTime = 0, PullSize = 0;
        /// How long the close view is held, in real time.
        float Duration = 0;
    };

    void Listen(bool listens);
    void OnFixedStep(float deltaTime) override;
    Engine::Vec3 FollowPoint(const Engine::Transform& target) const;
    void JumpTo(Engine::Vec3 position);
    void FitBounds(Engine::Vec2 mapSize);
    /// Gives the cameras their normal size.
    void FitToScreen();
    void SetOrthographicSize(float size);
    Engine::Tween Zoom(float size, float seconds);
    void FadeVolume(Engine::Volume& volume, float weight, float seconds);

    // The slow motion's steps after its move, in order.
    void PullIn();
    void Linger();
    void EndSlowMotion();

    /// The stage's type holds the rig still; so does the idle mode.
    bool m_IsStillStage = false;
    bool hooking = false;
    /// What the arena's and the tutorial's moves go back to.
    float m_PreOrthisize = 0;
    Engine::Vec3 m_PrePosition{0};
    /// The first is the one in use.
    std::vector<Engine::Handle<Engine::Camera>> m_Cameras;
    /// A scripted move runs, so it follows nothing.
    bool m_CameraMotion = false;
    /// What ordinary shakes move.
    Engine::Handle<Engine::Transform> realCamera;
    Engine::Tween m_ShakeTweener;
    /// The screen's height over its width when the cameras were last fitted.
    float m_FittedTallness = 0;

    SlowMotion m_SlowMotion;
    Engine::Handle<VariableJoystick> m_TakenJoystick;
    Engine::Tween m_RigShake;
    Engine::Tween m_VolumeFade;
    Engine::Tween m_ArenaZoom;
};
