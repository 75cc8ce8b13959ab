/*
 * Keeps a camera rig on a target by easing it, each fixed step, toward a point bounded to the map.
 * Signals can make it jump instead, and scripted moves hold the easing off by setting
 * `m_CameraMotion`. Ordinary shakes move the rig's child, so easing the rig does not overwrite
 * them; the boss's death shakes the rig itself. That death runs as a chain, `PlaySlowMotion`,
 * `PullIn`, `Linger`, `EndSlowMotion`, each step started by the end of the one before.
 */
#include "presentation/field/CameraFollow.h"

#include "battle/modes/HookManager.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "battle/world/Quiltmap.h"
#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "engine/effects/Volume.h"
#include "engine/render/Camera.h"
#include "engine/window/Screen.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/timers/TimersManager.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/Listening.h"
#include "presentation/field/VariableJoystick.h"
#include "tables/Tables.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// How far the rig stays behind what it follows.
constexpr float Setback = 9;
/// The rig's z in stages with a still camera.
constexpr float StillZ = 4;
constexpr Vec3 IdleView{11.45f, 16.4f, 4.1f};

/// Unlike `std::clamp` it takes a maximum below the minimum, which the arena has.
float Bounded(float value, float min, float max) {
    // The minimum is tested first, so with reversed bounds a value under the minimum gives the
    // minimum and any other gives the maximum.
    return value < min ? min : value > max ? max : value;
}

float Tallness() {
    // Both are cast before dividing: in whole numbers 1920 over 1080 would give 1, not about 1.78.
    return static_cast<float>(Screen::Height()) / static_cast<float>(Screen::Width());
}

} // namespace

void CameraFollow::Describe(TypeBuilder<CameraFollow>& type) {
    using Self = CameraFollow;
    type.Base<Component>()
        .Property("m_Smooth", &Self::m_Smooth, &Self::m_Smooth)
        .Property("Target", &Self::Target, &Self::Target)
        .Field("m_MinZ", &Self::m_MinZ)
        .Property("m_MaxZ", &Self::m_MaxZ, &Self::m_MaxZ)
        .Property("Initm_MaxX", &Self::Initm_MaxX, &Self::Initm_MaxX)
        .Property("Initm_MaxZ", &Self::Initm_MaxZ, &Self::Initm_MaxZ)
        .Property("m_MinX", &Self::m_MinX, &Self::m_MinX)
        .Property("m_MaxX", &Self::m_MaxX, &Self::m_MaxX)
        .Property("m_ProjectionSize", &Self::m_ProjectionSize, &Self::m_ProjectionSize)
        .Property("standardRect", &Self::standardRect, &Self::standardRect)
        .Property("m_Cameras", &Self::m_Cameras)
        .Method("OnCreatePlayer", &Self::OnCreatePlayer)
        .Method("PlayerPositionChange", &Self::PlayerPositionChange)
        .Method("MapFinish", &Self::MapFinish)
        .Method("FixedPosition", &Self::FixedPosition)
        .Method("CameraShake", &Self::CameraShake)
        .Method("PlaySlowMotion", &Self::PlaySlowMotion)
        .Method("GuideCameraZoomIn", &Self::GuideCameraZoomIn)
        .Method("GuideCameraZoomOut", &Self::GuideCameraZoomOut)
        .Method("PVPMapInit", &Self::PVPMapInit)
        .Method("PvpSetCameraPosition", &Self::PvpSetCameraPosition)
        .Method("PvpCameraZoomIn", &Self::PvpCameraZoomIn)
        .Method("PvpCameraZoomOut", &Self::PvpCameraZoomOut);
}

void CameraFollow::OnAwake() {
    // Subscribed here and not in `Listen`, so disabling the component does not end it.
    SignalOf<GameCreatePlayerSignal>().AddListener({this, &CameraFollow::OnCreatePlayer});

    std::vector<Camera*> cameras;
    GetObject().GetComponentsInChildren(cameras, /*includeInactive=*/true);
    m_Cameras.assign(cameras.begin(), cameras.end());
    // Needs `m_Cameras` filled, since it sizes the cameras through that list. The ones switched
    // off below get the same size.
    FitToScreen();
    for (std::size_t i = 1; i < cameras.size(); ++i)
        cameras[i]->GetObject().SetActive(false);

    Transform& rig = GetTransform();
    // Only z is reset. The rig's y is its height, which `FollowPoint` reads back and keeps.
    rig.SetPosition({rig.Position().x, rig.Position().y, 0});
    realCamera = &rig.GetChild(0);
}

void CameraFollow::Listen(bool listens) {
    SetListening<PlayCameraShakeSingal>(listens, {this, &CameraFollow::CameraShake});
    SetListening<GamePlayerPositionChangeSignal>(listens, {this, &CameraFollow::PlayerPositionChange});
}

void CameraFollow::OnCreatePlayer(Transform* player) {
    Target = player;
    hooking = InjectorFactory::Get<HookManager>().hooking;
    const StageType type = Battle().CurrentStageType();
    // Must be set before `PlayerPositionChange`, which reads it to choose the z. In the idle mode
    // `FixedPosition` then overrides that jump.
    m_IsStillStage = type == StageType::DungeonJeDiShoots || type == StageType::DungeonPVP;
    PlayerPositionChange();
    if (hooking)
        FixedPosition();
}

void CameraFollow::PlayerPositionChange() {
    if (!Target)
        return;
    // A still stage keeps the bounded x and replaces only z. This jump places the rig there, as
    // `OnFixedStep` does not move it.
    Vec3 point = FollowPoint(*Target);
    if (m_IsStillStage)
        point.z = StillZ;
    JumpTo(point);
}

void CameraFollow::FixedPosition() {
    JumpTo(IdleView);
}

void CameraFollow::JumpTo(Vec3 position) {
    m_RigShake.Kill(); // it would pull the rig back
    GetTransform().SetPosition(position);
}

void CameraFollow::OnFixedStep(float deltaTime) {
    // Leaves before the fitting check too, so a changed screen does not undo a running zoom; the
    // first step after the move catches up.
    if (m_CameraMotion)
        return;
    // Exact comparison works because both sides come from the same division. It precedes the
    // target check so that still and idle views are refitted as well.
    if (m_FittedTallness != Tallness())
        FitToScreen();
    // A hero that went back to its pool lies anywhere.
    if (!Target || !Target->GetObject().ActiveInHierarchy() || m_IsStillStage || hooking)
        return;
    Transform& rig = GetTransform();
    // With `m_Smooth` 6, a step of 0.02 s covers 0.12 of the remaining way. The clamp makes a step
    // longer than 1/6 s land on the point instead of passing it.
    rig.SetPosition(glm::mix(rig.Position(), FollowPoint(*Target), glm::clamp(deltaTime * m_Smooth, 0.0f, 1.0f)));
}

Vec3 CameraFollow::FollowPoint(const Transform& target) const {
    const Vec3 point = target.Position();
    // The setback is taken off before bounding, so the z bounds apply to the rig and not to the
    // target. With bounds 0 to 5, a target at z 12 gives 3 and one at z 20 gives 5.
    return {Bounded(point.x, m_MinX, m_MaxX), GetTransform().Position().y, Bounded(point.z - Setback, m_MinZ, m_MaxZ)};
}

void CameraFollow::MapFinish() {
    if (const Quiltmap* map = GameNode::QmCreator())
        FitBounds(map->GetMapRectFromBlueprintLayer("Pa_Inside").Size());
}

void CameraFollow::PVPMapInit() {
    // With the default fields a zero size gives maxima of -0.5 for x and -6 for z, both below
    // their minima.
    FitBounds(Vec2(0));
}

void CameraFollow::FitBounds(Vec2 mapSize) {
    // Starts from the `Init` values, so repeated calls do not add up. The map's y is the world's
    // z: a map 11 by 21 gives 5 + 21 - 11 = 15.
    m_MaxZ = Initm_MaxZ + mapSize.y - standardRect.height;
    m_MaxX = Initm_MaxX + mapSize.x - standardRect.width;
}

void CameraFollow::FitToScreen() {
    m_FittedTallness = Tallness();
    // An orthographic size is half the visible height. At 1080 by 1920, a width of 13.5 is 24
    // high, so the size is 12.
    SetOrthographicSize(m_ProjectionSize * m_FittedTallness * 0.5f);
}

void CameraFollow::SetOrthographicSize(float size) {
    for (const Handle<Camera>& camera : m_Cameras)
        camera->SetOrthographicSize(size);
}

Tween CameraFollow::Zoom(float size, float seconds) {
    const Tween zoom = Tween::Sequence();
    // All start at 0, so the cameras zoom together and the caller gets one tween to extend or
    // kill.
    for (const Handle<Camera>& camera : m_Cameras)
        zoom.Insert(0, Tween::OrthographicSize(*camera, size, seconds));
    return zoom;
}

void CameraFollow::CameraShake(float duration, float strength) {
    if (!m_ShakeTweener.IsActive())
        m_ShakeTweener = Tween::ShakePosition(*realCamera, duration, {.Strength = strength});
}

void CameraFollow::PlaySlowMotion(Transform* target) {
    // The closing step still runs without a target, so the time scale, joystick and view are
    // restored.
    if (!target)
        return EndSlowMotion();
    m_SlowMotion = {.ShakeStrength = Tables::GlobalFloat(212),
                    .MoveTime = Tables::GlobalFloat(213),
                    .PullTime = Tables::GlobalFloat(214),
                    .PullSize = Tables::GlobalFloat(215),
                    .Duration = Tables::GlobalFloat(216)};
    m_CameraMotion = true;
    m_TakenJoystick = GameNode::JoyStick();
    const Vec3 point = FollowPoint(*target);
    SpawnFromPool({.Name = ViewConst::prefab_FX_BossDie, .Position = target->Position()});
    if (Volume* volume = GameNode::BossDieVolume()) {
        volume->SetEnabled(true);
        FadeVolume(*volume, 1, m_SlowMotion.Duration + m_SlowMotion.MoveTime + m_SlowMotion.PullTime);
    }
    // The rest of the chain hangs on this completion, and with it the clearing of
    // `m_CameraMotion`.
    Tween::Move(GetTransform(), point, m_SlowMotion.MoveTime).OnComplete({this, &CameraFollow::PullIn});
}

void CameraFollow::PullIn() {
    m_RigShake.Kill();
    // Starts only after the move, since both write the rig's position. It lasts through the pull
    // and the hold; the zoom beside it changes only the cameras' size.
    m_RigShake = Tween::ShakePosition(GetTransform(), m_SlowMotion.Duration + m_SlowMotion.PullTime,
                                      {.Strength = m_SlowMotion.ShakeStrength, .Vibrato = 50});
    Zoom(m_SlowMotion.PullSize, m_SlowMotion.PullTime).OnComplete({this, &CameraFollow::Linger});
}

void CameraFollow::Linger() {
    if (m_SlowMotion.Duration > 0)
        TimersManager::Delay(m_SlowMotion.Duration, {this, &CameraFollow::EndSlowMotion});
    else
        EndSlowMotion();
}

void CameraFollow::EndSlowMotion() {
    m_CameraMotion = false;
    GameLogic::TimeScale = 1;
    // During a pause the engine's own scale is left alone, and only the game's value is reset.
    if (!GameLogic::Paused())
        Time::SetTimeScale(1);
    // The one that was taken may lie in its pool by now, waiting for the next battle.
    for (VariableJoystick* stick : {m_TakenJoystick.Get(), GameNode::JoyStick()})
        if (stick)
            stick->SetEnabled(true);
    FitToScreen();
    if (Volume* volume = GameNode::BossDieVolume()) {
        FadeVolume(*volume, 0, m_SlowMotion.MoveTime + m_SlowMotion.PullTime);
        m_VolumeFade.OnComplete({volume, [volume] { volume->SetEnabled(false); }});
    }
}

void CameraFollow::FadeVolume(Volume& volume, float weight, float seconds) {
    // Two fades would write the same weight; one still running toward 0 would work against a new
    // one toward 1.
    m_VolumeFade.Kill();
    m_VolumeFade = Tween::Property(volume, &Volume::Weight, &Volume::SetWeight, weight, seconds);
}

void CameraFollow::GuideCameraZoomIn(Transform* target) {
    if (!target)
        return;
    m_CameraMotion = true;
    // Saved before the tween starts, because `GuideCameraZoomOut` returns to it. The arena's moves
    // share this field.
    m_PrePosition = GetTransform().Position();
    Tween::Move(GetTransform(), FollowPoint(*target), /*seconds=*/2);
}

void CameraFollow::GuideCameraZoomOut() {
    // Following resumes only on arrival, or it would compete with the tween for the rig.
    Tween::Move(GetTransform(), m_PrePosition, /*seconds=*/1).OnComplete({this, [this] { m_CameraMotion = false; }});
}

void CameraFollow::PvpSetCameraPosition() {
    m_PrePosition = GetTransform().Position();
    // `at` throws when the rig has no camera.
    m_PreOrthisize = m_Cameras.at(0)->OrthographicSize();
    GetTransform().SetLocalPosition({10.5f, 27, 0});
}

void CameraFollow::PvpCameraZoomIn() {
    constexpr float Seconds = 2;
    m_ArenaZoom.Kill();
    // Move and zoom share one sequence, so a single kill stops both.
    m_ArenaZoom = Zoom(/*size=*/11, Seconds).Insert(0, Tween::LocalMove(GetTransform(), {10.5f, 15, 13}, Seconds));
}

void CameraFollow::PvpCameraZoomOut() {
    // A zero position counts as nothing saved.
    if (m_PrePosition == Vec3(0))
        return;
    // A zoom still running would overwrite the position and size restored below.
    m_ArenaZoom.Kill();
    GetTransform().SetLocalPosition(m_PrePosition);
    SetOrthographicSize(m_PreOrthisize);
}
